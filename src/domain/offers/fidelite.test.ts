/*
 * Checks the loyalty points: how they are earned, exchanged, reserved, taken back after a return,
 * and told to the client. The first tests call the pure calculations with plain numbers. The next
 * ones fold lists of entries into an account and a history, which have to agree on the balance
 * once no bill is open. The last one reads the message line by line.
 */
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import {
  compteFidelite,
  echelonsUtilisables,
  historiqueFidelite,
  messageFidelite,
  pointsARetirer,
  pointsGagnes,
} from "./fidelite";

/**
 * One point per 1000 spent, and 100 points are worth 5000 off.
 */
const regles = { actif: true, palier: 1000, seuil: 100, valeur: 5000 };

it("earns and redeems points by whole steps", () => {
  expect([999, 1000, 23800, -5].map((montant) => pointsGagnes(montant, 1000))).toEqual([0, 1, 23, 0]);
  expect(pointsGagnes(5000, 0)).toBe(0);
  // 250 points allow two exchanges, but the amount due also limits them: 7000 leaves room for one
  // discount of 5000, and 4999 for none.
  expect([12000, 7000, 4999].map((du) => echelonsUtilisables(250, regles, du))).toEqual([2, 1, 0]);
  expect(echelonsUtilisables(-50, regles, 12000)).toBe(0);
  expect(echelonsUtilisables(250, { ...regles, actif: false }, 12000)).toBe(0);
});

it("takes back the points that the amount kept no longer justifies", () => {
  const vente = { gagnes: 20, montant: 20000 };
  // 15 000 of 20 000 is kept, which justifies 15 of the 20 points, so 5 go.
  expect(pointsARetirer(vente, 0, 5000, 0)).toBe(5);
  // With 10 000 kept, 10 points must go in all; 5 already went with the earlier return.
  expect(pointsARetirer(vente, 5000, 5000, 5)).toBe(5);
  expect(pointsARetirer(vente, 0, 20000, 0)).toBe(20);
  // A sale of 0 has to be answered before the division by its amount.
  expect(pointsARetirer({ gagnes: 0, montant: 0 }, 0, 100, 0)).toBe(0);
});

it("reserves points on open bills and folds sales and returns", () => {
  const ecriture = (nature: "vente" | "retour", gagnes: number, utilises: number, montant: number) => ({
    clientId: "awa",
    nature,
    gagnes,
    utilises,
    montant,
  });
  const ouverte = listesEssai({
    fidelites: [ecriture("vente", 300, 0, 300000), ecriture("retour", -20, 0, 20000)],
    remises: [{ commandeId: "c", montant: 5000, fidelite: { clientId: "awa", points: 100 } }],
  });
  // 300 earned, 20 taken back and 100 held by the open bill leave 180. The return lowers what was
  // spent but isn't counted as a purchase.
  expect(compteFidelite(ouverte, "awa")).toMatchObject({
    solde: 180,
    reserves: 100,
    achats: 1,
    depense: 280000,
  });
  // The same bill once closed: its 100 points move from reserved to used, so the balance must not
  // change. The lists written after the spreads replace those that the second `listesEssai`
  // brings.
  const fermee = {
    ...ouverte,
    ...listesEssai({ clotures: [{ commandeId: "c" }] }),
    remises: ouverte.remises,
    fidelites: [
      ...ouverte.fidelites,
      ...listesEssai({ fidelites: [ecriture("vente", 0, 100, 0)] }).fidelites,
    ],
  };
  expect(compteFidelite(fermee, "awa")).toMatchObject({ solde: 180, reserves: 0, utilises: 100 });
  expect(historiqueFidelite(fermee.fidelites, "awa").map(({ solde }) => solde)).toEqual([300, 280, 180]);
  expect(compteFidelite(fermee, "inconnue")).toMatchObject({ solde: 0, achats: 0 });
});

it("takes and gives back the points of a purchase once, though two devices out of touch have both taken it back", () => {
  const entree = (nature: "vente" | "retour", gagnes: number, montant: number, utilises = 0) => ({
    clientId: "awa",
    ticketId: "t",
    nature,
    gagnes,
    utilises,
    montant,
    remises: utilises ? [{ remiseId: "r", points: Math.abs(utilises) }] : undefined,
  });
  // The sale of ticket "t" earned 20 points and used 100. One return takes back part of it and the
  // other all of it, so together they claim 25 points earned and 125 used.
  const donnees = listesEssai({
    fidelites: [
      { ...entree("vente", 50, 50_000), ticketId: "autre" },
      entree("vente", 20, 20_000, 100),
      entree("retour", -5, 5_000, -25),
      entree("retour", -20, 20_000, -100),
    ],
  });
  // The second return is cut to what the first left: 15 points, 15 000 and 75 used points. What
  // remains is the other purchase, untouched.
  expect(compteFidelite(donnees, "awa")).toMatchObject({ solde: 50, utilises: 0, depense: 50_000 });
  expect(historiqueFidelite(donnees.fidelites, "awa").map(({ gagnes }) => gagnes)).toEqual([50, 20, -5, -15]);
});

it("tells clients what their points are worth, and promises nothing without a threshold", () => {
  const message = (solde: number, seuil = 100) =>
    messageFidelite({
      etablissement: "Chic",
      nom: "Awa",
      solde,
      regles: { seuil, valeur: 5000 },
      montant: (n) => `${n} F`,
    }).split("\n");
  expect(message(40)).toEqual([
    "Bonjour Awa,",
    "Vous avez 40 points de fidélité chez Chic.",
    "Encore 60 points et vous aurez 5000 F de réduction.",
    "À bientôt !",
  ]);
  expect(message(230)[2]).toContain("10000 F");
  expect(message(99)[2]).toContain("Encore 1 point et");
  // A negative balance is told as 0, which takes the singular in French.
  expect(message(-10)[1]).toBe("Vous avez 0 point de fidélité chez Chic.");
  // Without a threshold the line about the discount is left out: greeting, balance and goodbye
  // remain.
  expect(message(40, 0)).toHaveLength(3);
});
