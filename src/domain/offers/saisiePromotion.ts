import type { Categorie, Produit, Promotion, RemisePromotion } from "@/core/data/documents/catalogue";
import type { JourSaisi } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { minutesHoraire } from "@/core/settings/fuseaux";
import { aPrixFixe, promoConcerne } from "./promotions";

export type Portee = "carte" | "categories" | "produits";

/** A promotion as its form holds it. */
export interface SaisiePromotion {
  nom: string;
  type: RemisePromotion["type"];
  /** Percent, amount taken off each article, or price of the lot. */
  valeur: number | undefined;
  /** Articles of a lot. */
  quantite: number | undefined;
  jours: readonly number[];
  /** Only between `debut` and `fin`. */
  plage: boolean;
  debut: string;
  fin: string;
  du: JourSaisi;
  au: JourSaisi;
  portee: Portee;
  categories: readonly string[];
  produits: readonly string[];
}

export const POURCENTAGE_PROPOSE = 20;
const POURCENTAGE_MAX = 90;
const LOT = { min: 2, max: 50 };

/** `servie`: where people eat and drink, an offer fills the quiet hours; elsewhere it holds all day, every day. */
export const nouvellePromotion = (servie: boolean): SaisiePromotion => ({
  nom: servie ? traduire("Happy hour") : traduire("Promotion"),
  type: "pourcentage",
  valeur: POURCENTAGE_PROPOSE,
  quantite: 3,
  jours: servie ? [1, 2, 3, 4, 5] : [],
  plage: servie,
  debut: "17:00",
  fin: "19:00",
  du: "",
  au: "",
  portee: "carte",
  categories: [],
  produits: [],
});

export function saisieDePromotion(promotion: Promotion): SaisiePromotion {
  const { nom, remise, jours, debut = "17:00", fin = "19:00", du = "", au = "" } = promotion;
  const { categories, produits } = promotion;
  const lot = remise.type === "lot";
  return {
    nom,
    type: remise.type,
    valeur: lot ? remise.prix : remise.valeur,
    quantite: lot ? remise.quantite : 3,
    jours,
    plage: !!promotion.debut,
    debut,
    fin,
    du,
    au,
    portee: produits.length ? "produits" : categories.length ? "categories" : "carte",
    categories,
    produits,
  };
}

/** The discount that is typed; nothing as long as it can't be given. */
export function remiseSaisie({
  type,
  valeur = 0,
  quantite = 0,
}: Pick<SaisiePromotion, "type" | "valeur" | "quantite">): RemisePromotion | undefined {
  if (!(valeur > 0)) return undefined;
  if (type === "lot")
    return quantite >= LOT.min && quantite <= LOT.max ? { type, quantite, prix: valeur } : undefined;
  return type === "montant" || valeur <= POURCENTAGE_MAX ? { type, valeur } : undefined;
}

/**
 * What it applies to. A promotion may list categories and articles together: the form shows one of the lists, and keeps
 * the other until it is opened.
 */
export const porteeSaisie = (
  { portee, categories, produits }: Pick<SaisiePromotion, "portee" | "categories" | "produits">,
  avant?: Pick<Promotion, "categories" | "produits">,
): { categories: string[]; produits: string[] } => {
  const ensemble = portee === "produits" && !!avant?.categories.length && !!avant.produits.length;
  return {
    categories: portee === "categories" || ensemble ? [...categories] : [],
    produits: portee === "produits" ? [...produits] : [],
  };
};

export type RefusPromotion = { [Champ in keyof SaisiePromotion]?: string | false };

/** What is wrong, by field. */
export function refusPromotion(saisie: SaisiePromotion): RefusPromotion {
  const { nom, type, valeur = 0, quantite = 0, plage, debut, fin, du, au, portee } = saisie;
  const horaires = [debut, fin].map(minutesHoraire);
  return {
    nom: !nom.trim() && traduire("Indiquez un nom."),
    valeur:
      type === "pourcentage"
        ? !(valeur > 0 && valeur <= POURCENTAGE_MAX) &&
          traduire("Indiquez un taux de {min} à {max} %.", { min: 1, max: POURCENTAGE_MAX })
        : !(valeur > 0) && traduire("Saisissez un montant."),
    quantite:
      type === "lot" &&
      !(quantite >= LOT.min && quantite <= LOT.max) &&
      traduire("Indiquez un nombre de {min} à {max}.", LOT),
    debut: plage && horaires[0] === null && traduire("Indiquez une heure."),
    fin:
      plage &&
      (horaires[1] === null
        ? traduire("Indiquez une heure.")
        : horaires[0] === horaires[1] && traduire("La fin doit différer du début.")),
    au: !!du && !!au && au < du && traduire("La fin doit suivre le début."),
    categories: portee === "categories" && !saisie.categories.length && traduire("Choisissez une catégorie."),
    produits: portee === "produits" && !saisie.produits.length && traduire("Choisissez un article."),
  };
}

/** What is sent: a field that was emptied isn't there. The promotion stays switched on or off. */
export const promotionSaisie = (saisie: SaisiePromotion, remise: RemisePromotion, avant?: Promotion) => ({
  _id: avant?._id,
  nom: saisie.nom.trim(),
  remise,
  jours: [...saisie.jours],
  ...(saisie.plage && { debut: saisie.debut, fin: saisie.fin }),
  ...(saisie.du && { du: saisie.du }),
  ...(saisie.au && { au: saisie.au }),
  ...porteeSaisie(saisie, avant),
});

/** The first articles that a promotion would lower, for an example. */
export function articlesConcernes(
  saisie: SaisiePromotion,
  avant: Promotion | undefined,
  { produits, categories }: { produits: readonly Produit[]; categories: readonly Categorie[] },
  nombre: number,
): Produit[] {
  const portee = porteeSaisie(saisie, avant);
  // Nothing chosen yet is not the whole menu.
  if (saisie.portee !== "carte" && !portee.categories.length && !portee.produits.length) return [];
  const trouves: Produit[] = [];
  for (const produit of produits) {
    if (trouves.length === nombre) break;
    if (produit.actif && aPrixFixe(produit) && promoConcerne(portee, produit, categories))
      trouves.push(produit);
  }
  return trouves;
}
