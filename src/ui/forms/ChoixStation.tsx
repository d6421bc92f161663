/*
 * Offers stations as buttons, either for a single choice or for several at once. The single choice
 * follows the radio pattern, with one tab stop and keys handled on the group; the multiple one is
 * made of independent toggles, each with its own tab stop. The owner holds the chosen ids in both
 * cases, so nothing changes on screen until it answers `onChange` with a new `valeur`.
 */
import { Check } from "lucide-react";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { StationPreparation } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { iconeStation } from "@/ui/theme/NomStation";

interface ProprietesChoixStation {
  /** Id of the chosen station. */
  valeur: string;
  /**
   * May be called with the id that is already chosen, as a press isn't compared with `valeur`
   * first.
   */
  onChange: (id: string) => void;
  className?: string;
}

/** The preparation station that makes an article. */
export function ChoixStation({ valeur, onChange, className }: ProprietesChoixStation) {
  const { stations, ajoutes } = useStationsCourantes();
  // Exactly one radio has tabIndex 0, provided there is a station at all. An id that is no longer
  // listed would leave every button at -1 and the group out of reach of Tab, hence the fallback to
  // the first.
  const atteignable = stations.some(({ id }) => id === valeur) ? valeur : stations[0]?.id;
  return (
    <div
      role="radiogroup"
      aria-label={traduire("Préparée")}
      onKeyDown={(evenement) => suivreFleches(evenement, '[role="radio"]')?.click()}
      className={classes("flex flex-wrap gap-2", className)}
    >
      {stations.map(({ id, nom }) => {
        const Symbole = iconeStation(id, ajoutes);
        return (
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={id === valeur}
            tabIndex={id === atteignable ? 0 : -1}
            onClick={() => onChange(id)}
            className="choix inline-flex h-11 grow items-center justify-center gap-2 px-3.5 sm:grow-0"
          >
            <Symbole className="size-4" />
            {nom}
          </button>
        );
      })}
    </div>
  );
}

interface ProprietesChoixStations {
  /** Those to choose from; all of them without it. */
  proposes?: readonly StationPreparation[];
  /** Ids, in the order in which they were chosen. */
  valeur: readonly string[];
  /**
   * Gets a copy with one id added at the end or taken out, which keeps the order of choice for the
   * rest.
   */
  onChange: (ids: string[]) => void;
}

/** Any number of preparation stations. */
export function ChoixStations({ proposes, valeur, onChange }: ProprietesChoixStations) {
  const { stations, ajoutes } = useStationsCourantes();
  return (
    <div className="flex flex-wrap gap-2">
      {(proposes ?? stations).map(({ id, nom }) => {
        const choisi = valeur.includes(id);
        // The tick replaces the station's own icon instead of standing beside it, so a button
        // keeps the same number of elements in both states.
        const Symbole = choisi ? Check : iconeStation(id, ajoutes);
        return (
          <button
            key={id}
            type="button"
            aria-pressed={choisi}
            onClick={() => onChange(choisi ? valeur.filter((autre) => autre !== id) : [...valeur, id])}
            className="choix inline-flex h-11 items-center gap-2 px-3.5"
          >
            <Symbole className="size-4" />
            {nom}
          </button>
        );
      })}
    </div>
  );
}
