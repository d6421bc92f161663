/*
 * Checks the sentences that `presenterRecommandation` writes for stock alerts, case by case. Each
 * case gives the exact title, an alert and a piece of the detail, under settings for Douala and
 * XAF.
 */
import { expect, it } from "vitest";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import type { AlerteStock } from "@/domain/purchasing/analyseStock";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { presenterRecommandation } from "./presenterRecommandation";

/**
 * Holds only some of the fields, hence the cast. A quantity of 5 gives 5 / 1.96, about 2.55 days,
 * which the text must state as 2 days.
 */
const article = (quantite: number, champs: Partial<AnalyseArticle> = {}) =>
  ({
    etat: { quantite, valeur: 9_000, article: { _id: "riz", nom: "Riz", unite: "sac" } },
    sortiesJour: 1.96,
    couverture: quantite / 1.96,
    rupture: "2027-03-14T23:30:00.000Z",
    ...champs,
  }) as AnalyseArticle;
const date = "2027-03-12";
const lot = { articleId: "riz", qte: 2, peremption: date } as const;
/**
 * The figures agree: 500 / 3000 is 1 / 6, shown as 17 %, and 2500 / 3 gives the cost of 833 F per
 * piece. The loss case changes only `marge`, so its title cannot come from the rate.
 */
const marge = { produit: { nom: "Plat" }, qte: 3, ca: 3_000, cout: 2_500, marge: 500, taux: 1 / 6 };

it.each<[string, Partial<AlerteStock>, string]>([
  ["Riz est épuisé", { type: "rupture", article: article(0), delai: 1 }, "pour 1 jour de délai"],
  // Half past midnight of the next day in Douala.
  [
    "Riz : rupture prévue lun. 15 mars",
    { type: "rupture", article: article(5), delai: 3 },
    "2 sacs par jour, 2 jours",
  ],
  [
    "2 sacs de Riz : date limite dépassée depuis le ven. 12 mars",
    { type: "peremption", article: article(2), lot, date, jours: -1 },
    "déclarez la perte",
  ],
  [
    "2 sacs de Riz : date limite aujourd'hui",
    { type: "peremption", article: article(2), lot, date, jours: 0 },
    "d’abord",
  ],
  [
    "Riz ne se vend plus",
    { type: "immobilise", article: article(5, { rotation: "dormant", couverture: null }) },
    "9 000 F",
  ],
  [
    "Riz : 60 jours de stock",
    { type: "immobilise", article: article(5, { rotation: "lente", couverture: 60.9 }) },
    "45 jours",
  ],
  ["Plat : marge de 17 %", { type: "marge", marge } as never, "833 F pour un prix de 1 000 F"],
  [
    "Plat est vendu à perte",
    { type: "marge", marge: { ...marge, marge: -300 } } as never,
    "-300 F sur la période",
  ],
])("says what to do: %s", (titre, alerte, detail) => {
  // Set before the call, because the expected day and currency depend on it.
  reglerEssai({ parametres: { fuseau: "Africa/Douala", devise: "XAF" } });
  const texte = presenterRecommandation(alerte as AlerteStock);
  expect(texte.titre).toBe(titre);
  // Formatted numbers may contain no-break spaces, which `\s` matches, so they are made plain
  // before the search.
  expect(texte.detail.replace(/\s/g, " ")).toContain(detail);
});
