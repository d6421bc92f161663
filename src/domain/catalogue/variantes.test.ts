/*
 * Checks how clothing variants are named, laid out and folded into models. The products carry just
 * an id, a variant and a price, and the expected values spell out order as well as content, since
 * grids and entries are read by position.
 */
import { expect, it } from "vitest";
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { documentEssai } from "@/core/data/listesEssai";
import {
  cleVariante,
  combinaisonsVariantes,
  dedoublonnerNoms,
  fourchettePrix,
  grilleVariantes,
  nomVariante,
  regrouperParModele,
  teinteCouleur,
} from "./variantes";

const produit = (_id: string, variante?: Produit["variante"], prix = 0) =>
  documentEssai<Produit>({ _id, variante, prix });

it("cleans names and knows the colours of the list", () => {
  // Spaces are reduced before names are compared, so the first two share one key and the spelling
  // met first stays.
  expect(dedoublonnerNoms(["  bleu   marine", "Bleu marine", "", "Rouge"])).toEqual(["bleu marine", "Rouge"]);
  expect([teinteCouleur(" ROUGE "), teinteCouleur("Fuchsia")]).toEqual(["#dc2626", undefined]);
  expect(nomVariante(" Chemise lin ", "M", "Blanc")).toBe("Chemise lin · M · Blanc");
});

it("lays variants out by size and colour, with gaps for pairs not sold", () => {
  expect(
    combinaisonsVariantes(["S", "M"], []).map(({ taille, couleur }) => cleVariante(taille, couleur)),
  ).toEqual(["S|", "M|"]);
  // Each empty list stands for one absent value, so 1 × 1 gives one combination rather than none.
  expect(combinaisonsVariantes([], [])).toHaveLength(1);
  // Its key "M|Rouge" matches the second row and second column; the three other cells stay without
  // a product.
  const rougeM = produit("rm", { modeleId: "m", taille: "M", couleur: "Rouge" });
  const grille = grilleVariantes({ tailles: ["S", "M"], couleurs: ["Noir", "Rouge"] }, [rougeM]);
  expect(grille.map((rangee) => rangee.map((cellule) => cellule.produit?._id))).toEqual([
    [undefined, undefined],
    [undefined, "rm"],
  ]);
});

it("shows one entry per active model, at the place of its first variant", () => {
  const modele = (_id: string, actif: boolean) => documentEssai<Modele>({ _id, actif });
  // The last one belongs to a model that isn't active, so it is expected alone, as "b" is.
  const [a1, b, a2, c] = [
    produit("a1", { modeleId: "a" }, 300),
    produit("b"),
    produit("a2", { modeleId: "a" }, 100),
    produit("c", { modeleId: "inactif" }),
  ];
  const [a, inactif] = [modele("a", true), modele("inactif", false)];
  expect(regrouperParModele([a1, b, a2, c], [a, inactif])).toEqual([
    { modele: a, variantes: [a1, a2] },
    { produit: b },
    { produit: c },
  ]);
  // A search that found one size still opens the whole model.
  expect(regrouperParModele([a2], [a], [a1, b, a2])).toEqual([{ modele: a, variantes: [a1, a2] }]);
  expect(fourchettePrix([a1, a2])).toEqual({ min: 100, max: 300 });
});
