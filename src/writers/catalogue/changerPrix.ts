import type { Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import {
  type ChangementPrix,
  memesPrix,
  prixApresChangement,
  type Tarif,
} from "@/domain/catalogue/changementPrix";
import { creerSerie, type Serie } from "../serie";
import { changerProduitGestion } from "./gestionCatalogue";

export interface NouveauTarif {
  produit: Produit;
  tarif: Tarif;
}

/** The products that a change gives other prices. */
export const nouveauxTarifs = (produits: readonly Produit[], changement: ChangementPrix): NouveauTarif[] =>
  produits.flatMap((produit) => {
    const tarif = prixApresChangement(produit, changement);
    return memesPrix(produit, tarif) ? [] : { produit, tarif };
  });

const CLE_EN_COURS = CLES_TRAVAIL.prix;

type TarifNote = [id: string, avant: Tarif, apres: Tarif];

/**
 * Gives products the prices of this list, whatever else changes of them meanwhile. The list stays on the device until it
 * is forgotten: after a power cut, nobody could tell which half of the prices was changed.
 */
export function serieTarifs(tarifs: readonly NouveauTarif[], parId: IdPersonne): Serie<NouveauTarif> {
  const notes = tarifs.map(({ produit, tarif }): TarifNote => {
    const { prix, prixGros, unitesVente } = produit;
    return [produit._id, { prix, prixGros, unitesVente }, tarif];
  });
  const gardee = garderCle(CLE_EN_COURS, JSON.stringify(notes));
  return creerSerie(tarifs, async ({ produit, tarif }) => {
    await gardee;
    return changerProduitGestion(produit, tarif, parId);
  });
}

export const oublierTarifs = (): Promise<void> => garderCle(CLE_EN_COURS, null);

/** What a run that was cut short left at its old price. */
export function tarifsRestants(produits: readonly Produit[]): NouveauTarif[] {
  const notes = (lireJson(lireCle(CLE_EN_COURS)) ?? []) as TarifNote[];
  return notes.flatMap(([id, avant, tarif]) => {
    const produit = indexerParId(produits).get(id);
    return produit && memesPrix(produit, avant) ? { produit, tarif } : [];
  });
}
