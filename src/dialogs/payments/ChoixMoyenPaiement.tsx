/*
 * Draws the payment means as a radio group in which a click or an arrow key selects at once. The
 * caller holds the selection: onChange reports an id, and the new valeur decides which button is
 * checked and reachable with Tab. The number of means sets the grid.
 */
import type { CSSProperties } from "react";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { libelleMoyen } from "@/core/settings/moyensPaiement";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { SymboleMoyen } from "./SymboleMoyen";

interface Proprietes {
  /** Accessible name of the group. */
  libelle?: string;
  moyens: readonly MoyenPaiement[];
  /** Id of the chosen means. */
  valeur: string;
  onChange: (id: string) => void;
}

/** The payment means of the establishment, each with its colour. */
export function ChoixMoyenPaiement({
  libelle = traduire("Mode de paiement"),
  moyens,
  valeur,
  onChange,
}: Proprietes) {
  // Up to six means fit on one row, with at least three columns so that one or two buttons don't
  // stretch across the whole width. Beyond six they go on two rows: 7 means give 4 columns, hence
  // rows of 4 and 3. The value reaches the grid through the CSS variable, from the sm width up.
  const colonnes = moyens.length > 6 ? Math.ceil(moyens.length / 2) : Math.max(3, moyens.length);
  return (
    <div
      role="radiogroup"
      aria-label={libelle}
      onKeyDown={(evenement) => {
        // The id is read from the data-moyen attribute of the radio that the arrow key leads to.
        // When there is none, nothing is selected.
        const id = suivreFleches(evenement, '[role="radio"]')?.dataset.moyen;
        if (id) onChange(id);
      }}
      style={{ "--colonnes": colonnes } as CSSProperties}
      className={classes(
        "grid gap-2 sm:grid-cols-[repeat(var(--colonnes),minmax(0,1fr))]",
        // On a phone, two even rows rather than one with a leftover.
        moyens.length === 4 ? "grid-cols-2" : "grid-cols-[repeat(auto-fit,minmax(6rem,1fr))]",
      )}
    >
      {moyens.map((moyen) => {
        // The checked radio alone takes part in the Tab order and the arrows reach the others, so
        // valeur has to match one of the means for the group to be reachable by keyboard.
        const choisi = moyen.id === valeur;
        return (
          <button
            key={moyen.id}
            type="button"
            role="radio"
            data-moyen={moyen.id}
            aria-checked={choisi}
            tabIndex={choisi ? 0 : -1}
            onClick={() => onChange(moyen.id)}
            className={classes(
              "flex min-h-12 min-w-0 items-center justify-center gap-1.5 rounded-xl border px-1.5 py-1.5 text-left text-xs leading-4 font-medium transition-colors disabled:opacity-45 sm:min-h-18 sm:flex-col sm:px-1 sm:text-center bas:min-h-11 bas:flex-row bas:py-0.5",
              choisi
                ? "border-laiton bg-laiton/10 text-laiton"
                : "border-trait bg-surface text-encre-2 hover:border-trait-fort hover:text-encre sombre:bg-surface-2",
            )}
          >
            <SymboleMoyen moyen={moyen} />
            <span className="max-w-full wrap-anywhere">{libelleMoyen(moyen)}</span>
          </button>
        );
      })}
    </div>
  );
}
