import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { sonLecture } from "@/ui/theme/sons";
import {
  type ChoixImprimante,
  type Imprimante,
  impressionDirecte,
  imprimantePour,
  migrerImprimante,
  stationsImprimees,
  validerImprimantes,
} from "./imprimantes";

/** Equipment of this device: never replicated, since each till, tablet and kitchen screen has its own. */
export interface ReglagesMateriel {
  imprimantes: Imprimante[];
  /** A receipt for each bill paid in full, without asking. */
  ticketAuto: boolean;
  /** Slips print as they reach a station screen. */
  bonsAuto: boolean;
  /** Scanned articles join the order. */
  lecteur: boolean;
  /** Sound after each scan. */
  bip: boolean;
}

export const MATERIEL_DEFAUT: Readonly<ReglagesMateriel> = {
  imprimantes: [],
  ticketAuto: false,
  bonsAuto: false,
  lecteur: true,
  bip: true,
};

const CLE_MATERIEL = "mavek_materiel";
const INTERRUPTEURS = ["ticketAuto", "bonsAuto", "lecteur", "bip"] as const;

export function lireMateriel(texte: string | null | undefined): ReglagesMateriel {
  const lu = lireJson(texte);
  if (typeof lu !== "object" || lu === null || Array.isArray(lu)) return { ...MATERIEL_DEFAUT };
  const stocke = lu as Record<string, unknown>;
  const reglages = {
    ...MATERIEL_DEFAUT,
    imprimantes: Array.isArray(stocke.imprimantes)
      ? validerImprimantes(stocke.imprimantes)
      : migrerImprimante(stocke),
  };
  for (const cle of INTERRUPTEURS) {
    const valeur = stocke[cle];
    if (typeof valeur === "boolean") reglages[cle] = valeur;
  }
  return reglages;
}

export const reglagesMateriel = createStore<ReglagesMateriel>()(() => lireMateriel(lireCle(CLE_MATERIEL)));

// Another window of the application on this device; a null key is a storage emptied whole.
globalThis.addEventListener?.("storage", ({ key, newValue }: StorageEvent) => {
  if (key === CLE_MATERIEL || key === null) reglagesMateriel.setState(lireMateriel(newValue));
});

export function enregistrerMateriel(changement: Partial<ReglagesMateriel>): void {
  reglagesMateriel.setState(changement);
  void garderCle(CLE_MATERIEL, JSON.stringify(reglagesMateriel.getState()));
}

/** Adds or replaces a printer. A device has one receipt printer, a station one printer: the others give theirs up. */
export function enregistrerImprimante(imprimante: Imprimante): void {
  const { imprimantes } = reglagesMateriel.getState();
  const liste = imprimantes.map((autre) =>
    autre.id === imprimante.id
      ? imprimante
      : {
          ...autre,
          tickets: autre.tickets && !imprimante.tickets,
          postes: autre.postes.filter((poste) => !imprimante.postes.includes(poste)),
        },
  );
  if (!liste.includes(imprimante)) liste.push(imprimante);
  enregistrerMateriel({ imprimantes: liste });
}

export const retirerImprimante = (id: string): void =>
  enregistrerMateriel({
    imprimantes: reglagesMateriel.getState().imprimantes.filter((imprimante) => imprimante.id !== id),
  });

export const imprimanteCourante = (choix?: ChoixImprimante): Imprimante | undefined =>
  imprimantePour(reglagesMateriel.getState().imprimantes, choix);

export const stationsAvecImprimante = (): string[] =>
  stationsImprimees(reglagesMateriel.getState().imprimantes);

/** Hook: a receipt printer that needs no print window. */
export { useTicketDirectDisponible as ticketDirectDisponible };

const useTicketDirectDisponible = (): boolean =>
  useStore(reglagesMateriel, ({ imprimantes }) => {
    const imprimante = imprimantePour(imprimantes);
    return !!imprimante && impressionDirecte(imprimante);
  });

/** Answer to a scanned code, where the device's settings want one. */
export const bipLecteur = (resultat: "ok" | "erreur"): void => {
  if (reglagesMateriel.getState().bip) sonLecture(resultat === "ok");
};
