/*
 * Checks which setup steps count as done, and where they lead, for an establishment that starts
 * empty and is filled in one field at a time.
 */
import { expect, it } from "vitest";
import { type Avancement, etapesMiseEnPlace } from "./etapes";

it("begins with the articles, speaks of photos once there are some, and leads to the field that is missing", () => {
  // The defaults leave every step undone, so a step found done comes from what the test passes in.
  const etapes = (champs: Partial<Avancement>, fiscalite: object = {}) =>
    etapesMiseEnPlace({
      reglages: { fiscalite, documents: {}, tresorerie: {} } as Avancement["reglages"],
      produits: 0,
      sansPhoto: 0,
      membres: 1,
      imprimante: false,
      ...champs,
    });
  const vide = etapes({});
  expect(vide[0]).toMatchObject({ faite: false, rubrique: "menu" });
  expect(vide.filter(({ faite }) => faite)).toEqual([]);
  // One missing photo leaves only the articles step done; none missing completes the photo step
  // too.
  const illustree = (sansPhoto: number) => etapes({ produits: 3, sansPhoto }).filter(({ faite }) => faite);
  expect([illustree(1).length, illustree(0).length]).toEqual([1, 2]);
  const manque = (fiscalite: object) => etapes({}, fiscalite)[1]?.action;
  expect([manque({}), manque({ adresse: "Akwa" })]).toEqual(["fiche-adresse", "fiche-telephone"]);
});
