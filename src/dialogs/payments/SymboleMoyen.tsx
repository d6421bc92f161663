/*
 * Draws the icon of a payment mode in a round badge, with the colours of the mode unless the
 * payment means has one of its own.
 */
import type { CSSProperties } from "react";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { COULEURS_MODES_PAIEMENT } from "@/domain/till/comptageTiroir";
import { classes } from "@/ui/theme/classes";
import { ICONES_MODES } from "@/ui/theme/icones";

/** 15 %, as the last two digits of a colour: old browsers can't mix them. */
const OPACITE_FOND = "26";

interface Proprietes {
  moyen: Pick<MoyenPaiement, "mode" | "couleur">;
  className?: string;
}

/** A payment means in its colour. */
export function SymboleMoyen({ moyen: { mode, couleur }, className = "size-7" }: Proprietes) {
  const Symbole = ICONES_MODES[mode];
  // These are the mode's defaults. A colour of its own replaces the background, and the icon then
  // takes the text colour in both the light and the dark theme.
  const { fond, clair, sombre } = COULEURS_MODES_PAIEMENT[mode];
  // The opacity is glued to the end of the colour, so colours must be written with six hexadecimal
  // digits: `#336699` becomes `#33669926`, while a three-digit one would give an invalid colour.
  return (
    <span
      className={classes(
        "grid shrink-0 place-items-center rounded-full [color:var(--clair)] *:size-4 sombre:[color:var(--sombre)]",
        className,
      )}
      style={
        {
          backgroundColor: `${couleur ?? fond}${OPACITE_FOND}`,
          "--clair": couleur ? "var(--encre)" : clair,
          "--sombre": couleur ? "var(--encre)" : sombre,
        } as CSSProperties
      }
    >
      <Symbole />
    </span>
  );
}
