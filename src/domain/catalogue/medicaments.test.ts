/*
 * Checks the catalogue's drug helpers on a handful of products: search, closest equivalents,
 * regulated drugs still to be registered, and prescription numbers. Each test builds plain objects
 * and compares whole results, so order matters as much as content. The register test chains two
 * helpers: the list drawn from the sold lines is what the prescriptions are then subtracted from.
 */
import { expect, it } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Ordonnance } from "@/core/data/documents/ventes";
import {
  detailMedicament,
  equivalentsGeneriques,
  medicamentsListes,
  medicamentsNonInscrits,
  numeroOrdonnance,
  rechercheMedicament,
} from "./medicaments";

/**
 * The name doubles as `_id`, so two products of one name would count as the same one. The cast
 * allows records without a price or category.
 */
const produit = (nom: string, sante: Produit["sante"], champs: Partial<Produit> = {}) =>
  ({ _id: nom, nom, sante, actif: true, ...champs }) as Produit;
const dci = "Paracétamol";
const doliprane = produit("Doliprane", { dci, dosage: "500 mg", forme: "Comprimé" }, { codeBarre: "AB12" });

it("finds a drug by any of its names", () => {
  const trouve = (recherche: string) => rechercheMedicament(recherche)(doliprane);
  // Filters for the searches that fail, so a broken one shows up by its text. A blank search finds
  // everything.
  expect(["", " ", "paracetamol", "DOLI", " AB12 "].filter((texte) => !trouve(texte))).toEqual([]);
  // The barcode must match whole and in its own case; dosage and form aren't part of the searched
  // text.
  expect(["ab12", "AB1", "500", "comprime"].filter(trouve)).toEqual([]);
  expect(detailMedicament(doliprane)).toBe("Paracétamol · 500 mg · Comprimé");
  // Missing parts leave no stray separator.
  expect(detailMedicament(produit("Gel", { forme: "Gel" }))).toBe("Gel");
});

it("offers the closest equivalents first", () => {
  const produits = [
    produit("Sirop", { dci: "paracetamol", dosage: "120 mg", forme: "Sirop" }),
    produit("Gélule", { dci, dosage: "500 MG", forme: "Gélule" }),
    produit("Fort", { dci, dosage: "1 g", forme: "comprime" }),
    produit("Zénith", { dci, dosage: "500 mg", forme: "Comprimé" }),
    produit("Retiré", { dci, dosage: "500 mg", forme: "Comprimé" }, { actif: false }),
    produit("Autre", { dci: "Ibuprofène" }),
    produit("Savon", undefined),
    doliprane,
  ];
  const noms = (de: Produit) => equivalentsGeneriques(de, produits).map(({ nom }) => nom);
  // Gaps are 0 for Zénith, 1 for Gélule (other form), 2 for Fort (other dosage) and 3 for Sirop
  // (both). Retiré is inactive, and Doliprane is not its own equivalent.
  expect(noms(doliprane)).toEqual(["Zénith", "Gélule", "Fort", "Sirop"]);
  // Without an active ingredient nothing is compared, else Brosse would match Savon, which has
  // none either.
  expect(noms(produit("Brosse", undefined))).toEqual([]);
});

it("asks a prescription for what is not yet written in the register", () => {
  const produits = [produit("Codéine", { liste: "liste1" }), doliprane];
  const ligne = (produitId: string, qte: number) => ({ produitId, nom: produitId, qte });
  const listes = medicamentsListes(
    [
      { ...ligne("Codéine", 1), unite: { nom: "Boîte", quantite: 3 } },
      ligne("Doliprane", 5),
      ligne("Codéine", 1),
    ],
    produits,
  );
  // A box of 3 plus a single one makes 4. Doliprane is on no list, so it is left out.
  expect(listes).toEqual([{ produitId: "Codéine", nom: "Codéine", qte: 4, liste: "liste1" }]);
  const ordonnance = (qte: number) => ({ lignes: [ligne("Codéine", qte)] });
  // 4 sold less 1 + 2 prescribed leaves 1.
  expect(medicamentsNonInscrits(listes, [ordonnance(1), ordonnance(2)])).toEqual([{ ...listes[0], qte: 1 }]);
  expect(medicamentsNonInscrits(listes, [ordonnance(4)])).toEqual([]);
});

it("numbers a prescription after the highest one, whatever left the device", () => {
  const ordonnances = (...numeros: string[]) => numeros.map((numero) => ({ numero }) as Ordonnance);
  expect(numeroOrdonnance([])).toBe("ORD-00001");
  // The highest number counts, not the last or how many there are: two prescriptions still lead to
  // 42.
  expect(numeroOrdonnance(ordonnances("ORD-00041", "ORD-00007"))).toBe("ORD-00042");
});
