import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import { libelleRaccourci, type PeriodeChoisie, type RaccourciPeriode } from "@/core/settings/jours";
import { Defileur } from "@/ui/blocks/Defileur";
import { classes } from "@/ui/theme/classes";
import { SaisieJour } from "./SaisieMoment";

interface Proprietes {
  valeur: PeriodeChoisie;
  onChange: (valeur: PeriodeChoisie) => void;
  raccourcis: readonly RaccourciPeriode[];
  /** Last day that can be chosen, the business day under way by default. */
  max?: Jour;
  className?: string;
}

/** Which days a screen shows: one of the usual periods, or two dates. */
export function ChoixPeriode({
  valeur,
  onChange,
  raccourcis,
  max = jourCommercial(),
  className,
}: Proprietes) {
  const { raccourci, du, au } = valeur;
  return (
    <div
      role="group"
      aria-label={traduire("Période")}
      className={classes("flex min-w-0 flex-wrap items-center gap-2", className)}
    >
      <Defileur actif={raccourci} className="max-w-full">
        {[...raccourcis, "libre" as const].map((choix) => (
          <button
            key={choix}
            type="button"
            aria-pressed={choix === raccourci}
            onClick={() => onChange({ ...valeur, raccourci: choix })}
            className="choix h-10 shrink-0 px-3.5 whitespace-nowrap focus-visible:-outline-offset-2"
          >
            {choix === "libre" ? traduire("Dates") : libelleRaccourci(choix)}
          </button>
        ))}
      </Defileur>
      {raccourci === "libre" && (
        <div className="flex min-w-0 items-center gap-2">
          <SaisieJour
            aria-label={traduire("Du")}
            max={max}
            valeur={du}
            onChange={(jour) => jour && onChange({ ...valeur, du: jour })}
            className="w-40 min-w-0"
          />
          <span aria-hidden="true" className="text-encre-3">
            →
          </span>
          <SaisieJour
            aria-label={traduire("Au")}
            max={max}
            valeur={au}
            onChange={(jour) => jour && onChange({ ...valeur, au: jour })}
            className="w-40 min-w-0"
          />
        </div>
      )}
    </div>
  );
}
