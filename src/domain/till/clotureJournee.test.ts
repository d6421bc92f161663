/*
 * Checks how a business day is gathered from its tills, turned into one line per channel and
 * allowed to close, then which treasury movements are accepted. The first set of documents and the
 * figures computed from it are shared by two tests, so no test may change them. The case of a till
 * that closes the next day builds its own documents, because its balance spans two days.
 */
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import {
  canauxCloture,
  chiffresJournee,
  ecartLigneCloture,
  lignesCloture,
  sessionsPeriode,
  verifierCloture,
} from "./clotureJournee";
import { verifierMouvementTresorerie } from "./mouvementsTresorerie";

const a = (jour: number, heure: string) => `2025-03-${jour}T${heure}:00.000Z`;
const moyens = moyensPaiement(undefined);
const dans = (sessionId: string, champs: object) => ({ sessionId, ...champs });
/**
 * Till "veille" opened at 02:00, before the day starts at 05:00, and has no closing: its float of
 * 1 and its sale of 9999 must appear in no total. Till "s" declares 2900 for mtn where it took
 * 3000, and its drawer is 500 short of 54000.
 */
const donnees = listesEssai({
  sessions: [
    { _id: "veille", creeLe: a(10, "02:00"), fondInitial: 1 },
    { _id: "s", creeLe: a(10, "08:00"), fondInitial: 50000 },
    { _id: "t", creeLe: a(10, "09:00"), fondInitial: 0 },
  ],
  fermetures: [
    { sessionId: "s", creeLe: a(10, "18:00"), especesComptees: 53500, momo: { mtn: 2900 } },
    { sessionId: "t", creeLe: a(10, "19:00"), especesComptees: 0 },
  ],
  paiements: [
    dans("s", { commandeId: "1", mode: "especes", montant: 5000 }),
    dans("s", { commandeId: "1", mode: "momo", montant: 3000, momo: { operateur: "mtn" } }),
    dans("s", { commandeId: "2", mode: "ardoise", montant: 5000 }),
    dans("t", { commandeId: "3", mode: "momo", montant: 400, operateur: "mtn" }),
    dans("veille", { commandeId: "4", mode: "especes", montant: 9999 }),
  ],
  reglements: [dans("t", { mode: "carte", montant: 600 })],
  retours: [dans("s", { mode: "especes", montant: 1000 })],
});
const chiffres = chiffresJournee(donnees, a(10, "05:00"), a(11, "05:00"), moyens);

it("gathers the tills opened in the day, channel by channel", () => {
  // Declared mtn starts from the 3400 that both tills took and adds the only known gap, 2900 -
  // 3000, hence 3300. Sales come to 13400 - 1000 refunded = 12400, tab included, while `encaisse`
  // leaves the tab out: 4000 + 3400 + 600. Two payments share order "1", so four payments make
  // three bills.
  expect(chiffres).toMatchObject({
    ouvertes: 0,
    canaux: {
      especes: { ventes: 5000, rembourse: 1000, attendu: 4000 },
      mtn: { ventes: 3400, attendu: 3400 },
      carte: { reglements: 600, attendu: 600 },
    },
    especes: { fonds: 50000, attendu: 54000, compte: 53500, ecartCaisses: -500 },
    // The second till declared nothing: what it took counts.
    declare: { mtn: 3300 },
    ventes: { ttc: 12400, ardoises: 5000, encaisse: 8000, additions: 3 },
  });
  expect(canauxCloture(chiffres)).toEqual(["especes", "mtn", "carte"]);
  // On request the till still open joins the list although it opened before the period, and comes
  // first; the closed ones follow, newest first.
  const avecOuvertes = sessionsPeriode(donnees, a(10, "05:00"), a(11, "05:00"), true);
  expect(avecOuvertes.map(({ _id }) => _id)).toEqual(["veille", "t", "s"]);
});

it("counts once what a till that closed the next day read on the account of the others", () => {
  const payer = (sessionId: string, jour: number, montant: number) =>
    dans(sessionId, { mode: "momo", operateur: "mtn", montant, creeLe: a(jour, "12:00") });
  // Till "nuit" closes at 14:00, after "matin" was paid 3000 at 12:00 on the same account, so its
  // 3990 is compared with 4000 and not with its own 1000. Till "soir" starts from 4990, which is
  // 1000 + 3990, and takes nothing.
  const listes = listesEssai({
    sessions: [
      { _id: "nuit", creeLe: a(10, "08:00"), fondInitial: 0, momoDepart: { mtn: 1000 } },
      { _id: "matin", creeLe: a(11, "08:00"), fondInitial: 0 },
      { _id: "soir", creeLe: a(11, "15:00"), fondInitial: 0, momoDepart: { mtn: 4990 } },
    ],
    fermetures: [
      // 10 less than both tills took.
      { sessionId: "nuit", creeLe: a(11, "14:00"), especesComptees: 0, momo: { mtn: 3990 } },
      { sessionId: "matin", creeLe: a(11, "16:00"), especesComptees: 0 },
      { sessionId: "soir", creeLe: a(11, "20:00"), especesComptees: 0, momo: { mtn: 0 } },
    ],
    paiements: [payer("nuit", 10, 1000), payer("matin", 11, 3000)],
  });
  // Cash always has the first line, so index 1 is mtn here.
  const mtn = (jour: number) =>
    lignesCloture(chiffresJournee(listes, a(jour, "05:00"), a(jour + 1, "05:00"), moyens), {}, {})[1];
  // The gap of -10 stays on the day when "nuit" opened: 1000 - 10 = 990. The 3000 of "matin" must
  // not swell that day as well.
  expect(mtn(10)).toMatchObject({ attendu: 1000, recu: 990, ecart: -10 });
  expect(mtn(11)).toMatchObject({ attendu: 3000, recu: 3000, ecart: 0 });
});

it("compares what came in with what was expected", () => {
  // Only cash has an entered amount. Mtn falls back on what was declared, and card, which nobody
  // declared, on what was expected. A blank justification is dropped, others are trimmed.
  const [especes, mtn, carte] = lignesCloture(
    chiffres,
    { especes: 53300 },
    { mtn: "  ", especes: " Perte " },
  );
  expect(especes).toEqual({
    canal: "especes",
    attendu: 54000,
    recu: 53300,
    ecart: -700,
    compte: 53500,
    justification: "Perte",
  });
  expect(mtn).toEqual({ canal: "mtn", attendu: 3400, recu: 3300, ecart: -100, compte: 3300 });
  expect(carte).toMatchObject({ recu: 600, ecart: 0 });
  // Stands for an amount entered from a statement: it differs from the declared 3300, and only
  // then can a fee explain the gap.
  const releve = mtn && { ...mtn, recu: 3200, ecart: -200 };
  const ecarts = (frais?: { momo: number }) =>
    [especes, mtn, releve, releve && { ...releve, brut: 4400 }].map(
      (ligne) => ligne && ecartLigneCloture(ligne, frais),
    );
  // Cash is compared with the 53500 counted, not with the 54000 expected: 53300 - 53500 = -200,
  // since the closings already hold the other -500.
  expect(ecarts()).toEqual([-200, -100, -200, -200]);
  // The operator's fee, 3 % of 3 400, explains 102 of what a statement lacks, and nothing of what the tills lacked. It
  // was taken on what was refunded too.
  expect(ecarts({ momo: 3 })).toEqual([-200, -100, -98, -68]);
  // A fee of 340 exceeds the gap of 200: the rest stops at 0 and never becomes a surplus.
  expect(ecarts({ momo: 10 })).toEqual([-200, -100, 0, 0]);
});

it("closes a day once every till is closed and every gap justified", () => {
  // Expected follows received unless overridden, so a negative amount is also a negative
  // expectation by default.
  const ligne = (canal: "especes" | "mtn" | "carte", recu: number, champs = {}) => ({
    canal,
    attendu: recu,
    recu,
    ecart: 0,
    ...champs,
  });
  const verifier = (...lignes: ReturnType<typeof ligne>[]) => verifierCloture({ ouvertes: 0 }, lignes);
  // An open till is reported before the invalid amount 1.5.
  expect(verifierCloture({ ouvertes: 1 }, [ligne("mtn", 1.5)])).toBe("ouvertes");
  expect(verifier(ligne("especes", 12.5))).toBe("montant");
  // A mobile account may end below zero; cash may not, even when it was counted.
  expect([verifier(ligne("mtn", -3000)), verifier(ligne("especes", -3000, { compte: 0 }))]).toEqual([
    null,
    "montant",
  ]);
  // Yesterday's card sale was given back.
  expect(verifier(ligne("carte", -5))).toBeNull();
  // With 5 expected, a card at -5 is refused unless a declared balance backs it. The gap stays 0
  // here, so only the amount is tested.
  const gagne = { attendu: 5, justification: "Frais" };
  expect([
    verifier(ligne("carte", -5, gagne)),
    verifier(ligne("carte", -5, { ...gagne, compte: -5 })),
  ]).toEqual(["montant", null]);
  expect(verifier(ligne("mtn", 5, { ecart: 1, justification: "  " }))).toBe("justification");
  expect(verifier(ligne("mtn", 5, { ecart: 1, justification: "Frais" }))).toBeNull();
});

const FRANC = { decimales: 0 };

it("accepts treasury movements between the accounts that their nature takes", () => {
  // "toString" exists on every plain object, so a nature looked up by name must not mistake it for
  // a known one.
  const cas: [
    string,
    string | undefined,
    string | undefined,
    ReturnType<typeof verifierMouvementTresorerie>,
  ][] = [
    ["virement", "banque", "mtn", null],
    ["virement", "banque", "banque", "compte"],
    ["virement", "banque", undefined, "compte"],
    ["frais", "mtn", "banque", "compte"],
    ["apport", undefined, "especes", null],
    ["apport", "banque", undefined, "compte"],
    ["toString", "banque", undefined, "compte"],
  ];
  for (const [nature, de, vers, code] of cas)
    expect(verifierMouvementTresorerie({ nature, de, vers, montant: 100_000_000, motif: "x" }, FRANC)).toBe(
      code,
    );
  // The blank reason is refused with a valid amount, but an excessive amount is reported first.
  // The limit of 100,000,000 is in whole units: one more is too much in francs, yet fits easily
  // when it counts hundredths.
  const apport = { nature: "apport", vers: "especes", motif: " " };
  expect(verifierMouvementTresorerie({ ...apport, montant: 1 }, FRANC)).toBe("motif");
  expect(verifierMouvementTresorerie({ ...apport, montant: 100_000_001 }, FRANC)).toBe("montant");
  expect(
    verifierMouvementTresorerie({ ...apport, montant: 100_000_001, motif: "x" }, { decimales: 2 }),
  ).toBeNull();
});
