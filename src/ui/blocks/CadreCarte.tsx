import type { ComponentProps, ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

export const CadreCarte = ({ className, ...reste }: ComponentProps<"div">) => (
  <div {...reste} className={classes("carte", className)} />
);

/** A live status. `className` gives its colour. */
export const PointPulse = ({ className = "bg-succes" }: { className?: string }) => (
  <span aria-hidden="true" className="relative inline-flex size-2 shrink-0">
    <span className={classes("absolute inset-0 animate-halo rounded-full opacity-70", className)} />
    <span className={classes("relative size-2 rounded-full", className)} />
  </span>
);

/** One row of a description list (`dl`). */
export const LigneInfo = ({ libelle, valeur }: { libelle: ReactNode; valeur: ReactNode }) => (
  <div className="flex items-baseline justify-between gap-4 py-1.5 text-petit">
    <dt className="shrink-0 text-encre-3">{libelle}</dt>
    <dd className="min-w-0 text-right font-medium wrap-anywhere">{valeur}</dd>
  </div>
);
