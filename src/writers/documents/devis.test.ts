/*
 * Checks that selling a quote gives one order, whether the sale is repeated, interrupted, already
 * made from an earlier version, or given up and started again. The first two tests pass a quote
 * written by hand to ouvrirVenteDevis; the last one creates it and rereads it through the local
 * data before each sale, as its state there decides what comes next.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { EtapeDevis, Ligne, Remise } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { jourCourant } from "@/core/settings/dates";
import { type Devis, listeDevis, ventesAbandonnees } from "@/domain/documents/devis";
import { articlesDevis } from "@/domain/documents/venteDevis";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { journal, lire, panneEcriture } from "../baseEssai";
import { cloturerCommande } from "../orders/commandes";
import { annulerLigne } from "../orders/lignes";
import { creerDevis, ouvrirVenteDevis } from "./devis";

const AWA = "utilisateur:awa" as const;
const BOB = "utilisateur:bob" as const;

appareilNeuf();

/**
 * Only what articlesDevis needs for these lines, hence the cast through unknown.
 */
const catalogue = {
  produits: [
    { _id: "produit:ciment", categorieId: "categorie:gros", composition: [{ articleId: "a", quantite: 2 }] },
  ],
  categories: [{ _id: "categorie:gros", station: "depot" }],
  articles: [],
} as unknown as Parameters<typeof articlesDevis>[1];
/**
 * The second line has no product, so it is sold as a free article with an id made from its name.
 */
const lignes = [
  { produitId: "produit:ciment", nom: "Ciment", prix: 4800, qte: 1.5 },
  { nom: "Pose (été)", prix: 700, qte: 1 },
];
const articles = articlesDevis(lignes, catalogue);
/**
 * The version differs from the _id on purpose: order, lines and discount take their ids from the
 * version (2), while the steps stay filed under the quote (1).
 */
const devis = {
  _id: "proforma:1",
  version: "proforma_modif:2",
  numero: "PF-0001",
  statut: "envoye" as const,
  remise: 900,
} satisfies Partial<Devis>;

test("a quote is sold by one order, however often it is pressed and wherever the first try broke off", async () => {
  // The write fails once before anything is stored and once after everything is. The second case
  // leaves a complete sale behind an error, and the next press must find it.
  for (const apres of [false, true]) {
    panneEcriture("Plus de place", "ligne", apres);
    await expect(ouvrirVenteDevis({ devis, articles, valideParId: BOB }, AWA)).rejects.toThrow("place");
    expect(await lire("commande")).toHaveLength(apres ? 1 : 0);
  }
  // Both presses come after a sale that already stands, so they only read its id back.
  for (let essai = 0; essai < 2; essai++)
    expect(await ouvrirVenteDevis({ devis, articles, valideParId: BOB }, AWA)).toBe("commande:2");

  // 1.5 bags at 2 units each use up 3.
  expect(await lire<Ligne>("ligne")).toMatchObject([
    { produitId: "produit:ciment", station: "depot", conso: [{ articleId: "a", quantite: 3 }], prix: 4800 },
    { produitId: "libre:pose-ete", nom: "Pose (été)", commandeId: "commande:2", tableId: "comptoir" },
  ]);
  expect(await lire<Remise>("remise")).toMatchObject([
    { commandeId: "commande:2", montant: 900, motif: "Remise du devis PF-0001", valideParId: BOB },
  ]);
  // The quote was only sent, so the sale adds the acceptance too. Sorted, because the order of
  // reading isn't the point.
  expect((await lire<EtapeDevis>("proforma_etape")).map(({ etape }) => etape).sort()).toEqual([
    "accepte",
    "vente",
  ]);
  // Four entries for four presses: the repeated ones journal nothing.
  expect((await journal()).map((entree) => entree.split(" ")[0])).toEqual([
    "commande.ouverture",
    "commande.envoi",
    "remise",
    "proforma.accepte",
  ]);
});

test("what another device has sold of an earlier version stands", async () => {
  // Already accepted and without a discount, so neither an acceptance step nor a discount is
  // expected below.
  const accepte = { ...devis, statut: "accepte" as const, remise: undefined };
  await ouvrirVenteDevis({ devis: { ...accepte, version: "proforma:1" }, articles, valideParId: AWA }, AWA);
  // The current version would give commande:2, but the sale step found under the quote wins,
  // whatever version it was made from.
  expect(await ouvrirVenteDevis({ devis: accepte, articles, valideParId: AWA }, AWA)).toBe("commande:1");
  expect([await lire("commande"), await lire("remise")]).toMatchObject([[{ _id: "commande:1" }], []]);
  expect(await lire("proforma_etape")).toMatchObject([{ etape: "vente", commandeId: "commande:1" }]);
});

test("a quote whose sale was given up can be sold again, by one order", async () => {
  const champs = { numero: "PF-0001", client: { nom: "Awa" }, lignes, validiteJours: 15 };
  const { _id } = await creerDevis(champs, AWA, "proforma:1");
  const relire = async () => {
    await donneesLocales.getState().charger();
    const donnees = donneesLocales.getState();
    return { donnees, suivi: listeDevis(donnees, jourCourant(), "Africa/Douala")[0] as Devis };
  };
  // Rereads at each call, so the orders given up are those known at that moment.
  const vendre = async () => {
    const { donnees, suivi } = await relire();
    const vente = { devis: suivi, articles, valideParId: AWA, abandonnees: ventesAbandonnees(donnees, _id) };
    return ouvrirVenteDevis(vente, AWA);
  };
  const premiere = await vendre();
  for (const ligne of await lire<Ligne>("ligne"))
    await annulerLigne(ligne, { motif: "", parId: AWA, valideParId: AWA }, tirerId("annulation"));
  // The till may still hold it.
  expect((await relire()).suivi).toMatchObject({ statut: "vendu", commandeId: premiere });
  // Cancelling all the lines isn't enough; the quote is free again only once the order is closed.
  await cloturerCommande(premiere, AWA);
  expect((await relire()).suivi).toMatchObject({ statut: "accepte", commandeId: undefined });

  const seconde = await vendre();
  // The count of abandoned orders is part of the new key, so the second sale gets another id; a
  // third press finds that sale and opens nothing.
  expect([seconde === premiere, await vendre()]).toEqual([false, seconde]);
  const { donnees, suivi } = await relire();
  expect(suivi).toMatchObject({ statut: "vendu", commandeId: seconde });
  expect(lignesActives(donnees, seconde)).toHaveLength(2);
  // An order that has left the device was sold.
  const partie = { ...donnees, commandes: [] };
  // With no orders at hand, the cancelled one can't be told from one that was sold, so the quote
  // shows its first sale again.
  expect(listeDevis(partie, jourCourant(), "Africa/Douala")[0]).toMatchObject({ commandeId: premiere });
});
