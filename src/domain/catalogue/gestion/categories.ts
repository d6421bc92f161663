/*
 * Decides how a category is created, changed or deleted, and refuses what would break the menu's
 * tree. Saving keeps the tree at two levels and names distinct among sisters, then returns the
 * record with its journal entry. Deleting goes through only once nothing hangs from the category,
 * neither sub-categories nor products.
 */
import { stationsPreparation } from "@/core/access/stationsPreparation";
import type { Categorie } from "@/core/data/documents/catalogue";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { prochainOrdre } from "./ordre";
import {
  changee,
  nomDemande,
  nouvelle,
  RefusGestion,
  type Regle,
  refuserDoublon,
  retrouver,
  supprimerFiche,
} from "./regle";

export interface FicheCategorie {
  _id?: string;
  nom: string;
  station: string;
  parentId?: string | null;
}

export const enregistrerCategorie: Regle<FicheCategorie, { id: string }> = (
  { categories, parametres },
  demande,
  contexte,
) => {
  const { _id } = demande;
  const ancienne = retrouver(categories, _id);
  // A form without a station keeps the category's own, and a new category falls back on "bar",
  // which must then be a known station like any other.
  const station = demande.station || ancienne?.station || "bar";
  const connue = stationsPreparation(parametres[0]?.postes).some(({ id }) => id === station);
  // A station that has since been removed is accepted if the category already had it: its name can
  // still be changed without choosing another station.
  if (!connue && station !== ancienne?.station)
    throw new RefusGestion(
      traduire(
        "Le poste de préparation choisi n’existe plus : quelqu’un l’a retiré. Choisissez-en un autre.",
      ),
    );
  // Unlike the station, a missing parent is not taken from the existing category: the form has to
  // send it again for a sub-category to stay one.
  const parentId = demande.parentId || undefined;
  if (parentId) {
    const parente = categories.find((categorie) => categorie._id === parentId);
    // The parent must be a main category, and not the category itself.
    if (!parente || parente.parentId || parentId === _id)
      throw new RefusGestion(traduire("Catégorie parente invalide."));
    // Its own sub-categories would end up on a third level.
    if (_id && categories.some((categorie) => categorie.parentId === _id))
      throw new RefusGestion(
        traduire("Une catégorie qui a des sous-catégories ne peut pas devenir une sous-catégorie."),
      );
  }
  const nom = nomDemande(demande);
  // Names are compared under the same parent only: "Divers" may exist both under "Boissons" and
  // under "Plats". Null, empty and missing parents all count as the main level.
  const soeurs = categories.filter((categorie) => (categorie.parentId || undefined) === parentId);
  refuserDoublon(soeurs, { _id, nom }, (doublon) =>
    traduire("La catégorie « {nom} » existe déjà.", { nom: doublon }),
  );
  const champs = { nom, station, parentId };
  // The place in the order is given at creation; a later change, even of parent, does not set it.
  const categorie = ancienne
    ? changee(ancienne, champs)
    : nouvelle<Categorie>("categorie", { ...champs, ordre: prochainOrdre(categories) }, contexte);
  // A renaming shows both names in the journal, as in "Bières → Vins"; any other change shows the
  // name alone.
  return {
    fiches: [categorie],
    journal: {
      action: ancienne ? "categorie.modification" : "categorie.creation",
      detail: !ancienne || ancienne.nom === nom ? nom : `${ancienne.nom} → ${nom}`,
    },
    reponse: { id: categorie._id },
  };
};

/**
 * Knows nothing of what the category contains, so it is called after the two counts below.
 */
const retirerCategorie = supprimerFiche("categories");

export const supprimerCategorie: Regle<{ id: string }, object> = (catalogue, demande, contexte) => {
  const { id } = demande;
  const nom = catalogue.categories.find(({ _id }) => _id === id)?.nom ?? "";
  const sousCategories = catalogue.categories.filter(({ parentId }) => parentId === id).length;
  if (sousCategories)
    throw new RefusGestion(
      traduirePluriel(
        sousCategories,
        "« {nom} » a encore {n} sous-catégorie : supprimez-la ou déplacez-la d’abord.",
        "« {nom} » a encore {n} sous-catégories : supprimez-les ou déplacez-les d’abord.",
        { nom },
      ),
    );
  // Only products placed directly in it are left to count, since sub-categories have already been
  // ruled out.
  const contenus = catalogue.produits.filter(({ categorieId }) => categorieId === id).length;
  if (contenus)
    throw new RefusGestion(
      traduirePluriel(
        contenus,
        "« {nom} » contient encore {n} article. Déplacez-le dans une autre catégorie avant de la supprimer.",
        "« {nom} » contient encore {n} articles. Déplacez-les dans une autre catégorie avant de la supprimer.",
        { nom },
      ),
    );
  return retirerCategorie(catalogue, demande, contexte);
};
