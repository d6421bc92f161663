import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeDe } from "@/core/data/listes";
import type { histoireStock } from "@/domain/stock/niveaux";
import type { ContexteArgent, FaitArgent } from "@/domain/till/faitsArgent";
import type { Compte, Journal } from "./comptes";

export interface LigneEcriture {
  compte: Compte;
  /** Id of a client, or name of a supplier or of another establishment. */
  tiers?: string;
  /** One of the two is 0. */
  debit: number;
  credit: number;
}

/** Worked out from what happened, never stored. */
export interface Ecriture {
  id: string;
  /** Business day. */
  date: Jour;
  /** Instant that orders the entries of a day. */
  le: string;
  journal: Journal;
  /** Reference of the supporting document. */
  piece: string;
  libelle: string;
  lignes: readonly LigneEcriture[];
}

/** What some entries leave on an account; a debit is positive. */
export const soldeEcritures = (ecritures: readonly Ecriture[], compte: Compte): number =>
  sommeDe(ecritures, ({ lignes }) =>
    sommeDe(lignes, (ligne) => (ligne.compte === compte ? ligne.debit - ligne.credit : 0)),
  );

/** What the entries depend on besides the documents. */
export interface Contexte extends ContexteArgent {
  /** First instant of a business day. */
  debutDe: (jour: Jour) => string;
  /** Present business day. */
  aujourdhui: Jour;
  /** VAT rate in percent, 0 without VAT. */
  taux: number;
  /** First day whose operations this device still has all; none when it keeps everything. */
  premier?: Jour;
  stock: ReturnType<typeof histoireStock>;
  /** What a unit of an article cost at an instant, where a document doesn't say. */
  cout: (articleId: string, instant: string) => number;
}

/** The entries of one kind of fact; now and then none, where a long calculation can be left for a moment. */
export type Fait = (donnees: Collections, contexte: Contexte) => Iterable<Ecriture | undefined>;

/** An amount on an account: a debit above 0, a credit below. */
export type Poste = readonly [compte: Compte, montant: number, tiers?: string];

type Entete = Omit<Ecriture, "piece" | "lignes"> & { piece?: string };

/** A document without a number is named by itself, always the same. */
const referenceDe = ({ id, journal }: Entete): string =>
  `${journal}-${id
    .replace(/[^0-9a-z]/gi, "")
    .slice(-8)
    .toUpperCase()}`;

/** A reason typed on two lines would break in two where an accountant reads it in. */
const surUneLigne = (texte: string): string => texte.replace(/\s+/g, " ").trim();

/**
 * Every entry is written here, debits first. Whatever the amounts, it balances: `solde` takes the rest. Nothing comes of
 * a fact without money.
 */
export function* ecrire(
  entete: Entete,
  postes: readonly Poste[],
  [compte, tiers]: readonly [solde: Compte, tiers?: string],
): Generator<Ecriture> {
  const arrondis = postes.map(([un, montant, sien]): Poste => [un, Math.round(montant), sien]);
  const reste: Poste = [compte, -sommeDe(arrondis, ([, montant]) => montant), tiers];
  const lignes = [...arrondis, reste]
    .filter(([, montant]) => montant)
    .sort(([, a], [, b]) => Number(a < 0) - Number(b < 0))
    .map(
      ([un, montant, sien]): LigneEcriture => ({
        compte: un,
        ...(sien && { tiers: sien }),
        debit: Math.max(0, montant),
        credit: Math.max(0, -montant),
      }),
    );
  const [libelle, piece] = [entete.libelle, entete.piece ?? ""].map(surUneLigne) as [string, string];
  if (lignes.length) yield { ...entete, libelle, piece: piece || referenceDe(entete), lignes };
}

/** What an entry has of the document that it comes from. */
export const datee = (
  { _id: id, creeLe: le }: { _id: string; creeLe: string },
  { jourDe }: Pick<Contexte, "jourDe">,
): Pick<Ecriture, "id" | "date" | "le"> => ({ id, date: jourDe(le), le });

/** Account and journal of the money that each mode or channel moves. */
const COMPTES_ARGENT: Readonly<Record<string, readonly [Compte, Journal]>> = {
  especes: ["571", "CA"],
  momo: ["552", "MM"],
  mtn: ["552", "MM"],
  orange: ["552", "MM"],
};
const BANQUE = ["521", "BQ"] as const;

export const argentDe = (mode: string | undefined): readonly [compte: Compte, journal: Journal] =>
  (mode && Object.hasOwn(COMPTES_ARGENT, mode) && COMPTES_ARGENT[mode]) || BANQUE;

/** When money moved, and on which accounts: what an entry has of the facts that it tells. */
export function argentPasse(
  faits: readonly FaitArgent[],
): Pick<Ecriture, "date" | "le" | "journal"> & { postes: readonly Poste[] } {
  const [{ jour: date, le, compte }] = faits as [FaitArgent];
  const postes = faits.map((fait): Poste => [argentDe(fait.compte)[0], fait.montant]);
  return { date, le, journal: argentDe(compte)[1], postes };
}
