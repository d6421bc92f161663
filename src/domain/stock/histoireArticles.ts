/*
 * Turns counts, movements, sales, returns, cancellations, cost changes and recalls into facts,
 * filed under each article they concern. All the noter functions end in noter, which drops
 * articles that aren't followed and marks the others in touches. Documents can be added over time:
 * a late cancellation rewrites the facts of a sale already noted. Cancellations go in before the
 * sales and returns that come with them, since both look them up in annulees.
 */
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle, PartLot } from "@/core/data/documents/commun";
import type { CoutArticle, Inventaire, Mouvement, RappelLot } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import { dateLigneInventaire } from "@/core/data/listes";
import { COMPTEURS_MOUVEMENT, entreEnStock } from "./natures";
import { consoRevenue, lignesRendues, lotsRendus } from "./retoursStock";
import { estStockInitial } from "./stockInitial";
import type { Fait } from "./suiviArticle";
import { prendreLots } from "./suiviLots";

/** The packaging in which an article left the shelf. */
export function emballageLe(article: Article | undefined, instant: string): string | undefined {
  // The instant is cut to the length of jusquau, so a bare day such as 2027-03-10 includes all its
  // hours. The first match wins, which needs the oldest period first. A past period without
  // packaging gives undefined, not today's packaging.
  const ancien = article?.avant?.find(({ jusquau }) => instant.slice(0, jusquau.length) <= jusquau);
  return (ancien ?? article)?.emballageId;
}

interface Deplacement extends Pick<Fait, "creeLe" | "rang" | "source" | "annuleLe"> {
  conso: readonly ConsommationArticle[] | undefined;
  lots?: readonly PartLot[] | undefined;
  /** 1 for what leaves, -1 for what comes back. */
  sens: 1 | -1;
}

/** What happened to each stock article, as the documents that are noted here tell it. */
export function histoireArticles(suivis: readonly Article[]) {
  const articles = new Map(suivis.map((article) => [article._id, article]));
  // In the order in which they were noted, not by date.
  const faits = new Map<string, Fait[]>();
  const comptes = new Map<string, readonly Fait[]>();
  /** The first cancellation of each line. */
  const annulees = new Map<string, Annulation>();
  /** Those whose state has to be worked out again. */
  const touches = new Set(articles.keys());

  // Adds to the existing array in place, whereas revoir and noterCompte put a new one in the map.
  const noter = (articleId: string, fait: Fait) => {
    if (!articles.has(articleId)) return;
    const connus = faits.get(articleId);
    if (connus) connus.push(fait);
    else faits.set(articleId, [fait]);
    touches.add(articleId);
  };

  /** A device whose clock ran ahead doesn't keep its count above the one that was put in its place. */
  const noterCompte = (articleId: string, fait: Fait) => {
    const deja = comptes.get(articleId) ?? [];
    // The replacement may be noted first; the count that it replaces is then skipped if its date
    // is the same or later.
    if (deja.some(({ remplace, creeLe }) => remplace === fait.compte && creeLe <= fait.creeLe)) return;
    const evince = fait.remplace && deja.find(({ compte }) => compte === fait.remplace);
    // Say a count dated 10:05 is replaced by one dated 10:00: left in, the 10:05 one would come
    // last and win. A replaced count with an earlier date stays, since its replacement follows it
    // anyway.
    if (evince && evince.creeLe >= fait.creeLe)
      faits.set(
        articleId,
        (faits.get(articleId) ?? []).filter((autre) => autre !== evince),
      );
    comptes.set(articleId, [...deja, fait]);
    noter(articleId, fait);
  };

  const noterInventaire = (inventaire: Inventaire) => {
    // The same key as the one by which comptesRevus finds a count again.
    const source = inventaire.creeLe + inventaire._id;
    for (const ligne of inventaire.lignes) {
      const creeLe = dateLigneInventaire(inventaire, ligne);
      const { compte: quantite, coutMoyen: cout, theorique, lots, remplace } = ligne;
      const fait = { creeLe, type: "inventaire", rang: 0, quantite, cout, theorique, lots, source } as const;
      noterCompte(ligne.articleId, { ...fait, compte: inventaire._id, remplace });
    }
  };

  const noterMouvement = (mouvement: Mouvement) => {
    const { _id: source, creeLe, nature, lignes } = mouvement;
    const compteur = COMPTEURS_MOUVEMENT[nature];
    const initial = estStockInitial(mouvement);
    const type = entreEnStock(mouvement) ? "entree" : "sortie";
    for (const { articleId, quantite, cout, lot, peremption, lots } of lignes) {
      const coutRecu = nature === "reception" ? cout : undefined;
      // A lot or an expiry date on the line itself stands for its whole quantity; a list of lots,
      // when there is one, goes first.
      const duLot = lot || peremption ? [{ articleId, lot, peremption, qte: quantite }] : undefined;
      const fait = { creeLe, type, rang: 1, compteur, quantite, initial, source } as const;
      noter(articleId, { ...fait, cout: coutRecu, lots: lots ?? duLot });
    }
  };

  /** What clients take or bring back, with the empties that they leave. */
  const noterClients = ({ conso = [], lots = [], sens, ...fait }: Deplacement) => {
    // Copies, so that taking from the parts can't alter the lots of the document.
    const parts = lots.map((lot) => ({ ...lot }));
    for (const { articleId, quantite: nombre } of conso) {
      // The sign goes into the fact only; lots are taken with the plain quantity.
      const quantite = sens * nombre;
      const siennes = parts.filter((lot) => lot.articleId === articleId);
      // A recipe may name an article twice.
      const pris = siennes.length ? prendreLots(articleId, nombre, siennes) : undefined;
      noter(articleId, { ...fait, quantite, type: "sortie", compteur: "ventes", lots: pris });
      // The packaging is the one in use at the date of this document. Selling 3 bottles notes 3
      // empties, and bringing them back notes -3.
      const emballage = emballageLe(articles.get(articleId), fait.creeLe);
      if (emballage) noter(emballage, { ...fait, quantite, type: "vide", compteur: "vides" });
    }
  };

  /** Since when a sale never was. Goods that had been set aside come back instead, and it stays. */
  const effaceeLe = (ligneId: string) => {
    // A cancellation that carries conso leaves the sale as it was, because annuler notes those
    // goods as coming back. Erasing the sale as well would return them twice.
    const annulation = annulees.get(ligneId);
    return annulation?.conso ? undefined : annulation?.creeLe;
  };

  const noterVente = ({ _id: source, creeLe, conso, lots }: Ligne) => {
    if (conso) noterClients({ creeLe, rang: 2, source, conso, lots, sens: 1, annuleLe: effaceeLe(source) });
  };

  const noterRetour = (retour: Retour, ventes: Pick<Collections, "lignes" | "retours">) => {
    const { _id: source, creeLe, conso } = retour;
    if (!conso?.length) return;
    // Called only when the return names no lots itself, and it searches the sales only if
    // something perishable came back.
    const trouver = () => {
      const perissable = conso.some(({ articleId }) => articles.get(articleId)?.perissable);
      return perissable ? lotsRendus(conso, lignesRendues(retour, ventes.lignes)) : undefined;
    };
    const revenue = consoRevenue(retour, annulees, ventes);
    const reprise = { creeLe, rang: 3, source, sens: -1 } as const;
    noterClients({ ...reprise, conso: revenue, lots: retour.lots ?? trouver() });
    // Compared by reference: getting the same array back means that there is nothing to split.
    if (revenue === conso) return;
    // ISO dates sort as text, so the first is the earliest cancellation among the returned lines.
    const annuleLe =
      retour.lignes.flatMap(({ ligneId }) => annulees.get(ligneId)?.creeLe ?? []).sort()[0] ?? creeLe;
    // Matched by position, so revenue must keep the order of conso. If 5 came back and revenue
    // holds 3, the other 2 are noted as a return that is itself void from annuleLe on.
    const jamaisParties = conso.map(({ articleId, quantite }, rang) => ({
      articleId,
      quantite: quantite - (revenue[rang]?.quantite ?? 0),
    }));
    noterClients({ ...reprise, conso: jamaisParties, annuleLe });
  };

  const noterCout = ({ _id: source, creeLe, articleId, cout, ancien }: CoutArticle) =>
    noter(articleId, { creeLe, type: "cout", rang: 4, quantite: 0, cout, ancien, source });

  // Moves nothing: both quantities are 0, and the fact only names the lot.
  const noterRappel = ({ _id: source, creeLe, articleId, lot }: RappelLot) =>
    noter(articleId, {
      creeLe,
      type: "rappel",
      rang: 5,
      quantite: 0,
      lots: [{ articleId, lot, qte: 0 }],
      source,
    });

  /** Says anew what was noted of a document. */
  const revoir = (
    { _id, creeLe, conso = [] }: Ligne | Annulation,
    redire: (fait: Fait) => Fait | readonly Fait[],
  ) => {
    // Follows the articles and packaging under which noterClients filed the document. An article
    // named twice is gone through twice, so redire must give the same result when applied again.
    for (const { articleId } of conso)
      for (const id of [articleId, emballageLe(articles.get(articleId), creeLe)]) {
        const connus = id && faits.get(id);
        if (!connus) continue;
        faits.set(
          id,
          connus.flatMap((fait) => (fait.source === _id ? redire(fait) : fait)),
        );
        touches.add(id);
      }
  };

  /** To call before the sales that come with it are noted. `notees`: those that were already. */
  const annuler = (annulation: Annulation, notees: readonly Ligne[]) => {
    const { _id: source, ligneId, creeLe, conso, lots } = annulation;
    // The earliest cancellation is kept; at equal dates, the one noted first.
    const deja = annulees.get(ligneId);
    // Two devices may cancel it: its goods come back once.
    if (deja && deja.creeLe <= creeLe) return;
    // The later one had its goods noted as coming back, and those facts go before the earlier one
    // notes its own.
    if (deja) revoir(deja, () => []);
    // Has to precede the rewriting below, where effaceeLe reads this entry.
    annulees.set(ligneId, annulation);
    noterClients({ creeLe, rang: 3, source, conso, lots, sens: -1 });
    // A sale that isn't noted yet needs nothing here: noterVente will find the cancellation.
    const ligne = notees.findLast(({ _id }) => _id === ligneId);
    if (ligne) revoir(ligne, (fait) => ({ ...fait, annuleLe: effaceeLe(ligneId) }));
  };

  // The maps and the set are handed out live, and go on changing with each document noted. Nothing
  // here empties touches.
  return {
    articles,
    faits,
    touches,
    noterInventaire,
    noterMouvement,
    noterVente,
    noterRetour,
    noterCout,
    noterRappel,
    annuler,
  };
}
