import { CalendarX } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import { comptesEvenement } from "@/domain/bookings/evenements";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { etapeEvenement } from "@/writers/bookings/evenements";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

/** An event that won't take place. What was paid is kept or given back, as the contract says. */
export function FenetreAnnulerEvenement({
  evenementId,
  onFermer,
}: { evenementId: string } & SuiteEvenements) {
  const { donnees, evenement } = useEvenement(evenementId);
  const { numero, client, commandeId } = evenement;
  const titre = traduire("Annuler l’événement {numero}", { numero });
  const { paye } = comptesEvenement(donnees, evenement);
  const annuler = async () => {
    await etapeEvenement(evenement, "annule", auteurCourant(), { paye });
    await relireDonnees();
  };
  if (!commandeId)
    return (
      <FenetreConfirmation
        icone={CalendarX}
        danger
        titre={titre}
        description={traduire("Aucun versement n’a été reçu : la salle est libérée.")}
        confirmer={traduire("Oui, annuler")}
        renoncer={traduire("Non")}
        agir={async () => {
          await annuler();
          notifier(traduire("Événement annulé"), { detail: numero });
          onFermer();
        }}
        onFermer={onFermer}
      />
    );
  const montant = formaterMontant(paye);
  return (
    <FenetreAnnulerAvecAcompte
      titre={titre}
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Versements de l’événement {numero}", { numero })}
      client={client.nom}
      paye={paye}
      motifsRapides={[
        traduire("Annulé par le client"),
        traduire("Date reportée"),
        traduire("Salle indisponible"),
      ]}
      motifLigne={(motif) => traduire("Événement annulé : {motif}", { motif })}
      regle={traduire("Selon le contrat de location de la salle.")}
      sansAcompte={traduire("Aucun versement reçu.")}
      apres={annuler}
      notification={(rendu) => ({
        titre: traduire("Événement annulé"),
        detail: joindre(
          numero,
          paye > 0 &&
            (rendu
              ? traduire("{montant} rendus", { montant })
              : traduire("{montant} conservés", { montant })),
        ),
      })}
      onFermer={onFermer}
    />
  );
}
