import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import type { SejourSuivi } from "@/domain/bookings/sejours";
import { departSejour } from "@/writers/bookings/sejours";

/** Sees a guest off. False when they still have something to pay. */
export async function partir(sejour: SejourSuivi): Promise<boolean> {
  const maintenant = new Date(maintenantServeur()).toISOString();
  const fuseau = fuseauEtablissement();
  const fin = await departSejour(sejour, { maintenant, fuseau }, auteurCourant());
  await relireDonnees();
  if (!fin) return false;
  const { ticket } = fin;
  const { ressources } = donneesLocales.getState();
  notifier(traduire("Départ enregistré"), {
    detail: traduire("{chambre} est à faire.", {
      chambre: indexerParId(ressources).get(sejour.chambreId)?.nom ?? "?",
    }),
    ...(ticket && {
      action: {
        libelle: traduire("Imprimer le ticket {numero}", { numero: ticket.numero }),
        onClick: () => void imprimerTicketVente(ticket, utilisateurCourant().nom),
      },
    }),
  });
  return true;
}
