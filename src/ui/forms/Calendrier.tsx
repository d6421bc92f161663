/*
 * Draws one month as a grid of days and reports the day that is pressed; its range helpers also
 * serve the month picker. The day that holds the keyboard's place is the only state, and the month
 * shown, its title and the first cell are derived from it on each render. Keys and month buttons
 * move that day, while a press on a day goes to the caller through onChoisir and comes back as
 * valeur. Days and months are compared as text, which follows the calendar because they are
 * written year first with fixed widths.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from "react";
import type { Jour, Mois } from "@/core/data/documents/formes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, jourLocal } from "@/core/settings/dates";
import { dateLongueCloture, nomMois } from "@/core/settings/fuseaux";
import { dateAMidi, decalerJour, decalerMois, lundiSemaine, moisDe, plusMois } from "@/core/settings/jours";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";

export interface Bornes<T extends Jour | Mois = Jour> {
  min?: T;
  max?: T;
}

/**
 * Both ends are included, and a missing end sets no limit: with min 2024-03-10, the 10th passes
 * and 2024-03-09 doesn't.
 */
export const dansBornes = <T extends Jour | Mois>(jour: T, { min, max }: Bornes<T>): boolean =>
  !(min && jour < min) && !(max && jour > max);

/** The nearest that may be chosen. */
export const borner = <T extends Jour | Mois>(jour: T, { min, max }: Bornes<T>): T =>
  min && jour < min ? min : max && jour > max ? max : jour;

interface Proprietes extends Bornes {
  /** Empty while none is chosen. */
  valeur: Jour | "";
  /**
   * Called by the day buttons and by the one for today; the calendar keeps no choice of its own.
   */
  onChoisir: (jour: Jour) => void;
}

/**
 * Six rows, since a month of 31 days that begins on a Sunday needs 6 + 31 = 37 cells and five rows
 * hold 35. The fixed count also keeps the height steady from month to month.
 */
const SEMAINES = [0, 1, 2, 3, 4, 5];
const JOURS = [0, 1, 2, 3, 4, 5, 6];

/** Days that a key moves by; whole months for two of them. */
function jourVise(jour: Jour, touche: string): Jour | undefined {
  // Home and End stay within the week: from Wednesday 2024-03-13 they lead to the 11th and the
  // 17th.
  const lundi = lundiSemaine(jour);
  const vises: Record<string, Jour> = {
    ArrowLeft: decalerJour(jour, -1),
    ArrowRight: decalerJour(jour, 1),
    ArrowUp: decalerJour(jour, -7),
    ArrowDown: decalerJour(jour, 7),
    Home: lundi,
    End: decalerJour(lundi, 6),
    PageUp: plusMois(jour, -1),
    PageDown: plusMois(jour, 1),
  };
  // Undefined for other keys, so that toucher leaves Tab and Enter to the browser.
  return vises[touche];
}

/** A month of days to choose from; the arrows, Home, End and the page keys move in it. */
export function Calendrier({ valeur, onChoisir, ...bornes }: Proprietes) {
  const aujourdhui = jourLocal(maintenantServeur());
  // Read at mount only, so a later valeur doesn't move it. Clamped because a disabled button can't
  // take the focus: with no choice, today 2024-03-15 and max 2024-03-10, it starts on the 10th.
  const [actif, setActif] = useState(() => borner(valeur || aujourdhui, bornes));
  const grille = useRef<HTMLTableElement>(null);
  const mois = moisDe(actif);
  // Often a day of the month before: 2024-03-01 is a Friday, so the grid starts on Monday
  // 2024-02-26 and its 42 cells end on 2024-04-07.
  const premier = lundiSemaine(`${mois}-01`);
  const titre = nomMois(mois);

  // The keyboard starts in the grid, on the chosen day.
  const aFocaliser = useRef(true);
  // Before the next key: Enter takes the day that has the focus.
  useLayoutEffect(() => {
    // The effect has no dependency list and runs after each render; without this flag, a press on
    // a month button would pull the focus into the grid.
    if (!aFocaliser.current) return;
    aFocaliser.current = false;
    grille.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true });
  });

  const changerMois = (n: number) => setActif(plusMois(actif, n));
  const toucher = (evenement: KeyboardEvent) => {
    const vise = jourVise(actif, evenement.key);
    if (!vise) return;
    // Keeps the arrows and the page keys from scrolling the page as well.
    evenement.preventDefault();
    // A move past a bound stops on it: PageDown from 2024-03-15 with max 2024-04-10 gives
    // 2024-04-10.
    setActif(borner(vise, bornes));
    aFocaliser.current = true;
  };

  return (
    <div className="w-84 max-w-full p-3">
      <div className="mb-2 flex items-center gap-1">
        <BoutonIcone
          icone={ChevronLeft}
          libelle={traduire("Mois précédent")}
          onClick={() => changerMois(-1)}
        />
        <span aria-live="polite" className="flex-1 text-center text-sm font-semibold first-letter:uppercase">
          {titre}
        </span>
        <BoutonIcone icone={ChevronRight} libelle={traduire("Mois suivant")} onClick={() => changerMois(1)} />
      </div>
      <table ref={grille} aria-label={titre} onKeyDown={toucher} className="w-full table-fixed">
        <thead>
          <tr>
            {JOURS.map((rang) => (
              <th key={rang} scope="col" className="h-8 text-xs font-medium text-encre-3">
                {formaterDate(dateAMidi(decalerJour(premier, rang)), { weekday: "short" }).slice(0, 3)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {SEMAINES.map((semaine) => (
            <tr key={semaine}>
              {JOURS.map((rang) => {
                // Row 2, column 4 is 2 * 7 + 4 = 18 days after the first cell: from 2024-02-26,
                // that is 2024-03-15.
                const jour = decalerJour(premier, semaine * 7 + rang);
                // Follows the caller's valeur, not actif, so moving with the keys chooses nothing.
                const choisi = jour === valeur;
                return (
                  <td key={jour} className="p-0">
                    <button
                      type="button"
                      tabIndex={jour === actif ? 0 : -1}
                      disabled={!dansBornes(jour, bornes)}
                      aria-label={dateLongueCloture(jour)}
                      aria-pressed={choisi}
                      aria-current={jour === aujourdhui ? "date" : undefined}
                      onClick={() => onChoisir(jour)}
                      className={classes(
                        "chiffres grid h-10 w-full place-items-center rounded-lg text-sm disabled:opacity-35",
                        choisi
                          ? "bg-laiton font-semibold text-laiton-encre"
                          : "enabled:hover:bg-surface-2 aria-[current]:font-bold aria-[current]:text-laiton",
                        moisDe(jour) !== mois && !choisi && "text-encre-3",
                      )}
                    >
                      {Number(jour.slice(8))}
                    </button>
                  </td>
                );
              })}
            </tr>
          ))}
        </tbody>
      </table>
      <div className="mt-2 flex justify-between gap-2 border-t border-trait pt-2">
        <span className="flex gap-1">
          <Bouton variante="fantome" taille="sm" onClick={() => changerMois(-12)}>
            {decalerMois(mois, -12).slice(0, 4)}
          </Bouton>
          <Bouton variante="fantome" taille="sm" onClick={() => changerMois(12)}>
            {decalerMois(mois, 12).slice(0, 4)}
          </Bouton>
        </span>
        <Bouton taille="sm" disabled={!dansBornes(aujourdhui, bornes)} onClick={() => onChoisir(aujourdhui)}>
          {traduire("Aujourd’hui")}
        </Bouton>
      </div>
    </div>
  );
}
