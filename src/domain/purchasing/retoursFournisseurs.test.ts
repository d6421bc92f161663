/*
 * Follows goods returned to a supplier from the entered form to their effect on stock, lots,
 * serial numbers and the balance owed. The cases share one set of lists, with the stock levels and
 * serial register derived from it once. Refusals are checked first; a later case stores a return
 * by appending its movement to a copy of the lists and deriving everything again.
 */
import { describe, expect, it } from "vitest";
import type { Mouvement } from "@/core/data/documents/stock";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { lotsEnStock } from "../stock/lotsEnStock";
import { stockCourant } from "../stock/niveaux";
import { etatNumerosSerie } from "../stock/series";
import { comptesFournisseurs } from "./comptesFournisseurs";
import {
  articlesRendus,
  champsRetour,
  type RetourSaisi,
  refusQuantite,
  refusRetourFournisseur,
  retoursFournisseurs,
} from "./retoursFournisseurs";

const article = (_id: string, champs: object) => ({
  _id,
  nom: _id,
  unite: "sac",
  actif: true,
  cout: 0,
  creeLe: "2025-01-01T00:00:00.000Z",
  ...champs,
});

/**
 * This leaves 5 ciment, 20 yaourt in two lots and 3 téléphone: 3 + 1 − 1. Of those three only SN1
 * and SN2 have a known number, so exactly one piece may go back under a number that the register
 * has never seen.
 */
const donnees = listesEssai({
  articles: [
    article("ciment", {}),
    article("yaourt", { perissable: true, unite: "pot" }),
    article("téléphone", { serie: "serie", unite: "pièce" }),
  ],
  mouvements: [
    {
      nature: "reception",
      lignes: [
        { articleId: "ciment", quantite: 5, cout: 1250 },
        { articleId: "yaourt", quantite: 10, cout: 333.25, peremption: "2025-03-01", lot: "A" },
        { articleId: "yaourt", quantite: 10, cout: 333.25, peremption: "2025-09-01", lot: "B" },
        { articleId: "téléphone", quantite: 3, cout: 60_000, series: ["SN1", "SN2", "SN3"] },
      ],
    },
    // Counted before its number was kept.
    { nature: "reception", lignes: [{ articleId: "téléphone", quantite: 1 }] },
    { nature: "perte", lignes: [{ articleId: "téléphone", quantite: 1, series: ["SN3"] }] },
  ],
  facturesFournisseurs: [{ fournisseur: "Dépôt", date: "2025-03-10", montant: 100_000 }],
});
const stock = stockCourant(donnees);
const registre = etatNumerosSerie(donnees);

type LigneRendue = [articleId: string, quantite?: number, series?: string];

const rendre = (...lignes: LigneRendue[]): RetourSaisi => ({
  fournisseur: " Dépôt ",
  avoir: undefined,
  motif: "",
  lignes: lignes.map(([articleId, quantite, series = ""], i) => ({
    cle: `${i}`,
    articleId,
    quantite,
    series,
  })),
});

describe("what may go back", () => {
  // Lines of one article are joined before any check: 3 + 3 is 6, over the 5 in stock, though
  // neither line is too much alone. Numbers are compared without regard to case, so sn1 and SN1
  // are one number for 2 pieces. ANCIEN can be the piece without a known number, but FAUX would
  // need a second one.
  it.each([
    ["nothing yet", [[""], ["ciment"]], "Indiquez les articles rendus et leur quantité."],
    ["all that is there", [["ciment", 5]], undefined],
    ["more than there is", [["ciment", 5.001]], "La quantité ne peut dépasser le stock."],
    [
      "the same over two lines",
      [
        ["ciment", 3],
        ["yaourt", 1],
        ["ciment", 3],
      ],
      "La quantité ne peut dépasser le stock.",
    ],
    ["one number typed twice", [["téléphone", 2, "sn1, SN1"]], "téléphone : saisissez les 2 numéros rendus."],
    [
      "on two lines",
      [
        ["téléphone", 1, "SN1"],
        ["téléphone", 1, "sn1"],
      ],
      "téléphone : saisissez les 2 numéros rendus.",
    ],
    ["one that has left", [["téléphone", 2, "SN1 SN3"]], "SN3 n’est pas en stock pour téléphone."],
    ["one that was never entered", [["téléphone", 2, "SN1;ANCIEN"]], undefined],
    ["two of which one was", [["téléphone", 2, "ANCIEN FAUX"]], "FAUX n’est pas en stock pour téléphone."],
  ])("%s", (_cas, lignes, refus) => {
    expect(
      refusRetourFournisseur(rendre(...(lignes as LigneRendue[])), stock, registre).lignes || undefined,
    ).toBe(refus);
  });

  it("tells beside an article how much of it is left", () => {
    const rendus = articlesRendus(rendre(["ciment", 3], ["yaourt", 1], ["ciment", 3]).lignes, stock);
    // Two entries for three lines, in the order in which the articles first appear. The message
    // gives the 5 in stock, not the 6 asked for.
    expect([...rendus.values()].map(refusQuantite)).toEqual(["Plus que 5 sacs en stock.", false]);
  });

  it("asks who takes it back", () => {
    const anonyme = { ...rendre(["ciment", 1]), fournisseur: " " };
    expect(refusRetourFournisseur(anonyme, stock, registre).fournisseur).toBe("Indiquez le fournisseur.");
  });
});

it("takes the goods out of the stock, their lots and their numbers, and the credit off what is owed", () => {
  // The box sign takes two UTF-16 units but is the 40th character: the reference must keep it
  // whole, while the note keeps the entire trimmed text.
  const motif = `${"m".repeat(39)}📦 abîmé `;
  const saisi = { ...rendre(["ciment", 1], ["yaourt", 12], ["téléphone", 1, "sn2"], ["ciment", 3]), motif };
  const retour = documentEssai<Mouvement>({ _id: "mouvement:0a-1b2c", ...champsRetour(saisi, stock) });
  // No credit was typed, so it comes from the last purchase costs: 4 × 1250, 12 × 333.25 and 1 ×
  // 60,000 make 68,999. The two ciment lines are stored as one.
  expect(retour).toMatchObject({
    fournisseur: "Dépôt",
    lignes: [
      { articleId: "ciment", quantite: 4 },
      { articleId: "yaourt", quantite: 12 },
      { articleId: "téléphone", quantite: 1, series: ["SN2"] },
    ],
    avoir: 5000 + 3999 + 60_000,
    note: motif.trim(),
    reference: `${"m".repeat(39)}📦`,
  });

  const apres = { ...donnees, mouvements: [...donnees.mouvements, retour] };
  const niveaux = stockCourant(apres);
  // What remains is 5 − 4, 20 − 12 and 3 − 1. The 12 yaourt use up the 10 of lot A, then 2 of lot
  // B, which keeps 8.
  expect([...niveaux.values()].map(({ quantite }) => quantite)).toEqual([1, 8, 2]);
  expect(niveaux.get("ciment")?.coutMoyen).toBe(1250);
  expect(etatNumerosSerie(apres).get("SN2")).toMatchObject({ statut: "sorti" });
  // What has expired goes back first.
  expect(lotsEnStock(apres)).toMatchObject([{ lot: "B", qte: 8 }]);
  expect(comptesFournisseurs(apres, "2025-03-10")[0]?.du).toBe(100_000 - 68_999);
  // The number joins the day of creation to the last four letters or digits of the id, in
  // capitals.
  expect(retoursFournisseurs(apres)).toMatchObject([{ numero: "BR-250310-1B2C", avoir: 68_999 }]);
});

it("keeps the credit that was typed, also none", () => {
  // A typed 900 replaces the 1250 that the goods cost. A typed 0 also counts as an answer: it must
  // not bring the 1250 back, and is stored as no credit at all.
  expect(champsRetour({ ...rendre(["ciment", 1]), avoir: 900 }, stock).avoir).toBe(900);
  expect(champsRetour({ ...rendre(["ciment", 1]), avoir: 0 }, stock).avoir).toBeUndefined();
});
