/*
 * Rebuilds the story of one article from the raw documents: movements, counts, returns,
 * cancellations and sales. Each source is turned into entries of the same shape, which
 * historiqueArticle gathers and sorts by date. A returnable packaging follows the same path with
 * another matching rule and the opposite sign, because it gains when its drinks are sold. Sales
 * are grouped by local day, while the other sources keep one entry per event and matching line.
 * Sales and returns consult the same first cancellations, so they agree on which lines were
 * erased.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Retour } from "@/core/data/documents/ventes";
import { indexerParId, memoriser, sommeChamp, trierParDate } from "@/core/data/listes";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { comptesRevus } from "@/domain/stock/comptesRevus";
import { MOUVEMENTS_EMBALLAGE } from "@/domain/stock/emballages";
import { emballageLe } from "@/domain/stock/histoireArticles";
import { stockCourant } from "@/domain/stock/niveaux";
import { consoRevenue } from "@/domain/stock/retoursStock";
import { estStockInitial } from "@/domain/stock/stockInitial";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { ecartCompte, motifPerte, quantiteSignee, sensMouvement } from "../log/journalStock";

export interface EntreeHistorique {
  /**
   * Identifies the entry in the displayed list.
   */
  cle: string;
  le: string;
  libelle: string;
  detail: string;
  /** What it added to the stock; a count sets it instead. */
  change?: number;
}

function deMouvement(mouvement: Mouvement, articleId: string, auteur: string): EntreeHistorique[] {
  const { _id, creeLe, nature, fournisseur, note, lignes } = mouvement;
  // Initial stock is tested first, so that it isn't labelled by its nature. Natures other than
  // reception and loss take their label from the packaging table.
  const libelle = () => {
    if (estStockInitial(mouvement)) return traduire("Stock initial");
    if (nature === "reception") return traduire("Réception");
    if (nature === "perte")
      return traduire("Perte : {motif}", { motif: motifPerte(mouvement).toLowerCase() });
    return MOUVEMENTS_EMBALLAGE[nature].libelle;
  };
  // A movement may list the article twice, so each matching line has its own entry, and its rank
  // keeps the keys apart. The supplier is left out for losses, and the note for receptions.
  return lignes.flatMap((ligne, rang) =>
    ligne.articleId === articleId
      ? {
          cle: `${_id} ${rang}`,
          le: creeLe,
          libelle: libelle(),
          detail: joindre(nature !== "perte" && fournisseur, nature !== "reception" && note, auteur),
          change: sensMouvement(mouvement) * ligne.quantite,
        }
      : [],
  );
}

function deComptage(
  inventaire: Inventaire,
  { _id: articleId, unite }: Article,
  auteur: string,
): EntreeHistorique[] {
  const { _id, creeLe, lignes } = inventaire;
  const ligne = lignes.find((comptee) => comptee.articleId === articleId);
  // An inventory that didn't cover the article leaves no entry.
  if (!ligne) return [];
  // The first stock had nothing to be compared with, so its gap isn't mentioned.
  const initial = estStockInitial(inventaire);
  return [
    {
      cle: _id,
      le: creeLe,
      libelle: initial ? traduire("Stock initial") : traduire("Inventaire"),
      detail: joindre(
        traduire("Compté {quantite}", { quantite: quantiteAvecUnite(ligne.compte, unite) }),
        !initial && traduire("écart {ecart}", { ecart: quantiteSignee(ecartCompte(ligne)) }),
        auteur,
      ),
    },
  ];
}

/** What of some goods moves an article: itself, or the drinks that leave it empty. */
function partArticle(article: Article, articles: Collections["articles"]) {
  const parId = indexerParId(articles);
  // A packaging is matched through the drink and the date, since emballageLe is asked which
  // packaging the drink had at that moment. Any other article is matched by its own id, whatever
  // the date.
  const concerne = article.consigne
    ? (articleId: string, le: string) => emballageLe(parId.get(articleId), le) === article._id
    : (articleId: string) => articleId === article._id;
  // Documents without consumption count as an empty list, and lines at zero or below are ignored.
  return (conso: readonly ConsommationArticle[] = [], le: string) =>
    conso.filter(({ articleId, quantite }) => concerne(articleId, le) && quantite > 0);
}

/** The first cancellation of each line: the one that counts. */
const premieresAnnulations = memoriser(
  (annulations: readonly Annulation[]) =>
    new Map(
      trierParDate(annulations)
        .reverse()
        .map((annulation) => [annulation.ligneId, annulation]),
    ),
);

/** One entry a day: what sales took of the article, or the empties that they left. */
function ventesParJour(
  article: Article,
  { articles, lignes, annulations }: Collections,
  fuseau: string,
): EntreeHistorique[] {
  // A Map keeps the last value given for a key, so the reversed date order used to build this one
  // leaves the earliest cancellation of each line.
  const annulees = premieresAnnulations(annulations);
  // A cancellation without conso means the goods never left, and the line is skipped. With a
  // conso, the sale remains in its day and the goods come back as a separate entry.
  const estEffacee = (ligneId: string) => annulees.has(ligneId) && !annulees.get(ligneId)?.conso;
  const partDe = partArticle(article, articles);
  const jours = new Map<string, { le: string; quantite: number; lignes: number }>();
  for (const { _id, creeLe, conso } of lignes) {
    const prises = partDe(conso, creeLe);
    if (!prises.length || estEffacee(_id)) continue;
    // The day is that of the establishment, not of UTC: a sale at 23:30 UTC belongs to the next
    // day in a zone one hour ahead.
    const jour = jourDansFuseau(creeLe, fuseau);
    const connu = jours.get(jour) ?? { quantite: 0, lignes: 0 };
    // Lines come in their order: the day's entry stands where its last one does.
    jours.set(jour, {
      le: creeLe,
      quantite: connu.quantite + sommeChamp(prises, "quantite"),
      lignes: connu.lignes + 1,
    });
  }
  // Rounding comes after the sum because decimals drift: 0.1 + 0.2 gives 0.30000000000000004. The
  // sum is positive for empties left and turned negative for goods sold.
  return [...jours].map(([jour, { le, quantite, lignes: nombre }]) => ({
    cle: jour,
    le,
    libelle: article.consigne ? traduire("Vides laissés par les ventes") : traduire("Ventes de la journée"),
    detail: traduirePluriel(nombre, "{n} ligne de commande", "{n} lignes de commande"),
    change: arrondiQuantite(article.consigne ? quantite : -quantite),
  }));
}

/** What happened to an article, newest first. */
export function historiqueArticle(
  article: Article,
  donnees: Collections,
  fuseau: string,
): EntreeHistorique[] {
  const auteur = (parId: IdPersonne | undefined) => nomUtilisateur(donnees, parId);
  const annulees = premieresAnnulations(donnees.annulations);
  const partDe = partArticle(article, donnees.articles);
  /** What came back to the shelf, and left no empty. */
  const revenu = (
    { _id: cle, creeLe: le, parId }: Retour | Annulation,
    conso: readonly ConsommationArticle[] | undefined,
    libelle: string,
  ) =>
    partDe(conso, le).map(({ quantite }) => {
      // Two beers brought back add 2 to the beer but take 2 off its empty bottle, because the
      // day's sales had already counted those empties.
      const change = article.consigne ? -quantite : quantite;
      return { cle, le, libelle, detail: auteur(parId), change };
    });
  // Counts pass through comptesRevus first, so the gaps shown are those it returns. The sort
  // compares dates as text, later ones first, and entries with equal dates keep the order of this
  // list.
  return [
    ...donnees.mouvements.flatMap((m) => deMouvement(m, article._id, auteur(m.parId))),
    ...comptesRevus(donnees.inventaires, stockCourant(donnees), debutGarde()).flatMap((i) =>
      deComptage(i, article, auteur(i.parId)),
    ),
    ...donnees.retours.flatMap((retour) =>
      revenu(
        retour,
        consoRevenue(retour, annulees, donnees),
        traduire("Retour · {numero}", { numero: retour.ticketNumero }),
      ),
    ),
    ...[...annulees.values()].flatMap((annulation) =>
      revenu(annulation, annulation.conso, traduireStocke(annulation.motif)),
    ),
    ...ventesParJour(article, donnees, fuseau),
  ].sort((a, b) => comparerTextes(b.le, a.le));
}
