/*
 * Draws the breakdown of a sum as rows with a label, an amount, a percentage and a bar, then a
 * line for the total. The percentage is measured against the total but the bar against the first
 * part, which is why the order of the parts matters. Rows become toggle buttons when a selection
 * callback is given and stay plain blocks otherwise; the selection itself is held by the caller.
 */
import { traduire } from "@/core/i18n/traduire";
import { Montant } from "@/ui/blocks/Montant";
import { BarreProportion } from "@/ui/charts/Repartitions";
import { classes } from "@/ui/theme/classes";

interface Part {
  cle: string;
  libelle: string;
  montant: number;
}

interface Proprietes {
  /** Largest first. */
  parts: readonly Part[];
  total: { libelle: string; montant: number };
  /** A press on one chooses it, or gives it up again. */
  choisie?: string;
  /**
   * Receives the key of the pressed row even when that row is already chosen, so clearing the
   * choice is up to the caller.
   */
  onChoisir?: (cle: string) => void;
}

/** What a sum is made of, each part as large as it weighs. */
export function PartsMontants({ parts, total, choisie, onChoisir }: Proprietes) {
  // Parts of 600, 300 and 100 out of 1000 read 60, 30 and 10 %, with bars at 1, 0.5 and about
  // 0.17. Percentages are rounded one by one, so three equal parts show 33 % each and add up to
  // 99. The fallback of 1 serves an empty list, where no row divides by it.
  const premiere = parts[0]?.montant ?? 1;
  return (
    <>
      <ul className={onChoisir ? "p-2" : "px-4 py-2"}>
        {parts.map(({ cle, libelle, montant }) => {
          const contenu = (
            <>
              <span className="flex items-baseline gap-3 text-sm">
                <span className="min-w-0 flex-1 wrap-anywhere">{libelle}</span>
                <Montant valeur={montant} className="font-semibold" />
                <span className="chiffres w-10 text-right text-xs text-encre-3">
                  {traduire("{n} %", { n: Math.round((montant / total.montant) * 100) })}
                </span>
              </span>
              <BarreProportion part={montant / premiere} className="mt-1.5" />
            </>
          );
          return (
            <li key={cle}>
              {onChoisir ? (
                <button
                  type="button"
                  aria-pressed={cle === choisie}
                  onClick={() => onChoisir(cle)}
                  className={classes(
                    "block w-full rounded-lg px-2 py-2 text-left hover:bg-surface-2",
                    cle === choisie && "bg-surface-2 ring-1 ring-laiton",
                  )}
                >
                  {contenu}
                </button>
              ) : (
                <div className="py-2">{contenu}</div>
              )}
            </li>
          );
        })}
      </ul>
      <p className="flex items-baseline justify-between gap-3 border-t border-trait px-4 py-3 text-sm font-semibold">
        {total.libelle}
        <Montant valeur={total.montant} />
      </p>
    </>
  );
}
