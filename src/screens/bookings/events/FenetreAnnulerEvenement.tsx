/*
 * Fills the shared cancellation window, FenetreAnnulerDossier, with the texts and the write that
 * belong to an event. The event is found by its id; its order id and number let the shared window
 * deal with the payments. Confirming runs annulerEvenement, then reads the data again.
 */
import { CalendarX } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { annulerEvenement } from "@/writers/bookings/evenements";
import { FenetreAnnulerDossier } from "../FenetreAnnulerDossier";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

export function FenetreAnnulerEvenement({
  evenementId,
  onFermer,
}: { evenementId: string } & SuiteEvenements) {
  const { evenement } = useEvenement(evenementId);
  // An event without salleId rents equipment alone, so the text about what is released depends on
  // it.
  const { numero, client, commandeId, salleId } = evenement;
  return (
    <FenetreAnnulerDossier
      icone={CalendarX}
      titre={traduire("Annuler l’événement {numero}", { numero })}
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Versements de l’événement {numero}", { numero })}
      client={client.nom}
      liberation={
        salleId
          ? traduire("Aucun versement n’a été reçu : la salle est libérée.")
          : traduire("Aucun versement n’a été reçu : le matériel est libéré.")
      }
      confirmer={traduire("Oui, annuler")}
      fait={traduire("Événement annulé")}
      motifs={[
        enFrancais("Annulé par le client"),
        enFrancais("Date reportée"),
        enFrancais("Salle indisponible"),
      ]}
      motifLigne={(motif) => enFrancais("Événement annulé : {motif}", { motif })}
      regle={traduire("Selon le contrat de location de la salle.")}
      annuler={async () => {
        // The write must finish before the reread, otherwise the screens could be refreshed with
        // the event still standing.
        await annulerEvenement(evenement, auteurCourant());
        await relireDonnees();
      }}
      onFermer={onFermer}
    />
  );
}
