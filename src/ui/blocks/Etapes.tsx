/*
 * Shows how far a sequence of steps has come: a row of numbered names in a wide container, thin
 * bars under the present title in a narrow one. The choice follows the width of the container, not
 * of the screen. The ordered list serves assistive technology in both layouts, so the narrow
 * heading is hidden from it. When `rang` changes after the first render, an effect moves the focus
 * to the new present step.
 */
import { Check } from "lucide-react";
import { useEffect, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";

interface ProprietesFil {
  /**
   * `cle` is the React key of its step, so it must be unique in the list.
   */
  etapes: readonly { cle: string; titre: string }[];
  /** Of the present one. */
  rang: number;
  className?: string;
}

/** All steps with their names; where there is little room, only the present one's. */
export function FilEtapes({ etapes, rang, className }: ProprietesFil) {
  // Only the `li` at `rang` takes this ref, and its `tabIndex` of -1 lets `focus()` reach it
  // without adding a Tab stop.
  const courante = useRef<HTMLLIElement>(null);
  // The rank the effect last dealt with; it starts at the first `rang`, so mounting doesn't take
  // the focus.
  const montree = useRef(rang);
  useEffect(() => {
    if (montree.current === rang) return;
    montree.current = rang;
    // The button that was pressed may be gone; the reading goes on from the new step's name.
    courante.current?.focus();
  }, [rang]);
  // `rang` counts from 0: with `rang` 1 of 4 steps the heading gets n = 2 and total = 4, the first
  // step shows a check and the second its number, 2.
  return (
    <div className={classes("@container", className)}>
      <p aria-hidden="true" className="mb-2 flex items-baseline justify-between gap-3 @lg:hidden">
        <span className="truncate text-petit font-semibold">{etapes[rang]?.titre}</span>
        <span className="chiffres shrink-0 text-xs text-encre-3">
          {traduire("Étape {n} sur {total}", { n: rang + 1, total: etapes.length })}
        </span>
      </p>
      <ol aria-label={traduire("Étapes")} className="flex gap-1.5 @lg:gap-3">
        {etapes.map(({ cle, titre }, place) => (
          <li
            key={cle}
            ref={place === rang ? courante : undefined}
            tabIndex={place === rang ? -1 : undefined}
            aria-current={place === rang ? "step" : undefined}
            className={classes(
              "relative min-w-0 text-petit outline-none @max-lg:h-1.5 @max-lg:flex-1 @max-lg:rounded-full @lg:flex @lg:items-center @lg:gap-3",
              place <= rang ? "@max-lg:bg-laiton" : "@max-lg:bg-surface-3",
              place === rang ? "font-semibold" : "text-encre-3",
            )}
          >
            {place > 0 && <span aria-hidden="true" className="h-px w-6 bg-trait-fort @max-lg:hidden" />}
            <span className="flex h-10 min-w-0 items-center gap-2 @max-lg:sr-only">
              <span
                className={classes(
                  "chiffres grid size-6 shrink-0 place-items-center rounded-full text-xs font-semibold",
                  place === rang ? "bg-laiton text-laiton-encre" : "bg-surface-3 text-encre-2",
                )}
              >
                {place < rang ? <Check className="size-3.5" /> : place + 1}
              </span>
              <span className="truncate">{titre}</span>
            </span>
          </li>
        ))}
      </ol>
    </div>
  );
}
