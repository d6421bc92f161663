import type { ReactNode } from "react";
import { sommeDe } from "@/core/data/listes";
import { Montant } from "@/ui/blocks/Montant";

/** What a cell becomes when there is only room for cards: on a phone, in a narrow panel, with large text. */
export type PlaceCarte =
  /** Heading of the card; the first column, unless another says so. */
  | "titre"
  /** The figure beside the heading. */
  | "valeur"
  /** Under the heading, without the name of its column. */
  | "sousTitre"
  /** With the name of its column; what a column is by default. */
  | "detail"
  /** Buttons, whose column has a name for assistive technology only. */
  | "actions"
  /** Left out, and kept as long as there is a table. */
  | "tableau"
  /** Left out; on a screen a little too narrow, the table leaves it out too. */
  | "absente";

export interface Colonne<T> {
  cle: string;
  titre: string;
  /** Nothing shows as a dash, and takes no room on a card. */
  cellule?: (ligne: T) => ReactNode;
  /** An amount in minor units, in place of `cellule`: shown, aligned, sorted and summed by itself. */
  montant?: (ligne: T) => number | null | undefined;
  /** What the rows are sorted by when the heading is pressed; amounts have theirs. */
  tri?: (ligne: T) => string | number | null | undefined;
  /** Other figures than amounts: quantities, percentages. */
  droite?: boolean;
  /** In rem. The columns without one share what remains. */
  largeur?: number;
  carte?: PlaceCarte;
  /** In the rows of groups and at the foot of the table: the sum of the amounts, or what it makes of the rows. */
  total?: true | ((lignes: readonly T[]) => ReactNode);
}

/** For a few rows, newest first, that need no choice of order. */
export const sansTri = <T,>(colonnes: readonly Colonne<T>[]): readonly Colonne<T>[] =>
  colonnes.map(({ tri, ...colonne }) => colonne);

/** Least width of a column without its own, in rem. */
const LARGEUR_LIBRE = 9;

export const aDroite = <T,>({ droite, montant }: Colonne<T>) => droite ?? !!montant;

export const placeCarte = <T,>(colonnes: readonly Colonne<T>[], colonne: Colonne<T>): PlaceCarte =>
  colonne.carte ??
  (colonne === colonnes[0] && !colonnes.some(({ carte }) => carte === "titre") ? "titre" : "detail");

export function contenuCellule<T>({ cellule, montant }: Colonne<T>, ligne: T): ReactNode {
  if (cellule) return cellule(ligne);
  const valeur = montant?.(ligne);
  return valeur == null ? null : <Montant valeur={valeur} />;
}

export function contenuTotal<T>({ total, montant }: Colonne<T>, lignes: readonly T[]): ReactNode {
  if (typeof total === "function") return total(lignes);
  return total && montant ? <Montant valeur={sommeDe(lignes, (ligne) => montant(ligne) ?? 0)} /> : null;
}

/** The columns that a width in rem has room for, or nothing when only cards are readable. */
export function colonnesPourLargeur<T>(
  colonnes: readonly Colonne<T>[],
  largeur: number,
): readonly Colonne<T>[] | undefined {
  const tientDans = (choix: readonly Colonne<T>[]) =>
    sommeDe(choix, (colonne) => colonne.largeur ?? LARGEUR_LIBRE) <= largeur;
  if (tientDans(colonnes)) return colonnes;
  const essentielles = colonnes.filter(({ carte }) => carte !== "absente");
  return tientDans(essentielles) ? essentielles : undefined;
}
