import { indexer, indexerParId, memoriserListes, sommeDe, sommeMontants } from "@/core/data/listes";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { commandePrincipale, groupeCommandes } from "./commandes";
import { reprisDesVentes } from "./ventesRendues";

/**
 * Money that clients have paid for nothing yet: on bills that have no ticket, or beyond what theirs sold. Below 0 when tills
 * out of touch gave the same money back.
 */
export const avancesClients = memoriserListes((donnees): number => {
  const { commandes, paiements, retours, tickets } = donnees;
  const reprises = reprisDesVentes(donnees);
  const payees = new Set(paiements.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
  return sommeDe([...payees], (principale) => {
    // Of an old bill the device may keep its payments and not its tickets.
    if (!indexerParId(commandes).has(principale)) return 0;
    const groupe = groupeCommandes(donnees, principale);
    const deGroupe = <D extends { commandeId: string }>(liste: readonly D[]) =>
      groupe.flatMap((id) => indexer(liste, "commandeId").get(id) ?? []);
    const vendu = sommeDe(ticketsAddition(tickets, groupe), ({ net }) => net);
    const rendu = sommeDe(deGroupe(retours), ({ _id, montant }) => montant - (reprises.get(_id) ?? 0));
    return sommeMontants(deGroupe(paiements)) - vendu - rendu;
  });
});
