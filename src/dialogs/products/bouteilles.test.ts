/*
 * Checks which bottles a mixer may go with and in which order they are offered. Each case runs
 * through bouteillesDuBar, then rangerBouteilles, and compares only the ids in their final order.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { bouteillesDuBar, rangerBouteilles } from "./bouteilles";

/**
 * Four products must stay out of every result: vieux is inactive, cola is a mixer, eru comes from
 * the kitchen, and soda is the mixer being edited.
 */
const { produits, categories } = listesEssai({
  categories: [
    { _id: "bieres", nom: "Bières", station: "bar" },
    { _id: "vodkas", nom: "Vodkas", station: "bar" },
    { _id: "gins", nom: "Gins", station: "bar" },
    { _id: "plats", nom: "Plats", station: "cuisine" },
  ],
  produits: [
    { _id: "blonde", nom: "Blonde", categorieId: "bieres", actif: true },
    { _id: "gin", nom: "Gin sec", categorieId: "gins", actif: true },
    { _id: "vodka", nom: "Vodka d’été", categorieId: "vodkas", actif: true },
    { _id: "vieux", nom: "Vieux gin", categorieId: "gins", actif: false },
    { _id: "soda", nom: "Soda", categorieId: "bieres", actif: true },
    { _id: "cola", nom: "Cola", categorieId: "bieres", actif: true, diluant: { liqueurs: ["gin"] } },
    { _id: "eru", nom: "Eru", categorieId: "plats", actif: true },
  ],
});

// Gins and Vodkas match the spirits pattern and get rank 1, Bières gets 2; choosing blonde lifts
// Bières to 0, ahead of both.
test.each([
  [[], "", ["gin", "vodka", "blonde"]],
  [["vodka"], "", ["vodka", "gin", "blonde"]],
  [["blonde"], "", ["blonde", "gin", "vodka"]],
  [[], "ete", ["vodka"]],
  [[], "BIERE", ["blonde"]],
])(
  "with %j chosen, « %s » shows bottles of the bar, those to mix first",
  (choisies, recherche, attendues) => {
    const bouteilles = bouteillesDuBar(produits, categories, "soda");
    const rayons = rangerBouteilles(bouteilles, new Set(choisies), recherche);
    expect(rayons.flatMap((rayon) => rayon.bouteilles.map(({ id }) => id))).toEqual(attendues);
  },
);
