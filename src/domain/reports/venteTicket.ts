import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { montantTaxeSejour, partTva } from "@/domain/orders/contenuTicket";
import { renduPourArticles, renduSansArticle } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { renduPuisAnnule } from "@/domain/orders/tropPercu";

/** An amount of sales, and what it is made of. */
export interface Vente {
  /** VAT and tourist tax included. */
  ventes: number;
  /** Without them. */
  ht: number;
  tva: number;
  taxeSejour: number;
  /** Part of `ht` that left the stock; the rest is services. */
  marchandises: number;
}

const AUCUN: readonly never[] = [];

/** A bill that went on after it was settled has several tickets. */
const ticketsMemeAddition = ({ tickets }: Collections, { commandeId }: Ticket): readonly Ticket[] =>
  (indexer(tickets, "commandeId").get(commandeId) ?? AUCUN).filter(({ doublonDe }) => !doublonDe);

/** Each line left with the ticket that followed it. */
function lignesDuTicket({ lignes }: Collections, ticket: Ticket, suite: readonly Ticket[]): readonly Ligne[] {
  const siennes = ticket.commandes.flatMap((id) => indexer(lignes, "commandeId").get(id) ?? AUCUN);
  if (suite.length < 2) return siennes;
  return siennes.filter(
    ({ creeLe }) => (suite.find((suivant) => suivant.creeLe >= creeLe) ?? suite.at(-1)) === ticket,
  );
}

/**
 * What tills sold of a bill beyond what it came to: a device out of touch had cancelled articles, lowered the price, or sold
 * the same. It goes back as paid too much, which takes nothing off the sales, and so comes off the last tickets.
 */
function venduEnTrop(donnees: Collections, ticket: Ticket, suite: readonly Ticket[]): number {
  const { commandeId, net } = ticket;
  // Of an old bill the device may keep its tickets alone.
  if (!indexerParId(donnees.commandes).has(commandeId)) return 0;
  const suivants = suite.slice(suite.indexOf(ticket) + 1);
  const enTrop =
    sommeDe(suite, (un) => un.net) -
    totauxCommande(donnees, commandeId).net -
    renduPuisAnnule(donnees, commandeId) -
    sommeDe(suivants, (un) => un.net);
  return Math.min(net, Math.max(0, enTrop));
}

type Article = Pick<Ligne, "prix" | "qte"> & Partial<Pick<Ligne, "produitId" | "conso">>;

const taxeDe = ({ produitId = "", prix, qte }: Article) => montantTaxeSejour([{ produitId, prix, qte }]);

/** Part of an amount without VAT that is goods: discounts are spread over goods and services alike. */
function partMarchandises(ht: number, lignes: readonly Article[]): number {
  let [marchandises, total] = [0, 0];
  for (const ligne of lignes) {
    if (taxeDe(ligne)) continue;
    const montant = montantLigne(ligne);
    total += montant;
    // What is known of an article no more is most likely goods.
    if (!ligne.produitId || ligne.conso?.length) marchandises += montant;
  }
  return total > 0 ? Math.round((ht * marchandises) / total) : ht;
}

/** What one ticket sold, and the lines that left with it. */
export function venteTicket(
  donnees: Collections,
  ticket: Ticket,
): Vente & {
  lignes: readonly Ligne[];
} {
  const annulations = indexer(donnees.annulations, "ligneId");
  const suite = ticketsMemeAddition(donnees, ticket);
  const lignes = lignesDuTicket(donnees, ticket, suite).filter(({ _id }) => !annulations.has(_id));
  const enTrop = venduEnTrop(donnees, ticket, suite);
  const facture = ticket.tva ?? { taux: 0, ...partTva(ticket.net, 0, montantTaxeSejour(lignes)) };
  const enMoins = partTva(enTrop, facture.taux);
  const ventes = ticket.net - enTrop;
  const ht = facture.ht - enMoins.ht;
  const tva = facture.montant - enMoins.montant;
  const marchandises = partMarchandises(ht, lignes);
  return { ventes, ht, tva, taxeSejour: ventes - ht - tva, marchandises, lignes };
}

/**
 * What a return took back of the sales: neither a deposit nor money paid beyond a bill was ever sold. `taux`: the present
 * VAT rate in percent, for a ticket that this device no longer has.
 */
export function venteRendue({ tickets, lignes }: Collections, retour: Retour, taux: number): Vente {
  const vendues = indexerParId(lignes);
  const rendues = retour.lignes
    .filter((ligne) => !renduSansArticle({ lignes: [ligne] }))
    .map(({ ligneId, prix, qte }): Article => ({ ...vendues.get(ligneId), prix, qte }));
  const ticket = indexerParId(tickets).get(retour.ticketId);
  const ventes = renduPourArticles(retour);
  const taxeSejour = Math.min(ventes, sommeDe(rendues, taxeDe));
  const { ht, montant: tva } = partTva(ventes, ticket ? (ticket.tva?.taux ?? 0) : taux, taxeSejour);
  return { ventes, ht, tva, taxeSejour, marchandises: partMarchandises(ht, rendues) };
}
