/*
 * Wraps blocks in a section whose visible heading is also its accessible name; a given className
 * replaces the default wrapping row entirely.
 */
import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

/** A heading and the blocks it shows. */
export const Groupe = ({
  titre,
  className = "flex flex-wrap items-center gap-3",
  children,
}: {
  titre: string;
  className?: string;
  children: ReactNode;
}) => (
  <section aria-label={titre}>
    <h2 className="mb-3 text-xs font-semibold text-encre-3">{titre}</h2>
    <div className={classes(className)}>{children}</div>
  </section>
);
