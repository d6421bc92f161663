import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { lignesVendues, montantTaxeSejour, partTva } from "@/domain/orders/contenuTicket";
import { renduPourArticles, renduSansArticle } from "@/domain/orders/retours";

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

/** A bill that went on after it was settled has several tickets: each line left with the one that followed it. */
function lignesDuTicket({ lignes, tickets }: Collections, ticket: Ticket): readonly Ligne[] {
  const siennes = ticket.commandes.flatMap((id) => indexer(lignes, "commandeId").get(id) ?? AUCUN);
  const suite = (indexer(tickets, "commandeId").get(ticket.commandeId) ?? AUCUN).filter(
    ({ doublonDe }) => !doublonDe,
  );
  if (suite.length < 2) return siennes;
  return siennes.filter(
    ({ creeLe }) => (suite.find((suivant) => suivant.creeLe >= creeLe) ?? suite.at(-1)) === ticket,
  );
}

/**
 * Price of the articles that a till sold while a device out of touch cancelled them. It goes back as paid too much, which
 * takes nothing off the sales, unless the articles came back first.
 */
function vendusAnnules(
  { retours }: Collections,
  ticket: Ticket,
  actives: readonly Ligne[],
  annulees: readonly Ligne[],
): number {
  if (!annulees.length) return 0;
  const ids = new Set(annulees.map(({ _id }) => _id));
  const vendues = lignesVendues([...actives, ...annulees], ticket, []).filter(({ _id }) => ids.has(_id));
  if (!vendues.length) return 0;
  const rendues = ticket.commandes
    .flatMap((id) => indexer(retours, "commandeId").get(id) ?? AUCUN)
    .flatMap(({ lignes }) => lignes.filter(({ ligneId }) => ids.has(ligneId)));
  return Math.min(ticket.net, Math.max(0, sommeDe(vendues, montantLigne) - sommeDe(rendues, montantLigne)));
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
  const toutes = lignesDuTicket(donnees, ticket);
  const annulees = toutes.filter(({ _id }) => annulations.has(_id));
  const lignes = annulees.length ? toutes.filter(({ _id }) => !annulations.has(_id)) : toutes;
  const annule = vendusAnnules(donnees, ticket, lignes, annulees);
  const facture = ticket.tva ?? { taux: 0, ...partTva(ticket.net, 0, montantTaxeSejour(lignes)) };
  const enMoins = partTva(annule, facture.taux);
  const ventes = ticket.net - annule;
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
