/** What is an order's own on a bill that it may share with others: a table, a room, a game. */

import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { additionPayee } from "./additionPayee";
import { estCloturee, groupeCommandes } from "./commandes";
import { type TotauxCommande, totauxCommande } from "./totauxCommande";

export const estPartagee = (donnees: Collections, commandeId: string): boolean =>
  groupeCommandes(donnees, commandeId).length > 1;

/** Lines that count, without those of the other orders. */
export function lignesCommande({ lignes, annulations }: Collections, commandeId: string): Ligne[] {
  const annulees = indexer(annulations, "ligneId");
  return (indexer(lignes, "commandeId").get(commandeId) ?? []).filter(({ _id }) => !annulees.has(_id));
}

/** Paid on an order by itself: once it shares a bill, money is for all of it. */
export function versementsCommande(donnees: Collections, commandeId: string): readonly Paiement[] {
  const paiements = indexer(donnees.paiements, "commandeId").get(commandeId) ?? [];
  if (!estPartagee(donnees, commandeId)) return paiements;
  const reunions = (["commandeId", "dansCommandeId"] as const).flatMap(
    (champ) => indexer(donnees.fusions, champ).get(commandeId) ?? [],
  );
  return paiements.filter((paiement) => reunions.every(({ creeLe }) => paiement.creeLe <= creeLe));
}

/** What an order costs with its part of the discounts, and what is left to pay of it. */
export function partCommande(donnees: Collections, commandeId: string): TotauxCommande {
  const total = totauxCommande(donnees, commandeId);
  if (!estPartagee(donnees, commandeId)) return total;
  const { cout } = additionPayee(donnees, commandeId);
  const lignes = lignesCommande(donnees, commandeId);
  const brut = sommeDe(lignes, montantLigne);
  const net = sommeDe(lignes, (ligne) => cout(ligne).montant);
  const verse = sommeMontants(versementsCommande(donnees, commandeId));
  const reste = Math.min(total.reste, Math.max(0, net - verse));
  const paye = estCloturee(donnees, commandeId) ? net - reste : verse;
  return { brut, remise: brut - net, net, paye, reste };
}
