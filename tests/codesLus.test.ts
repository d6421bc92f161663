/*
 * Checks what becomes of codes that a barcode reader types like a keyboard. The first test visits
 * several screens of a demonstration shop and reads the same number into their code fields; the
 * second follows a pack and two telephones through delivery, sale, return and withdrawal, with the
 * characters a French keyboard gives. Both run on one terrain opened for the whole file, and the
 * second stocks it by itself. Its final lists are compared whole, so a loss or a return left there
 * by an earlier test would break them.
 */
import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Mouvement } from "@/core/data/documents/stock";
import type { Retour } from "@/core/data/documents/ventes";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { CODES, garnirEpicerie, IMEI } from "./outils/epicerie";
import { aller, bouton, fenetre } from "./outils/page";
import { lireCode, ouvrirCaisse, scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** Where a shop of telephones reads codes into a field: its name, or the button that opens its form. */
const ENDROITS: readonly { adresse: string; champ?: string; geste?: string }[] = [
  { adresse: "#/stock?onglet=series", champ: "IMEI, n° de série ou derniers chiffres" },
  { adresse: "#/atelier", geste: "Nouveau dépôt" },
  { adresse: "#/admin?onglet=menu", geste: "Nouvel article" },
  { adresse: "#/admin?onglet=materiel", champ: "Essai du lecteur" },
];

test("a field that takes codes keeps the one that is read there, and no window closes for it", async () => {
  const { page } = await essayer(terrain, "Électronique et mobile");
  await ouvrirSession(page);
  // A place has either a field name or a button. The missing name falls back to an empty text,
  // which skips the wait below.
  for (const { adresse, champ: nom = "", geste } of ENDROITS) {
    await aller(page, adresse);
    // The screen before has fields too.
    if (nom) await page.getByLabel(nom).or(page.getByPlaceholder(nom)).first().waitFor();
    if (geste) await page.getByRole("button", { name: geste }).first().click();
    // A form is searched within its own dialog, which bears the name of the button that opened it,
    // so that fields of the screen behind are not tested with it.
    const zone = geste ? page.getByRole("dialog", { name: geste }) : page.getByRole("main");
    // The search of a form takes what it finds, and is empty again.
    const champs = zone.locator(`[data-code-barres]:visible${geste ? "" : ', [type="search"]:visible'}`);
    // The call to all() does not wait. Without this line a slow screen could give an empty list,
    // and the loop would pass having checked nothing.
    await champs.first().waitFor();
    for (const champ of await champs.all()) {
      await champ.focus();
      await lireCode(page, "356938035643809");
      expect(await champ.inputValue(), adresse).toBe("356938035643809");
    }
    if (!geste) continue;
    // The form now holds a number, so Escape brings a question instead of closing it. Places
    // without a form need none of this, since the next address replaces them.
    await page.keyboard.press("Escape");
    await page.getByRole("button", { name: "Fermer sans enregistrer" }).click();
    await zone.waitFor({ state: "detached" });
  }
});

/** A reader set for an English keyboard types this on a French one. */
const lireEnFrancais = (page: Page, code: string) =>
  lireCode(
    page,
    code.replace(/\d/g, (chiffre) => "à&é\"'(-è_ç"[Number(chiffre)] ?? ""),
  );

// Two telephones cross here. The one in stock is sold, returned and withdrawn; the other is
// delivered, refused as a return because it was never on that ticket, then withdrawn with the
// first.
test("codes read on a French keyboard name a pack, and the devices that come, come back and go", async () => {
  garnirEpicerie(terrain);
  const page = await terrain.entrer("awa");
  const [appareil] = IMEI;
  const [recu, carton] = ["352099001761481", "6111000000062"];

  await aller(page, "#/admin?onglet=menu");
  await page.getByRole("row", { name: "Savon de ménage" }).click();
  const article = fenetre(page, "Modifier l'article");
  await article.getByRole("button", { name: "Ajouter", exact: true }).click();
  await article.getByLabel("Prix du lot").fill("3600");
  // The article has a barcode field of its own, so the last one is that of the pack just added.
  await article.getByLabel("Code-barres").last().focus();
  // The field receives "-&&&" for the leading 6111, and so on. The till finds the pack by its
  // digits later, which shows that they were turned back before saving.
  await lireEnFrancais(page, carton);
  await bouton(page, "Enregistrer").click();
  await article.waitFor({ state: "detached" });

  // The field of the numbers has the focus as soon as the article is chosen.
  await aller(page, "#/stock");
  await bouton(page, "Réception").click();
  const livraison = fenetre(page, "Réception de marchandise");
  const choix = livraison.getByLabel("Article de stock");
  await choix.fill("téléphone");
  await choix.press("Enter");
  await lireEnFrancais(page, recu);
  await lireEnFrancais(page, appareil);
  // The number already held is named in a message, and the delivery with the new one can still be
  // saved.
  await livraison.getByText(`${appareil} : déjà en stock`).waitFor();
  await bouton(page, "Enregistrer la réception").click();
  await livraison.waitFor({ state: "detached" });

  // In a search, the next one takes the place of the first.
  const recherche = page.getByPlaceholder("Nom, marque ou code-barres");
  await recherche.focus();
  for (const code of [carton, CODES.lait]) await lireEnFrancais(page, code);
  // Besides replacing the first code, the field must show digits and not the accented characters
  // that were typed.
  await expect.poll(() => recherche.inputValue()).toBe(CODES.lait);

  await aller(page, "#/vente");
  await ouvrirCaisse(page, 0);
  await scanner(page, carton, appareil);
  // The pack at 3 600 and the telephone at 85 000 make 88 600 F. The pack is charged at its own
  // price, whatever the price of a single soap.
  await bouton(page, "Encaisser 88 600 F").click();
  await bouton(page, /^Valider le paiement/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  await page.keyboard.press("F8");
  await fenetre(page, "Retour d’articles").waitFor();
  // Reading the number in the return window is enough to find the ticket on which the telephone
  // was sold.
  await lireEnFrancais(page, appareil);
  const retour = fenetre(page, /^Retour sur le ticket/);
  await retour.getByLabel("IMEI ou numéro de l’appareil rendu").focus();
  await lireEnFrancais(page, recu);
  await retour.getByText(`${recu} n’a pas été vendu sur ce ticket : retour refusé.`).waitFor();
  await lireEnFrancais(page, appareil);
  // Just the telephone is given back: the 3 600 F of the pack stay out of the amount.
  await retour.getByText("85 000 F", { exact: true }).waitFor();
  await retour.getByText("Échange", { exact: true }).click();
  await bouton(page, "Confirmer").click();
  await retour.waitFor({ state: "detached" });

  await aller(page, "#/stock");
  await bouton(page, "Retirer du stock").click();
  const retrait = fenetre(page, "Ajuster le stock");
  // The first one finds its article, the second one comes into the field.
  await retrait.getByRole("combobox").focus();
  await lireEnFrancais(page, appareil);
  await retrait.getByLabel("Numéros retirés").focus();
  // End and Enter open a new line, so that the second number does not run on from the first.
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await lireEnFrancais(page, recu);
  await retrait.getByRole("button", { name: "Retirer du stock" }).click();
  await retrait.waitFor({ state: "detached" });

  // Keeps the lines of losses and drops other movements, such as the delivery above. The two
  // numbers must form one line of quantity 2, in the order they were read.
  const sortis = () =>
    terrain.recus<Mouvement>("mouvement").flatMap(({ nature, lignes }) => (nature === "perte" ? lignes : []));
  await expect.poll(sortis).toMatchObject([{ quantite: 2, series: [appareil, recu] }]);
  expect(terrain.recus<Retour>("retour")).toMatchObject([
    { montant: 85_000, series: [{ numero: appareil }] },
  ]);
});
