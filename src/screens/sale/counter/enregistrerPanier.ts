import type { Collections } from "@/core/data/documents/collections";
import type { Commande, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { suivreEnvois } from "@/dialogs/articles/envoyerPanier";
import { clientVente } from "@/domain/bookings/clientVente";
import { comptesClients } from "@/domain/customers/comptesClients";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { idLigneRang } from "@/domain/orders/construireLignes";
import type { LignePanier } from "@/domain/orders/panier";
import { noterClientVente, ouvertureCommande } from "@/writers/orders/commandes";
import { ecrireArticles } from "@/writers/orders/envoiArticles";
import { preparerLignes } from "@/writers/orders/lignes";
import { actualiserPrixPanier, changerPanier, commandeEnCours, type EtatVente, etatVente } from "./etatVente";

const envois = suivreEnvois<LignePanier, EtatVente>(etatVente);

/** The order of the sale, when it has one that isn't settled. */
function commandeConnue(donnees: Collections): Commande | undefined {
  const courante = commandeEnCours(donnees);
  return courante ? commandeParId(donnees, courante) : undefined;
}

/** The lines that the cart is about to become, and their order. */
export function lignesDuPanier(): { commandeId: string; lignes: Ligne[] } {
  const donnees = donneesLocales.getState();
  const { panier } = etatVente.getState();
  const connue = commandeConnue(donnees);
  const essai = envois.preparer(connue?._id);
  const commande = { _id: essai.commandeId, tableId: connue?.tableId ?? TABLE_COMPTOIR };
  const articles = appliquerPromosLot(donnees, panier, maintenantServeur(), fuseauEtablissement());
  return {
    commandeId: essai.commandeId,
    lignes: preparerLignes(commande, articles, { parId: utilisateurCourant()._id, ...essai }),
  };
}

/** The id under which an article of the cart is written. */
export function idLignePanier(index: number): string {
  const { prefixe, rangs } = envois.preparer(commandeConnue(donneesLocales.getState())?._id);
  return idLigneRang(prefixe, rangs[index] ?? 0);
}

/** The client goes with the order of the sale. */
export async function noterClient(
  commandeId = commandeEnCours(),
  { clientId }: Pick<EtatVente, "clientId"> = etatVente.getState(),
): Promise<void> {
  const donnees = donneesLocales.getState();
  if (!commandeId || clientVente(donnees, commandeId) === clientId) return;
  const client = clientId ? comptesClients(donnees).get(clientId)?.client : undefined;
  await noterClientVente(commandeId, client, utilisateurCourant()._id);
  await relireDonnees();
}

/** Saves the sale for whoever takes it up again. */
export async function laisserVente(): Promise<void> {
  await noterClient(await enregistrerPanier());
  passerAuSuivant();
}

/** The next sale begins without a client. */
export function passerAuSuivant(): void {
  etatVente.setState({ commandeId: undefined, clientId: undefined });
  // What was scanned meanwhile is of the next customer.
  if (etatVente.getState().panier.length) changerPanier((panier) => actualiserPrixPanier(panier));
}

/**
 * Writes the cart into the order of the sale, or into a new one, and gives its id; nothing when there is neither. What
 * is scanned meanwhile joins a cart of its own.
 */
export async function enregistrerPanier(): Promise<string | undefined> {
  if (!etatVente.getState().panier.length) return commandeEnCours();

  const donnees = donneesLocales.getState();
  const connue = commandeConnue(donnees);
  return envois.envoyer({
    commandeId: connue?._id,
    ecrire: async (lignes, essai) => {
      const { commandeId, prefixe, rangs } = essai;
      const { _id: parId } = utilisateurCourant();
      await ecrireArticles({
        commande: { _id: commandeId, tableId: connue?.tableId ?? TABLE_COMPTOIR },
        ouverture: connue
          ? undefined
          : ouvertureCommande({ tableId: TABLE_COMPTOIR, numero: 1, parId }, commandeId),
        articles: appliquerPromosLot(donnees, lignes, maintenantServeur(), fuseauEtablissement()),
        prefixe,
        rangs,
        parId,
      });
      return commandeId;
    },
    suite: (commandeId) => ({ commandeId }),
  });
}
