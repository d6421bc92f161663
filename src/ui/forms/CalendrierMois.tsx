/*
 * Shows the twelve months of one year and reports the one that is pressed. The month that holds
 * the keyboard's place is the only state, and the year shown is cut from it, so moving that month
 * past December or January also turns the year. Keys and year buttons both go through decalerMois
 * and then borner, which keeps the result within the bounds; the choice itself stays with the
 * caller.
 */
import { ChevronLeft, ChevronRight } from "lucide-react";
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from "react";
import type { Mois } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterJour, nomMois } from "@/core/settings/fuseaux";
import { decalerMois } from "@/core/settings/jours";
import { deuxChiffres } from "@/core/settings/nombres";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";
import { type Bornes, borner, dansBornes } from "./Calendrier";

interface Proprietes extends Bornes<Mois> {
  /** `YYYY-MM`, as the bounds. */
  valeur: Mois;
  onChoisir: (mois: Mois) => void;
}

/**
 * Two digits, so that months compare in order as text: "2024-2" would come after "2024-10".
 */
const MOIS = Array.from({ length: 12 }, (_, rang) => deuxChiffres(rang + 1));

/** Months that a key moves by, in rows of three. */
const PAS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -3,
  ArrowDown: 3,
  PageUp: -12,
  PageDown: 12,
};

/** The months of a year to choose from; the arrows and the page keys move among them. */
export function CalendrierMois({ valeur, onChoisir, ...bornes }: Proprietes) {
  // Read at mount only; a later valeur changes which month is pressed, not this one.
  const [actif, setActif] = useState(valeur);
  const annee = actif.slice(0, 4);
  const grille = useRef<HTMLDivElement>(null);
  // The keyboard starts on the chosen month.
  const aFocaliser = useRef(true);
  useLayoutEffect(() => {
    // Only the first render and a handled key ask for the focus, so a year button keeps it when
    // pressed.
    if (!aFocaliser.current) return;
    aFocaliser.current = false;
    grille.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true });
  });

  const toucher = (evenement: KeyboardEvent) => {
    const pas = PAS[evenement.key];
    // No step in the table is 0, so this stops just the keys that aren't in it.
    if (!pas) return;
    evenement.preventDefault();
    // ArrowDown from 2024-11 gives 2025-02, or 2025-01 when that is the max.
    setActif(borner(decalerMois(actif, pas), bornes));
    aFocaliser.current = true;
  };
  // The same month of another year may lie outside the bounds: from 2024-09 with min 2023-11, one
  // year back gives 2023-09, brought up to 2023-11.
  const changerAnnee = (n: number) => setActif(borner(decalerMois(actif, 12 * n), bornes));

  // A year button is disabled once the bound falls within the year shown or leaves nothing beyond
  // it: with min 2024-01, the year 2024 has no way back, while min 2023-12 still leaves one.
  return (
    <div className="w-72 max-w-full p-3">
      <div className="mb-2 flex items-center gap-1">
        <BoutonIcone
          icone={ChevronLeft}
          libelle={traduire("Année précédente")}
          disabled={!!bornes.min && `${annee}-01` <= bornes.min}
          onClick={() => changerAnnee(-1)}
        />
        <span aria-live="polite" className="chiffres flex-1 text-center text-sm font-semibold">
          {annee}
        </span>
        <BoutonIcone
          icone={ChevronRight}
          libelle={traduire("Année suivante")}
          disabled={!!bornes.max && `${annee}-12` >= bornes.max}
          onClick={() => changerAnnee(1)}
        />
      </div>
      <div
        ref={grille}
        role="group"
        aria-label={annee}
        onKeyDown={toucher}
        className="grid grid-cols-3 gap-1"
      >
        {MOIS.map((numero) => {
          // Has to be spelled exactly as valeur and actif, since it is matched with them as text.
          const mois: Mois = `${Number(annee)}-${numero}`;
          const choisi = mois === valeur;
          return (
            <button
              key={mois}
              type="button"
              tabIndex={mois === actif ? 0 : -1}
              disabled={!dansBornes(mois, bornes)}
              aria-label={nomMois(mois)}
              aria-pressed={choisi}
              onClick={() => onChoisir(mois)}
              className={classes(
                "h-11 rounded-lg text-sm first-letter:uppercase disabled:opacity-35",
                choisi ? "bg-laiton font-semibold text-laiton-encre" : "enabled:hover:bg-surface-2",
              )}
            >
              {formaterJour(`${mois}-01`, { month: "short" })}
            </button>
          );
        })}
      </div>
    </div>
  );
}
