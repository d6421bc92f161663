import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { grouper, indexerParId } from "@/core/data/listes";
import { sansAccents } from "@/core/settings/textes";

export interface Bouteille {
  id: string;
  nom: string;
  rayon: string;
}

export interface RayonBouteilles {
  rayon: string;
  bouteilles: readonly Bouteille[];
}

/** What a mixer can go with: all that the bar serves, but other mixers. */
export function bouteillesDuBar(
  produits: readonly Produit[],
  categories: readonly Categorie[],
  diluantId: string | undefined,
): readonly Bouteille[] {
  const parId = indexerParId(categories);
  return produits.flatMap(({ _id, nom, actif, diluant, categorieId }) => {
    const categorie = parId.get(categorieId);
    if (!actif || diluant || _id === diluantId || categorie?.station !== "bar") return [];
    return { id: _id, nom, rayon: categorie.nom };
  });
}

/** Names of categories where bottles for mixing usually stand, in the languages of the menus. */
const MOTIF_SPIRITUEUX =
  /spiritu|bouteille|liqueur|whisk|vodka|gin|rhum|cognac|champagne|vin|spirit|bottle|liquor/i;

/** The bottles that a search finds, first the categories where some are chosen, then those of spirits. */
export function rangerBouteilles(
  bouteilles: readonly Bouteille[],
  choisies: ReadonlySet<string>,
  recherche: string,
): readonly RayonBouteilles[] {
  const cherche = sansAccents(recherche);
  const trouvees = bouteilles.filter(({ nom, rayon }) => sansAccents(`${nom} ${rayon}`).includes(cherche));
  return [...grouper(trouvees, ({ rayon }) => rayon)]
    .map(([rayon, siennes]) => ({
      rayon,
      bouteilles: siennes,
      rang: siennes.some(({ id }) => choisies.has(id)) ? 0 : MOTIF_SPIRITUEUX.test(rayon) ? 1 : 2,
    }))
    .sort((a, b) => a.rang - b.rang || comparerFrancais(a.rayon, b.rayon));
}
