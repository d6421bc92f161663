import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { commandeParId, estCloturee } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { type EtatTravail, nomAvecQualite } from "./travaux";

export interface ComptesTravail {
  total: number;
  paye: number;
  reste: number;
  /** Paid beyond the total, to be given back. */
  tropPercu: number;
  /** Its bill is closed, or so old that it has left the device: only the object is to be handed over. */
  regle: boolean;
}

/** What a job costs and what was paid of it, as its order says once it has one. */
export function comptesTravail(
  donnees: Collections,
  { commandeId, total }: Pick<EtatTravail, "commandeId" | "total">,
): ComptesTravail {
  if (!commandeId) return { total, paye: 0, reste: total, tropPercu: 0, regle: false };
  if (!commandeParId(donnees, commandeId)) return { total, paye: total, reste: 0, tropPercu: 0, regle: true };
  const { net, paye, reste, enTrop: tropPercu } = totauxCommande(donnees, commandeId);
  return { total: net, paye, reste, tropPercu, regle: estCloturee(donnees, commandeId) };
}

/**
 * What a job sells, or would have sold: its order says it too, which another device, out of touch, may have closed before the
 * last change.
 */
export const lignesTravail = (
  donnees: Collections,
  { commandeId = "", lignes, rendu }: Pick<EtatTravail, "commandeId" | "lignes" | "rendu">,
): readonly Pick<Ligne, "nom" | "prix" | "qte">[] =>
  !rendu && commandeParId(donnees, commandeId)
    ? lignesActives(donnees, commandeId).filter(({ parentId }) => !parentId)
    : lignes.map((ligne) => ({ ...ligne, nom: nomAvecQualite(ligne) }));
