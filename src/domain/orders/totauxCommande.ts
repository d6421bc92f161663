import type { Collections } from "@/core/data/documents/collections";
import { sommeMontants } from "@/core/data/listes";
import { additionPayee } from "./additionPayee";
import { groupeCommandes } from "./commandes";
import { type CompteAddition, compteAddition, type PrixAddition } from "./compteAddition";
import { surplusAssureurs } from "./surplusAssureurs";

/** What a cart shows of a bill. */
export type TotauxCommande = PrixAddition & Pick<CompteAddition, "paye" | "reste">;

export function totauxCommande(donnees: Collections, commandeId: string): CompteAddition {
  const prix = additionPayee(donnees, commandeId);
  const commandes = groupeCommandes(donnees, commandeId);
  const surplus = sommeMontants(surplusAssureurs(donnees, commandes, prix.cout));
  return compteAddition(donnees, commandes, prix, surplus);
}
