import { ArrowDownRight, ArrowUpRight, ChevronUp } from "lucide-react";
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { classes, type Icone } from "@/ui/theme/classes";
import { CadreCarte } from "./CadreCarte";
import { GrandChiffre } from "./Montant";

interface ProprietesBandeau {
  /** Accessible name. */
  libelle: string;
  children: ReactNode;
  className?: string;
}

/** How many stand below the one line that a folded strip shows. */
const horsLigne = (figures: HTMLElement): number => {
  const { bottom } = figures.getBoundingClientRect();
  return [...figures.children].filter((une) => une.getBoundingClientRect().top >= bottom).length;
};

/**
 * The `Indicateur`s above what one came for. Where they would push it down, they fold into one line of whole figures: an
 * amount cut at the edge reads as another one. The others come at a press.
 */
export function BandeauChiffres({ libelle, children, className }: ProprietesBandeau) {
  const figures = useRef<HTMLDivElement>(null);
  const bouton = useRef<HTMLButtonElement>(null);
  const [cachees, setCachees] = useState(0);
  const [deplie, setDeplie] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the figures to observe are the new content's
  useLayoutEffect(() => {
    const element = figures.current;
    if (!element || deplie) return;
    const mesurer = () => {
      // The button takes room only where some have none.
      if (bouton.current) bouton.current.hidden = true;
      if (bouton.current) bouton.current.hidden = horsLigne(element) === 0;
      setCachees(horsLigne(element));
    };
    mesurer();
    let image = 0;
    const observateur = new ResizeObserver(() => {
      cancelAnimationFrame(image);
      image = requestAnimationFrame(mesurer);
    });
    for (const observe of [element.parentElement!, ...element.children]) observateur.observe(observe);
    return () => {
      cancelAnimationFrame(image);
      observateur.disconnect();
    };
  }, [children, deplie]);
  return (
    <section aria-label={libelle} className={classes("bandeau-chiffres", className)}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: shows the folded figures that the keyboard reaches */}
      <div
        ref={figures}
        onFocus={({ target }) => {
          const { bottom } = figures.current!.getBoundingClientRect();
          if (target.getBoundingClientRect().top >= bottom) setDeplie(true);
        }}
        className={deplie ? "plie:gap-y-2" : "plie:h-5"}
      >
        {children}
      </div>
      <button
        ref={bouton}
        type="button"
        hidden={!cachees}
        aria-expanded={deplie}
        aria-label={traduirePluriel(cachees, "Voir {n} autre", "Voir les {n} autres")}
        onClick={() => setDeplie(!deplie)}
        className="chiffres"
      >
        {deplie ? <ChevronUp className="size-4" /> : `+${cachees}`}
      </button>
    </section>
  );
}

interface ProprietesIndicateur {
  libelle: ReactNode;
  valeur: ReactNode;
  detail?: ReactNode;
  icone?: Icone;
  /** Marks the one figure of the screen that matters. */
  accent?: boolean;
  /** The longest figure of its row, when they stand side by side. */
  gabarit?: string;
  /** A press on it shows what it counts. */
  onOuvrir?: () => void;
  className?: string;
}

export function Indicateur({
  libelle,
  valeur,
  detail,
  icone: Symbole,
  accent = false,
  gabarit,
  onOuvrir,
  className,
}: ProprietesIndicateur) {
  return (
    <CadreCarte
      className={classes(
        "relative flex min-w-0 flex-col overflow-hidden p-3 sm:p-4",
        // One line: a detail that has no room whole wraps out of it.
        "plie:h-5 plie:grow plie:basis-[min-content] plie:flex-row plie:flex-wrap plie:items-baseline plie:gap-x-2 plie:gap-y-2 plie:overflow-clip plie:[overflow-clip-margin:4px] plie:rounded-none plie:-ml-px plie:border-0 plie:border-l plie:px-3 sm:max-xl:plie:px-2 plie:py-0 plie:shadow-none",
        accent && "border-laiton/60 plie:border-trait max-sm:plie:order-first",
        className,
      )}
    >
      {accent && <span aria-hidden="true" className="absolute inset-x-0 top-0 h-0.5 bg-laiton plie:hidden" />}
      <div className="contents plie:flex plie:max-w-full plie:items-baseline plie:gap-x-2">
        <div className="flex min-h-8 items-start justify-between gap-2 plie:min-h-0 plie:min-w-0">
          <span className="text-petit leading-4 text-encre-2 plie:truncate plie:text-xs">
            {onOuvrir ? (
              <button
                type="button"
                onClick={onOuvrir}
                className="text-left after:absolute after:inset-0 after:rounded-2xl"
              >
                {libelle}
              </button>
            ) : (
              libelle
            )}
          </span>
          {Symbole && (
            <span
              className={classes(
                "grid size-8 shrink-0 place-items-center rounded-lg plie:hidden",
                accent ? "bg-laiton/12 text-laiton" : "bg-surface-2 text-encre-3",
              )}
            >
              <Symbole className="size-4" />
            </span>
          )}
        </div>
        <GrandChiffre
          valeur={valeur}
          gabarit={gabarit}
          className="mt-1 leading-8 plie:mt-0 plie:shrink-0 plie:leading-5"
        />
      </div>
      {detail && (
        <div className="text-xs leading-4.5 wrap-anywhere text-encre-3 max-lg:plie:hidden">{detail}</div>
      )}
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
        <span className="flex flex-wrap items-center gap-x-2 plie:inline">
          <span
            title={comparaison}
            className={classes(
              "chiffres inline-flex items-center gap-0.5 font-semibold plie:mr-2",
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
