import { ArrowDownRight, ArrowUpRight, Gift } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";
import { CadreCarte } from "./CadreCarte";
import { GrandChiffre } from "./Montant";

interface ProprietesPastille extends ComponentProps<"span"> {
  ton?: Ton;
  /** A dot in the colour of the text. */
  point?: boolean;
  icone?: Icone;
}

export function Pastille({
  ton = "neutre",
  point = false,
  icone: Symbole,
  className,
  children,
  ...reste
}: ProprietesPastille) {
  return (
    <span {...reste} className={classes("pastille", TONS_PASTILLE[ton], className)}>
      {point && <span aria-hidden="true" className="size-1.5 shrink-0 rounded-full bg-current" />}
      {Symbole && <Symbole className="size-3.5" />}
      {children}
    </span>
  );
}

/** Loyalty points; nothing for somebody who has none. */
export const BadgePoints = ({ points, className }: { points: number; className?: string }) =>
  points > 0 ? (
    <Pastille ton="laiton" icone={Gift} className={className}>
      {traduirePluriel(points, "{n} pt", "{n} pts")}
    </Pastille>
  ) : null;

interface ProprietesIndicateur {
  libelle: ReactNode;
  valeur: ReactNode;
  detail?: ReactNode;
  icone?: Icone;
  /** Marks the one figure of the screen that matters. */
  accent?: boolean;
  className?: string;
}

export function Indicateur({
  libelle,
  valeur,
  detail,
  icone: Symbole,
  accent = false,
  className,
}: ProprietesIndicateur) {
  return (
    <CadreCarte
      className={classes(
        "relative flex min-w-0 flex-col overflow-hidden p-3 sm:p-4",
        accent && "border-laiton/60",
        className,
      )}
    >
      {accent && <span aria-hidden="true" className="absolute inset-x-0 top-0 h-0.5 bg-laiton" />}
      <div className="flex min-h-8 items-start justify-between gap-2">
        <span className="text-petit leading-4 text-encre-2">{libelle}</span>
        {Symbole && (
          <span
            className={classes(
              "grid size-8 shrink-0 place-items-center rounded-lg",
              accent ? "bg-laiton/12 text-laiton" : "bg-surface-2 text-encre-3",
            )}
          >
            <Symbole className="size-4" />
          </span>
        )}
      </div>
      <GrandChiffre valeur={valeur} className="mt-1 leading-8" />
      {detail && <div className="text-xs leading-4.5 text-encre-3">{detail}</div>}
    </CadreCarte>
  );
}

interface ProprietesIndicateurEvolution extends ProprietesIndicateur {
  /** Change in percent against the earlier value. */
  evolution?: number | null;
  /** A fall is good news: costs, purchases. */
  inverse?: boolean;
  /** What the change compares with. */
  comparaison?: string;
}

export function IndicateurEvolution({
  evolution,
  inverse = false,
  comparaison,
  detail,
  ...reste
}: ProprietesIndicateurEvolution) {
  if (evolution == null) return <Indicateur {...reste} detail={detail} />;
  const bonne = inverse ? evolution <= 0 : evolution >= 0;
  const Fleche = evolution >= 0 ? ArrowUpRight : ArrowDownRight;
  return (
    <Indicateur
      {...reste}
      detail={
        <span className="flex flex-wrap items-center gap-x-2">
          <span
            title={comparaison}
            className={classes(
              "chiffres inline-flex items-center gap-0.5 font-semibold",
              bonne ? "text-succes" : "text-danger",
            )}
          >
            <Fleche className="size-3.5" />
            <span className="sr-only">{evolution >= 0 ? "+" : "−"}</span>
            {traduire("{n} %", { n: Math.abs(evolution) })}
          </span>
          {detail}
        </span>
      }
    />
  );
}
