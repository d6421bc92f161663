/*
 * Works out what a bill costs, what was paid and what is left, and words the payments for the
 * client. The totals chain three steps: price the bill, find what insurers bear in excess using
 * that price's costs, then settle both against the payments of the merged orders.
 */
import type { Collections } from "@/core/data/documents/collections";
import { indexer, sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { estArdoise } from "@/domain/payments/modesPaiement";
import { additionPayee } from "./additionPayee";
import { groupeCommandes } from "./commandes";
import { type CompteAddition, compteAddition, type PrixAddition } from "./compteAddition";
import { surplusAssureurs } from "./surplusAssureurs";

/** What a cart shows of a bill. */
export type TotauxCommande = PrixAddition & Pick<CompteAddition, "paye" | "reste">;

/** What was paid of a bill, as its client reads it: what was put on credit is still to be settled. */
export function lignesVersees(
  donnees: Collections,
  commandeId: string,
  paye: number,
): { libelle: string; montant: number; acquis: boolean }[] {
  const paiements = indexer(donnees.paiements, "commandeId");
  const surArdoise = groupeCommandes(donnees, commandeId)
    .flatMap((id) => paiements.get(id) ?? [])
    .filter(estArdoise);
  // Capped at `paye`, so that the paid part can't go negative when more was put on credit.
  const ardoise = Math.min(paye, sommeMontants(surArdoise));
  const verse = { libelle: traduire("Versé"), montant: paye - ardoise, acquis: true };
  if (!ardoise) return [verse];
  const due = { libelle: traduire("Mis sur ardoise"), montant: ardoise, acquis: false };
  return verse.montant > 0 ? [verse, due] : [due];
}

export function totauxCommande(donnees: Collections, commandeId: string): CompteAddition {
  const prix = additionPayee(donnees, commandeId);
  // `surplusAssureurs` reads the first order as the main one, so the order of this list matters.
  const commandes = groupeCommandes(donnees, commandeId);
  const surplus = sommeMontants(surplusAssureurs(donnees, commandes, prix.cout));
  return compteAddition(donnees, commandes, prix, surplus);
}
