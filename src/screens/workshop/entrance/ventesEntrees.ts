/*
 * Writes, gives up and finds the orders made of door tickets. They are ordinary counter sales, so
 * they go through the same order writers, and `entreesNonPayees` recognises them afterwards by
 * their content.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, Commande } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandesOuvertes, estVenteComptoir, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { ouvertureCommande } from "@/writers/orders/commandes";
import { ecrireArticles, suivreEssais } from "@/writers/orders/envoiArticles";
import { annulerEntrees } from "@/writers/workshop/entrees";

/**
 * Shared by the whole module, so an attempt outlives the panel that started it. Each write is
 * framed by `preparer` and `terminer`.
 */
const essais = suivreEssais();

/** Writes the tickets as a counter sale and gives its order, ready to be paid. */
export async function ecrireEntrees(panier: readonly ArticleCommande[]): Promise<string> {
  const parId = auteurCourant();
  const { commandeId, prefixe, rangs } = essais.preparer(panier);
  // The opening and the lines carry the same order id, the one `preparer` gave for this cart. Lot
  // offers are applied here, at the server's time and in the venue's time zone.
  await ecrireArticles({
    commande: { _id: commandeId, tableId: TABLE_COMPTOIR },
    ouverture: ouvertureCommande({ tableId: TABLE_COMPTOIR, numero: 1, parId }, commandeId),
    articles: appliquerPromosLot(
      donneesLocales.getState(),
      panier,
      maintenantServeur(),
      fuseauEtablissement(),
    ),
    prefixe,
    rangs,
    parId,
  });
  // Reached only when the write succeeded; after a failure the attempt stays unfinished.
  essais.terminer();
  return commandeId;
}

/**
 * Cancels the lines that are active in the store at the moment of the call, then reloads so the
 * order's new state is seen.
 */
export async function abandonnerEntrees(commandeId: string): Promise<void> {
  const lignes = lignesActives(donneesLocales.getState(), commandeId);
  await annulerEntrees(commandeId, lignes, enFrancais("Entrée non payée"), auteurCourant());
  await relireDonnees();
}

/** Open sales of this device that hold nothing but tickets of the door. */
export function entreesNonPayees(donnees: Collections, billets: readonly Produit[]): Commande[] {
  // A set, as each line of each open order is looked up in it.
  const ids = new Set(billets.map(({ _id }) => _id));
  return commandesOuvertes(donnees).filter((commande) => {
    // Sales begun on another device are left to it, since they may be in the middle of payment
    // there.
    if (commande.appareil !== nomAppareil() || !estVenteComptoir(donnees, commande._id)) return false;
    // Lines attached to another line are set aside: they carry their own product, which need not
    // be a ticket, and would disqualify the sale.
    const lignes = lignesActives(donnees, commande._id).filter(({ parentId }) => !parentId);
    // The length is tested because `every` is true for an empty list, and an open sale without
    // lines would pass for an entry. Two tickets qualify; a ticket and a drink do not.
    return lignes.length > 0 && lignes.every(({ produitId }) => ids.has(produitId));
  });
}
