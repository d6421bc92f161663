/*
 * Lists the points of a day with a filter by severity and a button that sends a summary through
 * WhatsApp. The filter narrows the rows on screen only: the counts on the tabs and the message are
 * computed from all the points received. The chosen rows pass through a progressive list, which
 * returns the rows to draw and an element to place after them.
 */
import { CircleCheck, ShieldAlert } from "lucide-react";
import { useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { LigneVigilance } from "@/dialogs/till/LigneVigilance";
import { type PointVigilance, pointsAControler } from "@/domain/reports/vigilance";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Onglets } from "@/ui/blocks/Onglets";
import { resumeVigilance } from "./resumeVigilance";

interface Proprietes {
  /**
   * Used for the heading of the message only; the points must already belong to that day.
   */
  jour: Jour;
  /**
   * Filtering keeps this order and nothing here sorts, so the caller has to supply the gravest
   * first, as the help text says.
   */
  points: readonly PointVigilance[];
}

export function PointsDuJour({ jour, points }: Proprietes) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  // The tab gives this component no key, so the chosen filter survives a change of day in the
  // props.
  const [filtre, setFiltre] = useState<"tout" | "danger" | "alerte">("tout");
  // Serves both the rows and the counts of the tabs. Points that are neither "danger" nor "alerte"
  // appear under "Tout" alone: with 2, 4 and 3 others, the tabs read 9, 2 and 4.
  const deGravite = (gravite: string) => points.filter((point) => point.gravite === gravite);
  const choisis = filtre === "tout" ? points : deGravite(filtre);
  // Takes the filtered list, so that what follows the first rows obeys the filter too.
  const { debut, suite } = useListeProgressive(choisis);
  // Drawn from all the points and not from `choisis`, so a summary sent while "Alertes" is
  // selected still tells the grave ones. When it is empty the button goes, even if plain
  // information remains in the list.
  const aControler = pointsAControler(points);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={ShieldAlert}
        titre={traduire("Ce qui mérite votre attention")}
        aide={traduire("Chaque point dit qui, quand et combien ; les plus graves d’abord")}
        actions={
          <>
            <Onglets
              libelle={traduire("Points affichés")}
              valeur={filtre}
              onChange={setFiltre}
              options={[
                { id: "tout", libelle: traduire("Tout"), compte: points.length },
                { id: "danger", libelle: traduire("Graves"), compte: deGravite("danger").length },
                { id: "alerte", libelle: traduire("Alertes"), compte: deGravite("alerte").length },
              ]}
            />
            {aControler.length > 0 && (
              <BoutonWhatsApp
                taille="md"
                href={lienWhatsAppLibre(
                  reglages.whatsapp,
                  resumeVigilance(aControler, jour, donnees, reglages),
                )}
              >
                {traduire("Envoyer le résumé")}
              </BoutonWhatsApp>
            )}
          </>
        }
      />
      {choisis.length === 0 ? (
        <EtatVide
          icone={CircleCheck}
          titre={traduire("Rien à signaler")}
          description={traduire(
            "Aucune annulation, remise, retour, écart ou sortie d’espèces sur cette journée.",
          )}
        />
      ) : (
        <ul className="divide-y divide-trait">
          {debut.map((point) => (
            <LigneVigilance key={point.id} point={point} />
          ))}
          {suite}
        </ul>
      )}
    </CadreCarte>
  );
}
