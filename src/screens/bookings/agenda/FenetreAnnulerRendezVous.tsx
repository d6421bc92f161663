/*
 * Configures the shared dialog that cancels something with a deposit, for an appointment whose
 * client is absent or cancels. The step received as etape selects the title, the reasons and the
 * notification, and is also what etapeRdv writes on the appointment. That write is handed over as
 * the apres callback, so the shared dialog decides when it runs.
 */
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import { etapeRdv } from "@/writers/bookings/rendezVous";
import type { SuiteAgenda } from "./fenetres";
import { useRendezVous } from "./useAgenda";

interface Proprietes extends SuiteAgenda {
  rdvId: string;
  /**
   * One value serves three purposes: key into MOTIFS, choice of wording, and step to write. A
   * further step would need its own reasons and texts here.
   */
  etape: "absent" | "annule";
}

const MOTIFS = {
  absent: [enFrancais("Client absent, sans prévenir"), enFrancais("Prévenu trop tard")],
  annule: [enFrancais("Annulé par le client"), enFrancais("Praticienne indisponible")],
} as const;

/** Who won't come had an order: their deposit is kept or given back. */
export function FenetreAnnulerRendezVous({ rdvId, etape, onFermer }: Proprietes) {
  const { rdv } = useRendezVous(rdvId);
  // An appointment may have no order, while the shared dialog is given a string in each case.
  const { client, commandeId = "" } = rdv;
  return (
    <FenetreAnnulerAvecAcompte
      titre={
        etape === "absent"
          ? traduire("{client} ne s’est pas présenté(e)", { client: client.nom })
          : traduire("Annuler le rendez-vous de {client}", { client: client.nom })
      }
      commandeId={commandeId}
      reference={client.nom}
      libelleAcompte={traduire("Acompte du rendez-vous de {client}", { client: client.nom })}
      client={client.nom}
      motifs={MOTIFS[etape]}
      motifLigne={(motif) => enFrancais("Rendez-vous annulé : {motif}", { motif })}
      regle={traduire("Selon la règle du salon (absence sans prévenir).")}
      sansAcompte={traduire("Aucun acompte versé.")}
      apres={() => etapeRdv(rdv, etape, auteurCourant())}
      notification={(rendu, montant) => ({
        titre: etape === "absent" ? traduire("Client absent") : traduire("Rendez-vous annulé"),
        detail: joindre(
          client.nom,
          montant &&
            (rendu
              ? traduire("acompte de {montant} rendu", { montant })
              : traduire("acompte de {montant} conservé", { montant })),
        ),
      })}
      onFermer={onFermer}
    />
  );
}
