import type { Fermeture, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { memoriserListes, trierParDate } from "@/core/data/listes";
import {
  cleComptePaiement,
  estCanalMobile,
  fraisCanal,
  libelleCompteTresorerie,
  modeDuCompte,
  soldesOuvertureSession,
  type VoieArgent,
} from "@/domain/payments/canaux";
import { fermetureDe } from "./bilanSession";
import {
  argentDeplace,
  compteDuCanal,
  especesPassees,
  fournisseursPayes,
  type PassageArgent,
  reglementsRecus,
  remboursements,
  ventesPayees,
} from "./passagesArgent";

/** What moved an account that a till follows by its balance. */
export interface PassagesCompte {
  canal: Canal;
  /** Taken from clients: operators count their fees on it, whatever is refunded. */
  recu: number;
  /** In all, refunds and what suppliers or other accounts got deducted. */
  montant: number;
}

export type EncaissementsParCompte = ReadonlyMap<string, PassagesCompte>;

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

const encaissementsParSession = memoriserListes((listes, moyens: readonly MoyenPaiement[]) => {
  const tenues = tenuesDesComptes(listes);
  const parSession = new Map<string, Map<string, PassagesCompte>>();
  const ajouter = (sessionId: string, cle: string, { canal, recu, montant }: PassagesCompte) => {
    const comptes = parSession.get(sessionId) ?? new Map<string, PassagesCompte>();
    parSession.set(sessionId, comptes);
    const connu = comptes.get(cle) ?? { recu: 0, montant: 0 };
    comptes.set(cle, { canal, recu: connu.recu + recu, montant: connu.montant + montant });
  };

  const recus = [...ventesPayees(listes, moyens), ...reglementsRecus(listes, moyens)];
  for (const passage of [...recus, ...remboursements(listes, moyens)]) {
    const { source, le, canal, montant } = passage;
    const { sessionId } = source;
    const cle = compteDe(passage, tenues, moyens);
    if (cle && sessionId)
      ajouter(detenteurDe(tenues.get(cle), sessionId, le), cle, {
        canal,
        recu: Math.max(0, montant),
        montant,
      });
  }
  for (const { le, canal, montant } of [
    ...especesPassees(listes),
    ...fournisseursPayes(listes),
    ...argentDeplace(listes),
  ]) {
    const tenu = canal !== "especes" && compteTenu(comptesTenus(tenues, le, moyens), canal);
    if (tenu) ajouter(tenu.sessionId, tenu.cle, { canal: tenu.canal, recu: 0, montant });
  }
  return parSession;
});

/** A balance that is read, at an opening or a closing, holds what came in up to that very instant. */
const tenueA = (tenues: readonly Tenue[], instant: string): Tenue | undefined =>
  tenues.find(({ debut, fin }) => debut < instant && (!fin || instant <= fin));

/** What comes in on an account counts for the till that holds it, wherever it was recorded. */
function detenteurDe(tenues: readonly Tenue[] | undefined, sessionId: string, instant: string): string {
  if (!tenues || tenues.some((tenue) => tenue.sessionId === sessionId)) return sessionId;
  return tenueA(tenues, instant)?.sessionId ?? sessionId;
}

interface CompteTenu {
  cle: string;
  canal: Canal;
  sessionId: string;
}

/** The accounts that some till held at an instant. */
const comptesTenus = (
  tenues: ReadonlyMap<string, readonly Tenue[]>,
  instant: string,
  moyens: readonly MoyenPaiement[],
): CompteTenu[] =>
  [...tenues].flatMap(([cle, siennes]) => {
    const tenue = tenueA(siennes, instant);
    return tenue ? { cle, canal: modeDuCompte(cle, moyens), sessionId: tenue.sessionId } : [];
  });

/**
 * The account of a client's money. What says its mode alone, as a tab that is settled and a refund do, is on that of its
 * operator, else on the one that there is.
 */
function compteDe(
  { source, le, canal }: PassageArgent<VoieArgent, Canal>,
  tenues: ReadonlyMap<string, readonly Tenue[]>,
  moyens: readonly MoyenPaiement[],
): string | null {
  const dite = cleComptePaiement(source, moyens);
  if (!dite || dite !== source.mode) return dite;
  const operateur = source.momo?.operateur ?? source.operateur;
  const sien = operateur && moyens.find((moyen) => moyen.actif && moyen.operateur === operateur);
  if (sien) return sien.id;
  // Cards may have a plain account that no till follows; Mobile Money is always on some phone.
  const simple = dite === "momo" ? tenues.has(dite) : moyens.some(({ id, actif }) => actif && id === dite);
  if (simple) return dite;
  const [seul, ...autres] = comptesTenus(tenues, le, moyens).filter((tenu) => tenu.canal === canal);
  return seul && !autres.length ? seul.cle : dite;
}

/** Where nobody said from which phone a supplier was paid, it is the one that there is. */
function compteTenu(tenus: readonly CompteTenu[], canal: string): CompteTenu | undefined {
  const compte = compteDuCanal(canal);
  const sien = tenus.find((tenu) => compteDuCanal(tenu.canal) === compte);
  const telephones = tenus.filter((tenu) => estCanalMobile(tenu.canal));
  return sien ?? (canal === "momo" && telephones.length === 1 ? telephones[0] : undefined);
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
    const { canal, recu, montant } = encaissements.get(cle) ?? {
      canal: modeDuCompte(cle, moyens),
      recu: 0,
      montant: 0,
    };
    const fraisPreleves = fraisCanal(canal, recu, frais);
    const mouvements = montant - fraisPreleves;
    const attendu = ouverture + mouvements;
    const cloture = clotures[cle] ?? null;
    return {
      cle,
      libelle: libelleCompteTresorerie(cle, moyens),
      canal,
      ouverture,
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
