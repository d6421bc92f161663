import { donneesLocales } from "@/core/data/donneesLocales";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { conclureSansPaiement } from "./avisEncaissement";

/** Closes a bill on which nothing is due any more, with its ticket. */
export async function terminerSansPaiement(commandeId: string): Promise<void> {
  const { _id, nom } = utilisateurCourant();
  const ticket = await cloturerAvecTicket(donneesLocales.getState(), commandeId, _id);
  if (ticket) conclureSansPaiement(ticket, nom, { avis: true });
}
