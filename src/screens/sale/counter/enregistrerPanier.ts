import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { jourLocal } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { affecterLotsLignes } from "@/domain/stock/lots";
import { ouvertureCommande } from "@/writers/orders/commandes";
import { ecrireArticles, rangsEssai, suivreEssais } from "@/writers/orders/envoiArticles";
import { preparerLignes } from "@/writers/orders/lignes";
import { commandeEnCours, etatVente } from "./etatVente";

const essais = suivreEssais();

/** How the cart is written: under the same ids at each try. */
function preparerPanier() {
  const { panier } = etatVente.getState();
  const donnees = donneesLocales.getState();
  const courante = commandeEnCours(donnees);
  const connue = courante ? commandeParId(donnees, courante) : undefined;
  const essai = essais.preparer(panier, connue?._id);
  return {
    panier,
    donnees,
    aOuvrir: !connue,
    commande: { _id: essai.commandeId, tableId: connue?.tableId ?? TABLE_COMPTOIR },
    prefixe: essai.prefixe,
    rangs: rangsEssai(essai, panier),
  };
}

/** The lines that the cart is about to become, and their order. */
export function lignesDuPanier(): { commandeId: string; lignes: Ligne[] } {
  const { panier, donnees, commande, ...ids } = preparerPanier();
  const articles = appliquerPromosLot(donnees, panier, maintenantServeur(), fuseauEtablissement());
  return {
    commandeId: commande._id,
    lignes: preparerLignes(commande, articles, utilisateurCourant()._id, {}, ids),
  };
}

/**
 * Writes the cart into the order of the sale, or into a new one, and gives its id; nothing when there is neither. What
 * is scanned meanwhile joins a cart of its own. After a failure the cart is whole again.
 */
export async function enregistrerPanier(): Promise<string | undefined> {
  if (!etatVente.getState().panier.length) return commandeEnCours();

  const { panier: lignes, donnees, aOuvrir, commande, prefixe, rangs } = preparerPanier();
  const commandeId = commande._id;
  const premiereId = `${prefixe}:${String((rangs[0] ?? 0) + 1).padStart(2, "0")}`;
  etatVente.setState({ panier: [], envoi: { commandeId, lignes, premiereId } });
  try {
    const { _id: parId } = utilisateurCourant();
    const aujourdhui = jourLocal(maintenantServeur());
    const avecLots = affecterLotsLignes(lignes, rayonnages(donnees).lots, aujourdhui, donnees.rappelsLots);
    await ecrireArticles({
      commande,
      ouverture: aOuvrir ? ouvertureCommande(TABLE_COMPTOIR, parId, 1, commandeId) : undefined,
      articles: appliquerPromosLot(donnees, avecLots, maintenantServeur(), fuseauEtablissement()),
      rangs,
      prefixe,
      parId,
    });
    essais.terminer();
    etatVente.setState({ commandeId, envoi: undefined });
    return commandeId;
  } catch (echec) {
    etatVente.setState(({ panier }) => ({ panier: [...lignes, ...panier], envoi: undefined }));
    throw echec;
  }
}
