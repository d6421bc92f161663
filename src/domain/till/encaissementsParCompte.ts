import type { Fermeture, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { memoriserListes, trierParDate } from "@/core/data/listes";
import {
  canalPaiement,
  cleComptePaiement,
  fraisCanal,
  libelleCompteTresorerie,
  modeDuCompte,
  soldesOuvertureSession,
  type VoieArgent,
} from "@/domain/payments/canaux";
import { fermetureDe } from "./bilanSession";

/** Money taken on an account that a till follows by its balance. */
export type EncaissementsParCompte = ReadonlyMap<string, { montant: number; canal: Canal }>;

interface Tenue {
  sessionId: string;
  debut: string;
  fin?: string;
}

/** Sessions that hold each account, and when, by start. */
const tenuesDesComptes = memoriserListes((listes) => {
  const tenues = new Map<string, Tenue[]>();
  for (const session of trierParDate(listes.sessions))
    for (const cle of Object.keys(soldesOuvertureSession(session))) {
      const fin = fermetureDe(listes, session._id)?.creeLe;
      tenues.set(cle, [...(tenues.get(cle) ?? []), { sessionId: session._id, debut: session.creeLe, fin }]);
    }
  return tenues;
});

type Comptes = Map<string, { montant: number; canal: Canal }>;

const encaissementsParSession = memoriserListes((listes, moyens: readonly MoyenPaiement[]) => {
  const tenues = tenuesDesComptes(listes);
  const parSession = new Map<string, Comptes>();
  const ajouter = (encaissement: VoieArgent, montant: number, sessionId: string, instant: string) => {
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
});

/** What comes in on an account counts for the till that holds it, wherever it was recorded. */
function detenteurDe(tenues: readonly Tenue[] | undefined, sessionId: string, instant: string): string {
  if (!tenues || tenues.some((tenue) => tenue.sessionId === sessionId)) return sessionId;
  const tenue = tenues.find(({ debut, fin }) => debut <= instant && (!fin || instant < fin));
  return tenue?.sessionId ?? sessionId;
}

export const encaissementsParCompte = (
  donnees: Collections,
  sessionId: string,
  moyens: readonly MoyenPaiement[],
): EncaissementsParCompte => encaissementsParSession(donnees, moyens).get(sessionId) ?? new Map();

export function encaissementsParCanal(
  donnees: Collections,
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
  {
    encaissements,
    clotures,
  }: { encaissements: EncaissementsParCompte; clotures: Readonly<Record<string, number | null | undefined>> },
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
