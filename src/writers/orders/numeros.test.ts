import "@/core/data/navigateurEssai";
import { afterEach, expect, it, vi } from "vitest";

afterEach(() => void vi.unstubAllGlobals());

/** Each window has read its own copy of the key-value storage, as browsers with several processes do. */
async function ouvrirFenetre() {
  const cles = new Map<string, string>();
  vi.resetModules();
  const { prochainNumeroTicket } = await import("./numeros");
  return () => {
    vi.stubGlobal("localStorage", {
      getItem: (cle: string) => cles.get(cle) ?? null,
      setItem: (cle: string, valeur: string) => void cles.set(cle, valeur),
    });
    return prochainNumeroTicket(["DEMO-000007"]);
  };
}

it("two windows of one till sell at once without ever drawing the same number, nor skipping one", async () => {
  const fenetres = [await ouvrirFenetre(), await ouvrirFenetre()];
  const numeros = await Promise.all(Array.from({ length: 40 }, (_, n) => fenetres[n % 2]!()));
  expect(numeros.sort()).toEqual(
    Array.from({ length: 40 }, (_, n) => `DEMO-${String(n + 8).padStart(6, "0")}`),
  );

  // Without storage each goes on after what it knows.
  vi.stubGlobal("indexedDB", undefined);
  const seule = await ouvrirFenetre();
  expect(await Promise.all([seule(), seule()])).toEqual(["DEMO-000008", "DEMO-000009"]);
});
