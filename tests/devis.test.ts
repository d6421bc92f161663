/*
 * Follows one quote through two people and two devices: Mireille writes it on a phone and sells
 * it, Joel bills it and delivers it. The steps build on each other, and the amounts are carried
 * from the quote to the ticket that the server receives. Two interruptions are played on the way,
 * a reload before the quote is saved and a loss of power after a delivery note is. Both must
 * neither lose what was typed nor record it twice.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Livraison, Ticket } from "@/core/data/documents/ventes";
import { CLES_TRAVAIL } from "@/core/device/travail";
import { verifierVue } from "./outils/accessibilite";
import { CODES, garnirEpicerie, IMEI } from "./outils/epicerie";
import { aller, bouton, fenetre, TELEPHONE } from "./outils/page";
import { codeDe, ouvrirCaisse, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

test("a quote written on a phone outlives a cut, is sold and paid, then billed and delivered in two loads", async () => {
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  // These two products now need a manager's approval, which is why the sale asks for one for the
  // milk and one for the telephone further down.
  const aValider = catalogue.documents("produit").filter((un) => /lait|telephone/.test(un._id));
  catalogue.ecrire(aValider.map((un) => ({ ...un, validation: true })));
  const page = await terrain.entrer("mireille", TELEPHONE);
  await aller(page, "#/devis");
  await bouton(page, "Nouveau devis").first().click();
  const saisie = fenetre(page, "Nouveau devis");
  await saisie.getByLabel("Client", { exact: true }).fill("ngo b");
  await page.getByRole("option", { name: /Mme Ngo Bassa/ }).click();
  await saisie.getByText("Prix professionnels du client appliqués.").waitFor();
  const article = saisie.getByPlaceholder("Article du catalogue");
  // The same field takes a code, part of a name in small letters and a plain name.
  for (const texte of [CODES.lait, "téléphone", "Pose"]) {
    await article.fill(texte);
    await article.press("Enter");
  }
  await saisie.getByLabel("Prix de Pose").fill("5000");
  await saisie.getByLabel("Quantité de Lait en poudre 400 g").fill("12");
  // 5,000 F for the installation leave 113,800 F for the twelve tins and the telephone.
  await saisie.getByText("Total : 118 800 F").waitFor();

  // The quote hasn't been saved yet: the total can come back only from what the device kept of the
  // typing.
  await page.reload();
  await seConnecter(page, "mireille");
  await aller(page, "#/devis");
  await saisie.getByText("Total : 118 800 F").waitFor();
  // 5 % of 118,800 F is 5,940 F, the discount that has to be approved below, and leaves the net of
  // 112,860 F found on the ticket.
  await bouton(page, "5 %").click();
  await verifierVue(page);
  await bouton(page, "Enregistrer le devis").click();

  await fenetre(page, /PF-0001/).waitFor();
  await verifierVue(page);
  // By key, here and below: a second press at the same place would count as a double tap.
  await bouton(page, "Accepté : vendre").press("Enter");
  // The approval is typed within Mireille's session, with Joel's code. Waiting for the request
  // first keeps the digits from going to the screen before it.
  const valider = async (demande: string) => {
    await page.getByText(demande).waitFor();
    await page.keyboard.type(codeDe("joel"));
    await page.keyboard.press("Enter");
  };
  await valider("Valider 12 × Lait en poudre 400 g");
  await valider("Valider 1 × Téléphone");
  await page.getByRole("button", { name: IMEI[0] }).click();
  await valider("Le devis porte une remise de 5 940 F : un gérant la valide.");
  await page.getByText("Devis PF-0001 · Mme Ngo Bassa").waitFor();
  await ouvrirCaisse(page, 0);
  await bouton(page, /^Encaisser/)
    .first()
    .click();
  await page.getByRole("button", { name: /^Valider le paiement/ }).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  // Polled, because the ticket reaches the server after the screen has announced the sale.
  await expect.poll(() => terrain.recus<Ticket>("ticket")).toMatchObject([{ brut: 118_800, net: 112_860 }]);

  const gerant = await terrain.entrer("joel");
  await aller(gerant, "#/devis");
  await gerant.getByRole("tab", { name: /Vendus/ }).click();
  await gerant.getByRole("row", { name: /PF-0001/ }).click();
  await bouton(gerant, "Facture (A4)").click();
  const facture = fenetre(gerant, /^Facture/);
  await expect.poll(() => facture.getByLabel("Client", { exact: true }).inputValue()).toBe("Mme Ngo Bassa");
  await facture.getByRole("button", { name: "Fermer" }).click();
  const livrer = async (numero: string) => {
    const enregistrer = bouton(gerant, "Enregistrer et imprimer");
    await enregistrer.click();
    // What is pressed beside it meanwhile would close with it.
    await enregistrer.waitFor({ state: "detached" });
    await gerant.getByText(numero).first().waitFor();
  };
  const livre = gerant.getByLabel("Livré ce jour : Lait en poudre 400 g");
  await bouton(gerant, "Bon de livraison").click();
  await livre.fill("5");
  // Gives an empty text when nothing is stored, so that polling can go on until the entry appears.
  const gardees = () => gerant.evaluate((cle) => localStorage.getItem(cle) ?? "", CLES_TRAVAIL.saisies);
  await expect.poll(gardees).toContain("quantites");
  // Copied before the note is recorded, to be put back afterwards as if the device had never
  // cleared it.
  const saisies = await gardees();
  await livrer("BL-0001");
  // The power goes before the device has forgotten what was typed.
  await gerant.evaluate(([cle, texte]) => localStorage.setItem(cle, texte), [
    CLES_TRAVAIL.saisies,
    saisies,
  ] as const);
  await gerant.reload();
  await seConnecter(gerant, "joel");
  // The quote opens by itself.
  await aller(gerant, "#/devis");
  await bouton(gerant, "Bon de livraison").click();
  await gerant.getByText("Reprise de votre saisie").waitFor();
  // The number is the same as before: recording the resumed entry again must lead to the note that
  // exists, not to a second one.
  await livrer("BL-0001");
  await bouton(gerant, "Bon de livraison").click();
  // 5 and 7 make up the 12 tins of the quote.
  await livre.fill("7");
  await livrer("BL-0002");
  // Three recordings, two deliveries: the repeated one has added nothing.
  await expect.poll(() => terrain.recus<Livraison>("livraison")).toHaveLength(2);
  await verifierVue(gerant);
});
