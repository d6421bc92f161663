import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { Ligne, Remise } from "@/core/data/documents/ventes";
import { indexer, sommeChamp, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { remiseForfait } from "@/domain/offers/forfaits";
import {
  type ArticleEnLot,
  quantitesCouvertes,
  type RemiseLot,
  repartirPromosLot,
} from "@/domain/offers/promosLot";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { commandePrincipale, estCloturee, groupeCommandes } from "./commandes";
import type { PrixAddition } from "./compteAddition";
import { cleArticle, lignesActives, lignesGroupe } from "./etatsLignes";
import { type Cout, prixPayes, type RemisePortee } from "./prixPayes";

function remisesGroupe(donnees: Collections, commandeId: string): readonly Remise[] {
  const parCommande = indexer(donnees.remises, "commandeId");
  return groupeCommandes(donnees, commandeId).flatMap((id) => parCommande.get(id) ?? []);
}

/** A multi-buy falls when one of its lines is cancelled, and the sessions of a package with the lines that they paid. */
function remisesValides(
  donnees: Collections,
  remises: readonly Remise[],
  lignes: readonly Ligne[],
): Remise[] {
  const actives = new Set(lignes.map(({ _id }) => _id));
  return remises.flatMap((remise) => {
    if (remise.forfait) return remiseForfait(donnees, remise) ?? [];
    return !remise.lot || remise.lot.lignes.every(({ ligneId }) => actives.has(ligneId)) ? remise : [];
  });
}

/**
 * Multi-buy discounts that a bill has earned and that aren't written yet. `ajouts` are articles of the cart, not sent
 * yet, with ids of their own.
 */
export function remisesLot(
  donnees: Collections,
  commandeId: string,
  ajouts: readonly ArticleEnLot[] = [],
  lignes: readonly Ligne[] = lignesActives(donnees, commandeId),
): RemiseLot[] {
  const articles: ArticleEnLot[] = [...lignes, ...ajouts];
  if (!articles.some(({ promoLot }) => promoLot?.length)) return [];
  const ecrites = remisesGroupe(donnees, commandeId);
  const dejaEcrites = new Set(ecrites.map(({ lot }) => lot?.promotionId));
  const couvertes = quantitesCouvertes(remisesValides(donnees, ecrites, lignes));
  return repartirPromosLot(articles, couvertes).map((remise) =>
    dejaEcrites.has(remise.promotion._id) ? { ...remise, suite: true as const } : remise,
  );
}

/** Discounts of a bill: those written that still hold, and those computed until it is closed. */
export function remisesCommande(
  donnees: Collections,
  commandeId: string,
  lignes: readonly Ligne[] = lignesActives(donnees, commandeId),
  ajouts: readonly ArticleEnLot[] = [],
): { ecrites: Remise[]; lots: RemiseLot[] } {
  return {
    ecrites: remisesValides(donnees, remisesGroupe(donnees, commandeId), lignes),
    lots: estCloturee(donnees, commandePrincipale(donnees, commandeId))
      ? []
      : remisesLot(donnees, commandeId, ajouts, lignes),
  };
}

type Vendue = Pick<Ligne, "_id" | "prix" | "qte"> & Partial<Pick<Ligne, "commandeId">>;

/** Articles that a bill held when it was settled; a booking may have written one anew since. */
function tenuesAvant(donnees: Collections, commandeId: string, fin: string): (ligne: Vendue) => boolean {
  const annulees = indexer(donnees.annulations, "ligneId");
  const avant = lignesGroupe(donnees, commandeId).filter(({ creeLe }) => creeLe <= fin);
  const tenues = new Set(avant.map(({ _id }) => _id));
  const reprises = new Set(avant.filter(({ _id }) => annulees.has(_id)).map(cleArticle));
  return (ligne) => tenues.has(ligne._id) || reprises.has(cleArticle(ligne as Ligne));
}

/** A deposit that was kept and pays what is owed after all: older devices name its line in the id alone. */
function acompteDeduit({ _id, commandeId }: Remise): string[] | undefined {
  const prefixe = `remise:${cleId(commandeId)}:`;
  return _id.startsWith(prefixe) ? [`ligne:${_id.slice(prefixe.length)}`] : undefined;
}

/** What a discount on the whole bill is for: what is added until it is settled, but no bill that joins it. */
function porteeRemise(donnees: Collections, remise: Remise): RemisePortee<Vendue> {
  const { commandeId, commandes = [commandeId], montant, taux, creeLe } = remise;
  const lignes = remise.lignes ?? acompteDeduit(remise);
  if (lignes || remise.lot || remise.forfait) return lignes ? { montant, taux, lignes } : remise;
  const fin = indexer(donnees.clotures, "commandeId").get(commandeId)?.[0]?.creeLe;
  // Granted on a till that didn't know that the bill was settled, it is what it came to.
  if (fin && fin < creeLe) return { montant };
  const avantFin = fin ? tenuesAvant(donnees, commandeId, fin) : () => true;
  if (!taux) return { montant, vise: avantFin };
  return {
    montant,
    taux,
    vise: (ligne) => commandes.includes(ligne.commandeId ?? commandeId) && avantFin(ligne),
  };
}

export interface AdditionPayee extends PrixAddition {
  /** What money pays of a line: the units that no session of a package covers, and what they cost. */
  cout: (ligne: Vendue) => Cout;
  ecrites: readonly Remise[];
  lots: readonly RemiseLot[];
  /** What a discount takes off. */
  prise: (remise: Remise | RemiseLot) => number;
}

/**
 * Whether tickets have sold all that a bill holds with its discounts as plain sums, which come to something else: an older
 * device settled it so, and nothing more is owed.
 */
function regleeAutrement(
  donnees: Collections,
  commandeId: string,
  { brut, remise, ecrites }: AdditionPayee,
): boolean {
  const accordees = Math.min(brut, sommeMontants(ecrites));
  if (remise === accordees) return false;
  const tickets = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId));
  return sommeChamp(tickets, "brut") === brut && sommeChamp(tickets, "remise") === accordees;
}

const coutPlein = (ligne: Vendue): Cout => ({ qte: ligne.qte, montant: montantLigne(ligne) });

/**
 * What each article of a bill costs its client, whatever discounts it has. `ajouts`: articles that are about to join it, with
 * ids of their own.
 */
export function additionPayee(
  donnees: Collections,
  commandeId: string,
  ajouts: readonly ArticleEnLot[] = [],
): AdditionPayee {
  const actives = lignesActives(donnees, commandeId);
  const { ecrites, lots } = remisesCommande(donnees, commandeId, actives, ajouts);
  const lignes: readonly Vendue[] = ajouts.length ? [...actives, ...ajouts] : actives;
  const brut = sommeDe(lignes, montantLigne);
  // Almost every bill ends here: thousands of them are added up.
  if (!ecrites.length && !lots.length)
    return { brut, remise: 0, net: Math.max(0, brut), cout: coutPlein, ecrites, lots, prise: () => 0 };

  const chiffrer = (portee: (remise: Remise) => RemisePortee<Vendue>) => {
    const portees = new Map<Remise | RemiseLot, RemisePortee<Vendue>>([
      ...lots.map((lot) => [lot, { montant: lot.montant, lot }] as const),
      ...trierParDate(ecrites).map((remise) => [remise, portee(remise)] as const),
    ]);
    const prix = prixPayes(lignes, [...portees.values()]);
    const net = Math.max(0, sommeMontants([...prix.lignes.values()]));
    return {
      brut,
      remise: brut - net,
      net,
      cout: (ligne: Vendue) => prix.lignes.get(ligne._id) ?? coutPlein(ligne),
      ecrites,
      lots,
      prise: (remise: Remise | RemiseLot) => {
        const sienne = portees.get(remise);
        return (sienne && prix.remises.get(sienne)) ?? 0;
      },
    };
  };
  const addition = chiffrer((remise) => porteeRemise(donnees, remise));
  return regleeAutrement(donnees, commandeId, addition) ? chiffrer(({ montant }) => ({ montant })) : addition;
}

/** What to ask for the one article of a bill, so that it comes to some amount with the discounts that the bill has. */
export function brutPourNet(donnees: Collections, commandeId: string, net: number): number {
  const surTout = trierParDate(remisesCommande(donnees, commandeId).ecrites)
    .filter(({ lignes, lot, forfait }) => !lignes && !lot && !forfait)
    .map((remise) => porteeRemise(donnees, remise));
  return surTout.reduceRight(
    (prix, { taux, montant }) => (taux ? Math.round((prix * 100) / (100 - taux)) : prix + montant),
    net,
  );
}
