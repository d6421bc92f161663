/*
 * Counts the active products, those that can't be sold now and those without a photo, from lists
 * and stock levels that the caller passes in.
 */
import type { Collections } from "@/core/data/documents/collections";
import { memoriser } from "@/core/data/listes";
import { enRupture } from "@/domain/orders/etatsLignes";
import { type EtatsStock, portionsDisponibles } from "@/domain/stock/niveaux";

/** What can be sold now, and what has yet to be shown. */
export const etatCarte = memoriser(
  (produits: Collections["produits"], ruptures: Collections["ruptures"], stock: EtatsStock) => {
    const actifs = produits.filter(({ actif }) => actif);
    // A product that is both marked out and at 0 portions counts once. When no portion figure
    // comes back, stock doesn't make it unavailable.
    const indisponibles = actifs.filter(
      (produit) => enRupture(ruptures, produit._id) || portionsDisponibles(produit, stock)?.portions === 0,
    );
    return {
      actifs: actifs.length,
      indisponibles: indisponibles.length,
      sansPhoto: actifs.filter(({ photo }) => !photo).length,
    };
  },
);
