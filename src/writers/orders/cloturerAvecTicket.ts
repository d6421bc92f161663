import { nomUtilisateur } from "@/core/access/roles";
import { ajoutsDepuis } from "@/core/data/ajouts";
import { cadencer } from "@/core/data/cadence";
import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne, Paiement, Ticket } from "@/core/data/documents/ventes";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { indexer, indexerParId, plusRecent, sommeChamp } from "@/core/data/listes";
import { lireListes } from "@/core/data/magasin";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import {
  compteFidelite,
  type FideliteVente,
  fideliteCommandes,
  remisesADire,
} from "@/domain/offers/fidelite";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { additionPayee, remisesCommande } from "@/domain/orders/additionPayee";
import {
  commandeParId,
  commandePrincipale,
  estCloturee,
  estVenteComptoir,
  groupeCommandes,
} from "@/domain/orders/commandes";
import { avanceAddition, montantGarde, ticketsTenus } from "@/domain/orders/compteAddition";
import { contenuTicket, horsTaxes, suiteTickets, type VenteATicket } from "@/domain/orders/contenuTicket";
import { emporterDeCommande } from "@/domain/orders/emporter";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { lignesInvendues } from "@/domain/orders/lignesVendues";
import { partMarchandises } from "@/domain/orders/marchandises";
import { prixPart } from "@/domain/orders/prixPayes";
import { idTropPercu, ticketQuiCompte } from "@/domain/orders/retours";
import { surplusAssureurs } from "@/domain/orders/surplusAssureurs";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { ticketDeCommande, ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { enregistrerRetours } from "../till/caisse";
import { cloturerCommandes } from "./commandes";
import { prochainNumeroTicket } from "./numeros";
import { ecrireTicket, enregistrerFidelite, idTicket } from "./paiements";

interface Reglement {
  /** Payments just recorded, which the store may not show yet. */
  paiements?: readonly Paiement[];
  /** Loyalty client of a bill whose discounts name none. */
  clientFidele?: string;
}

/** Number drawn for the last ticket: a further try takes it again, so that none is skipped. */
let dernierTirage = { ticketId: "", numero: Promise.resolve("") };

const paiementsGroupe = (
  { paiements }: Collections,
  groupe: readonly string[],
  nouveaux: readonly Paiement[] = [],
): Paiement[] => {
  const connus = groupe.flatMap((id) => indexer(paiements, "commandeId").get(id) ?? []);
  const ids = new Set(connus.map(({ _id }) => _id));
  return [...connus, ...nouveaux.filter(({ _id }) => !ids.has(_id))];
};

/** Whether a bill holds anything that calls for a ticket. */
const groupeNonVide = (donnees: Collections, commandeId: string): boolean =>
  lignesActives(donnees, commandeId).length > 0 ||
  paiementsGroupe(donnees, groupeCommandes(donnees, commandeId)).length > 0;

function fideliteVente(
  donnees: Collections,
  clientId: string | undefined,
  utilises: number,
): FideliteVente | undefined {
  const { actif, palier } = reglagesEtablissement(donnees.parametres[0]).fidelite;
  if (!clientId || (!actif && utilises === 0)) return;
  return {
    clientId,
    client: nomClient(donnees, clientId),
    palier: actif ? palier : 0,
    utilises,
    solde: compteFidelite(donnees, clientId).solde,
  };
}

const nomClient = (donnees: Collections, clientId: string) =>
  comptesClients(donnees).get(clientId)?.client.nom ?? "";

const nomsIntervenants = ({ ressources }: Collections, lignes: readonly Ligne[]) =>
  new Map(
    lignes.flatMap(({ intervenantId }) => {
      const ressource = indexerParId(ressources).get(intervenantId ?? "");
      return ressource ? [[ressource._id, ressource.nom] as const] : [];
    }),
  );

type VenteCommune = Omit<VenteATicket, "numero" | "table">;

function venteATicket(
  donnees: Collections,
  commandeId: string,
  caissierId: IdPersonne,
  nouveaux?: readonly Paiement[],
): VenteCommune {
  const commandes = groupeCommandes(donnees, commandeId);
  const paiements = paiementsGroupe(donnees, commandes, nouveaux);
  const ids = paiements.flatMap(({ clientId }) => clientId ?? []);
  return {
    commandes,
    serveur: nomUtilisateur(donnees, commandeParId(donnees, commandes[0] ?? "")?.serveurId),
    caissierId,
    lignes: lignesActives(donnees, commandeId),
    remise: totauxCommande(donnees, commandeId).remise,
    paiements,
    clients: new Map(ids.map((id) => [id, nomClient(donnees, id)])),
    fiscalite: reglagesEtablissement(donnees.parametres[0]).fiscalite,
  };
}

export function tirerNumero({ tickets }: Collections, ticketId: string): Promise<string> {
  if (dernierTirage.ticketId !== ticketId)
    dernierTirage = { ticketId, numero: prochainNumeroTicket(tickets.map(({ numero }) => numero)) };
  return dernierTirage.numero;
}

interface Emission {
  commandeId: string;
  caissierId: IdPersonne;
  anterieurs: readonly Ticket[];
}

/** `anterieurs`: tickets of the same bill, whose articles, payments and points are not counted again. */
async function emettreTicket(
  donnees: Collections,
  { commandeId, caissierId, anterieurs }: Emission,
  { paiements, clientFidele }: Reglement,
): Promise<Ticket> {
  const toute = venteATicket(donnees, commandeId, caissierId, paiements);
  const vente = anterieurs.length
    ? suiteTickets(toute, anterieurs, {
        aVendre: totauxCommande(donnees, commandeId).aVendre,
        invendues: lignesInvendues(donnees, toute.lignes, ticketsTenus(donnees, toute.commandes)),
      })
    : toute;
  const id = idTicket(vente.commandes[0] ?? "", anterieurs.length + 1);
  const fidele = fideliteCommandes(donnees.remises, vente.commandes).clientId ?? clientFidele;
  const addition = additionPayee(donnees, commandeId);
  const remises = remisesADire(donnees.fidelites, addition, anterieurs).get(fidele ?? "") ?? [];
  // An insurer pays for the client, and isn't one.
  const payeur = vente.paiements.find((paiement) => paiement.clientId && !paiement.tiersPayant);
  const clientId = fidele ?? payeur?.clientId;
  const forfaits = anterieurs.length ? undefined : remiseForfaits(addition);
  const contenu = contenuTicket({
    ...vente,
    numero: await tirerNumero(donnees, id),
    table: estVenteComptoir(donnees, commandeId) ? "" : libelleTableCommande(donnees, commandeId),
    service: emporterDeCommande(donnees, commandeId)?.mode,
    intervenants: nomsIntervenants(donnees, vente.lignes),
    fidelite: fideliteVente(donnees, fidele, sommeChamp(remises, "points")),
  });
  const articles = vente.lignes.map((ligne) => ({
    ligne,
    montant: prixPart(addition.cout(ligne), ligne.qte),
  }));
  return ecrireTicket(
    {
      ...contenu,
      marchandises: partMarchandises(donnees, horsTaxes(contenu, vente.lignes).ht, articles),
      ...(clientId && { client: { id: clientId, nom: nomClient(donnees, clientId) } }),
      ...(forfaits && { forfaits }),
    },
    id,
  );
}

/** What follows the ticket. Each fact happens once, on whichever device writes it first: what misses is completed. */
async function conclure(donnees: Collections, ticket: Ticket, commandeId: string, parId: IdPersonne) {
  const { _id: ticketId, numero: ticketNumero, net: montant, fidelite } = ticket;
  const tickets = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId));
  const aDire = remisesADire(donnees.fidelites, additionPayee(donnees, commandeId), tickets);
  const noter = (clientId: string, cle: string, vente: { gagnes: number; montant: number }) => {
    const remises = aDire.get(clientId) ?? [];
    aDire.delete(clientId);
    const utilises = sommeChamp(remises, "points");
    if (!utilises && !vente.gagnes) return;
    const points = { nature: "vente", clientId, ...vente, utilises, ...(utilises && { remises }) } as const;
    return enregistrerFidelite({ ...points, ticketId, ticketNumero, parId }, cle);
  };
  if (fidelite && !indexerParId(donnees.fidelites).has(`fidelite:${ticketId}`))
    await noter(fidelite.clientId, ticketId, { gagnes: fidelite.gagnes, montant });
  // The ticket names one client; the others have spent theirs too.
  for (const [clientId, [premiere]] of [...aDire])
    await noter(clientId, cleId(premiere?.remiseId ?? ""), { gagnes: 0, montant: 0 });
  await rendreAuxAssureurs(donnees, ticket, parId);
  await cloturer(donnees, commandeId, parId);
  return ticket;
}

/** What insurers had taken on of articles that were cancelled since goes back to their accounts, once for each payment. */
async function rendreAuxAssureurs(donnees: Collections, ticket: Ticket, parId: IdPersonne): Promise<void> {
  const { _id: ticketId, numero: ticketNumero, commandeId } = ticket;
  const commandes = groupeCommandes(donnees, commandeId);
  const surplus = surplusAssureurs(donnees, commandes, additionPayee(donnees, commandeId).cout);
  if (!surplus.length) return;
  await enregistrerRetours(
    surplus.map(({ paiement, montant }) => ({
      _id: `retour:${cleId(paiement._id)}`,
      ticketId,
      ticketNumero,
      commandeId,
      commandes,
      lignes: [{ ligneId: idTropPercu(commandeId), nom: traduire("Trop-perçu"), qte: 1, prix: montant }],
      montant,
      mode: "avoir",
      clientId: paiement.clientId,
      motif: enFrancais("Part de l’assureur"),
      parId,
      valideParId: parId,
    })),
    donnees.retours.map(({ numero }) => numero),
  );
}

const cloturer = (donnees: Collections, commandeId: string, parId: IdPersonne) =>
  cloturerCommandes(groupeCommandes(donnees, commandeId), parId, remisesCommande(donnees, commandeId).lots);

/** Whether a paid bill holds more than its tickets: it went on after them, on another device or before it was closed. */
function depasseTickets(donnees: Collections, commandeId: string): boolean {
  // Almost every bill ends here, before its lines are read.
  if (avanceAddition(donnees, groupeCommandes(donnees, commandeId)) <= 0) return false;
  const { reste, aVendre } = totauxCommande(donnees, commandeId);
  return reste === 0 && aVendre > 0;
}

/**
 * Issues the ticket of a bill that was just paid, writes its loyalty points and closes its orders. One that had its
 * ticket already gets another for what was added since.
 */
export async function solderGroupe(
  donnees: Collections,
  commandeId: string,
  caissierId: IdPersonne,
  reglement: Reglement = {},
): Promise<Ticket> {
  const connus = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId));
  const dernier = connus.at(-1);
  const ticket =
    dernier && totauxCommande(donnees, commandeId).aVendre === 0
      ? dernier
      : await emettreTicket(donnees, { commandeId, caissierId, anterieurs: connus }, reglement);
  return conclure(donnees, ticket, commandeId, caissierId);
}

/** Sells on a ticket of its own what a paid bill holds and the ticket of another till, out of touch, did not. */
export async function completerTickets(donnees: Collections, commandeId: string, caissierId: IdPersonne) {
  if (totauxCommande(donnees, commandeId).reste === 0) await solderGroupe(donnees, commandeId, caissierId);
}

/**
 * A ticket for what a closed and paid bill holds beyond those that it has: from the till that took its last payment, so that
 * there are no two of them.
 */
export async function terminerVente(donnees: Collections, commandeId: string): Promise<void> {
  const groupe = groupeCommandes(donnees, commandeId);
  const dernier = plusRecent(paiementsGroupe(donnees, groupe));
  if (dernier?.appareil !== nomAppareil() || !estCloturee(donnees, groupe[0] ?? "")) return;
  if (depasseTickets(donnees, commandeId))
    return void (await solderGroupe(donnees, commandeId, dernier.caissierId));
  if (groupe.some((id) => !estCloturee(donnees, id)))
    await finirAddition(donnees, commandeId, dernier.caissierId);
  await reprendreDoublon(donnees, groupe, dernier.caissierId);
}

/**
 * An order that joined a bill as another till closed it, or whose closure a power cut has kept back, is closed with it: nobody
 * sees it any more, while its guest would stay and its points would be held.
 */
async function finirAddition(donnees: Collections, commandeId: string, parId: IdPersonne): Promise<void> {
  if (totauxCommande(donnees, commandeId).reste > 0) return;
  const ticket = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId)).at(-1);
  await (ticket ? conclure(donnees, ticket, commandeId, parId) : cloturer(donnees, commandeId, parId));
}

/**
 * A till sold a bill while another, out of touch, joined it to a second one and sold both: what two tickets tell goes off the
 * sales once, and no money with it.
 */
async function reprendreDoublon(donnees: Collections, commandes: string[], parId: IdPersonne): Promise<void> {
  const [commandeId = ""] = commandes;
  const ticket = ticketsAddition(donnees.tickets, commandes).at(-1);
  if (!ticket || avanceAddition(donnees, commandes) >= 0 || montantGarde(donnees, commandes) < 0) return;
  const reprise = {
    ticketId: ticket._id,
    ticketNumero: ticket.numero,
    commandeId,
    commandes,
    lignes: [],
    montant: 0,
    mode: "especes" as const,
    motif: enFrancais("Émis deux fois, compté une fois"),
    parId,
  };
  await enregistrerRetours(
    [{ ...reprise, _id: `retour:doublon-${cleId(commandeId)}` }],
    donnees.retours.map(({ numero }) => numero),
  );
}

/** What can make a settled bill hold more than its tickets. */
const SOURCES = ["lignes", "annulations", "remises", "paiements", "clotures", "fusions", "tickets"] as const;

interface Venu {
  appareil: string;
  commandeId: string;
}

/**
 * Orders that other devices had a part in since a state of the lists, or of which something took the place of what this one
 * had written.
 */
function commandesVenues(donnees: Collections, avant: Collections): string[] {
  const venus = SOURCES.flatMap((source): readonly Venu[] => {
    const [connus, liste] = [avant[source], donnees[source]] as [readonly Venu[], readonly Venu[]];
    const ajouts = ajoutsDepuis(connus, liste);
    if (ajouts) return ajouts.filter(({ appareil }) => appareil !== nomAppareil());
    const anciens = new Set(connus);
    return liste.filter((document) => !anciens.has(document));
  });
  return venus.map(({ commandeId }) => commandeId);
}

/**
 * Devices out of touch may each have had a part in a bill: one closed it, or joined it to another, and what the other took
 * pays the rest. Nobody sees it any more, though some of it has no ticket yet. `avant`: the lists before something came in;
 * without them, every bill is looked at.
 */
export async function terminerVentes(listes: Collections, avant?: Collections): Promise<void> {
  const commandes = avant
    ? commandesVenues(listes, avant)
    : listes.clotures.map(({ commandeId }) => commandeId);
  if (!commandes.length) return;
  const donnees = await lireListes();
  // Of an older one the tickets may have left the device.
  const debut = debutGarde() ?? "";
  const recente = (id: string) => (commandeParId(donnees, id)?.creeLe ?? "") > debut;
  const additions = new Set(commandes.map((id) => commandePrincipale(donnees, id)));
  const pause = cadencer();
  for (const commandeId of [...additions].filter(recente)) {
    await terminerVente(donnees, commandeId);
    await pause();
  }
}

/** Closes a bill with nothing left to pay; its ticket, or nothing when it held nothing. */
export async function cloturerAvecTicket(
  donnees: Collections,
  commandeId: string,
  caissierId: IdPersonne,
): Promise<Ticket | undefined> {
  if (!groupeNonVide(donnees, commandeId)) return void (await cloturer(donnees, commandeId, caissierId));
  const { ticket } = ticketDeCommande(donnees.tickets, commandeId);
  if (ticket && !depasseTickets(donnees, commandeId))
    return conclure(donnees, ticketQuiCompte(donnees.tickets, ticket), commandeId, caissierId);
  return solderGroupe(donnees, commandeId, caissierId);
}
