/*
 * Checks the PIN hash against Node's own PBKDF2 with the same salt, rounds and length, then the
 * refusal without `crypto.subtle`, and which codes count as trivial.
 */
import { pbkdf2Sync } from "node:crypto";
import { afterEach, expect, it, vi } from "vitest";
import { depuisHex, enHex, hacherPin, nouveauSel, pinTrivial, verifierPin } from "./codePin";

afterEach(() => vi.unstubAllGlobals());

it("derives the hash that every device and the server derive", async () => {
  const sel = nouveauSel();
  const attendu = pbkdf2Sync(
    "739512",
    new Uint8Array(Buffer.from(sel, "hex")),
    120_000,
    32,
    "sha256",
  ).toString("hex");
  expect(await hacherPin("739512", sel)).toBe(attendu);
  expect(await verifierPin("739512", sel, attendu)).toBe(true);
  expect(await verifierPin("73951", sel, attendu)).toBe(false);
  expect(await verifierPin("739512", nouveauSel(), attendu)).toBe(false);
  expect(enHex(depuisHex("000fff"))).toBe("000fff");
});

it("says why no code can be checked outside a secure context", async () => {
  // `subtle` is left out, while `nouveauSel` still needs `getRandomValues`, bound because it fails
  // without its `crypto` receiver.
  vi.stubGlobal("crypto", { getRandomValues: crypto.getRandomValues.bind(crypto) });
  await expect(hacherPin("739512", nouveauSel())).rejects.toThrow("Connexion non sécurisée");
});

// A run doesn't wrap: after 7, 8, 9 the fourth digit of 789012 would have to be 10. A single digit
// passes as its own run.
it.each([
  ["111111", true],
  ["012345", true],
  ["543210", true],
  ["7", true],
  ["112233", false],
  ["024680", false],
  ["121212", false],
  ["789012", false],
  ["", false],
])("finds %s trivial: %s", (pin, trivial) => expect(pinTrivial(pin)).toBe(trivial));
