/*
 * Checks the value of a stock: one line per article, the totals over those lines, and the cost
 * value of the shelves. The states and products declared first are shared by the tests and never
 * changed, since lines are reused by object identity. The valuation remembers its last call, so
 * the order of calls matters in the last test.
 */
import { expect, it } from "vitest";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { documentEssai } from "@/core/data/listesEssai";
import type { EtatStockArticle } from "./niveaux";
import { totauxValeurStock, valeurStock, valoriserStock } from "./valorisation";

const reference = { date: "2025-03-01", quantite: 0, inventaire: false };
const etat = (id: string, champs: Partial<EtatStockArticle>, article: Partial<Article> = {}) =>
  ({
    article: documentEssai<Article>({ _id: id, ...article }),
    statut: "ok",
    reference,
    ...champs,
  }) as EtatStockArticle;
/**
 * One unit of the article by default, which makes it the product that prices the article; `champs`
 * comes last and can replace that recipe.
 */
const produit = (articleId: string, prix: number, champs: Partial<Produit> = {}) =>
  documentEssai<Produit>({ prix, actif: true, composition: [{ articleId, quantite: 1 }], ...champs });

/**
 * No average cost but a last purchase cost: the unit cost falls back on 500, while the stock value
 * stays 0.
 */
const savon = etat("savon", { quantite: 10, coutMoyen: 0, cout: 500, valeur: 0 });
const riz = etat("riz", { quantite: 2.5, coutMoyen: 700.5, cout: 900, valeur: 1751, statut: "bas" });
const sel = etat("sel", { quantite: 4, coutMoyen: 0, cout: 0, valeur: 0 });
const pain = etat("pain", { quantite: -1, coutMoyen: 100, cout: 100, valeur: 0, statut: "epuise" });
const tissu = etat("tissu", { quantite: 3, coutMoyen: 50, cout: 50, valeur: 150 });
const etats = [savon, riz, sel, pain, tissu];
/**
 * Uses only 0.2 of a unit, so it counts among the uses of the rice but doesn't set its price, even
 * though it comes first in the list.
 */
const plat = produit("riz", 3000, { composition: [{ articleId: "riz", quantite: 0.2 }] });
const produits = [
  produit("savon", 1000),
  plat,
  produit("riz", 1193),
  produit("sel", 200),
  produit("pain", 150),
  produit("tissu", 0, { prixLibre: true }),
];

it("values an article by the product that sells one unit of it, without VAT", () => {
  const [ligneSavon, ligneRiz, , , ligneTissu] = valoriserStock(etats, produits, 0);
  expect(ligneSavon).toMatchObject({ cout: 500, prixHT: 1000, marge: { montant: 500, taux: 0.5 } });
  // 2.5 × 1193 = 2982.5, rounded to 2983.
  expect(ligneRiz).toMatchObject({ cout: 700.5, valeurVente: 2983, utilisations: [plat, produits[2]] });
  // A free price gives nothing to value by, so there is neither margin nor sale value.
  expect(ligneTissu).toMatchObject({ prixHT: undefined, marge: null, valeurVente: 0 });
  // 1193 / 1.193 is 1000 but for floating-point error.
  expect(valoriserStock([riz], produits, 19.3)[0]?.prixHT).toBeCloseTo(1000, 9);
});

it("sums up the articles whose cost and price are known, and rounds once", () => {
  const lignes = valoriserStock(etats, produits, 0);
  // 10 × 1000 + 2983. The salt has a price but no cost: it is counted in `sansCout` and its 800
  // stays out of the sale value.
  const attendu = { valeurVente: 12_983, bas: 1, epuises: 1, sansCout: 1 };
  // 12 983 less 10 × 500 and 2.5 × 700.5
  expect(totauxValeurStock(lignes, 0)).toEqual({ ...attendu, benefice: 6232, taux: 6232 / 12_983 });
  // With no sale value the rate is null, which avoids dividing by zero.
  expect(totauxValeurStock(valoriserStock([sel, pain], produits, 0), 0)).toMatchObject({
    valeurVente: 0,
    benefice: 0,
    taux: null,
  });
});

it("counts what is on the shelves of articles no longer sold, and no packaging that comes back", () => {
  const archive = etat("archive", { valeur: 900 }, { actif: false });
  const casier = etat("casier", { valeur: 3_000 }, { consigne: true });
  const connus = [...etats, archive, casier].map((un) => [un.article._id, un] as const);
  // Soap and bread add 0, and the 3000 of the returnable crate is left out.
  expect(valeurStock(new Map(connus))).toBe(1751 + 150 + 900);
});

it("leaves out an archived article whose sales this device has forgotten", () => {
  const compte = (id: string, jour: string, actif: boolean) =>
    etat(id, { valeur: 100, reference: { ...reference, date: jour } }, { actif });
  const archives = [compte("ancien", "2025-01-05", false), compte("recent", "2025-03-05", false)];
  const valeur = (actif: string, gardeDepuis?: string) =>
    valeurStock(
      new Map([...archives, compte("vendu", actif, true)].map((un) => [un.article._id, un])),
      gardeDepuis,
    );
  // "ancien" was last set on January 5, before the sales kept since March 1, so only the two
  // others count.
  expect(valeur("2025-03-08", "2025-03-01")).toBe(200);
  // The sales of all are kept as long as one on sale needs its own.
  expect(valeur("2025-01-02", "2025-03-01")).toBe(300);
  // Without a start date no sales are taken as forgotten, so all three count.
  expect(valeur("2025-03-08")).toBe(300);
});

it("gives new figures to an article that was sold, and to all when prices change", () => {
  const avant = valoriserStock(etats, produits, 0);
  const vendu = { ...savon, quantite: 9 };
  // Lines are matched by position as well as by identity: the rice must stay second to keep its
  // line, and the new soap object gets 9 × 1000.
  const apres = valoriserStock([vendu, riz], produits, 0);
  expect([apres[0]?.valeurVente, apres[1] === avant[1]]).toEqual([9000, true]);
  // Another product array drops all remembered lines: 2.5 × 2000.
  expect(valoriserStock([riz], [produit("riz", 2000)], 0)[0]?.valeurVente).toBe(5000);
});
