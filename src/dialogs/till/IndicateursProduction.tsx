/*
 * Shows the figures of a preparation summary as a wrapping row of tiles, each with a label, a
 * value and an icon. The figures arrive already worked out: the component formats them, replaces
 * an average that has no meaning, and colours the late count when there is one. The tiles form a
 * description list, so a tile has to stay inside the list element that the component draws.
 */
import { Banknote, ChefHat, ClockAlert, Timer, UtensilsCrossed } from "lucide-react";
import type { BilanPreparation } from "@/core/data/documents/atelier";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { RETARD_PREPARATION_MINUTES } from "@/domain/service/quarts";
import { classes, type Icone } from "@/ui/theme/classes";

interface ProprietesTuile {
  icone: Icone;
  libelle: string;
  valeur: string;
  /**
   * Colours the value alone, as the icon sets its own colour.
   */
  ton?: "alerte";
}

const TuileIndicateur = ({ icone: Symbole, libelle, valeur, ton }: ProprietesTuile) => (
  <div className="flex-[1_0_8rem] rounded-lg bg-surface px-2.5 py-1.5 ring-1 ring-trait ring-inset">
    <dt className="text-2xs whitespace-nowrap leading-4 font-medium text-encre-3 lg:uppercase">{libelle}</dt>
    <dd
      className={classes(
        "chiffres flex items-center justify-between gap-2 text-lg leading-5.5 font-bold whitespace-nowrap",
        ton === "alerte" && "text-alerte",
      )}
    >
      {valeur}
      <Symbole className="size-4 text-encre-3 max-lg:hidden" />
    </dd>
  </div>
);

interface Proprietes {
  bilan: BilanPreparation;
  /** Side by side in little height. */
  compact?: boolean;
  className?: string;
}

/** What one person made at a station. */
export function IndicateursProduction({ bilan, compact = false, className }: Proprietes) {
  // With bons at 0 there is nothing to average, so that tile shows a dash instead of 0 min. The
  // late count is not worked out here: its label reads RETARD_PREPARATION_MINUTES, so whoever
  // fills retards must use the same limit. A count of 0 stays plain, and from 1 it takes the alert
  // colour.
  const { articles, bons, montant, minutesMoyennes, retards } = bilan;
  return (
    <dl className={classes("flex flex-wrap", compact ? "gap-2" : "gap-3", className)}>
      <TuileIndicateur
        icone={UtensilsCrossed}
        libelle={traduire("Articles préparés")}
        valeur={texteDecimal(arrondiQuantite(articles))}
      />
      <TuileIndicateur icone={ChefHat} libelle={traduire("Bons terminés")} valeur={String(bons)} />
      <TuileIndicateur
        icone={Banknote}
        libelle={traduire("Valeur préparée")}
        valeur={formaterMontant(montant)}
      />
      <TuileIndicateur
        icone={Timer}
        libelle={traduire("Temps moyen")}
        valeur={bons ? traduire("{n} min", { n: minutesMoyennes }) : "—"}
      />
      <TuileIndicateur
        icone={ClockAlert}
        libelle={traduire("Plus de {n} min", { n: RETARD_PREPARATION_MINUTES })}
        valeur={String(retards)}
        ton={retards > 0 ? "alerte" : undefined}
      />
    </dl>
  );
}
