import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import type { ContextePrix } from "@/domain/orders/panier";

/** What the price of an article depends on, now. */
export const contextePrix = (): ContextePrix => {
  const { produits, promotions, categories } = donneesLocales.getState();
  return { produits, promotions, categories, instant: maintenantServeur(), fuseau: fuseauEtablissement() };
};
