/** An owner reads the books while a till sells, puts an expense right, and hands the month to the accountant. */

import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre, TELEPHONE } from "./outils/page";
import { ouvrirCaisse, scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  // Spreading the stored settings keeps everything but the treasury part, which is replaced whole.
  // It is written before any page opens, so the expense form has "Extras" to offer from the start.
  const reglages = { ...catalogue.lire("parametres:etablissement"), tresorerie: { categories: ["Extras"] } };
  catalogue.ecrire([reglages as never]);
});
afterEach(() => terrain?.fermer());

const onglet = (page: Page, name: string) => page.getByRole("tab", { name }).click();

/**
 * Needs an open till on the sale screen and leaves it ready for another sale, which is why it ends
 * with the button for the next one. The test calls it twice.
 */
async function vendreLait(page: Page): Promise<void> {
  await scanner(page, CODES.lait);
  await bouton(page, /^Encaisser/).click();
  await fenetre(page, "Encaissement")
    .getByRole("button", { name: /^Valider/ })
    .click();
  await bouton(page, "Vente suivante").click();
}

/** The cells of a file of the accountant. */
const lireCsv = (texte: string) =>
  texte
    .replace(/^\ufeff/, "")
    .trim()
    .split("\r\n")
    .map((ligne) => ligne.slice(1, -1).split('";"'));

test("an expense is put right and the accountant gets books that balance, while a till goes on selling", async () => {
  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 20_000);
  await vendreLait(caisse);
  // The office opens after the server has the ticket, so its first figures already include this
  // sale.
  await expect.poll(() => terrain.recus("ticket")).toHaveLength(1);

  const bureau = await terrain.entrer("awa");
  await aller(bureau, "#/comptabilite");
  const chiffres = bureau.getByRole("region", { name: /^Chiffres/ });
  // One tin gives 2 222 F here. The second sale must bring 4 444 F, exactly twice as much.
  await chiffres.getByText("2 222 F", { exact: true }).first().waitFor();
  await bureau.getByText("Cet appareil garde les opérations des 30 derniers jours").waitFor();

  await onglet(bureau, "Entrées et dépenses");
  await bouton(bureau, "Nouvelle dépense").click();
  const depense = fenetre(bureau, "Nouvelle dépense");
  await depense.getByLabel("Montant").fill("5000");
  await depense.getByLabel("Catégorie").selectOption("Extras");
  await depense.getByLabel("Justification", { exact: true }).fill("Renfort du samedi");
  // A double click stands for an impatient hand: it must record one expense, not two.
  await depense.getByRole("button", { name: "Enregistrer" }).dblclick();
  await depense.waitFor({ state: "detached" });
  const journal = bureau.getByRole("grid", { name: "Journal des entrées et dépenses" });
  await journal.getByText("Renfort du samedi").waitFor();
  // The count does not wait for anything, so it follows a wait for the row to appear.
  expect(await journal.getByText("Renfort du samedi").count()).toBe(1);

  await onglet(bureau, "Écritures");
  // The capitals are deliberate: the search has to find "Renfort du samedi" whatever the case. It
  // stays in place while the account is changed, so the grid goes on showing the same expense.
  await bureau.getByPlaceholder("Libellé, pièce, compte, tiers").fill("RENFORT");
  const ecritures = bureau.getByRole("grid", { name: "Écritures" });
  await ecritures.getByText("Charges diverses").waitFor();
  await bouton(bureau, "Comptes des dépenses").click();
  const comptes = fenetre(bureau, "Comptes des dépenses");
  // The expense was recorded before this choice. Its entry must move from "Charges diverses" to
  // the new account without being entered again.
  await comptes.getByLabel("Compte d’Extras").selectOption("661");
  await comptes.getByRole("button", { name: "Enregistrer" }).click();
  await ecritures.getByText("Rémunérations du personnel").waitFor();

  // Who has been reading for a while decides when the figures move.
  await bureau.waitForTimeout(5_000);
  await vendreLait(caisse);
  // New operations do not move the figures under the reader's eyes; this button brings them in.
  // The notice about them must then be gone.
  await bouton(bureau, "Actualiser").click();
  await chiffres.getByText("4 444 F", { exact: true }).first().waitFor();
  expect(await bureau.getByText("De nouvelles opérations sont arrivées").count()).toBe(0);

  await bouton(bureau, "Exporter").first().click();
  // The wait for the download starts before the click. In the other order a quick file could come
  // before anyone listens, and the wait would run out.
  const [fichier] = await Promise.all([
    bureau.waitForEvent("download"),
    bureau.getByRole("menuitem", { name: /^Écritures/ }).click(),
  ]);
  const [entete = [], ...lignes] = lireCsv(await readFile(await fichier.path(), "utf8"));
  // Both sets must hold the same single length: a line with a cell too many or too few would add a
  // second one.
  expect(new Set(lignes.map(({ length }) => length))).toEqual(new Set([entete.length]));
  // Finds the column by its heading, so the sums do not depend on the order of the columns.
  const somme = (colonne: string) =>
    lignes.reduce((total, ligne) => total + Number(ligne[entete.indexOf(colonne)]), 0);
  expect(somme("Debit")).toBe(somme("Credit"));
  // The expense gives two lines, the chosen account 661 and its counterpart 571. This shows that
  // the new account reaches the exported file and not just the screen.
  expect(
    lignes.filter((ligne) => ligne.join().includes("Renfort du samedi")).map((ligne) => ligne[4]),
  ).toEqual(["661", "571"]);
});

test("on a phone the ledger of an account opens over its balance", async () => {
  const telephone = await terrain.entrer("awa", TELEPHONE);
  await aller(telephone, "#/comptabilite?onglet=balance");
  await telephone.getByText("Marchandises", { exact: true }).click();
  const livre = fenetre(telephone, "311 · Marchandises");
  // Nothing is sold in this test: the entry comes from the stock the shop was given in the setup.
  await livre.getByText("Stock de départ").waitFor();
  await livre.getByRole("button", { name: "Fermer" }).last().click();
  await livre.waitFor({ state: "detached" });
  // No address is opened after the ledger closes, so the balance must still be there beneath it.
  await telephone.getByText("Équilibrée").waitFor();
});
