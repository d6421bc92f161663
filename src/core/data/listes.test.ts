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

  // What it is given may come in an object written anew at each call.
  const filtrer = memoriserListes(({ lignes }, { debut, fin }: { debut?: string; fin?: string }) =>
    lignes.filter(({ creeLe }) => creeLe >= (debut ?? "") && creeLe < (fin ?? "")),
  );
  expect(filtrer(donnees, { debut: "5", fin: "6" })).toBe(filtrer(donnees, { debut: "5", fin: "6" }));
  const ouvert = filtrer(donnees, { debut: undefined });
  expect(filtrer(donnees, { fin: "9" })).not.toBe(ouvert);

  // A list that only the other one reads is followed through it; one read too late would not be.
  const resumer = memoriserListes((listes) => ({ ...compter(listes, "bar"), tables: () => listes.tables }));
  const resume = resumer(donnees);
  expect(resumer({ ...donnees, tables: [] })).toBe(resume);
  expect(resumer({ ...donnees, etats: [] })).toMatchObject({ nombre: 2 });
  expect(resume.tables).toThrow("tables: read it before");
});
