import { espacesInsecables, formaterMontant, montantSigne } from "@/core/settings/formats";
import { classes } from "@/ui/theme/classes";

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
    {signe ? montantSigne(valeur) : espacesInsecables(formaterMontant(valeur))}
  </span>
);
