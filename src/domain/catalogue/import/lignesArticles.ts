/*
 * Turns the rows of a spreadsheet into candidate articles, each with the reasons that keep it from
 * being imported. Headings are matched to fields first; then each row is read, its numbers
 * checked, and its name and barcode compared with the products on record and with the rows above.
 * Rows must be read in file order, since the codes and names already seen build up from one to the
 * next. A product on sale already is refused, unless the row brings the opening stock that its
 * article still waits for.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { memoriser, memoriserListes } from "@/core/data/listes";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { cleNom, couper } from "@/core/settings/textes";
import { articleDuProduit, codesDuProduit } from "../codesBarres";
import {
  type ChampImport,
  type LectureImport,
  lireChamps,
  lireMontant,
  type Repetition,
  Repetitions,
  type TableauCsv,
} from "./lireCsv";

export type ChampArticle =
  | "nom"
  | "prix"
  | "categorie"
  | "sousCategorie"
  | "marque"
  | "codeBarre"
  | "cout"
  | "stock"
  | "unite"
  | "seuil";

/**
 * A heading must equal one of these names as a whole once accents, punctuation and a trailing
 * currency are gone, so "stock minimum" never feeds the stock. New names have to be written in
 * that reduced form or they won't match. Without a column for a required field, no line is read at
 * all.
 */
export const COLONNES_ARTICLES: readonly ChampImport<ChampArticle>[] = [
  {
    cle: "nom",
    requis: true,
    noms: [
      "nom",
      "article",
      "produit",
      "designation",
      "libelle",
      "name",
      "product",
      "nombre",
      "articulo",
      "producto",
      "descripcion",
      "nome",
      "artigo",
      "produto",
      "designacao",
      "descricao",
    ],
  },
  {
    cle: "prix",
    requis: true,
    noms: [
      "prix",
      "prix de vente",
      "prix vente",
      "prix unitaire",
      "pv",
      "price",
      "sale price",
      "selling price",
      "precio",
      "precio de venta",
      "pvp",
      "preco",
      "preco de venda",
    ],
  },
  { cle: "categorie", noms: ["categorie", "category", "rayon", "famille", "categoria", "familia"] },
  {
    cle: "sousCategorie",
    noms: ["sous categorie", "souscategorie", "sub category", "subcategory", "subcategoria"],
  },
  { cle: "marque", noms: ["marque", "brand", "marca"] },
  {
    cle: "codeBarre",
    noms: [
      "code barre",
      "code barres",
      "codebarre",
      "ean",
      "barcode",
      "gencod",
      "codigo de barras",
      "codigo barras",
    ],
  },
  {
    cle: "cout",
    noms: [
      "prix d achat",
      "prix achat",
      "cout",
      "pa",
      "cost",
      "purchase price",
      "precio de compra",
      "costo",
      "coste",
      "preco de compra",
      "custo",
    ],
  },
  {
    cle: "stock",
    noms: [
      "stock",
      "quantite",
      "qte",
      "quantity",
      "stock initial",
      "existencias",
      "cantidad",
      "quantidade",
      "existencia",
    ],
  },
  { cle: "unite", noms: ["unite", "unit", "unidad", "unidade"] },
  {
    cle: "seuil",
    noms: [
      "seuil",
      "seuil d alerte",
      "alerte",
      "stock minimum",
      "min",
      "alert level",
      "umbral",
      "umbral de alerta",
      "nivel de alerta",
      "alerta",
      "stock minimo",
      "limiar",
      "limiar de alerta",
    ],
  },
];

/**
 * "existe" stands alone, in place of whatever else was found. "nombre:prix" comes with "prix",
 * because a refused price is read as 0.
 */
export type ErreurArticle =
  | "nom"
  | "nomCoupe"
  | "prix"
  | "code"
  | "codeAbrege"
  | "codeDouble"
  | "existe"
  | `nombre:${"prix" | "cout" | "stock" | "seuil"}`;

export interface LigneImportArticle {
  /** In the file, from 2. */
  ligne: number;
  nom: string;
  /** Minor units, as the cost. */
  prix: number;
  categorie: string;
  sousCategorie?: string;
  marque?: string;
  /**
   * Without its spaces, and kept even when it is refused.
   */
  codeBarre?: string;
  cout?: number;
  stock?: number;
  seuil?: number;
  unite?: string;
  /** On sale already, but the stock it starts with never came in: the stock article that waits for it. */
  attendu?: string;
  repetitions: readonly Repetition[];
  /**
   * Empty when the line can come in, as a new article or for the stock that attendu waits for.
   */
  erreurs: readonly ErreurArticle[];
}

/**
 * Clears the noise of floating point after a multiplication: 2.3 * 100 gives 229.99999999999997,
 * which becomes 230. A cost such as 900.5 keeps its fraction.
 */
const arrondi6 = (nombre: number) => Math.round(nombre * 1e6) / 1e6;

/** Stock articles that a delivery or a count has already given a level. */
export const articlesApprovisionnes = memoriserListes(
  ({ mouvements, inventaires }): ReadonlySet<string> =>
    new Set(
      [...mouvements, ...inventaires].flatMap(({ lignes }) => lignes.map(({ articleId }) => articleId)),
    ),
);

const codesPris = memoriser((produits: readonly Produit[]) => new Set(produits.flatMap(codesDuProduit)));
/**
 * Of two products whose names give the same key, the last one is kept.
 */
const produitsParNom = memoriser(
  (produits: readonly Produit[]) => new Map(produits.map((produit) => [cleNom(produit.nom), produit])),
);

/** Why a barcode can't be taken, or nothing. */
function refusCode(code: string, pris: ReadonlySet<string>): ErreurArticle | undefined {
  // What a spreadsheet makes of a long code in a column of numbers.
  if (/^\d[.,]\d+E\+\d+$/i.test(code)) return "codeAbrege";
  // Comes after the test for 1.23E+12, whose point and plus sign would otherwise make it a plain
  // "code" error.
  if (!/^[a-z\d-]{4,32}$/i.test(code)) return "code";
  return pris.has(code) ? "codeDouble" : undefined;
}

/** Every line of a file of articles, with what keeps it from coming in. */
export function lireArticles(
  tableau: TableauCsv,
  connus: Collections,
  { devise, categorie }: { devise: Devise; categorie: string },
): LectureImport<ChampArticle> & { articles: readonly LigneImportArticle[] } {
  const lecture = lireChamps(tableau, COLONNES_ARTICLES);
  const facteur = facteurDevise(devise);
  // In a semicolon file the comma is free to be the decimal sign, so a quantity of 1,250 is 1.25.
  // Prices and costs don't use this: there 1,250 is still 1250 in a currency without decimals.
  const virguleDecimale = tableau.separateur === ";";
  // The loop adds the codes of the file, so it works on a copy and leaves the set that codesPris
  // returned as it was.
  const pris = new Set(codesPris(connus.produits));
  const enVente = produitsParNom(connus.produits);
  const noms = new Repetitions("nom");

  const articles = lecture.lignes.map(({ ligne, texte }): LigneImportArticle => {
    const erreurs: ErreurArticle[] = [];
    // An empty cell is no error here. NaN fails the comparison with 0, so text that is no number
    // is refused like a negative one. A price must also be whole in minor units: 2,5 passes in
    // euros, as 250, but not in francs.
    const nombre = (cle: "prix" | "cout" | "stock" | "seuil", valeur: number | null) => {
      if (valeur === null) return undefined;
      if (valeur >= 0 && (cle !== "prix" || Math.abs(valeur - Math.round(valeur)) <= 1e-6)) return valeur;
      erreurs.push(`nombre:${cle}`);
      return undefined;
    };
    const montant = (cle: "prix" | "cout") => {
      const lu = lireMontant(texte(cle), devise.decimales);
      return nombre(cle, lu === null ? null : arrondi6(lu * facteur));
    };
    const quantite = (cle: "stock" | "seuil") => nombre(cle, lireMontant(texte(cle), 0, virguleDecimale));

    const nom = couper(texte("nom"), 80).trim();
    // The line break is looked for in the full text, as the shortened name may have lost it.
    if (!nom) erreurs.push("nom");
    else if (/[\r\n]/.test(texte("nom"))) erreurs.push("nomCoupe");
    const prix = Math.round(montant("prix") ?? 0);
    if (!prix) erreurs.push("prix");
    const codeBarre = texte("codeBarre").replace(/\s/g, "");
    const refus = codeBarre && refusCode(codeBarre, pris);
    if (refus) erreurs.push(refus);
    // Added only after the check, or each code would clash with itself. Refused codes are added
    // too; an empty one does no harm, since refusCode isn't called for it.
    pris.add(codeBarre);
    const cout = montant("cout");
    const stock = quantite("stock");
    const seuil = quantite("seuil");

    const vendu = nom ? enVente.get(cleNom(nom)) : undefined;
    const articleId = vendu && articleDuProduit(vendu);
    // A stock of 0 is falsy and brings nothing, so such a line ends as "existe".
    const attendu =
      stock && articleId && !articlesApprovisionnes(connus).has(articleId) ? articleId : undefined;
    return {
      ligne,
      nom,
      prix,
      categorie: couper(texte("categorie"), 40).trim() || categorie,
      sousCategorie: couper(texte("sousCategorie"), 40).trim() || undefined,
      marque: couper(texte("marque"), 40).trim() || undefined,
      codeBarre: codeBarre || undefined,
      cout,
      stock,
      seuil,
      unite: couper(texte("unite"), 20).trim() || undefined,
      attendu,
      repetitions: vendu ? [] : noms.chercher(cleNom(nom), ligne),
      // Its own code is no reason to refuse what is on sale already.
      erreurs: vendu ? (attendu ? [] : ["existe"]) : erreurs,
    };
  });
  return { ...lecture, articles };
}
