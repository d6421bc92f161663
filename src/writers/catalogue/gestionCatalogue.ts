/**
 * Changes of the catalogue, wherever this device keeps it: on a paired device the server writes them and replication
 * brings them back; in the demo the local writers do. There is no queue and no fallback from one side to the other.
 */
import { apiGestion } from "@/core/device/apiGestion";
import { estRelieServeur } from "@/core/device/poste";
import {
  enregistrerCategorieLocal,
  type GenreOrdonne,
  ordonnerLocal,
  supprimerCategorieLocal,
} from "./categories";
import { enregistrerFournisseurLocal } from "./fournisseurs";
import {
  changerVisibiliteTableLocal,
  enregistrerRessourceLocal,
  enregistrerTableLocal,
  renommerZoneLocal,
} from "./lieux";
import { enregistrerModeleLocal } from "./modeles";
import {
  enregistrerForfaitLocal,
  enregistrerPromotionLocal,
  supprimerForfaitLocal,
  supprimerPromotionLocal,
} from "./offres";
import { enregistrerArticleLocal, suivreDepuisMenuLocal } from "./produits";

/** One change, made by the server or by the local writer, which also journals its author. */
const gestion =
  <A extends unknown[], R, L>(
    enLigne: (...valeurs: A) => Promise<R>,
    local: (...valeurs: [...A, string]) => Promise<L>,
  ) =>
  (...valeurs: [...A, parId: string]): Promise<R | L> =>
    estRelieServeur() ? enLigne(...(valeurs.slice(0, -1) as A)) : local(...valeurs);

export const enregistrerArticleGestion = gestion(apiGestion.enregistrerArticle, enregistrerArticleLocal);
export const enregistrerFournisseurGestion = gestion(
  apiGestion.enregistrerFournisseur,
  enregistrerFournisseurLocal,
);
export const suivreDepuisMenuGestion = gestion(apiGestion.suivreDepuisMenu, suivreDepuisMenuLocal);
export const enregistrerCategorieGestion = gestion(
  apiGestion.enregistrerCategorie,
  enregistrerCategorieLocal,
);
export const supprimerCategorieGestion = gestion(apiGestion.supprimerCategorie, supprimerCategorieLocal);
export const enregistrerModeleGestion = gestion(apiGestion.enregistrerModele, enregistrerModeleLocal);
export const enregistrerPromotionGestion = gestion(
  apiGestion.enregistrerPromotion,
  enregistrerPromotionLocal,
);
export const supprimerPromotionGestion = gestion(apiGestion.supprimerPromotion, supprimerPromotionLocal);
export const enregistrerForfaitGestion = gestion(apiGestion.enregistrerForfait, enregistrerForfaitLocal);
export const supprimerForfaitGestion = gestion(apiGestion.supprimerForfait, supprimerForfaitLocal);
export const ordonnerGestion = gestion(
  (genre: GenreOrdonne, ids: readonly string[]) => apiGestion.ordonner(genre, [...ids]),
  ordonnerLocal,
);
export const enregistrerRessourceGestion = gestion(
  apiGestion.enregistrerRessource,
  enregistrerRessourceLocal,
);
export const enregistrerTableGestion = gestion(apiGestion.enregistrerTable, enregistrerTableLocal);
export const changerVisibiliteTableGestion = gestion(
  apiGestion.changerVisibiliteTable,
  changerVisibiliteTableLocal,
);
export const renommerZoneGestion = gestion(apiGestion.renommerZone, renommerZoneLocal);
