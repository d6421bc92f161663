import {
  CircleCheck,
  Inbox,
  NotebookPen,
  PackageMinus,
  Percent,
  Scale,
  ShieldAlert,
  Undo2,
  WalletMinimal,
  X,
} from "lucide-react";
import { useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantsInsecables, ponctuationInsecable } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { auteursVigilance, GRAVITES_VIGILANCE, texteVigilance } from "@/domain/reports/textesVigilance";
import { type PointVigilance, pointsAControler } from "@/domain/reports/vigilance";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { Icone } from "@/ui/theme/classes";
import { resumeVigilance } from "./resumeVigilance";

const ICONES_VIGILANCE: Readonly<Record<PointVigilance["type"], Icone>> = {
  annulation: X,
  remise: Percent,
  retour: Undo2,
  ecart: Scale,
  sortie: WalletMinimal,
  ardoise: NotebookPen,
  tiroir: Inbox,
  perte: PackageMinus,
};

interface Proprietes {
  jour: string;
  points: readonly PointVigilance[];
}

export function PointsDuJour({ jour, points }: Proprietes) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const [filtre, setFiltre] = useState<"tout" | "danger" | "alerte">("tout");
  const deGravite = (gravite: string) => points.filter((point) => point.gravite === gravite);
  const choisis = filtre === "tout" ? points : deGravite(filtre);
  const { debut, suite } = useListeProgressive(choisis);
  const aControler = pointsAControler(points);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={ShieldAlert}
        titre={traduire("Ce qui mérite votre attention")}
        sousTitre={traduire("Chaque point dit qui, quand et combien ; les plus graves d’abord")}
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
          {debut.map((point) => {
            const { libelle, ton } = GRAVITES_VIGILANCE[point.gravite];
            const grave = ton === "neutre" ? undefined : ton;
            return (
              <li key={point.id} className="flex items-center gap-3 px-4 py-3">
                <TuileIcone icone={ICONES_VIGILANCE[point.type]} ton={grave} className="size-9" />
                <div className="min-w-0 flex-1">
                  <p className="text-sm font-medium wrap-anywhere">
                    {ponctuationInsecable(
                      montantsInsecables(texteVigilance(point, donnees, reglages.monnaie)),
                    )}
                  </p>
                  <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">
                    {joindre(formaterHeure(point.creeLe), auteursVigilance(point, donnees))}
                  </p>
                </div>
                <Pastille ton={ton} point={!!grave}>
                  {libelle}
                </Pastille>
              </li>
            );
          })}
          {suite}
        </ul>
      )}
    </CadreCarte>
  );
}
