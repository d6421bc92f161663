/*
 * Draws a grid of tracks against steps of time, as rows or as columns, with bars laid over the
 * cells and a line for now. The cells and bars of each track are left to `CasesPiste`; the
 * headings, the sums and the line are drawn here. Presses and keys are handled once, on the frame:
 * the button is found from the event target, and its data attributes lead back to a bar, or to a
 * track and a step. Those attributes hold positions, so `pistes` and `pas` must be in the order
 * that was drawn.
 */
import { type CSSProperties, type ReactNode, useMemo, useRef } from "react";
import { grouper } from "@/core/data/listes";
import { classes } from "@/ui/theme/classes";
import { boutonVise } from "./fleches";
import { type Barre, type Case, CasesPiste, type Pas, type Piste, type PisteNommee } from "./Piste";
import { useArretUnique, useMaintenantEnVue } from "./vueGrille";

export type { Barre, Case, Pas, Piste, PisteNommee };

interface Proprietes {
  /** Accessible name. */
  libelle: string;
  /** Each track is a row and time runs to the right; with `colonnes`, each is a column and time runs down. */
  colonnes?: boolean;
  pistes: readonly Piste[];
  pas: readonly Pas[];
  /** Keep the same function while what it tells is the same. */
  cellule: (piste: PisteNommee, pas: Pas) => Case;
  /** `pas` and `piste` are their ids. */
  onCellule: (piste: string, pas: string) => void;
  /**
   * Each bar names its track by id; one whose track isn't in `pistes` is not drawn.
   */
  barres?: readonly Barre[];
  /**
   * Without it a press on a bar does nothing: it doesn't fall through to the cell below.
   */
  onBarre?: (id: string) => void;
  /** Bars leave the top of the cells free, where these show something. */
  sousContenu?: boolean;
  /** Where the line for now stands, in steps. */
  maintenant?: number;
  /** Above the headings of the tracks, above their sums, and before the sums of the steps. */
  titres?: { pistes?: ReactNode; totaux?: ReactNode; totauxPas?: ReactNode };
  /** Sizes as CSS variables: see `.grille`. */
  className?: string;
}

/**
 * One shared array, so that a track without bars gets the same reference at each drawing.
 */
const AUCUNE: readonly Barre[] = [];

/** Tracks that time runs through: people by day, rooms by night, hours by person, the weeks of a month. */
export function Grille({
  libelle,
  colonnes = false,
  pistes,
  pas,
  cellule,
  onCellule,
  barres = AUCUNE,
  onBarre,
  sousContenu = false,
  maintenant,
  titres = {},
  className,
}: Proprietes) {
  const cadre = useRef<HTMLDivElement>(null);
  const parPiste = useMemo(() => grouper(barres, ({ piste }) => piste), [barres]);
  // A string made from the first step's id and the position of the current one (-1 if there is
  // none) stays equal when `pas` is rebuilt with the same content.
  useMaintenantEnVue(cadre, `${pas[0]?.id} ${pas.findIndex(({ actuel }) => actuel)}`);
  const suivreFocus = useArretUnique(cadre);

  // The press may land on something inside a button, hence `closest`; outside of any button it is
  // ignored. Enter and Space on a focused button arrive here too, as clicks.
  const presser = (cible: Element) => {
    const bouton = cible.closest<HTMLElement>("button[data-piste]");
    if (!bouton) return;
    const { barre, piste, debut } = bouton.dataset;
    // Compared with undefined because an empty id would still be a bar. Otherwise the positions,
    // read as text, are turned into ids: "2" and "0" give the third track and the first step.
    if (barre !== undefined) onBarre?.(barre);
    else onCellule(pistes[Number(piste)]!.id, pas[Number(debut)]!.id);
  };

  // One track with a heading is enough to reserve the space in all rows, which keeps the cells
  // aligned under their steps.
  const avecTitres = pistes.some(({ titre }) => titre !== undefined);
  const avecTotaux = pistes.some(({ total }) => total !== undefined);
  // Also passed straight to `map`, so `rang` must stay the second parameter and be the position in
  // `pistes`.
  const casesDe = (piste: Piste, rang: number) => (
    <CasesPiste
      key={piste.id}
      {...{ rang, piste, pas, cellule, colonnes }}
      barres={parPiste.get(piste.id) ?? AUCUNE}
    />
  );
  // Both ends are included, and a time outside of the steps draws nothing. With 12 steps, 3 gives
  // 0.25 of the length.
  const ligne = maintenant !== undefined && maintenant >= 0 && maintenant <= pas.length && (
    <div
      aria-hidden="true"
      className="maintenant-grille"
      style={{ "--ici": maintenant / pas.length } as CSSProperties}
    />
  );

  return (
    <div
      ref={cadre}
      role="group"
      aria-label={libelle}
      style={{ "--pas": pas.length, "--pistes": pistes.length } as CSSProperties}
      onClick={({ target }) => presser(target as Element)}
      onFocus={suivreFocus}
      onKeyDown={(evenement) => {
        const depart = (evenement.target as Element).closest<HTMLElement>("button[data-piste]");
        const vise =
          depart &&
          boutonVise(evenement.currentTarget, depart, evenement.key, { colonnes, couvre: !sousContenu });
        // A key that leads nowhere keeps what the browser does with it; the default is prevented
        // only when the focus moves.
        if (!vise) return;
        evenement.preventDefault();
        vise.focus();
      }}
      className={classes(
        "grille",
        colonnes && "en-colonnes",
        avecTitres && "titree",
        avecTotaux && "totalisee",
        sousContenu && "sous-contenu",
        className,
      )}
    >
      {colonnes ? (
        <>
          <div className="entete-grille">
            <div className="coin-grille" />
            {pistes.map(({ id, titre }) => (
              <div key={id} className="min-w-0 flex-1 border-l border-trait px-2 py-1.5">
                {titre}
              </div>
            ))}
          </div>
          <div className="corps-grille">
            <div aria-hidden="true" className="coin-grille">
              {pas.map(({ id, titre }, i) => (
                <div key={id} className="heure-grille">
                  {i > 0 && titre}
                </div>
              ))}
            </div>
            {pistes.map(casesDe)}
            {ligne}
          </div>
        </>
      ) : (
        <>
          <div className="entete-grille">
            {avecTitres && <div className="coin-grille">{titres.pistes}</div>}
            {pas.map(({ id, titre, actuel }) => (
              <div key={id} data-actuel={actuel || undefined} className="titre-pas">
                {titre}
              </div>
            ))}
            {avecTotaux && <div className="total-grille">{titres.totaux}</div>}
          </div>
          <div className="relative">
            {pistes.map((piste, rang) => (
              <div key={piste.id} className="flex border-b border-trait last:border-0">
                {avecTitres && <div className="coin-grille">{piste.titre}</div>}
                {casesDe(piste, rang)}
                {avecTotaux && <div className="total-grille">{piste.total}</div>}
              </div>
            ))}
            {ligne}
          </div>
          {titres.totauxPas && (
            <div className="pied-grille">
              <div className="coin-grille">{titres.totauxPas}</div>
              {pas.map(({ id, total }) => (
                <div key={id} className="titre-pas">
                  {total}
                </div>
              ))}
              {avecTotaux && <div className="total-grille" />}
            </div>
          )}
        </>
      )}
    </div>
  );
}
