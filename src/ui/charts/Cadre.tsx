/*
 * Lays out what surrounds a chart: levels on the left, a rule across the plot for each, the
 * caller's drawing as `children`, and labels beneath. It keeps no state: the caller works out
 * levels and spacing, and hears through `onQuitter` when the pointer leaves the plot. The label
 * row is indented by `ml-11`, as wide as the `w-11` axis, so both must change together.
 */
import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

export const INFOBULLE =
  "pointer-events-none absolute z-10 rounded-lg border border-trait-fort bg-surface-3 px-2.5 py-1.5 text-xs whitespace-nowrap shadow-flottant";

interface ProprietesCadre {
  hauteur: number;
  /**
   * `niveau` runs from 0 at the bottom to 1 at the top and serves as React key, so no two may be
   * equal.
   */
  graduations: readonly { niveau: number; texte: string; zero: boolean }[];
  libelles: readonly string[];
  /**
   * One label in `pas` is drawn, from the first on: with 3, ranks 0, 3 and 6.
   */
  pas: number;
  /** Each label under its column, or under its point at the column's edge. */
  surPoints?: boolean;
  onQuitter?: () => void;
  children: ReactNode;
}

/** Axis, rules and row of labels around a plot. Levels are shares of the height, from the bottom. */
export function Cadre({
  hauteur,
  graduations,
  libelles,
  pas,
  surPoints,
  onQuitter,
  children,
}: ProprietesCadre) {
  const n = libelles.length;
  return (
    <div className={classes("chiffres text-2xs leading-4 text-encre-3", surPoints && "pr-2")}>
      <div className="flex pt-5">
        <div className="relative w-11 shrink-0" style={{ height: hauteur }}>
          {graduations.map(({ niveau, texte }) => (
            <span
              key={niveau}
              className="absolute right-2 translate-y-1/2 whitespace-nowrap"
              style={{ bottom: `${niveau * 100}%` }}
            >
              {texte}
            </span>
          ))}
        </div>
        <div className="relative min-w-0 flex-1" style={{ height: hauteur }} onPointerLeave={onQuitter}>
          {graduations.map(({ niveau, zero }) => (
            <span
              key={niveau}
              className={classes("absolute inset-x-0 h-px", zero ? "bg-trait-fort" : "bg-trait opacity-70")}
              style={{ bottom: `${niveau * 100}%` }}
            />
          ))}
          {children}
        </div>
      </div>
      <div aria-hidden="true" className="relative mt-2 ml-11 h-4">
        {libelles.map((libelle, rang) => {
          if (rang % pas) return null;
          // Of four columns, the first label stands at 12.5 % and the last at 87.5 %; of five
          // points, at 0 and 100 %. A single point goes to the middle, where 0 / 0 would give no
          // place.
          const place = surPoints ? (n <= 1 ? 0.5 : rang / (n - 1)) : (rang + 0.5) / n;
          return (
            <span
              key={rang}
              className="absolute -translate-x-1/2 whitespace-nowrap"
              style={{ left: `${place * 100}%` }}
            >
              {libelle}
            </span>
          );
        })}
      </div>
    </div>
  );
}
