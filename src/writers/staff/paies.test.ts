/*
 * Tests that salaries and advances stay right when an answer is lost, a payslip is cancelled or
 * two devices act without hearing from each other. The tests write through `./paies`, then check
 * the stored documents, the journal or the month that `paiesDuMois` works out. Where two devices
 * take part, they first share the payslip, then act apart, and the result is read only after
 * replication. The devices are emptied after each test, so that fixed keys such as "1" can serve
 * again.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { LignePaie, Paie, ReglementPaie } from "@/core/data/documents/personnel";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { avancesARetenir } from "@/domain/staff/avances";
import { paiesDuMois } from "@/domain/staff/paies";
import { journal, lire, panneEcriture } from "../baseEssai";
import { classerEvinces } from "../evinces";
import {
  annulerAvanceSalaire,
  annulerPaie,
  enregistrerAvanceSalaire,
  enregistrerPaie,
  verserSalaire,
} from "./paies";

const AWA = { id: "employe:awa", nom: "Awa" };
const GERANT = "utilisateur:joel" as const;
/**
 * The double cast lets the tests give just the fields that matter to them: 150,000 net for June
 * 2026.
 */
const ligne = { employeId: AWA.id, mois: "2026-06", net: 150_000 } as Partial<LignePaie> as LignePaie;
const caisse = { sessionId: "session:1", valideParId: GERANT };

afterEach(viderAppareils);

/**
 * Loads the store for the device that is open, so it comes after `ouvrirAppareil`. Some tests call
 * it for the loading alone, since the writers check against the loaded lists.
 */
async function magasin() {
  await charger();
  return donneesLocales.getState();
}

/** The month of Awa as this device knows it. */
const duMois = async () => paiesDuMois(await magasin(), "2026-06").get(AWA.id);

test("a salary paid in cash leaves the drawer once, also when the answer was lost", async () => {
  ouvrirAppareil("caisse");
  const paie = await enregistrerPaie(ligne, "Awa", GERANT, "1");
  const verser = () => verserSalaire(paie, "Awa", { mode: "especes", caisse }, GERANT);
  // The first press fails for the user although its payment is stored. The second must recognise
  // that payment and stop, which leaves one payment, one movement and one journal line for each.
  panneEcriture("Réponse perdue", "paie_reglement", true);
  await expect(verser()).rejects.toThrow("perdue");
  await verser();
  expect(await lire<ReglementPaie>("paie_reglement")).toMatchObject([
    { montant: 150_000, mode: "especes", mouvementCaisseId: `mouvement_caisse:${paie._id}` },
  ]);
  expect(await lire<MouvementCaisse>("mouvement_caisse")).toMatchObject([
    {
      _id: `mouvement_caisse:${paie._id}`,
      categorie: "Salaires",
      nature: "depense",
      motif: "Salaire 2026-06 · Awa",
    },
  ]);
  expect((await journal()).map((texte) => texte.split(" | ")[0])).toEqual([
    "personnel.paie",
    "caisse.sortie",
    "personnel.reglement",
  ]);
  // Once the month has a payment, its payslip can't be cancelled any more.
  await expect(annulerPaie(paie, "Awa", GERANT)).rejects.toThrow("déjà été versé");
});

test("a salary already paid otherwise, or no longer validated, doesn't empty the drawer", async () => {
  ouvrirAppareil("caisse");
  // The refused attempts below all ask for cash, so that the empty list of movements at the end
  // proves that none of them reached the drawer.
  const enCaisse = (paie: Paie) => verserSalaire(paie, "Awa", { mode: "especes", caisse }, GERANT);
  const paie = await enregistrerPaie(ligne, "Awa", GERANT, "1");
  await annulerPaie(paie, "Awa", GERANT);
  // The cancelled payslip has no payment, so the month counts as unpaid and it is the check on
  // cancellations that refuses.
  await expect(enCaisse(paie)).rejects.toThrow("plus validée");
  const seconde = await enregistrerPaie(ligne, "Awa", GERANT, "2");
  await verserSalaire(seconde, "Awa", { mode: "momo", reference: " MP1 " }, GERANT);
  // Cash differs from the transfer already stored for this payslip, so this isn't taken for a
  // second press.
  await expect(enCaisse(seconde)).rejects.toThrow("déjà été versé");
  // The window of a third payslip of the month, opened before.
  const troisieme = await enregistrerPaie(ligne, "Awa", GERANT, "3");
  // This payslip has no payment of its own: the refusal comes from the month, which the second one
  // already paid.
  await expect(enCaisse(troisieme)).rejects.toThrow("déjà été versé");
  const nulle = await enregistrerPaie({ ...ligne, mois: "2026-07", net: 0 }, "Awa", GERANT, "4");
  await expect(enCaisse(nulle)).rejects.toThrow("Rien à verser");
  expect(await lire("mouvement_caisse")).toEqual([]);
  expect(await lire("paie_reglement")).toMatchObject([{ reference: "MP1" }]);
});

// The last column is how many payments must remain. Two references, or two modes, are two real
// payments; the same mode with the same reference is one payment noted twice.
test.each([
  ["two transfers", { mode: "momo", reference: "MP1" }, { mode: "momo", reference: "MP2" }, 2],
  ["a transfer and cash", { mode: "virement" }, { mode: "especes", caisse }, 2],
  [
    "one transfer that two people noted",
    { mode: "momo", reference: "MP1" },
    { mode: "momo", reference: "MP1" },
    1,
  ],
] as const)("of a salary that two devices paid stays %s", async (_, premier, second, versements) => {
  ouvrirAppareil("caisse");
  const paie = await enregistrerPaie(ligne, "Awa", GERANT, "1");
  await repliquerAppareils();
  for (const [appareil, versement] of [
    ["caisse", premier],
    ["terrasse", second],
  ] as const) {
    // No replication happens between the two turns, so neither device knows of the other's
    // payment. Both use the same id, built from the payslip's, and therefore collide when they
    // replicate; `classerEvinces` then runs on each device before the count.
    ouvrirAppareil(appareil);
    await magasin();
    await verserSalaire(paie, "Awa", versement, GERANT);
  }
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    await classerEvinces();
  }
  await repliquerAppareils();
  expect((await duMois())?.versements).toHaveLength(versements);
});

test("what two devices out of touch did with one month stays true on both", async () => {
  ouvrirAppareil("caisse");
  const paie = await enregistrerPaie(ligne, "Awa", GERANT, "1");
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    await magasin();
    // Each device pays from its own till session, so these are two separate cash-outs and both
    // must still count.
    const sienne = { sessionId: `session:${appareil}`, valideParId: GERANT };
    await verserSalaire(paie, "Awa", { mode: "especes", caisse: sienne }, GERANT);
  }
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    await magasin();
    await classerEvinces();
  }
  await repliquerAppareils();
  expect((await duMois())?.versements).toHaveLength(2);

  ouvrirAppareil("terrasse");
  const annulee = await enregistrerPaie({ ...ligne, mois: "2026-07" }, "Awa", GERANT, "2");
  await repliquerAppareils();
  ouvrirAppareil("terrasse");
  // One device cancels while the other, which hasn't heard of it, pays. The payment prevails: July
  // still shows the payslip, with its transfer.
  await annulerPaie(annulee, "Awa", GERANT);
  ouvrirAppareil("caisse");
  await magasin();
  await verserSalaire(annulee, "Awa", { mode: "virement" }, GERANT);
  await repliquerAppareils();
  const juillet = paiesDuMois(await magasin(), "2026-07").get(AWA.id);
  expect(juillet).toMatchObject({ paie: { _id: annulee._id }, versements: [{ mode: "virement" }] });
});

test("an advance that a payslip took can't be taken back, until that payslip is", async () => {
  ouvrirAppareil("caisse");
  const avance = await enregistrerAvanceSalaire(
    { montant: 20_000, mode: "momo", reference: "", motif: " Loyer " },
    AWA,
    GERANT,
    "avance_salaire:1",
  );
  expect(avance).toMatchObject({ motif: "Loyer" });
  // An empty reference is left out of the document rather than stored as an empty string.
  expect(avance).not.toHaveProperty("reference");
  const avancesRetenues = [{ id: avance._id, montant: 20_000 }];
  const paie = await enregistrerPaie({ ...ligne, avancesRetenues }, "Awa", GERANT, "1");
  await expect(annulerAvanceSalaire(avance, AWA, GERANT)).rejects.toThrow("déjà retenu");
  await annulerPaie(paie, "Awa", GERANT);
  await annulerAvanceSalaire(avance, AWA, GERANT);
  // The second cancellation passes without an error and adds nothing: the journal's last two lines
  // are still the payslip's cancellation and a single one for the advance.
  await annulerAvanceSalaire(avance, AWA, GERANT);
  // The month lies far ahead, so that the date of the advance can't be what keeps it off the list.
  expect(avancesARetenir(await magasin(), AWA.id, "2099-01", "UTC")).toEqual([]);
  expect((await journal()).slice(-2)).toEqual([
    expect.stringMatching(/^personnel.paie_annulation \| Awa · 2026-06 · 150.000 F$/),
    expect.stringMatching(/^personnel.avance_annulation \| Awa · 20.000 F$/),
  ]);
});
