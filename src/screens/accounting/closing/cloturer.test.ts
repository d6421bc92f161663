/*
 * Drives one closing through refusals to a written document while the local lists change between
 * attempts. Each attempt recomputes the day from the store, so data that arrived after the form
 * was filled in is taken into account. The steps share the store, the typed object and the written
 * documents, so their order matters.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { lire } from "@/writers/baseEssai";
import { cloturerCommeSaisi } from "./cloturer";
import { chiffresAFiger } from "./journeeVue";
import { refusSaisie, type SaisieCloture } from "./saisieCloture";

appareilNeuf();

const JOUR = "2027-03-12";
const soir = "2027-03-12T20:00:00.000Z";
/**
 * Appends to the lists named in `ajout`; lists it does not name keep what they had, so successive
 * arrivals add up.
 */
const arrive = (ajout: { [C in keyof Collections]?: readonly object[] }) =>
  donneesLocales.setState((avant) =>
    Object.fromEntries(
      Object.entries(ajout).map(([liste, documents]) => [
        liste,
        [...avant[liste as keyof Collections], ...documents.map((champs) => documentEssai<object>(champs))],
      ]),
    ),
  );

test("what arrives while the closing is being confirmed keeps it from being written", async () => {
  // Float 10,000 plus a cash sale of 5,000 makes 15,000 expected, and 15,000 is counted: no gap,
  // hence no refusal at first.
  donneesLocales.setState(
    listesEssai({
      sessions: [{ _id: "s", creeLe: soir, fondInitial: 10_000 }],
      fermetures: [{ sessionId: "s", creeLe: soir, especesComptees: 15_000 }],
      paiements: [{ sessionId: "s", commandeId: "c", mode: "especes", montant: 5_000 }],
    }),
  );
  const saisie: SaisieCloture = { note: "  Coffre remis  ", recu_especes: null };
  const cloturer = () => cloturerCommeSaisi(JOUR, saisie, "utilisateur:awa");
  const refus = () => refusSaisie(chiffresAFiger(donneesLocales.getState(), JOUR).chiffres, saisie);
  expect(refus()).toEqual({});

  arrive({ sessions: [{ _id: "t", creeLe: soir, fondInitial: 0 }] });
  expect(await cloturer()).toBe("ouvertes");
  // The second till opened with 0 and sold nothing, yet 200 is counted: the day now has 15,200
  // against 15,000 expected, a gap that needs a reason.
  arrive({ fermetures: [{ sessionId: "t", creeLe: soir, especesComptees: 200 }] });
  expect(await cloturer()).toBe("justification");
  expect(Object.keys(refus())).toEqual(["motif_especes"]);
  expect(await lire("cloture_journee")).toEqual([]);

  // Changes the very object that `cloturer` and `refus` hold, so the next attempt sees the reason.
  saisie.motif_especes = "Pourboire laissé dans le tiroir";
  expect(await cloturer()).toBeNull();
  expect(await lire("cloture_journee")).toMatchObject([
    {
      jour: JOUR,
      canaux: [{ canal: "especes", attendu: 15_000, recu: 15_200, ecart: 200, compte: 15_200 }],
      ventes: { ttc: 5_000, ardoises: 0, encaisse: 5_000 },
      sessions: 2,
      stock: { vendu: 0, recu: 0, pertes: 0, ecartInventaire: 0 },
      note: "Coffre remis",
    },
  ]);
});
