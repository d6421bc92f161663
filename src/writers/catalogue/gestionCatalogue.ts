/**
 * Changes of the catalogue, for every screen: on a paired device the server makes them and replication brings them back;
 * in the demonstration they are made here. Both follow the rules of `domain/catalogue/gestion`. There is no queue and no
 * fallback from one side to the other.
 */

import { derniereVersion } from "@/core/data/dernieresVersions";
import type { Categorie, Forfait, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { apiGestion } from "@/core/device/apiGestion";
import { ErreurApi } from "@/core/device/appelServeur";
import { sousCodeGestion } from "@/core/device/codeGestion";
import { estRelieServeur } from "@/core/device/poste";
import { enregistrerArticle, type FicheArticle } from "@/domain/catalogue/gestion/articles";
import {
  enregistrerCategorie,
  type FicheCategorie,
  supprimerCategorie,
} from "@/domain/catalogue/gestion/categories";
import {
  changerVisibiliteTable,
  enregistrerRessource,
  enregistrerTable,
  type FicheRessource,
  type FicheTable,
  renommerZone,
} from "@/domain/catalogue/gestion/lieux";
import { enregistrerModele, type FicheModele } from "@/domain/catalogue/gestion/modeles";
import {
  enregistrerForfait,
  enregistrerFournisseur,
  enregistrerPromotion,
  supprimerForfait,
  supprimerPromotion,
} from "@/domain/catalogue/gestion/offres";
import { deplacer, fichesOrdonnees, type GenreOrdonne, ordonner } from "@/domain/catalogue/gestion/ordre";
import {
  demandeProduit,
  enregistrerProduit,
  type FicheProduit,
  type SuiviProduit,
  suivreDepuisMenu,
} from "@/domain/catalogue/gestion/produits";
import type { Fiche, Regle } from "@/domain/catalogue/gestion/regle";
import { changerCatalogue, fileAttente } from "./changerCatalogue";
import { derniereFiche } from "./derniereFiche";

/** A record may come as the store holds it: what its database added, and its place in its list, are no part of the request. */
function sansEstampille<C extends object>(demande: C): C {
  const { _rev, type, creeLe, appareil, ordre, ...champs } = demande as Partial<DocumentBase & Categorie>;
  return champs as C;
}

/** The save of one record. Under the same `cle`, the next try after a failure makes nothing twice. */
const gestion =
  <C extends object, R>(enLigne: (demande: C, cle?: string) => Promise<R>, regle: Regle<C, R>) =>
  (demande: C, parId: IdPersonne, cle?: string): Promise<R> =>
    changerCatalogue((voulue) => enLigne(voulue, cle), regle, sansEstampille(demande), parId);

/** Asks for the person's code if the next change would: a long run begins here, so that it isn't held up half-way. */
export async function verifierSessionGestion(): Promise<void> {
  // The lightest question that the server answers under a management session.
  if (estRelieServeur()) await sousCodeGestion(apiGestion.destinationsTransfert);
}

const enregistrerDemandeProduit = gestion(apiGestion.enregistrerProduit, enregistrerProduit);

/** Saves a whole product: a detail that it lacks is removed. */
export const enregistrerProduitGestion = (
  produit: FicheProduit,
  parId: IdPersonne,
  cle?: string,
): Promise<{ id: string }> => enregistrerDemandeProduit(demandeProduit(produit), parId, cle);

/** Gives a product these fields, whatever else has changed of it since it was read. */
export function changerProduitGestion(
  produit: Produit,
  champs: Partial<FicheProduit>,
  parId: IdPersonne,
): Promise<{ id: string }> {
  const connu = indexerParId(donneesLocales.getState().produits).get(produit._id);
  const actuel = derniereVersion(produit._id, connu) ?? produit;
  return enregistrerProduitGestion({ ...actuel, ...champs }, parId);
}

export const enregistrerArticleGestion = gestion<FicheArticle, { id: string }>(
  apiGestion.enregistrerArticle,
  enregistrerArticle,
);
export const enregistrerFournisseurGestion = gestion(
  apiGestion.enregistrerFournisseur,
  enregistrerFournisseur,
);
export const enregistrerCategorieGestion = gestion<FicheCategorie, { id: string }>(
  apiGestion.enregistrerCategorie,
  enregistrerCategorie,
);
export const enregistrerModeleGestion = gestion<FicheModele, ReturnType<typeof enregistrerModele>["reponse"]>(
  apiGestion.enregistrerModele,
  enregistrerModele,
);
export const enregistrerRessourceGestion = gestion<FicheRessource, { id: string }>(
  apiGestion.enregistrerRessource,
  enregistrerRessource,
);
export const enregistrerTableGestion = gestion<FicheTable, { id: string }>(
  apiGestion.enregistrerTable,
  enregistrerTable,
);

export const enregistrerPromotionGestion = gestion<Fiche<Promotion>, { id: string }>(
  apiGestion.enregistrerPromotion,
  enregistrerPromotion,
);
export const enregistrerForfaitGestion = gestion<Fiche<Forfait>, { id: string }>(
  apiGestion.enregistrerForfait,
  enregistrerForfait,
);

/** The switch of an offer sends the whole record. */
const activation =
  <L extends "promotions" | "forfaits">(
    liste: L,
    enregistrer: (fiche: Collections[L][number], parId: IdPersonne) => Promise<{ id: string }>,
  ) =>
  async (fiche: Collections[L][number], actif: boolean, parId: IdPersonne) =>
    enregistrer({ ...((await derniereFiche(liste, fiche._id)) ?? fiche), actif }, parId);

export const activerPromotionGestion = activation("promotions", enregistrerPromotionGestion);
export const activerForfaitGestion = activation("forfaits", enregistrerForfaitGestion);

const suivreDemande = gestion(apiGestion.suivreDepuisMenu, suivreDepuisMenu);
export const suivreDepuisMenuGestion = (produits: readonly SuiviProduit[], parId: IdPersonne, cle?: string) =>
  suivreDemande({ produits }, parId, cle);

/** Removes a record; one that somebody removed meanwhile is what was asked for. */
const suppression = (enLigne: (id: string) => Promise<unknown>, regle: Regle<{ id: string }, object>) => {
  const retirer = gestion(async ({ id }: { id: string }) => {
    await enLigne(id).catch((erreur) => {
      if (!(erreur instanceof ErreurApi && erreur.status === 404)) throw erreur;
    });
    return {};
  }, regle);
  return async (id: string, parId: IdPersonne): Promise<void> => {
    await retirer({ id }, parId);
  };
};

export const supprimerCategorieGestion = suppression(apiGestion.supprimerCategorie, supprimerCategorie);
export const supprimerPromotionGestion = suppression(apiGestion.supprimerPromotion, supprimerPromotion);
export const supprimerForfaitGestion = suppression(apiGestion.supprimerForfait, supprimerForfait);

export const changerVisibiliteTableGestion = (id: string, actif: boolean, parId: IdPersonne) =>
  changerCatalogue<{ id: string; actif: boolean }, object>(
    () => apiGestion.changerVisibiliteTable(id, actif),
    changerVisibiliteTable,
    { id, actif },
    parId,
  );

export const renommerZoneGestion = (ancien: string, nouveau: string, parId: IdPersonne) =>
  changerCatalogue<{ ancien: string; nouveau: string }, object>(
    () => apiGestion.renommerZone(ancien, nouveau),
    renommerZone,
    { ancien, nouveau },
    parId,
  );

const ordonnerGestion = gestion(
  ({ genre, ids }: { genre: GenreOrdonne; ids: readonly string[] }) => apiGestion.ordonner(genre, [...ids]),
  ordonner,
);
const chacunSonTour = fileAttente();

/** Moves a category among its sisters, a table in its zone, a resource among those of its kind, from the latest order. */
export const deplacerGestion = (
  genre: GenreOrdonne,
  id: string,
  pas: -1 | 1,
  parId: IdPersonne,
): Promise<object> =>
  chacunSonTour(async () => {
    await relireDonnees();
    const fiches = fichesOrdonnees(donneesLocales.getState(), genre);
    const lus = fiches.map(({ _id }) => _id);
    return ordonnerGestion({ genre, ids: deplacer(fiches, lus, id, pas) }, parId);
  });
