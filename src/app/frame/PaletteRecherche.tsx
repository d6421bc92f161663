/*
 * Draws the header's search field and, on a press or on Ctrl or Cmd with K, a dialog that searches
 * pages and data as one types. The button holds two states: whether the palette is open, and the
 * ticket whose invoice is shown. The palette holds the query and the rank of the chosen line, and
 * derives its results from the query, the lists of the store and the navigation links. A result
 * opens itself: the palette only closes, then calls its `ouvrir`. Ranks count through the whole
 * flat list, so the arrow keys and the pointer share one choice across the groups.
 */
import { CornerDownLeft, Search, X } from "lucide-react";
import { type KeyboardEvent, useEffect, useId, useMemo, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { useNavigate } from "react-router";
import type { Ticket } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { FactureTicket } from "@/dialogs/documents/FactureTicket";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { useModale } from "@/ui/blocks/modale";
import { classes } from "@/ui/theme/classes";
import { type ResultatRecherche, resultatsRecherche } from "./resultatsRecherche";
import type { LienNavigation } from "./routesNavigation";

/**
 * Shared by the key hints of the field and those of the palette, so that they look alike.
 */
const TOUCHE =
  "rounded-md border border-trait bg-surface px-1.5 py-0.5 font-sans text-2xs leading-4 font-medium whitespace-nowrap text-encre-3";

/**
 * Decides only which hint is drawn on the field. The shortcut itself takes Ctrl or Cmd on every
 * system, so a wrong answer here costs a label and not the function.
 */
const surApple = () => /mac|iphone|ipad|ipod/i.test(navigator.platform);

/** The header's way into the palette, and its shortcut everywhere. */
export function BoutonRecherche({ liens }: { liens: readonly LienNavigation[] }) {
  // The palette is mounted only while this is true, so each opening starts with an empty query and
  // the first line chosen.
  const [ouverte, setOuverte] = useState(false);
  // Kept here and not in the palette, which is unmounted when a result opens: a ticket held there
  // would vanish with it.
  const [facture, setFacture] = useState<Ticket>();
  // Listening on the window makes the shortcut work wherever the focus is. The effect needs no
  // dependency because it calls nothing but a state setter, which React keeps the same between
  // renders.
  useEffect(() => {
    const raccourci = (evenement: globalThis.KeyboardEvent) => {
      // With Shift or Caps Lock the key arrives as "K", hence the lower case.
      if (!(evenement.ctrlKey || evenement.metaKey) || evenement.key.toLowerCase() !== "k") return;
      // Several browsers give this shortcut a use of their own, such as a search in the address
      // bar, which would take the focus away.
      evenement.preventDefault();
      // Sets and doesn't toggle: pressing the shortcut again leaves an open palette and its query
      // as they are.
      setOuverte(true);
    };
    window.addEventListener("keydown", raccourci);
    return () => window.removeEventListener("keydown", raccourci);
  }, []);

  return (
    <>
      <div className="relative grid size-10 shrink-0 place-items-center rounded-full text-encre-2 hover:bg-surface-2 hover:text-encre sm:flex sm:w-full sm:shrink sm:gap-2.5 sm:rounded-lg sm:border sm:border-trait sm:bg-surface-2 sm:px-3 sm:text-encre-3 sm:hover:border-trait-fort sm:hover:text-encre-2 sombre:sm:bg-fond">
        <Search className="size-4.5 sm:size-4" />
        <span aria-hidden="true" className="flex min-w-0 flex-1 items-center gap-2.5 max-sm:hidden">
          <span className="min-w-0 flex-1 truncate text-petit">
            {traduire("Rechercher une page, un article, un client, un ticket…")}
          </span>
          <kbd className={classes(TOUCHE, "max-md:hidden")}>{surApple() ? "⌘ K" : "Ctrl K"}</kbd>
        </span>
        {/* Laid over a field that is only drawn. */}
        <button
          type="button"
          aria-label={traduire("Rechercher partout")}
          aria-haspopup="dialog"
          onClick={() => setOuverte(true)}
          className="absolute inset-0 rounded-[inherit]"
        />
      </div>
      {ouverte && (
        <PaletteRecherche liens={liens} onFermer={() => setOuverte(false)} onFacture={setFacture} />
      )}
      {facture && <FactureTicket ticket={facture} onFermer={() => setFacture(undefined)} />}
    </>
  );
}

interface ProprietesPalette {
  liens: readonly LienNavigation[];
  onFermer: () => void;
  /** Shows the A4 invoice of a ticket that was found. */
  onFacture: (ticket: Ticket) => void;
}

/**
 * Rendered through a portal into the body, so that no ancestor in the header can clip it or hold
 * it in its own stacking order. The focus stays in the text field throughout; the chosen line is
 * only pointed at by `aria-activedescendant`.
 */
function PaletteRecherche({ liens, onFermer, onFacture }: ProprietesPalette) {
  const [recherche, setRecherche] = useState("");
  // The rank last asked for, which may lie beyond the end once the list gets shorter. Read
  // `choisi` below to know which line is really chosen.
  const [rang, setRang] = useState(0);
  const donnees = useListes();
  const naviguer = useNavigate();
  const refFenetre = useRef<HTMLDivElement>(null);
  // Prefix of the ids that tie the field to its list: `-liste` for the list, then `-0`, `-1` and
  // so on for the lines, by rank. It must stay the same in the field, in `choisir` and in the
  // lines.
  const id = useId();
  useModale(refFenetre, onFermer);

  // Moving the choice changes only `rang`, so it doesn't search again. `onFacture` must keep its
  // identity for that to hold, which it does as long as it is a state setter.
  const resultats = useMemo(
    () => resultatsRecherche(recherche, { donnees, liens, aller: naviguer, onFacture }),
    [recherche, donnees, liens, naviguer, onFacture],
  );
  // The store may change under an open palette and leave fewer results.
  const choisi = Math.min(rang, resultats.length - 1);

  // With no result `choisi` is min(0, -1) = -1, and reading that rank gives undefined: Enter then
  // does nothing and the palette stays open.
  const ouvrir = (resultat: ResultatRecherche | undefined) => {
    if (!resultat) return;
    // Closing comes first, so that what the result opens doesn't appear along with the palette.
    onFermer();
    resultat.ouvrir();
  };
  // For the keyboard alone, which can reach a line that is out of view. The pointer sets the rank
  // directly, since the line under it is already visible and scrolling would move the list beneath
  // it.
  const choisir = (suivant: number) => {
    setRang(suivant);
    // Every result is already in the page, so the next line can be found before React renders the
    // new choice. "nearest" leaves the list still when that line is in view; with no result there
    // is no element and nothing scrolls.
    document.getElementById(`${id}-${suivant}`)?.scrollIntoView({ block: "nearest" });
  };
  const toucher = (evenement: KeyboardEvent) => {
    const { key } = evenement;
    // The choice stops at both ends and doesn't wrap. Among 5 results, Down on rank 4 gives min(5,
    // 4) = 4. With none, min(0, -1) = -1 is raised to 0, so the rank never turns negative and the
    // first line is chosen once results come back.
    if (key === "ArrowDown") choisir(Math.max(0, Math.min(choisi + 1, resultats.length - 1)));
    else if (key === "ArrowUp") choisir(Math.max(choisi - 1, 0));
    else if (key === "Enter") ouvrir(resultats[choisi]);
    else return;
    // Reached only by the three keys handled above: the arrows would otherwise move the caret in
    // the field. Any other key has returned already and is typed as usual.
    evenement.preventDefault();
  };

  return createPortal(
    <div className="fixed inset-0 z-50 flex items-start justify-center px-3 pt-[10dvh]">
      <div aria-hidden="true" onClick={onFermer} className="absolute inset-0 animate-fondu bg-voile" />
      <div
        ref={refFenetre}
        role="dialog"
        aria-modal="true"
        aria-label={traduire("Rechercher partout")}
        tabIndex={-1}
        className="relative flex w-full max-w-xl animate-monter flex-col overflow-hidden rounded-2xl bg-surface text-encre shadow-flottant outline-none"
      >
        <div className="flex h-14 items-center gap-3 border-b border-trait px-4">
          <Search aria-hidden="true" className="size-4.5 text-encre-3" />
          <input
            autoFocus
            type="text"
            role="combobox"
            aria-label={traduire("Rechercher partout")}
            aria-expanded="true"
            aria-controls={`${id}-liste`}
            aria-activedescendant={choisi >= 0 ? `${id}-${choisi}` : undefined}
            autoComplete="off"
            spellCheck={false}
            placeholder={traduire("Rechercher une page, un article, un client, un ticket…")}
            value={recherche}
            onChange={({ target }) => {
              setRecherche(target.value);
              // The old rank would point at an unrelated result of the new query.
              setRang(0);
              // The list element survives from one query to the next and keeps its scroll
              // position, which would hide the first line, now the chosen one.
              document.getElementById(`${id}-liste`)?.scrollTo(0, 0);
            }}
            onKeyDown={toucher}
            className="h-full min-w-0 flex-1 bg-transparent text-titre text-ellipsis outline-none placeholder:text-encre-3"
          />
          <kbd className={classes(TOUCHE, "max-sm:hidden")}>{traduire("Échap")}</kbd>
          <BoutonIcone
            icone={X}
            libelle={traduire("Fermer")}
            onClick={onFermer}
            className="-mr-2 sm:hidden"
          />
        </div>
        <div
          id={`${id}-liste`}
          role="listbox"
          aria-label={traduire("Résultats")}
          className="max-h-[60dvh] overflow-y-auto overscroll-contain p-2"
        >
          {parGroupe(resultats).map(({ groupe, debut, membres }) => (
            <div key={groupe} role="group" aria-label={groupe}>
              <div
                aria-hidden="true"
                className="px-3 pt-3 pb-1.5 text-2xs leading-4 font-semibold tracking-wider text-encre-3 uppercase"
              >
                {groupe}
              </div>
              {membres.map((resultat, i) => (
                <LigneResultat
                  key={resultat.cle}
                  id={`${id}-${debut + i}`}
                  resultat={resultat}
                  choisi={debut + i === choisi}
                  onSurvol={() => setRang(debut + i)}
                  onOuvrir={() => ouvrir(resultat)}
                />
              ))}
            </div>
          ))}
        </div>
        {resultats.length === 0 && (
          <p role="status" className="px-4 pt-4 pb-8 text-center text-encre-3 wrap-anywhere">
            {traduire("Aucun résultat pour « {recherche} »", { recherche: recherche.trim() })}
          </p>
        )}
        <div className="flex flex-wrap gap-x-5 gap-y-1 border-t border-trait px-4 py-2.5 text-xs text-encre-3 max-sm:hidden">
          <span>
            <kbd className={TOUCHE}>↑ ↓</kbd> {traduire("pour choisir")}
          </span>
          <span>
            <kbd className={TOUCHE}>↵</kbd> {traduire("pour ouvrir")}
          </span>
          <span>
            <kbd className={TOUCHE}>{traduire("Échap")}</kbd> {traduire("pour fermer")}
          </span>
        </div>
      </div>
    </div>,
    document.body,
  );
}

/** Results of one group follow one another. */
function parGroupe(resultats: readonly ResultatRecherche[]) {
  // `debut` is the rank of a group's first member in the flat list, which lets a line find its own
  // rank as `debut + i`. Results in groups A, A, B, B give `debut` 0 and 2, so the second line of
  // B has rank 3.
  const groupes: { groupe: string; debut: number; membres: ResultatRecherche[] }[] = [];
  for (const [debut, resultat] of resultats.entries()) {
    const dernier = groupes.at(-1);
    // Only the last group is compared. Results of one group that were split by another would make
    // two entries of the same name, and that name is also the React key. For the first result
    // there is no last group, so one is opened.
    if (dernier?.groupe === resultat.groupe) dernier.membres.push(resultat);
    else groupes.push({ groupe: resultat.groupe, debut, membres: [resultat] });
  }
  return groupes;
}

interface ProprietesLigne {
  id: string;
  resultat: ResultatRecherche;
  choisi: boolean;
  onSurvol: () => void;
  onOuvrir: () => void;
}

/**
 * A real button for the press, but out of the Tab order, since the keyboard chooses from the text
 * field. Its highlight follows `aria-selected`, so what is seen and what is announced can't
 * differ.
 */
function LigneResultat({ id, resultat, choisi, onSurvol, onOuvrir }: ProprietesLigne) {
  // The capital matters: JSX takes a tag in lower case for an HTML element and not for a
  // component.
  const { icone: Symbole, libelle, detail } = resultat;
  return (
    <button
      id={id}
      type="button"
      role="option"
      aria-selected={choisi}
      tabIndex={-1}
      // Only a pointer that moves chooses: lines also slide under one that rests.
      onPointerMove={onSurvol}
      onClick={onOuvrir}
      className="group flex min-h-11 w-full items-center gap-3 rounded-lg px-3 py-1.5 text-left aria-selected:bg-surface-2"
    >
      <span className="grid size-8 shrink-0 place-items-center rounded-lg bg-surface-2 text-encre-3 group-aria-selected:bg-laiton/12 group-aria-selected:text-laiton">
        <Symbole className="size-4" />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate text-sm font-medium">{libelle}</span>
        {detail && <span className="chiffres block truncate text-xs text-encre-3">{detail}</span>}
      </span>
      {choisi && <CornerDownLeft aria-hidden="true" className="size-4 text-encre-3" />}
    </button>
  );
}
