/*
 * Draws values as vertical bars or as lines over an axis with round steps. A chart finds the
 * extremes of its values, has `echelleAxe` choose a step, and turns each value into a place on the
 * plot; `FigureGraphique` then shows the chart, its skeleton or its empty state. Over the plot
 * lies a row of equal cells that take the focus, one per column or point, so that mouse, keyboard
 * and a sliding finger reach the same values. `suivreDoigt` finds a cell by its place in that row
 * alone, so nothing else may stand in it.
 */
import { type CSSProperties, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { joindre, preciser } from "@/core/settings/textes";
import { classes } from "@/ui/theme/classes";
import { Cadre, INFOBULLE } from "./Cadre";
import {
  COULEUR_LAITON,
  echelleAxe,
  graduationsDe,
  montantCompact,
  nombreCompact,
  pasLibelles,
} from "./echelleAxe";
import { type EtatsGraphique, FigureGraphique, LegendeComparaison, suivreDoigt } from "./FigureGraphique";

export interface Colonne {
  /**
   * React key of the column: unique within the chart.
   */
  cle: string;
  /** Written under the column. */
  libelle: string;
  /**
   * Zero or less draws no bar, but the cell still takes the focus and tells the value.
   */
  valeur: number;
  /** The same in the earlier period. */
  precedente?: number;
  /** Heading of the tooltip and accessible name. */
  infobulle: string;
  /**
   * One more line in the tooltip; it isn't part of the accessible name.
   */
  detail?: string;
}

interface ProprietesBarres extends EtatsGraphique {
  colonnes: readonly Colonne[];
  /**
   * Writes the full value for the tooltip and the accessible name. The axis and the mark over the
   * highest bar use the compact form instead.
   */
  format: (valeur: number) => string;
  /** Height of the plot, in px. */
  hauteur?: number;
  /** The values count things; without it they are amounts. */
  entiers?: boolean;
  /** Name of the earlier period ("Hier"), when the columns have its values. */
  comparaison?: string;
}

/** Vertical bars of one series. */
export function GraphiqueBarres({
  colonnes,
  format,
  hauteur = 224,
  entiers = false,
  comparaison,
  ...etats
}: ProprietesBarres) {
  // The 0 keeps the maximum of an empty list from being -Infinity.
  const maximum = Math.max(0, ...colonnes.map(({ valeur }) => valeur));
  // The axis must also hold the earlier values, or a stroke higher than the bars would leave the
  // plot.
  const plusHaut = Math.max(maximum, ...colonnes.map(({ precedente = 0 }) => precedente));
  // With 37 as the highest value, a quarter is 9.25, the step is rounded up to 10 and the top is
  // 40. The top is never 0, so values can be divided by it.
  const { pas, haut } = echelleAxe(plusHaut, 4, entiers);
  // Without any value above 0 the axis goes from 0 to 4 by default. Those are plain numbers, which
  // `montantCompact` would wrongly divide by the factor of the currency.
  const compact = entiers || !plusHaut ? nombreCompact : montantCompact;
  // Only one bar is marked: the first, when several share the maximum. -1 matches no column, so a
  // chart without a bar has no mark.
  const marquee = maximum > 0 ? colonnes.findIndex(({ valeur }) => valeur === maximum) : -1;
  return (
    <FigureGraphique {...etats} hauteur={hauteur} rien={!plusHaut}>
      {comparaison && (
        <div className="flex text-xs text-encre-2">
          <LegendeComparaison nom={comparaison} />
        </div>
      )}
      <Cadre
        hauteur={hauteur}
        graduations={graduationsDe(pas, haut).map((v) => ({
          niveau: v / haut,
          texte: compact(v),
          zero: v === 0,
        }))}
        libelles={colonnes.map(({ libelle }) => libelle)}
        pas={pasLibelles(colonnes.length)}
      >
        <div className="absolute inset-0 flex touch-pan-y" onPointerMove={suivreDoigt}>
          {colonnes.map((colonne, rang) => (
            <Barre
              key={colonne.cle}
              colonne={colonne}
              haut={haut}
              hauteur={hauteur}
              format={format}
              marque={rang === marquee ? compact(colonne.valeur) : undefined}
              bord={
                rang === 0 ? "left-0" : rang === colonnes.length - 1 ? "right-0" : "left-1/2 -translate-x-1/2"
              }
              comparaison={comparaison}
            />
          ))}
        </div>
      </Cadre>
    </FigureGraphique>
  );
}

interface ProprietesBarre extends Pick<ProprietesBarres, "format" | "comparaison"> {
  colonne: Colonne;
  /** Value at the top of the plot, and the plot's height in px. */
  haut: number;
  /**
   * The same as the height given to `Cadre`: bars, strokes and tooltip are placed in px against
   * it.
   */
  hauteur: number;
  /** Written over the highest bar. */
  marque: string | undefined;
  /** Keeps the tooltip inside the plot. */
  bord: string;
}

/**
 * One cell of the row: the bar, its mark, the stroke of the earlier period and the tooltip. CSS
 * alone shows the tooltip, on hover or focus, so no state is kept here.
 */
function Barre({ colonne, haut, hauteur, format, marque, bord, comparaison }: ProprietesBarre) {
  const { valeur, precedente, infobulle, detail } = colonne;
  // A value of 30 under a top of 40 gives 168 px of 224. A small positive value keeps 2 px, so
  // that it doesn't look like zero.
  const barre = valeur > 0 ? Math.max(2, (valeur / haut) * hauteur) : 0;
  // Needs both the name of the period and a value. An earlier value of 0 passes, since it is
  // something to tell; only `undefined` means that there is none.
  const avant =
    comparaison &&
    precedente !== undefined &&
    traduire("{libelle} : {valeur}", { libelle: comparaison, valeur: format(precedente) });
  // An earlier value of 0 is told in the tooltip but gets no stroke, which would lie on the base
  // line. The mark hides while the tooltip is open. The tooltip follows the top of the bar up to
  // 70% of the plot: at 224 px it starts at most 166.8 px above the base.
  return (
    <div
      role="img"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads a value as the pointer does
      tabIndex={0}
      aria-label={joindre(
        traduire("{libelle} : {valeur}", { libelle: infobulle, valeur: format(valeur) }),
        avant,
      )}
      className="group relative flex min-w-0 flex-1 items-end justify-center rounded-sm hover:bg-encre/4 focus:bg-encre/6 focus-visible:-outline-offset-2"
    >
      {barre > 0 && (
        <span className="w-[70%] max-w-6 rounded-t" style={{ height: barre, background: COULEUR_LAITON }} />
      )}
      {marque && (
        <span
          className="absolute left-1/2 -translate-x-1/2 font-semibold whitespace-nowrap text-encre-2 group-hover:invisible group-focus:invisible"
          style={{ bottom: barre + 6 }}
        >
          {marque}
        </span>
      )}
      {avant && precedente ? (
        <span
          className="absolute w-[86%] max-w-8 translate-y-1/2 border-t-2 border-encre-2"
          style={{ bottom: (precedente / haut) * hauteur }}
        />
      ) : null}
      <span
        className={classes(INFOBULLE, bord, "hidden group-hover:block group-focus:block")}
        style={{ bottom: Math.min(barre, hauteur * 0.7) + 10 }}
      >
        <span className="block text-encre-3">{infobulle}</span>
        <span className="block font-bold text-encre">{format(valeur)}</span>
        {detail && <span className="block text-encre-2">{detail}</span>}
        {avant && <span className="block text-encre-2">{avant}</span>}
      </span>
    </div>
  );
}

/**
 * What the legends and the marks share. `couleur` is a CSS colour, not a class name, as it goes
 * into inline styles and SVG strokes.
 */
export interface Serie {
  cle: string;
  libelle: string;
  couleur: string;
}

interface SerieCourbe extends Serie {
  /**
   * In the order of `libelles`: the value at an index belongs to the label at the same index.
   */
  valeurs: readonly number[];
  /** The same in the earlier period. */
  precedentes?: readonly number[];
}

interface ProprietesCourbes extends EtatsGraphique {
  /** One per point, in order. */
  libelles: readonly string[];
  series: readonly SerieCourbe[];
  format: (valeur: number) => string;
  /** Height of the plot, in px. */
  hauteur?: number;
  /** Name of the earlier period ("Mois précédent"), when the series have its values. */
  comparaison?: string;
  /** The last point isn't whole yet: it stands apart, and the lines end before it. */
  enCours?: boolean;
}

/** Lines of several series over the same labels; amounts may be negative. */
export function GraphiqueCourbes({
  libelles,
  series: actuelles,
  format,
  hauteur = 240,
  comparaison,
  enCours = false,
  ...etats
}: ProprietesCourbes) {
  // Index of the point being read. Entering or focusing a cell sets it, and a touch goes through
  // the focus; leaving the plot or losing the focus clears it.
  const [survole, setSurvole] = useState<number>();
  // Puts each earlier series right after its current one, as a series of its own, so that scale,
  // lines, accessible names and readout treat both alike. The suffix keeps the React keys apart.
  // The legend goes through `actuelles` instead, and names the earlier period once.
  const series = actuelles.flatMap(({ precedentes, ...serie }) => [
    { ...serie, avant: false },
    ...(comparaison && precedentes
      ? [
          {
            ...serie,
            cle: `${serie.cle} avant`,
            libelle: `${serie.libelle} (${comparaison})`,
            valeurs: precedentes,
            avant: true,
          },
        ]
      : []),
  ]);
  const valeurs = series.flatMap((serie) => serie.valeurs);
  // Zero is always on the axis, even when the values all lie far above or below it. Without values
  // both ends are 0.
  const [plusHaut, plusBas] = [Math.max(0, ...valeurs), Math.min(0, ...valeurs)];
  // Only the step is taken: the top that comes with it supposes an axis that starts at 0.
  const { pas } = echelleAxe(plusHaut - plusBas);
  // The base goes down to a whole number of steps, so that zero falls on a graduation. From -30 to
  // 90 the span is 120 and the step 50: the base is -50, the top 100, the graduations -50, 0, 50
  // and 100.
  const base = plusBas < 0 ? -Math.ceil(-plusBas / pas) * pas : 0;
  // At least one step: with nothing but zeros the extent would be 0, and `y` would divide by it.
  const etendue = Math.max(pas, Math.ceil(plusHaut / pas) * pas - base);
  // When everything is 0 the axis runs from 0 to 1 in plain numbers, not in minor units of the
  // currency.
  const compact = plusHaut === plusBas ? nombreCompact : montantCompact;

  const n = libelles.length;
  // Percent from the left: five points stand at 0, 25, 50, 75 and 100. A single point goes to the
  // middle, as n - 1 would be a division by 0.
  const x = (rang: number) => (n <= 1 ? 50 : (rang / (n - 1)) * 100);
  // Percent from the bottom: on an axis from -50 to 100, zero stands at 33.3. The SVG counts
  // downwards, so the lines take 100 minus this.
  const y = (valeur: number) => ((valeur - base) / etendue) * 100;
  // With `enCours` the current lines lose their last point, which a hollow circle shows instead;
  // earlier lines keep theirs, as that period is over. The SVG is stretched to the plot, hence
  // strokes that don't scale, and circles drawn in HTML, which would become ovals inside it. Past
  // 20 points the labels thin out to about ten: 31 points write one in 4.
  return (
    <FigureGraphique {...etats} hauteur={hauteur} rien={plusHaut === plusBas}>
      <ul className="flex flex-wrap gap-x-4 gap-y-1 text-xs text-encre-2">
        {actuelles.map(({ cle, libelle, couleur }) => (
          <li key={cle} className="flex items-center gap-2">
            <span className="h-0.5 w-4" style={{ background: couleur }} />
            {libelle}
          </li>
        ))}
        {comparaison && (
          <li>
            <LegendeComparaison nom={comparaison} pointille />
          </li>
        )}
        {enCours && (
          <li className="flex items-center gap-2">
            <span aria-hidden="true" className="size-2.5 rounded-full border-2 border-encre-2" />
            {traduire("En cours")}
          </li>
        )}
      </ul>
      <Cadre
        hauteur={hauteur}
        graduations={graduationsDe(pas, base + etendue, base).map((v) => ({
          niveau: y(v) / 100,
          texte: compact(v),
          zero: Math.abs(v) < pas / 2,
        }))}
        libelles={libelles}
        pas={n > 20 ? Math.ceil(n / 10) : pasLibelles(n)}
        surPoints
        onQuitter={() => setSurvole(undefined)}
      >
        <svg
          aria-hidden="true"
          viewBox="0 0 100 100"
          preserveAspectRatio="none"
          className="absolute inset-0 size-full overflow-visible"
        >
          {series.map(({ cle, couleur, valeurs: points, avant }) => (
            <polyline
              key={cle}
              points={points
                .slice(0, enCours && !avant ? -1 : undefined)
                .map((v, rang) => `${x(rang)},${100 - y(v)}`)
                .join(" ")}
              fill="none"
              stroke={couleur}
              strokeWidth={2}
              strokeLinejoin="round"
              strokeLinecap="round"
              strokeDasharray={avant ? "1 5" : undefined}
              vectorEffect="non-scaling-stroke"
            />
          ))}
        </svg>
        {enCours &&
          actuelles.map(({ cle, couleur, valeurs: points }) => (
            <span
              key={cle}
              className="absolute size-2.5 -translate-x-1/2 translate-y-1/2 rounded-full border-2 bg-surface"
              style={{ left: `${x(n - 1)}%`, bottom: `${y(points[n - 1] ?? 0)}%`, borderColor: couleur }}
            />
          ))}
        <div className="absolute inset-0 flex touch-pan-y" onPointerMove={suivreDoigt}>
          {libelles.map((libelle, rang) => (
            <div
              key={rang}
              role="img"
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads a point as the pointer does
              tabIndex={0}
              aria-label={preciser(
                libelle,
                series.map((s) => `${s.libelle} ${format(s.valeurs[rang] ?? 0)}`).join(", "),
              )}
              onPointerEnter={() => setSurvole(rang)}
              onFocus={() => setSurvole(rang)}
              onBlur={() => setSurvole(undefined)}
              className="min-w-0 flex-1 focus-visible:-outline-offset-2"
            />
          ))}
        </div>
        {survole !== undefined && (
          <Releve
            titre={libelles[survole]}
            x={x(survole)}
            versGauche={survole > n / 2}
            points={series.map(({ valeurs: points, ...serie }) => ({
              ...serie,
              y: y(points[survole] ?? 0),
              valeur: format(points[survole] ?? 0),
            }))}
          />
        )}
      </Cadre>
    </FigureGraphique>
  );
}

interface ProprietesReleve {
  /**
   * Undefined if the index read has no label, as when the labels became fewer meanwhile.
   */
  titre: string | undefined;
  /** Places in percent, from the left and from the bottom. */
  x: number;
  /**
   * Current and earlier series alike, already placed and formatted by the chart.
   */
  points: readonly (Serie & { y: number; valeur: string })[];
  /**
   * Puts the box on the left of the line in the right half, so that it stays inside the plot. It
   * has no effect on a phone, where the box moves back by x percent of its own width: flush left
   * at 0, flush right at 100.
   */
  versGauche: boolean;
}

/** What the point under the pointer says of each series. On a phone the box slides along the top of the plot, so as neither to leave the screen nor to hide the lines. */
const Releve = ({ titre, x, points, versGauche }: ProprietesReleve) => (
  <div className="pointer-events-none absolute inset-0" style={{ "--x": `${x}%` } as CSSProperties}>
    <span className="absolute inset-y-0 left-(--x) w-px bg-trait-fort" />
    {points.map(({ cle, couleur, y }) => (
      <span
        key={cle}
        className="absolute left-(--x) size-2.5 -translate-x-1/2 translate-y-1/2 rounded-full ring-2 ring-surface"
        style={{ bottom: `${y}%`, background: couleur }}
      />
    ))}
    <div
      className={classes(
        INFOBULLE,
        "left-(--x) max-sm:bottom-full max-sm:mb-1 max-sm:-translate-x-(--x) sm:top-0",
        versGauche ? "sm:-ml-3 sm:-translate-x-full" : "sm:ml-3",
      )}
    >
      <span className="block text-encre-3">{titre}</span>
      {points.map(({ cle, libelle, couleur, valeur }) => (
        <span key={cle} className="flex items-center gap-2 text-encre-2">
          <span className="size-2 rounded-full" style={{ background: couleur }} />
          {libelle}
          <span className="ml-auto pl-3 font-bold text-encre">{valeur}</span>
        </span>
      ))}
    </div>
  </div>
);
