/*
 * Checks multi-buy offers from both ends: which ones are noted on an article when it is ordered,
 * and how the noted ones are later shared out over the units of a bill. The sharing cases are
 * compared through short summaries of offer, number of lots, saving and units used per line.
 */
import { expect, it } from "vitest";
import type { Promotion } from "@/core/data/documents/catalogue";
import { listesEssai } from "@/core/data/listesEssai";
import { type ArticleEnLot, appliquerPromosLot, repartirPromosLot } from "./promosLot";

/**
 * The id follows the name unless given, so offers with different names are also distinct offers.
 */
const offre = (quantite: number, prix: number, nom = "Lot", id = nom) => ({ id, nom, quantite, prix });
const article = (_id: string, prix: number, qte = 1, champs: Partial<ArticleEnLot> = {}): ArticleEnLot => ({
  _id,
  prix,
  qte,
  promoLot: [offre(2, 900)],
  ...champs,
});
const resume = (articles: ArticleEnLot[], couvertes?: Map<string, number>) =>
  repartirPromosLot(articles, couvertes).map(({ promotion, lots, montant, lignes }) => [
    promotion.nom,
    lots,
    montant,
    lignes.map(({ ligneId, qte }) => `${ligneId}×${qte}`).join(" "),
  ]);

it("forms lots from the dearest units while they save something", () => {
  // Out of order on purpose: 600 + 500 + 400 saves 500 on 1000, while the remaining 300 + 200 +
  // 100 makes only 600 and forms no lot.
  const prix = [100, 600, 500, 300, 400, 200];
  const trois = { promoLot: [offre(3, 1000)] };
  expect(resume(prix.map((p) => article(`l${p}`, p, 1, trois)))).toEqual([
    ["Lot", 1, 500, "l600×1 l500×1 l400×1"],
  ]);
  expect(resume([article("a", 500, 5)])).toEqual([["Lot", 2, 200, "a×4"]]);
  // Two units at 450 cost exactly the 900 of the lot, and a lot that saves nothing isn't formed.
  expect(resume([article("a", 450, 4)])).toEqual([]);
  // A barcode in the place of a quantity, on a device that took it, stops no other.
  expect(resume([article("a", 500, 6_001_234_567_890)])).toHaveLength(1);
});

it("counts whole units that no other discount has, at their price without options", () => {
  // The supplement stays payable: 1200 − 300 leaves 900 a unit, so each pair saves 1800 − 900 =
  // 900.
  const options = [{ groupe: "", choix: "", supplement: 300 }];
  expect(resume([article("a", 1200, 4, { options })])).toEqual([["Lot", 2, 1800, "a×4"]]);
  // Quantities are rounded down line by line, so 1.5 and 0.5 give one unit, not two.
  expect(resume([article("a", 500, 1.5), article("b", 500, 0.5)])).toEqual([]);
  expect(resume([article("a", 500, 5)], new Map([["a", 2]]))).toEqual([["Lot", 1, 100, "a×2"]]);
  // At 5000 a unit, each of these pairs would save 9100 if it were let in, so an empty result can
  // only come from the exclusion.
  const exclus: Partial<ArticleEnLot>[] = [
    { parentId: "x" },
    { poids: 1 },
    { unite: { nom: "Pack", quantite: 6 } },
    { formule: true },
    { promotion: { id: "h", nom: "", prixNormal: 1 } },
  ];
  expect(resume(exclus.map((champs, i) => article(`l${i}`, 5000, 2, champs)))).toEqual([]);
});

it("serves offers by name, a unit entering one lot at most", () => {
  // Listed in reverse: Été must go first and take three units, which leaves two for Zèbre. The
  // other way round, Zèbre would take four and leave Été none.
  const promoLot = [offre(2, 700, "Zèbre"), offre(3, 1000, "Été")];
  expect(resume([article("a", 500, 5, { promoLot })])).toEqual([
    ["Été", 1, 500, "a×3"],
    ["Zèbre", 1, 300, "a×2"],
  ]);
});

it("notes on articles the offers that run when they are ordered", () => {
  const remise = { type: "lot", quantite: 2, prix: 900 } as const;
  const promo = (champs: Partial<Promotion>) => ({
    actif: true,
    jours: [],
    categories: [],
    produits: [],
    remise,
    ...champs,
  });
  const donnees = listesEssai({
    produits: [
      { _id: "p", categorieId: "c" },
      { _id: "libre", categorieId: "c", prixLibre: true },
      { _id: "viande", categorieId: "c", parPoids: true },
    ],
    promotions: [
      promo({ _id: "oui", nom: "Oui" }),
      promo({ _id: "finie", nom: "Finie", au: "2025-01-01" }),
      promo({ _id: "autre", nom: "Autre", produits: ["q"] }),
    ],
  });
  const articles = [
    { produitId: "p" },
    { produitId: "p", poids: 1 },
    { produitId: "p", promoLot: [offre(5, 1)] },
    // Priced by the seller, or by the label of a scale.
    { produitId: "p", prixSaisi: true as const },
    { produitId: "libre" },
    { produitId: "viande" },
  ];
  const [premier, ...autres] = appliquerPromosLot(
    donnees,
    articles,
    Date.UTC(2025, 2, 14, 12),
    "Africa/Douala",
  );
  expect(premier?.promoLot).toEqual([{ id: "oui", nom: "Oui", quantite: 2, prix: 900 }]);
  // An offer noted earlier stays as it was, even though another one is running now.
  expect(autres).toEqual(articles.slice(1));
});
