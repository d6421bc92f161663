/*
 * Runs fluxStockPeriode over one day of mixed documents and checks the quantities per article, the
 * totals in value, the losses by reason and the number of counts. Several entries are there to be
 * ignored: sales just outside the period, a cancelled sale, returnable cases and a first stock.
 */
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { fluxStockPeriode } from "./fluxStock";
import { calculerStock } from "./niveauxEssai";

/**
 * The start belongs to the period and the end doesn't: the sale of 10 beers at DEBUT counts, the
 * one at FIN is left out.
 */
const [DEBUT, FIN] = ["2027-03-10T05:00:00.000Z", "2027-03-11T05:00:00.000Z"];
/**
 * One millisecond before the start, and the very instant of the end.
 */
const [avant, soir, apres] = ["2027-03-10T04:59:59.999Z", "2027-03-10T22:00:00.000Z", FIN];
const conso = (articleId: string, quantite: number) => [{ articleId, quantite }];

/**
 * The sale of 50 beers is cancelled only after the period, and still drops out of it.
 */
const donnees = listesEssai({
  articles: [
    { _id: "biere", nom: "Bière", cout: 400, actif: true, creeLe: avant },
    { _id: "gin", nom: "Gin", cout: 9_000, actif: true, creeLe: avant },
    { _id: "eau", nom: "Eau", cout: 150, actif: true, creeLe: avant },
    { _id: "casier", nom: "Casier", cout: 3_000, actif: true, consigne: true, creeLe: avant },
  ],
  lignes: [
    { _id: "l1", creeLe: DEBUT, conso: conso("biere", 10) },
    { creeLe: soir, conso: conso("gin", 0.1) },
    { creeLe: soir, conso: conso("gin", 0.2) },
    { creeLe: soir, conso: conso("casier", 1) },
    { _id: "annulee", creeLe: soir, conso: conso("biere", 50) },
    { creeLe: avant, conso: conso("biere", 50) },
    { creeLe: apres, conso: conso("biere", 50) },
  ],
  annulations: [{ ligneId: "annulee", creeLe: apres }],
  // Sold the day before: more comes back than was sold.
  retours: [{ creeLe: soir, lignes: [], conso: conso("eau", 2) }],
  mouvements: [
    { creeLe: soir, nature: "reception", lignes: [{ articleId: "biere", quantite: 24, cout: 380 }] },
    { creeLe: soir, nature: "arrivee", lignes: [{ articleId: "gin", quantite: 1, cout: 1 }] },
    { creeLe: soir, nature: "perte", motif: "casse", lignes: [{ articleId: "gin", quantite: 0.5 }] },
    { creeLe: soir, nature: "perte", lignes: [{ articleId: "gin", quantite: 0.1 }] },
    { creeLe: soir, nature: "envoi", lignes: [{ articleId: "eau", quantite: 6 }] },
  ],
  inventaires: [
    {
      creeLe: soir,
      lignes: [
        { articleId: "biere", compte: 20, theorique: 22, cout: 400 },
        { articleId: "casier", compte: 1, theorique: 9, cout: 3_000 },
      ],
    },
    {
      creeLe: soir,
      note: "Stock initial",
      lignes: [{ articleId: "eau", compte: 90, theorique: 0, cout: 150 }],
    },
  ],
});

it("adds up what was sold, received, lost and counted in a period, without returnable packaging", () => {
  // Built from the articles alone, so each cost is the article's own: beer stays at 400 despite
  // the delivery at 380.
  const couts = calculerStock(listesEssai({ articles: donnees.articles }));
  const { articles, valeurs, pertesParMotif, inventaires } = fluxStockPeriode(
    donnees,
    { debut: DEBUT, fin: FIN },
    couts,
  );
  // Gin adds 0.1 and 0.2, which is exactly 0.3 only once rounded. Cases appear nowhere, although
  // sold and counted.
  expect(articles.map(({ article, ...flux }) => [article._id, flux])).toEqual([
    [
      "biere",
      { vendu: 10, recu: 24, pertes: 0, sorties: 0, cout: 400, valeurVendue: 4_000, ecartInventaire: -2 },
    ],
    ["gin", { vendu: 0.3, recu: 1, pertes: 0.6, sorties: 0, cout: 9_000, valeurVendue: 2_700 }],
    ["eau", { vendu: -2, recu: 0, pertes: 0, sorties: 6, cout: 150, valeurVendue: -300 }],
  ]);
  // Received at the cost of the delivery, or at the article's when another establishment sent it.
  expect(valeurs).toEqual({ vendu: 6_400, recu: 24 * 380 + 9_000, pertes: 5_400, ecartInventaire: -800 });
  // Losses of gin at 9,000: 0.5 broken makes 4,500, and 0.1 without a reason goes under "autre"
  // for 900.
  expect([...pertesParMotif]).toEqual([
    ["casse", 4_500],
    ["autre", 900],
  ]);
  // The count noted "Stock initial" isn't one of them.
  expect(inventaires).toBe(1);
});
