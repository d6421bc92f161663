import type { ReactNode } from "react";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes, type Icone } from "@/ui/theme/classes";

export interface OptionChoix<Id extends string> {
  id: Id;
  libelle: ReactNode;
  detail?: ReactNode;
  icone?: Icone;
  inactif?: boolean;
}

interface Proprietes<Id extends string> {
  /** Accessible name of the group. */
  libelle: string;
  options: readonly OptionChoix<Id>[];
  valeur: Id | undefined;
  /** Also told of a press on the chosen option: an owner that allows no choice clears it. */
  onChoisir: (id: Id) => void;
  /** Classes of the grid, in place of two columns. */
  className?: string;
}

/** One choice among a few, each on a button of its own. */
export function GroupeChoix<Id extends string>({
  libelle,
  options,
  valeur,
  onChoisir,
  className = "grid-cols-2",
}: Proprietes<Id>) {
  const premier = options.some(({ id }) => id === valeur) ? valeur : options[0]?.id;
  return (
    <div
      role="radiogroup"
      aria-label={libelle}
      onKeyDown={(evenement) => {
        const id = suivreFleches(evenement, '[role="radio"]')?.dataset.choix;
        if (id !== undefined) onChoisir(id as Id);
      }}
      className={classes("grid gap-2", className)}
    >
      {options.map(({ id, libelle: texte, detail, icone: Symbole, inactif }) => {
        return (
          <button
            key={id}
            type="button"
            role="radio"
            data-choix={id}
            aria-checked={id === valeur}
            tabIndex={id === premier ? 0 : -1}
            disabled={inactif}
            onClick={() => onChoisir(id)}
            className="choix flex min-h-11 min-w-0 items-center gap-2.5 px-3 py-2 text-left leading-4.5 disabled:opacity-45"
          >
            {Symbole && <Symbole className="size-4.5" />}
            <span className="min-w-0 flex-1 wrap-anywhere">
              {texte}
              {detail && (
                <span className="mt-0.5 block text-xs leading-4 font-normal text-encre-3">{detail}</span>
              )}
            </span>
          </button>
        );
      })}
    </div>
  );
}
