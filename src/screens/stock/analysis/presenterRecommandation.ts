/*
 * Turns a stock alert into wording for the screen: a title, a sentence of detail and, for some
 * alerts, a gesture with the article, lot and quantity to act on. Control starts in
 * presenterRecommandation, which picks a branch by the alert's type. The textes helpers return
 * wording only, and the dispatcher adds the gesture and its target around them. Margin and loss
 * alerts leave with no gesture. Nothing is stored here, so the same alert can be presented again
 * at each render.
 */
import type { PartLot } from "@/core/data/documents/commun";
import type { MotifPerte } from "@/core/data/documents/stock";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateAMidi } from "@/core/settings/jours";
import { formaterNombre } from "@/core/settings/nombres";
import type { AlerteStock } from "@/domain/purchasing/analyseStock";
import type { MargeProduit } from "@/domain/stock/couts";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { quantiteSignee } from "../log/journalStock";

/**
 * Takes a fraction, not a percentage, and rounds to whole points: 0.256 becomes 25.6, then "26 %".
 */
export const pourcentAnalyse = (fraction: number): string =>
  traduire("{n} %", { n: Math.round(fraction * 100) });

/**
 * Words for a cover in days. Null means there is no figure to give and shows a dash, which keeps
 * it apart from a cover close to zero.
 */
export function texteCouverture(couverture: number | null): string {
  if (couverture === null) return "—";
  if (couverture < 1) return traduire("moins d'un jour");
  // Rounded down so that the text does not promise a day the stock won't last: 3.9 reads as 3
  // days. Values under 1 have already returned, so a positive cover is not shown as "0 jour".
  const jours = Math.floor(couverture);
  return traduirePluriel(jours, "{n} jour", "{n} jours", { n: formaterNombre(jours) });
}

export const dateAnalyseStock = (instant: string | Date): string =>
  formaterDate(instant, { weekday: "short", day: "numeric", month: "short" });

export type Geste = "commander" | "perte" | "article";

/** An article, and what is known of its loss. */
export interface Concerne {
  articleId?: string;
  motif?: MotifPerte;
  quantite?: number;
  /**
   * Filled for expiry and recall alerts, where the loss bears on one lot rather than on the
   * article as a whole.
   */
  duLot?: PartLot;
}

interface Recommandation extends Concerne {
  titre: string;
  detail: string;
  /** What can be done about it. */
  geste?: Geste;
}

function parJour({ sortiesJour, etat: { article } }: AnalyseArticle): string {
  // Keeps one decimal, as 2.34 a day gives 23.4, then 23, then 2.3. The unit is matched to the
  // rounded number, so that the two agree as displayed.
  const n = Math.round(sortiesJour * 10) / 10;
  return `${formaterNombre(n)} ${uniteAccordee(article.unite, n)}`;
}

/**
 * A quantity at or below zero reads as sold out, and the forecast date is only worded while some
 * stock remains. The delay both chooses singular or plural and fills {n}.
 */
function textesRupture(article: AnalyseArticle, delai: number) {
  const { nom } = article.etat.article;
  return {
    titre:
      article.etat.quantite <= 0
        ? traduire("{nom} est épuisé", { nom })
        : traduire("{nom} : rupture prévue {date}", { nom, date: dateAnalyseStock(article.rupture ?? "") }),
    detail: traduirePluriel(
      delai,
      "{quantite} par jour, {stock} de stock pour {n} jour de délai de livraison.",
      "{quantite} par jour, {stock} de stock pour {n} jours de délai de livraison.",
      { quantite: parJour(article), stock: texteCouverture(article.couverture) },
    ),
  };
}

/**
 * Here jours counts the days left: negative once the date has passed, 0 on the day itself. A lot
 * at -1 is to be withdrawn, while at 0 it is still to be sold first.
 */
function textesPeremption({ article, lot, date, jours }: Extract<AlerteStock, { type: "peremption" }>) {
  const { nom, unite } = article.etat.article;
  const valeurs = {
    quantite: quantiteAvecUnite(lot.qte, unite),
    article: nom,
    date: dateAnalyseStock(dateAMidi(date)),
  };
  if (jours < 0)
    return {
      titre: traduire("{quantite} de {article} : date limite dépassée depuis le {date}", valeurs),
      detail: traduire("Retirez-les de la vente et déclarez la perte pour garder un stock juste."),
    };
  return {
    titre:
      jours === 0
        ? traduire("{quantite} de {article} : date limite aujourd'hui", valeurs)
        : traduire("{quantite} de {article} : date limite le {date}", valeurs),
    detail: traduire("Écoulez-les d’abord pour éviter la perte."),
  };
}

/**
 * The period's totals are brought back to one unit: a cost of 5000 over 4 sold shows 1250. This
 * needs a qte other than zero, since it divides both figures.
 */
function textesMarge({ produit: { nom }, qte, ca, cout, marge, taux }: MargeProduit) {
  const unitaires = {
    cout: montantDansPhrase(Math.round(cout / qte)),
    prix: montantDansPhrase(Math.round(ca / qte)),
  };
  // Only a negative margin is called a loss. A margin of exactly 0 takes the second wording, which
  // sets the rate against the margeFaible threshold.
  return marge < 0
    ? {
        titre: traduire("{nom} est vendu à perte", { nom }),
        detail: traduire(
          "Coût de revient {cout} pour un prix de {prix} : {marge} sur la période. Revoyez le prix ou la recette.",
          { ...unitaires, marge: montantDansPhrase(marge) },
        ),
      }
    : {
        titre: traduire("{nom} : marge de {taux}", { nom, taux: pourcentAnalyse(taux) }),
        detail: traduire("Coût de revient {cout} pour un prix de {prix}, sous l'objectif de {objectif}.", {
          ...unitaires,
          objectif: pourcentAnalyse(seuilsAnalyseStock.margeFaible),
        }),
      };
}

/**
 * A dormant article is described by its value alone, while the other wording also needs the cover
 * in days. The value tied up appears in both details.
 */
function textesImmobilise({ etat: { article, valeur }, couverture, rotation }: AnalyseArticle) {
  const { nom } = article;
  const montant = montantDansPhrase(valeur);
  return rotation === "dormant"
    ? {
        titre: traduire("{nom} ne se vend plus", { nom }),
        detail: traduire(
          "Aucune sortie sur la période : {valeur} immobilisés. Mettez-le en avant ou cessez de le commander.",
          { valeur: montant },
        ),
      }
    : {
        titre: traduire("{nom} : {stock} de stock", { nom, stock: texteCouverture(couverture) }),
        detail: traduire(
          "{valeur} immobilisés au-delà de {n} jours de ventes : espacez ou réduisez les commandes.",
          { valeur: montant, n: seuilsAnalyseStock.surstockJours },
        ),
      };
}

/** An alert of the analysis in words, with what to do about it. */
export function presenterRecommandation(alerte: AlerteStock): Recommandation {
  // Margin and loss alerts must return before the article is read below, because that step relies
  // on the remaining types carrying one.
  if (alerte.type === "marge") return textesMarge(alerte.marge);
  if (alerte.type === "pertes") {
    // The rise is a fraction like the other rates: 0.25 is announced as 25 % more than the
    // previous period.
    const taux = pourcentAnalyse(alerte.hausse);
    return {
      titre: traduire("Pertes en hausse de {taux}", { taux }),
      detail: traduire(
        "{valeur} perdus sur la période, {taux} de plus que sur la période précédente. Les motifs sont détaillés ci-dessous.",
        { valeur: montantDansPhrase(alerte.valeur), taux },
      ),
    };
  }
  const { article } = alerte;
  const { _id: articleId, nom, unite } = article.etat.article;
  if (alerte.type === "rupture") return { ...textesRupture(article, alerte.delai), geste: "commander" };
  // The quantity is proposed only once the date has passed. A lot of 12 that expired yesterday
  // proposes 12, but with two days left it stays undefined, as part of the lot may still sell.
  if (alerte.type === "peremption")
    return {
      ...textesPeremption(alerte),
      geste: "perte",
      articleId,
      motif: "peremption",
      quantite: alerte.jours < 0 ? alerte.lot.qte : undefined,
      duLot: alerte.lot,
    };
  // Unlike an expiring lot, a recalled one proposes its full quantity whatever its date, and the
  // loss goes under the motive "autre".
  if (alerte.type === "rappel")
    return {
      titre: traduire("{quantite} de {article} : lot {lot} rappelé", {
        quantite: quantiteAvecUnite(alerte.lot.qte, unite),
        article: nom,
        lot: alerte.lot.lot ?? "",
      }),
      detail: traduire("Retirez-les du rayon et déclarez la perte."),
      geste: "perte",
      articleId,
      motif: "autre",
      quantite: alerte.lot.qte,
      duLot: alerte.lot,
    };
  if (alerte.type === "immobilise") return { ...textesImmobilise(article), geste: "article", articleId };
  // What remains is the gap found by counts. A further alert type would need its own branch above,
  // or it would reach this wording. The signed gap gives both the figure and the form of the unit.
  return {
    titre: traduire("Démarque sur {nom} : {quantite}", {
      nom,
      quantite: `${quantiteSignee(article.ecart)} ${uniteAccordee(unite, article.ecart)}`,
    }),
    detail: traduire(
      "{valeur} manquants aux inventaires : vérifiez la casse non déclarée, les offerts et les ventes non saisies.",
      { valeur: montantDansPhrase(alerte.valeur) },
    ),
    geste: "article",
    articleId,
  };
}
