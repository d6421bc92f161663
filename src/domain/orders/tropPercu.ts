import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { commandePrincipale } from "./commandes";
import { idTropPercu, type LigneRetournable } from "./retours";
import { totauxCommande } from "./totauxCommande";

/** What a bill was paid beyond its total, as one more line that a return can give back. */
export function tropPercuRetournable(donnees: Collections, commandeId: string): LigneRetournable | undefined {
  const { enTrop: prix } = totauxCommande(donnees, commandeId);
  if (!prix) return undefined;
  const nom: string = traduire("Trop-perçu");
  const ligne = { _id: idTropPercu(commandeId), commandeId, nom, prix, qte: 1 };
  return { ligne: ligne as Ligne, vendue: 1, rendue: 0, possible: 1, paye: { qte: 1, montant: prix }, prix };
}

export interface AdditionTropPayee {
  /** Main order. */
  commandeId: string;
  montant: number;
  /** Its latest payment among those given. */
  creeLe: string;
}

/** Bills that some payments, those of a till or of a day, brought beyond their total, oldest first. */
export function additionsTropPayees(
  donnees: Collections,
  paiements: readonly Paiement[],
): AdditionTropPayee[] {
  const derniers = new Map<string, string>();
  for (const { commandeId, creeLe } of paiements) {
    const principale = commandePrincipale(donnees, commandeId);
    if ((derniers.get(principale) ?? "") < creeLe) derniers.set(principale, creeLe);
  }
  const additions = [...derniers].flatMap(([commandeId, creeLe]) => {
    const { enTrop: montant } = totauxCommande(donnees, commandeId);
    return montant ? { commandeId, montant, creeLe } : [];
  });
  return trierParDate(additions);
}
