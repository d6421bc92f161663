import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { arbreCategories } from "@/domain/catalogue/categories";
import { articleDuRayon } from "@/domain/stock/articleSaisi";
import { suivreDepuisMenuGestion } from "@/writers/catalogue/gestionCatalogue";
import { enregistrerStockInitial } from "@/writers/stock/inventaires";

export interface RayonASuivre {
  categorie: Categorie;
  produits: readonly Produit[];
}

/** Products on sale that take nothing from the stock, by category. */
export function rayonsASuivre({ categories, produits }: Collections): readonly RayonASuivre[] {
  const parCategorie = indexer(produits, "categorieId");
  return arbreCategories(categories).flatMap(({ categorie }) => {
    const siens = (parCategorie.get(categorie._id) ?? []).filter(
      ({ actif, composition }) => actif && !composition?.length,
    );
    return siens.length ? { categorie, produits: siens } : [];
  });
}

/** How a product is counted. */
export interface SaisieSuivi {
  unite: string;
  /** What is there today, when it was counted. */
  stock?: number;
  seuil?: number;
  cout: number;
}

/** Bottles are counted by themselves; a dish is counted by what is left to serve. */
export const suiviInitial = (
  categorie: Pick<Categorie, "station">,
  metier: Pick<Reglages, "secteur" | "modules">,
): SaisieSuivi => ({
  unite: articleDuRayon(metier, categorie).unite,
  seuil: 6,
  cout: 0,
});

/**
 * Gives each product a stock article of its own, then records what was counted. `crees` keeps the articles by product: a
 * second try after a failure only does what is missing.
 */
export async function suivreProduits(
  suivis: ReadonlyMap<string, SaisieSuivi>,
  crees: Map<string, string>,
  cle: string,
): Promise<{ comptes: number }> {
  const parId = indexerParId(donneesLocales.getState().produits);
  for (const produitId of suivis.keys()) {
    // Followed since, by a try whose answer never came or from another device.
    const [suivi] = parId.get(produitId)?.composition ?? [];
    if (suivi) crees.set(produitId, suivi.articleId);
  }
  const nouveaux = [...suivis].filter(([produitId]) => !crees.has(produitId));
  if (nouveaux.length) {
    const { articles } = await suivreDepuisMenuGestion(
      nouveaux.map(([produitId, { unite, seuil = 0, cout }]) => ({ produitId, unite, seuil, cout })),
      auteurCourant(),
      cle,
    );
    for (const { produitId, articleId } of articles) crees.set(produitId, articleId);
  }
  const lignes = [...crees].flatMap(([produitId, articleId]) => {
    const { stock, cout = 0 } = suivis.get(produitId) ?? {};
    return stock === undefined ? [] : { articleId, compte: stock, cout };
  });
  if (lignes.length) await enregistrerStockInitial(lignes, auteurCourant(), `inventaire:${cle}`);
  return { comptes: lignes.length };
}
