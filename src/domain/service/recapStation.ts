/*
 * Sums up what one preparation station sold over a period and how its share of each bill was paid.
 * The station's lines are grouped by the principal order of their bill, and each bill is then
 * handled once: its lines are valued, its articles added up, and its payments and returns counted
 * in proportion to the station's part of its value. Shares stay fractional through the whole loop
 * and are rounded when the result is built, so the rounded details may not add up exactly to the
 * rounded totals. The collections are read and left unchanged.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import { parCreation } from "@/core/data/documents/ordres";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Ligne, Paiement, Retour } from "@/core/data/documents/ventes";
import { grouper, indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { type ArticleCompte, articleCompte } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { comptesClients } from "@/domain/customers/comptesClients";
import { commandePrincipale, estCloturee, groupeCommandes } from "@/domain/orders/commandes";
import { lignesActives, sePrepare } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { renduSansArticle } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { type CanalMobile, canalPaiement, estCanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { estPrepaye } from "@/domain/payments/modesPaiement";

export type ClePaiement = Canal | "ardoise" | "prepaye";

export const libellePaiement = (cle: ClePaiement): string => {
  if (cle === "ardoise") return traduire("Ardoise (impayé)");
  return cle === "prepaye" ? traduire("Carte prépayée ou acompte") : LIBELLES_CANAUX[cle];
};

interface PartPaiement {
  id: string;
  creeLe: string;
  table: string;
  /** The station's share of the payment. */
  part: number;
  /** The whole payment. */
  montant: number;
}

export interface RecapJourStation {
  articles: (ArticleCompte & { total: number; diluant: boolean })[];
  /**
   * Value of the station's lines, paid or not.
   */
  total: number;
  /** By channel, less what was given back by it, the largest first. */
  regle: Map<ClePaiement, number>;
  /** What open bills still owe, and settled ones that were added to. */
  attente: number;
  /** What settled bills did not collect: discounts, free articles. */
  reduit: number;
  /**
   * Payments as they were taken: returns lower `regle` but not these two lists.
   */
  mobile: (PartPaiement & { canal: CanalMobile; reference?: string })[];
  ardoises: (PartPaiement & { client: string })[];
}

/** Value of each line of a bill: a composed menu is shared equally among what is served with it. */
function valeursAddition(actives: readonly Ligne[]): Map<string, number> {
  const parId = indexerParId(actives);
  const servies = indexer(actives, "parentId");
  const valeurs = new Map<string, number>();
  for (const ligne of actives) {
    // The price of a menu goes to the lines served under it, so the menu itself gets no entry. A
    // menu with nothing active under it falls through and keeps its own amount.
    if (ligne.formule && servies.has(ligne._id)) continue;
    const menu = ligne.parentId ? parId.get(ligne.parentId) : undefined;
    // A menu of 6,000 with three lines served under it gives 2,000 to each, whichever station
    // prepares them. A line under any other parent is worth 0.
    if (menu?.formule) valeurs.set(ligne._id, montantLigne(menu) / (servies.get(menu._id)?.length ?? 1));
    else valeurs.set(ligne._id, ligne.parentId ? 0 : montantLigne(ligne));
  }
  return valeurs;
}

/**
 * Prepaid is tested before the channel. A payment for which no channel is found counts as a debt
 * of the guest.
 */
const clePaiement = (paiement: Paiement, moyens: readonly MoyenPaiement[]): ClePaiement =>
  estPrepaye(paiement) ? "prepaye" : (canalPaiement(paiement, moyens) ?? "ardoise");

interface PartStation {
  paiement: Paiement;
  cle: ClePaiement;
  part: number;
}

interface PartRendue {
  cle: ClePaiement;
  part: number;
  /** Of it, what was given back for no article. */
  sansArticle: number;
}

/** What a return took from the till of a station's share; a credit note takes nothing. `partDe`: its share of an article. */
function partRendue(
  { lignes, montant, mode, operateur }: Retour,
  partDe: (ligneId: string) => number,
  moyens: readonly MoyenPaiement[],
): PartRendue | [] {
  // Without a channel no money moved, and without a value there is nothing to divide by: both
  // cases return an empty list, which `flatMap` drops.
  const cle = canalPaiement({ mode, operateur }, moyens);
  const entier = sommeDe(lignes, montantLigne);
  if (!cle || !entier) return [];
  // The amount given back is spread over the returned lines by value. With lines of 3,000 and
  // 1,000 and 2,000 given back, the first line stands for 1,500, and a station that has half of it
  // bears 750.
  const partLigne = (ligne: Retour["lignes"][number]) =>
    (partDe(ligne.ligneId) * montantLigne(ligne) * montant) / entier;
  // Each line is tested alone, as if it were a return of its own, because one return can mix both
  // kinds.
  const sansArticle = lignes.filter((ligne) => renduSansArticle({ lignes: [ligne] }));
  return { cle, part: sommeDe(lignes, partLigne), sansArticle: sommeDe(sansArticle, partLigne) };
}

/** How the share of a station in a bill was paid: what is missing is still awaited, or was taken off the bill. */
function paiementAddition(
  donnees: Collections,
  principale: string,
  { siennes, valeurs }: { siennes: readonly Ligne[]; valeurs: ReadonlyMap<string, number> },
  moyens: readonly MoyenPaiement[],
) {
  // A line without an entry counts 0, as does a menu whose price went to what was served with it.
  const valeur = (lignes: readonly Ligne[]) => sommeDe(lignes, ({ _id }) => valeurs.get(_id) ?? 0);
  const actives = lignesActives(donnees, principale);
  const [vendu, addition] = [valeur(siennes), valeur(actives)];
  // The station's part of the whole bill, from 0 to 1: lines worth 3,000 in a bill of 10,000 give
  // 0.3, so a payment of 5,000 counts for 1,500. `siennes` stops at the period while `actives`
  // does not, so lines sold outside it reduce the rate.
  const taux = addition > 0 ? Math.min(1, vendu / addition) : 0;
  // Payments and returns may hang on any order of the group, so all of them are read. At a rate of
  // 0 none is.
  const deAddition = <D extends { commandeId: string }>(liste: readonly D[]) =>
    (taux > 0 ? groupeCommandes(donnees, principale) : []).flatMap(
      (commandeId) => indexer(liste, "commandeId").get(commandeId) ?? [],
    );
  const parts = deAddition(donnees.paiements).map(
    (paiement): PartStation => ({
      paiement,
      cle: clePaiement(paiement, moyens),
      part: paiement.montant * taux,
    }),
  );
  // The station's share of a returned line together with what is under it, so that a returned menu
  // is divided among the stations that served it. If nothing of it has a value among the active
  // lines, the rate of the whole bill stands in.
  const partDe = (ligneId: string) => {
    const servie = ({ _id, parentId }: Ligne) => _id === ligneId || parentId === ligneId;
    const entiere = valeur(actives.filter(servie));
    return entiere ? valeur(siennes.filter(servie)) / entiere : taux;
  };
  const rendus = deAddition(donnees.retours).flatMap((retour) => partRendue(retour, partDe, moyens));
  // Only money given back for no article reduces what was paid here. The full parts of the returns
  // still reach `regle`.
  const paye = sommeDe(parts, ({ part }) => part) - sommeDe(rendus, ({ sansArticle }) => sansArticle);
  // Held at zero, so that a bill paid in excess doesn't hide what another one lacks.
  const manque = Math.max(0, vendu - paye);
  // A settled bill owes again what was added to it since.
  const attente = estCloturee(donnees, principale)
    ? Math.min(manque, totauxCommande(donnees, principale).reste * taux)
    : manque;
  // On an open bill the two are equal and nothing is reduced. On a settled one with 3,000 sold,
  // 2,400 paid and nothing left to pay, the 600 missing are a reduction.
  return { parts, rendus, vendu, attente, reduit: manque - attente };
}

/**
 * What a station sold in [debut, fin[, and how its share of each bill was paid: a payment of a bill counts for the part
 * that the station has in it.
 */
export function recapStation(
  donnees: Collections,
  station: string,
  { debut, fin }: { debut: string; fin: string },
  moyens: readonly MoyenPaiement[],
): RecapJourStation {
  const annulees = indexer(donnees.annulations, "ligneId");
  // The bounds are compared as text, so they must be written in the same format as `creeLe`.
  const vendues = donnees.lignes.filter(
    (ligne) =>
      ligne.creeLe >= debut &&
      ligne.creeLe < fin &&
      ligne.station === station &&
      sePrepare(ligne) &&
      !annulees.has(ligne._id),
  );
  // Merged orders share one principal order. Grouping by it keeps their common payments from being
  // counted once per order.
  const additions = grouper(vendues, ({ commandeId }) => commandePrincipale(donnees, commandeId));

  const articles = new Map<string, RecapJourStation["articles"][number]>();
  const parts: PartStation[] = [];
  const rendus: PartRendue[] = [];
  const sommes = { total: 0, attente: 0, reduit: 0 };
  for (const [principale, siennes] of additions) {
    // Valued from all the active lines of the bill, other stations' included, since these set how
    // a menu is shared.
    const valeurs = valeursAddition(lignesActives(donnees, principale));
    for (const ligne of siennes) {
      const { qte, ...compte } = articleCompte(ligne, donnees.produits);
      // The first line met of an article decides whether it is listed as a diluent.
      const article = articles.get(compte.cle) ?? { ...compte, qte: 0, total: 0, diluant: !!ligne.diluant };
      // Rounded at each addition, so that fractional quantities don't pile up floating-point
      // residue.
      article.qte = arrondiQuantite(article.qte + qte);
      article.total += valeurs.get(ligne._id) ?? 0;
      articles.set(article.cle, article);
    }
    const paye = paiementAddition(donnees, principale, { siennes, valeurs }, moyens);
    parts.push(...paye.parts);
    rendus.push(...paye.rendus);
    sommes.total += paye.vendu;
    sommes.attente += paye.attente;
    sommes.reduit += paye.reduit;
  }

  const clients = comptesClients(donnees);
  const detail = ({ paiement, part }: PartStation): PartPaiement => ({
    id: paiement._id,
    creeLe: paiement.creeLe,
    table: libelleTableCommande(donnees, paiement.commandeId),
    part: Math.round(part),
    montant: paiement.montant,
  });
  // Returns enter as negative movements, which makes the sum of each channel net.
  const mouvements = [...parts, ...rendus.map(({ cle, part }) => ({ cle, part: -part }))];
  // Diluents come after the other articles; within each kind the highest total comes first, then
  // the largest quantity.
  return {
    articles: [...articles.values()]
      .map((article) => ({ ...article, total: Math.round(article.total) }))
      .sort((a, b) => Number(a.diluant) - Number(b.diluant) || b.total - a.total || b.qte - a.qte),
    total: Math.round(sommes.total),
    regle: new Map(
      [...grouper(mouvements, ({ cle }) => cle)]
        .map(([cle, siens]) => [cle, Math.round(sommeDe(siens, ({ part }) => part))] as const)
        .sort(([, a], [, b]) => b - a),
    ),
    attente: Math.round(sommes.attente),
    reduit: Math.round(sommes.reduit),
    mobile: parts
      .flatMap((part) =>
        estCanalMobile(part.cle)
          ? { ...detail(part), canal: part.cle, reference: part.paiement.reference }
          : [],
      )
      .sort(parCreation),
    ardoises: parts
      .filter(({ cle }) => cle === "ardoise")
      .map((part) => ({
        ...detail(part),
        client: clients.get(part.paiement.clientId ?? "")?.client.nom ?? traduire("Client"),
      }))
      .sort(parCreation),
  };
}
