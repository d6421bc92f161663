import type { Fermeture, MouvementCaisse, NatureCaisse, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { ModeEncaissement } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexer, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { estArdoise, estPrepaye, MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";

export const LIBELLES_NATURES_CAISSE: Readonly<Record<NatureCaisse, string>> = {
  appoint: traduire("Monnaie ajoutée"),
  apport: traduire("Apport du propriétaire"),
  achat: traduire("Achat"),
  depense: traduire("Dépense"),
  avance: traduire("Avance au personnel"),
  depot: traduire("Remise au coffre ou en banque"),
  consigne: traduire("Consigne d'emballages"),
  pourboire: traduire("Pourboire"),
  caution: traduire("Caution d’événement"),
  remboursement: traduire("Remboursement au client"),
  autre: traduire("Autre"),
};

/** A category of its own says more than the nature. */
export const libelleMouvementCaisse = ({
  categorie,
  nature,
}: Pick<MouvementCaisse, "categorie" | "nature">): string => categorie || LIBELLES_NATURES_CAISSE[nature];

/** Natures that the till offers; the first of each is preselected. */
export const NATURES_MOUVEMENT_CAISSE: Readonly<Record<MouvementCaisse["sens"], readonly NatureCaisse[]>> = {
  entree: ["appoint", "apport", "consigne", "autre"],
  sortie: ["achat", "depense", "avance", "depot", "consigne", "autre"],
};

/** Whole units of the currency. */
const MAX_MOUVEMENT_CAISSE = 10_000_000;

/** Why no cash movement has this amount; null when one may. */
export function verifierMouvementCaisse(
  montant: number,
  devise: Pick<Devise, "decimales">,
): "montant" | "trop" | null {
  if (!Number.isInteger(montant) || montant <= 0) return "montant";
  return montant > MAX_MOUVEMENT_CAISSE * facteurDevise(devise) ? "trop" : null;
}

export const fermetureDe = ({ fermetures }: Collections, sessionId: string): Fermeture | undefined =>
  indexer(fermetures, "sessionId").get(sessionId)?.[0];

export const sessionsOuvertes = (donnees: Collections): Session[] =>
  donnees.sessions.filter(({ _id }) => !fermetureDe(donnees, _id));

/** The open till of a cashier. */
export const sessionOuverte = (donnees: Collections, caissierId: IdPersonne): Session | undefined =>
  indexer(donnees.sessions, "caissierId")
    .get(caissierId)
    ?.find(({ _id }) => !fermetureDe(donnees, _id));

type ParMode = Record<ModeEncaissement, number>;

export interface BilanSession {
  session: Session;
  fermeture?: Fermeture;
  /** Payments and settlements received. */
  modes: ParMode;
  nombres: ParMode;
  rembourse: ParMode;
  /** Money received, refunds deducted. */
  encaisse: number;
  nbRetours: number;
  ventesEspeces: number;
  reglementsEspeces: number;
  reglements: number;
  /** Those that settle a tab: neither loads of a card nor deposits. */
  ardoisesReglees: number;
  ardoises: number;
  nbArdoises: number;
  prepayes: number;
  entrees: number;
  sorties: number;
  /** Oldest first. */
  mouvements: MouvementCaisse[];
  /** Cash that the drawer should hold. */
  attendues: number;
  comptees?: number;
  /** Below 0: cash is missing. */
  ecart?: number;
}

/** How many payments and movements of a till are known here. */
export const mouvementsConnus = ({ nombres, nbRetours, nbArdoises, mouvements }: BilanSession): number =>
  sommeDe(Object.values(nombres), Number) + nbRetours + nbArdoises + mouvements.length;

const parMode = (valeur: (mode: ModeEncaissement) => number): ParMode =>
  Object.fromEntries(MODES_ENCAISSEMENT.map((mode) => [mode, valeur(mode)])) as ParMode;

export function bilanSession(donnees: Collections, session: Session): BilanSession {
  const paiements = indexer(donnees.paiements, "sessionId").get(session._id) ?? [];
  const reglements = indexer(donnees.reglements, "sessionId").get(session._id) ?? [];
  const mouvements = trierParDate(indexer(donnees.mouvementsCaisse, "sessionId").get(session._id) ?? []);
  const rendus = (indexer(donnees.retours, "sessionId").get(session._id) ?? []).filter(
    ({ mode }) => mode !== "avoir",
  );
  const fermeture = fermetureDe(donnees, session._id);

  const duMode = <D extends { mode: string }>(documents: readonly D[], mode: string) =>
    documents.filter((document) => document.mode === mode);
  const ventesEspeces = sommeMontants(duMode(paiements, "especes"));
  const reglementsEspeces = sommeMontants(duMode(reglements, "especes"));
  const modes = parMode((mode) => sommeMontants([...duMode(paiements, mode), ...duMode(reglements, mode)]));
  const rembourse = parMode((mode) => sommeMontants(duMode(rendus, mode)));
  const surArdoise = paiements.filter(estArdoise);
  const entrees = sommeMontants(mouvements.filter(({ sens }) => sens === "entree"));
  const sorties = sommeMontants(mouvements.filter(({ sens }) => sens === "sortie"));
  const attendues = session.fondInitial + modes.especes - rembourse.especes + entrees - sorties;
  return {
    session,
    ...(fermeture && {
      fermeture,
      comptees: fermeture.especesComptees,
      ecart: fermeture.especesComptees - attendues,
    }),
    modes,
    nombres: parMode((mode) => duMode(paiements, mode).length + duMode(reglements, mode).length),
    rembourse,
    encaisse: sommeDe(MODES_ENCAISSEMENT, (mode) => modes[mode] - rembourse[mode]),
    nbRetours: rendus.length,
    ventesEspeces,
    reglementsEspeces,
    reglements: sommeMontants(reglements),
    ardoisesReglees: sommeMontants(reglements.filter(({ nature }) => !nature)),
    ardoises: sommeMontants(surArdoise),
    nbArdoises: surArdoise.length,
    prepayes: sommeMontants(paiements.filter(estPrepaye)),
    entrees,
    sorties,
    mouvements,
    attendues,
  };
}

/**
 * Whether this device still has what a till did: the operations of one that closed before `gardeDepuis` may be gone, and
 * a gap counted without them would be invented.
 */
export const bilanComplet = ({ fermeture }: Pick<BilanSession, "fermeture">, gardeDepuis = ""): boolean =>
  !fermeture || fermeture.creeLe >= gardeDepuis;
