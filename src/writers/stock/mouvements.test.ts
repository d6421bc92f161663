/*
 * Declares the same phone lost twice, then once more after a later return, and counts the stock
 * movements that result. What tells the declarations apart is the last date in the phone's
 * history.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Mouvement } from "@/core/data/documents/stock";
import type { EtatNumeroSerie } from "@/domain/stock/series";
import { journal, lire } from "../baseEssai";
import { sortirAppareil } from "./mouvements";

appareilNeuf();

test("a stolen phone leaves the stock once, and again if it came back", async () => {
  const recu = { le: "2027-03-01T08:00:00.000Z", quoi: "reception" } as const;
  const etat: EtatNumeroSerie = {
    numero: "356789012345676",
    articleId: "article:a15",
    statut: "stock",
    historique: [recu],
  };
  await sortirAppareil(etat, "vol", "utilisateur:awa");
  // Another person and another motive, but the same history: the first declaration stands, and the
  // journal keeps its single line.
  await sortirAppareil(etat, "casse", "utilisateur:charles");
  const [sortie, ...autres] = await lire<Mouvement>("mouvement");
  expect(autres).toEqual([]);
  expect(sortie).toMatchObject({
    nature: "perte",
    motif: "vol",
    lignes: [{ articleId: "article:a15", quantite: 1, series: ["356789012345676"] }],
  });
  expect(await journal()).toEqual(["stock.perte | article:a15 · Vol ou disparition"]);

  // The later reception changes the last date of the history, so the next loss gets a new id and
  // is written.
  const revenu = { ...etat, historique: [recu, { ...recu, le: "2027-03-09T08:00:00.000Z" }] };
  await sortirAppareil(revenu, "vol", "utilisateur:awa");
  expect(await lire("mouvement")).toHaveLength(2);
});
