import { Gift } from "lucide-react";
import type { ComponentProps } from "react";
import { traduirePluriel } from "@/core/i18n/traduire";
import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";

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
