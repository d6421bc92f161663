import type { FicheProduit } from "@/domain/catalogue/gestion/produits";
import { produitSaisi, type SaisieProduit } from "@/domain/catalogue/produitSaisi";
import type { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";

/** Lays what the form changed over the product as it stands: a price that was raised elsewhere meanwhile stays. */
export async function enregistrerProduitSaisi(
  saisie: SaisieProduit,
  avant: SaisieProduit,
  ecrites: FichesEcrites,
): Promise<FicheProduit> {
  return ecrites.ecrire("produits", produitSaisi(saisie), enregistrerProduitGestion, {
    avant: produitSaisi(avant),
  });
}
