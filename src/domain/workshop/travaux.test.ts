/*
 * Checks workshop jobs, car washes and game sessions on small sets of data laid over the empty
 * collections. Most cases write their steps by hand, fold them through the domain functions and
 * compare what comes out. Instants are fixed and days are read in UTC, so results don't depend on
 * the clock or the zone of the machine. Data is often partial and cast to its type: a function
 * that starts reading another field may need it added here.
 */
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
import type { Jour } from "@/core/data/documents/formes";
import { codeBarreTravail } from "@/domain/catalogue/codesBarres";
import { intervallesJeu, seancesJeux } from "./jeux";
import { formulesLavage } from "./tablesAtelier";
import {
  basculerExpress,
  champsTravail,
  garantieEnCours,
  rappelsAFaire,
  refusTravail,
  suivreExpress,
  travailSaisi,
} from "./travailSaisi";
import {
  type EtatTravail,
  ligneExpress,
  nomAvecQualite,
  normaliserReference,
  travauxDuCode,
  travauxEtat,
  travauxParReference,
} from "./travaux";

/**
 * An instant on one fixed day, so that tests order events by their hour alone.
 */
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
  // Changes and steps are given out of order on purpose: the result must follow their instants,
  // not their place in the list.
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
  // Each line is rounded before the sum: 1.5 × 333 is 499.5, so 500 twice makes 1000, where
  // rounding only the sum would give 999.
  expect(recent).toMatchObject({ _id: "2", statut: "recu", total: 1000 });
  // The sale and the reminder are steps but not states, so the job remains collected although a
  // reminder comes at 11.
  expect(ancien).toMatchObject({
    numero: "OT-1",
    statut: "retire",
    total: 333,
    retireLe: le(9),
    creeLe: le(1),
  });
  expect(ancien).toMatchObject({ commandeId: "c1", type: "travail" });
  // The latest change replaces the content as a whole: the one at 6 has no note, so neither
  // "Vieux" nor the first "Fragile" comes back.
  expect(ancien?.note).toBeUndefined();
});

it("finds the jobs of a label: both when two counters gave one number, and first those that are still here", () => {
  const travail = (_id: string, numero: string) =>
    ({ _id, numero, creeLe: le(1), lignes: [] }) as unknown as Travail;
  const travaux = [travail("a", "OT-0007"), travail("b", "OT-0007"), travail("c", "OT-0008")];
  // The same three jobs each time, with those named here collected.
  const retires = (...ids: string[]) => ({
    ...COLLECTIONS_VIDES,
    travaux,
    travailEtapes: ids.map((travailId) => ({ travailId, creeLe: le(2), etape: "retire" }) as EtapeTravail),
  });
  const code = codeBarreTravail("OT-0007")!;
  const trouves = [retires(), retires("a"), retires("a", "b")].map((donnees) =>
    travauxDuCode(donnees, code)
      .map(({ _id }) => _id)
      .sort(),
  );
  // Nobody has collected, so both come; once "a" is gone only "b" does; when both are gone, the
  // search falls back on all jobs. "c" bears another number and never shows.
  expect(trouves).toEqual([["a", "b"], ["b"], ["a", "b"]]);
});

it("reads the lines and references of a job", () => {
  expect(normaliserReference("lt 123-ab")).toBe("LT123AB");
  expect(nomAvecQualite(ligne({ qualite: "occasion" }))).toBe("Écran (occasion)");
  // An unknown quality adds nothing. This word is also a property that every plain object
  // inherits, so looking it up directly on the object would find something.
  expect(nomAvecQualite(ligne({ qualite: "constructor" }))).toBe("Écran");
  const nom = "Supplément express";
  // The name is enough for a line typed by hand, but not for a product that happens to bear it;
  // the flag is enough under any name.
  expect(
    [ligne({ nom }), ligne({ nom, produitId: "p" }), ligne({ express: true })].map(ligneExpress),
  ).toEqual([true, false, true]);
});

it("reminds of a service whoever hasn't come back for one, and knows a repair under warranty", () => {
  const travail = (numero: string, mois: number, champs: Partial<Travail> = {}) =>
    ({
      _id: numero,
      numero,
      creeLe: `2024-0${mois}-10T09:00:00.000Z`,
      reference: "LT 12-AB",
      lignes: [],
      ...champs,
    }) as unknown as Travail;
  const rappel = { motif: "Vidange", le: "2024-06-17T11:00:00.000Z" };
  const retires = ["vidange", "autre", "revenue"].map(
    (travailId) => ({ travailId, creeLe: "2024-02-10T17:00:00.000Z", etape: "retire" }) as EtapeTravail,
  );
  // Each job tests one reason: "vidange" is due, "autre" has already been told, and "revenue" came
  // back in April under the same reference written otherwise. The wash shares the reference of
  // "vidange" and must not pass for a return.
  const donnees = {
    ...COLLECTIONS_VIDES,
    travaux: [
      travail("vidange", 1, { rappel, garantieJours: 120 }),
      travail("autre", 1, { rappel, reference: "LT 99" }),
      travail("revenue", 1, { rappel, reference: "CE 5" }),
      travail("retour", 4, { reference: "ce-5" }),
      travail("lavage", 5, { lavage: true }),
    ],
    travailEtapes: [...retires, { travailId: "autre", creeLe: le(1), etape: "rappel" } as EtapeTravail],
  };
  const rappeles = (jour: string) => rappelsAFaire(donnees, jour as Jour).map(({ numero }) => numero);
  // The service falls on 17 June: eight days ahead is too early, seven is in time.
  expect([rappeles("2024-06-09"), rappeles("2024-06-10")]).toEqual([[], ["vidange"]]);
  const siens = travauxParReference(donnees).get("LT12AB") ?? [];
  // The wash bears this reference too, but is kept out of the group.
  expect(siens).toHaveLength(1);
  // Collected on 10 February with 120 days of warranty: 9 June is the last day covered, and the
  // next day nothing is left.
  expect(garantieEnCours(siens, "2024-06-09" as Jour, "UTC")).toEqual({
    numero: "vidange",
    jusquau: "2024-06-09",
  });
  expect(garantieEnCours(siens, "2024-06-10" as Jour, "UTC")).toBeUndefined();
});

it("keeps measurements however they are written, also when they are saved again", () => {
  const saisir = (mesures: string) =>
    champsTravail({ ...travailSaisi(undefined, () => "", "UTC"), mesures }, "UTC").mesures;
  // Covers a colon without spaces, a number after the name, a blank line to skip and a lone word,
  // which is kept with an empty value.
  const lues = saisir("Taille:82\n Tour de cou 38 cm\n\nManches : longues\nAmple");
  expect(lues).toEqual({ Taille: "82", "Tour de cou": "38 cm", Manches: "longues", Ample: "" });
  // The form rewrites each measure with a colon, or as a bare name when it has no value; reading
  // that again must change nothing.
  const revues = travailSaisi({ mesures: lues } as unknown as EtatTravail, () => "", "UTC").mesures;
  expect(saisir(revues)).toEqual(lues);
});

it("offers the car washes on sale, cheapest first", () => {
  const categories = [
    { _id: "l", nom: "Lavagem auto" },
    { _id: "r", nom: "Réparations" },
  ] as Categorie[];
  const produit = (_id: string, prix: number, categorieId = "l", actif = true) =>
    ({ _id, prix, categorieId, actif }) as Produit;
  // The last two cost 1 so that they would come first if the category or the active flag were
  // ignored.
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
  // Plays one session opened at 8 on "ps5" and looks at it from 20, where a game still running is
  // cut.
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
  // The pause from 9 to 10 leaves a gap, while the change at 12 closes one stretch and opens the
  // next at the same hour.
  expect(
    jouer(etape(9, "pause"), etape(10, "reprise"), etape(12, "changement", "billard"), etape(13, "fin")),
  ).toEqual([
    ["ps5", 8, 9],
    ["ps5", 10, 12],
    ["billard", 12, 13],
  ]);
  // Changing game during a pause doesn't start it again: nothing counts between 9 and 11, then
  // time goes to the new game.
  expect(jouer(etape(9, "pause"), etape(10, "changement", "xbox"), etape(11, "reprise"))).toEqual([
    ["ps5", 8, 9],
    ["xbox", 11, 20],
  ]);
});

it("asks half as much again for an express job, whatever changes after, until its price is typed", () => {
  const ligne = (cle: string, prix: number) => ({ cle, nom: cle, prix, qte: 1, qtePrix: 1 });
  const [chemise, costume] = [ligne("chemise", 1_000), ligne("costume", 5_000)];
  const express = basculerExpress([chemise], "express");
  const prix = (lignes: readonly { prix: number }[]) => lignes.map((une) => une.prix);
  // The supplement of 500 was still the computed one, so it follows: half of 1000 + 5000 is 3000.
  const deux = suivreExpress(express, [...express, costume]);
  expect([prix(express), prix(deux)]).toEqual([
    [1_000, 500],
    [1_000, 3_000, 5_000],
  ]);
  const saisi = deux.map((une) => (une.cle === "express" ? { ...une, prix: 2_000 } : une));
  expect(prix(suivreExpress(deux, saisi))).toEqual([1_000, 2_000, 5_000]);
  // Removing the costume would bring the computed price back to 500, but 2000 differs from the
  // 3000 computed before, which marks it as typed.
  expect(prix(suivreExpress(saisi, saisi.slice(0, 2)))).toEqual([1_000, 2_000]);
  // A second press removes the supplement, so the key passed here is not used.
  expect(basculerExpress(deux, "")).toEqual([chemise, costume]);
});

it("takes what is to be done from the lines when nothing else tells it", () => {
  // Name and object are filled in, which leaves the work asked for as the only thing that can be
  // missing.
  const vide = { ...travailSaisi(undefined, () => "", "UTC"), nom: "Awa", objet: "Berline" };
  const ligne = (nom: string) => ({ cle: nom, nom, prix: 1_000, qte: 1, qtePrix: 1 });
  const lignes = [
    ligne("Vidange"),
    { ...ligne("Supplément express"), express: true as const },
    ligne("Filtre"),
  ];
  const saisi = { ...vide, lignes };
  expect([vide, saisi].map((un) => !!refusTravail(un).probleme)).toEqual([true, false]);
  // The supplement is left out of the text, as it isn't work to be done; the other names keep
  // their order.
  expect(champsTravail(saisi, "UTC").probleme).toBe("Vidange, Filtre");
  expect(champsTravail({ ...saisi, probleme: "Révision" }, "UTC").probleme).toBe("Révision");
});
