import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import type { FicheProduit } from "@/domain/catalogue/gestion/produits";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { produitSaisi, type SaisieProduit } from "@/domain/catalogue/produitSaisi";
import type { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";

/** Lays what the form changed over the product as it stands: a price that was raised elsewhere meanwhile stays. */
export async function enregistrerProduitSaisi(
  saisie: SaisieProduit,
  avant: SaisieProduit,
  ecrites: FichesEcrites,
): Promise<FicheProduit> {
  const voulu = produitSaisi(saisie);
  const actuel = indexerParId(donneesLocales.getState().produits).get(saisie._id ?? "");
  const produit = actuel ? reporter(produitSaisi(avant), voulu)(actuel) : voulu;
  await ecrites.ecrire("produits", produit, enregistrerProduitGestion);
  return produit;
}
