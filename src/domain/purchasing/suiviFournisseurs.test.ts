/*
 * Checks that purchasing records find their supplier by id or by a name spelled otherwise, and
 * that orders are ranked with open ones first. One set of lists feeds both suiviFournisseurs and
 * bonsRanges, with the same day given as today. The deliveries gathered for the first supplier are
 * then handed to achatsDepuis, so its totals rest on that grouping.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { achatsDepuis, bonsRanges, suiviFournisseurs } from "./suiviFournisseurs";

const bon = (_id: string, fournisseur: string, champs: object = {}) => ({
  _id,
  fournisseur,
  lignes: [{ articleId: "article:biere", quantite: 24 }],
  ...champs,
});

test("orders, deliveries, articles and debts go to their supplier, also after a change of name", () => {
  // "Dépôt" matches no supplier's name, so b:renomme needs its id; " dépôt ndokoti" matches once
  // case and spaces are evened out. "Ailleurs" is nobody in the list: its orders show in
  // bonsRanges alone.
  const donnees = listesEssai({
    fournisseurs: [
      { _id: "f:ancien", nom: "Ancien", actif: false },
      { _id: "f:depot", nom: "Dépôt Ndokoti", actif: true },
    ],
    articles: [
      { _id: "article:biere", fournisseurId: "f:depot", actif: true },
      { _id: "article:vin", fournisseurId: "f:depot", actif: false },
    ],
    bons: [
      bon("b:renomme", "Dépôt", { fournisseurId: "f:depot", livraison: "2027-03-11" }),
      bon("b:tape", " dépôt ndokoti"),
      bon("b:livre", "Ailleurs"),
      bon("b:brouillon", "Ailleurs", { brouillon: true }),
    ],
    mouvements: [
      {
        nature: "reception",
        bonId: "b:livre",
        fournisseur: "Ailleurs",
        lignes: [{ articleId: "article:biere", quantite: 24 }],
      },
      {
        _id: "mouvement:1",
        nature: "reception",
        fournisseurId: "f:depot",
        fournisseur: "Dépôt",
        lignes: [{ articleId: "article:biere", quantite: 24, cout: 500 }],
        creeLe: "2027-03-01T08:00:00.000Z",
      },
      { nature: "perte", fournisseur: "Dépôt Ndokoti", lignes: [], creeLe: "2027-03-05T08:00:00.000Z" },
    ],
    facturesFournisseurs: [{ fournisseur: "dépôt  ndokoti", date: "2027-03-01", montant: 12_000 }],
  });
  // The day after b:renomme was to be delivered, which makes the supplier late.
  const suivis = [...suiviFournisseurs(donnees, "2027-03-12").values()];
  expect(suivis.map(({ fournisseur }) => fournisseur.nom)).toEqual(["Dépôt Ndokoti", "Ancien"]);
  const [depot] = suivis;
  expect(depot?.enCours.map((etat) => etat.bon._id)).toEqual(["b:tape", "b:renomme"]);
  // The inactive wine and the loss are left out, though both point to this supplier.
  expect(depot).toMatchObject({
    retard: true,
    articles: [{ _id: "article:biere" }],
    receptions: [{ mouvement: { _id: "mouvement:1" } }],
    compte: { du: 12_000 },
  });
  const achats = (depuis: string) => achatsDepuis(depot?.receptions ?? [], depuis);
  // The bound is inclusive: 24 × 500 counts at the very instant of the delivery, and no longer a
  // millisecond later.
  expect(achats("2027-03-01T08:00:00.000Z")).toEqual({ livraisons: 1, valeur: 12_000 });
  expect(achats("2027-03-01T08:00:00.001Z")).toEqual({ livraisons: 0, valeur: 0 });
  // What still asks for something stands first.
  expect(bonsRanges(donnees, "2027-03-12").map((etat) => etat.bon._id)).toEqual([
    "b:brouillon",
    "b:tape",
    "b:renomme",
    "b:livre",
  ]);
});
