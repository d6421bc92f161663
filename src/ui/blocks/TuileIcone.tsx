import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";

interface Proprietes {
  icone: Icone;
  ton?: Exclude<Ton, "neutre">;
  /** A `size-*` changes the symbol with its tile. */
  className?: string;
}

/** The symbol at the head of a card, a row or a window. */
export const TuileIcone = ({ icone: Symbole, ton, className }: Proprietes) => (
  <span className={classes("tuile-icone", ton ? TONS_PASTILLE[ton] : "bg-surface-2 text-encre-2", className)}>
    <Symbole />
  </span>
);
