import { maintenantServeur } from "./horloge";
import { signalerEchec } from "./notifications";
import { deconnecter } from "./sessionUtilisateur";

/** What a screen asks of the idle lock for as long as it is registered. */
export interface GardeSession {
  /** The lock waits; its whole delay starts afresh when the guard is lifted. */
  retenir?: boolean;
  /** The screen stays in sight after the delay: the next touch signs the person out, and presses nothing. */
  montrer?: boolean;
  /**
   * Awaited before the person is signed out, to come back to this device in a moment when `revient`. A failure keeps them
   * signed in, and the lock tries again after its delay.
   */
  avantDeconnexion?: (revient: boolean) => Promise<unknown>;
}

const gardes = new Set<GardeSession>();
let relancerDelai: (() => void) | undefined;

/** Registers a guard; returns what lifts it. */
export function garderSession(garde: GardeSession): () => void {
  gardes.add(garde);
  return () => {
    if (gardes.delete(garde) && (garde.retenir || garde.montrer)) relancerDelai?.();
  };
}

const estRetenue = () => [...gardes].some(({ retenir }) => retenir);
const resteVisible = () => [...gardes].some(({ montrer }) => montrer);

/** Lets the open screens put their work away; fails when one can't. */
export async function mettreALAbri(revient = false): Promise<void> {
  const attentes = [...gardes].flatMap(({ avantDeconnexion }) => avantDeconnexion?.(revient) ?? []);
  await Promise.all(attentes);
}

/** For whoever leaves the till by themselves: they stay signed in, and hear why, while their work can't be put away. */
export const verrouiller = (): Promise<void> =>
  mettreALAbri().then(deconnecter, (echec) => void signalerEchec(echec));

const PRISES = ["pointerdown", "keydown"] as const;
const CAPTURE = { capture: true } as const;

const avaler = (evenement: Event) => {
  evenement.preventDefault();
  evenement.stopImmediatePropagation();
};

/** The click that ends a touch would fall on the lock screen, which has come in between. */
function avalerClicSuivant(): void {
  const finir = () => {
    window.removeEventListener("click", surClic, CAPTURE);
    for (const type of PRISES) window.removeEventListener(type, finir, CAPTURE);
  };
  const surClic = (evenement: Event) => {
    finir();
    avaler(evenement);
  };
  window.addEventListener("click", surClic, CAPTURE);
  for (const type of PRISES) window.addEventListener(type, finir, CAPTURE);
}

/**
 * Signs the person out after `minutes` without a touch or a key; returns what stops the lock.
 * Timers sleep with the tablet, so the time gone by counts too: the touch that wakes it finds the session closed
 * and presses nothing.
 */
export function verrouillageInactivite(minutes = 5): () => void {
  const delai = minutes * 60_000;
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let activite = { ici: 0, corrigee: 0 };
  let enFermeture = false;
  let arrete = false;

  const relancer = () => {
    clearTimeout(minuterie);
    activite = { ici: Date.now(), corrigee: maintenantServeur() };
    minuterie = setTimeout(() => resteVisible() || fermer(), delai);
  };

  const fermer = async () => {
    if (enFermeture || estRetenue()) return;
    enFermeture = true;
    try {
      if ([...gardes].some(({ avantDeconnexion }) => avantDeconnexion)) await mettreALAbri();
      if (!arrete) deconnecter();
    } catch {
      if (!arrete) relancer();
    } finally {
      enFermeture = false;
    }
  };

  /** Of a clock that has just been put right, only the corrected time says how little has gone by. */
  const inactifDepuis = () => Math.min(Date.now() - activite.ici, maintenantServeur() - activite.corrigee);

  const surActivite = (evenement: Event) => {
    const expiree = inactifDepuis() >= delai && !estRetenue();
    if (enFermeture || expiree) {
      avaler(evenement);
      if (evenement.type === "pointerdown") avalerClicSuivant();
      void fermer();
    } else if (evenement.type !== "click") relancer();
  };

  const evenements = [...PRISES, "click"];
  for (const type of evenements) window.addEventListener(type, surActivite, CAPTURE);
  relancerDelai = relancer;
  relancer();

  return () => {
    arrete = true;
    clearTimeout(minuterie);
    if (relancerDelai === relancer) relancerDelai = undefined;
    for (const type of evenements) window.removeEventListener(type, surActivite, CAPTURE);
  };
}
