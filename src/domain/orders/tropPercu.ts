import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { indexer, indexerParId, quantitesParLigne, sommeDe, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandePrincipale, groupeCommandes } from "./commandes";
import { cleArticle, idRetrait, lignesActives } from "./etatsLignes";
import { idTropPercu, type LigneRetournable } from "./retours";
import { totauxCommande } from "./totauxCommande";

/**
 * What a bill was paid beyond its total and that wasn't given back: an article was cancelled after a first payment, two
 * tills out of touch settled the same bill, or a phone sent too much.
 */
export function tropPercu(donnees: Collections, commandeId: string): number {
  // Of an old bill the device may keep its payments and only some of its lines.
  if (!indexerParId(donnees.commandes).has(commandeId)) return 0;
  const { net, paye } = totauxCommande(donnees, commandeId);
  return paye > net ? Math.max(0, paye - net - renduPuisAnnule(donnees, commandeId)) : 0;
}

/**
 * Articles given back at the till that a device out of touch had cancelled: their price is no longer due. One that a booking
 * took off its bill, not knowing that it was sold, may stand there again under another id: then it came back from there.
 */
export function renduPuisAnnule(donnees: Collections, commandeId: string): number {
  const annulees = indexer(donnees.annulations, "ligneId");
  const retours = indexer(donnees.retours, "commandeId");
  const rendues = groupeCommandes(donnees, commandeId)
    .flatMap((id) => retours.get(id) ?? [])
    .flatMap(({ lignes }) => lignes);
  const retirees = rendues.filter(({ ligneId }) => annulees.has(ligneId));
  if (!retirees.length) return 0;
  const quantites = quantitesParLigne(rendues);
  const connues = indexerParId(donnees.lignes);
  const parUnite = (ligne: Ligne) => cleArticle({ ...ligne, qte: 1 });
  const tenues = lignesActives(donnees, commandeId).map((ligne) => ({
    article: parUnite(ligne),
    reste: Math.max(0, ligne.qte - (quantites.get(ligne._id) ?? 0)),
  }));
  return sommeDe(retirees, (rendue) => {
    const ligne = connues.get(rendue.ligneId);
    const aLaMain = annulees.get(rendue.ligneId)?.some(({ _id }) => _id !== idRetrait(rendue.ligneId));
    let { qte } = rendue;
    for (const tenue of tenues) {
      if (!ligne || aLaMain || tenue.article !== parUnite(ligne)) continue;
      const suivie = Math.min(qte, tenue.reste);
      tenue.reste -= suivie;
      qte -= suivie;
    }
    return montantLigne({ ...rendue, qte });
  });
}

/** The same as one more line that a return can give back. */
export function tropPercuRetournable(donnees: Collections, commandeId: string): LigneRetournable | undefined {
  const prix = tropPercu(donnees, commandeId);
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
    const montant = tropPercu(donnees, commandeId);
    return montant ? { commandeId, montant, creeLe } : [];
  });
  return trierParDate(additions);
}
