import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type {
  EtapeSeance,
  EtapeTravail,
  LigneTravail,
  ModifTravail,
  Travail,
} from "@/core/data/documents/atelier";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { intervallesJeu, seancesJeux } from "./jeux";
import { formulesLavage } from "./tablesAtelier";
import { ligneExpress, nomAvecQualite, normaliserReference, travauxEtat } from "./travaux";

const le = (heure: number) => `2024-05-10T${String(heure).padStart(2, "0")}:00:00.000Z`;
const ligne = (champs: Partial<LigneTravail>) => ({ nom: "Écran", prix: 333, qte: 1, ...champs });

it("tells where each job stands, with its latest content", () => {
  const travail = (_id: string, heure: number) =>
    ({
      _id,
      type: "travail",
      numero: `OT-${_id}`,
      creeLe: le(heure),
      note: "Fragile",
      lignes: [ligne({ qte: 1.5 }), ligne({ qte: 1.5 })],
    }) as Travail;
  const modif = (heure: number, champs: Partial<ModifTravail>) =>
    ({
      _id: `m${heure}`,
      type: "travail_modif",
      travailId: "1",
      creeLe: le(heure),
      ...champs,
    }) as ModifTravail;
  const etape = (heure: number, nom: string, champs: Partial<EtapeTravail> = {}) =>
    ({ travailId: "1", creeLe: le(heure), etape: nom, ...champs }) as EtapeTravail;
  const [recent, ancien] = travauxEtat({
    ...COLLECTIONS_VIDES,
    travaux: [travail("1", 1), travail("2", 2)],
    travailModifs: [modif(6, { lignes: [ligne({})] }), modif(5, { lignes: [], note: "Vieux" })],
    travailEtapes: [
      etape(9, "retire"),
      etape(7, "pret"),
      etape(8, "vente", { commandeId: "c1" }),
      etape(11, "rappel"),
    ],
  });
  expect(recent).toMatchObject({ _id: "2", statut: "recu", total: 1000 });
  expect(ancien).toMatchObject({
    numero: "OT-1",
    statut: "retire",
    total: 333,
    retireLe: le(9),
    creeLe: le(1),
  });
  expect(ancien).toMatchObject({ commandeId: "c1", type: "travail" });
  expect(ancien?.note).toBeUndefined();
});

it("reads the lines and references of a job", () => {
  expect(normaliserReference("lt 123-ab")).toBe("LT123AB");
  expect(nomAvecQualite(ligne({ qualite: "occasion" }))).toBe("Écran (occasion)");
  expect(nomAvecQualite(ligne({ qualite: "constructor" }))).toBe("Écran");
  const nom = "Supplément express";
  expect(
    [ligne({ nom }), ligne({ nom, produitId: "p" }), ligne({ express: true })].map(ligneExpress),
  ).toEqual([true, false, true]);
});

it("offers the car washes on sale, cheapest first", () => {
  const categories = [
    { _id: "l", nom: "Lavagem auto" },
    { _id: "r", nom: "Réparations" },
  ] as Categorie[];
  const produit = (_id: string, prix: number, categorieId = "l", actif = true) =>
    ({ _id, prix, categorieId, actif }) as Produit;
  const produits = [
    produit("complet", 5000),
    produit("simple", 2000),
    produit("x", 1, "r"),
    produit("y", 1, "l", false),
  ];
  expect(formulesLavage({ ...COLLECTIONS_VIDES, categories, produits }).map(({ _id }) => _id)).toEqual([
    "simple",
    "complet",
  ]);
});

it("counts the time played on each game, pauses left out", () => {
  const etape = (heure: number, nom: EtapeSeance["etape"], posteId?: string) =>
    ({ seanceId: "s", creeLe: le(heure), etape: nom, posteId }) as EtapeSeance;
  const jouer = (...seanceEtapes: EtapeSeance[]) => {
    const [seance] = seancesJeux({
      ...COLLECTIONS_VIDES,
      seances: [
        { _id: "s", creeLe: le(8), posteId: "ps5" } as Parameters<typeof seancesJeux>[0]["seances"][0],
      ],
      seanceEtapes,
    });
    const heures = (ms: number) => new Date(ms).getUTCHours();
    return intervallesJeu(seance!, Date.parse(le(20))).map(({ de, a, posteId }) => [
      posteId,
      heures(de),
      heures(a),
    ]);
  };
  expect(jouer()).toEqual([["ps5", 8, 20]]);
  expect(
    jouer(etape(9, "pause"), etape(10, "reprise"), etape(12, "changement", "billard"), etape(13, "fin")),
  ).toEqual([
    ["ps5", 8, 9],
    ["ps5", 10, 12],
    ["billard", 12, 13],
  ]);
  expect(jouer(etape(9, "pause"), etape(10, "changement", "xbox"), etape(11, "reprise"))).toEqual([
    ["ps5", 8, 9],
    ["xbox", 11, 20],
  ]);
});
