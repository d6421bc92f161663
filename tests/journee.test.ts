/*
 * Plays one shop evening in browser pages against a test server: two tills open, sell, take back
 * an item and close, then the manager and the owner close the accounts of the day. The helpers
 * sell and close through the screen, and the scenario compares the figures shown there with
 * amounts that follow from its sales. `terrain`, opened afresh before a test, tells what the
 * server has received, and the polls on it hold back a step until another device's work has
 * arrived. The steps build on one another, so a changed price or sale moves the later totals.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre, ligneBilan, TELEPHONE } from "./outils/page";
import { ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
// The optional call covers a set-up that failed before `terrain` was given a value.
afterEach(() => terrain?.fermer());

/** `payer`: how, when it isn't in cash. */
async function vendre(page: Page, codes: readonly string[], payer?: (paiement: Locator) => Promise<void>) {
  // The confirming button has two possible names because a sale on account goes to the slate
  // instead of being validated. Waiting for the heading makes sure that the sale is recorded
  // before a following call scans again.
  await aller(page, "#/vente");
  await scanner(page, ...codes);
  await bouton(page, /^Encaisser/).click();
  const paiement = fenetre(page, "Encaissement");
  await payer?.(paiement);
  await paiement.getByRole("button", { name: /^(Valider|Mettre sur l'ardoise)/ }).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  await bouton(page, "Vente suivante").click();
}

async function parMtn(paiement: Locator) {
  // The amount isn't touched, so the whole sale goes to MTN: 2 650 F for one milk, the balance
  // declared when the till that holds the accounts is closed.
  await paiement.getByRole("radio", { name: "Mobile Money" }).click();
  await paiement.getByText("Référence reçue").click();
  await paiement.getByText("MTN MoMo").click();
  await paiement.getByLabel(/^Référence/).fill("7781234");
}

async function surArdoise(paiement: Locator) {
  // Nothing is collected here: the 3 000 F of this sale count in the sales and not in the takings.
  await paiement.getByRole("radio", { name: "Ardoise" }).click();
  await paiement.getByRole("option", { name: /Paul Essomba/ }).click();
}

/** Counts and closes the till that shows; gives what it took. */
async function fermerCaisse(page: Page, especes: number, soldes: Record<string, number> = {}, note = "") {
  // `soldes` maps the label of an account to its counted balance, and stays empty for a till that
  // holds none. Closing takes two presses, and the total is read once the heading says that the
  // till is closed.
  await page.getByLabel("Espèces comptées").fill(String(especes));
  for (const [compte, solde] of Object.entries(soldes)) await page.getByLabel(compte).fill(String(solde));
  await page.getByLabel(/^Note pour la comptabilité/).fill(note);
  await bouton(page, "Clôturer et imprimer").click();
  await bouton(page, "Confirmer la clôture").click();
  await page.getByRole("heading", { name: "Caisse clôturée" }).waitFor();
  return ligneBilan(page, "Total encaissé").innerText();
}

/** The amount beside a label of the strip of figures. */
const chiffre = async (page: Page, libelle: string) => {
  const cartes = page
    .getByRole("region", { name: /^Chiffres/ })
    .first()
    .locator("> div > *");
  const texte = await cartes.filter({ hasText: libelle }).first().innerText();
  // `\s` also covers the no-break spaces of a formatted amount, so the result compares with a
  // plain "10 950 F". The pattern can take a space before the digits, hence the trim. A text
  // without an amount gives undefined, and the polls try again.
  return /[\d ]+ F/.exec(texte.replace(/\s+/g, " "))?.[0].trim();
};

// Milk costs 2 650 F and soap 350 F. The first till sells 2 × 2 650 + 350 = 5 650 F in cash; the
// second sells 2 650 F by MTN and 3 000 F on the slate, then refunds 350 F. Sales are 5 650 + 2
// 650 + 3 000 − 350 = 10 950 F, and takings, without the slate, 7 950 F.
test("an evening on two tills, one of them offline for a while, ends with the same figures everywhere", async () => {
  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 20_000);
  // It then holds the Mobile Money accounts.
  await expect.poll(() => terrain.recus("session")).toHaveLength(1);
  const comptoir = await terrain.entrer("awa");
  await aller(comptoir, "#/vente");
  await ouvrirCaisse(comptoir, 10_000);

  await caisse.context().setOffline(true);
  await vendre(caisse, [CODES.lait, CODES.lait]);
  await vendre(caisse, [CODES.savon]);
  await vendre(comptoir, [CODES.lait], parMtn);
  await vendre(comptoir, [CODES.lait, CODES.savon], surArdoise);
  await caisse.context().setOffline(false);
  // Two tickets per till: those sold offline arrive after the reconnection, hence the longer
  // timeout.
  await expect.poll(() => terrain.recus("ticket"), { timeout: 20_000 }).toHaveLength(4);

  // What the other till sold comes back.
  await aller(comptoir, "#/vente");
  await bouton(comptoir, "Retour d’articles").click();
  await fenetre(comptoir, "Retour d’articles").getByRole("button", { name: /350 F/ }).first().click();
  const retour = fenetre(comptoir, /^Retour sur le ticket/);
  await retour.getByRole("button", { name: "Rendre un Savon de ménage de plus" }).click();
  await retour.getByRole("button", { name: "Article défectueux" }).click();
  await retour.getByRole("button", { name: "Confirmer" }).click();
  await comptoir.getByText("Retour remboursé").waitFor();

  await aller(comptoir, "#/caisse");
  // The count is exact: 10 000 F at opening less the 350 F refunded. The 2 300 F are the 2 650 F
  // by MTN less that refund.
  expect(await fermerCaisse(comptoir, 9_650)).toBe("2 300 F");

  // Mireille went home: the manager closes her till on a phone, and does the rest.
  await expect.poll(() => terrain.recus("fermeture")).toHaveLength(1);
  const telephone = await terrain.entrer("joel", TELEPHONE);
  await aller(telephone, "#/comptabilite?onglet=journees");
  await telephone.getByRole("button", { name: /^Aujourd’hui/ }).click();
  await telephone.getByRole("link", { name: /^Fermer la caisse de Mireille/ }).click();
  // The MTN money came in at the other till but is declared with this one, which holds the
  // accounts. The cash is 650 F short: 20 000 + 5 650 = 25 650 F expected, 25 000 F counted.
  const soldes = { "MTN Mobile Money": 2_650, "Orange Money": 0 };
  expect(await fermerCaisse(telephone, 25_000, soldes, "Un billet de trop rendu")).toBe("5 650 F");
  await expect.poll(() => terrain.recus("fermeture")).toHaveLength(2);
  await aller(telephone, "#/rapports");
  await telephone.getByRole("main").getByText("10 950 F").first().waitFor();
  // Each step leads to the next one that misses.
  await aller(telephone, "#/comptabilite?onglet=journees");
  await telephone.getByRole("link", { name: "Clôturer la journée" }).click();
  await bouton(telephone, /^Clôturer et imprimer/).click();
  const rapport = telephone.getByRole("row").filter({ hasText: "Journée du" });
  await rapport.getByText("10 950 F").waitFor();

  await telephone.getByRole("link", { name: "Clôturer les comptes du jour" }).click();
  // The dots accept whatever space the format puts inside an amount.
  await telephone
    .getByText(/ventes et règlements 5.650.F, sorties 0.F · Retours remboursés en espèces −.350.F/)
    .waitFor();
  await bouton(telephone, "Clôturer les comptes du jour").click();
  await telephone.getByText("Justifiez chaque écart pour clôturer.").waitFor();
  // Locked, or left by mistake, the page comes back as it was.
  await bouton(telephone, "Note de Mireille").click();
  // The reason isn't chosen again after this reload, so the final closing also proves that it was
  // kept.
  await telephone.reload();
  await seConnecter(telephone, "joel");
  await aller(telephone, "#/comptabilite?onglet=journees");
  await telephone.getByText("Entrées et sorties justifiées").waitFor();
  await bouton(telephone, "Ajouter").click();
  const mouvement = fenetre(telephone, "Entrée ou sortie justifiée");
  await mouvement.getByLabel("Montant").fill("25000");
  await bouton(telephone, "Enregistrer").click();
  // The refusal leaves the window open with its amount, so the reason is the one field left to
  // fill.
  await mouvement.getByText("Dites pourquoi cet argent a bougé.").waitFor();
  await mouvement.getByLabel("Justification", { exact: true }).fill("Recette portée à la banque");
  await bouton(telephone, "Enregistrer").dblclick();
  await telephone.getByText("Virement de fonds · Espèces (caisse, coffre) → Banque").waitFor();
  expect(await telephone.getByText("Recette portée à la banque").count()).toBe(1);

  // The owner, whose device is out of touch, does the same.
  await aller(comptoir, "#/comptabilite?onglet=journees");
  await bouton(comptoir, "Erreur de rendu de monnaie").click();
  await comptoir.context().setOffline(true);
  // Both devices close the same day without knowing of each other. Neither closing may be lost:
  // once back in touch, each device mentions the other's, and the phone shows both reasons.
  for (const page of [telephone, comptoir]) {
    await bouton(page, "Clôturer les comptes du jour").click();
    await bouton(page, "Clôturer définitivement").dblclick();
    await bouton(page, "Imprimer la fiche de clôture").waitFor();
  }
  await comptoir.context().setOffline(false);
  for (const page of [telephone, comptoir])
    await page.getByText("Journée clôturée aussi sur").waitFor({ timeout: 30_000 });
  await expect.poll(() => chiffre(telephone, "Ventes")).toBe("10 950 F");
  await expect.poll(() => chiffre(telephone, "Encaissé")).toBe("7 950 F");
  for (const motif of ["Un billet de trop rendu", "Erreur de rendu de monnaie"])
    await telephone.getByRole("main").getByText(motif).first().waitFor();

  await aller(telephone, "#/soiree");
  await telephone.getByRole("heading", { name: "Rapport de clôture" }).waitFor();
  await expect.poll(() => chiffre(telephone, "Ventes")).toBe("10 950 F");
  await expect.poll(() => chiffre(telephone, "Encaissé")).toBe("7 950 F");
  await aller(telephone, "#/tableau");
  await telephone.getByRole("heading", { name: "Tableau de bord" }).waitFor();
  await expect.poll(() => chiffre(telephone, "Ventes")).toBe("10 950 F");
});
