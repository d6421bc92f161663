import { afterEach, expect, it, vi } from "vitest";
import { nomFichierSur, partageFichiersPossible, partagerFichier } from "./fichiers";

afterEach(() => vi.unstubAllGlobals());

it.each([
  ["Facture: 12/2026?", undefined, "Facture- 12-2026-.pdf"],
  ["  Devis \t PF-0001 ", "csv", "Devis PF-0001.csv"],
  ['a\\/:*?"<>|b', undefined, "a-b.pdf"],
])("names %j so that every system takes it", (nom, extension, attendu) => {
  expect(nomFichierSur(nom, extension)).toBe(attendu);
});

it("tells a share that people gave up from one that failed, and a device that can't share files", async () => {
  const share = vi.fn(async (_: ShareData) => {});
  vi.stubGlobal("navigator", { share });
  expect(partageFichiersPossible()).toBe(false);
  const partager = () => partagerFichier(new Blob(["x"]), "facture.pdf", "Facture");
  expect(await partager()).toBe(true);
  expect(share.mock.calls[0]?.[0].files?.[0]).toMatchObject({ name: "facture.pdf", type: "application/pdf" });
  share.mockRejectedValueOnce(new DOMException("closed", "AbortError"));
  expect(await partager()).toBe(false);
  share.mockRejectedValueOnce(new DOMException("no", "NotAllowedError"));
  await expect(partager()).rejects.toThrow("no");
});
