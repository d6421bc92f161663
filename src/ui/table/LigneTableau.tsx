/*
 * Draws one row of a table, as cells under their columns or as a single card, and the cells of
 * totals. Both forms take a column's content from contenuCellule and its place from placeCarte, so
 * a column is described once. The row is told whether it is active, chosen or pressable and
 * handles no press itself. It hands its element to mesurer and keeps its controls in step with the
 * Tab key.
 */
import { Fragment, memo, type ReactNode, useCallback, useLayoutEffect, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterEntier } from "@/core/settings/formats";
import { classes } from "@/ui/theme/classes";
import { aDroite, type Colonne, contenuCellule, contenuTotal, placeCarte } from "./colonnes";

const CELLULE = "border-b border-trait px-3 py-px first:pl-4 last:pr-4";

interface ProprietesLigne<T> {
  ligne: T;
  colonnes: readonly Colonne<T>[];
  enCarte: boolean;
  rang: number;
  /** The row that the Tab key reaches, with its buttons. */
  active: boolean;
  /**
   * Changes only the look of the row, its pointer and its colour under it.
   */
  pressable: boolean;
  /** Undefined when rows can't be chosen. */
  choisie: boolean | undefined;
  mesurer: (element: HTMLTableRowElement | null) => void;
}

/**
 * memo drops the type parameter of a generic component, hence the cast where it is wrapped. A row
 * is skipped only if all its props are the same, so columns and mesurer should keep their identity
 * between renders.
 */
function Ligne<T>({
  ligne,
  colonnes,
  enCarte,
  rang,
  active,
  pressable,
  choisie,
  mesurer,
}: ProprietesLigne<T>) {
  const rangee = useRef<HTMLTableRowElement>(null);
  // One element serves two refs. Were this function new at each render, React would call it with
  // null and then with the element every time, and mesurer with it.
  const attacher = useCallback(
    (element: HTMLTableRowElement | null) => {
      rangee.current = element;
      mesurer(element);
    },
    [mesurer],
  );
  // Has no dependency list on purpose: cells may draw new links or buttons at any render of the
  // row, and these would otherwise be Tab stops in a row that isn't active.
  useLayoutEffect(() => {
    for (const controle of rangee.current?.querySelectorAll<HTMLElement>("a, button, input, select") ?? [])
      controle.tabIndex = active ? 0 : -1;
  });
  const caseACocher = choisie !== undefined && <CaseACocher cochee={choisie} />;
  // rang counts from 0 and the head is row 1, so the first row is 2. An undefined choisie leaves
  // aria-selected out, which differs from false: the row can't be chosen at all.
  return (
    <tr
      ref={attacher}
      data-index={rang}
      aria-rowindex={rang + 2}
      aria-selected={choisie}
      tabIndex={active ? 0 : -1}
      className={classes(
        "h-11 scroll-mt-12 scroll-mb-14 -outline-offset-2",
        pressable && "cursor-pointer hover:bg-surface-2",
        choisie && "bg-surface-2",
      )}
    >
      {enCarte ? (
        <td className="border-b border-trait px-4 py-2">
          <div className="flex gap-2">
            {caseACocher}
            <Carte ligne={ligne} colonnes={colonnes} />
          </div>
        </td>
      ) : (
        <>
          {caseACocher && <td className="border-b border-trait pl-2">{caseACocher}</td>}
          {colonnes.map((colonne) => (
            <Cellule
              key={colonne.cle}
              colonne={colonne}
              place={placeCarte(colonnes, colonne)}
              ligne={ligne}
            />
          ))}
        </>
      )}
    </tr>
  );
}

/** Only the rows that come into sight are drawn while one scrolls. */
export const LigneTableau = memo(Ligne) as typeof Ligne;

/**
 * It only shows the state. readOnly tells React that a checked box without onChange is meant.
 */
const CaseACocher = ({ cochee }: { cochee: boolean }) => (
  <label className="-my-1 -ml-2 grid size-10 shrink-0 cursor-pointer place-items-center">
    <input
      type="checkbox"
      data-choix
      checked={cochee}
      readOnly
      aria-label={traduire("Sélectionner la ligne")}
      className="case"
    />
  </label>
);

function Cellule<T>({ colonne, place, ligne }: { colonne: Colonne<T>; place: string; ligne: T }) {
  const contenu = contenuCellule(colonne, ligne);
  const classeCellule = classes(
    CELLULE,
    "wrap-anywhere",
    (aDroite(colonne) || place === "actions") && "chiffres text-right",
  );
  // The title is a row header, so that a screen reader can name the row while moving through its
  // other cells.
  if (place === "titre")
    return (
      <th scope="row" className={classes(classeCellule, "text-left font-medium")}>
        {contenu}
      </th>
    );
  // Tested value by value because 0 is something to show, which a plain falsy test would replace
  // with a dash. false is what a condition with && leaves.
  const vide = contenu == null || contenu === "" || contenu === false;
  return (
    <td className={classeCellule}>
      {vide && place !== "actions" ? <span className="text-encre-3">—</span> : contenu}
    </td>
  );
}

/** The cells of a row that have something to say, each at its place of the card. */
function Carte<T>({ ligne, colonnes }: { ligne: T; colonnes: readonly Colonne<T>[] }) {
  // Columns are gathered by place and keep their order within it, so several may share one.
  const places: Record<string, { cle: string; titre: string; contenu: ReactNode }[]> = {};
  for (const colonne of colonnes) {
    const contenu = contenuCellule(colonne, ligne);
    // A card leaves out what a cell would show as a dash, its title included.
    if (contenu == null || contenu === "" || contenu === false) continue;
    const place = placeCarte(colonnes, colonne);
    places[place] = [...(places[place] ?? []), { cle: colonne.cle, titre: colonne.titre, contenu }];
  }
  // Places that got nothing become empty lists. Only these five are drawn.
  const { titre = [], valeur = [], sousTitre = [], detail = [], actions = [] } = places;
  return (
    <div data-carte="" className="flex min-w-0 flex-1 items-center gap-2">
      <div className="min-w-0 flex-1">
        <div className="flex items-center justify-between gap-3">
          <div className="min-w-0 font-medium wrap-anywhere">
            {titre.map(({ cle, contenu }) => (
              <Fragment key={cle}>{contenu}</Fragment>
            ))}
          </div>
          {valeur.map(({ cle, contenu }) => (
            <div key={cle} className="chiffres shrink-0 text-right font-semibold">
              {contenu}
            </div>
          ))}
        </div>
        {sousTitre.length + detail.length > 0 && (
          <dl className="flex flex-wrap items-center gap-x-3 text-xs leading-4.5 text-encre-2">
            {sousTitre.map(({ cle, titre: nom, contenu }) => (
              <div key={cle} className="min-w-0 wrap-anywhere empty:hidden">
                <dt className="sr-only">{nom}</dt>
                <dd className="inline">{contenu}</dd>
              </div>
            ))}
            {detail.map(({ cle, titre: nom, contenu }) => (
              // A cell may find nothing to say only once it is drawn.
              <div key={cle} className="flex min-w-0 items-baseline gap-1.5 has-[>dd:empty]:hidden">
                <dt className="shrink-0 text-encre-3">{nom}</dt>
                <dd className="min-w-0 wrap-anywhere">{contenu}</dd>
              </div>
            ))}
          </dl>
        )}
      </div>
      {actions.map(({ cle, contenu }) => (
        <div key={cle} className="-my-1 -mr-2 flex shrink-0 items-center">
          {contenu}
        </div>
      ))}
    </div>
  );
}

interface ProprietesTotaux<T> {
  titre: ReactNode;
  lignes: readonly T[];
  colonnes: readonly Colonne<T>[];
  enCarte: boolean;
  /** Cells that stand before the first column. */
  avant: number;
}

/** Title and figures of a group, or of the whole table: each figure under its column. */
export function CellulesTotaux<T>({ titre, lignes, colonnes, enCarte, avant }: ProprietesTotaux<T>) {
  // A card has no headings above it, so each figure carries its column's title, except the one in
  // the "valeur" place, which cards show without a title too.
  if (enCarte)
    return (
      <th scope="row" className="border-b border-trait px-4 py-2 text-left">
        <div className="flex flex-wrap items-baseline justify-between gap-x-4">
          <span>{titre}</span>
          {colonnes
            .filter(({ total }) => total)
            .map((colonne) => (
              <span key={colonne.cle} className="chiffres">
                {placeCarte(colonnes, colonne) !== "valeur" && (
                  <span className="mr-1.5 text-xs font-normal text-encre-3">{colonne.titre}</span>
                )}
                {contenuTotal(colonne, lignes)}
              </span>
            ))}
        </div>
      </th>
    );
  const premier = colonnes.findIndex(({ total }) => total);
  // The title spans the columns before the first total. With five columns, the first total at
  // index 2 and avant 1, it spans 3 and cells follow for indexes 2 to 4. It takes at least one
  // column, and all of them when none has a total.
  const debut = premier < 0 ? colonnes.length : Math.max(1, premier);
  return (
    <>
      <th scope="row" colSpan={debut + avant} className={classes(CELLULE, "text-left")}>
        {titre}
      </th>
      {colonnes.slice(debut).map((colonne) => (
        <td key={colonne.cle} className={classes(CELLULE, "chiffres", aDroite(colonne) && "text-right")}>
          {contenuTotal(colonne, lignes)}
        </td>
      ))}
    </>
  );
}

/**
 * The space before the count is real text, so name and number stay apart when read aloud.
 */
export const TitreGroupe = ({ groupe, nombre }: { groupe: string; nombre: number }) => (
  <>
    {groupe} <span className="ml-1 text-xs font-normal text-encre-3">{formaterEntier(nombre)}</span>
  </>
);
