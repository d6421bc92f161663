import { Minus, Plus } from "lucide-react";
import type { ReactNode } from "react";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  valeur: number;
  onChange: (valeur: number) => void;
  max?: number;
  min?: number;
  /** Accessible names of the two buttons. */
  moins: string;
  plus: string;
  /** In place of the plain number. */
  affichage?: ReactNode;
  className?: string;
}

/** A number changed by steps of one, from `min` to `max`. */
export const Compteur = ({
  valeur,
  onChange,
  max = Number.POSITIVE_INFINITY,
  min = 0,
  moins,
  plus,
  affichage = valeur,
  className,
}: Proprietes) => (
  <span className={classes("flex shrink-0 items-center", className)}>
    <BoutonIcone
      icone={Minus}
      variante="secondaire"
      libelle={moins}
      disabled={valeur <= min}
      onClick={() => onChange(Math.max(min, valeur - 1))}
    />
    <output className="chiffres min-w-10 px-1 text-center text-titre font-semibold">{affichage}</output>
    <BoutonIcone
      icone={Plus}
      variante="secondaire"
      libelle={plus}
      disabled={valeur >= max}
      onClick={() => onChange(Math.min(max, valeur + 1))}
    />
  </span>
);
