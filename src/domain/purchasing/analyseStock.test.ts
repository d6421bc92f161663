/*
 * Runs the stock analysis, the reorder proposals, the purchase order states and the ABC ranking on
 * small hand-built lists. In the analysis cases stock is never given directly: it follows from the
 * deliveries, sales and losses listed, so changing one document can shift several expected
 * figures. Ages are counted back from one fixed instant, which keeps the results independent of
 * the day the tests run. The reorder case skips all that and passes finished analyses.
 */
import { describe, expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { BonCommande, Mouvement } from "@/core/data/documents/stock";
import { listesEssai } from "@/core/data/listesEssai";
import type { AnalyseArticle } from "../stock/rotation";
import { classementABC } from "../stock/seuilsAnalyse";
import { type AlerteStock, analyseStockPeriode, propositionsReappro } from "./analyseStock";
import { etatsBonsCommande, quantitesEnCommande } from "./bonsCommande";

const MAINTENANT = Date.parse("2024-05-31T12:00:00.000Z");
/**
 * Fractions of a day are allowed, and a negative number gives an instant to come.
 */
const ilYa = (jours: number) => new Date(MAINTENANT - jours * 86_400_000).toISOString();
let suivant = 0;
type Champs = Record<string, unknown>;
/**
 * `champs` is spread last, so a case can replace the generated id or date.
 */
const doc = (jours: number, champs: Champs) => ({ _id: `d${++suivant}`, creeLe: ilYa(jours), ...champs });
/**
 * `age` is the number of days since the article was created, which bounds the period its sales are
 * averaged over. The cost of 100 applies unless a case sets another.
 */
const article = (_id: string, age: number, champs: Champs = {}) =>
  doc(age, { _id, nom: _id, cout: 100, seuil: 0, actif: true, ...champs });
const mouvement = (jours: number, nature: string, articleId: string, quantite: number, champs: Champs = {}) =>
  doc(jours, { nature, lignes: [{ articleId, quantite, ...champs }] });
/**
 * One unit sold takes one unit of stock, under the product's own id unless `articleId` says
 * otherwise. Cases that sell packs or weights replace `conso`.
 */
const vente = (jours: number, produitId: string, qte: number, prix: number, articleId = produitId) =>
  doc(jours, { produitId, qte, prix, conso: [{ articleId, quantite: qte }] });

const analyser = (
  listes: Partial<Record<keyof Collections, Champs[]>>,
  jours = 30,
  tauxTva = 0,
  gardeDepuis?: string,
) =>
  analyseStockPeriode({ ...COLLECTIONS_VIDES, ...listes } as unknown as Collections, {
    maintenant: MAINTENANT,
    fuseau: "Africa/Douala",
    tauxTva,
    jours,
    gardeDepuis,
  });
/**
 * Amounts are rounded because taking the tax out of a price leaves decimals.
 */
const resume = (alertes: AlerteStock[]) =>
  alertes.map(({ type, gravite, valeur }) => [type, gravite, Math.round(valeur)]);

describe("analysis of a window", () => {
  it("measures how fast each article goes out", () => {
    const { parArticle } = analyser({
      articles: [
        article("recent", 2),
        article("dormeur", 20),
        article("nouveau", 3),
        article("lent", 60),
        article("casier", 60, { consigne: true }),
        article("retire", 60, { actif: false }),
      ],
      mouvements: [
        ...["recent", "dormeur", "nouveau", "lent"].map((id) => mouvement(1.5, "reception", id, 40)),
        mouvement(1, "perte", "lent", 4),
      ],
      lignes: [vente(1, "recent", 10, 500), vente(1, "lent", 8, 500), vente(40, "lent", 1, 500)],
      inventaires: [
        doc(1, { note: "Stock initial", lignes: [{ articleId: "dormeur", compte: 40, theorique: 0 }] }),
        doc(1, { lignes: [{ articleId: "nouveau", compte: 38, theorique: 40, cout: 90 }] }),
      ],
    });
    // Returnable packaging and inactive articles get no analysis at all.
    expect([...parArticle.keys()]).toEqual(["recent", "dormeur", "nouveau", "lent"]);
    const vitesse = (id: string) => {
      const { rotation, couverture, jours, sortiesJour } = parArticle.get(id)!;
      return { rotation, couverture, jours, sortiesJour };
    };
    // Created two days ago, it sold 10, hence 5 a day rather than 10 over 30 days. The 30 left of
    // 40 last 6 days, which also sets the date of `rupture` below.
    expect(vitesse("recent")).toEqual({ rotation: "rapide", couverture: 6, jours: 2, sortiesJour: 5 });
    // Losses count as outflow: 8 sold and 4 lost over 30 days make 0.4 a day. The sale of 40 days
    // ago falls outside the window.
    expect(vitesse("lent")).toMatchObject({ rotation: "lente", jours: 30, sortiesJour: 0.4 });
    // Neither of these two sold anything; one has existed for 20 days and the other for 3, too
    // short to call it dormant.
    expect(vitesse("dormeur")).toMatchObject({ rotation: "dormant", couverture: null });
    expect(vitesse("nouveau")).toMatchObject({ rotation: "sans_historique" });
    expect(parArticle.get("recent")).toMatchObject({ rupture: ilYa(-6) });
    // A count noted as initial stock isn't a discrepancy, although it found 40 where 0 was
    // expected.
    expect(parArticle.get("dormeur")).toMatchObject({ ecart: 0 });
    // Two missing units are valued at the 90 recorded on the count, not at the article's cost of
    // 100.
    expect(parArticle.get("nouveau")).toMatchObject({ ecart: -2, ecartValeur: -180 });
  });

  it("divides sales by the days that this device has kept, and losses by the window", () => {
    // The device keeps sales from 7 days back. `compteIlYa` places a stock count inside or before
    // that period, which decides whether the sale of 7.5 days ago is read.
    const sorties = (compteIlYa: number) =>
      analyser(
        {
          articles: [article("pain", 60)],
          inventaires: [
            doc(compteIlYa, { lignes: [{ articleId: "pain", compte: 9, theorique: 9, cout: 1 }] }),
          ],
          mouvements: [mouvement(20, "perte", "pain", 30)],
          lignes: [vente(7.5, "pain", 5, 100), vente(3, "pain", 70, 100)],
        },
        30,
        0,
        ilYa(7),
      ).parArticle.get("pain")?.sortiesJour;
    // With a recent count, 70 sold over 7 days gives 10 a day, and 30 lost over the whole 30-day
    // window adds 1. With the count of 15 days ago both sales are read, so 75 over 15 days gives
    // 5, plus the same 1.
    expect(sorties(2)).toBe(70 / 7 + 1);
    // An older count keeps the sales that follow it.
    expect(sorties(15)).toBe(75 / 15 + 1);
  });

  it("values costs, losses and margins, and ranks what deserves a look", () => {
    const composition = (articleId: string) => [{ articleId, quantite: 1 }];
    const { synthese, marges, recommandations } = analyser(
      {
        articles: [
          article("lait", 60, { perissable: true, cout: 400 }),
          article("biere", 60),
          article("dormeur", 60),
        ],
        produits: [
          { _id: "lait", composition: composition("lait") },
          { _id: "biere", composition: composition("biere") },
          { _id: "sansRecette" },
        ],
        mouvements: [
          mouvement(50, "reception", "dormeur", 5, { cout: 100 }),
          mouvement(50, "perte", "dormeur", 1),
          mouvement(50, "reception", "biere", 30, { cout: 100 }),
          mouvement(20, "reception", "lait", 15, { cout: 400, peremption: "2024-06-01" }),
          { ...mouvement(10, "perte", "lait", 2), motif: "casse" },
        ],
        lignes: [vente(5, "lait", 8, 450), vente(5, "biere", 30, 1190)],
      },
      30,
      19,
    );
    // `caSuivi` keeps the tax in: 8 × 450 + 30 × 1190 = 39300. The loss of 50 days ago belongs to
    // the window before this one, and the 4 dormant units left at 100 each are the 400 tied up.
    expect(synthese).toMatchObject({
      coutVentes: 6200,
      caSuivi: 39_300,
      pertes: 800,
      pertesPrecedentes: 100,
      immobilise: 400,
    });
    expect(synthese.pertesParMotif).toEqual(new Map([["casse", 800]]));
    // Margins are taken without tax: 35700 / 1.19 = 30000 for the beer, and 3600 / 1.19 = 3025 for
    // the milk, which cost 3200.
    expect(marges.map(({ produit, ca, cout }) => [produit._id, ca, cout])).toEqual([
      ["biere", 30_000, 3000],
      ["lait", 3025, 3200],
    ]);
    // Expected by gravity, then by falling value. The 5 units of milk left expire the next day and
    // are worth 2000; its margin alert carries the 175 lost on sales.
    expect(resume(recommandations)).toEqual([
      ["peremption", "danger", 2000],
      ["rupture", "danger", 700],
      ["marge", "danger", 175],
      ["pertes", "alerte", 800],
      ["immobilise", "info", 400],
    ]);
  });

  it("has the goods of a recalled lot taken off the shelf, not sold", () => {
    const { recommandations } = analyser({
      articles: [article("lait", 60, { perissable: true, cout: 400 })],
      mouvements: [
        mouvement(50, "reception", "lait", 5, { cout: 400, peremption: "2024-06-01", lot: "A1 " }),
        mouvement(50, "reception", "lait", 4, { cout: 400, peremption: "2030-01-01", lot: "B2" }),
      ],
      rappelsLots: [
        { articleId: "lait", lot: "a1" },
        { articleId: "lait", lot: "B2" },
      ],
    });
    // Lots match whatever their case and outer spaces. The first lot is also about to expire but
    // appears only as a recall, and the second is recalled although its date is far off.
    expect(resume(recommandations)).toEqual([
      ["rappel", "danger", 2000],
      ["rappel", "danger", 1600],
    ]);
  });

  it("costs what is sold by all that left with it", () => {
    const conso = (articleId: string, quantite: number) => ({ conso: [{ articleId, quantite }] });
    // A line served with another one: free of charge, and tied by `parentId` to the line that was
    // paid for.
    const servi = (produitId: string, qte: number, parentId: string) => ({
      ...vente(5, produitId, qte, 0),
      parentId,
    });
    const vendus = ["eau", "oignons", "whisky", "soda", "poulet", "menu"];
    const { marges, recommandations } = analyser({
      articles: vendus.map((id) => article(id, 60)),
      produits: vendus.map((_id) => ({ _id })),
      lignes: [
        { ...vente(5, "eau", 2, 900), ...conso("eau", 12), unite: { nom: "Pack de 6", quantite: 6 } },
        vente(5, "eau", 1, 200),
        { ...vente(5, "oignons", 1, 300), ...conso("oignons", 1.5), poids: 1.5 },
        // Mixers are paid with the bottle, and dishes with their menu, which takes nothing from the stock itself.
        { ...vente(5, "whisky", 1, 1000), _id: "bouteille" },
        servi("soda", 4, "bouteille"),
        vente(5, "soda", 1, 400),
        { ...vente(5, "menu", 2, 500), _id: "repas", conso: undefined },
        servi("poulet", 2, "repas"),
        servi("soda", 2, "repas"),
      ],
    });
    // Two packs of 6 and one single make 13 units of water. The menu has no consumption of its own
    // and costs its 2 chickens and 2 sodas; the whisky costs 100 plus 4 mixers. Soda keeps only
    // the glass sold by itself, and rows run by falling margin.
    expect(marges.map(({ produit, qte, ca, cout }) => [produit._id, qte, ca, cout])).toEqual([
      ["eau", 13, 2000, 1300],
      ["menu", 2, 1000, 400],
      ["whisky", 1, 1000, 500],
      ["soda", 1, 400, 100],
      ["oignons", 1.5, 300, 150],
    ]);
    // Judged on their own, the lines served at a price of 0 would look sold at a loss.
    expect(recommandations.filter(({ type }) => type === "marge")).toEqual([]);
  });

  it("is computed once for all that ask, until something it reads changes", () => {
    const donnees = { ...COLLECTIONS_VIDES, articles: [article("a", 3)] } as unknown as Collections;
    const premiere = analyseStockPeriode(donnees, {
      maintenant: MAINTENANT,
      fuseau: "Africa/Douala",
      tauxTva: 0,
    });
    // `toBe` compares identity: another window must give another object.
    expect(
      analyseStockPeriode(donnees, { maintenant: MAINTENANT, fuseau: "Africa/Douala", tauxTva: 0, jours: 7 }),
    ).not.toBe(premiere);
    // A new wrapper around the same lists, asked 5 seconds later, must still find the first
    // result. Screens that rebuild the collections object would otherwise recompute everything.
    expect(
      analyseStockPeriode(
        { ...donnees },
        { maintenant: MAINTENANT + 5000, fuseau: "Africa/Douala", tauxTva: 0 },
      ),
    ).toBe(premiere);
    expect(
      analyseStockPeriode(donnees, { maintenant: MAINTENANT, fuseau: "Africa/Douala", tauxTva: 19 }),
    ).not.toBe(premiere);
  });
});

it("proposes whole packs, less what is in stock and on order", () => {
  const analyse = (champs: Partial<Article>, quantite: number, sortiesJour: number) =>
    ({
      etat: { article: { _id: "a", seuil: 0, ...champs }, quantite, statut: quantite > 3 ? "ok" : "bas" },
      sortiesJour,
      couverture: sortiesJour ? quantite / sortiesJour : null,
    }) as AnalyseArticle;
  const fournisseurs = [
    { _id: "f", actif: true, delai: 3 },
    { _id: "parti", actif: false, delai: 30 },
  ] as Fournisseur[];
  // Gives undefined when nothing is proposed, since the destructured entry is then missing.
  const proposer = (cas: AnalyseArticle, enCommande = 0) => {
    const [proposition] = propositionsReappro([cas], fournisseurs, new Map([["a", enCommande]]));
    return proposition && [proposition.quantite, proposition.urgence];
  };
  const casier = { nom: "casier", quantite: 12 };
  // At 2 a day the figures fit a seven-day need of 14. With 2 in stock exactly one pack of 12 is
  // missing; with 1.5, the 12.5 missing take a second pack.
  expect(proposer(analyse({ conditionnement: casier }, 2, 2))).toEqual([12, "rupture"]);
  expect(proposer(analyse({ conditionnement: casier }, 1.5, 2))).toEqual([24, "rupture"]);
  // The supplier's 3 days are added to the seven: 20 needed, less 9 in stock.
  expect(proposer(analyse({ fournisseurId: "f" }, 9, 2))).toEqual([11, "prevision"]);
  // The article's own 2 days of cover apply: 3.2 needed less 3, rounded up to 1. The 30-day delay
  // of an inactive supplier isn't added.
  expect(proposer(analyse({ fournisseurId: "parti", couverture: 2 }, 3, 1.6))).toEqual([1, "seuil"]);
  expect(proposer(analyse({ seuil: 5 }, 5, 0))).toBeUndefined();
  // The 2 in stock and 3 on order together reach the threshold of 5.
  expect(proposer(analyse({ seuil: 5 }, 2, 0), 3)).toBeUndefined();
});

it("follows purchase orders through changes, deliveries and closings", () => {
  // Delivery is due the day before the date of the check, so an open order shows as late unless a
  // case changes that.
  const bon = (_id: string, champs: Partial<BonCommande> = {}) =>
    ({
      _id,
      fournisseur: "Brasseries",
      lignes: [{ articleId: "a", quantite: 10, cout: 99.5 }],
      livraison: "2024-05-30",
      ...champs,
    }) as BonCommande;
  const brouillon = { brouillon: true } as const;
  const recu = (bonId: string, quantite: number, articleId = "a") =>
    ({ nature: "reception", bonId, lignes: [{ articleId, quantite }] }) as Mouvement;
  const etats = etatsBonsCommande(
    listesEssai({
      bons: [
        bon("brouillon", brouillon),
        bon("envoye", brouillon),
        bon("partiel"),
        bon("recu"),
        bon("annule"),
        bon("solde"),
        bon("change", { note: "ancienne" }),
      ],
      cloturesBons: [
        { bonId: "annule", motif: "annule" },
        { bonId: "solde", motif: "solde" },
      ],
      mouvements: [recu("partiel", 4), recu("recu", 10.5), recu("annule", 3), recu("change", 1, "z")],
      modifsBons: [
        { bonId: "change", creeLe: ilYa(1), lignes: [{ articleId: "b", quantite: 2 }] },
        { bonId: "change", creeLe: ilYa(2), lignes: [] },
      ],
      envoisBons: [{ bonId: "envoye" }],
    }),
    "2024-05-31",
  );
  const lus = [...etats].map(([id, { statut, retard }]) => [id, statut, retard]);
  // Drafts are never late here, and a closing outweighs the 3 units already delivered on `annule`.
  // A delivery of an article that isn't on the order still makes `change` partly received.
  expect(lus).toEqual([
    ["brouillon", "brouillon", false],
    ["envoye", "attente", true],
    ["partiel", "partielle", true],
    ["recu", "recue", false],
    ["annule", "annulee", false],
    ["solde", "soldee", false],
    ["change", "partielle", false],
  ]);
  expect(etats.get("partiel")).toMatchObject({ montant: 995, reste: new Map([["a", 6]]) });
  // The latest change by date replaces the order's content even when listed first, and the old
  // note isn't carried over.
  expect(etats.get("change")?.bon.note).toBeUndefined();
  // The 26 are 10 on the draft, 10 on the sent order and 6 still to come on the partial one.
  // Closed orders add nothing, even `solde`, which received no goods.
  expect(quantitesEnCommande(etats)).toEqual(
    new Map([
      ["a", 26],
      ["b", 2],
    ]),
  );
});

it("ranks articles by their share of the value", () => {
  const valeurs = { a: 50, b: 30, c: 15, d: 5, e: 0, f: -2 };
  const elements = Object.entries(valeurs).map(([id, valeur]) => ({ id, valeur }));
  // The shares accumulated before a, b, c and d are 0, 50, 80 and 95%, which gives A, A, B and C.
  // Zero and negative values end in C.
  expect([...classementABC(elements).values()].join("")).toBe("AABCCC");
  // A lone article makes up the whole value and is still A, so its own share must not push it down
  // a class.
  expect(classementABC([{ id: "seul", valeur: 3 }]).get("seul")).toBe("A");
});
