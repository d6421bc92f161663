import { memoriserListes, sommeDe } from "@/core/data/listes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { commandePrincipale, commandesOuvertes, groupeCommandes } from "./commandes";
import { montantPaye } from "./totauxCommande";
import { excedentAddition } from "./tropPercu";

/** Money that clients have paid for nothing yet: on bills that aren't settled, or beyond them. */
export const avancesClients = memoriserListes((donnees): number => {
  const ouvertes = new Set(
    commandesOuvertes(donnees)
      .map(({ _id }) => _id)
      .filter((id) => !ticketDeCommande(donnees.tickets, id).ticket),
  );
  const payees = new Set(donnees.paiements.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
  return (
    sommeDe([...ouvertes], (id) => montantPaye(donnees, groupeCommandes(donnees, id))) +
    sommeDe([...payees], (id) => (ouvertes.has(id) ? 0 : excedentAddition(donnees, id)))
  );
});
