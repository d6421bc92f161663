/*
 * Draws a touch keypad that edits an amount held by its parent. Each key turns the current value
 * into the next one and passes it up, so the pad keeps no state.
 */
import { Delete } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { taperMontant } from "@/domain/orders/calculEncaissement";
import { classes } from "@/ui/theme/classes";

/**
 * Listed in display order. These eleven keys and the erase button after them fill four rows of
 * three.
 */
const TOUCHES = ["1", "2", "3", "4", "5", "6", "7", "8", "9", "00", "0"];

interface Proprietes {
  /**
   * Undefined stands for an amount that isn't entered.
   */
  valeur: number | undefined;
  onChange: (valeur: number | undefined) => void;
  className?: string;
}

/** Marks the field that the pad types into, where the pad shows. */
export const classeCible = (vise: boolean): string | undefined =>
  vise ? "sm:[&_.saisie]:border-laiton/70" : undefined;

/** Types whole units of the currency into a money field. */
export function PaveNumerique({ valeur, onChange, className }: Proprietes) {
  // `null` stands for the erase key. The currency's decimals are read at each press, not kept from
  // an earlier one.
  const taper = (touche: string | null) =>
    onChange(taperMontant(valeur, touche, deviseEtablissement().decimales));
  const classeTouche =
    "bouton chiffres h-full min-h-12 bas:min-h-9 bg-surface-2 text-lg font-semibold text-encre hover:bg-surface-3";
  return (
    <div
      role="group"
      aria-label={traduire("Pavé numérique")}
      className={classes("grid grid-cols-3 gap-2", className)}
    >
      {TOUCHES.map((touche) => (
        <button key={touche} type="button" onClick={() => taper(touche)} className={classeTouche}>
          {touche}
        </button>
      ))}
      <button
        type="button"
        aria-label={traduire("Effacer un chiffre")}
        onClick={() => taper(null)}
        className={classeTouche}
      >
        <Delete className="size-5" />
      </button>
    </div>
  );
}
