import { expect, test } from "vitest";
import { memoriserListes } from "./listes";
import { listesEssai } from "./listesEssai";

test("a selector answers with the same result until one of its lists, or what it was given, changes", () => {
  const compter = memoriserListes(({ lignes, etats }, station: string) => ({
    station,
    nombre: lignes.length + etats.length,
  }));
  const donnees = listesEssai({ lignes: [{}, {}], etats: [{}] });
  const premier = compter(donnees, "bar");
  expect(premier).toEqual({ station: "bar", nombre: 3 });
  const ailleurs = { ...donnees, paiements: [] };
  expect(compter(ailleurs, "bar")).toBe(premier);
  expect(compter({ ...donnees, etats: [] }, "bar").nombre).toBe(2);
  expect(compter({ ...donnees, etats: [] }, "cuisine").station).toBe("cuisine");

  // A list that only the other one reads is followed through it; one read too late would not be.
  const resumer = memoriserListes((listes) => ({ ...compter(listes, "bar"), tables: () => listes.tables }));
  const resume = resumer(donnees);
  expect(resumer({ ...donnees, tables: [] })).toBe(resume);
  expect(resumer({ ...donnees, etats: [] })).toMatchObject({ nombre: 2 });
  expect(resume.tables).toThrow("tables: read it before");
});
