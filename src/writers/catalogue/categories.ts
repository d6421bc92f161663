/*
 * Saves, deletes and reorders records of the local catalogue base. Each writer reads the current
 * records before it writes, and journals last, so a write that throws leaves no journal entry. A
 * refused save or deletion throws its translated message before anything is written. Together
 * these checks keep categories at two levels, names distinct under one parent, and a category in
 * place while a subcategory or an article still points to it.
 */
import { baseCatalogue } from "@/core/data/bases";
import type { Categorie, Produit, Ressource, Table } from "@/core/data/documents/catalogue";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { ecrireEnLot, lireCatalogueParType, sansVides } from "../ecriture";
import { changerFiche, prochainOrdre, refuserDoublon } from "./enregistrement";
import type { Fiche } from "./produits";

type FicheCategorie = Omit<Fiche<Categorie>, "ordre">;

export async function enregistrerCategorieLocal(
  fiche: FicheCategorie,
  parId: string,
): Promise<{ id: string }> {
  const categories = await lireCatalogueParType<Categorie>("categorie");
  // An empty parent id counts as none, so the top level has one value, undefined, for the sibling
  // filter below.
  const parentId = fiche.parentId || undefined;
  if (parentId) {
    const parente = categories.find(({ _id }) => _id === parentId);
    if (!parente || parente.parentId || parentId === fiche._id)
      throw new Error(traduire("Catégorie parente invalide."));
    // The check above looks up, this one looks down: if A holds B, putting A under C would give C,
    // A, B, a third level.
    if (fiche._id && categories.some((categorie) => categorie.parentId === fiche._id))
      throw new Error(
        traduire("Une catégorie qui a des sous-catégories ne peut pas devenir une sous-catégorie."),
      );
  }
  // Names need to differ among siblings only: two parents may each have a "Divers".
  const soeurs = categories.filter((categorie) => (categorie.parentId || undefined) === parentId);
  refuserDoublon(soeurs, fiche, (nom) => traduire("La catégorie « {nom} » existe déjà.", { nom }));

  const { nom, station } = fiche;
  // Without an id, or with one that is no longer stored, nothing is found and the category is
  // created under a new id.
  const ancienne = categories.find(({ _id }) => _id === fiche._id);
  if (ancienne) {
    // The stored record comes first to keep its `ordre` and the `_rev` that PouchDB asks for. An
    // undefined `parentId` still overrides the old one, which is how a subcategory moves to the
    // top.
    await changerFiche({ ...ancienne, nom, station, parentId });
    const detail = ancienne.nom === nom ? nom : `${ancienne.nom} → ${nom}`;
    await journaliserApres(parId, "categorie.modification", detail);
    return { id: ancienne._id };
  }
  const id = `categorie:${nouvelId()}`;
  // Counted over all categories, not just the siblings: orders 0, 1 and 4 give 5, and an empty
  // list gives 0.
  const ordre = prochainOrdre(categories);
  await ecrireDocument(
    baseCatalogue,
    sansVides({ _id: id, type: "categorie", nom, station, ordre, parentId }),
  );
  await journaliserApres(parId, "categorie.creation", nom);
  return { id };
}

export async function supprimerCategorieLocal(id: string, parId: string) {
  const [categories, produits] = await Promise.all([
    lireCatalogueParType<Categorie>("categorie"),
    lireCatalogueParType<Produit>("produit"),
  ]);
  // Read for its `_rev`: the removal below is refused as a conflict if the record changes in
  // between.
  const categorie = await baseCatalogue.get<Categorie>(id);
  const { nom } = categorie;
  const sousCategories = categories.filter(({ parentId }) => parentId === id).length;
  if (sousCategories)
    throw new Error(
      traduirePluriel(
        sousCategories,
        "« {nom} » a encore {n} sous-catégorie : supprimez-la ou déplacez-la d’abord.",
        "« {nom} » a encore {n} sous-catégories : supprimez-les ou déplacez-les d’abord.",
        { nom },
      ),
    );
  const contenus = produits.filter(({ categorieId }) => categorieId === id).length;
  if (contenus)
    throw new Error(
      traduirePluriel(
        contenus,
        "« {nom} » contient encore {n} article. Déplacez-le dans une autre catégorie avant de la supprimer.",
        "« {nom} » contient encore {n} articles. Déplacez-les dans une autre catégorie avant de la supprimer.",
        { nom },
      ),
    );
  await baseCatalogue.remove(categorie);
  await journaliserApres(parId, "categorie.suppression", nom);
}

/**
 * The keys are the document types that can be reordered, the values what the journal shows for
 * them.
 */
const LISTES_ORDONNEES = { categorie: "Catégories du menu", table: "Plan de salle", ressource: "Agenda" };

export type GenreOrdonne = keyof typeof LISTES_ORDONNEES;

/** Gives each record its place in the list; a record missing from the list keeps its own. */
export async function ordonnerLocal(genre: GenreOrdonne, ids: readonly string[], parId: string) {
  const fiches = await lireCatalogueParType<Categorie | Table | Ressource>(genre);
  // An id's place is its index, from 0; if an id comes twice, its later place wins.
  const places = new Map(ids.map((id, place) => [id, place]));
  const deplacees = fiches.flatMap((fiche) => {
    // Place 0 is a real place, hence `??` and not `||`.
    const ordre = places.get(fiche._id) ?? fiche.ordre;
    // With a, b, c stored at 0, 1, 2, the list [b, a] writes b at 0 and a at 1, and leaves c
    // alone.
    return ordre === fiche.ordre ? [] : [{ ...fiche, ordre }];
  });
  if (!deplacees.length) return;
  await ecrireEnLot(deplacees, baseCatalogue);
  await journaliserApres(parId, "catalogue.ordre", LISTES_ORDONNEES[genre]);
}
