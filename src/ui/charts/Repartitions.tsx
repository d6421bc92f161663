/*
 * Shows how amounts divide or compare, as horizontal bars in plain HTML without an axis. What the
 * full width stands for differs: the sum of the segments, the greatest value of all rows, or a
 * total that the caller gives. Debts by age go through one ordered list of brackets, which sets
 * the order in both bar and legend; labels and colours are looked up by the same keys.
 * `AncienneteDette` adds up the brackets and hands the sum to `BarreAnciennete`, which can also
 * stand alone.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { preciser } from "@/core/settings/textes";
import { Montant } from "@/ui/blocks/Montant";
import { classes } from "@/ui/theme/classes";
import { COULEUR_LAITON } from "./echelleAxe";
import type { Serie } from "./Graphiques";

/**
 * A negative value would lower the total and so swell the percentages of the others, while having
 * no share in the bar itself.
 */
interface Segment extends Serie {
  /** Not negative. */
  valeur: number;
}

interface ProprietesRepartition {
  /**
   * Bar and legend keep this order. A segment at 0 stays in the legend, but not in the bar.
   */
  segments: readonly Segment[];
  format: (valeur: number) => string;
  /** Accessible name of the bar. */
  libelle?: string;
}

/** One bar split into coloured shares, with its legend. Shares are rounded one by one. */
export function BarreRepartition({
  segments,
  format,
  libelle = traduire("Répartition par mode de paiement"),
}: ProprietesRepartition) {
  // Starts from 0, so an empty list gives 0 instead of throwing.
  const total = segments.reduce((somme, { valeur }) => somme + valeur, 0);
  // Without a total every share is 0 rather than NaN. As each is rounded alone, the sum may miss
  // 100: three equal segments give 33, 33 and 33.
  const part = (valeur: number) => (total ? Math.round((valeur / total) * 100) : 0);
  // The widths come from `flexGrow`, not from the rounded percentages, so the shares fill the bar
  // exactly once the gaps are taken off. That holds as long as the values add up to 1 or more.
  // Segments at 0 are filtered out because an empty one would still add a gap.
  return (
    <div className="@container">
      <div
        role="img"
        aria-label={libelle}
        className="flex h-2.5 gap-0.5 overflow-hidden rounded-full bg-surface-3"
      >
        {segments
          .filter(({ valeur }) => valeur > 0)
          .map(({ cle, libelle: nom, valeur, couleur }) => (
            <span
              key={cle}
              title={traduire("{libelle} : {valeur} ({part} %)", {
                libelle: nom,
                valeur: format(valeur),
                part: part(valeur),
              })}
              style={{ flexGrow: valeur, background: couleur }}
            />
          ))}
      </div>
      <ul className="mt-3 grid gap-x-8 gap-y-2 text-petit @md:grid-cols-2 @2xl:grid-cols-3">
        {segments.map(({ cle, libelle: nom, valeur, couleur }) => (
          <li key={cle} className="flex min-w-0 items-baseline gap-2">
            <span className="size-2.5 shrink-0 rounded-xs" style={{ background: couleur }} />
            <span className="min-w-0 flex-1 text-encre-2">{nom}</span>
            <span className="chiffres font-semibold whitespace-nowrap">{format(valeur)}</span>
            <span className="chiffres text-xs whitespace-nowrap text-encre-3">
              {traduire("{n} %", { n: part(valeur) })}
            </span>
          </li>
        ))}
      </ul>
    </div>
  );
}

interface ProprietesHorizontales {
  /**
   * Its order decides which value of a row gets which colour and name.
   */
  series: readonly Serie[];
  /** Values in the order of the series. */
  lignes: readonly { cle: string; libelle: string; valeurs: readonly number[] }[];
  format: (valeur: number) => string;
}

/** One group of bars per row, one bar per series. */
export function BarresHorizontales({ lignes, series, format }: ProprietesHorizontales) {
  // One scale for all rows, so that bars compare from one row to another: with 200 as the greatest
  // value, 50 takes 25% of the width. The 1 avoids a division by 0 when there are no rows, or only
  // zeros.
  const echelle = Math.max(1, ...lignes.flatMap(({ valeurs }) => valeurs));
  return (
    <div>
      <ul className="mb-4 flex flex-wrap gap-x-4 gap-y-1 text-xs text-encre-2">
        {series.map(({ cle, libelle, couleur }) => (
          <li key={cle} className="flex items-center gap-2">
            <span className="size-2.5 rounded-xs" style={{ background: couleur }} />
            {libelle}
          </li>
        ))}
      </ul>
      <ul className="flex flex-col gap-3">
        {lignes.map(({ cle, libelle, valeurs }) => (
          <li key={cle} className="grid grid-cols-[minmax(0,9rem)_minmax(0,2fr)] items-center gap-3">
            <span title={libelle} className="truncate text-petit text-encre-2">
              {libelle}
            </span>
            <span className="flex min-w-0 flex-col gap-1">
              {series.map((serie, rang) => {
                // A row with fewer values than there are series reads as 0 for the rest.
                const valeur = valeurs[rang] ?? 0;
                // A negative value has a bar without width, but its figure is still written. A
                // positive one keeps a minimum width, so that it can be seen. The maximum width
                // leaves room for the figure after the bar. The name of the series is there for
                // screen readers, since only the colour tells it on the screen.
                return (
                  <span
                    key={serie.cle}
                    title={preciser(serie.libelle, format(valeur))}
                    className="flex h-3.5 items-center gap-2"
                  >
                    <span
                      className={classes(
                        "h-2.5 max-w-[calc(100%-5.5rem)] rounded-r",
                        valeur > 0 && "min-w-0.5",
                      )}
                      style={{
                        width: `${(Math.max(0, valeur) / echelle) * 100}%`,
                        background: serie.couleur,
                      }}
                    />
                    <span className="chiffres text-2xs whitespace-nowrap text-encre-2">
                      <span className="sr-only">{serie.libelle} </span>
                      {format(valeur)}
                    </span>
                  </span>
                );
              })}
            </span>
          </li>
        ))}
      </ul>
    </div>
  );
}

/** The share of an item in the first one of a ranked list. */
export const BarreProportion = ({
  part,
  couleur = COULEUR_LAITON,
  className,
}: {
  /**
   * A fraction, not a percentage: 0.25 fills a quarter. It is held between 0 and 1, so 1.2 fills
   * the bar and -0.1 leaves it empty.
   */
  part: number;
  couleur?: string;
  className?: string;
}) => (
  <div className={classes("h-1.5 overflow-hidden rounded-full bg-surface-3", className)}>
    <div
      className="h-full rounded-full"
      style={{ width: `${Math.min(1, Math.max(0, part)) * 100}%`, background: couleur }}
    />
  </div>
);

/**
 * Takes its keys from the labels: a bracket added there becomes required in every value of this
 * type, and needs a colour below.
 */
type Anciennete = Readonly<Record<keyof typeof LIBELLES_ANCIENNETE, number>>;

/** Amounts owed by age in days, from the youngest. */
const LIBELLES_ANCIENNETE = {
  "0-30": traduire("0 à 30 j"),
  "31-60": traduire("31 à 60 j"),
  "61-90": traduire("61 à 90 j"),
  "90+": traduire("plus de 90 j"),
};

/**
 * Class names are written in full because Tailwind finds them by reading the source: one put
 * together at run time would have no style.
 */
const COULEURS_ANCIENNETE = {
  "0-30": "bg-succes",
  "31-60": "bg-laiton",
  "61-90": "bg-alerte",
  "90+": "bg-danger",
} as const;

/**
 * `Object.keys` keeps the order in which such keys are written, so the labels must stay sorted
 * from youngest to oldest. It returns plain strings, hence the cast.
 */
const TRANCHES = Object.keys(LIBELLES_ANCIENNETE) as (keyof Anciennete)[];

/** `total` is the amount that the full width stands for. */
export function BarreAnciennete({ anciennete, total }: { anciennete: Anciennete; total: number }) {
  // Also keeps the widths below from being divided by 0.
  if (total <= 0) return <>—</>;
  // Brackets at 0 or below have neither a width nor a place in the summary.
  const tranches = TRANCHES.filter((tranche) => anciennete[tranche] > 0);
  const resume = tranches
    .map((tranche) => preciser(LIBELLES_ANCIENNETE[tranche], formaterMontant(anciennete[tranche])))
    .join(" · ");
  // The widths are parts of `total`, not of the sum of the brackets: 50 out of 200 fills a
  // quarter, and what isn't covered shows the track. The summary serves both as accessible name
  // and as tooltip, since the colours alone tell no amounts.
  return (
    <div
      role="img"
      aria-label={resume}
      title={resume}
      className="flex h-1.5 min-w-16 overflow-hidden rounded-full bg-surface-3"
    >
      {tranches.map((tranche) => (
        <span
          key={tranche}
          className={COULEURS_ANCIENNETE[tranche]}
          style={{ width: `${(anciennete[tranche] / total) * 100}%` }}
        />
      ))}
    </div>
  );
}

/** The age of a debt, with its colour in the bars. */
export const AgeDette = ({ tranche }: { tranche: keyof Anciennete }) => (
  <span className="inline-flex items-center gap-1.5 whitespace-nowrap">
    <span className={classes("size-2 shrink-0 rounded-full", COULEURS_ANCIENNETE[tranche])} />
    {LIBELLES_ANCIENNETE[tranche]}
  </span>
);

/** What clients owe or suppliers are owed, by age, with its legend. */
export function AncienneteDette({ anciennete }: { anciennete: Anciennete }) {
  // As the sum is the full width, the bar is filled when no bracket is negative: 60 and 40 take
  // 60% and 40%.
  const total = TRANCHES.reduce((somme, tranche) => somme + anciennete[tranche], 0);
  // Without debt an empty track stands in place of the dash that `BarreAnciennete` would give. The
  // legend lists the brackets at 0 too, so its entries stay the same whatever the amounts.
  return (
    <div>
      {total > 0 ? (
        <BarreAnciennete anciennete={anciennete} total={total} />
      ) : (
        <div className="h-1.5 rounded-full bg-surface-3" />
      )}
      <ul className="mt-2.5 flex flex-wrap gap-x-4 gap-y-1 text-xs text-encre-2">
        {TRANCHES.map((tranche) => (
          <li key={tranche} className="flex items-center gap-1.5">
            <AgeDette tranche={tranche} />
            <Montant valeur={anciennete[tranche]} className="font-semibold text-encre" />
          </li>
        ))}
      </ul>
    </div>
  );
}
