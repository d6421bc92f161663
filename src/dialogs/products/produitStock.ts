import type { Article, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import {
  type ContexteArticle,
  compterNouvelArticle,
  ecrireArticle,
} from "@/dialogs/articles/enregistrerArticleStock";
import { familleArticle } from "@/domain/catalogue/categories";
import type { FicheProduit } from "@/domain/catalogue/gestion/produits";
import { refusCodeBarre, type SaisieProduit } from "@/domain/catalogue/produitSaisi";
import {
  articleDuMetier,
  type SaisieArticle,
  saisieDArticle,
  secteurDeBar,
  verifierArticle,
} from "@/domain/stock/articleSaisi";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { enregistrerProduitGestion } from "@/writers/catalogue/gestionCatalogue";

/** A mixer as its form holds it, and the mixers that a bottle includes. */
export interface SaisieDiluant {
  estDiluant: boolean;
  liqueurs: readonly string[];
  /** Counted apart, so many per bottle. */
  aPart: boolean;
  nombre?: number;
  /** Of a bottle. */
  diluantsCompris?: number;
}

/** A product that is bought and sold as it is, with the stock article that counts it. */
export interface SaisieProduitStock
  extends SaisieArticle,
    SaisieDiluant,
    Pick<SaisieProduit, "prix" | "photo" | "categorieId" | "marque" | "codeBarre"> {
  /** At the till, whether or not its stock is followed. */
  enVente: boolean;
}

export const saisieDeProduitStock = (
  article: Article | undefined,
  etat: EtatStockArticle | undefined,
  produit: Partial<Produit>,
  secteur: string,
): SaisieProduitStock => ({
  ...saisieDArticle(article, etat, {
    nom: produit.nom,
    ...articleDuMetier(secteur),
    nomLot: secteurDeBar(secteur) ? traduire("casier") : traduire("carton"),
    seuil: 5,
  }),
  nom: produit.nom ?? article?.nom ?? "",
  prix: produit.prix ?? 0,
  enVente: produit.actif ?? true,
  photo: produit.photo,
  categorieId: produit.categorieId ?? "",
  marque: produit.marque ?? "",
  codeBarre: produit.codeBarre ?? "",
  estDiluant: !!produit.diluant,
  liqueurs: produit.diluant?.liqueurs ?? [],
  aPart: !!produit.diluant?.aPart,
  nombre: produit.diluant?.aPart ?? 1,
  diluantsCompris: produit.diluantsCompris,
});

export const verifierProduitStock = (
  saisie: SaisieProduitStock,
  produits: readonly Produit[],
  produitId: string | undefined,
) => ({
  ...verifierArticle(saisie),
  prix: !saisie.prix && traduire("Indiquez le prix."),
  categorieId: !saisie.categorieId && traduire("Choisissez une catégorie."),
  codeBarre: refusCodeBarre(produits, saisie.codeBarre, produitId),
  liqueurs: saisie.estDiluant && !saisie.liqueurs.length && traduire("Choisissez au moins une bouteille."),
  nombre: saisie.estDiluant && saisie.aPart && !saisie.nombre && traduire("Indiquez un nombre de 1 à 10."),
});

const diluantSaisi = ({ estDiluant, liqueurs, aPart, nombre }: SaisieDiluant): Produit["diluant"] =>
  estDiluant && liqueurs.length ? { liqueurs: [...liqueurs], ...(aPart && { aPart: nombre }) } : undefined;

const produitDecrit = (saisie: SaisieProduitStock, secteur: string) => ({
  nom: saisie.nom.trim(),
  prix: saisie.prix,
  actif: saisie.enVente,
  categorieId: saisie.categorieId,
  photo: saisie.photo,
  marque: saisie.marque.trim() || undefined,
  codeBarre: saisie.codeBarre.trim() || undefined,
  ...(secteurDeBar(secteur) && { diluant: diluantSaisi(saisie), diluantsCompris: saisie.diluantsCompris }),
});

interface Contexte extends ContexteArticle {
  avant: SaisieProduitStock;
  /** The one that is changed, or that nothing counted so far. */
  produit: Produit | undefined;
  secteur: string;
}

/** Saves the stock article, then the product that takes one unit of it, then the first count. */
export async function enregistrerProduitStock(saisie: SaisieProduitStock, contexte: Contexte) {
  const { article, produit, secteur, avant, ecrites } = contexte;
  const rayon = familleArticle(donneesLocales.getState().categories, saisie.categorieId);
  const famille = rayon || article?.famille || "Divers";
  const fiche = await ecrireArticle({ ...saisie, famille }, contexte);
  const vendu: FicheProduit = {
    ...produitDecrit(saisie, secteur),
    _id: produit?._id,
    composition: [{ articleId: fiche._id, quantite: 1 }],
  };
  // Named even without a value, else the stored ones would stay.
  const diluants = secteurDeBar(secteur) && { diluant: undefined, diluantsCompris: undefined };
  await ecrites.ecrire(
    "produits",
    vendu,
    (voulu, ...reste) => enregistrerProduitGestion({ ...diluants, ...voulu }, ...reste),
    { avant: produit && { ...produitDecrit(avant, secteur), _id: produit._id } },
  );
  return { fiche, enStock: await compterNouvelArticle(fiche, saisie.stock, contexte) };
}
