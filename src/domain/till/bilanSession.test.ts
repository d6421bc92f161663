import { describe, expect, it } from "vitest";
import type { Session } from "@/core/data/documents/caisse";
import { listesEssai } from "@/core/data/listesEssai";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import {
  bilanSession,
  encaissementsParCanal,
  encaissementsParCompte,
  lignesComptesSession,
  recusFermeture,
  sessionOuverte,
  verifierMouvementCaisse,
} from "./bilanSession";
import { coupuresMonnaie, suitSoldesTelephones, totalComptage } from "./comptageTiroir";

const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;
const moyens = moyensPaiement(undefined);

it("sums up a session: what came in, what the drawer should hold, the gap", () => {
  const dans = (champs: object) => ({ sessionId: "s", ...champs });
  const donnees = listesEssai({
    sessions: [{ _id: "s", caissierId: "awa", creeLe: a("08:00"), fondInitial: 10000 }],
    paiements: [
      dans({ mode: "especes", montant: 8000 }),
      dans({ mode: "carte", montant: 5000 }),
      dans({ mode: "ardoise", montant: 700 }),
      dans({ mode: "ardoise", montant: 300, prepaye: true }),
      { sessionId: "autre", mode: "especes", montant: 9999 },
    ],
    reglements: [dans({ mode: "especes", montant: 2000 })],
    retours: [
      dans({ mode: "especes", montant: 1000 }),
      dans({ mode: "carte", montant: 400 }),
      { mode: "avoir", montant: 50 },
    ],
    mouvementsCaisse: [
      dans({ sens: "sortie", montant: 500, creeLe: a("12:00") }),
      dans({ sens: "entree", montant: 1500, creeLe: a("09:00") }),
    ],
  });
  const [session] = donnees.sessions;
  if (!session) throw new Error("no session");
  const ouvert = bilanSession(donnees, session, a("09:30"));
  expect(ouvert).toMatchObject({
    modes: { especes: 10000, carte: 5000, momo: 0 },
    nombres: { especes: 2, carte: 1 },
    encaisse: 13600,
    nbRetours: 2,
    ventesEspeces: 8000,
    reglements: 2000,
    ardoises: 700,
    nbArdoises: 1,
    prepayes: 300,
    attendues: 20000,
    fin: a("09:30"),
    dureeMinutes: 90,
  });
  expect(ouvert.mouvements.map(({ sens }) => sens)).toEqual(["entree", "sortie"]);
  expect(ouvert).not.toHaveProperty("ecart");
  expect(sessionOuverte(donnees, "awa")).toBe(session);

  const { fermetures } = listesEssai({
    fermetures: [{ sessionId: "s", creeLe: a("18:00"), especesComptees: 19500 }],
  });
  const fermee = { ...donnees, fermetures };
  expect(bilanSession(fermee, session)).toMatchObject({ comptees: 19500, ecart: -500, dureeMinutes: 600 });
  expect(sessionOuverte(fermee, "awa")).toBeUndefined();
});

describe("accounts followed by their balance", () => {
  const payer = (sessionId: string, heure: string, montant: number) => ({
    sessionId,
    mode: "momo" as const,
    operateur: "mtn",
    montant,
    creeLe: a(heure),
  });
  const donnees = listesEssai({
    sessions: [
      { _id: "A", creeLe: a("08:00"), fondInitial: 0, momoDepart: { mtn: 10000 } },
      { _id: "B", creeLe: a("08:30"), fondInitial: 0 },
    ],
    fermetures: [{ sessionId: "A", creeLe: a("12:00") }],
    paiements: [
      payer("A", "09:00", 3000),
      payer("B", "10:00", 2500),
      payer("B", "13:00", 700),
      { sessionId: "A", mode: "especes", montant: 5 },
    ],
    retours: [{ ...payer("A", "11:00", 500) }],
  });

  it("count for the till that holds them, wherever the payment was taken", () => {
    expect(encaissementsParCanal(donnees, "A", moyens)).toEqual({ mtn: 5000 });
    expect(encaissementsParCanal(donnees, "B", moyens)).toEqual({ mtn: 700 });
  });

  it("are cashed up with their fees, and tell what was received", () => {
    const [session] = donnees.sessions;
    if (!session) throw new Error("no session");
    const encaissements = encaissementsParCompte(donnees, "A", moyens);
    const lignes = lignesComptesSession(session, encaissements, { mtn: 14900 }, moyens, { momo: 1 });
    expect(lignes).toEqual([
      {
        cle: "mtn",
        libelle: "MTN Mobile Money",
        canal: "mtn",
        ouverture: 10000,
        encaisse: 5000,
        frais: 50,
        mouvements: 4950,
        attendu: 14950,
        cloture: 14900,
        ecart: -50,
      },
    ]);
    expect(recusFermeture(lignes, encaissements)).toEqual({ momo: { mtn: 4950 } });
    const sansSaisie = lignesComptesSession(session, encaissements, {}, moyens, { momo: 1 });
    const autres = new Map([
      ...encaissements,
      ["m-2", { montant: 70, canal: "mtn" as const }],
      ["carte", { montant: 9, canal: "carte" as const }],
    ]);
    expect(recusFermeture(sansSaisie, autres)).toEqual({ momo: { mtn: 5070 } });
  });
});

it("refuses cash movements that can't be", () => {
  const cas: ["entree" | "sortie", number, ReturnType<typeof verifierMouvementCaisse>][] = [
    ["sortie", 0, "montant"],
    ["entree", 1.5, "montant"],
    ["entree", 10_000_001, "trop"],
    ["entree", 10_000_000, null],
    ["sortie", 501, "tiroir"],
    ["sortie", 500, null],
  ];
  for (const [sens, montant, code] of cas) expect(verifierMouvementCaisse(sens, montant, 500)).toBe(code);
});

it("adds up a count by notes and coins", () => {
  const coupures = coupuresMonnaie();
  expect(coupures).toHaveLength(11);
  expect(
    totalComptage(coupures, { "billet-1000": 2.7, "piece-100": -3, "piece-500": 1, "billet-500": 1 }),
  ).toBe(3000);
  const sessions: Partial<Session>[] = [{}, { momoDepart: {} }, { momoDepart: { mtn: 0 } }];
  expect(sessions.map((session) => suitSoldesTelephones(session))).toEqual([false, false, true]);
});
