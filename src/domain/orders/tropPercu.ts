import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { indexer, sommeDe, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { commandePrincipale, groupeCommandes } from "./commandes";
import { idTropPercu, type LigneRetournable, renduSansArticle } from "./retours";
import { type ListesTotaux, totauxCommande } from "./totauxCommande";

type Listes = ListesTotaux & Pick<Collections, "retours">;

/**
 * What a bill was paid beyond its total and that wasn't given back: an article was cancelled after a first payment, two
 * tills out of touch settled the same bill, or a phone sent too much. `sauf`: a return that doesn't count.
 */
export function tropPercu(donnees: Listes, commandeId: string, sauf = ""): number {
  const { net, paye } = totauxCommande(donnees, commandeId);
  if (paye <= net) return 0;
  const parCommande = indexer(donnees.retours, "commandeId");
  const rendu = sommeDe(groupeCommandes(donnees, commandeId), (id) =>
    sommeDe(
      (parCommande.get(id) ?? []).filter(({ _id }) => _id !== sauf),
      renduSansArticle,
    ),
  );
  return Math.max(0, paye - net - rendu);
}

/** The same as one more line that a return can give back. */
export function tropPercuRetournable(
  donnees: Listes,
  commandeId: string,
  sauf: string,
): LigneRetournable | undefined {
  const prix = tropPercu(donnees, commandeId, sauf);
  if (!prix) return undefined;
  const ligne = { _id: idTropPercu(commandeId), commandeId, nom: traduire("Trop-perçu"), prix, qte: 1 };
  return { ligne: ligne as Ligne, vendue: 1, rendue: 0, possible: 1, prix };
}

export interface AdditionTropPayee {
  /** Main order. */
  commandeId: string;
  montant: number;
  /** Its latest payment among those given. */
  creeLe: string;
}

/** Bills that some payments, those of a till or of a day, brought beyond their total, oldest first. */
export function additionsTropPayees(donnees: Listes, paiements: readonly Paiement[]): AdditionTropPayee[] {
  const derniers = new Map<string, string>();
  for (const { commandeId, creeLe } of paiements) {
    const principale = commandePrincipale(donnees, commandeId);
    if ((derniers.get(principale) ?? "") < creeLe) derniers.set(principale, creeLe);
  }
  const additions = [...derniers].flatMap(([commandeId, creeLe]) => {
    const montant = tropPercu(donnees, commandeId);
    return montant ? { commandeId, montant, creeLe } : [];
  });
  return trierParDate(additions);
}
