/*
 * Decides whether a promotion runs at an instant, whether it concerns a product and what price it
 * gives, then words it for display. An instant is first turned into the local day it counts for,
 * and the weekday and date limits are tested against that day. The choice of the best promotion
 * combines these tests with the rounded price, and leaves out multi-buy offers, which give no unit
 * price. Nothing here keeps state between calls: the instant, the time zone and the lists come
 * from the caller.
 */
import type { Categorie, Produit, Promotion, RemisePromotion } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type Instant, minutesHoraire, momentFuseau } from "@/core/settings/fuseaux";
import { veille } from "@/core/settings/jours";

type Moments = Pick<Promotion, "actif" | "jours" | "debut" | "fin" | "du" | "au">;

/** Day to which a moment counts: hours that cross midnight belong to the evening before. None outside the hours. */
function jourCompte({ debut, fin }: Moments, instant: Instant, fuseau: string) {
  const { jour, minutes, date } = momentFuseau(instant, fuseau);
  const [ouvre, ferme] = [minutesHoraire(debut), minutesHoraire(fin)];
  // With either hour absent or unreadable there is no limit of hours, and the whole day counts.
  if (ouvre === null || ferme === null) return { jour, date };
  if (ouvre < ferme) return minutes >= ouvre && minutes < ferme ? { jour, date } : undefined;
  // From here the closing hour is at or before the opening one, so the period crosses midnight.
  // Equal hours, such as 08:00 to 08:00, cover a full 24 hours.
  if (minutes >= ouvre) return { jour, date };
  // Adding 6 modulo 7 steps back one weekday without going negative: Sunday 0 becomes Saturday 6.
  // The date must step back with it, or the two limits would judge different days.
  return minutes < ferme ? { jour: (jour + 6) % 7, date: veille(date) } : undefined;
}

export function promotionEnCours(promotion: Moments, instant: Instant, fuseau: string): boolean {
  if (promotion.actif !== true) return false;
  const compte = jourCompte(promotion, instant, fuseau);
  if (!compte) return false;
  const { jours, du, au } = promotion;
  // An empty list of days means every day. Both end dates are included, and they compare correctly
  // as text because year, month and day come in that order.
  return (
    (jours.length === 0 || jours.includes(compte.jour)) &&
    (!du || compte.date >= du) &&
    (!au || compte.date <= au)
  );
}

/** Rounded to a multiple of 5, so that cash can pay it. */
export function prixPromotionnel(prix: number, remise: RemisePromotion): number {
  if (remise.type === "lot") return prix;
  // 10 % off 1125 gives 1012.5, then 1015 once rounded; 300 off 100 gives −200, which the floor
  // below turns into 0.
  const reduit = remise.type === "pourcentage" ? (prix * (100 - remise.valeur)) / 100 : prix - remise.valeur;
  return Math.max(0, Math.round(reduit / 5) * 5);
}

export function promoConcerne(
  { categories, produits }: Pick<Promotion, "categories" | "produits">,
  produit: Pick<Produit, "_id" | "categorieId">,
  toutes: readonly Pick<Categorie, "_id" | "parentId">[],
): boolean {
  // A promotion without any target applies to the whole catalogue, so emptying both lists widens
  // it instead of stopping it.
  if (categories.length === 0 && produits.length === 0) return true;
  if (produits.includes(produit._id) || categories.includes(produit.categorieId)) return true;
  if (categories.length === 0) return false;
  // Looks one level up only: a promotion on the parent reaches the product, one on a grandparent
  // doesn't.
  const parent = indexerParId(toutes).get(produit.categorieId)?.parentId;
  return !!parent && categories.includes(parent);
}

/**
 * Narrows the type as well, so that after a filter the quantity and the price of the lot can be
 * read directly.
 */
export const estPromoLot = <P extends Pick<Promotion, "remise">>(
  promotion: P,
): promotion is P & { remise: Extract<RemisePromotion, { type: "lot" }> } => promotion.remise.type === "lot";

/** What promotions read of a product. */
type ProduitPromu = Pick<Produit, "_id" | "categorieId" | "prix" | "parPoids" | "prixLibre">;

/** What is weighed, or priced by the seller, is sold at that price. */
export const aPrixFixe = ({ parPoids, prixLibre }: Pick<Produit, "parPoids" | "prixLibre">): boolean =>
  !parPoids && !prixLibre;

interface ContextePromotions {
  instant: Instant;
  fuseau: string;
  categories: readonly Pick<Categorie, "_id" | "parentId">[];
}

/** The one that gives the lowest price below the list price; the first one by name when two give the same. */
export function meilleurePromotion<P extends Promotion>(
  produit: ProduitPromu,
  promotions: readonly P[],
  { instant, fuseau, categories }: ContextePromotions,
): { promotion: P; prix: number } | undefined {
  let meilleure: { promotion: P; prix: number } | undefined;
  if (!aPrixFixe(produit)) return undefined;
  for (const promotion of promotions) {
    if (estPromoLot(promotion)) continue;
    const prix = prixPromotionnel(produit.prix, promotion.remise);
    // Strictly lower than the best so far, or than the list price at first: a tie keeps the
    // earlier promotion, so the order of the list received decides. A discount lost in rounding,
    // such as 2 off 1000, is dropped here too.
    if (prix >= (meilleure?.prix ?? produit.prix)) continue;
    if (promoConcerne(promotion, produit, categories) && promotionEnCours(promotion, instant, fuseau))
      meilleure = { promotion, prix };
  }
  return meilleure;
}

/** What a product costs at a moment, before its options and what the client's tier gives. */
export const prixDuMoment = (
  produit: ProduitPromu,
  {
    promotions,
    categories,
    instant,
    fuseau,
  }: { promotions: readonly Promotion[]; categories: readonly Categorie[]; instant: Instant; fuseau: string },
): number => meilleurePromotion(produit, promotions, { instant, fuseau, categories })?.prix ?? produit.prix;

/**
 * The true minus sign; the escape keeps it distinct from a hyphen, which looks almost the same in
 * an editor.
 */
const MOINS = "\u2212";

export function libelleRemisePromo(remise: RemisePromotion, formater: (montant: number) => string): string {
  if (remise.type === "lot")
    return traduire("{n} pour {prix}", { n: remise.quantite, prix: formater(remise.prix) });
  return remise.type === "pourcentage" ? `${MOINS}${remise.valeur} %` : `${MOINS}${formater(remise.valeur)}`;
}

export const ETATS_PROMOTION = {
  cours: { libelle: traduire("En cours"), ton: "succes" },
  programmee: { libelle: traduire("Programmée"), ton: "info" },
  suspendue: { libelle: traduire("Suspendue"), ton: "neutre" },
  terminee: { libelle: traduire("Terminée¦promotion"), ton: "neutre" },
} as const;
export type EtatPromotion = keyof typeof ETATS_PROMOTION;

export function etatPromotion(promotion: Moments, instant: Instant, fuseau: string): EtatPromotion {
  if (!promotion.actif) return "suspendue";
  // Asked first: a last night that goes on after midnight is not over yet.
  if (promotionEnCours(promotion, instant, fuseau)) return "cours";
  // The last day itself isn't over. What remains counts as scheduled, including a promotion that
  // is merely between two of its daily periods.
  return promotion.au && promotion.au < momentFuseau(instant, fuseau).date ? "terminee" : "programmee";
}

/** By weekday number, 0 for a Sunday. */
export const JOURS_COURTS: readonly string[] = [
  traduire("Dim"),
  traduire("Lun"),
  traduire("Mar"),
  traduire("Mer"),
  traduire("Jeu"),
  traduire("Ven"),
  traduire("Sam"),
];

/** Monday first. */
export const ORDRE_JOURS: readonly number[] = [1, 2, 3, 4, 5, 6, 0];

export function libelleJours(jours: readonly number[]): string {
  // Filtering the ordered week, not the input, sorts the days from Monday and drops duplicates.
  const choisis = ORDRE_JOURS.filter((jour) => jours.includes(jour));
  if (choisis.length === 0 || choisis.length === 7) return traduire("Tous les jours");
  const rangs = choisis.map((jour) => ORDRE_JOURS.indexOf(jour));
  // Positions are distinct and ascending, so the gap between last and first equals the count less
  // one only when no day is missing. Friday to Sunday: 6 − 4 = 2 for 3 days. The weekday numbers
  // wouldn't do, as Sunday is 0.
  const seSuivent = (rangs.at(-1) ?? 0) - (rangs[0] ?? 0) === choisis.length - 1;
  const courts = choisis.map((jour) => JOURS_COURTS[jour]);
  return choisis.length >= 3 && seSuivent ? `${courts[0]} – ${courts.at(-1)}` : courts.join(", ");
}
