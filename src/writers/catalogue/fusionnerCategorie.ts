import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { cleNom, joindre } from "@/core/settings/textes";
import { balleOuverte } from "@/domain/stock/balles";
import { creerSerie, type Serie } from "../serie";
import {
  changerProduitGestion,
  enregistrerCategorieGestion,
  enregistrerPromotionGestion,
  supprimerCategorieGestion,
} from "./gestionCatalogue";

/** Why a category has to stay: a bale is being sold in it, or a clothing model would lose its place. */
export function refusRetrait(donnees: Collections, { _id, nom }: Categorie): string | undefined {
  if (balleOuverte(donnees.balles, donnees.finsBalles, _id))
    return traduire("Une balle est ouverte sur « {nom} » : clôturez-la d’abord.", { nom });
  const [modele] = indexer(donnees.modeles, "categorieId").get(_id) ?? [];
  if (modele)
    return traduire(
      "Le modèle « {modele} » est rangé dans « {nom} » : changez sa catégorie depuis sa fiche.",
      {
        modele: modele.nom,
        nom,
      },
    );
}

interface Fusion {
  /** The categories that go, each with the one that takes its place. */
  remplacees: Map<Categorie, string>;
  /** Sub-categories that move under the target as they are. */
  deplacees: Categorie[];
}

/** What merging a category into another comes to, or a refusal: a sub-category with a twin there merges into it. */
export function prevoirFusion(donnees: Collections, id: string, versId: string): Fusion {
  const { categories } = donnees;
  const [categorie, vers] = [id, versId].map((un) => indexerParId(categories).get(un));
  const filles = indexer(categories, "parentId");
  const siennes = filles.get(id) ?? [];
  if (!categorie || !vers || id === versId || vers.parentId === id || (siennes.length && vers.parentId))
    throw new Error(traduire("Choisissez une autre catégorie."));
  const la = new Map((filles.get(versId) ?? []).map(({ _id, nom }) => [cleNom(nom), _id]));
  const remplacees = new Map<Categorie, string>();
  for (const fille of siennes) {
    const jumelle = la.get(cleNom(fille.nom));
    if (jumelle) remplacees.set(fille, jumelle);
  }
  remplacees.set(categorie, versId);
  for (const partante of remplacees.keys()) {
    const refus = refusRetrait(donnees, partante);
    if (refus) throw new Error(refus);
  }
  return { remplacees, deplacees: siennes.filter((fille) => !remplacees.has(fille)) };
}

/**
 * Moves what a category holds, and what names it, into another one, then deletes it. The deletions come last: after a
 * failure half-way, the same merge does the rest.
 */
export async function fusionnerCategorie(
  id: string,
  versId: string,
  parId: IdPersonne,
  surSerie?: (serie: Serie<Produit>) => void,
): Promise<void> {
  const donnees = donneesLocales.getState();
  const { remplacees, deplacees } = prevoirFusion(donnees, id, versId);
  const place = new Map([...remplacees].map(([{ _id }, remplacante]) => [_id, remplacante]));
  const ranges = donnees.produits.filter(({ categorieId }) => place.has(categorieId));
  const serie = creerSerie(ranges, (produit) =>
    changerProduitGestion(produit, { categorieId: place.get(produit.categorieId) }, parId),
  );
  surSerie?.(serie);
  await serie.mener();
  const [refuse] = serie.etat.getState().refuses;
  if (refuse) throw new Error(joindre(refuse.element.nom, refuse.motif));
  for (const { _id, nom, station } of deplacees)
    await enregistrerCategorieGestion({ _id, nom, station, parentId: versId }, parId);
  for (const promotion of donnees.promotions)
    if (promotion.categories.some((categorieId) => place.has(categorieId))) {
      const categories = new Set(promotion.categories.map((une) => place.get(une) ?? une));
      await enregistrerPromotionGestion({ ...promotion, categories: [...categories] }, parId);
    }
  for (const partante of place.keys()) await supprimerCategorieGestion(partante, parId);
}
