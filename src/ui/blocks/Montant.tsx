import type { ReactNode } from "react";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { classes, tailleTexteChiffre } from "@/ui/theme/classes";

interface Proprietes {
  /** Whole minor units. */
  valeur: number;
  /** "+ 500 F" or "− 500 F". */
  signe?: boolean;
  className?: string;
}

/** An amount, whole on one line, with digits of equal width. */
export const Montant = ({ valeur, signe = false, className }: Proprietes) => (
  <span className={classes("chiffres whitespace-nowrap", className)}>
    {signe ? montantSigne(valeur) : formaterMontant(valeur)}
  </span>
);

interface ProprietesGrandChiffre {
  valeur: ReactNode;
  /** The size it takes where it has room. */
  taille?: "2xl" | "3xl" | "4xl";
  /** The longest figure of its row: all of them are then as large as that one can be. */
  gabarit?: string;
  className?: string;
}

/** The figure that one looks for: whole on one line, smaller where its place is narrow. */
export const GrandChiffre = ({ valeur, taille, gabarit = "", className }: ProprietesGrandChiffre) => (
  <span className={classes("@container block min-w-0 plie:[container-type:normal]", className)}>
    <span
      className="chiffres font-bold tracking-tight whitespace-nowrap plie:text-titre!"
      style={{ fontSize: tailleTexteChiffre(gabarit || valeur, taille) }}
    >
      {valeur}
    </span>
  </span>
);
