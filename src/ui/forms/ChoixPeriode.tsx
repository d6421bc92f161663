/*
 * Lets the user pick a usual period, or two dates of their own. The choice is held by the caller:
 * each control sends a whole new PeriodeChoisie through onChange, copied from valeur with one
 * field replaced. The list and the row of buttons are two forms of the same choices and both go
 * through choisir; the date fields are drawn only while the shortcut is "libre".
 */
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import { libelleRaccourci, type PeriodeChoisie, type RaccourciPeriode } from "@/core/settings/jours";
import { Defileur } from "@/ui/blocks/Defileur";
import { SaisieListe } from "./ListeDeroulante";
import { SaisieJour } from "./SaisieMoment";

interface Proprietes {
  valeur: PeriodeChoisie;
  onChange: (valeur: PeriodeChoisie) => void;
  /**
   * Shown in this order, with the free dates added after them.
   */
  raccourcis: readonly RaccourciPeriode[];
  /** Takes the room of one button, on the line of the title. */
  compact?: boolean;
}

/** Which days a screen shows: one of the usual periods, or two dates. */
export function ChoixPeriode({ valeur, onChange, raccourcis, compact = false }: Proprietes) {
  // Neither date can be set later than this day; it is worked out again on each render.
  const max = jourCommercial();
  const { raccourci, du, au } = valeur;
  // "libre" isn't one of the shortcuts passed in, so it gets its label here instead of from
  // libelleRaccourci.
  const choix = [...raccourcis, "libre" as const].map((id) => ({
    id,
    libelle: id === "libre" ? traduire("Dates") : libelleRaccourci(id),
  }));
  // Leaves du and au as they were, so the date fields open on the dates that valeur already holds.
  const choisir = (id: typeof raccourci) => onChange({ ...valeur, raccourci: id });
  // A date field that is emptied sends nothing: the check on jour before onChange keeps the last
  // date, so du and au are never replaced by an empty one.
  return (
    <div role="group" aria-label={traduire("Période")} className="flex min-w-0 flex-wrap items-center gap-2">
      {compact ? (
        <SaisieListe
          aria-label={traduire("Période")}
          valeur={raccourci}
          onChange={choisir}
          className="w-auto font-medium max-sm:w-36"
        >
          {choix.map(({ id, libelle }) => (
            <option key={id} value={id}>
              {libelle}
            </option>
          ))}
        </SaisieListe>
      ) : (
        <Defileur actif={raccourci} className="max-w-full">
          {choix.map(({ id, libelle }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === raccourci}
              onClick={() => choisir(id)}
              className="choix h-10 shrink-0 px-3.5 whitespace-nowrap focus-visible:-outline-offset-2"
            >
              {libelle}
            </button>
          ))}
        </Defileur>
      )}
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
