/*
 * Carries a product through its form: from record to editable values, through the checks, and back
 * to a record. Opening fills in defaults so that the checks can trim and compare without guarding
 * against missing texts or lists. The checks give a message per field, or a falsy value when it is
 * right. Saving cleans without refusing, so it expects a form that has passed them. Wholesale
 * prices and packs are the exception: they are checked again on saving, since a form that hides
 * them skips that check.
 */
import type { DonneesSante, GroupeOptions, Produit } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { autrePorteur } from "./codesBarres";
import type { FicheProduit } from "./gestion/produits";
import { rempli } from "./gestion/regle";
import { vendALaPiece } from "./mesures";

export interface IngredientSaisi {
  articleId: string;
  /**
   * Missing counts as 0, which is refused.
   */
  quantite?: number;
}

/**
 * Once a tier is there its price is required. The threshold may be missing and is then not
 * compared.
 */
export interface PalierSaisi {
  prix?: number;
  aPartirDe?: number;
}

export interface UniteSaisie {
  id: string;
  nom: string;
  /**
   * Articles in one unit, at least 2: a unit of 1 would be the article itself.
   */
  quantite?: number;
  prix?: number;
  codeBarre?: string;
}

/** A product as its form holds it: figures may be missing, texts may be blank. */
export interface SaisieProduit
  extends Pick<
    FicheProduit,
    "_id" | "nom" | "categorieId" | "photo" | "duree" | "parc" | "garantieMois" | "mesure"
  > {
  /**
   * 0 stands for a price not typed yet, and is refused.
   */
  prix: number;
  marque: string;
  codeBarre: string;
  actif: boolean;
  /**
   * Saved as `undefined` when off, while the other switches are saved as `false`.
   */
  validation: boolean;
  formule: boolean;
  parPoids: boolean;
  prixLibre: boolean;
  /**
   * Empty when there is none; saving turns that back into `undefined`.
   */
  sante: DonneesSante;
  composition: readonly IngredientSaisi[];
  options: readonly GroupeOptions[];
  prixGros: { demiGros?: PalierSaisi; gros?: PalierSaisi };
  unitesVente: readonly UniteSaisie[];
}

/**
 * Takes a partial product, so it serves a new one as well, which starts active. Lists and nested
 * objects are those of the product itself, not copies: an edit must replace them, not change them
 * in place.
 */
export const saisieDeProduit = (produit: Partial<Produit>): SaisieProduit => ({
  _id: produit._id,
  nom: produit.nom ?? "",
  prix: produit.prix ?? 0,
  photo: produit.photo,
  duree: produit.duree,
  parc: produit.parc,
  garantieMois: produit.garantieMois,
  categorieId: produit.categorieId ?? "",
  marque: produit.marque ?? "",
  codeBarre: produit.codeBarre ?? "",
  actif: produit.actif ?? true,
  validation: produit.validation ?? false,
  formule: produit.formule ?? false,
  parPoids: produit.parPoids ?? false,
  mesure: produit.mesure,
  prixLibre: produit.prixLibre ?? false,
  sante: produit.sante ?? {},
  composition: produit.composition ?? [],
  options: produit.options ?? [],
  prixGros: produit.prixGros ?? {},
  unitesVente: produit.unitesVente ?? [],
});

/**
 * An empty composition is valid, since `every` holds for an empty list.
 */
const compositionValide = (composition: readonly IngredientSaisi[]): boolean =>
  composition.every(({ articleId, quantite = 0 }) => articleId && quantite > 0);

/**
 * `max` must be at least 1, no less than `min` and no more than the number of choices. With `min`
 * 1 and `max` 2, two named choices pass and one doesn't. A `min` of 0 makes the group optional.
 */
const optionsValides = (options: readonly GroupeOptions[]): boolean =>
  options.every(
    ({ nom, min, max, choix }) =>
      nom.trim() &&
      choix.length > 0 &&
      choix.every((choisi) => choisi.nom.trim()) &&
      max >= Math.max(1, min) &&
      max <= choix.length,
  );

/** What is wrong with the wholesale prices and the units in which a product is sold. */
function verifierPrixGros({
  prix,
  prixGros: { demiGros, gros },
  unitesVente,
}: Pick<SaisieProduit, "prix" | "prixGros" | "unitesVente">) {
  // An absent tier is skipped, but one that is present needs a price strictly under retail: at a
  // retail price of 600, 550 passes, while 600 or no price fails.
  const trop = [demiGros, gros].some((palier) => palier && !(palier.prix && palier.prix < prix));
  // The first fault wins. Defaults make a comparison with a missing side come out false: without a
  // half-wholesale price, 500 >= Infinity doesn't hold. Equal values do count as faults, so
  // thresholds of 12 and 12 are refused. `false` means no fault.
  return {
    prixGros: trop
      ? traduire("Un prix de gros doit être plus bas que le prix de détail.")
      : (gros?.prix ?? 0) >= (demiGros?.prix ?? Number.POSITIVE_INFINITY)
        ? traduire("Le prix de gros doit être plus bas que le prix de demi-gros.")
        : (gros?.aPartirDe ?? Number.POSITIVE_INFINITY) <= (demiGros?.aPartirDe ?? 0) &&
          traduire("Le gros se déclenche après le demi-gros (quantité plus grande)."),
    unitesVente:
      !unitesVente.every((unite) => unite.nom.trim() && (unite.quantite ?? 0) >= 2 && unite.prix) &&
      traduire("Chaque unité de vente a un nom, un nombre d’articles (2 ou plus) et un prix."),
  };
}

/** Only a shop has them. */
export const aPrixGros = (saisie: Parameters<typeof vendALaPiece>[0], boutique: boolean): boolean =>
  boutique && vendALaPiece(saisie);

/**
 * `produitId` is the product being edited, so that its own code isn't held against it; a new
 * product has none.
 */
export function refusCodeBarre(
  produits: readonly Produit[],
  code: string,
  produitId: string | undefined,
): string | undefined {
  // A blank code isn't looked up, so many products can go without one. The code is trimmed here as
  // it is on saving, so " 222 " meets "222".
  const porteur = code.trim() && autrePorteur(produits, code.trim(), produitId);
  return porteur ? traduire("Ce code-barres est déjà celui de « {nom} ».", { nom: porteur.nom }) : undefined;
}

/** What keeps a product from being saved, by field: nothing that its form doesn't show. */
export const verifierProduit = (saisie: SaisieProduit, produits: readonly Produit[], boutique: boolean) => ({
  nom: !saisie.nom.trim() && traduire("Indiquez le nom de l’article."),
  prix: !saisie.prix && traduire("Indiquez le prix."),
  categorieId: !saisie.categorieId && traduire("Choisissez une catégorie."),
  composition:
    !compositionValide(saisie.composition) && traduire("Chaque ligne a un article de stock et une quantité."),
  options:
    !optionsValides(saisie.options) &&
    traduire("Chaque groupe et chaque choix a un nom ; le maximum ne dépasse pas le nombre de choix."),
  codeBarre: refusCodeBarre(produits, saisie.codeBarre, saisie._id),
  ...(aPrixGros(saisie, boutique) && verifierPrixGros(saisie)),
});

/** Appointments stand on a grid of 5 minutes. */
const dureePrestation = (minutes: number | undefined): number | undefined =>
  minutes ? Math.min(720, Math.max(5, Math.round(minutes / 5) * 5)) : undefined;

/**
 * Keeps only the fields with some text, trimmed: a dci of " Paracétamol " with a dosage of " "
 * leaves the dci alone. With nothing left, the result is `undefined`.
 */
const sansBlancs = (sante: DonneesSante): DonneesSante | undefined =>
  rempli(
    Object.fromEntries(
      Object.entries<string | undefined>({ ...sante }).flatMap(([champ, texte]) =>
        texte?.trim() ? [[champ, texte.trim()]] : [],
      ),
    ),
  );

/** The product that a form without faults describes. Prices that it hides stay for the day they are shown, if they are right. */
export function produitSaisi(saisie: SaisieProduit): FicheProduit {
  // Runs whatever the kind of product or business, unlike the check in `verifierProduit`. Prices
  // and packs are judged apart, so a wrong pack doesn't take good wholesale prices with it.
  const fautes = verifierPrixGros(saisie);
  // The spread must come first: the cleaned fields after it replace the raw ones. A blank text or
  // a 0 is saved as `undefined`.
  return {
    ...saisie,
    nom: saisie.nom.trim(),
    marque: saisie.marque.trim() || undefined,
    codeBarre: saisie.codeBarre.trim() || undefined,
    duree: dureePrestation(saisie.duree),
    parc: saisie.parc || undefined,
    garantieMois: saisie.garantieMois || undefined,
    sante: sansBlancs(saisie.sante),
    validation: saisie.validation || undefined,
    prixGros: fautes.prixGros ? {} : saisie.prixGros,
    unitesVente: fautes.unitesVente ? [] : saisie.unitesVente,
  } as FicheProduit;
}
