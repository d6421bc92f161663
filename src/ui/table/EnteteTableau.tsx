/*
 * Draws the head of a table, where the order of the rows is chosen and all rows can be ticked. It
 * keeps no state: the order comes in as tri, and each press or choice hands the next one to onTri,
 * undefined for no order. Columns get a heading each, with a button if they sort; rows shown as
 * cards get one cell with a list instead.
 */
import { ArrowDown, ArrowUp, ChevronsUpDown } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { classes } from "@/ui/theme/classes";
import type { Tri } from "./arranger";
import { aDroite, type Colonne } from "./colonnes";

interface Proprietes<T> {
  colonnes: readonly Colonne<T>[];
  enCarte: boolean;
  tri: Tri | undefined;
  onTri: (tri: Tri | undefined) => void;
  /** On a phone the order is chosen among the tools above, or is no matter for a few rows. */
  sansTri: boolean;
  /** The box that chooses all rows. */
  toutes?: { cochee: boolean; partielle: boolean; onChange: () => void };
}

/**
 * montant counts only when tri is null or undefined: a tri of false keeps a column from sorting
 * even if it has a montant.
 */
export const estTriable = <T,>({ tri, montant }: Colonne<T>) => !!(tri ?? montant);

/** Figures are looked at from the greatest down. */
const premierTri = <T,>(colonne: Colonne<T>): Tri => ({ cle: colonne.cle, decroissant: aDroite(colonne) });

/** Stays in sight at the top of what scrolls. */
const FIXE = "sticky top-0 z-10 border-b border-trait bg-surface";

export function EnteteTableau<T>({ colonnes, enCarte, tri, onTri, sansTri, toutes }: Proprietes<T>) {
  // Matters for cards only, and must agree with ChoixTri, which draws nothing for fewer than two
  // sortable columns. Above columns, a single sortable one still gets its button.
  const triables = colonnes.filter(estTriable).length > 1;
  const caseToutes = toutes && (
    <label className="-ml-2 flex h-10 w-fit cursor-pointer items-center gap-3 px-2.5">
      <input
        type="checkbox"
        ref={(element) => {
          // indeterminate has no HTML attribute, so it is set on the element. This function is new
          // at each render, so React calls it again and the box follows partielle; it is also
          // called with null, hence the test.
          if (element) element.indeterminate = toutes.partielle;
        }}
        checked={toutes.cochee}
        onChange={toutes.onChange}
        aria-label={traduire("Tout sélectionner")}
        className="case"
      />
      {enCarte && !triables && traduire("Tout sélectionner")}
    </label>
  );
  if (enCarte) {
    // Without a box or a choice of order the head would be an empty bar.
    if (!caseToutes && !triables) return null;
    return (
      <thead className={classes(!caseToutes && sansTri && "max-sm:hidden")}>
        <tr aria-rowindex={1}>
          <th scope="col" className={classes(FIXE, "px-4 py-1.5 text-left font-normal")}>
            <div className="flex items-center gap-2">
              {caseToutes}
              <ChoixTri
                colonnes={colonnes}
                tri={tri}
                onTri={onTri}
                className={classes("flex-1", sansTri && "max-sm:hidden")}
              />
            </div>
          </th>
        </tr>
      </thead>
    );
  }
  // This row is number 1 for assistive technology; the rows of LigneTableau count on from 2.
  return (
    <thead className="text-xs text-encre-3">
      <tr aria-rowindex={1}>
        {caseToutes && <th className={classes(FIXE, "pl-2")}>{caseToutes}</th>}
        {colonnes.map((colonne) => (
          <th
            key={colonne.cle}
            scope="col"
            aria-sort={tri?.cle === colonne.cle ? (tri.decroissant ? "descending" : "ascending") : undefined}
            className={classes(
              FIXE,
              "h-10 px-3 font-medium first:pl-4 last:pr-4",
              aDroite(colonne) ? "text-right" : "text-left",
            )}
          >
            {colonne.carte === "actions" ? (
              <span className="sr-only">{colonne.titre}</span>
            ) : estTriable(colonne) ? (
              <BoutonTri colonne={colonne} tri={tri} onTri={onTri} />
            ) : (
              colonne.titre
            )}
          </th>
        ))}
      </tr>
    </thead>
  );
}

/** The order of rows that show as cards. */
export function ChoixTri<T>({
  colonnes,
  tri,
  onTri,
  className,
}: Pick<Proprietes<T>, "colonnes" | "tri" | "onTri"> & { className?: string }) {
  const triables = colonnes.filter(estTriable);
  if (triables.length < 2) return null;
  // Stays undefined when the order is by a column that isn't in this list: the list then shows no
  // choice, and the button that reverses is left out.
  const choisie = triables.find(({ cle }) => cle === tri?.cle);
  return (
    <div className={classes("flex min-w-0 items-center gap-2", className)}>
      <ListeDeroulante
        aria-label={traduire("Trier par")}
        value={choisie?.cle ?? ""}
        onChange={({ target }) => {
          const colonne = triables.find(({ cle }) => cle === target.value);
          // A newly chosen column starts in its own first direction, whatever the last one had.
          // When no column matches, undefined goes out and the order is dropped.
          onTri(colonne && premierTri(colonne));
        }}
        className="min-w-0 flex-1"
      >
        <option value="">{traduire("Trier par…")}</option>
        {triables.map(({ cle, titre }) => (
          <option key={cle} value={cle}>
            {titre}
          </option>
        ))}
      </ListeDeroulante>
      {tri && choisie && (
        <BoutonIcone
          icone={tri.decroissant ? ArrowDown : ArrowUp}
          libelle={traduire("Inverser l’ordre")}
          onClick={() => onTri({ ...tri, decroissant: !tri.decroissant })}
        />
      )}
    </div>
  );
}

/** First press, then the other way round, then the order in which the rows came. */
function BoutonTri<T>({
  colonne,
  tri,
  onTri,
}: Pick<Proprietes<T>, "tri" | "onTri"> & { colonne: Colonne<T> }) {
  const premier = premierTri(colonne);
  const actif = tri?.cle === colonne.cle;
  // Both sides are made booleans so that a missing decroissant equals false. For a column of
  // figures the presses give descending, ascending, then undefined; for one of text, ascending,
  // descending, then undefined.
  const inverse = actif && !!tri.decroissant !== !!premier.decroissant;
  const Fleche = actif ? (tri.decroissant ? ArrowDown : ArrowUp) : ChevronsUpDown;
  return (
    <button
      type="button"
      onClick={() =>
        onTri(actif ? (inverse ? undefined : { ...premier, decroissant: !premier.decroissant }) : premier)
      }
      className={classes(
        "-mx-1.5 inline-flex h-10 max-w-full items-center gap-1 px-1.5 hover:text-encre",
        aDroite(colonne) && "flex-row-reverse",
        actif && "font-semibold text-encre",
      )}
    >
      <span className="truncate">{colonne.titre}</span>
      <Fleche className={classes("size-3.5", !actif && "opacity-50")} />
    </button>
  );
}
