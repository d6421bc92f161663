/*
 * Prints a table's bill and closes the requests that waiters had made for it. The ticket and the
 * list of requests come from one snapshot of the store; printing is started first, then the
 * requests are marked as printed, then the local data is read again. The steps after printing do
 * not depend on its result.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketAddition } from "@/devices/tickets/ticketVente";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { additionPayee } from "@/domain/orders/additionPayee";
import { commandeParId, commandePrincipale, groupeCommandes } from "@/domain/orders/commandes";
import { regrouperLignesTicket } from "@/domain/orders/contenuTicket";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { envoisEnAttenteCommandes } from "@/domain/service/envoisCaisse";
import { marquerAdditionsImprimees } from "@/writers/service/envoisCaisse";

/** The bill that a table gets before it pays. */
function imprimerAddition(donnees: Collections, commandeId: string): Promise<void> {
  // The id given may belong to any order of the group, so the main order is found first and the
  // lines, totals, waiter and label are all read from it.
  const principale = commandePrincipale(donnees, commandeId);
  const table = libelleTableCommande(donnees, principale);
  const { brut, remise, net, paye } = totauxCommande(donnees, principale);
  // Lines are filtered to the active ones before they are grouped. The waiter is looked up with
  // optional chaining, so an order that is not found passes undefined instead of throwing.
  return imprimerTicket(
    traduire("Addition {table}", { table }),
    ticketAddition({
      etablissement: reglagesEtablissement(),
      table,
      serveur: nomUtilisateur(donnees, commandeParId(donnees, principale)?.serveurId),
      lignes: regrouperLignesTicket(lignesActives(donnees, principale)),
      brut,
      remise,
      forfaits: remiseForfaits(additionPayee(donnees, principale)),
      net,
      paye,
    }),
  );
}

/** Prints a bill at the till; the waiter who had asked for it hears that it is ready. */
export async function imprimerEtSignaler(commandeId: string, parId: IdPersonne): Promise<void> {
  // Taken once, before any write, so the printed bill and the requests to mark describe the same
  // state.
  const donnees = donneesLocales.getState();
  // Not awaited: a slow printer does not hold back the marking, which may finish before the paper
  // is out.
  void imprimerAddition(donnees, commandeId);
  // Requests are looked for in the whole group, not just under the id given, so one made from
  // another order of the same table is closed as well.
  await marquerAdditionsImprimees(
    envoisEnAttenteCommandes(donnees, groupeCommandes(donnees, commandeId)),
    parId,
  );
  // Runs after the write has finished, so that the reread can bring back the marked requests; if
  // the write fails, it is not reached.
  await relireDonnees();
}
