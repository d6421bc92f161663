/*
 * Runs two copies of the printing module against one fake lock manager, as two windows of a
 * browser would, and checks from a shared trace that their jobs never overlap.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/** Exclusive locks by name, in the order asked, as windows of one browser share them. */
function verrous() {
  const derniers = new Map<string, Promise<unknown>>();
  const request = async (nom: string, { signal }: { signal: AbortSignal }, tenir: () => Promise<void>) => {
    const precedent = derniers.get(nom);
    const abandon = new Promise<never>((_, echouer) => {
      signal.addEventListener("abort", () => echouer(signal.reason));
    });
    // The first caller has no predecessor and starts at once. A later one waits for its turn or
    // fails when its signal aborts.
    const tenu = Promise.race([precedent, abandon]).then(tenir);
    // Includes the predecessor, so that a caller who gives up doesn't let the next one overtake
    // the current holder.
    derniers.set(nom, Promise.all([precedent, tenu.catch(() => {})]));
    return tenu;
  };
  return { request };
}

const ouvrirFenetre = async () => {
  // A fresh module has its own map of held devices and its own channel.
  vi.resetModules();
  return (await import("./imprimerSeul")).imprimerSeul;
};

beforeEach(() => vi.stubGlobal("navigator", { locks: verrous() }));
afterEach(() => vi.unstubAllGlobals());

test("jobs for one printer take turns, whether they come from one window or from two", async () => {
  const papier: string[] = [];
  const travail = (nom: string) => ({
    imprimer: async () => {
      papier.push(`${nom} (`);
      await new Promise((suite) => setTimeout(suite, 20));
      papier.push(`) ${nom}`);
    },
    fermer: async () => papier.push("closed"),
    arret: AbortSignal.timeout(3_000),
  });
  const premiere = await ouvrirFenetre();
  const seconde = await ouvrirFenetre();
  // Two printer records of a window may stand for one device, each with a queue of its own.
  await Promise.all([premiere("usb", travail("receipt")), premiere("usb", travail("slip"))]);
  await seconde("usb", travail("other"));
  expect(papier.filter((trace) => trace !== "closed")).toEqual(
    ["receipt", "slip", "other"].flatMap((nom) => [`${nom} (`, `) ${nom}`]),
  );
  // The first window must close the device before the second prints.
  expect(papier.slice(-3)).toEqual(["closed", "other (", ") other"]);
});
