/*
 * Checks how timed games are billed, described and totalled by day. Small builders make a session
 * and its steps, suivre passes them through seancesJeux with the other collections empty, and
 * facture bills the outcome at a given instant in UTC. A table of cases compares billed minutes
 * and amounts; the two tests after it cover price texts, a paused session and takings that fall on
 * another day than the game.
 */
import { expect, test } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { EtapeSeance, Seance } from "@/core/data/documents/atelier";
import type { TarifTemps } from "@/core/data/documents/catalogue";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { enPause, formatChrono, resteForfait, seancesEnCours, seancesJeux } from "./jeux";
import { arrondi25, decrireTarifTemps, factureSeance, prixHeure, tarifActuel } from "./tarifsJeux";
import { totauxJeuxDuJour } from "./totauxJeux";

/**
 * By day a minute costs 50, from 18:00 about 66.67; time is billed in steps of 5 minutes, 15 at
 * least.
 */
const BILLARD: TarifTemps = { heure: 3_000, minimum: 15, arrondi: 5, soir: { a: "18:00", heure: 4_000 } };
const tarifs = new Map([
  ["billard", BILLARD],
  ["console", { heure: 2_000, minimum: 15, arrondi: 5 }],
]);

/**
 * Seconds are added only to a short hour: "10:04" becomes "10:04:00", while "11:00:20" stays as it
 * is.
 */
const le = (heure: string, jour = 10) => `2026-05-${jour}T${heure.length > 5 ? heure : `${heure}:00`}.000Z`;
const seance = (debut: string, champs: Partial<Seance> = {}) =>
  ({ _id: "s", creeLe: le(debut), posteId: "billard", commandeId: "c", ...champs }) as Seance;
const etape = (heure: string, nom: EtapeSeance["etape"], champs: Partial<EtapeSeance> = {}) =>
  ({ seanceId: "s", creeLe: le(heure), etape: nom, ...champs }) as EtapeSeance;
/**
 * seancesJeux gives back one entry for each session, so the first one is there.
 */
const suivre = (debut: Seance, ...seanceEtapes: EtapeSeance[]) =>
  seancesJeux({ ...COLLECTIONS_VIDES, seances: [debut], seanceEtapes })[0]!;
/**
 * Without a day, undefined reaches le, whose default puts the end on the 10th.
 */
const facture = (jouee: ReturnType<typeof suivre>, fin: string, jour?: number) =>
  factureSeance(jouee, (id) => tarifs.get(id), Date.parse(le(fin, jour)), "UTC");

// A row holds its name, the session, the hour and day of billing, the billed minutes and the
// amount. In the first, 4 minutes go up to 5 and the minimum makes them 15: 15 × 50 = 750. From
// 17:40 to 18:20, 20 × 50 + 20 × 66.67 = 2,333.33, which goes up to 2,350. With 120 minutes sold
// ahead, 131 played leave 11 over, billed as 15: 5,100 + 750 = 5,850.
test.each([
  ["the minimum", suivre(seance("10:00")), "10:04", 10, 15, 750],
  ["rounded minutes", suivre(seance("10:00")), "11:00:20", 10, 60, 3_000],
  ["the step", suivre(seance("10:00")), "11:01", 10, 65, 3_250],
  ["the evening price from its hour", suivre(seance("17:40")), "18:20", 10, 40, 2_350],
  ["the evening price after midnight", suivre(seance("23:30")), "00:30", 11, 60, 4_000],
  [
    "each game at its price",
    suivre(seance("10:00"), etape("10:30", "changement", { posteId: "console" })),
    "11:00",
    10,
    60,
    2_500,
  ],
  [
    "no pause",
    suivre(seance("10:00"), etape("10:10", "pause"), etape("10:30", "reprise")),
    "11:00",
    10,
    40,
    2_000,
  ],
  [
    "what exceeds the time sold ahead",
    suivre(seance("10:00", { forfait: { minutes: 120, prix: 5_100 } })),
    "12:11",
    10,
    135,
    5_850,
  ],
  [
    "the time sold ahead in full",
    suivre(seance("10:00", { forfait: { minutes: 120, prix: 5_100 } })),
    "10:30",
    10,
    120,
    5_100,
  ],
  ["the minimum of who never played", suivre(seance("10:00"), etape("10:00", "pause")), "12:00", 10, 15, 750],
  [
    "the price that held at the start",
    suivre(seance("10:00", { tarif: { heure: 1_200 } })),
    "11:00",
    10,
    60,
    1_200,
  ],
  [
    "a game that one comes back to at its first price",
    suivre(
      seance("10:00", { tarif: { heure: 1_200 } }),
      etape("10:30", "changement", { posteId: "console", tarif: { heure: 2_000 } }),
      etape("11:00", "changement", { posteId: "billard", tarif: { heure: 3_000 } }),
    ),
    "11:30",
    10,
    90,
    2_200,
  ],
] as const)("a game bills %s", (_quoi, jouee, fin, jour, facturees, montant) => {
  // toMatchObject ignores the minutes played, which the rows don't give. The last row is 600 +
  // 1,000 + 600 = 2,200: the 3,000 noted on the way back yields to the first 1,200.
  expect(facture(jouee, fin, jour)).toMatchObject({ facturees, montant });
});

test("prices go up to the next 25, and tell what they are", () => {
  // Amounts are rounded to a whole number before they go up: 24.6 becomes 25 and stays there, 25.5
  // becomes 26 and ends at 50.
  expect([0, 24.6, 25.5, 100].map(arrondi25)).toEqual([0, 25, 50, 100]);
  const monnaie = resoudreDevise("XAF");
  expect(decrireTarifTemps(BILLARD, monnaie)).toBe(
    "3 000 F/h · minimum 15 min · par 5 min · soir 4 000 F/h dès 18:00",
  );
  expect(decrireTarifTemps({ heure: 500, arrondi: 1 }, monnaie)).toBe("500 F/h");
  expect(decrireTarifTemps(undefined, monnaie)).toBe("");
  // The evening price holds from its very first minute.
  expect(["17:59", "18:00"].map((heure) => prixHeure(BILLARD, Date.parse(le(heure)), "UTC"))).toEqual([
    3_000, 4_000,
  ]);
});

test("the wall shows who plays where, for how long, and what the day brought", () => {
  const forfait = { minutes: 30, prix: 1_000 };
  const encours = suivre(
    seance("10:00", { forfait }),
    etape("10:10", "pause"),
    etape("10:20", "changement", { posteId: "console" }),
  );
  // A change of game made during a pause doesn't end it; only a resumption would.
  expect(enPause(encours)).toBe(true);
  expect([...seancesEnCours([encours]).keys()]).toEqual(["console"]);
  // Only 10:00 to 10:10 was played, so 30 − 10 = 20 minutes are left although an hour has gone by.
  expect(resteForfait(encours, Date.parse(le("11:00")))).toBe(20);
  expect([-5, 59_999, 3_600_000].map(formatChrono)).toEqual(["00:00", "00:59", "1:00:00"]);

  // The change to this game noted no price, so the one passed in applies.
  expect(tarifActuel(encours, tarifs.get("console"))).toEqual(tarifs.get("console"));

  // Ended on a day and paid with a drink on the next, at half its price.
  const ligne = (nom: string, produitId: string, prix: number) => ({
    nom,
    produitId,
    prix,
    qte: 1,
    commandeId: "c",
  });
  const vendues = [ligne("Billard · 20 min", "jeu:billard", 1_000), ligne("Soda", "produit:soda", 600)];
  const donnees = listesEssai({
    seances: [seance("23:30")],
    seanceEtapes: [etape("23:50", "fin", { minutes: 20, montant: 1_000 })],
    lignes: vendues,
    tickets: [
      { commandeId: "c", commandes: ["c"], lignes: vendues, brut: 1_600, net: 800, creeLe: le("00:10", 11) },
    ],
  });
  // The game counts on the 10th, its money on the 11th with the ticket: 1,000 × 800 / 1,600 = 500.
  expect(["2026-05-10", "2026-05-11"].map((jour) => totauxJeuxDuJour(donnees, jour, "UTC"))).toEqual([
    { seances: 1, montant: 0 },
    { seances: 0, montant: 500 },
  ]);
});
