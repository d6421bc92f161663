/*
 * Asks who will wash a waiting car and starts the job with that answer, without a separate submit
 * button. The job is looked up by id in the shared lists, and a press on a name runs write, reload
 * and close in that order through the confirmation hook. That hook also supplies the busy flag
 * that holds the window and the error shown under the choices.
 */
import { Play } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { travauxEtat } from "@/domain/workshop/travaux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { etapeTravail } from "@/writers/workshop/travaux";
import { techniciens } from "../ChoixTechnicien";
import type { SuiteAtelier } from "../fenetres";

/** Who washes: one press begins. */
export function FenetreLaveur({ travailId, onFermer }: { travailId: string } & SuiteAtelier) {
  const donnees = useListes();
  const travail = indexerParId(travauxEtat(donnees)).get(travailId);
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
        options={techniciens(donnees.utilisateurs).map(({ _id, nom }) => ({ id: _id, libelle: nom }))}
        onChoisir={(technicienId) =>
          confirmer(async () => {
            // Washer and status go in one write, so the job is not under way without a name. A job
            // no longer in the lists is skipped, and the window still reloads and closes.
            if (travail) await etapeTravail(travail, "enCours", auteurCourant(), { technicienId });
            await relireDonnees();
            onFermer();
          })
        }
      />
      <Refus>{erreur}</Refus>
    </Fenetre>
  );
}
