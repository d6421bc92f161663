/*
 * A rounded toggle button whose colours and `aria-pressed` both follow `choisie`, which the owner
 * holds.
 */
import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  choisie: boolean;
  /**
   * Carries no value: the owner decides what a press means, including one on a chip that is
   * already chosen.
   */
  onClick: () => void;
  children: ReactNode;
}

/** Narrows a list down to one of its families. */
export const Puce = ({ choisie, onClick, children }: Proprietes) => (
  <button
    type="button"
    aria-pressed={choisie}
    onClick={onClick}
    className={classes(
      "flex h-11 shrink-0 items-center gap-2 rounded-full border px-4 text-sm font-medium whitespace-nowrap transition-colors focus-visible:-outline-offset-2",
      choisie
        ? "border-laiton bg-laiton/10 text-laiton"
        : "border-trait bg-surface text-encre-2 hover:border-trait-fort hover:text-encre",
    )}
  >
    {children}
  </button>
);
