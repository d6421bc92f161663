/*
 * Saves products and stock articles, and links the two. Local saves load the stored records, check
 * codes, names or packaging links against them, then write and journal, so a refusal leaves
 * nothing behind. Products can go to the server instead, depending on how the device is set up.
 * Compositions tie a product to the stock it uses up, while cost revaluations go to the operations
 * database, apart from the catalogue.
 */
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Article, Categorie, Produit } from "@/core/data/documents/catalogue";
import type { ADocument } from "@/core/data/documents/commun";
import type { CoutArticle } from "@/core/data/documents/stock";
import {
  ecrireDocument,
  horodatage,
  journaliserApres,
  nomAppareil,
  nouvelId,
} from "@/core/data/ecrireDocument";
import { apiGestion } from "@/core/device/apiGestion";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { nomsIdentiques } from "@/core/settings/textes";
import { codesDuProduit } from "@/domain/catalogue/codesBarres";
import { ecrireEnLot, lireCatalogueParType, rempli, sansVides } from "../ecriture";
import { changerFiche, refuserDoublon } from "./enregistrement";

/** A record as a form hands it over: without an id it is new. */
export type Fiche<D extends { _id: string }> = Omit<D, "_id" | "_rev" | "type" | "creeLe" | "appareil"> & {
  _id?: string;
};

/** Without the groups that hold nothing. */
function champsProduit({ codeBarre, unitesVente, prixGros, sante, marque, ...champs }: Fiche<Produit>) {
  // Emptied details come out as undefined, not as missing keys, so that they override the old
  // values when spread over a stored product. A measure only makes sense for a product sold by
  // weight and is dropped otherwise.
  return {
    ...champs,
    mesure: champs.parPoids ? champs.mesure : undefined,
    codeBarre: codeBarre?.trim() || undefined,
    unitesVente: unitesVente?.length ? unitesVente : undefined,
    prixGros: rempli(prixGros),
    sante: rempli(sante),
    marque: marque?.trim() || undefined,
  };
}

export async function enregistrerProduitLocal(fiche: Fiche<Produit>, parId: string): Promise<{ id: string }> {
  const produits = await lireCatalogueParType<Produit>("produit");
  const codes = codesDuProduit(fiche);
  // The product's own stored codes are left out, so that it can be saved again with the code it
  // has.
  const pris = new Set(produits.filter((produit) => produit._id !== fiche._id).flatMap(codesDuProduit));
  // Two checks in one: a code repeated within the form makes the set smaller than the list (two
  // equal codes give 1 < 2), and a code held by another product is found in `pris`.
  if (new Set(codes).size < codes.length || codes.some((code) => pris.has(code)))
    throw new Error(traduire("Ce code-barres est déjà utilisé par un autre article."));

  const champs = champsProduit(fiche);
  const ancien = produits.find((produit) => produit._id === fiche._id);
  if (ancien) {
    // Fields the form doesn't carry keep their stored value, because the old record is spread
    // first.
    await changerFiche({ ...ancien, ...champs, _id: ancien._id });
    const prix = `${formaterMontant(ancien.prix)} → ${formaterMontant(fiche.prix)}`;
    await journaliserApres(parId, "produit.modification", `${fiche.nom} : ${prix}`);
    return { id: ancien._id };
  }
  const id = `produit:${nouvelId()}`;
  // The new id is spread after the form's fields, so an unknown `_id` sent by the form doesn't
  // survive. A product is on sale unless the form says otherwise.
  await ecrireDocument(
    baseCatalogue,
    sansVides({ ...champs, actif: fiche.actif ?? true, _id: id, type: "produit" }),
  );
  await journaliserApres(parId, "produit.creation", fiche.nom);
  return { id };
}

/** Saves a product wherever this device keeps its catalogue: on the server, which an empty detail reaches as null. */
export function enregistrerProduitGestion(produit: Fiche<Produit>, parId: string) {
  // The local path does its own check on codes. The other branch passes the code on without
  // checking it here.
  if (!estRelieServeur()) return enregistrerProduitLocal(produit, parId);
  // The two `diluant` details are sent only when their key is in the form: leaving the key out
  // stays distinct from sending null to empty it.
  return apiGestion.enregistrerProduit({
    _id: produit._id,
    nom: produit.nom,
    prix: produit.prix,
    categorieId: produit.categorieId,
    actif: produit.actif,
    composition: produit.composition,
    options: produit.options,
    formule: produit.formule,
    codeBarre: produit.codeBarre,
    parPoids: produit.parPoids,
    prixLibre: produit.prixLibre,
    mesure: produit.mesure ?? null,
    duree: produit.duree ?? null,
    parc: produit.parc ?? null,
    sante: produit.sante ?? null,
    garantieMois: produit.garantieMois ?? null,
    photo: produit.photo ?? null,
    marque: produit.marque ?? "",
    validation: produit.validation ?? false,
    prixGros: produit.prixGros,
    unitesVente: produit.unitesVente,
    ...("diluant" in produit && { diluant: produit.diluant ?? null }),
    ...("diluantsCompris" in produit && { diluantsCompris: produit.diluantsCompris ?? null }),
  });
}

const messageArticle = (nom: string) => traduire("L'article de stock « {nom} » existe déjà.", { nom });

/** What a returnable packaging never has: a level to watch, lots, serial numbers, a packaging of its own. */
function champsArticle(fiche: Fiche<Article>): Omit<Fiche<Article>, "_id" | "actif"> {
  const { nom, famille, unite, cout, conditionnement, emballageId, couverture = 7 } = fiche;
  // Shared by both kinds of article. A blank family becomes "Divers", and the coverage is 7 when
  // the form gives none.
  const commun = {
    nom,
    famille: famille || "Divers",
    unite,
    cout,
    couverture,
    fournisseurId: fiche.fournisseurId || undefined,
  };
  // The undefined values are deliberate: on an edit they override what the article had, so one
  // that becomes a returnable packaging loses its serial tracking and its own packaging link.
  if (fiche.consigne === true)
    return {
      ...commun,
      consigne: true,
      seuil: 0,
      bloquer: false,
      perissable: false,
      serie: undefined,
      conditionnement: undefined,
      emballageId: undefined,
    };
  // `consigne` is cleared in the same way when an article stops being a returnable packaging.
  return {
    ...commun,
    consigne: undefined,
    seuil: fiche.seuil,
    bloquer: fiche.bloquer,
    perissable: fiche.perissable === true,
    serie: fiche.serie || undefined,
    conditionnement,
    emballageId: emballageId || undefined,
  };
}

/**
 * An article can name a packaging in two places, for itself and for its bulk pack. Both are
 * gathered here, without the blanks.
 */
const emballagesLies = ({ emballageId, conditionnement }: Pick<Article, "emballageId" | "conditionnement">) =>
  [emballageId, conditionnement?.emballageId].filter((id) => id !== undefined && id !== "");

/**
 * `revaloriser` is split off from the form because it is an instruction for this save, not a field
 * of the article.
 */
export async function enregistrerArticleLocal(
  { revaloriser, ...fiche }: Fiche<Article> & { revaloriser?: boolean },
  parId: string,
): Promise<{ id: string }> {
  const articles = await lireCatalogueParType<Article>("article");
  refuserDoublon(articles, fiche, messageArticle);
  const champs = champsArticle(fiche);
  // The article itself is left out of the set, so it can't be its own packaging.
  const consignes = new Set(articles.filter((a) => a.consigne && a._id !== fiche._id).map((a) => a._id));
  // Tests the normalised fields: a returnable packaging has had its links removed by then and
  // passes whatever the form said.
  if (emballagesLies(champs).some((id) => !consignes.has(id as string)))
    throw new Error(traduire("Choisissez un emballage consigné."));

  const ancien = articles.find((article) => article._id === fiche._id);
  if (!ancien) {
    const id = `article:${nouvelId()}`;
    // A new article always starts active, whatever the form holds.
    await ecrireDocument(baseCatalogue, sansVides({ ...champs, _id: id, type: "article", actif: true }));
    await journaliserApres(parId, "article.creation", fiche.nom);
    return { id };
  }
  // Turning a packaging back into an ordinary article would leave the others linked to something
  // that is no longer returnable, so the links have to go first.
  if (ancien.consigne && !champs.consigne && articles.some((a) => emballagesLies(a).includes(ancien._id)))
    throw new Error(
      traduire("« {nom} » est l’emballage consigné d’autres articles : retirez d’abord ce lien.", {
        nom: ancien.nom,
      }),
    );
  await changerFiche({ ...ancien, ...champs, actif: fiche.actif ?? ancien.actif });
  // `ancien` was read before the update, so it still carries the former cost. Returnable packaging
  // is never revalued.
  if (revaloriser && !champs.consigne) await revaloriserArticle(ancien, fiche.cout, parId);
  await journaliserApres(parId, "article.modification", fiche.nom);
  return { id: ancien._id };
}

/**
 * Records the change as a document of its own: going from 500 to 650 writes `cout` 650 and
 * `ancien` 500.
 */
async function revaloriserArticle({ _id, cout: ancien }: Article, cout: number, parId: string) {
  const document: ADocument<CoutArticle> = {
    _id: `cout_article:${nouvelId()}`,
    type: "cout_article",
    articleId: _id,
    cout,
    ancien,
    parId,
  };
  await ecrireDocument(baseOperations, document);
}

/** A new stock article that counts one product and stops its sale when it runs out. */
export const articleDeProduit = (
  champs: Pick<Article, "nom" | "famille" | "unite" | "seuil" | "cout">,
  estampille: Pick<Article, "creeLe" | "appareil">,
): Article => ({
  ...estampille,
  _id: `article:${nouvelId()}`,
  type: "article",
  ...champs,
  bloquer: true,
  actif: true,
});

/**
 * No name is asked for: the stock article takes that of the product.
 */
export interface SuiviProduit {
  produitId: string;
  unite: string;
  seuil: number;
  cout: number;
}

/** Gives products of the menu a stock article each: all together or none, as a second try would find their names taken. */
export async function suivreDepuisMenuLocal(suivis: readonly SuiviProduit[], parId: string) {
  const [produits, articles, categories] = await Promise.all([
    lireCatalogueParType<Produit>("produit"),
    lireCatalogueParType<Article>("article"),
    lireCatalogueParType<Categorie>("categorie"),
  ]);
  // Every request is checked in this loop before anything is written, so one unknown product or
  // one taken name stops the whole lot.
  const retenus: { suivi: SuiviProduit; produit: Produit }[] = [];
  for (const suivi of suivis) {
    const produit = produits.find(({ _id }) => _id === suivi.produitId);
    if (!produit) throw new Error(traduire("Article du menu introuvable."));
    const { nom } = produit;
    // Products accepted earlier in the loop count as taken names too, since their articles don't
    // exist yet. Two menu products with the same name are therefore refused together.
    const pris = [...articles, ...retenus.map((retenu) => retenu.produit)];
    if (pris.some((autre) => nomsIdentiques(autre.nom, nom)))
      throw new Error(
        traduire("L'article de stock « {nom} » existe déjà : liez-le depuis la fiche du produit.", { nom }),
      );
    retenus.push({ suivi, produit });
  }
  const estampille = { creeLe: horodatage(), appareil: nomAppareil() };
  const crees = retenus.map(({ suivi: { produitId, unite, seuil, cout }, produit }) => {
    // The family of the article is the name of the product's category, or "Divers" when that
    // category isn't found.
    const famille = categories.find(({ _id }) => _id === produit.categorieId)?.nom ?? "Divers";
    const article = articleDeProduit({ nom: produit.nom, famille, unite, seuil, cout }, estampille);
    // Replaces the whole composition of the product: selling one takes one unit from its new
    // article, so 3 sold take 3.
    return {
      produitId,
      article,
      produit: { ...produit, composition: [{ articleId: article._id, quantite: 1 }] },
    };
  });
  // Articles and products go in one batch, since each product refers to the id of its new article.
  await ecrireEnLot(
    crees.flatMap(({ article, produit }) => [article, produit]),
    baseCatalogue,
  );
  const n = crees.length;
  await journaliserApres(parId, "stock.suivi", n > 1 ? `${n} articles du menu` : `${n} article du menu`);
  return { articles: crees.map(({ produitId, article }) => ({ produitId, articleId: article._id })) };
}
