import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { Ligne, Paiement, Remise, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, indexerParId, quantitesParLigne, sommeDe } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";

export interface LigneRetournable {
  ligne: Ligne;
  vendue: number;
  rendue: number;
  possible: number;
  /** What the client really paid for a unit. */
  prix: number;
}

/** Money given back without an article: a deposit, or what a bill was paid beyond its total. */
const SANS_ARTICLE = /^(acompte|trop-percu):/;
export const idAcompteRendu = (commandeId: string): string => `acompte:${commandeId}`;
export const idTropPercu = (commandeId: string): string => `trop-percu:${commandeId}`;

export const renduSansArticle = ({ lignes = [] }: Partial<Pick<Retour, "lignes">>): number =>
  sommeDe(
    lignes.filter(({ ligneId }) => SANS_ARTICLE.test(ligneId)),
    montantLigne,
  );
export const renduPourArticles = (retour: Pick<Retour, "lignes" | "montant">): number =>
  retour.montant - renduSansArticle(retour);

/** What an insurer got back with another return is a document of its own, under the id of that one and a rank. */
export const estPartDe = ({ _id }: Pick<Retour, "_id">, idRetour: string): boolean =>
  _id.startsWith(`${idRetour}:`);

/** How often something came back, however many had paid for it. */
export const nombreRetours = (retours: readonly Pick<Retour, "_id">[]): number =>
  retours.filter(({ _id }) => !/^retour:[^:]+:/.test(_id)).length;

/**
 * Two tills out of touch may each have printed a ticket for one sale: articles come back on the one that counts, whichever
 * the client holds.
 */
export const ticketQuiCompte = (tickets: readonly Ticket[], ticket: Ticket): Ticket =>
  (ticket.doublonDe && indexerParId(tickets).get(ticket.doublonDe)) || ticket;

const retoursDe = (ticket: Pick<Ticket, "_id">, retours: readonly Retour[]) =>
  indexer(retours, "ticketId").get(ticket._id) ?? [];

/** The discount of a bill is spread over its lines. */
const partPayee = ({ brut, net }: Pick<Ticket, "brut" | "net">): number => (brut > 0 ? net / brut : 1);

type TicketARendre = Pick<Ticket, "_id" | "brut" | "net">;

/**
 * A ticket and its lines at the prices that their own discounts leave: an offer on several articles, or the sessions of a
 * package, lower what was paid for those articles and for no other. `utilises`: what was used since of the packages that
 * it sold, which doesn't come back.
 */
export function apresRemisesPropres(
  { _id, brut, net }: TicketARendre,
  lignes: readonly Ligne[],
  remises: readonly Remise[],
  utilises: (ligne: Ligne) => number = () => 0,
): { ticket: TicketARendre; lignes: Ligne[] } {
  const parId = indexerParId(lignes);
  const propres = new Map<string, number>();
  for (const { montant, lot, forfait } of remises) {
    const visees = ((lot ?? forfait)?.lignes ?? []).flatMap(({ ligneId, qte }) => {
      const ligne = parId.get(ligneId);
      return ligne ? [{ ligneId, valeur: ligne.prix * qte }] : [];
    });
    let valeurs = sommeDe(visees, ({ valeur }) => valeur);
    let reste = montant;
    for (const { ligneId, valeur } of visees) {
      const part = valeurs > 0 ? Math.round((reste * valeur) / valeurs) : 0;
      propres.set(ligneId, (propres.get(ligneId) ?? 0) + part);
      valeurs -= valeur;
      reste -= part;
    }
  }
  const paye = { brut: brut - sommeDe([...propres.values()], (part) => part), net };
  const aRendre = lignes.map((ligne) => {
    const utilise = utilises(ligne);
    const retire = (propres.get(ligne._id) ?? 0) + utilise;
    return {
      ligne: retire ? { ...ligne, prix: (montantLigne(ligne) - retire) / ligne.qte } : ligne,
      utilise,
    };
  });
  const utilise = sommeDe(aRendre, (une) => une.utilise);
  return {
    ticket: { _id, brut: paye.brut - utilise, net: Math.round(net - utilise * partPayee(paye)) },
    lignes: aRendre.map(({ ligne }) => ligne),
  };
}

/** Articles that can still come back. Sub-lines and free lines don't come back on their own. */
export function lignesRetournables(
  ticket: TicketARendre,
  lignes: readonly Ligne[],
  retours: readonly Retour[],
): LigneRetournable[] {
  const rendues = quantitesParLigne(retoursDe(ticket, retours).flatMap((retour) => retour.lignes));
  const part = partPayee(ticket);
  return lignes
    .filter(({ parentId, prix }) => !parentId && prix > 0)
    .map((ligne) => {
      const rendue = rendues.get(ligne._id) ?? 0;
      const possible = Math.max(0, arrondiQuantite(ligne.qte - rendue));
      return { ligne, vendue: ligne.qte, rendue, possible, prix: Math.round(ligne.prix * part) };
    });
}

/** A refund never goes beyond it, however the units were rounded. */
export const resteRetournable = (ticket: Pick<Ticket, "_id" | "net">, retours: readonly Retour[]): number =>
  Math.max(0, ticket.net - sommeDe(retoursDe(ticket, retours), renduPourArticles));

type Rendue = LigneRetournable & { qte: number };
const estArticle = ({ ligne }: LigneRetournable) => !SANS_ARTICLE.test(ligne._id);

/**
 * What the client gets for what comes back. With the last articles comes all that was left of their price: the units
 * alone, each rounded, would keep a franc or more.
 */
export function montantRetour(
  ticket: TicketARendre,
  retournables: readonly LigneRetournable[],
  rendues: readonly Rendue[],
  retours: readonly Retour[],
): number {
  const articles = rendues.filter(estArticle);
  const sansArticle = sommeDe(
    rendues.filter((rendue) => !estArticle(rendue)),
    montantLigne,
  );
  const reste = resteRetournable(ticket, retours);
  const quantites = new Map(articles.map(({ ligne, qte }) => [ligne._id, qte]));
  const vendues = retournables.filter(estArticle);
  const derniers =
    articles.length > 0 &&
    vendues.every(({ ligne, possible }) => (quantites.get(ligne._id) ?? 0) >= possible);
  if (!derniers) return sansArticle + Math.min(sommeDe(articles, montantLigne), reste);
  // A line cancelled since the sale is no longer among them, nor is what was given back for it.
  const prix = sommeDe(vendues, ({ ligne }) => montantLigne(ligne)) * partPayee(ticket);
  const connues = new Set(vendues.map(({ ligne }) => ligne._id));
  const annulees = retoursDe(ticket, retours)
    .flatMap(({ lignes }) => lignes)
    .filter(({ ligneId }) => !SANS_ARTICLE.test(ligneId) && !connues.has(ligneId));
  const dejaRendu = ticket.net - reste - sommeDe(annulees, montantLigne);
  return sansArticle + Math.max(0, Math.min(reste, Math.round(prix) - dejaRendu));
}

export interface FondsRemboursables {
  /** May go back as money. */
  argent: number;
  /** Charged to the account of each client, and not credited back yet. */
  avoirs: Map<string, number>;
  /** Clients that paid as insurers. */
  assureurs: Set<string>;
}

/** What was charged to an account, or paid by an insurer, never comes back as cash. */
export function fondsRemboursables(
  paiements: readonly Pick<Paiement, "mode" | "montant" | "clientId" | "tiersPayant">[],
  retours: readonly Pick<Retour, "mode" | "montant" | "clientId">[],
): FondsRemboursables {
  const avoirs = new Map<string, number>();
  const assureurs = new Set<string>();
  let argent = 0;
  for (const { mode, montant, clientId, tiersPayant } of paiements) {
    if (mode !== "ardoise") argent += montant;
    else if (clientId) avoirs.set(clientId, (avoirs.get(clientId) ?? 0) + montant);
    if (tiersPayant && clientId) assureurs.add(clientId);
  }
  for (const { mode, montant, clientId = "" } of retours) {
    const surCompte = mode === "avoir" ? Math.min(montant, avoirs.get(clientId) ?? 0) : 0;
    if (surCompte > 0) avoirs.set(clientId, (avoirs.get(clientId) ?? 0) - surCompte);
    argent -= montant - surCompte;
  }
  return { argent: Math.max(0, argent), avoirs, assureurs };
}

/** Most that the client may get back in a mode. */
export function montantRemboursable(
  { argent, avoirs, assureurs }: FondsRemboursables,
  mode: Retour["mode"],
  clientId = "",
): number {
  if (mode !== "avoir") return argent;
  return assureurs.has(clientId) ? 0 : argent + Math.max(0, avoirs.get(clientId) ?? 0);
}

/** What one of those who paid gets back of a return. */
export interface PartRendue {
  montant: number;
  /** Of it, what the bill was paid beyond its total. */
  enTrop: number;
}

/**
 * What insurers get back of a return, by itself and on their accounts: the part of its articles that they bear of the bill.
 * `enTrop` was paid beyond the bill, and comes back to the client as far as the client has paid.
 */
export function partsAssureurs(
  { argent, avoirs, assureurs }: FondsRemboursables,
  { articles, sansArticle }: { articles: number; sansArticle: number },
  enTrop: number,
): (PartRendue & { clientId: string })[] {
  const comptes = [...avoirs].filter(([, part]) => part > 0);
  const parts = comptes.filter(([clientId]) => assureurs.has(clientId));
  const assure = sommeDe(parts, ([, part]) => part);
  if (!assure) return [];
  const paye = argent + sommeDe(comptes, ([, part]) => part);
  const juste = articles && Math.round((articles * assure) / Math.max(assure, paye - enTrop));
  let reste = Math.max(juste, articles + sansArticle - (paye - assure));
  let surplus = Math.min(sansArticle, reste - juste);
  return parts.flatMap(([clientId, part]) => {
    const montant = Math.min(part, reste);
    const sien = Math.min(montant, surplus);
    reste -= montant;
    surplus -= sien;
    return montant > 0 ? { clientId, montant, enTrop: sien } : [];
  });
}

/** Stock that comes back with articles, what was served with them included. `lignes`: those of the whole bill. */
export function consommationRetour(
  articles: readonly { ligne: Ligne; qte: number }[],
  lignes: readonly Ligne[],
): ConsommationArticle[] {
  const parArticle = new Map<string, number>();
  const parId = indexerParId(lignes);
  for (const { ligne: vendue, qte } of articles) {
    // A ticket may have sold only a part of the line.
    const ligne = parId.get(vendue._id) ?? vendue;
    const part = ligne.qte > 0 ? qte / ligne.qte : 0;
    for (const { conso = [] } of [ligne, ...lignes.filter(({ parentId }) => parentId === ligne._id)])
      for (const { articleId, quantite } of conso)
        parArticle.set(articleId, (parArticle.get(articleId) ?? 0) + quantite * part);
  }
  return [...parArticle]
    .map(([articleId, quantite]) => ({ articleId, quantite: arrondiQuantite(quantite) }))
    .filter(({ quantite }) => quantite > 0);
}
