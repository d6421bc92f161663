import type { Collections } from "@/core/data/documents/collections";
import type { Paiement } from "@/core/data/documents/ventes";
import { indexer, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { renduSansArticle } from "@/domain/orders/retours";
import { estArdoise, libelleReglement } from "@/domain/payments/modesPaiement";
import type { VersementRecu } from "./ticketsReservation";

/**
 * What was paid on some orders, and what was given back of it, the oldest first. `nouveaux`: payments just recorded, which the
 * store may not show yet.
 */
export function versementsAddition(
  donnees: Collections,
  commandes: readonly string[],
  nouveaux: readonly Paiement[] = [],
): VersementRecu[] {
  const connus = commandes.flatMap((id) => indexer(donnees.paiements, "commandeId").get(id) ?? []);
  const paiements = new Map([...connus, ...nouveaux].map((paiement) => [paiement._id, paiement]));
  const retours = commandes.flatMap((id) => indexer(donnees.retours, "commandeId").get(id) ?? []);
  return trierParDate([...paiements.values(), ...retours]).flatMap((fait) => {
    const { creeLe: date } = fait;
    if (fait.type === "paiement")
      return { date, mode: libelleReglement(fait), montant: fait.montant, ardoise: estArdoise(fait) };
    const rendu = renduSansArticle(fait);
    return rendu ? { date, mode: traduire("Rendu au client"), montant: -rendu } : [];
  });
}
