/*
 * Follows the opening of a bale through a failed write, a retry and a late closing, then reads
 * back what was stored. The end of the earlier bale must keep its first figures throughout.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { FinBalle } from "@/core/data/documents/stock";
import { journal, lire, panneEcriture } from "../baseEssai";
import { cloturerBalle, ouvrirBalle } from "./inventaires";

appareilNeuf();

test("a new bale closes the one before it in the same write, and never itself", async () => {
  const parId = "utilisateur:awa";
  const champs = { nom: "Jeans", categorieId: "categorie:jeans", cout: 50_000 };
  const avant = { balle: { _id: "balle:1", numero: "B-001" }, ca: 60_000, pieces: 40 } as const;
  const id = "balle:2";
  panneEcriture("Disque plein", "balle_fin", true);
  const ouvrir = (precedente: Parameters<typeof cloturerBalle>[0]) =>
    ouvrirBalle({ ...champs, numero: "B-002" }, parId, id, precedente);
  await expect(ouvrir(avant)).rejects.toThrow("Disque plein");
  // On the retry the new bale is already the category's current one, so it is given as its own
  // predecessor and must not be closed.
  await ouvrir({ balle: { _id: id, numero: "B-002" }, ca: 0, pieces: 0 });
  // Closing again with a turnover of 0 must not replace the 60,000 recorded first.
  await cloturerBalle({ ...avant, ca: 0 }, parId);

  expect(await lire("balle")).toHaveLength(1);
  expect((await lire<FinBalle>("balle_fin")).map(({ balleId, ca }) => [balleId, ca])).toEqual([
    ["balle:1", 60_000],
  ]);
  expect((await journal())[0]).toMatch(/^balle.cloture \| B-001 · 40 pièces · 60.000/);
});
