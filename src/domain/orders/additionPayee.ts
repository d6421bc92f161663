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
import {
  commandeParId,
  commandePrincipale,
  estCloturee,
  groupeCommandes,
  produitAcompteConserve,
} from "./commandes";
import type { PrixAddition } from "./compteAddition";
import { cleArticle, lignesActives, lignesGroupe } from "./etatsLignes";
import { lignesVendues } from "./lignesVendues";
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

type Article = Pick<Ligne, "_id" | "prix" | "qte">;
type Vendue = Article & Pick<Ligne, "commandeId"> & Partial<Pick<Ligne, "produitId">>;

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

const estArticle = ({ produitId }: Vendue) => produitId !== produitAcompteConserve;

/**
 * What a discount on a bill is for: the articles of the orders that it was given for, without what is added once they are
 * settled. A deposit that was kept costs what was kept.
 */
function porteeRemise(donnees: Collections, remise: Remise, vise = estArticle): RemisePortee<Vendue> {
  const { commandeId, montant, taux, creeLe } = remise;
  const lignes = remise.lignes ?? acompteDeduit(remise);
  if (lignes || remise.lot || remise.forfait) return lignes ? { montant, taux, lignes } : remise;
  const fin = indexer(donnees.clotures, "commandeId").get(commandeId)?.[0]?.creeLe;
  // Granted on a till that didn't know that the bill was settled, it is what it came to.
  if (fin && fin < creeLe) return { montant, vise };
  const avantFin = fin ? tenuesAvant(donnees, commandeId, fin) : () => true;
  // Older devices note the orders of a part alone: their sums are for the whole bill.
  const commandes = remise.commandes ?? (taux ? [commandeId] : undefined);
  const sienne = (ligne: Vendue) => !commandes || commandes.includes(ligne.commandeId);
  return { montant, taux, vise: (ligne) => vise(ligne) && sienne(ligne) && avantFin(ligne) };
}

export interface AdditionPayee extends PrixAddition {
  /** What money pays of a line: the units that no session of a package covers, and what they cost. */
  cout: (ligne: Article) => Cout;
  ecrites: readonly Remise[];
  lots: readonly RemiseLot[];
  /** What a discount takes off, and of which lines: a written one is known by its id. */
  prise: (remise: Remise | RemiseLot) => number;
  parts: (remise: Remise | RemiseLot) => ReadonlyMap<string, number>;
}

type Regle = (donnees: Collections, remise: Remise) => RemisePortee<Vendue>;

/**
 * How older devices read discounts: they took their part of a deposit that was kept; a part grew with its orders and a sum
 * was for the whole bill; before that, all of them were plain sums.
 */
const REGLES_ANCIENNES: readonly Regle[] = [
  (donnees, remise) => porteeRemise(donnees, remise, () => true),
  (donnees, { commandes, ...remise }) => {
    const sienne = remise.taux && commandes ? { ...remise, commandes } : remise;
    const portee = porteeRemise(donnees, sienne, () => true);
    return portee.taux ? { ...portee, montant: Number.POSITIVE_INFINITY } : portee;
  },
  (_donnees, { montant }) => ({ montant }),
];

/**
 * An older device may have settled a bill for something else: nothing more is owed of what its tickets have sold, and they
 * tell by which rule. What came later has no part in its discounts.
 */
function regleDesTickets(
  donnees: Collections,
  commandeId: string,
  addition: PrixAddition,
  chiffrer: (regle: Regle, lignes: readonly Vendue[]) => PrixAddition,
): Regle | undefined {
  const tickets = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId));
  if (!tickets.length) return undefined;
  const [brut, remise] = [sommeChamp(tickets, "brut"), sommeChamp(tickets, "remise")];
  const accordee = (prix: PrixAddition) => prix.brut === brut && prix.remise === remise;
  if (accordee(addition)) return undefined;
  const ids = new Set(tickets.flatMap((ticket) => lignesVendues(donnees, ticket)).map(({ _id }) => _id));
  const vendues = lignesActives(donnees, commandeId).filter(({ _id, parentId = _id }) => ids.has(parentId));
  const regle = [porteeRemise, ...REGLES_ANCIENNES].find((une) => accordee(chiffrer(une, vendues)));
  if (!regle || regle === porteeRemise) return undefined;
  return (listes, une) => {
    const { vise = () => true, ...portee } = regle(listes, une);
    return { ...portee, vise: (ligne) => ids.has(ligne._id) && vise(ligne) };
  };
}

const SANS_PART: ReadonlyMap<string, number> = new Map();
const coutPlein = (ligne: Article): Cout => ({ qte: ligne.qte, montant: montantLigne(ligne) });

/**
 * What each article of a bill costs its client, whatever discounts it has. `ajouts`: articles that are about to join the
 * order, with ids of their own.
 */
export function additionPayee(
  donnees: Collections,
  commandeId: string,
  ajouts: readonly ArticleEnLot[] = [],
): AdditionPayee {
  const actives = lignesActives(donnees, commandeId);
  const { ecrites, lots } = remisesCommande(donnees, commandeId, actives, ajouts);
  const toutes = ajouts.length ? [...actives, ...ajouts.map((ajout) => ({ commandeId, ...ajout }))] : actives;
  // Almost every bill ends here: thousands of them are added up.
  if (!ecrites.length && !lots.length) {
    const brut = sommeDe(toutes, montantLigne);
    const rien = { prise: () => 0, parts: () => SANS_PART };
    return { brut, remise: 0, net: Math.max(0, brut), cout: coutPlein, ecrites, lots, ...rien };
  }

  const chiffrer = (regle: Regle, lignes: readonly Vendue[]): AdditionPayee => {
    const brut = sommeDe(lignes, montantLigne);
    const portees = new Map<string | RemiseLot, RemisePortee<Vendue>>([
      ...lots.map((lot) => [lot, { montant: lot.montant, lot }] as const),
      ...trierParDate(ecrites).map((remise) => [remise._id, regle(donnees, remise)] as const),
    ]);
    const prix = prixPayes(lignes, [...portees.values()]);
    const net = Math.max(0, sommeMontants([...prix.lignes.values()]));
    const parts = (remise: Remise | RemiseLot) => {
      const sienne = portees.get("_id" in remise ? remise._id : remise);
      return (sienne && prix.remises.get(sienne)) ?? SANS_PART;
    };
    return {
      brut,
      remise: brut - net,
      net,
      cout: (ligne) => prix.lignes.get(ligne._id) ?? coutPlein(ligne),
      ecrites,
      lots,
      prise: (remise) => sommeDe([...parts(remise).values()], (part) => part),
      parts,
    };
  };
  const addition = chiffrer(porteeRemise, toutes);
  const ancienne = regleDesTickets(donnees, commandeId, addition, chiffrer);
  return ancienne ? chiffrer(ancienne, toutes) : addition;
}

/** Discounts as they turned out, each with what it took off its bill; what was granted when the device no longer has it. */
export function remisesPrises(donnees: Collections, remises: readonly Remise[]): Remise[] {
  const additions = new Map<string, AdditionPayee>();
  return remises.map((remise) => {
    const { commandeId } = remise;
    if (!commandeParId(donnees, commandeId)) return remise;
    const addition = additions.get(commandeId) ?? additionPayee(donnees, commandeId);
    additions.set(commandeId, addition);
    return { ...remise, montant: addition.prise(remise) };
  });
}
