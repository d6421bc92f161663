import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Remise } from "@/core/data/documents/ventes";
import { indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { forfaitTient } from "@/domain/offers/forfaits";
import {
  type ArticleEnLot,
  quantitesCouvertes,
  type RemiseLot,
  repartirPromosLot,
} from "@/domain/offers/promosLot";
import { commandePrincipale, estCloturee, groupeCommandes } from "./commandes";
import { type CompteAddition, compteAddition, type PrixAddition } from "./compteAddition";
import { lignesActives } from "./etatsLignes";

/** What a cart shows of a bill. */
export type TotauxCommande = PrixAddition & Pick<CompteAddition, "paye" | "reste">;

function remisesGroupe(donnees: Collections, commandeId: string): readonly Remise[] {
  const parCommande = indexer(donnees.remises, "commandeId");
  return groupeCommandes(donnees, commandeId).flatMap((id) => parCommande.get(id) ?? []);
}

/** A multi-buy or package discount falls when one of its lines is cancelled; one without lines always holds. */
function remisesValides(
  donnees: Collections,
  remises: readonly Remise[],
  lignes: readonly Ligne[],
): Remise[] {
  const actives = new Set(lignes.map(({ _id }) => _id));
  return remises.filter(
    (remise) =>
      (!remise.forfait || forfaitTient(donnees, remise)) &&
      ((remise.lot ?? remise.forfait)?.lignes ?? []).every(({ ligneId }) => actives.has(ligneId)),
  );
}

/**
 * Multi-buy discounts that a bill has earned and that aren't written yet. `ajouts` are articles of the cart, not sent
 * yet, with ids of their own.
 */
export function remisesLot(
  donnees: Collections,
  commandeId: string,
  ajouts: readonly ArticleEnLot[] = [],
  lignes: readonly Ligne[] = lignesActives(donnees, commandeId),
): RemiseLot[] {
  const articles: ArticleEnLot[] = [...lignes, ...ajouts];
  if (!articles.some(({ promoLot }) => promoLot?.length)) return [];
  const ecrites = remisesGroupe(donnees, commandeId);
  const dejaEcrites = new Set(ecrites.map(({ lot }) => lot?.promotionId));
  const couvertes = quantitesCouvertes(remisesValides(donnees, ecrites, lignes));
  return repartirPromosLot(articles, couvertes).map((remise) =>
    dejaEcrites.has(remise.promotion._id) ? { ...remise, suite: true as const } : remise,
  );
}

/** Discounts of a bill: those written that still hold, and those computed until it is closed. */
export function remisesCommande(
  donnees: Collections,
  commandeId: string,
  lignes: readonly Ligne[] = lignesActives(donnees, commandeId),
): { ecrites: Remise[]; lots: RemiseLot[] } {
  return {
    ecrites: remisesValides(donnees, remisesGroupe(donnees, commandeId), lignes),
    lots: estCloturee(donnees, commandePrincipale(donnees, commandeId))
      ? []
      : remisesLot(donnees, commandeId, [], lignes),
  };
}

/** What the articles of a bill cost, with its discounts. */
function prixAddition(donnees: Collections, commandeId: string): PrixAddition {
  const lignes = lignesActives(donnees, commandeId);
  const { ecrites, lots } = remisesCommande(donnees, commandeId, lignes);
  const brut = sommeDe(lignes, montantLigne);
  const remise = sommeMontants(ecrites) + sommeMontants(lots);
  return { brut, remise, net: Math.max(0, brut - remise) };
}

export const totauxCommande = (donnees: Collections, commandeId: string): CompteAddition =>
  compteAddition(donnees, groupeCommandes(donnees, commandeId), prixAddition(donnees, commandeId));
