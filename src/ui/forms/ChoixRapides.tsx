/*
 * A set of shortcut buttons that hand their option's value to `onChoisir`; the owner keeps the
 * choice and returns it as `actif`.
 */
import { classes } from "@/ui/theme/classes";

interface ProprietesChoixRapides<Valeur> {
  /** The labels of one set differ. */
  options: readonly { libelle: string; valeur: Valeur }[];
  onChoisir: (valeur: Valeur) => void;
  /**
   * Compared by `===`, so an object must be the same reference as in `options` for its button to
   * show as pressed. Left out, it matches only an option whose value is undefined.
   */
  actif?: Valeur;
  compact?: boolean;
  /** A grid in place of a row. */
  etale?: boolean;
  className?: string;
}

export const ChoixRapides = <Valeur,>({
  options,
  onChoisir,
  actif,
  compact = false,
  etale = false,
  className,
}: ProprietesChoixRapides<Valeur>) => (
  <div className={classes("gap-2", etale ? "grid grid-cols-2 sm:grid-cols-4" : "flex flex-wrap", className)}>
    {options.map(({ libelle, valeur }) => (
      <button
        key={libelle}
        type="button"
        aria-pressed={valeur === actif}
        onClick={() => onChoisir(valeur)}
        className={classes("choix chiffres whitespace-nowrap", compact ? "h-7 px-2.5 text-xs" : "h-9 px-3.5")}
      >
        {libelle}
      </button>
    ))}
  </div>
);
