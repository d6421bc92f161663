import type { Article } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { arrondiQuantite } from "@/core/settings/nombres";
import { cleNom, couper } from "@/core/settings/textes";
import { articlesApprovisionnes, type LigneImportArticle } from "@/domain/catalogue/import/lignesArticles";
import { stockCourant } from "@/domain/stock/niveaux";
import { creerSerie, type Serie } from "../serie";
import { Arrivages } from "../stock/arrivages";
import { FichesEcrites } from "./fichesEcrites";
import {
  enregistrerArticleGestion,
  enregistrerCategorieGestion,
  enregistrerProduitGestion,
} from "./gestionCatalogue";

/** Records that several lines name: the catalogue's, or made once for all of them. */
class FichesNommees {
  private readonly ids = new Map<string, Promise<string>>();
  creees = 0;

  connaitre(cle: string, id: string): void {
    this.ids.set(cle, Promise.resolve(id));
  }

  trouver(cle: string, creer: () => Promise<string>): Promise<string> {
    const connue = this.ids.get(cle);
    if (connue) return connue;
    const nouvelle = creer().then((id) => {
      this.creees++;
      return id;
    });
    this.ids.set(cle, nouvelle);
    nouvelle.catch(() => this.ids.delete(cle));
    return nouvelle;
  }
}

const LONGUEUR_NOM = 60;

/** The name of the stock article of a product. Long ones often differ by their end alone: "bidon de 1 L", "bidon de 5 L". */
const nomArticle = (nom: string): string =>
  nom.length > LONGUEUR_NOM ? `${couper(nom, 36).trim()}… ${[...nom].slice(-20).join("").trim()}` : nom;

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
  const categories = new FichesNommees();
  const articles = new FichesNommees();
  const arrivages = new Arrivages(cle, parId);
  const ecrites = new FichesEcrites(parId);
  const approvisionnes = articlesApprovisionnes(donneesLocales.getState());
  /** What is on sale again takes up its old stock article. */
  const archives = new Map<string, Article>();

  /** By category: a new one inside of another is prepared where that is. */
  const stations = new Map<string, string>();
  const nouvelles = new Set<string>();

  const categorieDe = async ({ categorie, sousCategorie }: LigneImportArticle) => {
    const enregistrer = (nom: string, parentId?: string) => {
      const place = `${parentId ?? ""}|${cleNom(nom)}`;
      const station = stations.get(parentId ?? "") ?? "bar";
      return categories.trouver(place, async () => {
        const fiche = { nom, station, parentId };
        const cree = `categorie ${place}`;
        const { _id: id } = await ecrites.ecrire("categories", fiche, enregistrerCategorieGestion, {
          cle: cree,
        });
        stations.set(id, station);
        nouvelles.add(station);
        return id;
      });
    };
    const principale = await enregistrer(categorie);
    return sousCategorie ? enregistrer(sousCategorie, principale) : principale;
  };

  const articleDe = ({ nom, categorie, sousCategorie, unite, seuil, cout }: LigneImportArticle) => {
    const fiche = {
      nom: nomArticle(nom),
      famille: sousCategorie ?? categorie,
      unite: unite ?? "pièce",
      seuil: seuil ?? 0,
      cout: cout ?? 0,
      bloquer: false,
    };
    const place = cleNom(fiche.nom);
    const archive = archives.get(place);
    return articles.trouver(place, async () => {
      const voulu = archive ? { ...archive, actif: true } : fiche;
      const cle = `article ${place}`;
      return (await ecrites.ecrire("articles", voulu, enregistrerArticleGestion, { cle }))._id;
    });
  };

  /** What has a level already doesn't start again: its product may only have changed its name since the last import. */
  const quantiteRecue = (articleId: string, { nom, stock = 0 }: LigneImportArticle): number => {
    if (!approvisionnes.has(articleId)) return stock;
    if (!archives.has(cleNom(nomArticle(nom)))) return 0;
    return arrondiQuantite(stock - (stockCourant(donneesLocales.getState()).get(articleId)?.quantite ?? 0));
  };

  const mettreEnVente = async (ligne: LigneImportArticle): Promise<string | undefined> => {
    const { nom, prix, codeBarre, marque, stock, cout } = ligne;
    const categorieId = await categorieDe(ligne);
    const articleId = stock === undefined && cout === undefined ? undefined : await articleDe(ligne);
    const composition = articleId ? [{ articleId, quantite: 1 }] : undefined;
    const produit = { nom, prix, categorieId, actif: true, composition, codeBarre, marque };
    await ecrites.ecrire("produits", produit, enregistrerProduitGestion, {
      cle: `ligne ${ligne.ligne}`,
    });
    return articleId;
  };

  const serie = creerSerie(lignes, async (ligne) => {
    const articleId = ligne.attendu ?? (await mettreEnVente(ligne));
    const quantite = articleId ? quantiteRecue(articleId, ligne) : 0;
    if (articleId && quantite > 0) arrivages.ajouter({ articleId, quantite, cout: ligne.cout });
  });

  return {
    ...serie,
    bilan: () => ({
      categories: categories.creees,
      stations: [...nouvelles],
      stock: arrivages.recus,
      stockAttendu: arrivages.attendus,
    }),
    mener: async () => {
      const listes = donneesLocales.getState();
      for (const { _id, nom, station, parentId = "" } of listes.categories) {
        categories.connaitre(`${parentId}|${cleNom(nom)}`, _id);
        stations.set(_id, station);
      }
      for (const article of listes.articles) {
        const place = cleNom(article.nom);
        if (article.actif) articles.connaitre(place, article._id);
        else archives.set(place, article);
      }
      const arret = await serie.mener().then(
        () => undefined,
        (motif: unknown) => ({ motif }),
      );
      await arrivages.recevoir();
      if (arret) throw arret.motif;
    },
  };
}
