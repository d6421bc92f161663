/*
 * Follows one customer's debt on two devices at once, the owner's phone and a till. The phone
 * creates the customer and leaves her card open; the till sells on credit, takes a part back and
 * prints the statement. The debt goes from 5 300 F to 3 300 F, and both devices must show it
 * without a reload of the phone. The steps depend on one another and must keep their order.
 */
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
});
afterEach(() => terrain?.fermer());

/**
 * Looks inside the main region alone, so that rows of a dialog open above the list do not match.
 */
const rangee = (page: Page, nom: string) => page.getByRole("main").getByRole("row").filter({ hasText: nom });

/** What the screen of a link would receive. */
const texteDe = async (page: Page, libelle: string) => {
  // For a path like "/237677123456" the slice leaves the bare number, and searchParams decodes the
  // message. A link without an address makes the URL constructor throw, which fails the test
  // there.
  const adresse = new URL((await page.getByRole("link", { name: libelle }).getAttribute("href")) ?? "");
  return `${adresse.pathname.slice(1)}: ${adresse.searchParams.get("text")}`;
};

test("a shop sells on credit, reminds, takes a repayment and prints the account, till and clients agreeing", async () => {
  const caisse = await terrain.entrer("awa");
  const patron = await terrain.entrer("joel", TELEPHONE);

  // The owner grants credit on the phone.
  await aller(patron, "#/clients");
  await bouton(patron, "Nouveau client").first().click();
  const formulaire = patron.getByRole("dialog");
  await formulaire.getByLabel("Nom", { exact: true }).fill("Fatou Sali");
  // Typed as people say it, with spaces and no country code; the reminder link must carry
  // 237677123456.
  await formulaire.getByLabel("Téléphone").fill("6 77 12 34 56");
  await bouton(patron, "10 000 F").click();
  await bouton(patron, "Enregistrer").click();
  // This locator is looked up anew at each use, so it also serves at the end, after the till has
  // changed the debt.
  const fiche = fenetre(patron, "Fatou Sali");
  await fiche.getByText("Aucune ardoise pour l'instant").waitFor();

  // The till sells two tins of milk on her tab.
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 5_000);
  // Two tins at 2 650 F make 5 300 F, which stays below the 10 000 F chosen on the phone.
  await scanner(caisse, CODES.lait, CODES.lait);
  await bouton(caisse, "Encaisser 5 300 F").click();
  await caisse.getByRole("radio", { name: "Ardoise" }).click();
  await caisse.getByRole("option", { name: /Fatou Sali/ }).click();
  await bouton(caisse, /^Mettre sur l'ardoise/).click();
  await caisse.getByRole("heading", { name: "Vente encaissée" }).waitFor();

  // The card that was left open on the phone tells it, with the reminder ready.
  expect(await texteDe(patron, "Relancer par WhatsApp")).toMatch(
    /^237677123456: Bonjour Fatou Sali,\nVotre ardoise chez Épicerie du Marché s'élève à 5 300 F/,
  );

  // She brings 2,000 F.
  await aller(caisse, "#/clients");
  await caisse.getByRole("tab", { name: /^Doivent/ }).click();
  await rangee(caisse, "Fatou Sali").getByText("5 300 F").waitFor();
  await rangee(caisse, "Fatou Sali").click();
  await bouton(caisse, "Encaisser un règlement").click();
  const reglement = fenetre(caisse, "Encaisser un règlement");
  await reglement.getByRole("textbox").first().fill("2000");
  await reglement
    .getByRole("button", { name: /^Encaisser/ })
    .last()
    .click();
  await reglement.waitFor({ state: "detached" });
  await caisse.getByText("reste dû 3 300 F", { exact: false }).waitFor();

  await bouton(caisse, "Imprimer le relevé").click();
  // The statement is drawn in a frame placed directly under the body. Waiting for "attached" is
  // enough, as a frame made for printing need not be visible.
  const releve = caisse.frameLocator("body > iframe");
  await releve.getByText("RESTE DÛ").waitFor({ state: "attached" });
  // Collapsing white space turns line breaks and non-breaking spaces into plain ones. Without it
  // the dots of the pattern would stop at the end of a line.
  expect((await releve.locator("body").innerText()).replace(/\s+/g, " ")).toMatch(
    /5 300 F.*-2 000 F.*RESTE DÛ 3 300 F/,
  );

  // Nobody has touched the phone since the sale, so the 3 300 F must have reached the open card by
  // itself.
  await fiche.getByText("3 300 F").first().waitFor();
});
