import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { jourLocal } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { affecterLotsLignes } from "@/domain/stock/lots";
import { ouvrirCommande } from "@/writers/sales/commandes";
import { ecrireArticles, rangsEssai, suivreEssais } from "@/writers/sales/envoiArticles";
import { commandeEnCours, etatVente, vendeur } from "./etatVente";

const essais = suivreEssais();

/**
 * Writes the cart into the order of the sale, or into a new one, and gives its id; nothing when there is neither. What
 * is scanned meanwhile joins a cart of its own. After a failure the cart is whole again.
 */
export async function enregistrerPanier(): Promise<string | undefined> {
  const { panier: lignes } = etatVente.getState();
  const donnees = donneesLocales.getState();
  const courante = commandeEnCours(donnees);
  if (!lignes.length) return courante;

  const connue = courante && commandeParId(donnees, courante);
  const essai = essais.preparer(lignes, connue ? courante : undefined);
  const { commandeId, prefixe } = essai;
  const rangs = rangsEssai(essai, lignes);
  const premiereId = `${prefixe}:${String((rangs[0] ?? 0) + 1).padStart(2, "0")}`;
  etatVente.setState({ panier: [], envoi: { commandeId, lignes, premiereId } });
  try {
    const { _id: parId } = vendeur();
    const aujourdhui = jourLocal(maintenantServeur());
    const avecLots = affecterLotsLignes(lignes, rayonnages(donnees).lots, aujourdhui, donnees.rappelsLots);
    await ecrireArticles({
      commande: connue || { _id: commandeId, tableId: TABLE_COMPTOIR },
      ouvrir: connue ? undefined : () => ouvrirCommande(TABLE_COMPTOIR, parId, 1, commandeId),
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
