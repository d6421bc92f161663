import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  /** The foot of one card of the page, which scrolls with it. */
  carte?: boolean;
  children: ReactNode;
}

/** Stays at the bottom of a page while something there waits to be saved: nothing else moves when it comes. */
export const BarreBasse = ({ carte, children }: Proprietes) => (
  <div
    className={classes(
      "flex flex-wrap items-center justify-end gap-2 border-trait px-4 py-3 max-sm:*:grow",
      carte ? "border-t" : "sticky bottom-0 z-10 animate-monter rounded-xl border bg-surface shadow-flottant",
    )}
  >
    {children}
  </div>
);
