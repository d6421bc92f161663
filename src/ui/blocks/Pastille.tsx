/*
 * Draws a small label in the colours of its tone, with an optional dot and symbol, and builds the
 * badge of loyalty points on it. Other `span` props go through to the outer element.
 */
import { Gift } from "lucide-react";
import type { ComponentProps } from "react";
import { traduirePluriel } from "@/core/i18n/traduire";
import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";

interface ProprietesPastille extends ComponentProps<"span"> {
  ton?: Ton;
  /** A state: with a dot. */
  point?: boolean;
  icone?: Icone;
}

/** What is as it should be is said quietly. */
const CALMES: readonly Ton[] = ["neutre", "succes"];
/**
 * Read for calm tones alone: one added to `CALMES` needs its colour here too, or its dot is
 * invisible.
 */
const COULEURS_POINTS: Partial<Record<Ton, string>> = { neutre: "bg-encre-3", succes: "bg-succes" };

export function Pastille({
  ton = "neutre",
  point = false,
  icone: Symbole,
  className,
  children,
  ...reste
}: ProprietesPastille) {
  // It takes both: `succes` with a dot is quiet and only its dot is coloured, while `succes`
  // without one, or another tone with one, keeps its full colours.
  const calme = point && CALMES.includes(ton);
  return (
    <span
      {...reste}
      className={classes("pastille", calme ? "pastille-calme" : TONS_PASTILLE[ton], className)}
    >
      {point && (
        <span
          aria-hidden="true"
          className={classes("size-1.5 shrink-0 rounded-full", calme ? COULEURS_POINTS[ton] : "bg-current")}
        />
      )}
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
