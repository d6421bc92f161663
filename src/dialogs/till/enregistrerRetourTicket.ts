import type { Collections } from "@/core/data/documents/collections";
import { cleId, type IdDe, type NumeroSerie } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Fidelite, Ligne, Retour, Ticket } from "@/core/data/documents/ventes";
import {
  indexer,
  indexerParId,
  quantitesParLigne,
  sommeChamp,
  sommeDe,
  sommeMontants,
} from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { comptesClients } from "@/domain/customers/comptesClients";
import { pointsARendre, pointsARetirer } from "@/domain/offers/fidelite";
import { valeurUtilisee } from "@/domain/offers/forfaits";
import { additionPayee } from "@/domain/orders/additionPayee";
import { groupeCommandes } from "@/domain/orders/commandes";
import { reprisDesVentes } from "@/domain/orders/compteAddition";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { lignesVendues } from "@/domain/orders/lignesVendues";
import { type Cout, prixPart } from "@/domain/orders/prixPayes";
import {
  consommationRetour,
  estPartDe,
  fondsRemboursables,
  idTropPercu,
  type LigneRetournable,
  lignesRetournables,
  montantRemboursable,
  montantRendu,
  montantRetour,
  partsAssureurs,
  type Rendue,
  rendSeance,
} from "@/domain/orders/retours";
import { tropPercuRetournable } from "@/domain/orders/tropPercu";
import type { CanalMobile } from "@/domain/payments/canaux";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { lotsRendus } from "@/domain/stock/retoursStock";
import { normaliserSerie } from "@/domain/stock/series";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { refusSansTelephone } from "@/domain/till/comptageTiroir";
import { enregistrerFidelite } from "@/writers/orders/paiements";
import { enregistrerRetours } from "@/writers/till/caisse";
import { refusTiroir } from "./especes";

/** What the cashier chose in the return dialog. */
export interface SaisieRetour {
  /** By line, for those without serial numbers. */
  quantites: Readonly<Record<string, number>>;
  /** Normalised numbers given back, by line. */
  series: Readonly<Record<string, readonly string[]>>;
  mode: Retour["mode"];
  operateur?: CanalMobile;
  /** Who receives a credit note. */
  clientId: string;
  remettreEnStock: boolean;
}

const nomClient = (donnees: Collections, id: string) =>
  comptesClients(donnees).get(id)?.client.nom ?? traduire("Client");

/** Orders of the whole bill: those of the ticket, and what a device out of touch had joined to them. */
const commandesAddition = (donnees: Collections, { commandes, commandeId }: Ticket): string[] => [
  ...new Set([...commandes, ...groupeCommandes(donnees, commandeId)]),
];

/** Payments of the whole bill, which may have other tickets. */
const paiementsTicket = (donnees: Collections, ticket: Ticket) =>
  commandesAddition(donnees, ticket).flatMap((id) => indexer(donnees.paiements, "commandeId").get(id) ?? []);

/** Client on whose tab the ticket was put; an insurer isn't one. */
export const clientArdoise = (donnees: Collections, ticket: Ticket): string | undefined =>
  paiementsTicket(donnees, ticket).find(
    ({ mode, clientId, tiersPayant }) => mode === "ardoise" && clientId && !tiersPayant,
  )?.clientId;

/**
 * What a ticket can still give back: the articles that it sold, with the money of the whole bill. `idRetour` is the
 * return being made: an earlier try of it doesn't count.
 */
export function retourPossible(donnees: Collections, ticket: Ticket, idRetour: string) {
  const addition = commandesAddition(donnees, ticket);
  const lignes = ticket.commandes
    .flatMap((id) => indexer(donnees.lignes, "commandeId").get(id) ?? [])
    .filter(({ _id }) => etatLigne(donnees, _id) !== "annulee");
  const autres = ticketsAddition(donnees.tickets, addition).filter(({ _id }) => _id !== ticket._id);
  const deAddition = addition
    .flatMap((id) => indexer(donnees.retours, "commandeId").get(id) ?? [])
    .filter((retour) => retour._id !== idRetour && !estPartDe(retour, idRetour));
  const retours = deAddition.filter(({ ticketId }) => ticketId === ticket._id);
  const rendus = new Set(
    retours.flatMap(({ series = [] }) => series.map(({ numero }) => normaliserSerie(numero))),
  );
  const enTrop = tropPercuRetournable(donnees, ticket.commandeId);
  const vendues = lignesVendues(donnees, ticket).filter(({ _id }) => etatLigne(donnees, _id) !== "annulee");
  const articles = lignesRetournables(ticket, vendues, coutsVendus(donnees, ticket), retours);
  const retournables = enTrop ? [enTrop, ...articles] : articles;
  const fonds = fondsAddition(donnees, [ticket, ...autres], deAddition);
  return { ticket, lignes, retours, deAddition, rendus, retournables, fonds };
}

/** Points that were spent on a bill and come back with `rendues`, after what had come back before. */
function pointsRendus(
  donnees: Collections,
  { ticket, deAddition }: RetourPossible,
  rendues: readonly Rendue[],
) {
  const parId = indexerParId(donnees.lignes);
  const vendue = (ligneId: string) => parId.get(ligneId)?.qte ?? 1;
  const articles = rendues.map(({ ligne: { _id }, qte }) => ({ ligneId: _id, qte, vendue: vendue(_id) }));
  const avant = deAddition.flatMap(({ lignes }) => lignes);
  return pointsARendre(
    donnees.fidelites,
    additionPayee(donnees, ticket.commandeId),
    articles,
    (ligneId, premiers) => {
      const rendu = quantitesParLigne([...avant, ...premiers]).get(ligneId) ?? 0;
      return Math.max(0, 1 - rendu / vendue(ligneId));
    },
  );
}

/** What was paid of the lines that a ticket sold, some of them in part; of a package, what its used sessions leave. */
function coutsVendus(donnees: Collections, { commandeId }: Ticket) {
  const { cout } = additionPayee(donnees, commandeId);
  const parId = indexerParId(donnees.lignes);
  return (vendue: Ligne): Cout => {
    const toute = cout(parId.get(vendue._id) ?? vendue);
    const montant = prixPart(toute, vendue.qte);
    const utilise = valeurUtilisee(donnees, vendue) / Math.max(1, montantLigne(vendue));
    return { qte: Math.min(toute.qte, vendue.qte), montant: Math.round(montant * (1 - utilise)) };
  };
}

export type RetourPossible = ReturnType<typeof retourPossible>;

const seriesChoisies = ({ series = [], _id }: Ligne, saisie: SaisieRetour): NumeroSerie[] =>
  series.filter(({ numero }) => saisie.series[_id]?.includes(normaliserSerie(numero)));

export const quantiteRendue = ({ ligne }: Pick<LigneRetournable, "ligne">, saisie: SaisieRetour): number =>
  ligne.series?.length ? seriesChoisies(ligne, saisie).length : (saisie.quantites[ligne._id] ?? 0);

/** The chosen lines, their amount, and what of it goes back to insurers or to the client. */
export function chiffrerRetour(
  { ticket, retournables, retours, fonds }: RetourPossible,
  saisie: SaisieRetour,
) {
  const rendues = retournables
    .map((retournable) => ({ ...retournable, qte: quantiteRendue(retournable, saisie) }))
    .filter(({ qte }) => qte > 0);
  // An article cancelled since the sale comes back at its full price, the discount with it: the others bear the rest.
  const paye = fonds.argent + sommeDe([...fonds.avoirs.values()], (part) => Math.max(0, part));
  const montant = Math.min(paye, montantRetour(ticket, rendues, retours));
  const sansArticle = rendues.find(estTropPercu)?.prix ?? 0;
  const assureurs = partsAssureurs(
    fonds,
    { articles: montant - sansArticle, sansArticle },
    retournables.find(estTropPercu)?.prix ?? 0,
  );
  const auClient = montant - sommeMontants(assureurs);
  return { rendues, montant, assureurs, auClient, enTrop: sansArticle - sommeChamp(assureurs, "enTrop") };
}

const estTropPercu = ({ ligne }: LigneRetournable) => ligne._id === idTropPercu(ligne.commandeId);

const ligneRendue = (rendue: Rendue) => {
  const { _id: ligneId, nom, poids, mesure } = rendue.ligne;
  const { qte } = rendue;
  return { ligneId, nom, qte, prix: Math.round(montantRendu(rendue) / qte), poids, mesure };
};

/** Money and client accounts that paid for the tickets of a bill, less what was given back. */
function fondsAddition(
  donnees: Collections,
  tickets: readonly [Ticket, ...Ticket[]],
  retours: readonly Retour[],
) {
  const paiements = paiementsTicket(donnees, tickets[0]);
  // Payments older than this device's history stand on the tickets alone.
  const anciens = sommeDe(tickets, (ticket) => sommeMontants(ticket.paiements)) - sommeMontants(paiements);
  return fondsRemboursables(
    anciens > 0 ? [...paiements, { mode: "especes", montant: anciens }] : paiements,
    retours,
  );
}

/** Why a return can't be recorded, or nothing. */
export function refusRetour(
  donnees: Collections,
  ticket: Ticket,
  saisie: SaisieRetour,
  { parId: utilisateurId, id }: { parId: IdPersonne; id: string },
): string | undefined {
  // Recorded by an earlier try, which only has to be completed.
  if (indexerParId(donnees.retours).has(id)) return;
  const possible = retourPossible(donnees, ticket, id);
  const { rendues, montant, auClient } = chiffrerRetour(possible, saisie);
  const deja = rendues.find(
    ({ ligne, qte, possible: reste }) =>
      qte > reste ||
      seriesChoisies(ligne, saisie).some(({ numero }) => possible.rendus.has(normaliserSerie(numero))),
  );
  if (deja) return traduire("{article} : déjà rendu à une autre caisse.", { article: deja.ligne.nom });
  const { mode, clientId, operateur } = saisie;
  const { fonds } = possible;
  const limite = montantRemboursable(fonds, mode, clientId);
  if (auClient > limite) {
    const parts = [...fonds.avoirs].filter(([, part]) => part > 0);
    const payeurs = parts.map(([payeur, part]) => `${nomClient(donnees, payeur)} ${formaterMontant(part)}`);
    return mode === "avoir"
      ? traduire(
          "Au plus {montant} en avoir à ce client : le reste revient à ceux qui ont payé ({payeurs}).",
          {
            montant: formaterMontant(limite),
            payeurs: payeurs.join(", ") || formaterMontant(fonds.argent),
          },
        )
      : traduire(
          "Au plus {montant} en argent : le reste a été payé sur un compte client ({payeurs}), rendez-le en avoir.",
          { montant: formaterMontant(limite), payeurs: payeurs.join(", ") },
        );
  }
  const sansArgent = () => rendues.some(rendSeance) || pointsRendus(donnees, possible, rendues).size > 0;
  if (!rendues.length || (montant <= 0 && !sansArgent())) return traduire("Choisissez les articles rendus.");
  if (!auClient) return;
  if (mode === "avoir") return clientId ? undefined : traduire("Choisissez le client qui reçoit l’avoir.");

  return refusRemboursement(
    donnees,
    utilisateurId,
    { montant: auClient, mode, operateur },
    {
      sansCaisse: traduire("Ouvrez votre caisse pour rembourser, ou faites un avoir."),
      sansEspeces: traduire("Le tiroir ne contient pas assez d’espèces : faites un avoir ou un autre mode."),
    },
  );
}

/** Why money can't be given back from a person's till, or nothing. What it says names another way. */
export function refusRemboursement(
  donnees: Collections,
  parId: IdPersonne,
  { montant, mode, operateur }: Pick<Retour, "montant" | "mode" | "operateur">,
  { sansCaisse, sansEspeces }: { sansCaisse: string; sansEspeces: string },
): string | undefined {
  const session = sessionOuverte(donnees, parId);
  const sorti = mode === "especes" ? montant : 0;
  const refus = refusTiroir(donnees, session, sorti, { sansCaisse, insuffisant: () => sansEspeces });
  return refus ?? refusSansTelephone({ mode, operateur }, session ? [session] : []);
}

/**
 * Records a return, takes back the points that its part of the sale had earned, and gives back those that were spent on it. A
 * second try completes the first.
 */
export async function enregistrerRetourTicket(
  donnees: Collections,
  ticket: Ticket,
  saisie: SaisieRetour,
  {
    id,
    motif,
    parId,
    valideParId,
  }: { id: IdDe<"retour">; motif: string; parId: IdPersonne; valideParId: IdPersonne },
): Promise<{ retour: Retour; points: { repris: number; rendus: number } }> {
  const possible = retourPossible(donnees, ticket, id);
  const { rendues, assureurs, auClient, enTrop } = chiffrerRetour(possible, saisie);
  const series = rendues.flatMap(({ ligne }) => seriesChoisies(ligne, saisie));
  const conso = saisie.remettreEnStock ? consommationRetour(rendues, possible.lignes) : [];
  const connus = { avant: possible.retours, rappels: donnees.rappelsLots };
  const lots = lotsRendus(conso, possible.lignes, connus);
  const articles = {
    series: series.length ? series : undefined,
    conso: saisie.remettreEnStock ? conso : undefined,
    lots: lots.length ? lots : undefined,
  };
  const { _id: ticketId, numero: ticketNumero, commandeId } = ticket;
  const parts = [
    // A further try may find nothing left to give back: its own first one did. It still asks for that one.
    ...(auClient > 0 || !assureurs.length
      ? [{ ...partClient(donnees, saisie, auClient, parId), enTrop }]
      : []),
    ...assureurs.map((part) => ({ ...part, mode: "avoir" as const })),
  ];
  const retours = await enregistrerRetours(
    parts.map(({ enTrop: sien, ...part }, rang) => ({
      _id: rang ? (`${id}:${rang}` as const) : id,
      ticketId,
      ticketNumero,
      commandeId,
      commandes: commandesAddition(donnees, ticket),
      // The articles come back once, what was paid too much to each who paid it.
      ...(rang ? {} : articles),
      lignes: rendues.flatMap((rendue) => {
        if (estTropPercu(rendue)) return sien > 0 ? { ...ligneRendue(rendue), prix: sien } : [];
        return rang ? [] : ligneRendue(rendue);
      }),
      ...part,
      motif,
      parId,
      valideParId,
    })),
    donnees.retours.map(({ numero }) => numero),
  );
  const retour = retours[0] as Retour;
  const repris = pointsRepris(donnees, ticket, retours, possible.retours);
  const rendus = pointsRendus(donnees, possible, rendues);
  await noterPoints(ticket, retour, repris, rendus);
  const points = { repris: repris?.gagnes ?? 0, rendus: sommeChamp([...rendus.values()].flat(), "points") };
  return { retour, points };
}

function partClient(
  donnees: Collections,
  { mode, clientId, operateur }: SaisieRetour,
  montant: number,
  parId: IdPersonne,
): Pick<Retour, "montant" | "mode" | "clientId" | "sessionId" | "operateur"> {
  if (mode === "avoir") return { montant, mode, clientId };
  const sessionId = sessionOuverte(donnees, parId)?._id;
  return { montant, mode, sessionId, operateur: mode === "momo" ? operateur : undefined };
}

/** What the returns, just written, took off the sale that had earned points, and the points that it no longer earns. */
function pointsRepris(
  { fidelites, commandes, retours, tickets, paiements }: Collections,
  ticket: Ticket,
  ecrits: readonly Retour[],
  anterieurs: readonly Retour[],
): Pick<Fidelite, "clientId" | "gagnes" | "montant"> | undefined {
  const vente = indexerParId(fidelites).get(`fidelite:${ticket._id}`);
  if (!vente) return undefined;
  const nouveaux = new Set(ecrits.map((retour) => retour._id));
  const tous = [...retours.filter((retour) => !nouveaux.has(retour._id)), ...ecrits];
  const reprises = reprisDesVentes({ commandes, retours: tous, tickets, paiements });
  const repris = (retour: Retour) => reprises.get(retour._id) ?? 0;
  const montant = sommeDe(ecrits, repris);
  const dejaRetires = -(indexer(fidelites, "ticketId").get(ticket._id) ?? [])
    .filter((ecriture) => ecriture.nature === "retour" && ecriture._id !== `fidelite:${ecrits[0]?._id}`)
    .reduce((total, { gagnes }) => total + gagnes, 0);
  const gagnes = pointsARetirer(vente, sommeDe(anterieurs, repris), montant, dejaRetires);
  return { clientId: vente.clientId, gagnes, montant };
}

/** An entry for each client: the one who had earned points may not be the only one who had spent some. */
async function noterPoints(
  { _id: ticketId, numero: ticketNumero }: Ticket,
  { _id, parId }: Retour,
  repris: ReturnType<typeof pointsRepris>,
  rendus: ReturnType<typeof pointsRendus>,
): Promise<void> {
  for (const clientId of new Set([...(repris ? [repris.clientId] : []), ...rendus.keys()])) {
    const sien = clientId === repris?.clientId;
    const { gagnes, montant } = sien ? repris : { gagnes: 0, montant: 0 };
    const remises = rendus.get(clientId);
    if (!gagnes && !remises) continue;
    const utilises = 0 - sommeChamp(remises ?? [], "points");
    const points = { clientId, gagnes: 0 - gagnes, utilises, montant, ...(remises && { remises }) };
    const cle = sien ? _id : `${_id}:${cleId(clientId)}`;
    await enregistrerFidelite({ nature: "retour", ...points, ticketId, ticketNumero, parId }, cle);
  }
}
