/*
 * Draws the brand mark: a tile with one letter and, unless `avecNom` is false, the name beside it
 * over a translated line. `taille` changes the tile and the name together.
 */
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";

interface ProprietesLogo {
  taille?: "md" | "lg";
  /** Without it the monogram stands alone. */
  avecNom?: boolean;
  className?: string;
}

export function LogoMarque({ taille = "md", avecNom = true, className }: ProprietesLogo) {
  const grand = taille === "lg";
  // The letter is hidden from screen readers while the name stands beside it, which would
  // otherwise be read after a stray "M"; alone, it is all there is to read.
  return (
    <span className={classes("inline-flex items-center gap-3", className)}>
      <span
        aria-hidden={avecNom}
        className={classes(
          "grid shrink-0 place-items-center bg-linear-to-br from-[#f2cd7e] to-[#b5872a] font-bold text-[#1a1407] shadow-laiton select-none",
          grand ? "size-12 rounded-[14px] text-2xl" : "size-9 rounded-[10px] text-lg",
        )}
      >
        M
      </span>
      {avecNom && (
        <span className="flex flex-col">
          <span
            className={classes("leading-tight font-bold tracking-tight", grand ? "text-2xl" : "text-base")}
          >
            Mavek
          </span>
          <span className="text-2xs font-medium tracking-[0.18em] whitespace-nowrap text-encre-3 uppercase">
            {traduire("Point de vente")}
          </span>
        </span>
      )}
    </span>
  );
}
