import type { Article, Categorie } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { passeComplet } from "@/core/data/passeConnu";
import { arrondiQuantite } from "@/core/settings/nombres";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { cleNom, couper } from "@/core/settings/textes";
import { articlesApprovisionnes, type LigneImportArticle } from "@/domain/catalogue/import/lignesArticles";
import { articleDuMetier } from "@/domain/stock/articleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import type { FichesEcrites } from "./fichesEcrites";
import { enregistrerArticleGestion, enregistrerCategorieGestion } from "./gestionCatalogue";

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

/** Where the lines of a file go: the categories that it names, made where they are missing. */
export class CategoriesImport {
  private readonly fiches = new FichesNommees();
  /** By category: a new one inside of another is prepared where that is. */
  private readonly stations = new Map<string, string>();
  private readonly nouvelles = new Set<string>();
  /** They are shown in the order in which they are made: that of the file. */
  private derniere: Promise<unknown> = Promise.resolve();

  constructor(private readonly ecrites: FichesEcrites) {}

  connaitre(categories: readonly Categorie[]): void {
    for (const { _id, nom, station, parentId = "" } of categories) {
      this.fiches.connaitre(`${parentId}|${cleNom(nom)}`, _id);
      this.stations.set(_id, station);
    }
  }

  async de({ categorie, sousCategorie }: LigneImportArticle): Promise<string> {
    const principale = await this.trouver(categorie);
    return sousCategorie ? this.trouver(sousCategorie, principale) : principale;
  }

  bilan = () => ({ categories: this.fiches.creees, stations: [...this.nouvelles] });

  private trouver(nom: string, parentId?: string): Promise<string> {
    const place = `${parentId ?? ""}|${cleNom(nom)}`;
    const creer = async () => {
      const station = this.stations.get(parentId ?? "") ?? "bar";
      const fiche = { nom, station, parentId };
      const cle = `categorie ${place}`;
      const ecrite = await this.ecrites.ecrire("categories", fiche, enregistrerCategorieGestion, { cle });
      const id = ecrite._id;
      this.stations.set(id, station);
      this.nouvelles.add(station);
      return id;
    };
    return this.fiches.trouver(place, () => {
      const creee = this.derniere.then(creer);
      this.derniere = creee.catch(() => {});
      return creee;
    });
  }
}

const LONGUEUR_NOM = 60;

/** The name of the stock article of a product. Long ones often differ by their end alone: "bidon de 1 L", "bidon de 5 L". */
const nomArticle = (nom: string): string =>
  nom.length > LONGUEUR_NOM ? `${couper(nom, 36).trim()}… ${[...nom].slice(-20).join("").trim()}` : nom;

/** What counts the products of a file: a stock article each, as the trade counts what it sells. */
export class ArticlesImport {
  private readonly fiches = new FichesNommees();
  /** What is on sale again takes up its old stock article. */
  private readonly archives = new Map<string, Article>();
  private readonly approvisionnes = articlesApprovisionnes(donneesLocales.getState());
  private readonly metier = articleDuMetier(reglagesEtablissement().secteur);

  constructor(private readonly ecrites: FichesEcrites) {}

  connaitre(articles: readonly Article[]): void {
    for (const article of articles) {
      const place = cleNom(article.nom);
      if (article.actif) this.fiches.connaitre(place, article._id);
      else this.archives.set(place, article);
    }
  }

  de({ nom, categorie, sousCategorie, unite, seuil = 0, cout = 0 }: LigneImportArticle): Promise<string> {
    const { perissable } = this.metier;
    const fiche = {
      nom: nomArticle(nom),
      famille: sousCategorie ?? categorie,
      unite: unite ?? (perissable ? this.metier.unite : "pièce"),
      seuil,
      cout,
      perissable,
      bloquer: false,
    };
    const place = cleNom(fiche.nom);
    const archive = this.archives.get(place);
    const voulue = archive ? { ...archive, actif: true } : fiche;
    const cle = `article ${place}`;
    return this.fiches.trouver(
      place,
      async () => (await this.ecrites.ecrire("articles", voulue, enregistrerArticleGestion, { cle }))._id,
    );
  }

  /** What has a level already doesn't start again: its product may only have changed its name since the last import. */
  quantiteRecue(articleId: string, { nom, stock = 0 }: LigneImportArticle): number {
    if (!this.approvisionnes.has(articleId)) return stock;
    // Without its whole past, nobody knows what is left of it.
    if (!this.archives.has(cleNom(nomArticle(nom))) || !passeComplet()) return 0;
    return arrondiQuantite(stock - (stockCourant(donneesLocales.getState()).get(articleId)?.quantite ?? 0));
  }
}
