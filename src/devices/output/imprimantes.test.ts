/*
 * Checks the printer list of a device from storage to routing. The settings tests go through
 * `materiel`, which opens a page with a chosen storage content and only then loads the settings
 * module, so that the store starts from that content. The remaining tests call the list and
 * address functions directly, with printers built by `nouvelleImprimante`, and need no storage.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { nouvellePage } from "@/core/device/pageEssai";
import type { ContenuBonStation } from "@/devices/tickets/ticketBonStation";
import {
  analyserAdresseReseau,
  type Imprimante,
  imprimanteEnDouble,
  imprimantePour,
  nouvelleImprimante,
  repartirParImprimante,
} from "./imprimantes";

const CLE = "mavek_materiel";
let stockage: Map<string, string>;

/**
 * Without an argument the key is absent from storage, which is the case of a new device. The
 * import has to come after the page is set up, because the store takes its first state from what
 * it finds there.
 */
async function materiel(stocke?: unknown) {
  stockage = nouvellePage(stocke === undefined ? {} : { [CLE]: JSON.stringify(stocke) });
  return import("./reglagesMateriel");
}

beforeEach(() => void vi.unstubAllGlobals());

const defaut = { ticketAuto: false, bonsAuto: false, lecteur: true, bip: true };

// In the printers row, width 57 is unknown and becomes 80, which lets `colonnes: 42` stay; speed 0
// becomes 9600, and the stations lose the number and the repeat. The second "a" is dropped because
// the first record of an id wins, and "b" because its type is unknown. For "c", `tickets: 1` gives
// false, since only `true` counts.
it.each([
  ["nothing", undefined, { imprimantes: [], ...defaut }],
  ["a list", [1], { imprimantes: [], ...defaut }],
  ["wrong values", { bip: "non", ticketAuto: true, imprimantes: "x" }, { ...defaut, ticketAuto: true }],
  [
    "printers, one of them broken, one twice",
    {
      imprimantes: [
        {
          id: "a",
          type: "serie",
          largeur: 57,
          colonnes: 42,
          table: "cp437",
          vitesse: 0,
          postes: ["bar", 3, "bar"],
          adresse: "",
        },
        { id: "a", type: "usb" },
        { id: "b", type: "imprimante" },
        {
          id: "c",
          type: "reseau",
          largeur: 58,
          coupe: false,
          vitesse: 9600,
          langage: "pilote",
          tickets: 1,
        },
      ],
    },
    {
      imprimantes: [
        {
          id: "a",
          nom: "",
          type: "serie",
          largeur: 80,
          colonnes: 42,
          table: "cp858",
          coupe: true,
          vitesse: 9600,
          tickets: false,
          postes: ["bar"],
        },
        {
          id: "c",
          nom: "",
          type: "reseau",
          largeur: 58,
          table: "cp858",
          coupe: false,
          tickets: false,
          postes: [],
        },
      ],
    },
  ],
  [
    "the single printer of earlier versions",
    { mode: "navigateur", fichesPostes: ["bar"], largeur: 58, lecteur: false },
    {
      lecteur: false,
      imprimantes: [
        {
          id: "imprimante-1",
          nom: "",
          type: "systeme",
          largeur: 58,
          table: "cp858",
          coupe: true,
          tickets: true,
          postes: ["bar"],
        },
      ],
    },
  ],
])("reads %s from the device", async (_, stocke, attendu) => {
  const { reglagesMateriel } = await materiel(stocke);
  // Matches a subset, so the last row can leave out fields; arrays must still have the same
  // length, so a printer that should have been dropped fails the test.
  expect(reglagesMateriel.getState()).toMatchObject(attendu);
});

it("keeps one receipt printer and one printer for each station", async () => {
  const { enregistrerImprimante, reglagesMateriel, retirerImprimante } = await materiel();
  // Built against an empty list, so it gets `tickets: true`; the next printer sees that one in its
  // list and gets false.
  const caisse = { ...nouvelleImprimante("usb", [], "caisse"), postes: ["bar", "cuisine"] };
  enregistrerImprimante(caisse);
  const cuisine = nouvelleImprimante("reseau", [caisse], "cuisine");
  expect([caisse.tickets, cuisine.tickets]).toEqual([true, false]);
  // Saving takes "cuisine" away from the first printer. The second save has the same id, so it
  // replaces the record and also takes the receipts over.
  enregistrerImprimante({ ...cuisine, postes: ["cuisine"] });
  enregistrerImprimante({ ...cuisine, tickets: true, postes: ["cuisine"] });
  const resume = () =>
    reglagesMateriel.getState().imprimantes.map(({ id, tickets, postes }) => [id, tickets, postes]);
  expect(resume()).toEqual([
    ["caisse", false, ["bar"]],
    ["cuisine", true, ["cuisine"]],
  ]);
  expect(JSON.parse(stockage.get(CLE) ?? "")).toEqual(reglagesMateriel.getState());
  retirerImprimante("caisse");
  expect(resume()).toHaveLength(1);
});

it("sends each slip to the printer of its station, to the receipt printer only when asked", () => {
  const liste: Imprimante[] = [
    { ...nouvelleImprimante("usb", [], "bar"), tickets: false, postes: ["bar"] },
    nouvelleImprimante("usb", [], "caisse"),
  ];
  expect(imprimantePour(liste)?.id).toBe("caisse");
  // Routing reads only `poste`, so an empty content is enough.
  const bons = ["cuisine", "bar", "chicha"].map((poste) => ({ poste, contenu: {} as ContenuBonStation }));
  // Groups come in the order of their first slip: "cuisine" leads, so its group precedes "bar"
  // although the bar printer is first in the list.
  const groupes = (repli: boolean) =>
    [...repartirParImprimante(liste, bons, repli)].map(([id, groupe]) => [
      id,
      groupe.map(({ poste }) => poste),
    ]);
  expect(groupes(true)).toEqual([
    ["caisse", ["cuisine", "chicha"]],
    ["bar", ["bar"]],
  ]);
  expect(groupes(false)).toEqual([
    ["", ["cuisine", "chicha"]],
    ["bar", ["bar"]],
  ]);
});

it("knows two records of one device", () => {
  const imprimante = (type: Imprimante["type"], id: string, adresse?: string) => ({
    ...nouvelleImprimante(type, [], id),
    adresse,
  });
  const liste = [imprimante("usb", "a", "1:2:"), imprimante("serie", "b"), imprimante("systeme", "c")];
  expect(imprimanteEnDouble(liste, imprimante("usb", "x", "1:2:"))?.id).toBe("a");
  expect(imprimanteEnDouble(liste, imprimante("serie", "x"))?.id).toBe("b");
  // No match for the record itself, for a USB printer without an address, or for system printers;
  // a serial printer matches even without one.
  for (const autre of [imprimante("usb", "a", "1:2:"), imprimante("usb", "x"), imprimante("systeme", "x")])
    expect(imprimanteEnDouble(liste, autre)).toBeUndefined();
});

// Digits and dots alone must form a full IPv4 address, so "192.168.1" isn't taken as a host name.
// "host:70000" has the right form but exceeds 65535, and port 0 is below the minimum.
it.each<[string, { hote: string; port: number } | null]>([
  [" 192.168.1.50 ", { hote: "192.168.1.50", port: 9100 }],
  ["192.168.1.50:9101", { hote: "192.168.1.50", port: 9101 }],
  ["imprimante-cuisine.local", { hote: "imprimante-cuisine.local", port: 9100 }],
  ...[
    "192.168.01.50",
    "192.168.1.256",
    "192.168.1",
    "0.0.0.0",
    "255.255.255.255",
    "printer_1",
    "-a.local",
  ].map((refusee): [string, null] => [refusee, null]),
  ...["a..b", "host:70000", "host:0", "http://host", ""].map((refusee): [string, null] => [refusee, null]),
])("reads the network address %j", (texte, attendu) => {
  expect(analyserAdresseReseau(texte)).toEqual(attendu);
});
