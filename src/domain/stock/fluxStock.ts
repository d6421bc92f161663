/*
 * Sums up a period of stock per article and in value. Sales, returns, movements and count
 * differences are read in turn, and each adds to one shared record per article that fluxDe creates
 * on first use. Only then are the quantities rounded, empty records dropped and the totals drawn
 * up. Values of receptions and losses are gathered apart, since they don't all use the cost shown
 * for the article.
 */
import type { ClotureJournee } from "@/core/data/documents/caisse";
import type { Article } from "@/core/data/documents/catalogue";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { MotifPerte, Mouvement } from "@/core/data/documents/stock";
import { creeEntre, indexer, indexerParId, memoriserListes, sommeChamp, sommesPar } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { comptesRevus } from "./comptesRevus";
import { ecartsComptes } from "./ecartsComptes";
import { entreEnStock } from "./natures";
import { coutLe, type EtatsStock } from "./niveaux";
import { consoRevenue } from "./retoursStock";
import { estStockInitial } from "./stockInitial";

type Quantites = "vendu" | "recu" | "pertes" | "sorties";

/**
 * Quantities are positive whichever way the goods went, except vendu, which falls below 0 when
 * more came back than was sold.
 */
export interface FluxArticle extends Record<Quantites, number> {
  article: Article;
  /** Counted less expected; undefined for an article that wasn't counted. */
  ecartInventaire?: number;
  /**
   * Cost at the end of the period, never below 0.
   */
  cout: number;
  valeurVendue: number;
}

export interface FluxStock {
  /** What was sold most, in value, first. */
  articles: readonly FluxArticle[];
  /** At cost. */
  valeurs: NonNullable<ClotureJournee["stock"]>;
  /**
   * A loss without a reason is under "autre".
   */
  pertesParMotif: ReadonlyMap<MotifPerte, number>;
  inventaires: number;
}

/**
 * What came into the stock and left it in [debut, fin[, at the average costs of its time. This device has all the sales
 * since `gardeDepuis`.
 */
export const fluxStockPeriode = memoriserListes(
  (
    listes,
    { debut, fin }: { debut: string; fin: string },
    etats: EtatsStock,
    gardeDepuis?: string,
  ): FluxStock => {
    const dansPeriode = creeEntre(debut, fin);
    const articles = indexerParId(listes.articles);
    const flux = new Map<string, FluxArticle>();
    // An article without a state falls back on its own cost, through an empty cost history. A
    // negative cost counts as 0.
    const coutDe = ({ _id, cout }: Article, instant: string) =>
      Math.max(0, coutLe(etats.get(_id) ?? { couts: [], cout }, instant));
    /** Nothing for packaging that comes back, and for what is no article any more. */
    const fluxDe = (articleId: string): FluxArticle | undefined => {
      const article = articles.get(articleId);
      if (!article || article.consigne) return;
      const connu = flux.get(articleId);
      if (connu) return connu;
      // One cost for the whole period, so that valeurVendue is simply quantity times cost. Losses
      // are priced at their own instant instead.
      const cout = coutDe(article, fin);
      const neuf = { article, vendu: 0, recu: 0, pertes: 0, sorties: 0, cout, valeurVendue: 0 };
      flux.set(articleId, neuf);
      return neuf;
    };
    const vendre = (conso: readonly ConsommationArticle[] = [], sens: 1 | -1) => {
      for (const { articleId, quantite } of conso) {
        const sien = fluxDe(articleId);
        if (sien) sien.vendu += sens * quantite;
      }
    };

    // A cancelled line is left out whenever the cancellation came, even after the period.
    const annulations = indexer(listes.annulations, "ligneId");
    for (const ligne of listes.lignes)
      if (ligne.conso && dansPeriode(ligne) && !annulations.has(ligne._id)) vendre(ligne.conso, 1);
    // A return counts on the day it is made, not on that of the sale.
    for (const retour of listes.retours.filter(dansPeriode))
      vendre(consoRevenue(retour, annulations, listes), -1);

    const recus: number[] = [];
    const perdus: { motif: MotifPerte; valeur: number }[] = [];
    const deplacer = (mouvement: Mouvement) => {
      const { creeLe, nature, motif = "autre", lignes } = mouvement;
      for (const { articleId, quantite, cout } of lignes) {
        const sien = fluxDe(articleId);
        if (!sien) continue;
        // Tested first, so the branches below see only what leaves: losses, then everything else
        // as sorties.
        if (entreEnStock(mouvement)) {
          sien.recu += quantite;
          // Only a reception is priced by its own line. An arrival of 1 gin marked at cost 1 is
          // worth the article's 9,000.
          recus.push(quantite * ((nature === "reception" ? cout : undefined) ?? sien.cout));
        } else if (nature === "perte") {
          sien.pertes += quantite;
          perdus.push({ motif, valeur: quantite * coutDe(sien.article, creeLe) });
        } else sien.sorties += quantite;
      }
    };
    listes.mouvements.filter(dansPeriode).forEach(deplacer);

    const inventaires = listes.inventaires.filter(
      (inventaire) => dansPeriode(inventaire) && !estStockInitial(inventaire),
    );
    let ecartInventaire = 0;
    // The counts are revised as a whole, and their differences cut down to the period afterwards.
    for (const { articleId, quantite, valeur } of ecartsComptes(
      comptesRevus(listes.inventaires, etats, gardeDepuis),
    ).filter(dansPeriode)) {
      const sien = fluxDe(articleId);
      if (!sien) continue;
      // Starting from 0 tells a count without difference from no count at all: the first gives 0,
      // the second stays undefined.
      sien.ecartInventaire = arrondiQuantite((sien.ecartInventaire ?? 0) + quantite);
      ecartInventaire += valeur;
    }

    // Rounding comes before the filter, so a floating-point residue from 0.1 + 0.2 - 0.3 doesn't
    // keep an article in the list. One that was counted stays, even with a difference of 0.
    const lignes = [...flux.values()]
      .map((sien) => {
        const vendu = arrondiQuantite(sien.vendu);
        return {
          ...sien,
          vendu,
          recu: arrondiQuantite(sien.recu),
          pertes: arrondiQuantite(sien.pertes),
          sorties: arrondiQuantite(sien.sorties),
          valeurVendue: Math.round(vendu * sien.cout),
        };
      })
      .filter(
        (sien) =>
          sien.vendu || sien.recu || sien.pertes || sien.sorties || sien.ecartInventaire !== undefined,
      )
      .sort((a, b) => b.valeurVendue - a.valeurVendue || comparerFrancais(a.article.nom, b.article.nom));
    // Reasons are summed unrounded and rounded at the end, as the total is; the parts may
    // therefore differ from it by a unit or so.
    const parMotif = sommesPar(
      perdus,
      ({ motif }) => motif,
      ({ valeur }) => valeur,
    );
    // The value sold is the sum of the rounded rows, so it agrees with the list above it.
    return {
      articles: lignes,
      valeurs: {
        vendu: sommeChamp(lignes, "valeurVendue"),
        recu: Math.round(recus.reduce((total, valeur) => total + valeur, 0)),
        pertes: Math.round(sommeChamp(perdus, "valeur")),
        ecartInventaire: Math.round(ecartInventaire),
      },
      pertesParMotif: new Map([...parMotif].map(([motif, valeur]) => [motif, Math.round(valeur)])),
      inventaires: inventaires.length,
    };
  },
);
