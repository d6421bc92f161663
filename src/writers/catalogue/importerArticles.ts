import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import type { LigneImportArticle } from "@/domain/catalogue/import/lignesArticles";
import { creerSerie, type Serie } from "../serie";
import { Arrivages } from "../stock/arrivages";
import { FichesEcrites } from "./fichesEcrites";
import { ArticlesImport, CategoriesImport } from "./fichesImport";
import { enregistrerProduitGestion } from "./gestionCatalogue";

export interface BilanImport {
  categories: number;
  /** Where the new categories send their orders. */
  stations: readonly string[];
  /** Articles whose first stock came in, and those for which it couldn't be written. */
  stock: number;
  stockAttendu: number;
}

export interface Import<L> extends Serie<L> {
  bilan: () => BilanImport;
}

/**
 * Puts these lines of a file on sale, with the categories and stock articles that they need. The stock of what is in comes
 * in even when the run stops half-way.
 */
export function importerArticles(
  lignes: readonly LigneImportArticle[],
  parId: IdPersonne,
  cle: string,
): Import<LigneImportArticle> {
  const ecrites = new FichesEcrites(parId);
  const categories = new CategoriesImport(ecrites);
  const articles = new ArticlesImport(ecrites);
  const arrivages = new Arrivages(cle, parId);

  /** Gives the stock article that counts it, when the file says anything of its stock. */
  const mettreEnVente = async (ligne: LigneImportArticle): Promise<string | undefined> => {
    const { nom, prix, codeBarre, marque, stock, cout } = ligne;
    const categorieId = await categories.de(ligne);
    const articleId = stock === undefined && cout === undefined ? undefined : await articles.de(ligne);
    const composition = articleId ? [{ articleId, quantite: 1 }] : undefined;
    const produit = { nom, prix, categorieId, actif: true, composition, codeBarre, marque };
    await ecrites.ecrire("produits", produit, enregistrerProduitGestion, { cle: `ligne ${ligne.ligne}` });
    return articleId;
  };

  const serie = creerSerie(lignes, async (ligne) => {
    const articleId = ligne.attendu ?? (await mettreEnVente(ligne));
    const quantite = articleId ? articles.quantiteRecue(articleId, ligne) : 0;
    if (articleId && quantite > 0) arrivages.ajouter({ articleId, quantite, cout: ligne.cout });
  });

  return {
    ...serie,
    bilan: () => ({ ...categories.bilan(), stock: arrivages.recus, stockAttendu: arrivages.attendus }),
    mener: async () => {
      const connus = donneesLocales.getState();
      categories.connaitre(connus.categories);
      articles.connaitre(connus.articles);
      // Whatever stopped the lines, the stock of those that are in follows them.
      const arret = await serie.mener().then(
        () => undefined,
        (motif: unknown) => ({ motif }),
      );
      await arrivages.recevoir();
      if (arret) throw arret.motif;
    },
  };
}
