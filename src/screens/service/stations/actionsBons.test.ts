/*
 * Checks which preparation slips a device prints by itself, which it only offers, and that none
 * comes out twice. Each simulated window loads its own copy of the modules, while localStorage,
 * IndexedDB and the list of printed tables are shared, as between windows of one device. A fake
 * output bridge records the table found in the bytes sent. The browser setup is imported first so
 * that it runs before the other imports.
 */
import "@/core/data/navigateurEssai";
import { IDBFactory } from "fake-indexeddb";
import { beforeEach, expect, test, vi } from "vitest";
import { documentEssai } from "@/core/data/listesEssai";
import type { BonStation } from "@/domain/service/bonsEnCours";

const MINUTE = 60_000;
/**
 * The table serves as the key too, so two slips for one table count as the same slip. A begun slip
 * takes its creation time as its start.
 */
const bon = (table: string, minutes: number, commence = false): BonStation => {
  const creeLe = new Date(Date.now() - minutes * MINUTE).toISOString();
  const lignes = [{ _id: `ligne:${table}`, nom: "Frites", qte: 1 }];
  return documentEssai<BonStation>({
    cle: table,
    table,
    serveur: "Awa",
    creeLe,
    lignes,
    ...(commence && { commenceLe: creeLe }),
  } as never);
};

/** Tables whose slips reached the printer of the kitchen. */
let imprimes: (string | undefined)[];

/** A window of the same device, or the next start. */
async function nouvelleFenetre() {
  // Has to come before the imports below: they then load fresh modules with empty memory, and only
  // what was stored carries over.
  vi.resetModules();
  const { brancherPontSortie } = await import("@/devices/output/hote");
  brancherPontSortie(
    async () =>
      ({
        // Reads a single digit after the T, so test tables must stay between T0 and T9.
        envoyer: async (_: unknown, __: unknown, octets: Uint8Array) =>
          void imprimes.push(/T\d/.exec(new TextDecoder().decode(octets))?.[0]),
      }) as never,
  );
  const { enregistrerMateriel } = await import("@/devices/output/reglagesMateriel");
  const { nouvelleImprimante } = await import("@/devices/output/imprimantes");
  const cuisine = { ...nouvelleImprimante("reseau", [], "cuisine"), adresse: "cuisine", postes: ["cuisine"] };
  const regler = (bonsAuto: boolean) => enregistrerMateriel({ bonsAuto, imprimantes: [cuisine] });
  regler(true);
  const { bonsNonImprimes } = await import("@/devices/output/bonsNonImprimes");
  const { imprimerFichesPreparation } = await import("@/devices/output/imprimerFichesPreparation");
  const { imprimerNouveaux } = await import("./actionsBons");
  return {
    regler,
    montrer: imprimerNouveaux,
    envoyer: ({ cle, table, lignes, creeLe: depuis }: BonStation) =>
      imprimerFichesPreparation([{ station: "cuisine", cle, articles: lignes, depuis }], {
        table,
        serveur: "Awa",
        nomStation: String,
      }),
    offerts: () => bonsNonImprimes.getState().map(({ poste, table }) => `${poste} ${table}`),
  };
}

// Clears both stores, so that no slip taken in one test counts as known in the next.
beforeEach(() => {
  imprimes = [];
  localStorage.clear();
  vi.stubGlobal("indexedDB", new IDBFactory());
});

test("the bell offers the slips that came while the device of a station was off", async () => {
  const { montrer, offerts, regler } = await nouvelleFenetre();
  const ouvrir = (station: string, ...bons: BonStation[]) => montrer(station, bons, true);
  // It never printed for that station: what stands there was made from the screen of another one.
  await ouvrir("cuisine", bon("T1", 5));
  await ouvrir("bar");
  expect(offerts()).toEqual([]);
  // T1 is already known. T3 was begun and its 40 minutes pass the limit of 10; T4 is 780 minutes
  // old, past the 720 allowed. That leaves T2.
  const pendant = [bon("T1", 50), bon("T2", 40), bon("T3", 40, true), bon("T4", 13 * 60)];
  await ouvrir("cuisine", ...pendant);
  await ouvrir("cuisine", ...pendant);
  expect(offerts()).toEqual(["cuisine T2"]);
  regler(false);
  await ouvrir("bar", bon("T5", 1));
  expect(offerts()).toEqual(["cuisine T2"]);
});

test("a device prints each slip once, when it is sent or when it comes, whichever window has it first", async () => {
  const caisse = await nouvelleFenetre();
  const cuisine = await nouvelleFenetre();
  const seconde = await nouvelleFenetre();
  // Opening on an empty list first makes the station known, so that later slips count as new.
  await cuisine.montrer("cuisine", [], true);
  const [envoye, venu] = [bon("T6", 0), bon("T7", 0)];
  await caisse.envoyer(envoye);
  await Promise.all([cuisine, seconde].map(({ montrer }) => montrer("cuisine", [envoye, venu], false)));
  await caisse.envoyer(venu);
  // Printing is started without being awaited, so the result has to be polled for.
  await vi.waitFor(() => expect(imprimes).toEqual(["T6", "T7"]));
  const demain = await nouvelleFenetre();
  await demain.montrer("cuisine", [envoye, venu, bon("T8", 0)], true);
  expect(demain.offerts()).toEqual(["cuisine T8"]);
  expect(imprimes).toHaveLength(2);
});
