import { donneesLocales } from "@/core/data/donneesLocales";
import { cleNom, couper } from "@/core/settings/textes";
import { articlesApprovisionnes, type LigneImportArticle } from "@/domain/catalogue/import/lignesArticles";
import { creerSerie, type Serie } from "../serie";
import { Arrivages } from "../stock/arrivages";
import {
  enregistrerArticleGestion,
  enregistrerCategorieGestion,
  enregistrerProduitGestion,
} from "./gestionCatalogue";
import { rafraichirCatalogue } from "./rafraichirCatalogue";

/** Records that several lines name: the catalogue's, or made once for all of them. */
class FichesNommees {
  private readonly ids = new Map<string, Promise<string>>();
  creees = 0;

  connaitre(cle: string, id: string): void {
    this.ids.set(cle, Promise.resolve(id));
  }

  trouver(cle: string, creer: () => Promise<{ id: string }>): Promise<string> {
    const connue = this.ids.get(cle);
    if (connue) return connue;
    const nouvelle = creer().then(({ id }) => {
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
  parId: string,
  cle: string,
): Import<LigneImportArticle> {
  const categories = new FichesNommees();
  const articles = new FichesNommees();
  const arrivages = new Arrivages(cle, parId);
  const envoyees = new Set<LigneImportArticle>();
  const depart = donneesLocales.getState();
  const connus = new Set(depart.produits.map(({ _id }) => _id));
  const approvisionnes = articlesApprovisionnes(depart);

  const categorieDe = async ({ categorie, sousCategorie }: LigneImportArticle) => {
    const enregistrer = (nom: string, parentId?: string) =>
      categories.trouver(`${parentId ?? ""}|${cleNom(nom)}`, () =>
        enregistrerCategorieGestion({ nom, station: "bar", parentId }, parId),
      );
    const principale = await enregistrer(categorie);
    return sousCategorie ? enregistrer(sousCategorie, principale) : principale;
  };

  const articleDe = ({ nom, categorie, sousCategorie, unite, seuil, cout }: LigneImportArticle) =>
    articles.trouver(cleNom(nomArticle(nom)), () =>
      enregistrerArticleGestion(
        {
          nom: nomArticle(nom),
          famille: sousCategorie ?? categorie,
          unite: unite ?? "pièce",
          seuil: seuil ?? 0,
          cout: cout ?? 0,
          bloquer: false,
        },
        parId,
      ),
    );

  /** What a request made although its answer was lost. */
  const dejaArrive = (ligne: LigneImportArticle) =>
    envoyees.has(ligne)
      ? donneesLocales.getState().produits.find(({ _id, nom }) => nom === ligne.nom && !connus.has(_id))?._id
      : undefined;

  const mettreEnVente = async (ligne: LigneImportArticle): Promise<string | undefined> => {
    const { nom, prix, codeBarre, marque, stock, cout } = ligne;
    const categorieId = await categorieDe(ligne);
    const articleId = stock === undefined && cout === undefined ? undefined : await articleDe(ligne);
    const composition = articleId ? [{ articleId, quantite: 1 }] : undefined;
    const produit = { nom, prix, categorieId, actif: true, composition, codeBarre, marque };
    const arrive = dejaArrive(ligne);
    envoyees.add(ligne);
    connus.add(arrive ?? (await enregistrerProduitGestion(produit, parId)).id);
    return articleId;
  };

  const serie = creerSerie(lignes, async (ligne) => {
    const articleId = ligne.attendu ?? (await mettreEnVente(ligne));
    // What has a level already doesn't start again: its product may only have changed its name since the last import.
    if (articleId && ligne.stock && !approvisionnes.has(articleId))
      arrivages.ajouter({ articleId, quantite: ligne.stock, cout: ligne.cout });
  });

  return {
    ...serie,
    bilan: () => ({
      categories: categories.creees,
      stock: arrivages.recus,
      stockAttendu: arrivages.attendus,
    }),
    mener: async () => {
      if (envoyees.size) await rafraichirCatalogue();
      const listes = donneesLocales.getState();
      for (const { _id, nom, parentId = "" } of listes.categories)
        categories.connaitre(`${parentId}|${cleNom(nom)}`, _id);
      for (const { _id, nom } of listes.articles) articles.connaitre(cleNom(nom), _id);
      const arret = await serie.mener().then(
        () => undefined,
        (motif: unknown) => ({ motif }),
      );
      await arrivages.recevoir();
      if (arret) throw arret.motif;
    },
  };
}
