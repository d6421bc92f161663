/*
 * Asks who will serve an arriving client, then records the arrival with that person. The time and
 * the occupied periods are taken once, when the window opens, and used both to propose a free
 * person and to mark those who are busy. Being busy is a hint and not a barrier: such a person can
 * still be chosen.
 */
import { UserCheck } from "lucide-react";
import { useState } from "react";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { chevauchementsRendezVous, occupations } from "@/domain/bookings/creneauxRdv";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { accueillir } from "./enregistrerRendezVous";
import type { SuiteAgenda } from "./fenetres";
import { useRendezVous } from "./useAgenda";

/** Nobody was booked for this client: somebody has to serve them, and earns by it. */
export function FenetreArrivee({ rdvId, onFermer }: SuiteAgenda & { rdvId: string }) {
  const { rdv, personnes, tous } = useRendezVous(rdvId);
  const { occupe, erreur, confirmer } = useConfirmation();
  // Fixed at opening, as is the list below, so that the marks do not shift while the user is
  // choosing.
  const [maintenant] = useState(maintenantServeur);
  const [autres] = useState(() => occupations(tous, maintenant));
  const instant = new Date(maintenant).toISOString();
  // Start and end are the same instant, so the question is whether the person is taken right now,
  // not whether they are free for the whole visit.
  const occupee = (ressourceId: string) =>
    chevauchementsRendezVous({ _id: rdvId, debut: instant, fin: instant, ressourceId }, autres).length > 0;
  // The first free person in list order: if the first is busy and the second is not, the second is
  // preselected. If all are busy nothing is, and the button asks for a choice.
  const [choisie, choisir] = useState(() => personnes.find(({ _id }) => !occupee(_id))?._id);
  return (
    <Fenetre
      titre={traduire("Qui reçoit {client} ?", { client: rdv.client.nom })}
      icone={UserCheck}
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <Bouton
          variante="principal"
          taille="lg"
          className="w-full"
          chargement={occupe}
          manque={!choisie && traduire("Choisissez une personne.")}
          onClick={() =>
            void confirmer(async () => {
              // The window closes after the write has succeeded; a failure skips onFermer and
              // leaves it open.
              await accueillir(rdv, choisie);
              onFermer();
            })
          }
        >
          {traduire("Client arrivé")}
        </Bouton>
      }
    >
      <GroupeChoix
        libelle={traduire("Avec")}
        valeur={choisie}
        onChoisir={choisir}
        options={personnes.map(({ _id, nom }) => ({
          id: _id,
          libelle: nom,
          detail: occupee(_id) ? traduire("occupée¦personne") : undefined,
        }))}
      />
      <Refus className="mt-4">{erreur}</Refus>
    </Fenetre>
  );
}
