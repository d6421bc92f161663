import { appelPoste } from "@/core/device/appelServeur";
import { notifier } from "@/core/device/notifications";
import { lirePoste } from "@/core/device/poste";
import { definirServeurLocalHeberge } from "@/core/device/relais";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { signalerServeurLocal } from "./avisServeurLocal";
import { appelerHote } from "./commandesHote";
import {
  aAssocier,
  activerServeurLocal,
  appairerServeurLocal,
  autoriserPareFeu,
  desactiverServeurLocal,
  type EtatPareFeu,
  type EtatServeurLocal,
  etatServeurLocal,
  installerServeurLocal,
  messageServeurLocal,
  pareFeuServeurLocal,
  serveurLocalPossible,
} from "./serveurLocal";

/** What the establishment's online space asks of this PC. */
type Consigne = "actif" | "arret" | undefined;

const CLE_CONSIGNE_SERVEUR_LOCAL = "mavek_consigne_serveur_local";
/** Stopped here without Internet: the online space hears of it with the next report, instead of starting it again. */
const CLE_RENONCEMENT = "mavek_renoncement_serveur_local";
const PREMIER_PASSAGE_MS = 15_000;
const INTERVALLE_PASSAGES_MS = 120_000;
const PAUSE_APRES_ECHEC_MS = 600_000;

const lireConsigne = (valeur: unknown): Consigne =>
  valeur === "actif" || valeur === "arret" ? valeur : undefined;

let consigneServeurLocal = lireConsigne(lireCle(CLE_CONSIGNE_SERVEUR_LOCAL));
let activationEnCours: Promise<unknown> | undefined;
/** Message of the last activation that the online space asked for and that failed. */
let erreurActivation: string | undefined;
let pauseActivationJusqua = 0;
/** The passes ask for Windows' consent once per run; people may ask again. */
let pareFeuDemande = false;

const ouRien = <T>(demande: Promise<T>): Promise<T | undefined> => demande.catch(() => undefined);

export const serveurLocalConfie = (): boolean => consigneServeurLocal === "actif";

/** The online space and the people at the PC drive the same host: the second activation waits for the first. */
export async function activationExclusive<T>(activer: () => Promise<T>): Promise<T> {
  while (activationEnCours) await ouRien(activationEnCours);
  erreurActivation = undefined;
  ecrireCle(CLE_RENONCEMENT, null);
  const activation = Promise.resolve().then(activer);
  activationEnCours = activation;
  try {
    return await activation;
  } finally {
    activationEnCours = undefined;
  }
}

function etatPourRapport(etat: EtatServeurLocal | undefined, pareFeu: EtatPareFeu | undefined) {
  if (activationEnCours) return { etat: "en-cours" };
  if (erreurActivation) return { etat: "erreur", detail: erreurActivation };
  if (!etat?.actif) return { etat: "arrete" };
  if (aAssocier(etat.local)) return { etat: "en-cours" };
  if (pareFeu?.etat === "bloque") return { etat: "pare-feu" };
  const adresses = etat.local?.adresses?.join(" · ");
  return { etat: "actif", ...(adresses && { detail: adresses }) };
}

async function rapporterServeurLocal(etat?: EtatServeurLocal, pareFeu?: EtatPareFeu): Promise<Consigne> {
  const { consigne } = await appelPoste("POST", "/v1/poste/serveur-local", {
    corps: {
      rapport: etatPourRapport(etat, pareFeu),
      ...(lireCle(CLE_RENONCEMENT) && { renoncer: true }),
    },
  });
  ecrireCle(CLE_RENONCEMENT, null);
  consigneServeurLocal = lireConsigne(consigne);
  ecrireCle(CLE_CONSIGNE_SERVEUR_LOCAL, consigneServeurLocal ?? null);
  return consigneServeurLocal;
}

async function demanderPareFeuUneFois(): Promise<void> {
  pareFeuDemande = true;
  await ouRien(autoriserPareFeu());
}

async function appairer(): Promise<void> {
  const { code } = await appelPoste<{ code: string }>("POST", "/v1/poste/serveur-local/appairage");
  await appairerServeurLocal(code);
}

/** Hands the local server its establishment; one that this activation started stops again when that fails. */
export async function appairerOuArreter(dejaActif: boolean, associer: () => Promise<void>): Promise<void> {
  try {
    await associer();
  } catch (erreur) {
    if (!dejaActif) await ouRien(desactiverServeurLocal());
    throw erreur;
  }
}

/** The package that is already there serves when no newer one can be had. */
export async function installerOuGarder(
  installe: boolean | undefined,
  installation: Promise<void>,
): Promise<void> {
  await installation.catch((erreur) => {
    if (!installe) throw erreur;
  });
}

export function annoncerServeurLocal(): void {
  definirServeurLocalHeberge(true);
  notifier(traduire("Ce PC est le serveur local de l’établissement"), {
    detail: traduire("Les appareils de la salle s’y synchronisent, même sans Internet."),
  });
}

async function activer(etat: EtatServeurLocal | undefined, api: string): Promise<void> {
  void ouRien(rapporterServeurLocal(etat));
  await installerOuGarder(etat?.installe, installerServeurLocal(api));
  const pareFeu = await ouRien(pareFeuServeurLocal());
  if (!pareFeuDemande && (pareFeu?.etat === "bloque" || pareFeu?.etat === "a-confirmer"))
    await demanderPareFeuUneFois();
  const { local } = await activerServeurLocal(api);
  if (local?.revoque)
    throw new Error(traduire("Le serveur local de ce PC a été révoqué dans l’espace en ligne."));
  if (aAssocier(local)) await appairerOuArreter(!!etat?.actif, appairer);
  annoncerServeurLocal();
}

async function activerServeurLocalADistance(etat: EtatServeurLocal | undefined, api: string): Promise<void> {
  const titre = traduire("Ce PC devient le serveur local");
  const detail = traduire(
    "Demandé depuis l’espace en ligne par votre responsable. Si Windows demande une autorisation, répondez « Oui ».",
  );
  signalerServeurLocal({ titre, detail });
  notifier(titre, { ton: "info", detail });
  try {
    await activationExclusive(() => activer(etat, api));
  } catch (erreur) {
    erreurActivation = messageServeurLocal(erreur);
    pauseActivationJusqua = Date.now() + PAUSE_APRES_ECHEC_MS;
  }
  const apres = await ouRien(etatServeurLocal());
  const pareFeu = apres?.actif ? await ouRien(pareFeuServeurLocal()) : undefined;
  await ouRien(rapporterServeurLocal(apres, pareFeu));
}

async function afficherBandeauServeurLocal(consigne: Consigne): Promise<void> {
  if (consigne !== "actif") return signalerServeurLocal();
  if (erreurActivation)
    return signalerServeurLocal({
      titre: traduire("Serveur local non installé"),
      detail: erreurActivation,
      action: () => {
        pauseActivationJusqua = 0;
        erreurActivation = undefined;
        void suivreConsigne();
      },
    });
  const pareFeu = await ouRien(pareFeuServeurLocal());
  if (pareFeu?.etat !== "bloque") return signalerServeurLocal();
  signalerServeurLocal({
    titre: traduire("Serveur local : accord de Windows nécessaire"),
    detail: traduire(
      "Touchez ici, puis répondez « Oui » à Windows : les autres appareils de la salle pourront joindre ce PC.",
    ),
    action: () => void demanderPareFeuUneFois().then(suivreConsigne),
  });
}

async function arreterSurConsigne(): Promise<void> {
  await desactiverServeurLocal();
  notifier(traduire("Serveur local arrêté"), {
    ton: "info",
    detail: traduire("Arrêté depuis l’espace en ligne : les appareils passent par la plateforme."),
  });
  await rapporterServeurLocal(await ouRien(etatServeurLocal()));
}

async function passer(api: string): Promise<void> {
  const etat = await ouRien(etatServeurLocal());
  const pareFeu = etat?.actif ? await ouRien(pareFeuServeurLocal()) : undefined;
  const sert = !!etat?.actif && !aAssocier(etat.local) && !etat.local?.revoque;
  // Whatever went wrong before, it was put right since.
  if (sert) erreurActivation = undefined;
  const precedente = consigneServeurLocal;
  const consigne = await rapporterServeurLocal(etat, pareFeu);
  if (consigne === "actif") {
    if (!sert && !activationEnCours && Date.now() >= pauseActivationJusqua)
      await activerServeurLocalADistance(etat, api);
    else if (sert && pareFeu?.etat === "bloque" && !pareFeuDemande) await demanderPareFeuUneFois();
  } else {
    // Only the change stops it: a server that people started here while the request stood goes on.
    if (consigne === "arret" && precedente === "actif" && etat?.actif) await arreterSurConsigne();
    erreurActivation = undefined;
  }
  await afficherBandeauServeurLocal(consigne);
}

/** Reports the local server to the establishment's online space, and does what it asks. Never fails. */
export async function suivreConsigne(): Promise<void> {
  const poste = lirePoste();
  if (!serveurLocalPossible() || !poste || activationEnCours) return;
  // Without Internet nothing changes: the next pass asks again.
  await ouRien(passer(poste.api));
}

/** Gives the role up, when it was stopped here although the online space had entrusted it to this PC. */
export async function renoncerServeurLocal(): Promise<void> {
  if (!serveurLocalConfie()) return;
  ecrireCle(CLE_RENONCEMENT, "1");
  signalerServeurLocal();
  await rapporterServeurLocal(await ouRien(etatServeurLocal()));
}

/** Called once, by the start of the Windows application. */
export async function suivreServeurLocal(): Promise<void> {
  if (!serveurLocalPossible()) return;
  setTimeout(suivreConsigne, PREMIER_PASSAGE_MS);
  setInterval(suivreConsigne, INTERVALLE_PASSAGES_MS);
  const etat = await ouRien(etatServeurLocal());
  if (etat) definirServeurLocalHeberge(!!etat.actif);
  const libelles = {
    ouvrir: traduire("Ouvrir Mavek POS"),
    quitter: traduire("Quitter"),
    infobulle: traduire("Mavek POS · serveur local actif"),
  };
  await ouRien(appelerHote("serveur_local_libelles", { libelles }));
}
