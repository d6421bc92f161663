/*
 * Fixes the figures of the Z report: which documents enter it, and what they add up to. Most tests
 * build small collections with `listesEssai`, run `calculerRapportZ` at a fixed instant and
 * compare the parts that matter. Those on several reports feed earlier ones back in, since the
 * next number, the running total and what is already counted come from them. The last two cover
 * the open bills and the search for a day's report.
 */
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { aRapportZ, calculerRapportZ, idRapportZ, numeroZ, resumeAdditionsOuvertes } from "./rapportZ";

/**
 * The clock tolerance of 5 seconds moves the end of the report to 22:00:05. `debutService` is
 * where counting starts as long as there is no report.
 */
const options = {
  maintenant: "2025-03-10T22:00:00.000Z",
  debutService: "2025-03-10T05:00:00.000Z",
  fiscalite: { tva: true, taux: 19.25 },
  ouvertes: { nombre: 0, montant: 0 },
};
const le = (jour: string) => `2025-${jour}:00.000Z`;
/**
 * Its own id serves as the bill, so two payments are two bills unless `champs` gives them the same
 * `commandeId`.
 */
const paiement = (_id: string, creeLe: string, montant = 1000, champs = {}) => ({
  _id,
  creeLe,
  montant,
  mode: "especes" as const,
  commandeId: _id,
  ...champs,
});

it("counts the day for the first report", () => {
  const cree = { creeLe: le("03-10T12:00") };
  // "hier" is a minute before the start and "demain" is past the tolerance, while "p1", right on
  // the start, counts. Both payments are for bill "p1", hence one bill. The discount with a
  // `forfait` is left out. Line "annulee" is cancelled twice and "servie" hangs from it: together
  // they make one cancellation, of 1.5 × 2333 = 3499.5, rounded to 3500.
  const donnees = listesEssai({
    paiements: [
      paiement("hier", le("03-10T04:59")),
      paiement("p1", le("03-10T05:00"), 9000),
      paiement("p2", le("03-10T12:00"), 1000, { mode: "ardoise", prepaye: true, commandeId: "p1" }),
      paiement("demain", le("03-10T22:01")),
    ],
    reglements: [{ ...cree, _id: "r", mode: "momo", montant: 300, nature: "acompte" }],
    remises: [
      { ...cree, _id: "remise", montant: 500 },
      { ...cree, _id: "seance", montant: 9, forfait: { venteId: "", numero: "", lignes: [] } },
    ],
    lignes: [
      { _id: "l", commandeId: "p1", produitId: "taxe:sejour", qte: 1, prix: 1000 },
      { _id: "annulee", commandeId: "p1", produitId: "taxe:sejour", qte: 1.5, prix: 2333 },
      { _id: "servie", commandeId: "p1", parentId: "annulee", qte: 1, prix: 0 },
    ],
    annulations: ["annulee", "servie", "annulee"].map((ligneId, i) => ({ ...cree, _id: `a${i}`, ligneId })),
    tickets: ["CAIS-000012", "CAIS-000010", "BAR-000003", "CAIS-000011"].map((numero) => ({
      ...cree,
      _id: numero,
      numero,
      commandes: numero === "BAR-000003" ? ["p1"] : [],
      tva: { taux: 19.25, ht: 0, montant: 0 },
    })),
    sessions: [{ _id: "s", caissierId: "utilisateur:awa", creeLe: le("03-10T06:00"), fondInitial: 500 }],
    fermetures: [
      { ...cree, _id: "f", sessionId: "s", especesComptees: 480 },
      { ...cree, _id: "sans", sessionId: "disparue", especesComptees: 1 },
    ],
    mouvementsCaisse: [{ sessionId: "s", sens: "sortie", montant: 20 }],
  });
  const rapport = calculerRapportZ(donnees, options);
  // 10 000 paid less 1000 of tourist tax leaves 9000, of which 9000 × 19.25 / 119.25 = 1453 is
  // VAT. The drawer should hold 500 − 20 = 480, as "p1" names no session. Ticket numbers are
  // sorted within their series, though they came out of order.
  expect(rapport).toMatchObject({
    numero: 1,
    depuis: options.debutService,
    ventes: {
      ttc: 10000,
      additions: 1,
      remises: { nombre: 1, montant: 500 },
      annulations: { nombre: 1, montant: 3500 },
    },
    // VAT on 9 000: the tourist tax stays out.
    tva: { taux: 19.25, ht: 7547, montant: 1453 },
    modes: { especes: 9000, momo: 0, carte: 0, virement: 0, cheque: 0, ardoise: 1000 },
    prepaye: 1000,
    avances: 300,
    tickets: [
      { code: "CAIS", premier: "CAIS-000010", dernier: "CAIS-000012", nombre: 3 },
      { code: "BAR", premier: "BAR-000003", dernier: "BAR-000003", nombre: 1 },
    ],
    sessions: [{ caissierId: "utilisateur:awa", fond: 500, sorties: 20, attendues: 480, comptees: 480 }],
    cumul: 10000,
  });
  // The ids follow the order of the keys in `documentsComptes`, then that of the lists.
  expect(rapport.inclus.slice(0, 5)).toEqual(["p1", "p2", "r", "remise", "a0"]);
  // A count whose session can't be found gives no line in `sessions`, but is marked as counted all
  // the same.
  expect(rapport.inclus).toContain("sans");
  // Without returns the key is left out, not set to zero.
  expect(rapport).not.toHaveProperty("retours");
});

it("catches up with what arrived late, and counts nothing twice", () => {
  const rapport = (numero: number, creeLe: string, inclus: string[]) => ({
    numero,
    depuis: le("02-01T05:00"),
    creeLe,
    inclus,
    cumul: numero * 100_000,
  });
  // The reports come newest first, as the calculation sorts them by number. It looks back 7 days
  // from the last one, to 03-02T23:00: "tropVieux" is older than that, and "tardif" is taken
  // because neither report includes it. Report 9 must be read too, or "compte9" would count again.
  const donnees = listesEssai({
    rapportsZ: [rapport(10, le("03-09T23:00"), ["compte"]), rapport(9, le("03-08T23:00"), ["compte9"])],
    paiements: [
      paiement("tropVieux", le("03-01T22:00")),
      paiement("compte9", le("03-07T10:00")),
      paiement("tardif", le("03-07T11:00"), 700),
      paiement("compte", le("03-09T10:00")),
      paiement("nouveau", le("03-10T10:00"), 300),
    ],
    // One, of which an insurer had paid a part.
    retours: [
      { _id: "retour:a", creeLe: le("03-10T11:00"), montant: 150, mode: "avoir" },
      { _id: "retour:a:1", creeLe: le("03-10T11:00"), montant: 50, mode: "avoir" },
    ],
  });
  // 1 000 000 + 700 + 300 − 200 = 1 000 800. `depuis` stays the instant of the last report, though
  // "tardif" is older. Both returns are counted, as one.
  expect(calculerRapportZ(donnees, { ...options, fiscalite: { tva: false, taux: 0 } })).toMatchObject({
    numero: 11,
    depuis: le("03-09T23:00"),
    inclus: ["tardif", "nouveau", "retour:a", "retour:a:1"],
    tva: null,
    retours: { nombre: 1, montant: 200, modes: { avoir: 200 } },
    cumul: 1_000_800,
  });
  // Padding to six digits makes the ids sort as text in the order of their numbers.
  expect([idRapportZ(12), numeroZ(12)]).toEqual(["rapport_z:000012", "Z 000012"]);
});

it("counts a till that was closed a moment ago, though its clock runs seconds ahead, and goes on after its report", () => {
  // With the tolerance, the first report ends at 22:00:05, between these two.
  const [avance, apres] = ["2025-03-10T22:00:04.000Z", "2025-03-10T22:00:06.000Z"];
  const documents = {
    sessions: [
      { _id: "s", caissierId: "utilisateur:awa" as const, creeLe: le("03-10T06:00"), fondInitial: 0 },
    ],
    paiements: [paiement("p", avance, 700, { sessionId: "s" }), paiement("suivant", apres, 50)],
    fermetures: [{ _id: "f", sessionId: "s", creeLe: avance, especesComptees: 700 }],
  };
  const rapport = calculerRapportZ(listesEssai(documents), options);
  expect(rapport).toMatchObject({
    inclus: ["p", "f"],
    sessions: [{ attendues: 700, comptees: 700 }],
    cumul: 700,
  });
  // The report is dated 22:00:04, later than the `maintenant` of the next one, 22:00:02. It is
  // still found as the last, because it is compared with 22:00:07; "p" and "f" are then kept out
  // by `inclus`, and 700 + 50 = 750.
  const rapportsZ = [{ ...rapport, creeLe: avance }];
  const plusTard = { ...options, maintenant: "2025-03-10T22:00:02.000Z" };
  expect(calculerRapportZ(listesEssai({ ...documents, rapportsZ }), plusTard)).toMatchObject({
    depuis: avance,
    inclus: ["suivant"],
    cumul: 750,
  });
});

it("gives back the VAT of what comes back on a day that sold less", () => {
  const donnees = listesEssai({
    paiements: [paiement("p", le("03-10T10:00"), 1192)],
    retours: [{ creeLe: le("03-10T11:00"), montant: 5962, mode: "especes" }],
  });
  // 1192 − 5962 = −4770. The VAT is worked out on 4770, 4000 + 770, and both parts are then
  // negated; the running total goes down as well.
  expect(calculerRapportZ(donnees, options)).toMatchObject({
    tva: { ht: -4000, montant: -770 },
    cumul: -4770,
  });
});

it("owes the VAT of last evening as its tickets tell it, whatever was switched this morning", () => {
  // 11 925 is 10 000 plus 19.25 % of it. Without `taux` the ticket has no `tva`, which means a
  // rate of 0 and not the present rate: that one is for payments without a ticket.
  const vente = (_id: string, heure: string, taux?: number) => ({
    paiement: paiement(_id, le(`03-10T${heure}`), 11_925),
    ticket: {
      creeLe: le(`03-10T${heure}`),
      numero: _id,
      commandes: [_id],
      ...(taux && { tva: { taux, ht: 0, montant: 0 } }),
    },
  });
  const tva = (fiscalite: (typeof options)["fiscalite"], ...ventes: ReturnType<typeof vente>[]) =>
    calculerRapportZ(
      listesEssai({
        paiements: ventes.map((une) => une.paiement),
        tickets: ventes.map(({ ticket }) => ticket),
      }),
      { ...options, fiscalite },
    ).tva;
  const [sans, avec] = [vente("soir", "20:00"), vente("soir", "20:00", 19.25)];
  const non = { tva: false, taux: 19.25 };
  expect(tva(non, sans)).toBeNull();
  expect(tva(non, avec)).toEqual({ taux: 19.25, ht: 10_000, montant: 1_925 });
  // The sale without VAT goes whole into `ht`: 11 925 + 10 000 = 21 925.
  expect(tva(options.fiscalite, sans, vente("matin", "21:00", 19.25))).toEqual({
    taux: 19.25,
    ht: 21_925,
    montant: 1_925,
  });
  // The later ticket has no VAT, so the rate shown is that of the last ticket that has one.
  expect(tva(non, avec, vente("matin", "21:00"))?.montant).toBe(1_925);
});

it("goes on after a report that a till with a wrong clock dated years ahead", () => {
  const rapport = (numero: number, depuis: string, creeLe: string, inclus: string[]) => ({
    _id: idRapportZ(numero),
    numero,
    depuis,
    creeLe,
    inclus,
    cumul: numero * 1000,
  });
  const passe = rapport(1, le("03-08T05:00"), le("03-08T22:00"), ["p1"]);
  // It starts where the first report ended, and has already counted a payment dated in 2040.
  const futur = rapport(2, passe.creeLe, "2040-01-01T00:00:00.000Z", ["p2", "futur"]);
  const paiements = [
    paiement("p1", le("03-08T12:00")),
    paiement("p2", le("03-09T12:00")),
    paiement("futur", "2040-01-01T00:00:00.000Z"),
    paiement("p3", le("03-10T12:00")),
  ];
  const suivant = (rapportsZ: object[]) => calculerRapportZ(listesEssai({ paiements, rapportsZ }), options);
  // Number and total go on from report 2, the highest, but `depuis` comes from report 1, the last
  // one not dated in the future. Had 2040 been taken as the start, "p3" would have been left out.
  expect(suivant([passe, futur])).toMatchObject({
    numero: 3,
    depuis: passe.creeLe,
    inclus: ["p3"],
    cumul: 3000,
  });
  // With no report dated up to now, counting starts at the earliest `depuis`, 03-08T22:00: "p1" is
  // before it, and "p2" is in `inclus`.
  expect(suivant([futur]).inclus).toEqual(["p3"]);
});

it("sums up the bills still open, without empty or merged ones", () => {
  const donnees = listesEssai({
    commandes: ["a", "b", "vide", "fermee"].map((_id) => ({ _id, tableId: "t" })),
    fusions: [{ commandeId: "b", dansCommandeId: "a" }],
    lignes: ["a", "b", "fermee"].map((commandeId) => ({ commandeId, qte: 1, prix: 1000 })),
    clotures: [{ commandeId: "fermee" }],
    paiements: [
      paiement("p", le("03-10T12:00"), 500, { commandeId: "b" }),
      paiement("q", le("03-10T12:00"), 1000, { commandeId: "fermee" }),
    ],
  });
  // "b" is merged into "a": 2000 of lines less the 500 paid on "b" leaves 1500 on one bill.
  expect(resumeAdditionsOuvertes(donnees)).toEqual({ nombre: 1, montant: 1500 });
});

it("finds the report of an evening in the one made the next morning, once it holds the count of a till", () => {
  const soir = { _id: "s", caissierId: "utilisateur:awa" as const, creeLe: le("03-10T18:00") };
  const compte = { sessionId: "s", creeLe: le("03-11T01:00") };
  // The report is dated 03-11 and starts on 03-10 at 05:00, so it takes in the till's count of
  // 01:00 when there is one.
  const rapport = (fermetures: object[]) => {
    const donnees = listesEssai({ sessions: [soir], fermetures });
    const chiffres = calculerRapportZ(donnees, { ...options, maintenant: le("03-11T08:00") });
    return listesEssai({ rapportsZ: [{ ...chiffres, jour: "2025-03-11" }] }).rapportsZ;
  };
  // The days differ, so the match is made by the cashier and the opening instant of the till.
  // Without the count the report has no session to match; the last case needs none, as the day
  // itself is equal.
  expect(aRapportZ(rapport([compte]), "2025-03-10", [soir])).toBe(true);
  expect(aRapportZ(rapport([]), "2025-03-10", [soir])).toBe(false);
  expect(aRapportZ(rapport([]), "2025-03-11", [])).toBe(true);
});
