/*
 * Checks the reservation rules on small collections held in memory, timed in minutes around one
 * reference instant. The builders below make raw documents, `vues` folds them through
 * `vueReservations`, and the expectations read the resulting views or hand them to the rules for
 * conflicts, lateness, deposits and messages. Many cases sit right on either side of a limit, so
 * changing a duration or a strict comparison in the domain code shows up here.
 */
import { beforeEach, expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { EtapeReservation } from "@/core/data/documents/reservations";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { messageConfirmationReservation, messageRappelReservation } from "./messagesReservation";
import {
  acompteARegler,
  acompteRestant,
  conflitsReservation,
  debutReservation,
  reservationAddition,
  reservationEnRetard,
  reservationsParTable,
  sortAcompteAnnulation,
  type VueReservation,
  verifierReservation,
  vueReservations,
} from "./reservationsTables";

// The zone is set again before each test. Tests about local time also pass their own zone as an
// argument.
beforeEach(() => reglerEssai({ parametres: { fuseau: "Africa/Douala" } }));

/**
 * 20:00 in Douala, which is UTC+1; the confirmation message below expects that hour.
 */
const HUIT_HEURES = "2025-06-14T19:00:00.000Z";
/**
 * Negative minutes give earlier instants. `toISOString` keeps one fixed UTC form, which matters
 * because the domain code compares creation times as strings.
 */
const apres = (minutes: number) => new Date(Date.parse(HUIT_HEURES) + minutes * 60_000).toISOString();
const NGO = { nom: "Mme Ngo", telephone: "699112233", clientId: "client:ngo" };

/**
 * `champs` is spread last, so a test can replace any default, even with `undefined`.
 */
const reservation = (cle: string, champs: object = {}) => ({
  _id: `reservation:${cle}`,
  client: NGO,
  debut: HUIT_HEURES,
  couverts: 4,
  acompte: 0,
  tables: ["table:1"],
  ...champs,
});
/**
 * No creation time by default: an arrival then counts as the empty string, so tests that match
 * bills to parties must give `creeLe`.
 */
const etape = (cle: string, nom: EtapeReservation["etape"], champs: object = {}) => ({
  _id: `reservation_etape:reservation:${cle}:${nom}`,
  reservationId: `reservation:${cle}`,
  etape: nom,
  ...champs,
});
/**
 * Each argument is the parameter list of one `reservation` call. The views come back sorted by
 * start, not in the order given.
 */
const vues = (...args: Parameters<typeof reservation>[]): readonly VueReservation[] =>
  vueReservations(listesEssai({ reservations: args.map((une) => reservation(...une)) }));

test("the latest change replaces what was noted, and the steps give the status whatever their order", () => {
  const listes = listesEssai({
    reservations: [reservation("a", { note: "Près de la fenêtre", debut: apres(60) }), reservation("b")],
    reservationModifs: [
      { ...reservation("a", { couverts: 6 }), _id: "modif:2", reservationId: "reservation:a" },
      {
        ...reservation("a", { couverts: 5 }),
        _id: "modif:1",
        reservationId: "reservation:a",
        creeLe: "2025",
      },
    ],
    reservationEtapes: [
      etape("a", "annulee", { acompte: "rendu" }),
      etape("a", "arrivee", { tableId: "table:2" }),
      etape("b", "confirmee"),
    ],
    reglements: [
      { nature: "acompte", reservationId: "reservation:a", montant: 7_000 },
      { nature: "acompte", reservationId: "reservation:a", montant: 3_000 },
      { nature: "prepaiement", clientId: NGO.clientId, montant: 900 },
    ],
    mouvementsCaisse: [{ nature: "remboursement", reservationId: "reservation:a", montant: 4_000 }],
  });
  const [a, b] = vueReservations(listes);
  // `modif:1` is listed last, yet the 6 covers of `modif:2` win: position in the list doesn't
  // decide. The change also brings the start back from an hour later.
  expect(a).toMatchObject({ _id: "reservation:a", couverts: 6, debut: HUIT_HEURES, tableId: "table:2" });
  // Cancelled outranks arrived, though the table of the arrival is kept. The deposit is 7,000 +
  // 3,000; the prepayment names no reservation and stays out, and the refund is totalled apart
  // instead of lowering `verse`.
  expect(a).toMatchObject({ statut: "annulee", sortAcompte: "rendu", verse: 10_000, rendu: 4_000 });
  // A change replaces the whole set of fields, so a note it doesn't carry is gone, key included.
  expect(a).not.toHaveProperty("note");
  expect(b?.statut).toBe("confirmee");
  // Sales go on without folding the reservations again.
  expect(vueReservations({ ...listes, reglements: [...listes.reglements] })).toBe(vueReservations(listes));
  // One without a time stops nobody.
  expect(vues(["sans", { debut: undefined }], ["faux", { debut: "samedi" }])).toEqual([]);
});

test.each([
  [{}, {}],
  [
    { nom: "  ", couverts: 501 },
    { nom: "Indiquez le nom du client.", couverts: "Nombre de personnes : de 1 à 500." },
  ],
  [{ jour: "" as Jour }, { jour: "Choisissez le jour et l’heure." }],
  [{ heure: "8h" }, { heure: "Choisissez le jour et l’heure." }],
  [{ acompte: -1 }, { acompte: "Acompte invalide." }],
  [
    { telephone: "" },
    { telephone: "Un acompte demande le téléphone du client (reçu, rappel, remboursement)." },
  ],
])("%o is refused with %o", (champs, attendues) => {
  // Valid as it stands, so each case shows only the errors of what it overrides. The deposit of
  // 5,000 is what makes an empty telephone an error.
  const saisie = {
    nom: "Awa",
    telephone: "699112233",
    jour: "2025-06-14",
    heure: "20:00",
    couverts: 2,
  } as const;
  // Fields without error hold `false`; only the texts are kept for the comparison.
  const erreurs = Object.entries(verifierReservation({ ...saisie, acompte: 5_000, ...champs }));
  expect(Object.fromEntries(erreurs.filter(([, texte]) => texte))).toEqual(attendues);
});

test("times are those of the establishment, wherever the device is", () => {
  const reglages = { nom: "Le Palmier", fuseau: "Africa/Maputo" };
  // Maputo is UTC+2, unlike the zone set before each test: the zone passed in is the one that
  // counts.
  expect(debutReservation("2025-06-14", "20:00", reglages.fuseau)).toBe("2025-06-14T18:00:00.000Z");
  const [nuit] = vues(["a", { debut: "2025-06-14T22:30:00.000Z" }]);
  const rappel = (maintenant: string) =>
    messageRappelReservation(nuit as VueReservation, maintenant, reglages);
  // Half past midnight on Sunday, there.
  expect(rappel("2025-06-14T20:00:00Z")).toContain("vous attend demain à 00:30.");
  // It is 22:00 on the 13th there and the party comes on the 15th. Counting in UTC dates would
  // find one day between them and wrongly say "demain".
  expect(rappel("2025-06-13T20:00:00Z")).toContain("vous attend le dimanche 15 juin à 00:30.");
});

test("two parties need a table when less than two and a half hours part them", () => {
  const toutes = vues(["a"], ["b", { debut: apres(200), tables: ["table:1", "table:2"] }]);
  // `slice(12)` drops the prefix "reservation:".
  const genent = (tables: string[], minutes: number, sauf?: string) =>
    conflitsReservation(toutes, tables, apres(minutes), sauf).map(({ _id }) => _id.slice(12));
  // 149 minutes after "a" and 51 before "b". At 150 the gap with "a" is no longer under the limit,
  // so that table is free of it.
  expect(genent(["table:1"], 149)).toEqual(["a", "b"]);
  expect(genent(["table:1"], 150)).toEqual(["b"]);
  expect(genent(["table:2"], 60)).toEqual(["b"]);
  // A reservation being moved must not conflict with itself, hence the id left out.
  expect(genent(["table:1"], 0, "reservation:a")).toEqual([]);
  expect(genent([], 0)).toEqual([]);
});

test("a table shows its next party from an hour before until half an hour after, when the party is late", () => {
  // Given in reverse on purpose: `vues` puts "a" first, and the first party found keeps the table.
  const toutes = vues(["b", { debut: apres(45) }], ["a"]);
  const attendue = (minutes: number) =>
    reservationsParTable(toutes, Date.parse(apres(minutes))).get("table:1")?._id;
  // At 30, "a" still hides "b", due 15 minutes later. At 31 it gives way, and at 76 "b" is itself
  // 31 minutes past.
  expect([-61, -60, 30, 31, 76].map(attendue)).toEqual([
    undefined,
    "reservation:a",
    "reservation:a",
    "reservation:b",
    undefined,
  ]);
  const [a] = toutes as [VueReservation];
  expect([30, 31].map((minutes) => reservationEnRetard(a, apres(minutes)))).toEqual([false, true]);
});

test("a deposit goes back to who cancels a day ahead, and only what is left of it is settled", () => {
  const [a] = vues(["a"]) as [VueReservation];
  // Exactly 24 hours ahead still earns the money back; one minute less doesn't, and an absence
  // never does.
  expect(sortAcompteAnnulation(a, "annulee", apres(-24 * 60))).toBe("rendu");
  expect(sortAcompteAnnulation(a, "annulee", apres(1 - 24 * 60))).toBe("conserve");
  expect(sortAcompteAnnulation(a, "absente", apres(-48 * 60))).toBe("conserve");

  // More was received than asked, so what remains to collect stops at zero.
  const versee = { ...a, acompte: 10_000, verse: 12_000 };
  expect(acompteRestant(versee)).toBe(0);
  // `depense` is charged to the client's account and eats into the credit of 30,000. `id` lets
  // that payment stand for the deposit already kept.
  const aRegler = (depense: number, champs: Partial<VueReservation> = {}, id = "paiement:1") =>
    acompteARegler(
      listesEssai({
        clients: [{ _id: NGO.clientId, nom: NGO.nom }],
        reglements: [{ clientId: NGO.clientId, montant: 30_000 }],
        paiements: [{ _id: id, clientId: NGO.clientId, mode: "ardoise", montant: depense }],
      }),
      { ...versee, ...champs },
    );
  expect(aRegler(0)).toBe(12_000);
  // 12,000 was paid in, but only 30,000 - 25,000 = 5,000 of credit is left, and the smaller amount
  // wins.
  expect(aRegler(25_000)).toBe(5_000);
  expect(aRegler(30_000)).toBe(0);
  expect(aRegler(0, { rendu: 12_000 })).toBe(0);
  // Kept already: the client's other money isn't the deposit.
  expect(aRegler(12_000, {}, "paiement:acompte-a")).toBe(0);
  // Without a client id no credit can be looked up, so nothing is settled.
  expect(aRegler(0, { client: { nom: "Mme Ngo" } })).toBe(0);
});

test("a deposit follows the bills of its party wherever they go, and is nobody else's", () => {
  const commande = (cle: string, tableId: string, minutes: number) => ({
    _id: `commande:${cle}`,
    tableId,
    creeLe: apres(minutes),
  });
  const transfert = (cle: string, deTableId: string, versTableId: string, minutes: number) => ({
    commandeId: `commande:${cle}`,
    deTableId,
    versTableId,
    creeLe: apres(minutes),
  });
  // Merged at 75, which also counts as leaving table 5: "nouveaux", opened there at 80, gets no
  // party.
  const reunie = { commandeId: "commande:reunie", dansCommandeId: "commande:amis", creeLe: apres(75) };
  // Arrivals are at 10 for "a", 20 for "b", 30 for "c" and 60 for "d", written out of order.
  const listes: Collections = listesEssai({
    reservations: ["a", "b", "c", "d"].map((cle) => reservation(cle)),
    reservationEtapes: [
      etape("c", "arrivee", { tableId: "table:7", creeLe: apres(30) }),
      etape("d", "arrivee", { tableId: "table:7", creeLe: apres(60) }),
      etape("a", "arrivee", { tableId: "table:1", creeLe: apres(10) }),
      etape("b", "arrivee", { tableId: "table:5", creeLe: apres(20) }),
    ],
    reglements: [{ nature: "acompte", reservationId: "reservation:b", montant: 5_000 }],
    commandes: [
      // Had the table before them, and left it to them.
      commande("anciens", "table:1", -90),
      commande("habitues", "table:1", -60),
      commande("servie", "table:1", 5),
      commande("rapprochee", "table:2", 5),
      commande("diner", "table:1", 15),
      commande("deplacee", "table:1", 16),
      commande("suivants", "table:1", 70),
      commande("arrives", "table:2", 20),
      commande("reunie", "table:5", 25),
      commande("amis", "table:6", 25),
      commande("nouveaux", "table:5", 80),
      commande("lendemain", "table:1", 24 * 60),
      commande("derniers", "table:7", 65),
    ],
    transferts: [
      transfert("anciens", "table:1", "table:4", 8),
      transfert("rapprochee", "table:2", "table:1", 8),
      transfert("deplacee", "table:1", "table:3", 60),
      transfert("arrives", "table:2", "table:1", 65),
    ],
    fusions: [reunie],
    clotures: [{ commandeId: "commande:diner", creeLe: apres(110) }],
  });
  const pour = (cle: string) => reservationAddition(listes, `commande:${cle}`)?._id;
  // "servie" was opened 5 minutes before "a" was noted, within the 30 allowed; "habitues", 70
  // before, is not. "suivants" comes after "deplacee" left table 1 at 60, and "arrives" was still
  // at table 2 when opened. "lendemain" is past the 12 hours of presence. For "derniers" both "c"
  // and "d" fit, and the latest arrival wins.
  const attendues = {
    anciens: undefined,
    habitues: undefined,
    rapprochee: "reservation:a",
    servie: "reservation:a",
    diner: "reservation:a",
    deplacee: "reservation:a",
    suivants: undefined,
    arrives: undefined,
    amis: "reservation:b",
    nouveaux: undefined,
    lendemain: undefined,
    derniers: "reservation:d",
  };
  expect(Object.fromEntries(Object.keys(attendues).map((cle) => [cle, pour(cle)]))).toEqual(attendues);
});

test("the confirmation tells the tables and what became of the deposit", () => {
  const [a] = vues(["a", { acompte: 10_000 }]) as [VueReservation];
  const reglages = { nom: "Le Palmier", fuseau: "Africa/Douala", monnaie: resoudreDevise("XAF") };
  expect(messageConfirmationReservation(a, "1", reglages).split("\n")).toEqual([
    "Bonjour Mme Ngo,",
    "Votre réservation chez Le Palmier est confirmée : samedi 14 juin à 20:00, pour 4 personne(s).",
    "Table : 1.",
    "Acompte demandé pour garantir la table : 10 000 F.",
    "À très bientôt !",
  ]);
  // Once money has come in, the message gives the amount received instead of the one asked. An
  // empty table name removes its line, so the deposit follows the party size directly.
  expect(messageConfirmationReservation({ ...a, verse: 5_000 }, "", reglages)).toContain(
    "personne(s).\nAcompte reçu : 5 000 F, déduit de votre addition.\n",
  );
});
