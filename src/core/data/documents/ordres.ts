/*
 * Comparison functions for sorting lists of documents, where a missing name counts as empty text
 * and a missing number as 0, so both come first in ascending order.
 */
import type { DocumentBase } from "./commun";

/** How two documents of a list follow each other. */
export type Ordre = (a: DocumentBase, b: DocumentBase) => number;

type Champs = DocumentBase & { nom?: string; role?: string; ordre?: number; numero?: number };

export const comparerFrancais = new Intl.Collator("fr").compare;
/**
 * The position is the rank: moving a word reorders the people sorted by role.
 */
const RANG_ROLES = ["proprietaire", "gerant", "caissier", "serveur", "barman", "cuisinier", "comptable"];

/**
 * By code units, whatever the language: instants of one ISO format then sort by time.
 */
const parTexte = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);
/** One that this version doesn't know comes last. */
const rangRole = ({ role = "" }: Champs): number =>
  RANG_ROLES.includes(role) ? RANG_ROLES.indexOf(role) : RANG_ROLES.length;

export const parId: Ordre = (a, b) => parTexte(a._id, b._id);
/** Oldest first. */
export const parCreation = (a: { creeLe?: string }, b: { creeLe?: string }): number =>
  parTexte(a.creeLe ?? "", b.creeLe ?? "");
export const parNom = (a: Champs, b: Champs) => comparerFrancais(a.nom ?? "", b.nom ?? "");
export const parOrdre = (a: Champs, b: Champs) => (a.ordre ?? 0) - (b.ordre ?? 0);
export const parNumero = (a: Champs, b: Champs) => (a.numero ?? 0) - (b.numero ?? 0);
/**
 * Equal ranks give 0, which lets the name decide: `gerant` (1) precedes `serveur` (3), two
 * `serveur` go by name.
 */
export const parRole = (a: Champs, b: Champs) => rangRole(a) - rangRole(b) || parNom(a, b);
