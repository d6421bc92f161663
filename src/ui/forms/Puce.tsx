import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  choisie: boolean;
  onClick: () => void;
  /** For the second of two levels. */
  petite?: boolean;
  children: ReactNode;
}

/** Narrows a list down to one of its families. */
export const Puce = ({ choisie, onClick, petite, children }: Proprietes) => (
  <button
    type="button"
    aria-pressed={choisie}
    onClick={onClick}
    className={classes(
      "flex shrink-0 items-center gap-2 rounded-full border font-medium whitespace-nowrap transition-colors focus-visible:-outline-offset-2",
      petite ? "h-10 px-3.5 text-petit" : "h-11 px-4 text-sm",
      choisie
        ? "border-laiton bg-laiton/10 text-laiton"
        : "border-trait bg-surface text-encre-2 hover:border-trait-fort hover:text-encre",
    )}
  >
    {children}
  </button>
);
