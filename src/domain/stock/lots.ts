/*
 * Defines how lots are told apart, ordered and judged fit for sale, and traces the sales that took
 * from one. Names are compared through `cleLot`, and dates as text, which works because their year
 * comes first. `estRappele` serves both the state that is shown and the test that decides a sale,
 * and `quantitesBloquees` adds up what that test refuses. `tracerLot` starts from the sales and
 * looks up their cancellations, ticket and payments.
 */
import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { RappelLot } from "@/core/data/documents/stock";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, sommeDe, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joursEcoules } from "@/core/settings/jours";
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

export type Rappels = readonly Pick<RappelLot, "articleId" | "lot">[];
type Etiquette = Omit<PartLot, "qte">;

/** Neither case nor the spaces around it tell two lots apart. */
export const cleLot = (lot: string | undefined) => lot?.trim().toLowerCase() ?? "";

/** What tells the lots of one article apart. */
export const etiquetteLot = ({ lot, peremption }: Etiquette) => `${peremption} ${cleLot(lot)}`;

/** What has no date outlasts every date. */
export const SANS_DATE = "9999";

/** The first to expire first, undated goods last. */
export const ordreLots = (a: Etiquette, b: Etiquette) =>
  comparerTextes(a.peremption ?? SANS_DATE, b.peremption ?? SANS_DATE) ||
  comparerTextes(cleLot(b.lot), cleLot(a.lot));

/**
 * A lot without a name can't be recalled: without the first test, a recall with a blank lot would
 * block all the unnamed goods of its article.
 */
export const estRappele = ({ articleId, lot }: Etiquette, rappels: Rappels) =>
  cleLot(lot) !== "" && rappels.some((r) => r.articleId === articleId && cleLot(r.lot) === cleLot(lot));

/**
 * The order of the tests matters: a recalled lot is "rappele" even when it has also expired or has
 * no date.
 */
export function etatLot(lot: Etiquette, aujourdhui: Jour, rappels: Rappels): EtatLot {
  if (estRappele(lot, rappels)) return "rappele";
  if (!lot.peremption) return "ok";
  // Strictly before: a lot that expires today may still be sold today, as in `seVend`.
  if (lot.peremption < aujourdhui) return "perime";
  return joursEcoules(aujourdhui, lot.peremption) <= joursBientotPerime ? "bientot" : "ok";
}

/** Neither expired nor recalled. */
export const seVend = (lot: Etiquette, aujourdhui: Jour, rappels: Rappels) =>
  (lot.peremption ?? SANS_DATE) >= aujourdhui && !estRappele(lot, rappels);

/** Quantity of each article held in expired or recalled lots. */
export function quantitesBloquees(
  lots: readonly PartLot[],
  aujourdhui: Jour,
  rappels: Rappels,
): Map<string, number> {
  // Articles with nothing blocked get no entry, so callers must read a missing one as zero.
  const bloquees = new Map<string, number>();
  for (const lot of lots)
    if (!seVend(lot, aujourdhui, rappels))
      bloquees.set(lot.articleId, (bloquees.get(lot.articleId) ?? 0) + lot.qte);
  return bloquees;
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

/**
 * A sale that records no lots can't be traced and is left out.
 */
const avecLots = filtreStable((ligne: Ligne): ligne is Ligne & { lots: PartLot[] } => !!ligne.lots?.length);

/** Sales that took from a lot, newest first. */
export function tracerLot(
  articleId: string,
  lot: string,
  { lignes, annulations, tickets, paiements }: Collections,
  nomClient: (clientId: string) => string,
): VenteDeLot[] {
  const cle = cleLot(lot);
  const annulees = indexer(annulations, "ligneId");
  const somme = (lots: readonly PartLot[]) => sommeDe(lots, ({ qte }) => qte);
  const ventes: VenteDeLot[] = [];
  for (const { _id, creeLe: date, nom: produit, qte, commandeId, lots } of avecLots(lignes)) {
    const deArticle = lots.filter((l) => l.articleId === articleId);
    const duLot = deArticle.filter((l) => cleLot(l.lot) === cle);
    if (!duLot.length || annulees.has(_id)) continue;
    const { ticket } = ticketDeCommande(tickets, commandeId);
    // All the orders of the ticket are searched, since the payment that names the buyer may be
    // attached to another one. Without a ticket, only the sale's own order counts.
    const paiement = paiementNomme(ticket?.commandes ?? [commandeId], paiements);
    const assure = paiement?.tiersPayant?.assure;
    // For an insured buyer the payment's account is the insurer's, so no account is given and the
    // name comes from the payment itself.
    const clientId = assure ? undefined : (paiement?.clientId ?? ticket?.client?.id);
    const client = assure ?? (clientId && nomClient(clientId));
    // Lots count units of the article while `qte` counts the product sold, so the lot gets its
    // share: 2 packs that took 20 pieces, 5 of them from this lot, give 2 × 5 / 20 = 0.5. If the
    // total isn't positive, the full quantity is kept, which avoids dividing by zero.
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
  // Payments are gathered order by order, so they need sorting by date before the first is picked.
  // Those with neither insurer nor account are passed over.
  return trierParDate(commandes.flatMap((id) => parCommande.get(id) ?? [])).find(
    ({ tiersPayant, clientId }) => tiersPayant || clientId,
  );
};
