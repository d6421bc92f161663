import { memoriserListes, sommeDe, sommeMontants } from "@/core/data/listes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { commandesOuvertes, groupeCommandes } from "./commandes";
import { montantPaye } from "./totauxCommande";
import { additionsTropPayees } from "./tropPercu";

/** Money that clients have paid for nothing yet: on bills that aren't settled, or beyond them. */
export const avancesClients = memoriserListes((donnees): number => {
  const ouvertes = new Set(
    commandesOuvertes(donnees)
      .map(({ _id }) => _id)
      .filter((id) => !ticketDeCommande(donnees.tickets, id).ticket),
  );
  const enTrop = additionsTropPayees(donnees, donnees.paiements).filter(
    ({ commandeId }) => !ouvertes.has(commandeId),
  );
  return (
    sommeDe([...ouvertes], (id) => montantPaye(donnees, groupeCommandes(donnees, id))) + sommeMontants(enTrop)
  );
});
