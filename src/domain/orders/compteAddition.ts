import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import {
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  sommeDe,
  sommeMontants,
  sommesPar,
  trierParDate,
} from "@/core/data/listes";
import { plusTardif } from "@/core/settings/fuseaux";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { commandePrincipale, groupeCommandes } from "./commandes";
import { cleArticle, idRetrait } from "./etatsLignes";
import { nommeArticle } from "./lignesVendues";
import { renduPourArticles, renduSansArticle } from "./retours";

/** What the articles of a bill cost. */
export interface PrixAddition {
  brut: number;
  remise: number;
  net: number;
}

/** What a bill holds, what the house keeps of its payments, and what its tickets have sold of it. */
export interface CompteAddition extends PrixAddition {
  /** Without `rembourse`. */
  paye: number;
  /** Given back for no article that the bill still holds. */
  rembourse: number;
  reste: number;
  /** Kept beyond what the bill holds, to be given back. */
  enTrop: number;
  /** What the next ticket sells. */
  aVendre: number;
}

type Listes = Pick<Collections, "commandes" | "lignes" | "annulations" | "paiements" | "retours" | "tickets">;

const AUCUN: readonly never[] = [];

const deCommandes = <D extends { commandeId: string }>(
  liste: readonly D[],
  commandes: readonly string[],
): readonly D[] => commandes.flatMap((id) => indexer(liste, "commandeId").get(id) ?? AUCUN);

const parUnite = (ligne: Ligne) => cleArticle({ ...ligne, qte: 1 });

/**
 * What was given back for articles that a bill still holds, each of them once: two tills out of touch may have taken the
 * same one back, and other devices cancelled it. One that a booking took off, not knowing that it was sold, may stand there
 * again under another id: then it came back from there.
 */
function renduDesArticles(
  { lignes, annulations }: Pick<Listes, "lignes" | "annulations">,
  commandes: readonly string[],
  retours: readonly Retour[],
): number {
  if (!retours.length) return 0;
  const annulees = indexer(annulations, "ligneId");
  const connues = indexerParId(lignes);
  const tenues = deCommandes(lignes, commandes)
    .filter(({ _id }) => !annulees.has(_id))
    .map((ligne) => ({ ligne, reste: ligne.qte }));
  const rendues = retours
    .flatMap((retour) => retour.lignes)
    .filter((ligne) => !renduSansArticle({ lignes: [ligne] }))
    .map((ligne) => ({ ligne, vendue: connues.get(ligne.ligneId), reste: ligne.qte }));
  const retiree = (id: string) => annulees.get(id)?.every(({ _id }) => _id === idRetrait(id));
  const memes: readonly ((rendue: Ligne, tenue: Ligne) => boolean)[] = [
    (rendue, tenue) => rendue._id === tenue._id,
    (rendue, tenue) => !!retiree(rendue._id) && parUnite(rendue) === parUnite(tenue),
  ];
  for (const meme of memes)
    for (const rendue of rendues)
      for (const tenue of tenues) {
        if (!rendue.reste || !tenue.reste || !rendue.vendue || !meme(rendue.vendue, tenue.ligne)) continue;
        const suivie = Math.min(rendue.reste, tenue.reste);
        rendue.reste -= suivie;
        tenue.reste -= suivie;
      }
  // Units of a line were rounded one by one: of nothing that came back, the bill holds no franc either.
  if (rendues.every(({ ligne, reste }) => reste === ligne.qte)) return 0;
  const pourRien = sommeDe(rendues, ({ ligne, reste }) => montantLigne({ ...ligne, qte: reste }));
  return Math.max(0, sommeDe(retours, renduPourArticles) - pourRien);
}

/** Articles of a return that tickets had sold; what only the ticket that gave way told was paid beyond the other. */
const articlesVendus = (retour: Retour, tickets: readonly Ticket[]): number => {
  const ailleurs = sommeDe(retour.lignes, (ligne) =>
    !tickets.length ||
    renduSansArticle({ lignes: [ligne] }) ||
    tickets.some((ticket) => nommeArticle(ticket, ligne))
      ? 0
      : montantLigne(ligne),
  );
  return Math.max(0, renduPourArticles(retour) - ailleurs);
};

/** The orders of its bill, as it stood, and those that its ticket sold with them, which may have joined it since. */
function commandesRendues(
  { commandes, commandeId, ticketId }: Retour,
  tickets: Collections["tickets"],
): readonly string[] {
  const emis = ticketsAddition(tickets, [commandeId]);
  // Older returns don't note them: those of all its tickets.
  const siens = commandes ? emis.filter(({ _id }) => _id === ticketId) : emis;
  return [...new Set([...(commandes ?? [commandeId]), ...siens.flatMap((ticket) => ticket.commandes)])];
}

/** Of one bill: its tickets, its payments, and the returns before one, with what they took off the sales. */
interface VentesAvant {
  tickets: readonly Ticket[];
  paiements: readonly Paiement[];
  retours: readonly Retour[];
  repris: number;
}

/**
 * What a return takes off the sales: all that was sold until then, but for what stays sold. That is what the client keeps of
 * the articles, and no more than the house keeps of the money.
 */
function repriseDe(retour: Retour, { tickets, paiements, retours, repris }: VentesAvant): number {
  const ticket = tickets.find(({ _id }) => _id === retour.ticketId) ?? tickets[0];
  // It comes after its ticket, whatever the clocks of two tills say, or another one sold what it didn't know was given up.
  const instant = plusTardif(ticket?.creeLe, retour.creeLe);
  const deja = ({ creeLe }: { creeLe: string }) => creeLe <= instant;
  const vendu = sommeDe(tickets.filter(deja), ({ net }) => net) - repris;
  const articles = vendu - articlesVendus(retour, tickets);
  const argent = sommeMontants(paiements.filter(deja)) - sommeMontants(retours) - retour.montant;
  const resteVendu = Math.max(0, Math.min(articles, argent));
  return Math.max(0, vendu - resteVendu);
}

const calculerReprises = memoriser(
  (
    commandes: Collections["commandes"],
    retours: Collections["retours"],
    tickets: Collections["tickets"],
    paiements: Collections["paiements"],
  ): ReadonlyMap<string, number> => {
    const connues = indexerParId(commandes);
    const reprises = new Map<string, number>();
    for (const retour of trierParDate(retours)) {
      const addition = commandesRendues(retour, tickets);
      const avant = deCommandes(retours, addition).filter(({ _id }) => reprises.has(_id));
      // All that comes back of a bill that has left the device was sold.
      const reprise = addition.every((id) => connues.has(id))
        ? repriseDe(retour, {
            tickets: ticketsAddition(tickets, addition),
            paiements: deCommandes(paiements, addition),
            retours: avant,
            repris: sommeDe(avant, ({ _id }) => reprises.get(_id) ?? 0),
          })
        : renduPourArticles(retour);
      reprises.set(retour._id, reprise);
    }
    return reprises;
  },
);

/**
 * What each return takes off the sales, on its own day: what a ticket has sold stays as it was told. A deposit was never
 * sold, nor was money that a bill was paid beyond its tickets; whatever tills out of touch did, the sales of a bill don't
 * tell more than the money that it has kept.
 */
export const reprisDesVentes = ({
  commandes,
  retours,
  tickets,
  paiements,
}: Pick<Listes, "commandes" | "retours" | "tickets" | "paiements">): ReadonlyMap<string, number> =>
  calculerReprises(commandes, retours, tickets, paiements);

const parTicket = memoriser(
  (retours: Collections["retours"], reprises: ReadonlyMap<string, number>): ReadonlyMap<string, number> =>
    sommesPar(
      retours,
      ({ ticketId }) => ticketId,
      ({ _id }) => reprises.get(_id) ?? 0,
    ),
);

/** What was taken back of the sale of each ticket. */
export const reprisParTicket = (donnees: Listes): ReadonlyMap<string, number> =>
  parTicket(donnees.retours, reprisDesVentes(donnees));

/** The tickets of a bill, but for those whose sale was given back whole because another device had cancelled it. */
export function ticketsTenus(donnees: Listes, commandes: readonly string[]): Ticket[] {
  const reprises = reprisDesVentes(donnees);
  const annule = (retour: Retour) => Math.max(0, (reprises.get(retour._id) ?? 0) - renduPourArticles(retour));
  return ticketsAddition(donnees.tickets, commandes).filter(
    ({ _id, net }) => !net || net > sommeDe(indexer(donnees.retours, "ticketId").get(_id) ?? AUCUN, annule),
  );
}

/** What the house keeps of the payments of a bill. */
export const montantGarde = (
  { paiements, retours }: Pick<Listes, "paiements" | "retours">,
  commandes: readonly string[],
): number =>
  sommeMontants(deCommandes(paiements, commandes)) - sommeMontants(deCommandes(retours, commandes));

/** What the tickets of a bill have sold that didn't come back. */
function montantVendu(donnees: Listes, commandes: readonly string[]): number {
  const emis = sommeDe(ticketsAddition(donnees.tickets, commandes), ({ net }) => net);
  const retours = deCommandes(donnees.retours, commandes);
  return retours.length ? emis - sommeDe(retours, ({ _id }) => reprisDesVentes(donnees).get(_id) ?? 0) : emis;
}

/** Kept for nothing that was sold yet; below 0 when tills out of touch gave the same money back. */
export const avanceAddition = (donnees: Listes, commandes: readonly string[]): number =>
  // Of an old bill the device may keep its payments and not its tickets.
  indexerParId(donnees.commandes).has(commandes[0] ?? "")
    ? montantGarde(donnees, commandes) - montantVendu(donnees, commandes)
    : 0;

/** Money that clients have paid for nothing yet. */
export const avancesClients = memoriserListes((donnees): number => {
  const payees = new Set(donnees.paiements.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
  return sommeDe([...payees], (id) => avanceAddition(donnees, groupeCommandes(donnees, id)));
});

/** `commandes`: those of the bill, the main one first; `surplus`: what it was paid that isn't for its articles. */
export function compteAddition(
  donnees: Listes,
  commandes: readonly string[],
  { brut, remise, net }: PrixAddition,
  surplus = 0,
): CompteAddition {
  const garde = montantGarde(donnees, commandes) - surplus;
  const vendu = montantVendu(donnees, commandes);
  const retours = deCommandes(donnees.retours, commandes);
  const articles = renduDesArticles(donnees, commandes, retours);
  const tenu = Math.max(0, net - articles);
  // Of an old bill the device may keep its payments and only some of its lines.
  const connue = indexerParId(donnees.commandes).has(commandes[0] ?? "");
  return {
    brut,
    remise,
    net,
    paye: garde + articles,
    rembourse: sommeMontants(retours) - articles,
    reste: Math.max(0, tenu - garde),
    enTrop: connue ? Math.max(0, garde - tenu) : 0,
    aVendre: Math.max(0, tenu - vendu),
  };
}
