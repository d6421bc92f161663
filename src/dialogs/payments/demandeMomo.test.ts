/*
 * Checks the Mobile Money requests and the way they are followed until they end, first on a
 * demonstration device, then on a paired one with a simulated network. Each test calls `page` with
 * the stored keys that make the device one or the other, and receives the modules loaded on that
 * page. Time is faked, so tests move the clock themselves to reach each reading. `suivre` collects
 * what a payment panel would be told.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { nouvellePage, POSTE_ESSAI, reseau } from "@/core/device/pageEssai";
import type { DemandeMomo } from "./demandeMomo";

const DEMO = { mavek_mode: "demo" };
const APPAIRE = { mavek_poste: JSON.stringify(POSTE_ESSAI) };

/**
 * The storage is set up before the modules are imported, so they start with these keys. It is
 * returned as well, so that a test can open a second page on what the first one left.
 */
async function page(cles: Record<string, string>) {
  const stockage = nouvellePage(cles);
  return { stockage, ...(await import("./demandeMomo")), ...(await import("./suivreDemande")) };
}

// The database goes on by itself.
const toFake = ["Date", "performance", "setInterval", "clearInterval", "setTimeout", "clearTimeout"] as const;
beforeEach(() => vi.useFakeTimers({ now: Date.UTC(2025, 2, 10, 12), toFake: [...toFake] }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Follows a request and tells all that its panel would hear. */
function suivre({ suivreDemande }: Awaited<ReturnType<typeof page>>, demande: DemandeMomo) {
  // Lists rather than last values, so that an end told twice would show.
  const lectures: [number, boolean][] = [];
  const fins: DemandeMomo[] = [];
  const arreter = suivreDemande(demande, {
    surLecture: (secondes, perdue) => lectures.push([secondes, perdue]),
    surFin: (fin) => fins.push(fin),
  });
  return { lectures, fins, arreter };
}

describe("without a server", () => {
  // The last digit of the number picks the outcome. With a reading every 2 500 ms, a request that
  // settles after 3 000 ms is still waiting at the first and ends at the second, at 5 000. The
  // unanswered one still waits at exactly 60 000, so it ends at the next reading, 62 500.
  test.each([
    ["677 11 22 33", 5_000, { statut: "reussi", transaction: expect.stringMatching(/^DEMO\d{1,10}$/) }],
    ["677 11 22 30", 5_000, { statut: "echoue", motif: "Paiement refusé par le client." }],
    ["677 11 22 39", 62_500, { statut: "echoue", motif: "Délai dépassé : le client n’a pas répondu." }],
  ])("the number %s ends after %i ms", async (telephone, fin, attendu) => {
    const mavek = await page(DEMO);
    expect(await mavek.configurationMomo()).toMatchObject({ actif: true, simulation: true });
    const champs = { montant: 5_000, telephone, operateur: "mtn", parId: "utilisateur:u1" } as const;
    const demande = await mavek.demanderPaiementMomo(champs);
    expect(demande).toMatchObject({ statut: "en_attente", telephone: expect.stringMatching(/^237677/) });
    const { fins } = suivre(mavek, demande);
    // Stopping one millisecond short, then adding it, pins the end to that very reading.
    await vi.advanceTimersByTimeAsync(fin - 1);
    expect(fins).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(fins).toEqual([expect.objectContaining(attendu)]);
    // Another minute shows that the end isn't told again.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(fins).toHaveLength(1);
  });

  test("a device that is neither paired nor a demonstration has none", async () => {
    expect(await (await page({})).configurationMomo()).toEqual({ actif: false });
  });
});

describe("a paired device", () => {
  // The slash in the id is there to check that it is encoded in the address.
  const demande: DemandeMomo = {
    id: "a/1",
    statut: "en_attente",
    operateur: "mtn",
    telephone: "237677112233",
    montant: 5_000,
    transaction: null,
    motif: null,
  };
  // The reply to calls that don't concern Mobile Money: the device needs a token before its
  // requests.
  const jeton = { jeton: "j", expire: "2026-01-01T00:00:00.000Z", expireDans: 3600 };

  test("keeps the last configuration while the server is out of reach", async () => {
    const mavek = await page(APPAIRE);
    // Read at each call, so the test can cut and restore the network without installing it again.
    let coupe = true;
    reseau(({ adresse }) => {
      if (coupe) throw new Error("cut");
      return adresse.endsWith("/momo/config") ? { actif: true, operateurs: ["mtn"] } : jeton;
    });
    // Nothing was ever received on this page, so there is no earlier configuration to fall back
    // on.
    expect(await mavek.configurationMomo()).toEqual({ actif: false });
    coupe = false;
    expect(await mavek.configurationMomo()).toMatchObject({ actif: true });
    coupe = true;
    expect(await mavek.configurationMomo()).toMatchObject({ actif: true, operateurs: ["mtn"] });
  });

  test("asks the customer once, whatever happens between the press and the answer", async () => {
    const champs = { montant: 5_000, telephone: "677", operateur: "mtn", parId: "utilisateur:u1" } as const;
    let mavek = await page(APPAIRE);
    // The idempotency key of each Mobile Money call, in order. Token calls return before this list
    // is filled and don't shift the positions.
    const actes: (string | undefined)[] = [];
    const demander = (reponse: () => unknown, change = {}) => {
      reseau(({ adresse, entetes }) => {
        if (!adresse.includes("/momo/")) return jeton;
        actes.push(entetes["Idempotency-Key"]);
        return reponse();
      });
      return mavek.demanderPour("commande:1", "paiement:1", { ...champs, ...change });
    };
    const coupe = () => {
      throw new Error("cut");
    };
    // After a cut, nobody knows whether the request reached the customer. The error says so, and
    // the request stays stored for the next try.
    await expect(demander(coupe)).rejects.toThrow("il ne paiera qu’une fois");
    // The power went too.
    mavek = await page(Object.fromEntries(mavek.stockage));
    // Read from the storage that the first page left, since nothing in memory survived.
    expect(mavek.demandeRetenue("commande:1")).toMatchObject({ telephone: "677", documentId: "paiement:1" });
    await expect(demander(coupe, { montant: 4_000 })).rejects.toThrow("il ne paiera qu’une fois");
    // A gateway that gives up proves nothing about the server behind it, so this counts as no
    // answer, not as a refusal.
    const tropTard = () => new Response("<h1>Gateway timeout</h1>", { status: 504 });
    await expect(demander(tropTard)).rejects.toThrow("il ne paiera qu’une fois");
    expect(await demander(() => demande)).toEqual(demande);
    // The stored request now holds the server's answer, which is what makes the next press use a
    // new key.
    expect(mavek.demandeRetenue("commande:1")?.demande).toEqual(demande);
    // Once answered, the next press is another request.
    const refus = { erreur: "numero", message: "Numéro inconnu." };
    // A refusal from the server itself is a definite answer: its message reaches the cashier and
    // the stored request is dropped.
    await expect(demander(() => Response.json(refus, { status: 400 }))).rejects.toThrow("Numéro inconnu.");
    expect(mavek.demandeRetenue("commande:1")).toBeUndefined();
    const [premier, autreMontant, tardive, encore, suivante] = actes;
    // The late try and the answered one repeat the first request, across the reload and the 504,
    // and so must carry its key.
    expect([tardive, encore]).toEqual([premier, premier]);
    expect(new Set([premier, autreMontant, suivante]).size).toBe(3);
  });

  test("reads through a cut network until the customer has paid, and tells it once", async () => {
    const mavek = await page(APPAIRE);
    // One entry per reading: still waiting, network cut, an answer without a state, then paid. The
    // last entry stays in the list and serves any further reading.
    const reponses: (object | undefined)[] = [demande, undefined, {}, { ...demande, statut: "reussi" }];
    const adresses: string[] = [];
    reseau(({ adresse }) => {
      if (!adresse.includes("/momo/")) return jeton;
      adresses.push(adresse);
      const reponse = reponses.length > 1 ? reponses.shift() : reponses[0];
      if (!reponse) throw new Error("cut");
      return reponse;
    });
    const { fins, lectures } = suivre(mavek, demande);
    await vi.advanceTimersByTimeAsync(5_100);
    // At 5 100 ms two readings have been made, and the second met the cut: 5 seconds, connection
    // lost.
    expect(lectures.at(-1)).toEqual([5, true]);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(fins).toEqual([expect.objectContaining({ statut: "reussi" })]);
    // The lost connection is no longer reported once a proper answer has come.
    expect(lectures.at(-1)?.[1]).toBe(false);
    expect(adresses[0]).toBe("https://serveur.test/v1/momo/demandes/a%2F1");
  });

  test("an answer that ends the request at once counts; one that comes after the panel closed doesn't", async () => {
    const mavek = await page(APPAIRE);
    // One reply holds the fields of both the token and the request, so it suits either call.
    reseau(() => ({ ...demande, ...jeton, statut: "reussi" }));
    const immediate = suivre(mavek, { ...demande, statut: "reussi" });
    const fermee = suivre(mavek, demande);
    await vi.advanceTimersByTimeAsync(2_500 - 1);
    // This request was already paid when following began, so its end is told before the first
    // reading is due.
    expect(immediate.fins).toHaveLength(1);
    // The synchronous advance starts the reading without waiting for its answer. Stopping right
    // after leaves that answer to arrive on a closed panel, where it must not be told.
    vi.advanceTimersByTime(1);
    fermee.arreter();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(fermee.fins).toEqual([]);
  });

  test("forgets the request of one bill alone", async () => {
    const mavek = await page(APPAIRE);
    reseau(({ adresse }) => (adresse.includes("/momo/") ? demande : jeton));
    const champs = { montant: 5_000, telephone: "677", operateur: "mtn", parId: "utilisateur:u1" } as const;
    await mavek.demanderPour("commande:1", "paiement:1", champs);
    await mavek.demanderPour("client:2", "reglement:2", champs);
    // All requests share one stored record, which is written again whole; the other entry has to
    // survive that.
    mavek.oublierDemande("commande:1");
    expect(mavek.demandeRetenue("commande:1")).toBeUndefined();
    expect(mavek.demandeRetenue("client:2")).toMatchObject({ demande, documentId: "reglement:2" });
  });
});
