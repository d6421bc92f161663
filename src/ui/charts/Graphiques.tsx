import { type ReactNode, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";
import {
  COULEUR_LAITON,
  echelleAxe,
  graduationsDe,
  montantCompact,
  nombreCompact,
  pasLibelles,
} from "./echelleAxe";

const INFOBULLE =
  "pointer-events-none absolute z-10 rounded-lg border border-trait-fort bg-surface-3 px-2.5 py-1.5 text-xs whitespace-nowrap shadow-flottant";

interface ProprietesCadre {
  hauteur: number;
  graduations: readonly { niveau: number; texte: string; zero: boolean }[];
  libelles: readonly string[];
  pas: number;
  /** Each label under its column, or under its point at the column's edge. */
  surPoints?: boolean;
  onQuitter?: () => void;
  children: ReactNode;
}

/** Axis, rules and row of labels around a plot. Levels are shares of the height, from the bottom. */
function Cadre({ hauteur, graduations, libelles, pas, surPoints, onQuitter, children }: ProprietesCadre) {
  const n = libelles.length;
  return (
    <div className="chiffres text-[11px] leading-4 text-encre-3">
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

export interface Colonne {
  cle: string;
  /** Written under the column. */
  libelle: string;
  valeur: number;
  /** Heading of the tooltip and accessible name. */
  infobulle: string;
  detail?: string;
}

interface ProprietesBarres {
  colonnes: readonly Colonne[];
  format: (valeur: number) => string;
  /** Height of the plot, in px. */
  hauteur?: number;
  /** The values count things; without it they are amounts. */
  entiers?: boolean;
}

/** Vertical bars of one series. */
export function GraphiqueBarres({ colonnes, format, hauteur = 224, entiers = false }: ProprietesBarres) {
  const maximum = Math.max(0, ...colonnes.map(({ valeur }) => valeur));
  const { pas, haut } = echelleAxe(maximum, 4, entiers);
  const compact = entiers || !maximum ? nombreCompact : montantCompact;
  const marquee = maximum > 0 ? colonnes.findIndex(({ valeur }) => valeur === maximum) : -1;
  return (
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
      <div className="absolute inset-0 flex">
        {colonnes.map(({ cle, valeur, infobulle, detail }, rang) => {
          const barre = valeur > 0 ? Math.max(2, (valeur / haut) * hauteur) : 0;
          const bord =
            rang === 0 ? "left-0" : rang === colonnes.length - 1 ? "right-0" : "left-1/2 -translate-x-1/2";
          return (
            <div
              key={cle}
              role="img"
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads a value as the pointer does
              tabIndex={0}
              aria-label={traduire("{libelle} : {valeur}", { libelle: infobulle, valeur: format(valeur) })}
              className="group relative flex min-w-0 flex-1 items-end justify-center rounded-sm hover:bg-encre/4 focus:bg-encre/6 focus-visible:-outline-offset-2"
            >
              {barre > 0 && (
                <span
                  className="w-[70%] max-w-6 rounded-t"
                  style={{ height: barre, background: COULEUR_LAITON }}
                />
              )}
              {rang === marquee && (
                <span
                  className="absolute left-1/2 -translate-x-1/2 font-semibold whitespace-nowrap text-encre-2 group-hover:invisible group-focus:invisible"
                  style={{ bottom: barre + 6 }}
                >
                  {compact(valeur)}
                </span>
              )}
              <span
                className={classes(INFOBULLE, bord, "hidden group-hover:block group-focus:block")}
                style={{ bottom: Math.min(barre, hauteur * 0.7) + 10 }}
              >
                <span className="block text-encre-3">{infobulle}</span>
                <span className="block font-bold text-encre">{format(valeur)}</span>
                {detail && <span className="block text-encre-2">{detail}</span>}
              </span>
            </div>
          );
        })}
      </div>
    </Cadre>
  );
}

export interface Serie {
  cle: string;
  libelle: string;
  couleur: string;
}

interface ProprietesCourbes {
  /** One per point, in order. */
  libelles: readonly string[];
  series: readonly (Serie & { valeurs: readonly number[] })[];
  format: (valeur: number) => string;
  /** Height of the plot, in px. */
  hauteur?: number;
}

/** Lines of several series over the same labels; amounts may be negative. */
export function GraphiqueCourbes({ libelles, series, format, hauteur = 240 }: ProprietesCourbes) {
  const [survole, setSurvole] = useState<number>();
  const valeurs = series.flatMap((serie) => serie.valeurs);
  const [plusHaut, plusBas] = [Math.max(0, ...valeurs), Math.min(0, ...valeurs)];
  const { pas } = echelleAxe(plusHaut - plusBas);
  const base = plusBas < 0 ? -Math.ceil(-plusBas / pas) * pas : 0;
  const etendue = Math.max(pas, Math.ceil(plusHaut / pas) * pas - base);
  const compact = plusHaut === plusBas ? nombreCompact : montantCompact;

  const n = libelles.length;
  const x = (rang: number) => (n <= 1 ? 50 : (rang / (n - 1)) * 100);
  const y = (valeur: number) => ((valeur - base) / etendue) * 100;
  return (
    <div>
      <ul className="flex flex-wrap gap-x-4 gap-y-1 text-xs text-encre-2">
        {series.map(({ cle, libelle, couleur }) => (
          <li key={cle} className="flex items-center gap-2">
            <span className="h-0.5 w-4" style={{ background: couleur }} />
            {libelle}
          </li>
        ))}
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
          {series.map(({ cle, couleur, valeurs: points }) => (
            <polyline
              key={cle}
              points={points.map((v, rang) => `${x(rang)},${100 - y(v)}`).join(" ")}
              fill="none"
              stroke={couleur}
              strokeWidth={2}
              strokeLinejoin="round"
              strokeLinecap="round"
              vectorEffect="non-scaling-stroke"
            />
          ))}
        </svg>
        {survole !== undefined && (
          <>
            <span className="absolute inset-y-0 w-px bg-trait-fort" style={{ left: `${x(survole)}%` }} />
            {series.map(({ cle, couleur, valeurs: points }) => (
              <span
                key={cle}
                className="absolute size-2.5 -translate-x-1/2 translate-y-1/2 rounded-full ring-2 ring-surface"
                style={{ left: `${x(survole)}%`, bottom: `${y(points[survole] ?? 0)}%`, background: couleur }}
              />
            ))}
          </>
        )}
        <div className="absolute inset-0 flex">
          {libelles.map((libelle, rang) => (
            <div
              key={rang}
              role="img"
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads a point as the pointer does
              tabIndex={0}
              aria-label={`${libelle} : ${series.map((s) => `${s.libelle} ${format(s.valeurs[rang] ?? 0)}`).join(", ")}`}
              onPointerEnter={() => setSurvole(rang)}
              onFocus={() => setSurvole(rang)}
              onBlur={() => setSurvole(undefined)}
              className="relative min-w-0 flex-1 focus-visible:-outline-offset-2"
            >
              {survole === rang && (
                <span
                  className={classes(INFOBULLE, "top-0", rang > n / 2 ? "right-1/2 mr-3" : "left-1/2 ml-3")}
                >
                  <span className="block text-encre-3">{libelle}</span>
                  {series.map((serie) => (
                    <span key={serie.cle} className="flex items-center gap-2 text-encre-2">
                      <span className="size-2 rounded-full" style={{ background: serie.couleur }} />
                      {serie.libelle}
                      <span className="ml-auto pl-3 font-bold text-encre">
                        {format(serie.valeurs[rang] ?? 0)}
                      </span>
                    </span>
                  ))}
                </span>
              )}
            </div>
          ))}
        </div>
      </Cadre>
    </div>
  );
}
