/*
 * Follows a purchase order from the form to what is stored, what is refused and the message for
 * the supplier. The cases share two articles, an active one in packs of 24 and an inactive one
 * without packs, and two suppliers, one active and one not. Small builders give a valid line or
 * order, of which each case changes only what it is about.
 */
import { expect, test } from "vitest";
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { BonCommande } from "@/core/data/documents/stock";
import { documentEssai } from "@/core/data/listesEssai";
import { type BonSaisi, champsBon, livraisonProposee, refusBon } from "./bonSaisi";
import { ligneAchatInitiale } from "./lignesAchat";
import { messageBonCommande } from "./messageBon";

/**
 * Fixed, so that the expected days don't depend on the clock.
 */
const AUJOURDHUI = "2027-03-12";
const casier = { nom: "casier", quantite: 24 };
const biere = documentEssai<Article>({
  _id: "article:biere",
  nom: "Bière",
  unite: "bouteille",
  conditionnement: casier,
  actif: true,
});
const archive = documentEssai<Article>({ _id: "article:vin", nom: "Vin", unite: "bouteille", actif: false });
const articles = new Map([biere, archive].map((article) => [article._id, article]));
const depot = documentEssai<Fournisseur>({ nom: "Dépôt", telephone: "699", delai: 3, actif: true });
const parti = documentEssai<Fournisseur>({ nom: "Cave", telephone: "677", delai: 0, actif: false });

const ligne = (article: Article, commande: { quantite?: number; cout?: number } = {}, moyen?: number) =>
  ligneAchatInitiale(article._id, article, moyen, commande);
/**
 * Accepted as it stands, so a refusal in a case comes from the fields that the case overrides.
 */
const bon = (champs: Partial<BonSaisi>): BonSaisi => ({
  fournisseur: "Dépôt",
  livraison: "",
  note: "",
  lignes: [ligne(biere, { quantite: 48 })],
  ...champs,
});

test("an order is stored in units, at the price of its packs, with the lines that were left alone as they were", () => {
  // Two packs at 5000 each: the quantity is typed in packs, while the cost is held per unit.
  const parCasiers = { ...ligne(biere), quantite: 2, cout: 5000 / 24 };
  const saisi = bon({
    fournisseur: " dépôt",
    lignes: [parCasiers, ligne(archive, { quantite: 1.5, cout: 208.33 }, 300), ligne(biere)],
  });
  // The name is typed with a space and without its capital, yet finds the record. The last line
  // has no quantity and isn't stored.
  expect(champsBon(saisi, articles, [parti, depot])).toEqual({
    fournisseurId: depot._id,
    fournisseur: "Dépôt",
    telephone: "699",
    lignes: [
      { articleId: biere._id, quantite: 48, cout: 5000 / 24 },
      { articleId: archive._id, quantite: 1.5, cout: 208.33 },
    ],
    livraison: undefined,
    note: "",
  });
  // The record of this supplier is inactive, so only the trimmed name is kept, without id or
  // telephone.
  expect(champsBon(bon({ fournisseur: " Cave " }), articles, [parti, depot])).toMatchObject({
    fournisseurId: undefined,
    fournisseur: "Cave",
    telephone: undefined,
  });
});

// The second line of the last case has no quantity and still counts as a duplicate, because
// articles are compared before quantities are read.
test.each<[string, Partial<BonSaisi>, string[]]>([
  ["a whole order", {}, []],
  ["no supplier", { fournisseur: " " }, ["fournisseur"]],
  ["a day that has passed", { livraison: "2027-03-11" }, ["livraison"]],
  ["today", { livraison: AUJOURDHUI }, []],
  ["no quantity", { lignes: [ligne(biere)] }, ["lignes"]],
  ["an article on two lines", { lignes: [ligne(biere, { quantite: 24 }), ligne(biere)] }, ["lignes"]],
])("%s", (_, champs, attendus) => {
  // A field without fault holds false, so only those with a text are kept.
  const refus = Object.entries(refusBon(bon(champs), articles, AUJOURDHUI));
  expect(refus.flatMap(([champ, texte]) => (texte ? champ : []))).toEqual(attendus);
});

test("goods come after the supplier's delay, tomorrow at the earliest", () => {
  const jours = [depot, parti, undefined].map((un) => livraisonProposee(AUJOURDHUI, un));
  // A delay of 3 leads from the 12th to the 15th; a delay of 0 and a missing supplier both give
  // one day.
  expect(jours).toEqual(["2027-03-15", "2027-03-13", "2027-03-13"]);
});

test("the message to the supplier has one empty line between its parts, whichever are there", () => {
  const commande = documentEssai<BonCommande>({
    numero: "BC-1",
    lignes: [
      { articleId: biere._id, quantite: 48 },
      { articleId: "article:perdu", quantite: 2 },
    ],
  });
  const etablissement = { nom: "Le Baobab", ville: "" };
  // An article absent from the map is named "Article" and keeps its bare quantity; the empty town
  // leaves no dash behind the name.
  expect(messageBonCommande(commande, articles, etablissement)).toBe(
    "*Bon de commande BC-1*\nLe Baobab\n\n• 2 casiers (48 bouteilles) — Bière\n• 2 — Article\n\nMerci de confirmer la commande.",
  );
  const complete = { ...commande, livraison: "2027-03-13", note: "Avant midi" } as const;
  expect(messageBonCommande(complete, articles, { ...etablissement, ville: "Douala" })).toMatch(
    /^\*.+\*\nLe Baobab — Douala\nLivraison souhaitée : samedi 13 mars\n\n•.+\n•.+\n\nAvant midi\n\nMerci/,
  );
});
