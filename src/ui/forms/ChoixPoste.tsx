/*
 * Draws stations as buttons in two ways: a radio group that holds one id, and a set of toggles
 * that holds several. Both read their stations from the same hook and keep no state of their own.
 * A press only calls `onChange`; the mark moves when the owner passes a new `valeur` back.
 */
import { Check } from "lucide-react";
import { usePostesCourants } from "@/core/access/usePostesCourants";
import type { PostePreparation } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { iconePoste } from "@/ui/theme/NomPoste";

interface ProprietesChoixPoste {
  /** Id of the chosen station. */
  valeur: string;
  /**
   * Called on a press, even on the station already chosen, and on a key for which `suivreFleches`
   * returns a button, since that button is then clicked.
   */
  onChange: (id: string) => void;
  className?: string;
}

/** The preparation station that makes an article. */
export function ChoixPoste({ valeur, onChange, className }: ProprietesChoixPoste) {
  const { postes, ajoutes } = usePostesCourants();
  // The single button that Tab reaches. When `valeur` matches no listed station the first one
  // stands in, or else the whole group would drop out of the tab order; it still isn't shown as
  // checked.
  const atteignable = postes.some(({ id }) => id === valeur) ? valeur : postes[0]?.id;
  return (
    <div
      role="radiogroup"
      aria-label={traduire("Préparée")}
      onKeyDown={(evenement) => suivreFleches(evenement, '[role="radio"]')?.click()}
      className={classes("flex flex-wrap gap-2", className)}
    >
      {postes.map(({ id, nom }) => {
        const Symbole = iconePoste(id, ajoutes);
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

interface ProprietesChoixPostes {
  /** Those to choose from; all of them without it. */
  proposes?: readonly PostePreparation[];
  /** Ids, in the order in which they were chosen. */
  valeur: readonly string[];
  /**
   * Receives a new array; `valeur` itself isn't changed. Ids in it that aren't among the stations
   * shown stay where they are.
   */
  onChange: (ids: string[]) => void;
}

/** Any number of preparation stations. */
export function ChoixPostes({ proposes, valeur, onChange }: ProprietesChoixPostes) {
  const { postes, ajoutes } = usePostesCourants();
  return (
    <div className="flex flex-wrap gap-2">
      {(proposes ?? postes).map(({ id, nom }) => {
        // Decides which way a press goes: from ["a", "b"], pressing a gives ["b"], and pressing it
        // again gives ["b", "a"], as an id added goes last.
        const choisi = valeur.includes(id);
        const Symbole = choisi ? Check : iconePoste(id, ajoutes);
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
