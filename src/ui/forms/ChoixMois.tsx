import { ChevronLeft, ChevronRight } from "lucide-react";
import { useState } from "react";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterJour, jourLocal } from "@/core/settings/dates";
import { decalerMois, moisDe } from "@/core/settings/jours";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";

/** The month that a screen shows, the current one first. `dernier`: none can be chosen after it. */
export function useMois(dernier?: string) {
  const [mois, setMois] = useState(() => dernier ?? moisDe(jourLocal(maintenantServeur())));
  const periode = formaterJour(`${mois}-15`, { month: "long", year: "numeric" });
  const decaler = (n: number) => setMois(decalerMois(mois, n));
  return { mois, periode, decaler, auBout: mois === dernier };
}

interface Proprietes {
  de: Pick<ReturnType<typeof useMois>, "periode" | "decaler" | "auBout">;
  /** Of the name of the month. */
  className?: string;
}

/** Goes from one month to another. */
export const ChoixMois = ({ de: { periode, decaler, auBout }, className }: Proprietes) => (
  <span className="flex items-center">
    <BoutonIcone icone={ChevronLeft} libelle={traduire("Mois précédent")} onClick={() => decaler(-1)} />
    <span aria-live="polite" className={classes("text-center", className)}>
      {periode}
    </span>
    <BoutonIcone
      icone={ChevronRight}
      libelle={traduire("Mois suivant")}
      disabled={auBout}
      onClick={() => decaler(1)}
    />
  </span>
);
