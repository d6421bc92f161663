import type { Collections } from "@/core/data/documents/collections";
import { commandeParId, estCloturee } from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import type { EtatTravail } from "./travaux";

export interface ComptesTravail {
  total: number;
  paye: number;
  reste: number;
  /** Its bill is closed, or so old that it has left the device: only the object is to be handed over. */
  regle: boolean;
}

/** What a job costs and what was paid of it, as its order says once it has one. */
export function comptesTravail(
  donnees: Collections,
  { commandeId, total }: Pick<EtatTravail, "commandeId" | "total">,
): ComptesTravail {
  if (!commandeId) return { total, paye: 0, reste: total, regle: false };
  if (!commandeParId(donnees, commandeId)) return { total, paye: total, reste: 0, regle: true };
  const { net, paye, reste } = totauxCommande(donnees, commandeId);
  return { total: net, paye, reste, regle: estCloturee(donnees, commandeId) };
}
