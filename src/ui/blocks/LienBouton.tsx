/*
 * Draws a router `Link` with the look of a button: variant and size pick their classes from the
 * theme's tables, and `className` comes after the spread props, so that the merged classes are the
 * ones that count.
 */
import type { ComponentProps } from "react";
import { Link } from "react-router";
import { classes, type Icone, TAILLES_BOUTON, type Taille, VARIANTES_BOUTON } from "@/ui/theme/classes";

interface Proprietes extends ComponentProps<typeof Link> {
  variante?: keyof typeof VARIANTES_BOUTON;
  taille?: Taille;
  icone?: Icone;
}

/** A way to another screen that looks like a button. */
export const LienBouton = ({
  variante = "secondaire",
  taille = "md",
  icone: Symbole,
  className,
  children,
  ...reste
}: Proprietes) => (
  <Link
    {...reste}
    className={classes("bouton", VARIANTES_BOUTON[variante], TAILLES_BOUTON[taille], className)}
  >
    {Symbole && <Symbole className="size-4" />}
    {children}
  </Link>
);
