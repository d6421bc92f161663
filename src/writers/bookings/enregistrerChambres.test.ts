/*
 * Runs the saving of rooms against a small server kept in memory, which can store a room and then
 * lose its answer. The mocked writer fills `serveur`, a state that the tests set up and read back;
 * its rooms, requests and failure are emptied before each test. What the writer knows of the other
 * rooms comes from the local store, which follows the server when `repliquer` is called.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test, vi } from "vitest";
import type { Ressource } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { erreurHorsLigne } from "@/core/device/appelServeur";
import { type ChambreSaisie, chambreSaisie } from "@/domain/bookings/chambres";
import { FichesEcrites } from "../catalogue/fichesEcrites";
import { enregistrerChambres } from "./enregistrerChambres";

/** A server that some answers of get lost. */
const serveur = vi.hoisted(() => ({
  chambres: [] as Ressource[],
  demandes: [] as string[],
  essais: new Map<string, string>(),
  pannes: "",
}));

vi.mock("../catalogue/gestionCatalogue", () => ({
  verifierSessionGestion: async () => {},
  enregistrerRessourceGestion: async (fiche: Partial<Ressource> & { nom: string }, _: string, essai = "") => {
    // A record without an id takes that of the room which the same attempt already made, so a
    // second try changes this room instead of adding another.
    const { _id = serveur.essais.get(essai), ...champs } = fiche;
    const { nom } = champs;
    serveur.demandes.push(nom);
    const connue = serveur.chambres.find((chambre) => chambre._id === _id);
    if (connue) Object.assign(connue, champs);
    else
      serveur.chambres.push({
        _id: `n${serveur.chambres.length}`,
        creeLe: new Date().toISOString(),
        ...champs,
      } as Ressource);
    // A new room has been pushed by now: the first is `n0`, with a length of 1.
    const id = connue?._id ?? `n${serveur.chambres.length - 1}`;
    if (essai) serveur.essais.set(essai, id);
    // Thrown once the room is stored: the caller sees a failure for what was in fact written.
    if (nom === serveur.pannes) throw erreurHorsLigne();
    return { id };
  },
}));

/**
 * A deep copy, since `Object.assign` above changes stored rooms in place and would otherwise reach
 * the local ones too.
 */
const repliquer = () => donneesLocales.setState({ ressources: structuredClone(serveur.chambres) });
const noms = () => serveur.chambres.map(({ nom }) => nom).sort();
const depart: ChambreSaisie = { ...chambreSaisie({}), nom: "101", nuit: 9_000 };

beforeEach(() => {
  Object.assign(serveur, { chambres: [], demandes: [], pannes: "" });
  repliquer();
});

test("a series that stopped half-way goes on from there, and makes no room twice", async () => {
  const serie = { ...depart, serie: true, jusqua: "112" };
  const ecrites = new FichesEcrites();
  serveur.pannes = "106";
  await expect(enregistrerChambres(serie, undefined, ecrites)).rejects.toMatchObject({ status: 0 });
  const creees = noms();
  expect(creees).toContain("106");
  expect(creees.length).toBeLessThan(12);

  // `ecrites` is that of the run that failed: it knows what went through, so 101 isn't sent again.
  Object.assign(serveur, { demandes: [], pannes: "" });
  await enregistrerChambres(serie, undefined, ecrites);
  expect(noms()).toEqual(Array.from({ length: 12 }, (_, rang) => String(101 + rang)));
  expect(serveur.demandes).not.toContain("101");

  // Another price goes to the twelve rooms already made: a list of twelve prices also shows that
  // none was added.
  await enregistrerChambres({ ...serie, nuit: 9_500 }, undefined, ecrites);
  expect(serveur.chambres.map(({ tarifs }) => tarifs?.nuit)).toEqual(Array(12).fill(9_500));
});

test("hour passes reach the category only with the save that was asked to", async () => {
  const suite = (nom: string) =>
    ({ _id: nom, nom, genre: "chambre", typeChambre: "Suite", tarifs: { nuit: 5 } }) as Ressource;
  serveur.chambres = ["1", "2", "3"].map(suite);
  repliquer();
  const saisie = { ...chambreSaisie(suite("1")), passages: [{ heures: 3, prix: 2 }] };
  const existante = { _id: "1", avant: chambreSaisie(suite("1")) };
  await enregistrerChambres(saisie, existante, new FichesEcrites());
  // Without `memesPassages`, rooms 2 and 3 get no request, though they are of the same category.
  expect(serveur.demandes).toEqual(["1"]);
  await enregistrerChambres({ ...saisie, memesPassages: true }, existante, new FichesEcrites());
  // The passes join the night price of 5, which stays.
  expect(serveur.chambres.map(({ tarifs }) => tarifs)).toEqual(
    Array(3).fill({ nuit: 5, passages: saisie.passages }),
  );
});
