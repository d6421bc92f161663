/*
 * Draws a bar of tabs and a pager, both controlled: neither keeps the current choice, they report
 * a press through `onChange` and show it once the owner passes the new value back. In the bar, a
 * click and the arrow keys end in that same call, and the new `valeur` then makes a layout effect
 * bring the open tab into view. The pager shares no state with the bar.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes, type Icone } from "@/ui/theme/classes";
import { Bouton } from "./Bouton";
import { montrerDansBande, useBordsFondus, useChoisiEnVue } from "./Defileur";
import { suivreFleches } from "./fleches";

export interface Onglet<Id extends string = string> {
  id: Id;
  libelle: ReactNode;
  icone?: Icone;
  /** Shown whenever it is given, 0 included. */
  compte?: number;
}

/** Pixels over which a bar that scrolls fades out, and that stay free beside the open tab. */
const BORD = 24;

interface ProprietesOnglets<Id extends string> {
  /** None while something else decides what shows, such as a search. */
  valeur: Id | undefined;
  onChange: (id: Id) => void;
  options: readonly Onglet<Id>[];
  /** Accessible name of the bar. */
  libelle?: string;
  /** A quiet line of text, for what is seldom chosen. */
  discret?: boolean;
  className?: string;
}

export function Onglets<Id extends string>({
  valeur,
  onChange,
  options,
  libelle,
  discret = false,
  className,
}: ProprietesOnglets<Id>) {
  const barre = useRef<HTMLDivElement>(null);
  // Whether the effect below has run before. A ref, since a change to it must not draw the bar
  // again.
  const montree = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bar moves when the choice does
  useLayoutEffect(() => {
    // A new bar stands at its first tab: nothing to measure, which would cost a whole layout.
    const auDebut = !montree.current && options[0]?.id === valeur;
    // Set after `auDebut` is read, so that only the first run can skip the move. With tabs a, b
    // and c, a bar that opens on a stays put, one that opens on b moves, and going back from b to
    // a moves it too.
    montree.current = true;
    if (barre.current && !auDebut) montrerDansBande(barre.current, BORD, "instant");
  }, [valeur]);

  useChoisiEnVue(barre, BORD);
  useBordsFondus(barre, BORD);

  // The one tab that the Tab key reaches; the arrows lead to the others. With a, b and c it is b
  // when `valeur` is b, and a when `valeur` is undefined or matches no option: without that
  // fallback every tab would have a `tabIndex` of -1 and the keyboard could not enter the bar.
  const premier = options.some(({ id }) => id === valeur) ? valeur : options[0]?.id;
  return (
    <div
      ref={barre}
      role="tablist"
      aria-label={libelle}
      onKeyDown={(evenement) => {
        // The id is read back from the `data-onglet` that each button carries, so that attribute
        // and this line must change together.
        const id = suivreFleches(evenement, '[role="tab"]')?.dataset.onglet;
        if (id !== undefined) onChange(id as Id);
      }}
      className={classes(
        "sans-barre flex w-fit max-w-full gap-1 overflow-x-auto",
        !discret && "rounded-xl border border-trait bg-surface-2 p-0.5",
        className,
      )}
    >
      {options.map(({ id, libelle: texte, icone: Symbole, compte }) => {
        const choisi = id === valeur;
        return (
          <button
            key={id}
            type="button"
            role="tab"
            data-onglet={id}
            aria-selected={choisi}
            tabIndex={id === premier ? 0 : -1}
            onClick={() => onChange(id)}
            className={classes(
              "flex h-9.5 shrink-0 items-center justify-center gap-2 rounded-[0.625rem] text-petit font-medium whitespace-nowrap transition-colors focus-visible:-outline-offset-2 max-sm:h-10",
              discret ? "px-2 underline-offset-4 hover:underline" : "grow px-3",
              choisi
                ? discret
                  ? "text-laiton"
                  : "bg-surface text-encre shadow-carte sombre:bg-surface-3"
                : "text-encre-2 hover:text-encre",
            )}
          >
            {Symbole && <Symbole className={classes("size-4", choisi && "text-laiton")} />}
            {texte}
            {compte !== undefined && (
              <span
                className={classes(
                  "chiffres min-w-5 rounded-full px-1.5 text-center text-2xs leading-4.5 font-semibold",
                  choisi ? "bg-laiton text-laiton-encre" : "bg-surface-3 text-encre-2",
                )}
              >
                {compte}
              </span>
            )}
          </button>
        );
      })}
    </div>
  );
}

interface ProprietesPagination {
  /** Counts from 1. */
  page: number;
  pages: number;
  onChange: (page: number) => void;
  className?: string;
}

export function Pagination({ page, pages, onChange, className }: ProprietesPagination) {
  // Nothing to turn with one page or none. Past this line, page 1 of 3 disables the first button
  // and page 3 the second, so `onChange` gets 2 from either end.
  if (pages <= 1) return null;
  return (
    <nav
      aria-label={traduire("Pages")}
      className={classes("flex flex-wrap items-center justify-center gap-3", className)}
    >
      <Bouton taille="sm" icone={ChevronLeft} disabled={page <= 1} onClick={() => onChange(page - 1)}>
        {traduire("Précédente")}
      </Bouton>
      <span className="chiffres text-petit text-encre-2">
        {traduire("Page {page} sur {pages}", { page, pages })}
      </span>
      <Bouton taille="sm" disabled={page >= pages} onClick={() => onChange(page + 1)}>
        {traduire("Suivante")}
        <ChevronRight className="size-4" />
      </Bouton>
    </nav>
  );
}
