/*
 * Checks `ecartsNumeros` against a register and levels that are both computed from the same small
 * set of receptions, one loss and one sale. Each article stands for one outcome: too many numbers,
 * too few, or agreement.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie } from "@/domain/stock/series";
import { ecartsNumeros } from "./listeSeries";

/**
 * The id doubles as the name, so the expected messages begin with it.
 */
const telephone = (_id: string) => ({ _id, nom: _id, unite: "pièce", serie: "imei" as const, actif: true });
/**
 * The quantity and the numbers are given apart, which lets a reception bring more units than
 * numbers.
 */
const recu = (articleId: string, quantite: number, ...series: string[]) => ({
  nature: "reception" as const,
  lignes: [{ articleId, quantite, series }],
});

test("tells the articles whose numbers and level disagree", () => {
  const donnees = listesEssai({
    articles: [telephone("S20"), telephone("S40"), telephone("Nokia")],
    mouvements: [
      recu("S20", 2, "A1", "A2"),
      recu("S40", 2, "B1"),
      recu("Nokia", 1, "C1"),
      // Sold meanwhile by a till that was out of touch.
      { nature: "perte", motif: "vol", lignes: [{ articleId: "S20", quantite: 1, series: ["A1"] }] },
    ],
    lignes: [
      { qte: 1, conso: [{ articleId: "S20", quantite: 1 }], series: [{ articleId: "S20", numero: "A1" }] },
    ],
  });
  const { sansNumero, sansUnite } = ecartsNumeros(
    donnees.articles,
    etatNumerosSerie(donnees),
    calculerStock(donnees),
  );
  // S20 received 2, lost 1 and sold 1, so its level is 0. Both exits name A1, so A2 still counts
  // as in stock: 0 - 1 = -1.
  expect(sansUnite).toEqual(["S20 : 1 numéro de plus que le stock"]);
  // S40 has 2 units and only B1: 2 - 1 = 1. Nokia has 1 of each and appears in neither list.
  expect(sansNumero).toEqual(["S40 : 1 unité en stock sans numéro connu"]);
});
