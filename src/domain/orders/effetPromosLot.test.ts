/*
 * Checks what a basket changes in the multi-buy discounts of a bill, as shown before it is sent.
 * Each case builds a bill, asks `effetPromosLot` for the effect, then adds the basket as a real
 * line and compares the discount of `totauxCommande` before and after. The two ways of counting
 * have to agree.
 */
import { expect, test } from "vitest";
import type { Promotion } from "@/core/data/documents/catalogue";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { effetPromosLot } from "./effetPromosLot";
import { totauxCommande } from "./totauxCommande";

const MIDI = Date.UTC(2027, 2, 10, 12);
/**
 * Three beers at 500 make 1500, so each complete offer saves 500.
 */
const trois = { id: "promo", nom: "3 pour 1 000", quantite: 3, prix: 1000 };
const biere = (qte: number): ArticleCommande => ({
  produitId: "biere",
  nom: "Bière",
  prix: 500,
  qte,
  station: "bar",
});
/**
 * Lines already on the bill carry the offer themselves, in `promoLot`, while basket articles have
 * to earn it from the active promotions.
 */
const lignes = (qte: number, champs: Partial<Ligne> = {}) => [
  { _id: "l1", commandeId: "c", produitId: "biere", prix: 500, qte, promoLot: [trois], ...champs },
];

/**
 * Same id, name, quantity and price as `trois`, so that served lines and basket count towards one
 * offer.
 */
const promotion: Partial<Promotion> = {
  _id: "promo",
  nom: trois.nom,
  actif: true,
  jours: [],
  categories: [],
  produits: ["biere"],
  remise: { type: "lot", quantite: 3, prix: 1000 },
};

// With 3 served and 4 in the basket, 7 beers make 2 offers, less the 1 already there: 1 more,
// worth 500. With 3 and 1 the count stays at 1, the difference is 0 and nothing is listed.
test.each<{
  cas: string;
  servies?: Partial<Ligne>[];
  panier: number;
  fin?: string;
  close?: boolean;
  attendu: [lots: number, montant: number][];
}>([
  { cas: "alone, completes an offer", panier: 3, attendu: [[1, 500]] },
  { cas: "alone, is too short for one", panier: 2, attendu: [] },
  { cas: "completes the one that the bill has begun", servies: lignes(2), panier: 1, attendu: [[1, 500]] },
  { cas: "adds to a bill that has one already", servies: lignes(3), panier: 4, attendu: [[1, 500]] },
  { cas: "begins nothing new on a bill that has one", servies: lignes(3), panier: 1, attendu: [] },
  {
    cas: "comes late on a bill that was settled",
    servies: lignes(2),
    panier: 1,
    close: true,
    attendu: [],
  },
  { cas: "comes after the hours of the offer", panier: 3, fin: "11:00", attendu: [] },
])("a round that $cas shows what it saves", ({ servies = [], panier, fin, close, attendu }) => {
  const donnees = listesEssai({
    produits: [{ _id: "biere", nom: "Bière", prix: 500, actif: true }],
    promotions: [{ ...promotion, ...(fin && { debut: "08:00", fin }) }],
    commandes: [{ _id: "c", tableId: "t" }],
    lignes: servies,
    clotures: close ? [{ commandeId: "c" }] : [],
  });
  const contexte = { maintenant: MIDI, fuseau: "UTC" };
  const effet = effetPromosLot(donnees, {
    ...(servies.length && { commandeId: "c" }),
    panier: [biere(panier)],
    ...contexte,
  });
  expect(effet.map(({ lots, montant }) => [lots, montant])).toEqual(attendu);
  // The line built below carries the offer whatever the hour or the state of the bill, so these
  // cases can't be compared with it.
  if (close || fin) return;

  // Once it is served, the bill has gone down by just that.
  const [ligne] = listesEssai({ lignes: lignes(panier, { _id: "l2" }) }).lignes;
  const apres = { ...donnees, lignes: [...donnees.lignes, ligne as Ligne] };
  const gagne = totauxCommande(apres, "c").remise - totauxCommande(donnees, "c").remise;
  expect(gagne).toBe(attendu[0]?.[1] ?? 0);
});
