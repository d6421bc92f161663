/*
 * Checks which version every device shows after two of them wrote the same Z report or the same
 * till count out of touch. Each scenario opens the devices in turn, writes through the till
 * functions, replicates, then reads the lists back on both. The version that knew more wins,
 * otherwise the first, but a report that a later one follows keeps its place.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import {
  type AppareilEssai,
  ouvrirAppareil,
  repliquerAppareils,
  viderAppareils,
} from "@/core/data/appareilEssai";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { RapportZ } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import { lireListes } from "@/core/data/magasin";
import { lireVersionsEcartees } from "@/core/data/versionsEcartees";
import { calculerRapportZ } from "@/domain/till/rapportZ";
import { enregistrerRapportZ, fermerSession } from "./caisse";

afterEach(viderAppareils);

const AWA = "utilisateur:awa";
const vide = calculerRapportZ(COLLECTIONS_VIDES, {
  maintenant: "2027-03-12T23:00:00.000Z",
  debutService: "2027-03-12T05:00:00.000Z",
  fiscalite: { tva: false, taux: 0 },
  ouvertes: { nombre: 0, montant: 0 },
});

/**
 * What one device writes: its fields override those of the empty report, and `jour` falls back to
 * 2027-03-12.
 */
interface Ecrit extends Partial<RapportZ> {
  appareil: AppareilEssai;
  jour?: Jour;
}

/** Each device writes its own, then they meet. */
async function horsDePortee(...ecrits: Ecrit[]) {
  // One after the other, because writes go to the device opened last, and because the order of the
  // list decides which report is the first.
  for (const { appareil, jour = "2027-03-12", ...champs } of ecrits) {
    ouvrirAppareil(appareil);
    await enregistrerRapportZ({ ...vide, ...champs }, jour, AWA);
  }
  await repliquerAppareils();
}

async function surChaqueAppareil<R>(lire: () => Promise<R>): Promise<R[]> {
  const lus: R[] = [];
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    lus.push(await lire());
  }
  return lus;
}

const rapports = () =>
  surChaqueAppareil(async () => {
    const { rapportsZ } = await lireListes();
    const ecartes = await lireVersionsEcartees("rapport_z", rapportsZ);
    return [rapportsZ.map(({ cumul }) => cumul), ecartes.map(({ cumul }) => cumul)];
  });

const soir = { cumul: 5_000, inclus: ["paiement:1", "paiement:2", "paiement:3"] };
/**
 * Includes one of the three payments of `soir`, so of these two `soir` knows more of the day.
 */
const partiel = { cumul: 700, inclus: ["paiement:1"] };

test.each<[string, Omit<Ecrit, "appareil">, Omit<Ecrit, "appareil">, number]>([
  ["the one that knew more of the day, written last", partiel, soir, 5_000],
  ["the one that knew more of the day, written first", soir, partiel, 5_000],
  [
    "the first, where the other knew a later day besides",
    soir,
    { jour: "2027-03-13", cumul: 9_000, inclus: [...soir.inclus, "paiement:4"] },
    5_000,
  ],
])("of two Z reports written out of touch every device shows %s", async (_, premier, second, garde) => {
  // Whichever revision the database keeps.
  for (const [a, b] of [["caisse", "terrasse"] as const, ["terrasse", "caisse"] as const]) {
    await horsDePortee({ appareil: a, ...premier }, { appareil: b, ...second });
    // The report that isn't kept has to turn up among the discarded versions on both devices.
    const autre = premier.cumul === garde ? second.cumul : premier.cumul;
    expect(await rapports()).toEqual(Array(2).fill([[garde], [autre]]));
    // The second round writes the same report number with the devices swapped, so it has to start
    // from empty ones.
    await viderAppareils();
  }
});

test("a Z report that the next one follows stands, whatever it knew", async () => {
  await horsDePortee({ appareil: "caisse", ...partiel }, { appareil: "terrasse", ...soir });
  // Gathers both versions, in force or discarded: at this point `partiel` knows less than `soir`
  // and isn't the one shown.
  const versions = (await lireListes()).rapportsZ.concat(await lireVersionsEcartees("rapport_z", []));
  // The next report starts at the `creeLe` of the partial one, which marks that one as its
  // predecessor.
  const depuis = versions.find(({ cumul }) => cumul === partiel.cumul)!.creeLe;
  await enregistrerRapportZ({ ...vide, numero: 2, depuis, cumul: 800 }, "2027-03-13", AWA);
  await repliquerAppareils();
  // 700 stands although it includes one payment against three, because report 2 follows it; 5 000
  // is set aside.
  expect(await rapports()).toEqual(Array(2).fill([[700, 800], [5_000]]));
});

test("of two counts of one till the one that knew more of it stands, else the first", async () => {
  const compter = (sessionId: string, appareil: AppareilEssai, especesComptees: number, connus: number) => {
    ouvrirAppareil(appareil);
    return fermerSession({ sessionId, especesComptees, connus }, AWA);
  };
  await compter("session:1", "caisse", 10_000, 2);
  await compter("session:1", "terrasse", 116_900, 40);
  await compter("session:2", "terrasse", 5_000, 3);
  await compter("session:2", "caisse", 4_000, 3);
  await repliquerAppareils();
  const comptes = await surChaqueAppareil(async () =>
    (await lireListes()).fermetures.map(({ especesComptees }) => especesComptees),
  );
  // Session 1 has 40 known against 2, so the later count of 116 900 stands. Session 2 has 3
  // against 3, so the first count, 5 000, does.
  expect(comptes).toEqual(Array(2).fill([116_900, 5_000]));
});
