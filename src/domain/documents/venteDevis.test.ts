import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Rupture } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import type { StockVendable } from "@/domain/orders/panier";
import { appareilsDevis, articlesDevis, refusVenteDevis, ventesEnDouble } from "./venteDevis";

const produit = (cle: string) => ({ _id: `produit:${cle}`, composition: [{ articleId: `article:${cle}` }] });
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
  expect(appareilsDevis(lignes, donnees).map(({ article }) => article._id)).toEqual([
    "article:a15",
    "article:a15",
    "article:pc",
  ]);
  const vendus = articlesDevis(lignes, donnees, { numeros: ["1", "2", "3"] });
  expect(
    vendus.map(({ series }) => series?.map(({ articleId, numero }) => `${articleId} ${numero}`)),
  ).toEqual([["article:a15 1", "article:a15 2"], undefined, ["article:pc 3"], undefined]);
});

it("keeps to the limits of the counter, and tells all that are passed", () => {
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
  const refus = (vendues: typeof lignes, epuises: string[] = []) =>
    refusVenteDevis(
      vendues,
      { ...COLLECTIONS_VIDES, produits, ruptures: epuises.map((produitId) => ({ produitId }) as Rupture) },
      rayons,
    )?.detail;
  expect(refus(lignes.slice(1))).toBeUndefined();
  expect(refus([...lignes, lignes[1]!, lignes[1]!])).toBe(
    "Plus que 1 a15 en stock. Plus que 5 coque en stock.",
  );
  expect(refus(lignes, ["produit:pc"])).toBe("pc");
});

it("finds the open sale that another device made of the same quote", () => {
  const ventes = ["commande:1", "commande:2", "commande:vide"];
  const listes = {
    etapesDevis: ventes.map((commandeId) => ({
      proformaId: "proforma:1",
      etape: "vente" as const,
      commandeId,
    })),
    commandes: ventes.map((_id) => ({ _id, tableId: "comptoir" })),
    lignes: ["commande:1", "commande:2"].map((commandeId) => ({
      commandeId,
      nom: "Ciment",
      qte: 1,
      prix: 5,
    })),
  };
  const devis = { _id: "proforma:1", commandeId: "commande:1" } as const;
  expect(ventesEnDouble(listesEssai(listes), devis)).toEqual(["commande:2"]);
  const payee = {
    clotures: [{ commandeId: "commande:2" }],
    paiements: [{ commandeId: "commande:2", montant: 5 }],
  };
  expect(ventesEnDouble(listesEssai({ ...listes, ...payee }), devis)).toEqual([]);
});
