/*
 * Checks the insurer statement and the prescriptions register through the text of their printed
 * cells. The first test runs from payments, tickets and returns through lignesBordereauTiersPayant
 * to the HTML, so it covers the choice of rows as well as their printing. The second feeds one
 * prescription straight to the page. Both read the result with rangs, which gives one list of
 * texts per table row.
 */
import { expect, it } from "vitest";
import type { Paiement, Retour } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { enMs } from "@/core/settings/fuseaux";
import { jourIso } from "@/core/settings/jours";
import { lignesBordereauTiersPayant } from "@/domain/customers/tiersPayant";
import { htmlBordereauTiersPayant, htmlOrdonnancier, type OrdonnanceInscrite } from "./registresSante";

/** Texts of the cells, row by row. */
const rangs = (html: string) =>
  html
    .split("<tr")
    .slice(1)
    .map((rang) => [...rang.matchAll(/<t[hd][^>]*>(.*?)<\/t[hd]>/g)].map(([, texte]) => texte));

it("bills an insurer for the month, returns deducted", () => {
  // The base follows from the amount at 80%: a share of 800 stands for a purchase of 1000.
  const part = (creeLe: string, montant: number, commandeId = "c1", clientId = "axa") =>
    ({
      creeLe,
      montant,
      clientId,
      mode: "ardoise",
      commandeId,
      tiersPayant: { assure: "Awa <b>", carte: "77", taux: 80, base: montant / 0.8 },
    }) as Paiement;
  const retour = (jour: string, numero: string, champs: Partial<Retour>) => ({
    creeLe: `2024-05-${jour}T10:00:00Z`,
    mode: "avoir" as const,
    clientId: "axa",
    numero,
    ...champs,
  });
  // Douala is one hour ahead of UTC, so the payment of 22:30 still falls on 31 May while that of
  // 23:30 is already in June. Another client's payment and the one from April give no row of their
  // own.
  const lignes = lignesBordereauTiersPayant(
    listesEssai({
      paiements: [
        part("2024-05-31T22:30:00Z", 800),
        part("2024-05-31T23:30:00Z", 99, "c9"),
        part("2024-05-02T10:00:00Z", 5, "c8", "x"),
        part("2024-04-20T10:00:00Z", 400, "avril"),
      ],
      tickets: [{ numero: "P1-7", commandes: ["c0", "c1"], paiements: [] }],
      retours: [
        retour("03", "AV-1", { ticketNumero: "P1-2", montant: 300, commandeId: "oubliee" }),
        retour("04", "AV-2", { ticketNumero: "P1-4", montant: 160, commandeId: "avril" }),
        retour("31", "AV-3", {
          ticketNumero: "P1-7",
          montant: 200,
          commandeId: "c0",
          commandes: ["c0", "c1"],
        }),
      ],
    }),
    "axa",
    "2024-05",
    "Africa/Douala",
  );
  // AV-3 names both orders of ticket P1-7, so its 200 comes off the 800 paid for c1. The other two
  // returns have no payment in May and stand alone as negative rows.
  expect(lignes.map(({ ticket, part: du }) => [ticket, du])).toEqual([
    ["P1-2 · Avoir AV-1", -300],
    ["P1-4 · Avoir AV-2", -160],
    ["P1-7 · Avoir AV-3", 600],
  ]);
  const date = (instant: unknown) => String(instant).slice(8, 10);
  const html = htmlBordereauTiersPayant(
    { etablissement: "Pharmacie", assureur: "AXA", periode: "mai", lignes },
    (n) => `${n} F`,
    date,
  );
  // AV-1 matches no payment, so its insured person, base and rate are blank. AV-2 finds them in
  // the April payment: -160 at 80% is a base of -200. The total is -300 - 160 + 600 = 140.
  expect(rangs(html).slice(1)).toEqual([
    ["03", "P1-2 · Avoir AV-1", "", "", "", "", "", "-300 F"],
    ["04", "P1-4 · Avoir AV-2", "Awa &lt;b&gt;", "77", "", "-200 F", "80 %", "-160 F"],
    ["31", "P1-7 · Avoir AV-3", "Awa &lt;b&gt;", "77", "", "750 F", "80 %", "600 F"],
    ["Total dû (3 ventes)", "140 F"],
  ]);
  expect(html).toContain("Pharmacie → AXA · mai");
});

it("prints the register of prescriptions", () => {
  // An age of 0 must still be printed, and a medicine without a liste must show no brackets.
  const ordonnance = {
    numero: "ORD-00001",
    creeLe: "2024-05-10T10:00:00Z",
    prescripteur: "Dr Mbarga",
    patient: { nom: "Awa", age: 0, telephone: "677" },
    dateOrdonnance: "2024-05-09",
    lignes: [
      { produitId: "a", nom: "Codéine", qte: 2, liste: "liste1" },
      { produitId: "b", nom: "Autre", qte: 1 },
    ],
    pharmacien: "Jules",
  } as Partial<OrdonnanceInscrite> as OrdonnanceInscrite;
  const html = htmlOrdonnancier(
    { etablissement: "P", periode: "mai", ordonnances: [ordonnance] },
    (instant) => jourIso(enMs(instant)),
  );
  expect(rangs(html)[1]).toEqual([
    "ORD-00001",
    "2024-05-10",
    "Dr Mbarga",
    "Awa · 0 ans · 677",
    "2024-05-09",
    "2 × Codéine (Liste I) ; 1 × Autre",
    "Jules",
  ]);
});
