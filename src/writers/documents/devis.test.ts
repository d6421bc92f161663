import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { EtapeDevis, Ligne, Remise } from "@/core/data/documents/ventes";
import type { Devis } from "@/domain/documents/devis";
import { articlesDevis } from "@/domain/documents/venteDevis";
import { journal, lire, panneEcriture } from "../baseEssai";
import { ouvrirVenteDevis } from "./devis";

const AWA = "utilisateur:awa" as const;
const BOB = "utilisateur:bob" as const;

appareilNeuf();

const catalogue = {
  produits: [
    { _id: "produit:ciment", categorieId: "categorie:gros", composition: [{ articleId: "a", quantite: 2 }] },
  ],
  categories: [{ _id: "categorie:gros", station: "depot" }],
  articles: [],
} as unknown as Parameters<typeof articlesDevis>[1];
const lignes = [
  { produitId: "produit:ciment", nom: "Ciment", prix: 4800, qte: 1.5 },
  { nom: "Pose (été)", prix: 700, qte: 1 },
];
const articles = articlesDevis(lignes, catalogue);
const devis = {
  _id: "proforma:1",
  version: "proforma_modif:2",
  numero: "PF-0001",
  statut: "envoye" as const,
  remise: 900,
} satisfies Partial<Devis>;

test("a quote is sold by one order, however often it is pressed and wherever the first try broke off", async () => {
  for (const apres of [false, true]) {
    panneEcriture("Plus de place", "ligne", apres);
    await expect(ouvrirVenteDevis({ devis, articles, valideParId: BOB }, AWA)).rejects.toThrow("place");
    expect(await lire("commande")).toHaveLength(apres ? 1 : 0);
  }
  for (let essai = 0; essai < 2; essai++)
    expect(await ouvrirVenteDevis({ devis, articles, valideParId: BOB }, AWA)).toBe("commande:2");

  expect(await lire<Ligne>("ligne")).toMatchObject([
    { produitId: "produit:ciment", station: "depot", conso: [{ articleId: "a", quantite: 3 }], prix: 4800 },
    { produitId: "libre:pose-ete", nom: "Pose (été)", commandeId: "commande:2", tableId: "comptoir" },
  ]);
  expect(await lire<Remise>("remise")).toMatchObject([
    { commandeId: "commande:2", montant: 900, motif: "Remise du devis PF-0001", valideParId: BOB },
  ]);
  expect((await lire<EtapeDevis>("proforma_etape")).map(({ etape }) => etape).sort()).toEqual([
    "accepte",
    "vente",
  ]);
  expect((await journal()).map((entree) => entree.split(" ")[0])).toEqual([
    "commande.ouverture",
    "commande.envoi",
    "remise",
    "proforma.accepte",
  ]);
});

test("what another device has sold of an earlier version stands", async () => {
  const accepte = { ...devis, statut: "accepte" as const, remise: undefined };
  await ouvrirVenteDevis({ devis: { ...accepte, version: "proforma:1" }, articles, valideParId: AWA }, AWA);
  expect(await ouvrirVenteDevis({ devis: accepte, articles, valideParId: AWA }, AWA)).toBe("commande:1");
  expect([await lire("commande"), await lire("remise")]).toMatchObject([[{ _id: "commande:1" }], []]);
  expect(await lire("proforma_etape")).toMatchObject([{ etape: "vente", commandeId: "commande:1" }]);
});
