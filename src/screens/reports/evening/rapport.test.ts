/*
 * Checks how one day's closing report is turned into screen sections and export rows, with every
 * expected amount worked out from a single small set of data. The report is built once, when the
 * module loads, and the three tests only read it. They go through the section builders and the row
 * export, so a change in the domain report or in the wording can break them too. The import
 * without a name runs for its side effects, before the modules listed after it.
 */
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import type { LigneRapport } from "./CarteRapport";
import { rangeesRapport } from "./exporterRapport";
import { sectionEncaissements, sectionMobile, sectionsRapport } from "./sectionsRapport";

const vente = { sessionId: "s1", commandeId: "c1", caissierId: "utilisateur:awa" };
const rapport = rapportClotureJour(
  listesEssai({
    utilisateurs: [{ _id: "utilisateur:awa", nom: "Awa" }],
    sessions: [{ _id: "s1", caissierId: "utilisateur:awa", fondInitial: 1_000 }],
    fermetures: [{ sessionId: "s1", especesComptees: 1_100 }],
    lignes: [
      { _id: "l1", produitId: "whisky", nom: "Whisky", prix: 20_000, qte: 1 },
      { produitId: "coca", nom: "Coca", prix: 500, qte: 2, diluant: true, parentId: "l1" },
    ],
    paiements: [
      { ...vente, mode: "momo", operateur: "mtn", montant: 15_000, reference: "R1" },
      { ...vente, mode: "ardoise", clientId: "z", montant: 5_000 },
    ] as never,
    retours: [
      { ...vente, mode: "momo", operateur: "mtn", montant: 2_000, parId: "utilisateur:awa", lignes: [] },
    ],
    mouvementsCaisse: [
      { sessionId: "s1", sens: "entree", nature: "appoint", montant: 2_000, motif: "Monnaie" },
      { sessionId: "s1", sens: "sortie", nature: "depot", montant: 1_500, motif: "Coffre" },
      { sessionId: "s1", sens: "sortie", nature: "depense", montant: 300, motif: "Glace" },
    ],
    mouvements: [
      {
        nature: "perte",
        motif: "casse",
        parId: "utilisateur:awa",
        lignes: [{ articleId: "verre", quantite: 3 }],
      },
    ],
  }),
  "2025",
  "2026",
  reglagesEtablissement(),
);

/**
 * Keeps the three fields the tests compare, so icons, colours and times can change freely. The
 * empty default lets an absent `sommes` be read as no lines.
 */
const lire = (lignes: readonly LigneRapport[] = []) =>
  lignes.map(({ titre, detail, montant }) => [titre, detail, montant]);

it("tells what came in on phones, payment by payment or day by day, refunds below 0", () => {
  const jour = sectionMobile(rapport, false);
  expect(lire(jour.lignes).map(([, detail, montant]) => [detail, montant])).toEqual([
    ["MTN Mobile Money · R1 · Awa", 15_000],
    ["MTN Mobile Money · Awa", -2_000],
  ]);
  // The wording of the refund comes from its nature and its minus sign from the report; the title
  // is tested apart from the amounts above.
  expect(jour.lignes[1]?.titre).toContain("remboursé");
  expect(lire(jour.sommes)).toEqual([["MTN Mobile Money", undefined, 13_000]]);
  expect(lire(sectionMobile(rapport, true).lignes)).toEqual([
    ["lun. 10 mars", "MTN 13\u00a0000\u00a0F", 13_000],
  ]);
});

it("tells the cash that the drawers of a day should hold, and what those of a month brought", () => {
  const especes = (mensuel: boolean) =>
    sectionEncaissements(rapport, mensuel).sommes?.map(({ titre, montant }) => [titre, montant]);
  // Expected: 1,000 float + 2,000 change - 1,500 deposit - 300 expense = 1,200; 1,100 counted
  // leaves -100. For the month, the float, the change and the deposit don't count: 0 - 300 - 100 =
  // -400.
  expect(especes(false)).toEqual([
    ["Espèces attendues dans les tiroirs", 1_200],
    ["Écart de caisse · Awa", -100],
  ]);
  // No cash sale: an expense, and what is missing.
  expect(especes(true)).toEqual([
    ["Écart de caisse · Awa", -100],
    ["Espèces rapportées", -400],
  ]);
});

it("keeps what losses cost from those who may not see it, on the screen and in the file", () => {
  const perte = (valeurs?: number[]) => ({
    ecran: sectionsRapport(rapport, valeurs).find(({ titre }) => titre === "Avaries et pertes"),
    fichier: rangeesRapport(rapport, valeurs).find(([rubrique]) => rubrique === "Avaries"),
  });
  // One loss, so one value: costs are matched to losses by position. Calling without an argument
  // is the case of somebody who may not see them.
  const [vue, cachee] = [perte([900]), perte()];
  expect([vue.ecran?.sousTitre, vue.ecran?.lignes[0]?.montant, vue.fichier?.[4]]).toEqual([
    "900\u00a0F au prix d’achat",
    900,
    900,
  ]);
  // At the hour of the establishment, not of the server.
  expect(vue.fichier?.[1]).toBe("10/03/2025 12:00");
  // The loss itself is still listed. Only its cost goes: undefined on the screen, an empty cell in
  // the file.
  expect([cachee.ecran?.sousTitre, cachee.ecran?.lignes[0]?.montant, cachee.fichier?.[4]]).toEqual([
    undefined,
    undefined,
    "",
  ]);
});
