import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeChamp, sommeDe } from "@/core/data/listes";
import { plusTardif } from "@/core/settings/fuseaux";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { compositionMultipliee } from "@/domain/catalogue/options";
import { reprisDesVentes } from "@/domain/orders/compteAddition";
import { horsTaxes, montantTaxeSejour, partTva } from "@/domain/orders/contenuTicket";
import { lignesVendues, venduesAnnulees } from "@/domain/orders/lignesVendues";
import { partMarchandises } from "@/domain/orders/marchandises";
import { idRetourEntier, renduSansArticle } from "@/domain/orders/retours";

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

/** The lines that one of the tickets of a bill sold: a cancelled one only where none stands that is like it. */
function lignesDuTicket(donnees: Collections, ticket: Ticket, suite: readonly Ticket[]): readonly Ligne[] {
  const { lignes, annulations } = donnees;
  const annulees = indexer(annulations, "ligneId");
  const siennes = ticket.commandes.flatMap((id) => indexer(lignes, "commandeId").get(id) ?? AUCUN);
  const tenues = siennes.filter(({ _id }) => !annulees.has(_id));
  if (!siennes.length || (suite.length < 2 && sommeDe(tenues, montantLigne) === ticket.brut)) return tenues;
  const vendues = new Map(lignesVendues(donnees, ticket).map(({ _id, qte }) => [_id, qte]));
  return siennes.flatMap((ligne) => {
    const { _id, qte } = indexerParId(lignes).get(ligne.parentId ?? "") ?? ligne;
    const part = (vendues.get(_id) ?? 0) / qte;
    if (!part) return [];
    return part === 1
      ? ligne
      : { ...ligne, qte: ligne.qte * part, conso: compositionMultipliee(ligne.conso ?? [], part) };
  });
}

type Article = Pick<Ligne, "prix" | "qte"> & Partial<Pick<Ligne, "produitId" | "conso">>;

const taxeDe = ({ produitId = "", prix, qte }: Article) => montantTaxeSejour([{ produitId, prix, qte }]);

/** Part of an amount without VAT that is goods, as older tickets told it: by the main lines alone, at their full prices. */
function anciennePart(ht: number, lignes: readonly Article[]): number {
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

/** What one ticket sold, and the lines that left with it, but for those cancelled since. */
export function venteTicket(
  donnees: Collections,
  ticket: Ticket,
): Vente & {
  lignes: readonly Ligne[];
} {
  const suite = ticketsMemeAddition(donnees, ticket);
  const vendues = lignesDuTicket(donnees, ticket, suite);
  const { net: ventes } = ticket;
  const { ht, montant: tva } = horsTaxes(ticket, vendues);
  const marchandises = ticket.marchandises ?? anciennePart(ht, vendues);
  const annulees = indexer(donnees.annulations, "ligneId");
  const lignes = vendues.filter(({ _id }) => !annulees.has(_id));
  return { ventes, ht, tva, taxeSejour: ventes - ht - tva, marchandises, lignes };
}

const rangRetour = ({ creeLe, _id }: Retour) => `${creeLe} ${_id}`;

/** What a return took back of the sales. `taux`: the present VAT rate in percent, for a ticket that this device no longer has. */
export function venteRendue(donnees: Collections, retour: Retour, taux: number): Vente {
  const vendues = indexerParId(donnees.lignes);
  const articlesDe = ({ lignes }: Retour) =>
    lignes
      .filter((ligne) => !renduSansArticle({ lignes: [ligne] }))
      .map(({ ligneId, prix, qte }) => ({ ligneId, article: { ...vendues.get(ligneId), prix, qte } }));
  const ticket = indexerParId(donnees.tickets).get(retour.ticketId);
  const reprise = (un: Retour) => {
    const ventes = reprisDesVentes(donnees).get(un._id) ?? 0;
    const taxes = sommeDe(articlesDe(un), ({ article }) => taxeDe(article));
    return { ventes, taxeSejour: Math.min(ventes, taxes) };
  };
  const { ventes, taxeSejour } = reprise(retour);
  const siens = (ticket && indexer(donnees.retours, "ticketId").get(ticket._id)) ?? AUCUN;
  const anterieures = siens.filter((un) => rangRetour(un) < rangRetour(retour)).map(reprise);
  const jusqua = (reprises: readonly ReturnType<typeof reprise>[]) =>
    partTva(
      sommeChamp(reprises, "ventes"),
      ticket ? (ticket.tva?.taux ?? 0) : taux,
      sommeChamp(reprises, "taxeSejour"),
    );
  // Brought back one by one, the articles of a ticket give back the tax that it bore, to the franc.
  const [avant, apres] = [jusqua(anterieures), jusqua([...anterieures, { ventes, taxeSejour }])];
  const [ht, tva] = [apres.ht - avant.ht, apres.montant - avant.montant];
  // An insurer's part is for the articles that came back with the client's.
  const entier = indexerParId(donnees.retours).get(idRetourEntier(retour._id)) ?? retour;
  const articles = articlesDe(entier);
  const marchandises = (): number => {
    if (ticket?.marchandises === undefined)
      return anciennePart(
        ht,
        articles.map(({ article }) => article),
      );
    // Articles of which the money comes back alone: a device that didn't know of their ticket has cancelled them.
    const annulees = () => venduesAnnulees(donnees, ticket, plusTardif(ticket.creeLe, retour.creeLe));
    const payes = articles.length
      ? articles.map(({ ligneId, article }) => ({
          ligne: vendues.get(ligneId),
          montant: montantLigne(article),
        }))
      : annulees().map((ligne) => ({ ligne, montant: montantLigne(ligne) }));
    // What was paid too much of the others is goods and services alike.
    return payes.length
      ? partMarchandises(donnees, ht, payes)
      : Math.round((ht * ticket.marchandises) / Math.max(1, horsTaxes(ticket, []).ht));
  };
  return { ventes, ht, tva, taxeSejour, marchandises: marchandises() };
}
