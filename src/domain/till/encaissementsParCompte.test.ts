/*
 * Runs small invented days through the attribution of money to the accounts that a till follows,
 * then through the cash-up of those accounts. Two tills share one set of lists, so that a payment
 * recorded by one can count for the other that holds the phone. Smaller lists cover money that
 * doesn't name its account. The last test feeds the attributed sums into the cash-up lines, and
 * those lines into the totals per channel.
 */
import { describe, expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import {
  encaissementsParCanal,
  encaissementsParCompte,
  lignesComptesSession,
  recusFermeture,
} from "./encaissementsParCompte";

/**
 * Holdings are compared as text, which follows time only while all instants share this one UTC
 * format.
 */
const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;
const moyens = moyensPaiement(undefined);

describe("accounts followed by their balance", () => {
  const payer = (sessionId: string, heure: string, montant: number) => ({
    sessionId,
    mode: "momo" as const,
    operateur: "mtn",
    montant,
    creeLe: a(heure),
  });
  // Only A opens with a balance for mtn, so it holds that phone from 08:00 until its closing at
  // 12:00; B sells through it without holding it.
  const donnees = listesEssai({
    sessions: [
      { _id: "A", creeLe: a("08:00"), fondInitial: 0, momoDepart: { mtn: 10000 } },
      { _id: "B", creeLe: a("08:30"), fondInitial: 0 },
    ],
    fermetures: [{ sessionId: "A", creeLe: a("12:00") }],
    paiements: [
      payer("A", "09:00", 3000),
      payer("B", "10:00", 2500),
      payer("B", "12:00", 40),
      payer("B", "13:00", 700),
      { sessionId: "A", mode: "especes", montant: 5 },
    ],
    retours: [{ ...payer("A", "11:00", 500) }],
    // From the phone, while the first till holds it, and once nobody does.
    reglementsFournisseurs: [{ mode: "momo", montant: 9, creeLe: a("11:00") }],
    mouvementsTresorerie: [
      { de: "mtn", vers: "banque", montant: 2000, le: a("11:30") },
      { de: "mtn", vers: "banque", montant: 700, le: a("12:30") },
    ],
  });

  it("count for the till that holds them, wherever the payment was taken", () => {
    // 3000 + 2500 + 40 received, less 500 refunded, 9 to the supplier and 2000 to the bank. The 40
    // taken at 12:00 sharp still counts, as the end of a holding is included.
    expect(encaissementsParCanal(donnees, "A", moyens)).toEqual({ mtn: 3031 });
    // At 13:00 nobody holds the phone, so the sale stays with the till that recorded it. The
    // transfer of 12:30 names no till and is left out.
    expect(encaissementsParCanal(donnees, "B", moyens)).toEqual({ mtn: 700 });
  });

  it("pay a supplier from the phone that was told, and from none by guess", () => {
    const sessions = [{ _id: "A", creeLe: a("08:00"), fondInitial: 0, momoDepart: { mtn: 0, orange: 0 } }];
    const payer = (operateur?: "orange") =>
      encaissementsParCanal(
        listesEssai({
          sessions,
          reglementsFournisseurs: [{ mode: "momo", operateur, montant: 9, creeLe: a("11:00") }],
        }),
        "A",
        moyens,
      );
    expect(payer("orange")).toEqual({ orange: -9 });
    // With two phones held, a supplier payment that says Mobile Money alone is put on neither.
    expect(payer()).toEqual({});
  });

  it("hold the tabs and the refunds of the one wallet that there is, which say Mobile Money alone", () => {
    const wave = { id: "m-wave", nom: "Wave", mode: "momo", actif: true } as const;
    const autre = { ...wave, id: "m-autre", nom: "Autre" };
    const passe = { sessionId: "A", mode: "momo", creeLe: a("09:00") } as const;
    const listes = (soldesDepart: Record<string, number>) =>
      listesEssai({
        sessions: [{ _id: "A", creeLe: a("08:00"), fondInitial: 0, soldesDepart }],
        paiements: [{ ...passe, moyen: "m-wave", montant: 9_000 }],
        reglements: [{ ...passe, montant: 1_000 }],
        retours: [{ ...passe, montant: 400 }],
      });
    const simple = { id: "momo", mode: "momo", actif: true } as const;
    // The sale names its wallet, so 9000 is certain. The tab and the refund add 1000 - 400 only in
    // the first case, where one held account has the plain channel, since mtn is a channel of its
    // own. A second wallet makes the choice ambiguous, and a held plain account takes them itself.
    const cas = [
      [[wave, simple], { mtn: 0, "m-wave": 0 }, 9_600],
      [[wave, autre], { "m-wave": 0, "m-autre": 0 }, 9_000],
      [[wave, simple], { "m-wave": 0, momo: 0 }, 9_000],
    ] as const;
    for (const [proposes, soldes, montant] of cas)
      expect(encaissementsParCompte(listes(soldes), "A", proposes).get("m-wave")).toMatchObject({ montant });
  });

  it("hold the tab that was paid by a request to their operator, beside a plain Mobile Money", () => {
    const moyensMz = [
      { id: "momo", mode: "momo", actif: true },
      { id: "m-pesa", mode: "momo", operateur: "mpesa", actif: true },
    ] as const;
    // Both accounts are held, and the operator of the request is looked up before the plain
    // account is considered; in the other order the tab would land on "momo".
    const listes = listesEssai({
      sessions: [{ _id: "A", creeLe: a("08:00"), fondInitial: 0, soldesDepart: { momo: 0, "m-pesa": 0 } }],
      reglements: [
        {
          sessionId: "A",
          mode: "momo",
          momo: { demande: "d", operateur: "mpesa", telephone: "" },
          montant: 1_000,
          creeLe: a("09:00"),
        },
      ],
    });
    expect([...encaissementsParCompte(listes, "A", moyensMz).keys()]).toEqual(["m-pesa"]);
  });

  it("are cashed up with their fees, and tell what was received", () => {
    const [session] = donnees.sessions;
    if (!session) throw new Error("no session");
    const encaissements = encaissementsParCompte(donnees, "A", moyens);
    // Fees count on 5540 received, and 1 % of it gives 55. Movements are then 3031 - 55 = 2976,
    // and the balance expected is 12976.
    const lignes = lignesComptesSession(session, { encaissements, clotures: { mtn: 12926 } }, moyens, {
      momo: 1,
    });
    expect(lignes).toEqual([
      {
        cle: "mtn",
        libelle: "MTN Mobile Money",
        canal: "mtn",
        ouverture: 10000,
        // On all that was taken: what is refunded doesn't bring its fee back.
        frais: 55,
        mouvements: 2976,
        attendu: 12976,
        cloture: 12926,
        ecart: -50,
      },
    ]);
    // The fee is added back to what the balance shows: 12926 - 10000 + 55.
    expect(recusFermeture(lignes, encaissements)).toEqual({ momo: { mtn: 2981 } });
    const sansSaisie = lignesComptesSession(session, { encaissements, clotures: {} }, moyens, { momo: 1 });
    // Without a balance entered, the expected one stands in and gives 3031. The unfollowed "m-2"
    // adds its 70 because mtn already has a line; the card has none and is left out.
    const autres = new Map([
      ...encaissements,
      ["m-2", { montant: 70, recu: 70, canal: "mtn" as const }],
      ["carte", { montant: 9, recu: 9, canal: "carte" as const }],
    ]);
    expect(recusFermeture(sansSaisie, autres)).toEqual({ momo: { mtn: 3101 } });
  });
});
