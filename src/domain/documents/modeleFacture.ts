/*
 * Turns a sale's ticket into the content of an A4 invoice. Payments are first split into money
 * received and tabs, which gives the amount paid and the amount due. These two then decide the
 * closing total rows, the payment instructions and the "paid" stamp, so the three can't contradict
 * each other. Blocks, columns and rows come from the shared A4 document helpers, and amounts go
 * through one formatter bound to the issuer's currency.
 */
import type { PaiementTicket, Ticket } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontantDevise } from "@/core/settings/montants";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { montantLigneTicket } from "@/domain/orders/contenuTicket";
import { libelleReglement } from "@/domain/payments/modesPaiement";
import { arreteEnLettres } from "./arreteEnLettres";
import {
  blocClient,
  blocEmetteur,
  type ClientDocument,
  colonnesDocument,
  type DocumentA4,
  habillageDocument,
  infoDate,
  instructionsPaiement,
  lignesArticles,
  lignesTotaux,
} from "./documentA4";

interface Facture {
  emetteur: Reglages;
  ticket: Ticket;
  client: ClientDocument;
  /**
   * When empty or absent, the invoice has no subject line.
   */
  objet?: string;
}

/** Money has come in: also what a prepaid card or a deposit brought earlier, which the till counts with the tabs. */
const estRegle = ({ mode, prepaye }: PaiementTicket): boolean => mode !== "ardoise" || !!prepaye;

/** The A4 invoice of a sale: what its ticket says, in the client's name. */
export function modeleFacture({ emetteur, ticket, client, objet }: Facture): DocumentA4 {
  const { numero, net, creeLe } = ticket;
  const { fiscalite, documents, monnaie } = emetteur;
  const montant = (somme: number) => formaterMontantDevise(somme, monnaie);
  const reglements = ticket.paiements.filter(estRegle);
  const regle = sommeDe(reglements, (paiement) => paiement.montant);
  // Worked out from the net, not from the tab payments: with 5000 in cash on 10 003, 5003 is due.
  // A ticket without payments owes its whole net, and one paid beyond its net owes 0.
  const reste = Math.max(0, net - regle);
  // The payment rows are pushed onto this same array, so they follow the totals in print.
  const totaux = lignesTotaux(ticket, montant);
  for (const { mode, libelle, montant: somme } of reglements)
    totaux.push({
      libelle: traduire("Réglé · {mode}", { mode: libelleReglement({ libelle, mode }) }),
      valeur: montant(somme),
    });
  // With nothing received, neither row is added: the total already says what is due.
  if (regle > 0)
    totaux.push(
      reste > 0
        ? { libelle: traduire("Reste dû"), valeur: montant(reste) }
        : { libelle: traduire("Acquittée"), valeur: "✓" },
    );
  const arrete = arreteEnLettres("facture", net, monnaie);
  const paiement = reste > 0 ? instructionsPaiement(documents) : [];
  // Optional parts are spread in under a condition, so that their key is absent when there is
  // nothing to print. The stamp also needs a payment: a ticket with a net of 0 and none gets no
  // stamp.
  return {
    nomFichier: traduire("Facture {numero}", { numero }),
    emetteur: blocEmetteur(emetteur),
    ...habillageDocument(emetteur, 1),
    titre: traduire("FACTURE"),
    numero: traduire("N° {numero}", { numero }),
    infos: [infoDate(creeLe, emetteur)],
    client: blocClient(client, emetteur),
    ...(objet && { objet: traduire("Objet : {objet}", { objet }) }),
    colonnes: colonnesDocument(),
    lignes: lignesArticles(
      ticket.lignes.map((ligne) => ({ ...ligne, montant: montantLigneTicket(ligne) })),
      montant,
    ),
    totaux,
    ...(arrete && { arrete }),
    ...(paiement.length > 0 && { paiement }),
    ...(fiscalite.mention && { mentions: fiscalite.mention }),
    signatures: [traduire("Le client"), traduire("Pour {etablissement}", { etablissement: emetteur.nom })],
    ...(regle > 0 && reste === 0 && { tampon: { texte: traduire("PAYÉE"), ton: "succes" } }),
  };
}
