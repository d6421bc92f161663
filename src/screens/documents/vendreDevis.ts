import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { attendreLignes } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { jourLocal } from "@/core/settings/dates";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import type { Devis } from "@/domain/documents/devis";
import { articlesDevis } from "@/domain/documents/venteDevis";
import { affecterLotsLignes } from "@/domain/stock/lots";
import { ouvrirVenteDevis } from "@/writers/sales/devis";

/** Where the till takes up an order. */
export const routeEncaissement = (commandeId: string): string =>
  `/vente?reprendre=${encodeURIComponent(commandeId)}`;

/**
 * Opens the sale of a quote, and gives its order once the till can show it. `numeros`: of the devices that it sells, in
 * their order.
 */
export async function vendreDevis(
  devis: Devis,
  numeros: readonly string[],
  valideParId: string,
): Promise<string> {
  const donnees = donneesLocales.getState();
  const articles = affecterLotsLignes(
    articlesDevis(devis.lignes, donnees, numeros),
    rayonnages(donnees).lots,
    jourLocal(maintenantServeur()),
    donnees.rappelsLots,
  );
  const commandeId = await ouvrirVenteDevis({ devis, articles, valideParId }, auteurCourant());
  void relireDonnees();
  await attendreLignes(commandeId, articles.length);
  return commandeId;
}
