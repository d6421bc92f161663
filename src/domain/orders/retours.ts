import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { Ligne, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, indexerParId, quantitesParLigne, sommeDe } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type Cout, prixPart } from "./prixPayes";

export interface LigneRetournable {
  ligne: Ligne;
  vendue: number;
  rendue: number;
  possible: number;
  /** What money paid of it; sessions paid the other units. */
  paye: Cout;
  /** Of a unit that money paid. */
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

/** The return that such a part belongs to; any other is whole. */
export const idRetourEntier = (id: string): string => id.split(":", 2).join(":");

/** How often something came back, however many had paid for it. */
export const nombreRetours = (retours: readonly Pick<Retour, "_id">[]): number =>
  retours.filter(({ _id }) => idRetourEntier(_id) === _id).length;

/**
 * Two tills out of touch may each have printed a ticket for one sale: articles come back on the one that counts, whichever
 * the client holds.
 */
export const ticketQuiCompte = (tickets: readonly Ticket[], ticket: Ticket): Ticket =>
  (ticket.doublonDe && indexerParId(tickets).get(ticket.doublonDe)) || ticket;

const retoursDe = (ticket: Pick<Ticket, "_id">, retours: readonly Retour[]) =>
  indexer(retours, "ticketId").get(ticket._id) ?? [];

/**
 * Articles that can still come back, at what `cout` tells of each. Sub-lines and free lines don't come back on their own; what
 * a session paid does, for no money.
 */
export function lignesRetournables(
  ticket: Pick<Ticket, "_id">,
  lignes: readonly Ligne[],
  cout: (ligne: Ligne) => Cout,
  retours: readonly Retour[],
): LigneRetournable[] {
  const rendues = quantitesParLigne(retoursDe(ticket, retours).flatMap((retour) => retour.lignes));
  return lignes
    .filter(({ parentId, prix }) => !parentId && prix > 0)
    .map((ligne) => {
      const rendue = rendues.get(ligne._id) ?? 0;
      const possible = Math.max(0, arrondiQuantite(ligne.qte - rendue));
      const paye = cout(ligne);
      const prix = paye.qte > 0 ? Math.round(paye.montant / paye.qte) : 0;
      return { ligne, vendue: ligne.qte, rendue, possible, paye, prix };
    });
}

/** A refund never goes beyond it, however the units were rounded. */
export const resteRetournable = (ticket: Pick<Ticket, "_id" | "net">, retours: readonly Retour[]): number =>
  Math.max(0, ticket.net - sommeDe(retoursDe(ticket, retours), renduPourArticles));

export type Rendue = LigneRetournable & { qte: number };
const estArticle = ({ ligne }: LigneRetournable) => !SANS_ARTICLE.test(ligne._id);

/** What money had paid of a line comes back before what sessions did; parts come back at what they cost together. */
export const montantRendu = ({ paye, rendue, qte }: Rendue): number => prixPart(paye, qte, rendue);
export const rendSeance = ({ paye, vendue, rendue, qte }: Rendue): boolean =>
  Math.min(vendue, rendue + qte) > Math.max(rendue, paye.qte);

/** What the client gets for what comes back. */
export function montantRetour(
  ticket: Pick<Ticket, "_id" | "net">,
  rendues: readonly Rendue[],
  retours: readonly Retour[],
): number {
  const articles = sommeDe(rendues.filter(estArticle), montantRendu);
  const sansArticle = sommeDe(
    rendues.filter((rendue) => !estArticle(rendue)),
    montantRendu,
  );
  return sansArticle + Math.min(articles, resteRetournable(ticket, retours));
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
