import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { bonsRanges, suiviFournisseurs } from "./suiviFournisseurs";

const bon = (_id: string, fournisseur: string, champs: object = {}) => ({
  _id,
  fournisseur,
  lignes: [{ articleId: "article:biere", quantite: 24 }],
  ...champs,
});

test("orders, deliveries and articles go to their supplier, also after a change of name", () => {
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
      { nature: "reception", fournisseur: "DÉPÔT NDOKOTI", lignes: [], creeLe: "2027-03-01T08:00:00.000Z" },
      { nature: "perte", fournisseur: "Dépôt Ndokoti", lignes: [], creeLe: "2027-03-05T08:00:00.000Z" },
    ],
  });
  const suivis = [...suiviFournisseurs(donnees, "2027-03-12").values()];
  expect(suivis.map(({ fournisseur }) => fournisseur.nom)).toEqual(["Dépôt Ndokoti", "Ancien"]);
  const [depot] = suivis;
  expect(depot?.enCours.map((etat) => etat.bon._id)).toEqual(["b:tape", "b:renomme"]);
  expect(depot).toMatchObject({
    retard: true,
    articles: [{ _id: "article:biere" }],
    livraison: "2027-03-01T08:00:00.000Z",
  });
  // What still asks for something stands first.
  expect(bonsRanges(donnees, "2027-03-12").map((etat) => etat.bon._id)).toEqual([
    "b:brouillon",
    "b:tape",
    "b:renomme",
    "b:livre",
  ]);
});
