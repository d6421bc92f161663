import type { Collections } from "@/core/data/documents/collections";
import type { Paiement } from "@/core/data/documents/ventes";
import { indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import type { AdditionPayee } from "./additionPayee";
import { estCloturee, produitAcompteConserve } from "./commandes";
import { lignesActives } from "./etatsLignes";

/**
 * What insurers took on of an open bill beyond their rate of what is left of its articles: the client pays that, and it is a
 * credit to the insurer once the bill is closed. `commandes`: those of the bill, the main one first.
 */
export function surplusAssureurs(
  donnees: Collections,
  commandes: readonly string[],
  cout: AdditionPayee["cout"],
): { paiement: Paiement; montant: number }[] {
  const [principale = ""] = commandes;
  if (estCloturee(donnees, principale)) return [];
  const deCommandes = <D extends { commandeId: string }>(liste: readonly D[]) =>
    commandes.flatMap((id) => indexer(liste, "commandeId").get(id) ?? []);
  const parts = deCommandes(donnees.paiements).filter(({ tiersPayant }) => tiersPayant);
  if (!parts.length) return [];
  const lignes = lignesActives(donnees, principale);
  // The house keeps all that was paid of an order that was given up.
  if (lignes.some(({ produitId }) => produitId === produitAcompteConserve)) return [];
  return parts.flatMap((paiement) => {
    const { tiersPayant, clientId, creeLe } = paiement;
    const restes = lignes.filter((ligne) => ligne.creeLe <= creeLe);
    const part = Math.round(
      (sommeDe(restes, (ligne) => cout(ligne).montant) * (tiersPayant?.taux ?? 0)) / 100,
    );
    const rendu = deCommandes(donnees.retours).filter((retour) => retour.clientId === clientId);
    const montant = paiement.montant - sommeMontants(rendu) - part;
    return montant > 0 ? { paiement, montant } : [];
  });
}
