import type { Fermeture, MouvementCaisse, NatureCaisse, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal, ModeEncaissement } from "@/core/data/documents/commun";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { indexer, memoriserListes, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import type { Instant } from "@/core/settings/dates";
import { minutesEntre } from "@/core/settings/durees";
import {
  canalPaiement,
  cleComptePaiement,
  type Encaissement,
  fraisCanal,
  libelleCompteTresorerie,
  modeDuCompte,
  soldesOuvertureSession,
} from "@/domain/payments/canaux";
import { estArdoise, estPrepaye, MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";

export type ListesSessions = Pick<Collections, "sessions" | "fermetures">;
export type ListesEncaissements = ListesSessions & Pick<Collections, "paiements" | "reglements" | "retours">;
export type ListesCaisse = ListesEncaissements & Pick<Collections, "mouvementsCaisse">;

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

/** Natures that the till offers; the first of each is preselected. */
export const NATURES_MOUVEMENT_CAISSE: Readonly<Record<MouvementCaisse["sens"], readonly NatureCaisse[]>> = {
  entree: ["appoint", "apport", "consigne", "autre"],
  sortie: ["achat", "depense", "avance", "depot", "consigne", "autre"],
};

export const MAX_MOUVEMENT_CAISSE = 10_000_000;

/** Why a cash movement is refused; null when it may be written. */
export function verifierMouvementCaisse(
  sens: MouvementCaisse["sens"],
  montant: number,
  tiroir: number,
): "montant" | "trop" | "tiroir" | null {
  if (!Number.isInteger(montant) || montant <= 0) return "montant";
  if (montant > MAX_MOUVEMENT_CAISSE) return "trop";
  return sens === "sortie" && montant > tiroir ? "tiroir" : null;
}

export const fermetureDe = (
  { fermetures }: Pick<Collections, "fermetures">,
  sessionId: string,
): Fermeture | undefined => indexer(fermetures, "sessionId").get(sessionId)?.[0];

/** The open till of a cashier. */
export const sessionOuverte = (donnees: ListesSessions, caissierId: string): Session | undefined =>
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
  fin: string;
  dureeMinutes: number;
}

const parMode = (valeur: (mode: ModeEncaissement) => number): ParMode =>
  Object.fromEntries(MODES_ENCAISSEMENT.map((mode) => [mode, valeur(mode)])) as ParMode;

export function bilanSession(
  donnees: Pick<Collections, "fermetures" | "paiements" | "reglements"> &
    Partial<Pick<Collections, "retours" | "mouvementsCaisse">>,
  session: Session,
  instant: Instant = maintenantServeur(),
): BilanSession {
  const { retours = [], mouvementsCaisse = [] } = donnees;
  const paiements = indexer(donnees.paiements, "sessionId").get(session._id) ?? [];
  const reglements = indexer(donnees.reglements, "sessionId").get(session._id) ?? [];
  const mouvements = trierParDate(indexer(mouvementsCaisse, "sessionId").get(session._id) ?? []);
  const rendus = (indexer(retours, "sessionId").get(session._id) ?? []).filter(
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
  const fin = fermeture?.creeLe ?? new Date(instant).toISOString();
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
    ardoises: sommeMontants(surArdoise),
    nbArdoises: surArdoise.length,
    prepayes: sommeMontants(paiements.filter(estPrepaye)),
    entrees,
    sorties,
    mouvements,
    attendues,
    fin,
    dureeMinutes: Math.round(minutesEntre(session.creeLe, fin)),
  };
}

/** Money taken on an account that a till follows by its balance. */
export type EncaissementsParCompte = ReadonlyMap<string, { montant: number; canal: Canal }>;

interface Tenue {
  sessionId: string;
  debut: string;
  fin?: string;
}

/** Sessions that hold each account, and when, by start. */
const tenuesDesComptes = memoriserListes(["sessions", "fermetures"], (listes) => {
  const tenues = new Map<string, Tenue[]>();
  for (const session of trierParDate(listes.sessions))
    for (const cle of Object.keys(soldesOuvertureSession(session))) {
      const fin = fermetureDe(listes, session._id)?.creeLe;
      tenues.set(cle, [...(tenues.get(cle) ?? []), { sessionId: session._id, debut: session.creeLe, fin }]);
    }
  return tenues;
});

type Comptes = Map<string, { montant: number; canal: Canal }>;

const encaissementsParSession = memoriserListes(
  ["sessions", "fermetures", "paiements", "reglements", "retours"],
  (listes, moyens: readonly MoyenPaiement[]) => {
    const tenues = tenuesDesComptes(listes);
    const parSession = new Map<string, Comptes>();
    const ajouter = (encaissement: Encaissement, montant: number, sessionId: string, instant: string) => {
      const cle = cleComptePaiement(encaissement, moyens);
      const canal = cle && canalPaiement(encaissement, moyens);
      if (!canal) return;
      const detenteur = detenteurDe(tenues.get(cle), sessionId, instant);
      const comptes: Comptes = parSession.get(detenteur) ?? new Map();
      parSession.set(detenteur, comptes);
      comptes.set(cle, { montant: (comptes.get(cle)?.montant ?? 0) + montant, canal });
    };
    for (const paiement of listes.paiements)
      ajouter(paiement, paiement.montant, paiement.sessionId, paiement.creeLe);
    for (const { mode, momo, operateur, montant, sessionId, creeLe } of listes.reglements)
      ajouter({ mode, momo, operateur }, montant, sessionId, creeLe);
    for (const { mode, operateur, montant, sessionId, creeLe } of listes.retours)
      if (sessionId) ajouter({ mode, operateur }, -montant, sessionId, creeLe);
    return parSession;
  },
);

/** What comes in on an account counts for the till that holds it, wherever it was recorded. */
function detenteurDe(tenues: readonly Tenue[] | undefined, sessionId: string, instant: string): string {
  if (!tenues || tenues.some((tenue) => tenue.sessionId === sessionId)) return sessionId;
  const tenue = tenues.find(({ debut, fin }) => debut <= instant && (!fin || instant < fin));
  return tenue?.sessionId ?? sessionId;
}

export const encaissementsParCompte = (
  donnees: ListesEncaissements,
  sessionId: string,
  moyens: readonly MoyenPaiement[],
): EncaissementsParCompte => encaissementsParSession(donnees, moyens).get(sessionId) ?? new Map();

export function encaissementsParCanal(
  donnees: ListesEncaissements,
  sessionId: string,
  moyens: readonly MoyenPaiement[],
): Partial<Record<Canal, number>> {
  const canaux: Partial<Record<Canal, number>> = {};
  for (const { canal, montant } of encaissementsParCompte(donnees, sessionId, moyens).values())
    canaux[canal] = (canaux[canal] ?? 0) + montant;
  return canaux;
}

export interface LigneCompteSession {
  cle: string;
  libelle: string;
  canal: Canal;
  ouverture: number;
  encaisse: number;
  frais: number;
  mouvements: number;
  attendu: number;
  /** Balance entered at the closing. */
  cloture: number | null;
  ecart: number | null;
}

/** Cash-up of the accounts followed by their balance, in the order in which the till opened them. */
export function lignesComptesSession(
  session: Session,
  encaissements: EncaissementsParCompte,
  clotures: Readonly<Record<string, number | null | undefined>>,
  moyens: readonly MoyenPaiement[],
  frais?: ReglagesTresorerie["frais"],
): LigneCompteSession[] {
  return Object.entries(soldesOuvertureSession(session)).map(([cle, ouverture]) => {
    const recu = encaissements.get(cle);
    const encaisse = recu?.montant ?? 0;
    const canal = recu?.canal ?? modeDuCompte(cle, moyens);
    const fraisPreleves = fraisCanal(canal, encaisse, frais);
    const mouvements = encaisse - fraisPreleves;
    const attendu = ouverture + mouvements;
    const cloture = clotures[cle] ?? null;
    return {
      cle,
      libelle: libelleCompteTresorerie(cle, moyens),
      canal,
      ouverture,
      encaisse,
      frais: fraisPreleves,
      mouvements,
      attendu,
      cloture,
      ecart: cloture === null ? null : cloture - attendu,
    };
  });
}

/** Money received per channel, as the balances of the accounts show it. */
export function recusFermeture(
  lignes: readonly LigneCompteSession[],
  encaissements: EncaissementsParCompte,
): Pick<Fermeture, "momo" | "recus"> {
  const recus = new Map<Canal, number>();
  const ajouter = (canal: Canal, montant: number) => recus.set(canal, (recus.get(canal) ?? 0) + montant);
  for (const { canal, cloture, attendu, ouverture, frais } of lignes)
    ajouter(canal, (cloture ?? attendu) - ouverture + frais);
  const suivies = new Set(lignes.map(({ cle }) => cle));
  for (const [cle, { canal, montant }] of encaissements)
    if (!suivies.has(cle) && recus.has(canal)) ajouter(canal, montant);

  const groupe = (canaux: readonly Canal[]) => {
    const presents = canaux.flatMap((canal) => {
      const montant = recus.get(canal);
      return montant === undefined ? [] : [[canal, montant] as const];
    });
    return presents.length ? Object.fromEntries(presents) : undefined;
  };
  const momo = groupe(["mtn", "orange", "momo"]);
  const autres = groupe(["carte", "virement", "cheque"]);
  return { ...(momo && { momo }), ...(autres && { recus: autres }) };
}
