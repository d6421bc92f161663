/*
 * Checks the figures that a cart shows before it is sent: prices by tier and promotion, stock
 * limits, totals with what the bill already holds, best sellers and replacements for missing
 * drugs. Small builders make products, cart lines and stock levels, and each test changes only the
 * fields that it is about. Saved lines and cart lines go through the same calculation in the
 * totals, since an offer can span both. Instants are fixed so that promotions and the 30-day
 * ranking don't depend on the day of the run.
 */
import { expect, test } from "vitest";
import type { Article, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import {
  chiffresVente,
  economiesVente,
  equivalentsDisponibles,
  type LignePanier,
  limiteStock,
  recalculerPrixPanier,
} from "./panier";
import { plusVendus } from "./plusVendus";

/**
 * Months count from 0 in `Date.UTC`: this is 10 March, the same instant as `MIDI`.
 */
const ICI = { maintenant: Date.UTC(2025, 2, 10, 12), fuseau: "Africa/Douala" };

const produit = (_id: string, champs: Partial<Produit> = {}) =>
  documentEssai<Produit>({
    _id,
    type: "produit",
    nom: _id,
    prix: 1000,
    categorieId: "c",
    actif: true,
    ...champs,
  });
const ligne = (produitId: string, champs: Partial<LignePanier> = {}): LignePanier => ({
  produitId,
  nom: produitId,
  prix: 1000,
  qte: 1,
  station: "bar",
  ...champs,
});
const promotion: Partial<Promotion> = {
  _id: "promo",
  nom: "Rentrée",
  actif: true,
  jours: [],
  categories: [],
  produits: ["cahier"],
  remise: { type: "pourcentage", valeur: 10 },
};
const MIDI = Date.parse("2025-03-10T12:00:00Z");

test("plain lines follow the customer, the quantity and the promotions; the others keep their price", () => {
  // The half-wholesale price starts at 10 pieces, while `gros` has no threshold: nothing but the
  // level chosen for the customer brings it in below.
  const gros = { demiGros: { prix: 900, aPartirDe: 10 }, gros: { prix: 800 } };
  const donnees = listesEssai({
    produits: [produit("riz", { prixGros: gros }), produit("cahier", { prixGros: gros })],
    promotions: [promotion],
  });
  const contexte = { ...donnees, instant: MIDI, fuseau: "Africa/Douala" };
  // 9 and 10 stand on either side of the threshold. The next four would reach it with 20, but a
  // weight, a typed price, options or a unit each keep the price as it is, even when the options
  // are an empty list. The last product isn't in the catalogue, so its line keeps its price and
  // its level.
  const panier = [
    ligne("riz", { qte: 9 }),
    ligne("riz", { qte: 10 }),
    ligne("cahier"),
    ligne("riz", { qte: 20, poids: 2 }),
    ligne("riz", { qte: 20, prixSaisi: true }),
    ligne("riz", { qte: 20, options: [] }),
    ligne("riz", { qte: 20, unite: { nom: "Sac", quantite: 10 } }),
    ligne("parti", { niveau: "gros" }),
  ];
  const prix = (lignes: LignePanier[]) => lignes.map((l) => [l.prix, l.niveau ?? l.promotion?.nom]);
  const fixes = Array.from({ length: 4 }, () => [1000, undefined]);
  const detail = recalculerPrixPanier(panier, contexte);
  expect(prix(detail)).toEqual([
    [1000, undefined],
    [900, "demiGros"],
    [900, "Rentrée"],
    ...fixes,
    [1000, "gros"],
  ]);
  // A promotion equal to the tier gives way to it.
  expect(prix(recalculerPrixPanier(detail, contexte, "demiGros")).slice(0, 3)).toEqual([
    [900, "demiGros"],
    [900, "demiGros"],
    [900, "demiGros"],
  ]);
  // Nine pieces are enough here: the level asked for applies without a quantity to reach.
  expect(prix(recalculerPrixPanier(detail, contexte, "gros"))[0]).toEqual([800, "gros"]);
  // Going to another level and back must leave no trace of it, neither a price nor a level nor a
  // lost promotion.
  const deRetour = recalculerPrixPanier(recalculerPrixPanier(detail, contexte, "gros"), contexte);
  expect(deRetour).toEqual(detail);
  // What didn't change stays the same object: a save that is tried again knows it.
  expect(recalculerPrixPanier(detail, contexte).every((une, i) => une === detail[i])).toBe(true);
  // Ten rice at 900 instead of 1,000 save 1,000, and one notebook on promotion saves 100. Lines
  // still at 1,000 save nothing, nor does the one whose product is gone.
  expect(economiesVente(detail, donnees.produits)).toBe(10 * 100 + 100);
});

/**
 * `statut` stays "ok" whatever the quantity, so the limits below come from the quantity and
 * `bloquer`, not from the status.
 */
const stock = (quantites: Record<string, number>, bloquer = true) =>
  new Map(
    Object.entries(quantites).map(([_id, quantite]) => [
      _id,
      { quantite, statut: "ok", article: { _id, actif: true, bloquer } as Article } as EtatStockArticle,
    ]),
  );

// A pack takes 2 bottles: 7 make 3 whole packs, and a negative level gives 0, not a negative
// limit. Expired lots count even where the article doesn't block: 7 less 3 leaves 4, so 2 packs.
// Rows without `bloquer` pass undefined, which falls back to true in `stock`.
test.each([
  { cas: "blocks at its stock", niveau: 7, attendu: 3 },
  { cas: "blocks at zero", niveau: -2, attendu: 0 },
  { cas: "doesn't block", niveau: 7, bloquer: false, attendu: Number.POSITIVE_INFINITY },
  { cas: "leaves expired lots on the shelf", niveau: 7, bloquer: false, bloquee: 3, attendu: 2 },
  { cas: "has only expired lots", niveau: 5, bloquee: 5, attendu: 0 },
])("a product whose article $cas", ({ niveau, bloquer, bloquee, attendu }) => {
  const bloquees = new Map(bloquee ? [["eau", bloquee]] : []);
  const pack = produit("pack", { composition: [{ articleId: "eau", quantite: 2 }] });
  expect(limiteStock(pack, { stock: stock({ eau: niveau }, bloquer), bloquees })).toBe(attendu);
});

test("a sale counts what is saved and what is in the cart, once", () => {
  const lot = { id: "lot", nom: "3 pour 2000", quantite: 3, prix: 2000 };
  // Only l1, l2 and l5 should count as saved: l3 is cancelled, and l4 is served along with l1.
  const donnees = listesEssai({
    commandes: [{ _id: "k", tableId: "comptoir" }],
    produits: [produit("savon")],
    promotions: [
      { ...promotion, _id: "lot", produits: ["savon"], remise: { type: "lot", quantite: 3, prix: 2000 } },
    ],
    lignes: [
      { _id: "l1", commandeId: "k", produitId: "savon", prix: 1000, qte: 2, promoLot: [lot] },
      { _id: "l2", commandeId: "k", produitId: "taxe:sejour", prix: 500, qte: 1 },
      { _id: "l3", commandeId: "k", produitId: "parti", prix: 9000, qte: 1 },
      { _id: "l4", commandeId: "k", produitId: "citron", prix: 0, qte: 2, parentId: "l1" },
      { _id: "l5", commandeId: "k", produitId: "tuyau", prix: 0, qte: 2.5, mesure: { unite: "m", prix: 0 } },
    ],
    annulations: [{ ligneId: "l3" }],
    paiements: [{ commandeId: "k", montant: 600 }],
  });
  const panier = [ligne("savon"), ligne("eau", { qte: 2, prix: 2200, unite: { nom: "Pack", quantite: 6 } })];
  const vente = chiffresVente(donnees, { commandeId: "k", panier, ...ICI });
  expect(vente.enregistrees.map(({ _id }) => _id)).toEqual(["l1", "l2", "l5"]);
  expect([vente.nombre, vente.taxeSejour]).toEqual([7, 500]);
  // Quantities are in pieces, saved and cart together: 2 soaps and 1 make 3, and 2 packs of 6 make
  // 12.
  expect([...vente.quantites]).toEqual([
    ["savon", 3],
    ["taxe:sejour", 1],
    ["tuyau", 2.5],
    ["eau", 12],
  ]);
  // The third soap completes the offer that the two saved ones began.
  expect(vente.totaux).toMatchObject({ brut: 7900, remise: 1000, net: 6900, paye: 600, reste: 6300 });
  // With neither a bill nor a cart, nothing of bill `k` may show, its payment included.
  expect(chiffresVente(donnees, { panier: [], ...ICI }).totaux.reste).toBe(0);
  // What was paid or granted beyond the saved articles counts for those of the cart.
  const { paiements } = listesEssai({ paiements: [{ commandeId: "k", montant: 4000 }] });
  // The saved articles come to 2,500, so 1,500 of the 4,000 paid is left for the cart; that takes
  // its 4,400 down to 2,900.
  expect(chiffresVente({ ...donnees, paiements }, { commandeId: "k", panier, ...ICI }).totaux.reste).toBe(
    2900,
  );
});

test("an article that breaks up an offer of the saved ones is announced at what the bill will ask", () => {
  const deux = { id: "deux", nom: "Deux", quantite: 2, prix: 1200 };
  const trois = { id: "trois", nom: "Trois", quantite: 3, prix: 900 };
  const biere = { produitId: "biere", prix: 650, promoLot: [deux, trois] };
  const donnees = listesEssai({
    commandes: [{ _id: "k", tableId: "comptoir" }],
    lignes: [
      { ...biere, _id: "l1", commandeId: "k", qte: 3 },
      { _id: "l2", commandeId: "k", produitId: "jus", prix: 350, qte: 2, promoLot: [trois] },
    ],
  });
  // Four beers make two pairs at 1,200, and the two juices go back to 350 each: 3,100. The beer
  // thus adds 1,000, not its own 650, which is why the whole bill has to be worked out again with
  // the cart.
  const reste = (...panier: LignePanier[]) =>
    chiffresVente(donnees, { commandeId: "k", panier, ...ICI }).totaux.reste;
  // Two beers for 1,200, and the third with the juices for 900; with a fourth beer the juices stay alone.
  expect([reste(), reste(ligne("biere", biere))]).toEqual([2_100, 3_100]);
});

test("best sellers of the last 30 days, packs counted by the piece", () => {
  const vieux = "2025-01-01T00:00:00.000Z";
  // Water counts 6 with its one pack, rice and salt 5 each. The four lines of 50 would upset the
  // ranking if they counted: one is too old, one hangs on another line, one is cancelled, and one
  // is of a product not among the active ones.
  const { lignes, annulations } = listesEssai({
    lignes: [
      { _id: "1", produitId: "riz", qte: 5 },
      { _id: "2", produitId: "sel", qte: 5 },
      { _id: "3", produitId: "eau", qte: 1, unite: { nom: "Pack", quantite: 6 } },
      { _id: "4", produitId: "sel", qte: 50, creeLe: vieux },
      { _id: "5", produitId: "sel", qte: 50, parentId: "1" },
      { _id: "6", produitId: "sel", qte: 50 },
      { _id: "7", produitId: "retire", qte: 50 },
    ],
    annulations: [{ ligneId: "6" }],
  });
  const actifs = ["eau", "riz", "sel"].map((id) => produit(id));
  const classement = (donnees: Pick<Collections, "lignes" | "annulations">) =>
    plusVendus(donnees, actifs, MIDI).map(({ _id }) => _id);
  expect(classement({ lignes, annulations })).toEqual(["eau", "riz", "sel"]);

  // A further sale, then the cancellation of an earlier one.
  const suite = listesEssai({
    lignes: [{ _id: "8", produitId: "sel", qte: 2 }],
    annulations: [{ ligneId: "3" }],
  });
  // The earlier lines stay in front and the new one follows, as when a sale is added. Salt goes
  // from 5 to 7 and passes water; once its only line is cancelled, water leaves the ranking
  // instead of staying at 0.
  const toutes = [...lignes, ...suite.lignes];
  expect(classement({ lignes: toutes, annulations })).toEqual(["sel", "eau", "riz"]);
  expect(classement({ lignes: toutes, annulations: [...annulations, ...suite.annulations] })).toEqual([
    "sel",
    "riz",
  ]);
});

test("drugs that can't be sold bring those with the same active ingredient that can", () => {
  const drogue = (id: string, dci: string, articleId: string) =>
    produit(id, { sante: { dci }, composition: [{ articleId, quantite: 1 }] });
  const actifs = [
    drogue("doliprane", "Paracétamol", "vide"),
    drogue("efferalgan", "paracetamol", "plein"),
    drogue("dafalgan", "Paracétamol", "perime"),
    drogue("panadol", "Paracétamol", "plein"),
    drogue("advil", "Ibuprofène", "plein"),
  ];
  const donnees = listesEssai({ ruptures: [{ produitId: "panadol" }] });
  const rayons = {
    stock: stock({ vide: 0, plein: 9, perime: 4 }),
    bloquees: new Map([["perime", 4]]),
  };
  const trouver = (liste: number[]) =>
    equivalentsDisponibles(
      liste.map((i) => actifs[i]!),
      actifs,
      donnees.ruptures,
      rayons,
    ).map(({ _id }) => _id);
  // Only `efferalgan` qualifies: its ingredient matches despite the accent and the capital,
  // `dafalgan` has all 4 of its pieces blocked, `panadol` is marked as out, and `advil` has
  // another ingredient. As soon as the list itself holds a drug that can be sold, nothing is
  // proposed.
  expect([trouver([0]), trouver([1]), trouver([0, 1])]).toEqual([["efferalgan"], [], []]);
});
