/*
 * Shows the setup checklist as a card with a count, a progress bar and one row per step.
 * useAvancement gathers the settings, lists and printers into plain figures, etapesMiseEnPlace
 * turns them into steps, and the component draws those the person can reach. Nothing is ticked by
 * hand: a step is done as soon as the data says so, and its button only leads to the tab where
 * that data is entered.
 */
import { Circle, CircleCheck } from "lucide-react";
import { useStore } from "zustand";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { stockCourant } from "@/domain/stock/niveaux";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { type Avancement, etapesMiseEnPlace } from "./etapes";
import { etatCarte } from "./etatCarte";

/** How far the establishment is set up, on this device. */
function useAvancement(): Avancement {
  const reglages = useReglagesCourants();
  const donnees = useListes();
  // Both counts cover active products alone, so a retired product neither completes the first step
  // nor asks for a photo.
  const { actifs, sansPhoto } = etatCarte(donnees.produits, donnees.ruptures, stockCourant(donnees));
  // The selector returns a boolean rather than the list, so the card renders again when the first
  // printer is added or the last one removed, not at each change of a printer.
  const imprimante = useStore(reglagesMateriel, ({ imprimantes }) => imprimantes.length > 0);
  return {
    reglages,
    produits: actifs,
    sansPhoto,
    membres: donnees.utilisateurs.filter(({ actif }) => actif).length,
    imprimante,
  };
}

interface Proprietes {
  /** To where the establishment is managed. */
  aller: (rubrique: string, action?: string) => void;
  /** Whether the person finds a tab there. */
  trouve: (rubrique: string) => boolean;
}

/** What is left to do before the first sale, and what is done. */
export function MiseEnPlace({ aller, trouve }: Proprietes) {
  // Filtering comes before counting, so the totals match what the person sees. Somebody without
  // the "etablissement" tab loses four of the eight steps, and their bar fills with the other
  // four.
  const etapes = etapesMiseEnPlace(useAvancement()).filter(({ rubrique }) => trouve(rubrique));
  // It may be 0 when no tab is found; the bar then divides by 1 instead and stays at 0% rather
  // than getting an invalid width.
  const total = etapes.length;
  // With 3 steps done out of 8 the bar is 37.5% wide.
  const faites = etapes.filter(({ faite }) => faite).length;
  const titre = traduire("Mise en place");
  return (
    <CadreCarte>
      <EnteteCarte
        titre={titre}
        sousTitre={traduirePluriel(faites, "{n} étape sur {total}", "{n} étapes sur {total}", { total })}
        actions={faites === total && <Pastille ton="succes">{traduire("Terminée¦étapes")}</Pastille>}
      />
      <div
        role="progressbar"
        aria-label={titre}
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={faites}
        className="h-1 bg-surface-3"
      >
        <div
          className="h-full bg-succes transition-[width]"
          style={{ width: `${(faites / Math.max(1, total)) * 100}%` }}
        />
      </div>
      <ul className="divide-y divide-trait">
        {etapes.map(({ titre: etape, detail, faite, icone, bouton, rubrique, action }) => (
          <li key={etape} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-3">
            {faite ? (
              <CircleCheck className="size-5 shrink-0 text-succes" />
            ) : (
              <Circle className="size-5 shrink-0 text-encre-3" />
            )}
            <div className="min-w-0 flex-[1_1_12rem]">
              <p className={classes("text-sm font-medium", faite && "text-encre-3")}>{etape}</p>
              <p className="text-xs leading-4.5 text-encre-3">{detail}</p>
            </div>
            {!faite && (
              <Bouton
                taille="sm"
                icone={icone}
                onClick={() => aller(rubrique, action)}
                className="max-sm:ml-8"
              >
                {bouton}
              </Bouton>
            )}
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}
