import { donneesLocales } from "@/core/data/donneesLocales";
import { lireTextesCherches } from "@/domain/catalogue/medicaments";
import { auRepos } from "@/ui/blocks/apresAffichage";

/** The first search of a run would read the texts of all the articles: that is done while the seller is at rest. */
export function preparerRecherche(): void {
  auRepos(() => lireTextesCherches(donneesLocales.getState().produits));
}
