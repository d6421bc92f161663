/*
 * Exercises the limit on wrong codes and the search for an approver. Fake timers place each try at
 * a chosen second, and `nouvellePage` sets up the storage a test starts from. Importing the module
 * again after `vi.resetModules` stands for a reload or a second window, since its memory is new
 * while the storage stays.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { hacherPin } from "@/core/device/codePin";
import { nouvellePage } from "@/core/device/pageEssai";
import { trouverApprobateur } from "./trouverApprobateur";

const DEPART = Date.UTC(2025, 2, 10, 12);
/**
 * Moves the clock to a number of seconds after `DEPART`, forwards or back.
 */
const a = (secondes: number) => vi.setSystemTime(DEPART + secondes * 1000);

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * A check that answers "wrong", so the try stays counted.
 */
const faux = async () => false;

test("five wrong codes within two minutes stop the next tries, and a reload changes nothing", async () => {
  a(0);
  nouvellePage({});
  const page = await import("./limiteCodesIncorrects");
  // Four wrong tries stay below the limit of five; the right code after each one takes back only
  // its own try.
  for (const instant of [0, 10, 20, 30]) {
    a(instant);
    await page.essayerCode(faux);
    expect(await page.essayerCode(async () => "right")).toBe("right");
    expect(page.limiteCodesIncorrects()).toBe(0);
  }
  a(40);
  await page.essayerCode(faux);

  // The same storage, and modules that start afresh.
  vi.resetModules();
  const rechargee = await import("./limiteCodesIncorrects");
  const refus = (minutes: number) => `Trop de codes incorrects : réessayez dans ${minutes} min.`;
  a(50);
  // The oldest try, at 0 s, leaves the window after 120 s: at 50 s, 70 s remain, which the message
  // rounds up to 2 minutes.
  expect(rechargee.limiteCodesIncorrects()).toBe(70_000);
  await expect(rechargee.essayerCode(faux)).rejects.toThrow(refus(2));
  a(61);
  await expect(rechargee.essayerCode(faux)).rejects.toThrow(refus(1));
  a(121);
  // At 121 s the try at 0 s no longer counts, so this one is let through as the fifth. The oldest
  // is now the one at 10 s, which leaves 120 - 111 = 9 s.
  await rechargee.essayerCode(faux);
  expect(rechargee.limiteCodesIncorrects()).toBe(9_000);
});

test("codes tried all at once in several windows, or left before the answer, are no more than five", async () => {
  a(0);
  nouvellePage({});
  const fenetres = [await import("./limiteCodesIncorrects")];
  vi.resetModules();
  fenetres.push(await import("./limiteCodesIncorrects"));
  // Never settles, so no try is taken back: 20 are started across the two windows, and 5 reach the
  // check.
  const verifier = vi.fn(() => new Promise<boolean>(() => {}));
  for (let n = 0; n < 10; n++) for (const { essayerCode } of fenetres) essayerCode(verifier).catch(() => {});
  expect(verifier).toHaveBeenCalledTimes(5);

  // A cashier has ten tries of their own: neither a colleague's nor a manager's count.
  const { essayerCode, serrureDe } = fenetres[0]!;
  // Each cashier has a separate key with a limit of 10, so the 5 calls so far become 5 + 2 × 10 =
  // 25.
  for (const _id of ["utilisateur:mireille", "utilisateur:idriss"] as const)
    for (let n = 0; n < 20; n++)
      essayerCode(verifier, serrureDe(documentEssai<Utilisateur>({ _id, role: "caissier" }))).catch(() => {});
  expect(verifier).toHaveBeenCalledTimes(25);
});

test("a clock set back takes no try away, and locks nobody out for longer", async () => {
  a(86_400);
  nouvellePage({});
  const { essayerCode, limiteCodesIncorrects } = await import("./limiteCodesIncorrects");
  for (let n = 0; n < 5; n++) await essayerCode(faux);
  // The stored tries now lie a day ahead. They are brought back to this instant and saved, so the
  // wait starts at 120 s and then runs down; without the saving it would start over at each
  // reading.
  a(0);
  expect(limiteCodesIncorrects()).toBe(120_000);
  a(60);
  expect(limiteCodesIncorrects()).toBe(60_000);
  a(121);
  expect(limiteCodesIncorrects()).toBe(0);
});

test("neither damaged storage nor a device without storage locks the till or opens it", async () => {
  a(0);
  // Text that isn't valid JSON, a value that isn't a list, and a list whose entry isn't a number:
  // each counts as no tries.
  for (const stocke of ["{", "null", '["x"]']) {
    nouvellePage({ mavek_codes_incorrects: stocke });
    const { limiteCodesIncorrects } = await import("./limiteCodesIncorrects");
    expect(limiteCodesIncorrects(), stocke).toBe(0);
  }
  nouvellePage({});
  const refuser = () => {
    throw new Error("no storage");
  };
  // With every storage call throwing, the count has to come from the module's own memory.
  vi.stubGlobal("localStorage", { getItem: refuser, setItem: refuser, removeItem: refuser });
  const { essayerCode, limiteCodesIncorrects } = await import("./limiteCodesIncorrects");
  for (let n = 0; n < 5; n++) await essayerCode(faux);
  expect(limiteCodesIncorrects()).toBe(120_000);
});

test("the first active owner or manager whose code it is approves", async () => {
  vi.useRealTimers();
  const membre = async (nom: string, role: string, pin: string, actif = true) =>
    ({ _id: nom, role, actif, sel: "0a0b", pinHash: await hacherPin(pin, "0a0b") }) as Utilisateur;
  // The order matters: "ancienne" shares a code with "grace" but is inactive, "paul" comes before
  // "marc" with the same code, and "awa" has a matching code without the role.
  const equipe = await Promise.all([
    membre("ancienne", "proprietaire", "1111", false),
    membre("paul", "proprietaire", "2580"),
    membre("grace", "gerant", "1111"),
    membre("marc", "gerant", "2580"),
    membre("awa", "caissier", "9999"),
  ]);
  expect((await trouverApprobateur(equipe, "2580"))?._id).toBe("paul");
  expect((await trouverApprobateur(equipe, "1111"))?._id).toBe("grace");
  expect(await trouverApprobateur(equipe, "9999")).toBeUndefined();
});
