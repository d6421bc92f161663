/*
 * Has two devices record a Z report under the same number before they replicate, then reads both.
 * Each must show one report in force and the other among the discarded versions, so that neither
 * set of figures is lost.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { RapportZ } from "@/core/data/documents/caisse";
import { lireVersionsEcartees } from "@/core/data/versionsEcartees";
import { calculerRapportZ } from "@/domain/till/rapportZ";
import { lire } from "../baseEssai";
import { enregistrerRapportZ } from "./caisse";

afterEach(viderAppareils);

test("when two devices out of touch take the same Z number, both reports can still be read", async () => {
  const vide = calculerRapportZ(COLLECTIONS_VIDES, {
    maintenant: "2027-03-12T23:00:00.000Z",
    debutService: "2027-03-12T05:00:00.000Z",
    fiscalite: { tva: false, taux: 0 },
    ouvertes: { nombre: 0, montant: 0 },
  });
  for (const [appareil, cumul] of [["caisse", 5_000] as const, ["terrasse", 700] as const]) {
    ouvrirAppareil(appareil);
    await enregistrerRapportZ({ ...vide, cumul }, "2027-03-12", "utilisateur:awa");
    // Until they replicate, each device knows only its own report, so nothing has been set aside.
    expect(await lireVersionsEcartees("rapport_z")).toEqual([]);
  }
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    const gardes = await lire<RapportZ>("rapport_z");
    const ecartes = await lireVersionsEcartees("rapport_z");
    expect([gardes.length, ecartes.length]).toEqual([1, 1]);
    // Which one wins doesn't matter here, so both totals are pooled and sorted. The default sort
    // compares text, which puts 5 000 before 700.
    expect([...gardes, ...ecartes].map(({ cumul }) => cumul).sort()).toEqual([5_000, 700]);
  }
});
