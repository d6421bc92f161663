/*
 * Checks how a quote becomes a sale: which devices need a number, which articles the order
 * receives, what the stock can't cover, and which order counts when several sell the same quote.
 * The first tests share a small catalogue and four quote lines: two tracked products, an untracked
 * one and a free line without a product. The last test builds its own orders and lines, then adds
 * payments or cancellations to them.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Rupture } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import type { StockVendable } from "@/domain/orders/panier";
import { appareilsDevis, articlesDevis, manquesDevis, ventesDuDevis } from "./venteDevis";

const produit = (cle: string) => ({ _id: `produit:${cle}`, composition: [{ articleId: `article:${cle}` }] });
/**
 * The article's `serie` is what makes a product a device: the phone and the computer have one, the
 * cover doesn't.
 */
const donnees = {
  produits: [produit("a15"), produit("coque"), produit("pc")],
  articles: [
    { _id: "article:a15", serie: "imei" },
    { _id: "article:coque" },
    { _id: "article:pc", serie: "serie" },
  ],
  categories: [],
} as unknown as Collections;
const lignes = [
  { produitId: "produit:a15", nom: "Téléphone", prix: 85_000, qte: 2 },
  { produitId: "produit:coque", nom: "Coque", prix: 2000, qte: 2 },
  { produitId: "produit:pc", nom: "Ordinateur", prix: 300_000, qte: 1 },
  { nom: "Installation", prix: 5000, qte: 1 },
];

it("gives each device of a quote its own number, in the order in which they were asked", () => {
  // The quantity counts: two phones make two entries, and the cover and the free line make none.
  expect(appareilsDevis(lignes, donnees).map(({ article }) => article._id)).toEqual([
    "article:a15",
    "article:a15",
    "article:pc",
  ]);
  // Numbers are handed out in line order: the phones use up "1" and "2", which leaves "3" for the
  // computer. Lines without devices get no `series` at all.
  const vendus = articlesDevis(lignes, donnees, { numeros: ["1", "2", "3"] });
  expect(
    vendus.map(({ series }) => series?.map(({ articleId, numero }) => `${articleId} ${numero}`)),
  ).toEqual([["article:a15 1", "article:a15 2"], undefined, ["article:pc 3"], undefined]);
});

it("takes free lines for one article when they say the same, in any alphabet", () => {
  const ids = articlesDevis(
    ["Pose (été)", "pose ete", "توصيل", "安装 2 h", "维修 2 h"].map((nom) => ({ nom, prix: 500, qte: 1 })),
    donnees,
  ).map(({ produitId }) => produitId);
  // Accents, case and brackets don't tell the first two names apart, so five lines give four ids.
  // The others must stay distinct although they hold no Latin words.
  expect([ids[0] === ids[1], new Set(ids).size]).toEqual([true, 4]);
});

it("lets a quote wait for what the shelf lacks, but for devices, which are sold by their number", () => {
  // The computer has none in stock, but its article doesn't block sales, so it should never be
  // reported as lacking.
  const rayons = {
    stock: new Map(
      Object.entries({ a15: 1, coque: 5, pc: 0 }).map(([cle, quantite]) => [
        `article:${cle}`,
        { quantite, article: { actif: true, bloquer: cle !== "pc" } },
      ]),
    ),
    bloquees: new Map(),
  } as unknown as StockVendable;
  const produits = ["a15", "coque", "pc"].map((cle) => ({
    ...produit(cle),
    nom: cle,
    composition: [{ articleId: `article:${cle}`, quantite: 1 }],
  })) as unknown as Collections["produits"];
  const { articles } = donnees;
  // Returns the two messages side by side: first the one that refuses the sale, then the one that
  // lets it wait.
  const manques = (vendues: typeof lignes, epuises: string[] = []) => {
    const ruptures = epuises.map((produitId) => ({ produitId }) as Rupture);
    const { refus, aVenir } = manquesDevis(
      vendues,
      { ...COLLECTIONS_VIDES, produits, articles, ruptures },
      rayons,
    );
    return [refus?.detail, aVenir?.detail];
  };
  const coque = lignes[1]!;
  expect(manques(lignes.slice(1))).toEqual([undefined, undefined]);
  // Quantities are added up by product before they are compared: three lines of 2 covers make 6,
  // over the 5 in stock, though each line alone would fit.
  expect(manques([...lignes, coque, coque])).toEqual([
    "Plus que 1 a15 en stock.",
    "Plus que 5 coque en stock.",
  ]);
  // Marked as sold out, the cover has a limit of 0 whatever the shelf says, and as it isn't a
  // device the quote may still be sold.
  expect(manques([coque], [coque.produitId!])).toEqual([undefined, "coque est épuisé."]);
});

it("finds the open sale that another device made of the same quote", () => {
  const ventes = ["commande:1", "commande:2", "commande:vide"];
  // All three orders are tied to the quote, but "commande:vide" has no line, so it must never show
  // up as a duplicate.
  const listes = {
    etapesDevis: ventes.map((commandeId) => ({
      proformaId: "proforma:1",
      etape: "vente" as const,
      commandeId,
    })),
    commandes: ventes.map((_id) => ({ _id, tableId: "comptoir" })),
    lignes: ["commande:1", "commande:2"].map((commandeId) => ({
      _id: `ligne:${commandeId}`,
      commandeId,
      nom: "Ciment",
      qte: 1,
      prix: 5,
    })),
  };
  // The quote names the first order as its sale. It loses that place below once its one line is
  // cancelled, and the second order takes over.
  const devis = { _id: "proforma:1", commandeId: "commande:1" } as const;
  const ventesApres = (champs: object) => ventesDuDevis(listesEssai({ ...listes, ...champs }), devis);
  expect(ventesApres({})).toEqual({ commandeId: "commande:1", enDouble: ["commande:2"] });
  // The second order is closed with its whole price of 5 paid, so it no longer waits for money and
  // isn't listed as open.
  const payee = {
    clotures: [{ commandeId: "commande:2" }],
    paiements: [{ commandeId: "commande:2", montant: 5 }],
  };
  expect(ventesApres(payee).enDouble).toEqual([]);
  // Whichever is cancelled, the other one is the sale of the quote.
  for (const [annulee, commandeId] of [
    ["commande:1", "commande:2"],
    ["commande:2", "commande:1"],
  ] as const)
    expect(ventesApres({ annulations: [{ ligneId: `ligne:${annulee}` }] })).toEqual({
      commandeId,
      enDouble: [],
    });
});
