import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur, useMaintenant } from "@/core/device/horloge";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { prixDuMoment } from "@/domain/offers/promotions";
import type { ContextePrix } from "@/domain/orders/panier";

/** What the price of an article depends on, now. */
export const contextePrix = (): ContextePrix => {
  const { produits, promotions, categories } = donneesLocales.getState();
  return { produits, promotions, categories, instant: maintenantServeur(), fuseau: fuseauEtablissement() };
};

/** Hook: what an article costs now, as its card and the cart say it. */
export function usePrixDuMoment(): (produit: Produit) => number {
  const listes = useListes();
  const instant = useMaintenant(60_000);
  return (produit) => prixDuMoment(produit, { ...listes, instant, fuseau: fuseauEtablissement() });
}
