import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { documentEssai } from "@/core/data/listesEssai";
import { bonsNonImprimes } from "@/devices/output/bonsNonImprimes";
import { enregistrerMateriel } from "@/devices/output/reglagesMateriel";
import type { BonStation } from "@/domain/service/bonsEnCours";
import { noterBonsVus, proposerManques } from "./actionsBons";

const MINUTE = 60_000;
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

test("the bell offers the slips that came while the device of a station was off", () => {
  enregistrerMateriel({ bonsAuto: true });
  const ouvrir = (station: string, bons: readonly BonStation[]) =>
    proposerManques(station, noterBonsVus(station, bons));
  const offerts = () => bonsNonImprimes.getState().map(({ poste, table }) => `${poste} ${table}`);

  // It never printed for that station: what stands there was made from the screen of another one.
  ouvrir("cuisine", [bon("T1", 5)]);
  ouvrir("bar", []);
  expect(offerts()).toEqual([]);
  const pendant = [bon("T1", 50), bon("T2", 40), bon("T3", 40, true), bon("T4", 13 * 60)];
  ouvrir("cuisine", pendant);
  expect(offerts()).toEqual(["cuisine T2"]);
  ouvrir("cuisine", pendant);
  expect(offerts()).toEqual(["cuisine T2"]);
  enregistrerMateriel({ bonsAuto: false });
  ouvrir("bar", [bon("T5", 1)]);
  expect(offerts()).toEqual(["cuisine T2"]);
});
