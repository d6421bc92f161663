/*
 * Checks the figures of one till, its opening and closing, and the limits on a cash movement. The
 * same documents are summed up twice, before and after a closing is added, because the gap exists
 * only once the drawer has been counted. Amounts are whole numbers in the smallest unit of the
 * currency.
 */
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { bilanSession, sessionOuverte, verifierMouvementCaisse } from "./bilanSession";

const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;

it("sums up a session: what came in, what the drawer should hold, the gap", () => {
  const dans = (champs: object) => ({ sessionId: "s", ...champs });
  // The payment of session "autre" must not leak in, and the movements are listed latest first so
  // that the sort is really tested.
  const donnees = listesEssai({
    sessions: [{ _id: "s", caissierId: "utilisateur:awa", creeLe: a("08:00"), fondInitial: 10000 }],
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
  const ouvert = bilanSession(donnees, session);
  // The drawer should hold 10000 of float + 10000 of cash received - 1000 refunded + 1500 in - 500
  // out = 20000. Tabs stay out of `encaisse`: 15000 received - 1400 refunded = 13600.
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
  });
  expect(ouvert.mouvements.map(({ sens }) => sens)).toEqual(["entree", "sortie"]);
  expect(ouvert).not.toHaveProperty("ecart");
  expect(sessionOuverte(donnees, "utilisateur:awa")).toBe(session);

  const { fermetures } = listesEssai({
    fermetures: [{ sessionId: "s", creeLe: a("18:00"), especesComptees: 19500 }],
  });
  const fermee = { ...donnees, fermetures };
  // 19500 counted - 20000 expected = -500.
  expect(bilanSession(fermee, session)).toMatchObject({ comptees: 19500, ecart: -500 });
  expect(sessionOuverte(fermee, "utilisateur:awa")).toBeUndefined();
});

it("refuses amounts that no cash movement has", () => {
  // The maximum itself is accepted; one unit more is refused.
  const cas: [number, ReturnType<typeof verifierMouvementCaisse>][] = [
    [0, "montant"],
    [1.5, "montant"],
    [10_000_001, "trop"],
    [10_000_000, null],
  ];
  for (const [montant, code] of cas) expect(verifierMouvementCaisse(montant, { decimales: 0 })).toBe(code);
  // A million kwanzas, in hundredths.
  expect(verifierMouvementCaisse(100_000_000, { decimales: 2 })).toBeNull();
});
