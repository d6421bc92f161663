import { grouper } from "@/core/data/listes";

export interface Tri {
  /** Key of the column. */
  cle: string;
  decroissant?: boolean;
}

/** A row of the table: one of the data, or the heading of a group of them. */
export type Rangee<T> = { ligne: T; groupe?: undefined } | { groupe: string; lignes: readonly T[] };

type CleTri = string | number | null | undefined;

const ordreTextes = new Intl.Collator("fr", { numeric: true, sensitivity: "base" });

const comparer = (a: string | number, b: string | number): number =>
  typeof a === "number" && typeof b === "number" ? a - b : ordreTextes.compare(String(a), String(b));

/** What has no value comes last, whichever way the others go; equals keep their order. */
export function trier<T>(lignes: readonly T[], cle: (ligne: T) => CleTri, decroissant = false): readonly T[] {
  const connues: { ligne: T; valeur: string | number }[] = [];
  const sans: T[] = [];
  for (const ligne of lignes) {
    const valeur = cle(ligne);
    if (valeur == null || valeur === "") sans.push(ligne);
    else connues.push({ ligne, valeur });
  }
  const sens = decroissant ? -1 : 1;
  connues.sort((a, b) => sens * comparer(a.valeur, b.valeur));
  return [...connues.map(({ ligne }) => ligne), ...sans];
}

/** Rows in the order they show. Groups keep the order in which the data brings them, whatever their rows are sorted by. */
export function arranger<T>(
  lignes: readonly T[],
  groupe?: (ligne: T) => string,
  ordonner: (lignes: readonly T[]) => readonly T[] = (liste) => liste,
): readonly Rangee<T>[] {
  const rangees: Rangee<T>[] = [];
  const ajouter = (liste: readonly T[]) => {
    for (const ligne of ordonner(liste)) rangees.push({ ligne });
  };
  if (!groupe) ajouter(lignes);
  else
    for (const [titre, membres] of grouper(lignes, groupe)) {
      rangees.push({ groupe: titre, lignes: membres });
      ajouter(membres);
    }
  return rangees;
}
