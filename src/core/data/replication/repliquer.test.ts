/*
 * Puts the continuous copy through a network that fails, cuts the feed halfway or never answers,
 * and checks that it starts again and leaves nothing behind. The first test counts restarts of
 * hand-made copies under fake time. The other two copy between the local database and a server
 * started in the test, with a stubbed `fetch` that spoils one request. They stop the copy before
 * the server, so that it doesn't take the shutdown for another failure.
 */
import "../navigateurEssai";
import { EventEmitter } from "node:events";
import { afterEach, expect, it, vi } from "vitest";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur } from "../../../../server/serveur";
import { baseOperations, ouvrirBases } from "../bases";
import { baseDistante } from "./baseDistante";
import { repliquerEnContinu } from "./repliquer";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it("goes on as soon as the network is back, however long it was away", async () => {
  vi.useFakeTimers();
  const copies: EventEmitter[] = [];
  // Has only what `repliquerEnContinu` needs of a copy: listeners and `cancel`. Each start adds
  // one, so the length of `copies` counts the starts.
  const coupee = () => {
    const copie = Object.assign(new EventEmitter(), { cancel: () => {} });
    copies.push(copie);
    return copie;
  };
  const arreter = repliquerEnContinu({ replicate: { to: coupee } } as never, baseOperations, {}, () => {});
  const echouer = () => copies.at(-1)?.emit("error", new TypeError("Failed to fetch"));
  // Seven failures after the first start make eight copies, so the pause between tries stays
  // within 40 seconds.
  for (let essai = 1; essai < 8; essai++) {
    echouer();
    await vi.advanceTimersByTimeAsync(40_000);
    expect(copies).toHaveLength(essai + 1);
  }
  echouer();
  // The pause now outlasts five seconds, so a ninth copy within 1.3 seconds of `online` can be put
  // down to that event.
  await vi.advanceTimersByTimeAsync(5_000);
  expect(copies).toHaveLength(8);
  dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(1_300);
  expect(copies).toHaveLength(9);
  // One that works is left alone.
  dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(copies).toHaveLength(9);
  arreter();
});

it("pulls everything when the feed is cut while earlier changes are still being fetched", async () => {
  const serveur = await demarrerServeur();
  const id = serveur.plateforme.etat.etablissements[0]!.id;
  enregistrerPoste({
    api: serveur.adresse,
    ...serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse),
  } as never);
  const documents = Array.from({ length: 60 }, (_, n) => ({ _id: `ligne:${n}`, _rev: "1-a", type: "ligne" }));
  serveur.plateforme.operations(id).recevoir(documents);
  ouvrirBases();

  const reseau = fetch;
  let pages = 0;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) => {
    // Only requests for changes are counted: the third fails, the later ones go through.
    if (adresse.includes("_changes") && ++pages === 3) throw new TypeError("Failed to fetch");
    // Slow documents keep earlier batches under way when the feed fails; otherwise they might
    // already be written by then.
    if (adresse.includes("_bulk_get")) await new Promise((suite) => setTimeout(suite, 100));
    return reseau(adresse, options);
  });
  const etats: string[] = [];
  const distante = baseDistante(`${id}_operations`);
  const arreter = repliquerEnContinu(distante, baseOperations, { batch_size: 10 }, (etat) =>
    etats.push(etat),
  );
  await expect.poll(async () => (await baseOperations.info()).doc_count).toBe(60);
  // Without this, the test would also pass if the cut had never happened.
  expect(etats).toContain("coupee");
  await expect.poll(() => etats.at(-1)).toBe("en-cours");
  arreter();
  await serveur.arreter();
});

it.each(["_revs_diff", "_bulk_docs", "jeton"])(
  "sends what is left when a network that vanished without a word never answers %s",
  async (muette) => {
    const serveur = await demarrerServeur();
    const id = serveur.plateforme.etat.etablissements[0]!.id;
    // Each case needs its own databases and device record, so the modules are imported afresh, all
    // after this reset.
    vi.resetModules();
    const poste = await import("@/core/device/poste");
    poste.enregistrerPoste({
      api: serveur.adresse,
      ...serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse),
    } as never);
    const bases = await import("../bases");
    bases.ouvrirBases();
    const _id = `ligne:${muette}`;
    await bases.baseOperations.put({ _id });

    // Intervals and `performance` stay real, so the 15-minute silence watch can't be what saves
    // the copy.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const reseau = fetch;
    let perdues = 0;
    vi.stubGlobal("fetch", (adresse: string, options: RequestInit) => {
      // The first matching request sees 0 and hangs until its signal aborts it; later ones see 1
      // or more and pass.
      if (!adresse.includes(muette) || perdues++) return reseau(adresse, options);
      return new Promise((_, echouer) => {
        options.signal?.addEventListener("abort", () => echouer(options.signal?.reason));
      });
    });
    const { baseDistante: ouvrir } = await import("./baseDistante");
    const { repliquerEnContinu: repliquer } = await import("./repliquer");
    const arreter = repliquer(bases.baseOperations, ouvrir(`${id}_operations`), {}, () => {});
    const recus = async () => {
      await vi.advanceTimersByTimeAsync(5_000);
      return serveur.plateforme.operations(id).ids();
    };
    await expect.poll(recus).toContain(_id);
    arreter();
    await serveur.arreter();
  },
);
