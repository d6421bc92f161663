/*
 * Tells where a product is prepared and whether it or a choice can be sold, and turns a product
 * with its choices into an article to order. Everything is computed from the lists passed in, and
 * nothing is written. `articleAvecOptions` does not check availability itself: that answer comes
 * separately from `estEpuise` and `choixRetire`.
 */
import type { Categorie, ChoixOption, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, ArticleServi } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { type ChoixFaits, optionsChoisies } from "@/domain/catalogue/options";
import { meilleurePromotion } from "@/domain/offers/promotions";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { enRupture } from "./etatsLignes";
import type { ContextePrix } from "./panier";

/** Where a product is prepared. */
export const stationProduit = (
  categories: readonly Categorie[],
  { categorieId }: Pick<Produit, "categorieId">,
): string => indexerParId(categories).get(categorieId)?.station || "bar";

/** Marked out of stock, or short of something that it can't be sold without. */
export const estEpuise = (donnees: Collections, produit: Pick<Produit, "_id" | "composition">): boolean =>
  enRupture(donnees.ruptures, produit._id) || !!portionsDisponibles(produit, stockCourant(donnees))?.bloque;

/** A choice that serves a product is sold as long as that is. */
export function choixRetire(
  { produits, ruptures }: Pick<Collections, "produits" | "ruptures">,
  { produitId }: Pick<ChoixOption, "produitId">,
): boolean {
  // A choice without a product, such as a plain variant, has nothing that can run out.
  if (!produitId) return false;
  // A product that is no longer in the list counts as inactive, so its choice is withdrawn too.
  return !indexerParId(produits).get(produitId)?.actif || enRupture(ruptures, produitId);
}

/**
 * `note` may be blank: it is trimmed, and the article has no `note` key when nothing remains.
 */
interface Demande {
  choix: ChoixFaits;
  quantite: number;
  note: string;
}

/** A product as it is ordered, with the choices made for it, at the price of the moment. */
export function articleAvecOptions(
  produit: Produit,
  { choix, quantite, note }: Demande,
  { produits, categories, promotions, instant, fuseau }: ContextePrix,
): ArticleCommande & { servis: ArticleServi[] } {
  const parId = indexerParId(produits);
  const { options, supplement, servis } = optionsChoisies(produit, choix);
  const promo = meilleurePromotion(produit, promotions, { instant, fuseau, categories });
  const prixNormal = produit.prix + supplement;
  // A promotion replaces the product's own price, never the supplement. With a price of 5,000, a
  // supplement of 500 and a promotion at 4,000, `prix` is 4,500 and `prixNormal` 5,500.
  return {
    produitId: produit._id,
    nom: produit.nom,
    prix: (promo?.prix ?? produit.prix) + supplement,
    station: stationProduit(categories, produit),
    qte: quantite,
    ...(note.trim() && { note: note.trim() }),
    composition: produit.composition,
    options,
    formule: produit.formule,
    servis: servis.flatMap(({ produitId = "" }) => {
      // Served products that the list doesn't hold are left out. Each of the others goes to the
      // station of its own category, which may differ from that of the article serving it, and
      // carries no price because the article's price covers it.
      const servi = parId.get(produitId);
      if (!servi) return [];
      const { _id, nom, composition } = servi;
      return { produitId: _id, nom, station: stationProduit(categories, servi), composition };
    }),
    ...(promo && { promotion: { id: promo.promotion._id, nom: promo.promotion.nom, prixNormal } }),
  };
}
