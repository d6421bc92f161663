import { expect, test } from "vitest";
import { donneesLocales } from "./donneesLocales";
import { memoriserListes } from "./listes";
import { documentEssai } from "./listesEssai";
import { suivreLectures } from "./useListes";

const compter = memoriserListes(({ lignes, etats }) => lignes.length + etats.length);
const ajouter = (nom: "parametres" | "lignes" | "etats" | "produits") =>
  donneesLocales.setState((listes) => ({ [nom]: [...listes[nom], documentEssai({})] }));

test("a component draws again for the lists that it read, and no other", () => {
  const lire = suivreLectures();
  const premiere = lire();
  expect(compter(premiere)).toBe(0);
  ajouter("produits");
  expect(lire()).toBe(premiere);
  // What it hadn't read yet is as it stands now, and is followed from here on.
  expect(premiere.produits).toHaveLength(1);
  ajouter("produits");
  const seconde = lire();
  expect(seconde).not.toBe(premiere);
  // A result that was kept has read its lists all the same.
  expect(compter(seconde)).toBe(0);
  ajouter("etats");
  expect(compter(lire())).toBe(1);
  expect(lire()).not.toBe(seconde);
  const troisieme = lire();
  ajouter("parametres");
  expect(lire()).not.toBe(troisieme);
  // A drawing that is still under way keeps to the lists it started with.
  expect(premiere.produits).toHaveLength(1);
});
