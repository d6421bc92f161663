import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { comptesRevus } from "./comptesRevus";
import { calculerStock } from "./niveauxEssai";

const le = (heure: number) => new Date(Date.UTC(2027, 2, 10, heure)).toISOString();
const savon = (quantite: number) => [{ articleId: "savon", quantite }];
const compte = (heure: number, trouve: number, theorique: number) => ({
  _id: `compte${heure}`,
  creeLe: le(heure),
  lignes: [{ articleId: "savon", compte: trouve, theorique, cout: 200 }],
});

it("expects of a shelf what had been counted and sold by then, whatever the device that counted knew", () => {
  const donnees = listesEssai({
    articles: [{ _id: "savon", creeLe: le(0), actif: true }],
    inventaires: [
      compte(1, 60, 60),
      // Two phones without network, one after the other: both still expect 60.
      compte(5, 50, 60),
      compte(7, 50, 60),
      compte(9, 49, 50),
    ],
    lignes: [
      { creeLe: le(2), conso: savon(3) },
      { _id: "rendue", creeLe: le(3), conso: savon(5) },
      // It was still with the client at the first of the counts.
      { _id: "annulee", creeLe: le(4), conso: savon(2) },
    ],
    annulations: [
      { ligneId: "rendue", creeLe: le(4) },
      { ligneId: "annulee", creeLe: le(6) },
    ],
    mouvements: [{ nature: "reception", creeLe: le(8), lignes: savon(1) }],
  });
  const attendus = (depuis?: string) =>
    comptesRevus(donnees.inventaires, calculerStock(donnees), depuis).map(
      ({ lignes: [ligne] }) => ligne?.theorique,
    );
  expect(attendus()).toEqual([0, 55, 50, 51]);
  // A device that has forgotten the sales of the first hours.
  expect(attendus(le(4))).toEqual([60, 60, 50, 51]);
});
