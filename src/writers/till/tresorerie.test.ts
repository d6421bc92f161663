/*
 * Interrupts the closing of a day and a treasury movement, then repeats them with the same data.
 * The repeats must end in one document and one journal line, while a closing that differs is
 * refused.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { tirerId } from "@/core/data/ecrireDocument";
import { journal, lire, panneEcriture } from "../baseEssai";
import { type ChampsCloture, cloturerJournee, enregistrerMouvementTresorerie } from "./tresorerie";

appareilNeuf();

const cloture = (recu: number): ChampsCloture => ({
  jour: "2027-03-12",
  fin: "2027-03-13T05:00:00.000Z",
  canaux: [{ canal: "especes", attendu: 50_000, recu, ecart: recu - 50_000 }],
  ventes: { ttc: 50_000, ardoises: 0, encaisse: 50_000 },
  sessions: 1,
});

test("a day is closed once: a press that was cut off is completed, any other closing refused", async () => {
  panneEcriture("Disque plein", "cloture_journee");
  await expect(cloturerJournee(cloture(48_500), "utilisateur:awa")).rejects.toThrow("Disque plein");
  // The first failure left nothing stored. This one strikes after the write, so the next press
  // meets a document that its caller never heard of.
  panneEcriture("Coupure", "cloture_journee", true);
  await expect(cloturerJournee(cloture(48_500), "utilisateur:awa")).rejects.toThrow("Coupure");
  // Must give back the document stored by the press that was cut off: its `creeLe` is compared
  // with the one in the database.
  const { creeLe } = await cloturerJournee(cloture(48_500), "utilisateur:awa");
  expect(await lire("cloture_journee")).toMatchObject([{ _id: "cloture_journee:2027-03-12", creeLe }]);
  // The first differs by the amount received, the second only by the person; either is enough for
  // a refusal.
  for (const [recu, parId] of [[50_000, "utilisateur:awa"] as const, [48_500, "utilisateur:paul"] as const])
    await expect(cloturerJournee(cloture(recu), parId)).rejects.toThrow("Cette journée est déjà clôturée.");
  // 48 500 received for 50 000 expected makes -1 500. The refused closings leave no line of their
  // own.
  expect(await journal()).toEqual(["journee.cloture | 2027-03-12 · -1 500 F"]);
});

test("a treasury movement tried again is recorded once, without the fields that stayed empty", async () => {
  const id = tirerId("mouvement_tresorerie");
  const remise = {
    jour: "2027-03-12",
    le: "2027-03-12T17:00:00.000Z",
    nature: "virement",
    de: "especes",
    vers: "banque",
    montant: 250_000,
    motif: "Recette du samedi",
    piece: undefined,
  } as const;
  panneEcriture("Coupure", "mouvement_tresorerie", true);
  await expect(enregistrerMouvementTresorerie(remise, "utilisateur:awa", id)).rejects.toThrow("Coupure");
  await enregistrerMouvementTresorerie(remise, "utilisateur:awa", id);
  const mouvements = await lire("mouvement_tresorerie");
  expect(mouvements).toMatchObject([{ _id: id, de: "especes", vers: "banque", parId: "utilisateur:awa" }]);
  // `piece` was passed as undefined: the key itself must be gone.
  expect(mouvements[0]).not.toHaveProperty("piece");
  expect(await journal()).toEqual(["tresorerie.mouvement | 250 000 F · Recette du samedi"]);
});
