import { afterEach, expect, it, vi } from "vitest";
import { notificationsEnCours } from "@/core/device/notifications";
import { enregistrerFichier, nomFichierSur, partageFichiersPossible, partagerFichier } from "./fichiers";
import { brancherPontSortie } from "./hote";

afterEach(() => vi.unstubAllGlobals());

// The last case checks the cut at 200 bytes: "a" takes 1 and each emoji 4, so 49 emojis end at
// byte 197. The 3 bytes left of the fiftieth decode to a replacement character, which is removed.
it.each([
  ["Facture: 12/2026?", undefined, "Facture- 12-2026-.pdf"],
  ["  Devis \t PF-0001 ", "csv", "Devis PF-0001.csv"],
  ['a\\/:*?"<>|b', undefined, "a-b.pdf"],
  ["Chez \u202eAwa\u0007", undefined, "Chez Awa.pdf"],
  [`a${"🎉".repeat(500)}`, "csv", `a${"🎉".repeat(49)}.csv`],
])("names %j so that every system takes it", (nom, extension, attendu) => {
  expect(nomFichierSur(nom, extension)).toBe(attendu);
});

it("tells a share that people gave up from one that failed, and a device that can't share files", async () => {
  const share = vi.fn(async (_: ShareData) => {});
  vi.stubGlobal("navigator", { share });
  // The stub has no `canShare`, so calling it throws, and that must count as no.
  expect(partageFichiersPossible()).toBe(false);
  const partager = () => partagerFichier(new Blob(["x"]), "facture.pdf", "Facture");
  expect(await partager()).toBe(true);
  expect(share.mock.calls[0]?.[0].files?.[0]).toMatchObject({ name: "facture.pdf", type: "application/pdf" });
  share.mockRejectedValueOnce(new DOMException("closed", "AbortError"));
  expect(await partager()).toBe(false);
  share.mockRejectedValueOnce(new DOMException("no", "NotAllowedError"));
  await expect(partager()).rejects.toThrow("no");
});

it("says that a file is kept only when the host kept it", async () => {
  const enregistrer = vi.fn(async (): Promise<string | undefined> => "C:\\Factures\\7.pdf");
  brancherPontSortie(async () => ({ enregistrer }) as never);
  const garder = () => enregistrerFichier(new Blob(["x"]), "7.pdf", "PDF enregistré");
  const titres = () => notificationsEnCours.getState().liste.map(({ titre }) => titre);
  expect([await garder(), titres()]).toEqual([true, ["PDF enregistré"]]);
  notificationsEnCours.setState({ liste: [] });
  // A host that gives no path kept nothing: the result is false, with neither a success notice nor
  // an error.
  enregistrer.mockResolvedValueOnce(undefined);
  expect([await garder(), titres()]).toEqual([false, []]);
  enregistrer.mockRejectedValueOnce(new Error("Disque plein"));
  expect([await garder(), titres()]).toEqual([false, ["Fichier non enregistré"]]);
});
