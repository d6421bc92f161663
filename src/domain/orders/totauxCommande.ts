import type { Collections } from "@/core/data/documents/collections";
import { indexer, sommeMontants } from "@/core/data/listes";
import { estArdoise } from "@/domain/payments/modesPaiement";
import { additionPayee } from "./additionPayee";
import { groupeCommandes } from "./commandes";
import { type CompteAddition, compteAddition, type PrixAddition } from "./compteAddition";
import { surplusAssureurs } from "./surplusAssureurs";

/** What a cart shows of a bill. */
export type TotauxCommande = PrixAddition & Pick<CompteAddition, "paye" | "reste">;

/** What of the payments of a bill its client still had to settle afterwards. */
export const misSurArdoise = (donnees: Collections, commandeId: string): number =>
  sommeMontants(
    groupeCommandes(donnees, commandeId)
      .flatMap((id) => indexer(donnees.paiements, "commandeId").get(id) ?? [])
      .filter(estArdoise),
  );

export function totauxCommande(donnees: Collections, commandeId: string): CompteAddition {
  const prix = additionPayee(donnees, commandeId);
  const commandes = groupeCommandes(donnees, commandeId);
  const surplus = sommeMontants(surplusAssureurs(donnees, commandes, prix.cout));
  return compteAddition(donnees, commandes, prix, surplus);
}
