/*
 * Carries out the departure of a guest from start to finish: it works out how much the bill drops
 * by leaving now, has that drop approved, writes the departure, then reads the local data again
 * and notifies. The order matters, because the id of the approver is part of what is written.
 */
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { departMaintenant, montantSejour, type SejourSuivi } from "@/domain/bookings/sejours";
import { estCloturee } from "@/domain/orders/commandes";
import { departSejour } from "@/writers/bookings/sejours";
import type { AccorderBaisse } from "./useAccordBaisse";

/** Sees a guest off. False when they still have something to pay. */
export async function partir(sejour: SejourSuivi, accorder: AccorderBaisse): Promise<boolean> {
  // Taken once, before the wait for an approval: the drop that is shown and the departure that is
  // written rest on the same instant.
  const moment = {
    maintenant: new Date(maintenantServeur()).toISOString(),
    fuseau: fuseauEtablissement(),
  };
  const donnees = donneesLocales.getState();
  const prevu = montantSejour(sejour, moment.fuseau);
  // A closed order counts as no drop, so `accorder` gets two equal amounts and asks nobody.
  const baisse = estCloturee(donnees, sejour.commandeId ?? "")
    ? 0
    : departMaintenant(donnees, sejour, moment).baisse;
  const valideParId = await accorder(sejour, prevu, prevu - baisse);
  const fin = await departSejour(sejour, moment, auteurCourant(), valideParId);
  // Before the test on `fin`, so the local data is read again even when the departure is refused.
  await relireDonnees();
  if (!fin) return false;
  const { ticket } = fin;
  // Read anew from the store: `donnees` dates from before the departure.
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
