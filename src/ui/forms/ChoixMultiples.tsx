import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

interface ProprietesBascule {
  choisie: boolean;
  onClick: () => void;
  children: ReactNode;
  className?: string;
}

/** A choice that stays pressed beside the others. */
export const Bascule = ({ choisie, onClick, children, className = "px-3" }: ProprietesBascule) => (
  <button
    type="button"
    aria-pressed={choisie}
    onClick={onClick}
    className={classes("choix min-h-10 min-w-0 py-1.5 wrap-anywhere", className)}
  >
    {children}
  </button>
);

/** With one more, or without it. What the screen doesn't offer stays. */
export const basculer = <Id,>(choisis: readonly Id[], id: Id): readonly Id[] =>
  choisis.includes(id) ? choisis.filter((choisi) => choisi !== id) : [...choisis, id];

interface Proprietes<Id> {
  options: readonly { id: Id; libelle: string }[];
  valeur: readonly Id[];
  onChange: (valeur: readonly Id[]) => void;
  /** Of the whole, in place of a row that wraps. */
  className?: string;
  classeBascule?: string;
}

/** Any number of choices among a few. */
export const ChoixMultiples = <Id extends string | number>({
  options,
  valeur,
  onChange,
  className = "flex flex-wrap gap-2",
  classeBascule,
}: Proprietes<Id>) => (
  <div className={className}>
    {options.map(({ id, libelle }) => (
      <Bascule
        key={id}
        choisie={valeur.includes(id)}
        onClick={() => onChange(basculer(valeur, id))}
        className={classeBascule}
      >
        {libelle}
      </Bascule>
    ))}
  </div>
);
