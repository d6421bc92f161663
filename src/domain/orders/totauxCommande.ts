import type { Collections } from "@/core/data/documents/collections";
import { additionPayee } from "./additionPayee";
import { groupeCommandes } from "./commandes";
import { type CompteAddition, compteAddition, type PrixAddition } from "./compteAddition";

/** What a cart shows of a bill. */
export type TotauxCommande = PrixAddition & Pick<CompteAddition, "paye" | "reste">;

export function totauxCommande(donnees: Collections, commandeId: string): CompteAddition {
  const { brut, remise, net } = additionPayee(donnees, commandeId);
  return compteAddition(donnees, groupeCommandes(donnees, commandeId), { brut, remise, net });
}
