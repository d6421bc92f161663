import { Play } from "lucide-react";
import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { travauxEtat } from "@/domain/workshop/travaux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { etapeTravail, modifierTravail } from "@/writers/workshop/travaux";
import type { SuiteAtelier } from "../fenetres";

/** Who washes: one press begins. */
export function FenetreLaveur({ travailId, onFermer }: { travailId: string } & SuiteAtelier) {
  const donnees = useListes();
  const travail = indexerParId(travauxEtat(donnees)).get(travailId);
  const [cle] = useState(nouvelId);
  const { occupe, erreur, confirmer } = useConfirmation();
  return (
    <Fenetre
      titre={traduire("Qui lave {plaque} ?", { plaque: travail?.client.nom ?? "" })}
      icone={Play}
      retenue={occupe}
      onFermer={onFermer}
    >
      <GroupeChoix
        libelle={traduire("Laveur")}
        valeur={travail?.technicienId}
        options={donnees.utilisateurs
          .filter(({ actif, role }) => actif && aDroit(role, "atelier.gerer"))
          .map(({ _id, nom }) => ({ id: _id, libelle: nom }))}
        onChoisir={(laveurId) =>
          confirmer(async () => {
            if (!travail) return;
            if (laveurId !== travail.technicienId)
              await modifierTravail(
                travailId,
                { avant: travail, apres: { ...travail, technicienId: laveurId } },
                auteurCourant(),
              );
            await etapeTravail(travailId, "enCours", auteurCourant(), cle);
            await relireDonnees();
            onFermer();
          })
        }
      />
      <Refus>{erreur}</Refus>
    </Fenetre>
  );
}
