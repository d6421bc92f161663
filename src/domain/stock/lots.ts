import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { RappelLot } from "@/core/data/documents/stock";
import type { Ligne, LotVendu } from "@/core/data/documents/ventes";
import { indexer, sommeDe, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joursEcoules } from "@/core/settings/jours";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { joursBientotPerime } from "./seuilsAnalyse";

export const ETATS_LOT = {
  ok: { libelle: traduire("Bon¦état"), ton: "succes" },
  bientot: { libelle: traduire("À écouler"), ton: "alerte" },
  perime: { libelle: traduire("Périmé"), ton: "danger" },
  rappele: { libelle: traduire("Rappelé"), ton: "danger" },
} as const;

export type EtatLot = keyof typeof ETATS_LOT;

export interface LotEnStock {
  articleId: string;
  quantite: number;
  /** Last day of use. */
  peremption: Jour;
  recuLe: string;
  lot?: string;
}

export type Rappels = readonly Pick<RappelLot, "articleId" | "lot">[];
type Etiquette = Pick<LotEnStock, "articleId" | "lot" | "peremption">;

/** Neither case nor the spaces around it tell two lots apart. */
export const cleLot = (lot: string | undefined) => lot?.trim().toLowerCase() ?? "";

export const estRappele = ({ articleId, lot }: Pick<Etiquette, "articleId" | "lot">, rappels: Rappels) =>
  cleLot(lot) !== "" && rappels.some((r) => r.articleId === articleId && cleLot(r.lot) === cleLot(lot));

export function etatLot(lot: Etiquette, aujourdhui: Jour, rappels: Rappels): EtatLot {
  if (estRappele(lot, rappels)) return "rappele";
  if (lot.peremption < aujourdhui) return "perime";
  return joursEcoules(aujourdhui, lot.peremption) <= joursBientotPerime ? "bientot" : "ok";
}

/** Neither expired nor recalled. */
export const seVend = (lot: Etiquette, aujourdhui: Jour, rappels: Rappels) =>
  lot.peremption >= aujourdhui && !estRappele(lot, rappels);

/** Quantity of each article held in expired or recalled lots. */
export function quantitesBloquees(
  lots: readonly LotEnStock[],
  aujourdhui: Jour,
  rappels: Rappels,
): Map<string, number> {
  const bloquees = new Map<string, number>();
  for (const lot of lots)
    if (!seVend(lot, aujourdhui, rappels))
      bloquees.set(lot.articleId, (bloquees.get(lot.articleId) ?? 0) + lot.quantite);
  return bloquees;
}

interface ArticleAServir {
  qte: number;
  composition?: readonly ConsommationArticle[];
  lots?: LotVendu[];
}

/** Gives each article about to be sold the lots that it takes, the first to expire first. */
export function affecterLotsLignes<A extends ArticleAServir>(
  articles: readonly A[],
  lots: readonly LotEnStock[],
  aujourdhui: Jour,
  rappels: Rappels,
): A[] {
  const rayon = lots
    .filter((lot) => lot.quantite > 0 && seVend(lot, aujourdhui, rappels))
    .map((lot) => ({ ...lot }))
    .sort((a, b) => comparerTextes(a.peremption, b.peremption));
  return articles.map(({ lots: _anciens, ...article }) => {
    const pris = (article.composition ?? []).flatMap(({ articleId, quantite }) =>
      servir(
        rayon.filter((lot) => lot.articleId === articleId),
        article.qte * quantite,
      ),
    );
    return { ...article, ...(pris.length && { lots: pris }) } as A;
  });
}

/** What the lots don't hold goes on the last one used. */
function servir(lots: readonly LotEnStock[], quantite: number): LotVendu[] {
  const pris: LotVendu[] = [];
  const noter = ({ articleId, lot, peremption }: LotEnStock, qte: number) =>
    pris.push({ articleId, ...(lot && { lot }), peremption, qte: arrondiQuantite(qte) });
  let besoin = quantite;
  for (const lot of lots) {
    if (besoin <= TOLERANCE_QUANTITE) return pris;
    if (lot.quantite <= TOLERANCE_QUANTITE) continue;
    const part = Math.min(lot.quantite, besoin);
    lot.quantite -= part;
    besoin -= part;
    noter(lot, part);
  }
  if (besoin <= TOLERANCE_QUANTITE) return pris;
  const dernier = pris.at(-1);
  if (dernier) dernier.qte = arrondiQuantite(dernier.qte + besoin);
  else if (lots.length) noter(lots.at(-1)!, besoin);
  return pris;
}

export interface VenteDeLot {
  date: string;
  qte: number;
  produit: string;
  ticket?: string;
  client?: string;
  /** Where the buyer has an account: an insurer's is not theirs. */
  clientId?: string;
}

const avecLots = filtreStable((ligne: Ligne): ligne is Ligne & { lots: LotVendu[] } => !!ligne.lots?.length);

/** Sales that took from a lot, newest first. */
export function tracerLot(
  articleId: string,
  lot: string,
  { lignes, annulations, tickets, paiements }: Collections,
  nomClient: (clientId: string) => string,
): VenteDeLot[] {
  const cle = cleLot(lot);
  const annulees = indexer(annulations, "ligneId");
  const somme = (lots: readonly LotVendu[]) => sommeDe(lots, ({ qte }) => qte);
  const ventes: VenteDeLot[] = [];
  for (const { _id, creeLe: date, nom: produit, qte, commandeId, lots } of avecLots(lignes)) {
    const deArticle = lots.filter((l) => l.articleId === articleId);
    const duLot = deArticle.filter((l) => cleLot(l.lot) === cle);
    if (!duLot.length || annulees.has(_id)) continue;
    const { ticket } = ticketDeCommande(tickets, commandeId);
    const paiement = paiementNomme(ticket?.commandes ?? [commandeId], paiements);
    const assure = paiement?.tiersPayant?.assure;
    const clientId = assure ? undefined : (paiement?.clientId ?? ticket?.client?.id);
    const client = assure ?? (clientId && nomClient(clientId));
    const total = somme(deArticle);
    ventes.push({
      date,
      qte: total > 0 ? Math.round(((qte * somme(duLot)) / total) * 100) / 100 : qte,
      produit,
      ...(ticket && { ticket: ticket.numero }),
      ...(client && { client }),
      ...(clientId && { clientId }),
    });
  }
  return ventes.sort((a, b) => comparerTextes(b.date, a.date));
}

/** The first payment that tells who bought. */
const paiementNomme = (commandes: readonly string[], paiements: Collections["paiements"]) => {
  const parCommande = indexer(paiements, "commandeId");
  return trierParDate(commandes.flatMap((id) => parCommande.get(id) ?? [])).find(
    ({ tiersPayant, clientId }) => tiersPayant || clientId,
  );
};
