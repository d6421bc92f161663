/*
 * Shows one day of a range and lets the user move to another. It keeps no state: the day comes in
 * through jour, and the arrows, the date field and the button back to today report the wanted day
 * through onChange, so nothing moves until the parent passes a new jour.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { decalerJour } from "@/core/settings/jours";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { SaisieJour } from "@/ui/forms/SaisieMoment";

interface Proprietes {
  jour: string;
  /** First day that this device keeps. */
  premier: string | undefined;
  /**
   * Upper bound of the choice. The days are compared as strings, so they must be written in a form
   * whose alphabetical order is the order of time.
   */
  aujourdhui: string;
  /**
   * Does not receive an empty value: clearing the field is ignored.
   */
  onChange: (jour: string) => void;
}

/** Goes from one business day to another. */
export const ChoixJournee = ({ jour, premier, aujourdhui, onChange }: Proprietes) => (
  <>
    {jour !== aujourdhui && (
      <Bouton variante="fantome" onClick={() => onChange(aujourdhui)} className="max-sm:order-last">
        {traduire("Aujourd'hui")}
      </Bouton>
    )}
    <div className="flex items-center gap-1">
      <BoutonIcone
        icone={ChevronLeft}
        libelle={traduire("Jour précédent")}
        onClick={() => onChange(decalerJour(jour, -1))}
      />
      <SaisieJour
        aria-label={traduire("Choisir la journée")}
        valeur={jour}
        onChange={(choisi) => choisi && onChange(choisi)}
        min={premier}
        max={aujourdhui}
        className="w-36 sm:w-40"
      />
      <BoutonIcone
        icone={ChevronRight}
        libelle={traduire("Jour suivant")}
        disabled={jour >= aujourdhui}
        onClick={() => onChange(decalerJour(jour, 1))}
      />
    </div>
  </>
);
