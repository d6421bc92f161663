/*
 * Checks that sales made around a stock count are taken off exactly once, whether the count is
 * recorded soon or a day later. Before each test, two articles are created and stocked at 20, with
 * a faked date and a device clock that runs late. The tests then move the time forward step by
 * step, and the store is loaded again after each sale or inventory so that the next level read
 * includes it.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { LigneInventaire } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocument, horodatage, nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { majDecalage } from "@/core/device/horloge";
import { stockCourant } from "@/domain/stock/niveaux";
import { enregistrerInventaire } from "@/writers/stock/inventaires";
import { compteAJour, compterArticle, ligneComptee } from "./compterArticle";

appareilNeuf();

/** The device runs an hour and a half late. */
const RETARD = 90 * 60_000;
/**
 * Takes the true time and sets the device behind it: a("10:20") puts the device at 08:50, yet the
 * count is expected to be stamped 10:20.
 */
const a = (heure: string) => vi.setSystemTime(Date.parse(`2027-03-12T${heure}:00Z`) - RETARD);

beforeEach(async () => {
  // Faking Date alone leaves timers real, so awaited work that relies on them can still finish.
  vi.useFakeTimers({ toFake: ["Date"] });
  a("08:00");
  majDecalage("2027-03-12T08:00:00Z", Date.now(), Date.now());
  for (const nom of ["lait", "savon"]) {
    const article = {
      nom,
      famille: "Épicerie",
      unite: "pièce",
      seuil: 0,
      cout: 200,
      bloquer: true,
      actif: true,
    };
    await ecrireDocument(baseCatalogue, { ...article, _id: `article:${nom}`, type: "article" });
  }
  a("08:01");
  await enregistrer(
    ["lait", "savon"].map((nom) => ({ articleId: `article:${nom}`, compte: 20, theorique: 0, cout: 200 })),
  );
});
// Gives the device's own time as the reference, which brings the offset back to nil for whatever
// runs next.
afterEach(() => {
  majDecalage(new Date().toISOString(), Date.now(), Date.now());
  vi.useRealTimers();
});

const enregistrer = async (lignes: LigneInventaire[]) => {
  await enregistrerInventaire({ lignes }, "utilisateur:awa", `inventaire:${nouvelId()}`);
  await charger();
};
const niveau = (nom: string) => stockCourant(donneesLocales.getState()).get(`article:${nom}`)?.quantite;

async function vendre(nom: string, quantite: number) {
  const conso = [{ articleId: `article:${nom}`, quantite }];
  await ecrireDocument(baseOperations, {
    _id: tirerId("ligne"),
    type: "ligne",
    qte: quantite,
    conso,
  } as never);
  await charger();
}

test("what is sold during a count comes off it once, and is no shrinkage", async () => {
  a("10:00");
  const ouvertLe = horodatage();
  const savon = stockCourant(donneesLocales.getState()).get("article:savon")!;
  a("10:10");
  await vendre("lait", 2);
  await vendre("savon", 3);
  a("10:20");
  const lait = compterArticle("article:lait", 18)!;
  expect(lait).toMatchObject({ theorique: 18, compteLe: "2027-03-12T10:20:00.000Z" });
  a("10:25");
  await vendre("lait", 1);
  a("10:30");
  // Milk: 18 counted at 10:20, less 1 sold at 10:25, makes 17. Soap: 20 taken as of 10:00, less 3
  // sold at 10:10, makes 17 as well.
  await enregistrer([lait, ligneComptee(savon, savon.quantite, ouvertLe)]);
  expect([niveau("lait"), niveau("savon")]).toEqual([17, 17]);
});

test("a count left open for more than a day still takes off what was sold since", async () => {
  a("08:10");
  const lait = compterArticle("article:lait", 15)!;
  a("08:20");
  await vendre("lait", 4);
  vi.setSystemTime(Date.now() + 26 * 3_600_000);
  // The level has gone from 20 to 16 since the count, so bringing it up to this moment gives 15 +
  // 16 - 20 = 11.
  await enregistrer([compteAJour(lait)]);
  expect(niveau("lait")).toBe(11);
});
