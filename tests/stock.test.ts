/*
 * Drives the stock screens of a shop along with its sales, on several devices at once. The setup
 * stocks the shop, adds returnable packaging and a perishable article, and creates a second shop
 * of the same organisation to receive transfers. The long test is one story: a step starts from
 * the levels that earlier steps left, so its figures have to be read in order, and `niveaux`
 * checks along the way that the devices agree. The last test writes stock documents straight to
 * the server and collects what a barman is shown, to find any cost in it.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { verifierVue } from "./outils/accessibilite";
import { CODES, garnirEpicerie, IMEI } from "./outils/epicerie";
import { aller, autreAction, bouton, fenetre, TELEPHONE } from "./outils/page";
import { lireCode, ouvrirCaisse, scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

const CODE_YAOURT = "6111000000055";

let terrain: Terrain;
let autreBoutique: string;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
  const { plateforme } = terrain.serveur;
  const catalogue = plateforme.catalogue(terrain.etablissement.id);
  // An hour back on the server's clock, so that the articles are older than the movements in the
  // tests.
  const creeLe = new Date(plateforme.maintenant() - 3_600_000).toISOString();
  // `champs` comes last, so it can replace the defaults, as `cout` and `unite` do below.
  const article = (cle: string, champs: Partial<Article>) => ({
    _id: `article:${cle}`,
    type: "article",
    creeLe,
    famille: "Boissons",
    unite: "bouteille",
    seuil: 0,
    cout: 300,
    bloquer: true,
    actif: true,
    ...champs,
  });
  // A crate holds 12 bottles and is itself a returnable article, as the empty bottle is.
  const casier = { nom: "casier", quantite: 12, emballageId: "article:casier" };
  // The product that is sold and the article that is stocked are two documents; `composition` ties
  // them, one piece for each yogurt sold.
  const yaourt: Partial<Produit> = {
    nom: "Yaourt nature",
    prix: 500,
    codeBarre: CODE_YAOURT,
    categorieId: "categorie:frais",
    composition: [{ articleId: "article:yaourt", quantite: 1 }],
    actif: true,
  };
  catalogue.ecrire([
    article("vide", { nom: "Bouteille vide", consigne: true, cout: 100 }),
    article("casier", { nom: "Casier vide", unite: "casier", consigne: true, cout: 2_000 }),
    article("biere", { nom: "Bière blonde", emballageId: "article:vide", conditionnement: casier }),
    article("yaourt", { nom: "Yaourt", unite: "pièce", perissable: true }),
    { _id: "produit:yaourt", type: "produit", creeLe, ...yaourt },
  ] as never[]);

  const { organisation } = terrain.etablissement;
  // Keeps the user's id, so `awa` can sign in at the second shop as well. `_rev` is blanked, as it
  // belongs to the document of the first shop.
  const dirigeante = { ...catalogue.lire("utilisateur:awa"), _rev: undefined };
  const reglages = {
    ...catalogue.lire("parametres:etablissement"),
    _rev: undefined,
    nom: "Boutique du Port",
  };
  autreBoutique = plateforme.creerEtablissement({ organisation }, [dirigeante, reglages] as never[]).id;
});
afterEach(() => terrain?.fermer());

const rangee = (page: Page, texte: string): Locator =>
  page.getByRole("main").getByRole("row").filter({ hasText: texte });

/** What the stock screen of each device says of some articles. */
async function niveaux(pages: readonly Page[], attendus: Readonly<Record<string, string>>) {
  for (const page of pages) {
    await aller(page, "#/stock");
    await page.getByRole("tab", { name: /^Articles/ }).click();
    for (const [nom, niveau] of Object.entries(attendus)) {
      await page.getByPlaceholder("Nom, marque ou code-barres").fill(nom);
      // Anchored at the start, as `34 pièces` would otherwise satisfy `4 pièces`. The wait also
      // covers the time that a device needs to catch up.
      await rangee(page, nom)
        .getByText(new RegExp(`^${niveau}`))
        .first()
        .waitFor();
    }
  }
}

async function vendre(page: Page, ...codes: string[]) {
  // Going to the address where the page already is keeps the sale in progress, so a client chosen
  // before the call stays on it.
  await aller(page, "#/vente");
  // The scan needs the sale screen in place, so its search field is waited for first.
  await page.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  await scanner(page, ...codes);
  await bouton(page, /^Encaisser/).click();
  await page
    .getByRole("dialog")
    .getByRole("button", { name: /^Valider le paiement/ })
    .click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
}

/**
 * A date written the French way, day first, counted from the server's clock; a day is 86 400 000
 * ms.
 */
const jourDans = (jours: number) =>
  new Date(terrain.serveur.plateforme.maintenant() + jours * 86_400_000).toLocaleDateString("fr-FR");

async function choisirArticle(champ: Locator, nom: string) {
  await champ.fill(nom);
  await champ.press("Enter");
}

test("a storekeeper receives, counts, recalls and sends goods while the shop sells: the levels agree everywhere", async () => {
  const reserve = await terrain.entrer("joel", TELEPHONE);
  const caisse = await terrain.entrer("awa");
  const partout = [reserve, caisse];
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 0);

  // Two crates of beer come full and leave empty, less four bottles; yogurts come with their lot.
  await aller(reserve, "#/stock");
  await autreAction(reserve, "Réception");
  const livraison = fenetre(reserve, "Réception de marchandise");
  await livraison.getByLabel("Fournisseur").fill("Brasseries du Wouri");
  await choisirArticle(livraison.getByLabel("Article de stock"), "bière");
  // Counted in crates: 2 × 12 = 24 bottles, the level checked at the end of the delivery.
  await livraison.getByLabel("Quantité reçue").fill("2");
  await bouton(reserve, "Ajouter un article").click();
  await choisirArticle(livraison.getByLabel("Article de stock").nth(1), "yaourt");
  await livraison.getByLabel("Quantité reçue").nth(1).fill("10");
  await livraison.getByLabel("Date limite de Yaourt").fill(jourDans(20));
  await livraison.getByLabel("Numéro de lot de Yaourt").fill("Y-1");
  // 24 full bottles came and 20 empties go back, so 4 × 100 F of deposit are owed.
  await livraison.getByLabel("Bouteille vide rendus").fill("20");
  await livraison.getByText("Consigne à payer au fournisseur : 400 F (emballages non rendus).").waitFor();
  await verifierVue(reserve);
  await bouton(reserve, "Enregistrer la réception").click();
  const facture = fenetre(reserve, "Facture du fournisseur");
  // 24 beers and 10 yogurts at 300 F make 10 200 F, and the deposit of 400 F brings the invoice to
  // 10 600 F.
  await expect.poll(() => facture.getByLabel("Montant").inputValue()).toBe("10 600");
  await verifierVue(reserve);
  await bouton(reserve, "Enregistrer la facture").click();
  await facture.waitFor({ state: "detached" });
  await niveaux(partout, { "Bière blonde": "24 bouteilles", Yaourt: "10 pièces" });

  // The storekeeper's phone has no network in the store room; the shop sells all the while.
  await autreAction(reserve, "Inventaire");
  const inventaire = fenetre(reserve, "Inventaire");
  await inventaire.getByLabel("Quantité comptée de Savon de ménage").waitFor();
  // From here on the phone counts without hearing of the sales. Once it is back, each sale must be
  // placed before or after the count by the time it was made.
  await reserve.context().setOffline(true);
  await vendre(caisse, CODES.savon, CODES.savon, CODES.lait);
  await inventaire.getByLabel("Quantité comptée de Savon de ménage").fill("57");
  await vendre(caisse, CODES.savon, CODES.savon, CODES.savon);
  await bouton(reserve, "Lait en poudre 400 g : conforme au théorique").click();
  await inventaire.getByPlaceholder("Rechercher un article").fill("blonde");
  await inventaire.getByLabel("Quantité comptée de Bière blonde, en casiers").fill("1");
  await inventaire.getByLabel("Quantité comptée de Bière blonde", { exact: true }).fill("13");
  await verifierVue(reserve);
  await bouton(reserve, "Valider l'inventaire").click();
  await inventaire.waitFor({ state: "detached" });
  await reserve.context().setOffline(false);
  // Soap: 57 counted less the 3 sold afterwards is 54; the 2 sold before the count were already
  // gone from the shelf and are not taken off again. Beer: 1 crate of 12 and 13 bottles make 25.
  await niveaux(partout, {
    "Savon de ménage": "54 pièces",
    "Lait en poudre": "39 pièces",
    "Bière blonde": "25 bouteilles",
  });
  // Two of the three soaps that the phone misses had been sold: one is missing, and a beer is found.
  await caisse.getByRole("tab", { name: /^Inventaires/ }).click();
  // The beer that was found is worth 300 F, and the missing soap brings the total down to 100 F.
  await rangee(caisse, "3 articles comptés")
    .getByText(/^\+\s?100\sF$/)
    .waitFor();

  // One yogurt leaves with a client who is known; then its lot is withdrawn.
  await aller(caisse, "#/vente");
  await bouton(caisse, /Choisir un client/).click();
  await bouton(caisse, /Paul Essomba/).click();
  await vendre(caisse, CODE_YAOURT);
  await niveaux(partout, { Yaourt: "9 pièces" });
  await reserve.getByRole("tab", { name: /^Lots/ }).click();
  await reserve.getByRole("tab", { name: "À écouler 1" }).click();
  await rangee(reserve, "Y-1").getByRole("button", { name: "Rappeler" }).click();
  await reserve.getByLabel("Motif du rappel").fill("Chaîne du froid rompue");
  // A number that no delivery of this article carries is refused, and the form stays open for
  // another try.
  await reserve.getByLabel("Numéro du lot").fill("Y-7");
  await bouton(reserve, "Rappeler ce lot").click();
  await reserve.getByText(/^Aucun lot reçu de cet article ne porte ce numéro/).waitFor();
  // The small letter and the trailing space are forgiven: this is still lot Y-1.
  await reserve.getByLabel("Numéro du lot").fill("y-1 ");
  await bouton(reserve, "Rappeler ce lot").click();
  const acheteurs = fenetre(reserve, "Acheteurs du lot Y-1");
  await acheteurs.getByText("1 × Yaourt nature · Paul Essomba").waitFor();
  await expect.poll(() => acheteurs.getByRole("link").getAttribute("href")).toBe("tel:+237699000222");
  await acheteurs.getByRole("button", { name: "Fermer" }).click();
  await caisse.getByRole("tab", { name: /^Lots/ }).click();
  await rangee(caisse, "Y-1").getByText("Rappelé").waitFor();
  await aller(caisse, "#/vente");
  await caisse.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  // Nine yogurts are left in stock, but they belong to the recalled lot, so the scan gets a
  // refusal.
  await scanner(caisse, CODE_YAOURT);
  await caisse.getByText(/^Seuls des lots périmés ou rappelés/).waitFor();

  // Five tins go to the other shop, where only four are found, and two telephones with their numbers.
  await aller(caisse, "#/stock");
  await bouton(caisse, "Transférer").click();
  const envoi = fenetre(caisse, "Transférer du stock");
  // Puts the focus in a text field before the code is read: the scan must still be taken for an
  // article to send.
  await envoi.getByLabel("Note").focus();
  await lireCode(caisse, IMEI[0]);
  await envoi.getByLabel("Quantité envoyée").fill("2");
  // The first number ends with a space, so that a second one put after it stays apart.
  await envoi.getByLabel("Numéros envoyés").fill(`${IMEI[0]} `);
  await lireCode(caisse, IMEI[1]);
  await bouton(caisse, "Ajouter un article").click();
  await choisirArticle(envoi.getByLabel("Article de stock").last(), "lait");
  await envoi.getByLabel("Quantité envoyée").last().fill("5");
  // Counts the two kinds of goods, not the 2 + 5 = 7 pieces.
  await bouton(caisse, "Envoyer 2 articles").click();
  // 39 tins less the 5 sent. They leave this shop at once, before the other one has received them.
  await niveaux(partout, { "Lait en poudre": "34 pièces" });
  const port = await terrain.entrer("awa", { chez: autreBoutique });
  await aller(port, "#/stock");
  await bouton(port, "Réceptionner").click();
  // One tin less than the 5 sent, hence the single difference announced below.
  await port.getByLabel("Lait en poudre 400 g reçus").fill("4");
  await port.getByText(IMEI[1]).waitFor();
  await port.getByText("1 écart avec l’envoi : il sera noté.").waitFor();
  // `last()`, because the button that opened this form bears the same name.
  await bouton(port, "Réceptionner").last().click();
  await niveaux([port], { "Lait en poudre": "4 pièces" });
  await expect.poll(() => bouton(port, "Réceptionner").count()).toBe(0);
  await port.getByRole("tab", { name: /^Numéros de série/ }).click();
  await rangee(port, IMEI[0]).getByText("En stock").waitFor();
});

test("a barman works with the stock and sees nowhere what it costs", async () => {
  const ilYa = (secondes: number) =>
    new Date(terrain.serveur.plateforme.maintenant() - secondes * 1_000).toISOString();
  const [articleId, cout] = ["article:yaourt", 7_331];
  // A delivery of 8, a count of 6 and a change of cost, 90, 60 and 30 seconds ago. They share one
  // cost, so a single figure gives away a leak from whichever of them.
  terrain.operations().ecrire(
    [
      {
        _id: "mouvement:1",
        type: "mouvement",
        creeLe: ilYa(90),
        nature: "reception",
        lignes: [{ articleId, quantite: 8, cout }],
      },
      {
        _id: "inventaire:1",
        type: "inventaire",
        creeLe: ilYa(60),
        lignes: [{ articleId, compte: 6, theorique: 8, cout }],
      },
      { _id: "cout_article:1", type: "cout_article", creeLe: ilYa(30), articleId, ancien: 300, cout },
    ].map((document) => ({ ...document, parId: "utilisateur:awa" })) as never[],
  );
  const page = await terrain.entrer("carine");
  await aller(page, "#/stock");
  await rangee(page, "Yaourt").waitFor();

  const vus: string[] = [];
  const regarder = async () => {
    // Gives the view time to fill, as no one element could be waited for in all the views read
    // here.
    await page.waitForTimeout(300);
    // `innerText` leaves out what fields contain, and a cost could well stand in one, so their
    // values are read apart.
    const valeurs = await page
      .locator("input")
      .evaluateAll((champs) => champs.map((c) => (c as HTMLInputElement).value));
    vus.push(await page.locator("body").innerText(), ...valeurs);
  };
  // Ends once the dialog is gone, so that the next call cannot take the old one for its own.
  const ouvrir = async (declencheur: Locator) => {
    await declencheur.click();
    await page.getByRole("dialog").waitFor();
    await regarder();
    await page.getByRole("dialog").getByRole("button", { name: "Fermer" }).click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  };
  await ouvrir(rangee(page, "Yaourt"));
  await ouvrir(bouton(page, "Ajuster le stock de Yaourt"));
  await ouvrir(bouton(page, "Retirer du stock"));
  await ouvrir(bouton(page, "Réception"));
  // `all` does not wait: it takes the tabs that are there, which relies on the stock screen having
  // been drawn above.
  for (const onglet of await page
    .getByRole("tablist", { name: "Rubriques du stock" })
    .getByRole("tab")
    .all()) {
    await onglet.click();
    await regarder();
  }
  await page.getByRole("tab", { name: /^Mouvements/ }).click();
  await ouvrir(rangee(page, "Réception").first());
  await ouvrir(rangee(page, "Comptage").first());
  const tout = vus.join("\n");
  // 6 counted against 8 expected gives −2. Finding it also proves that the count was on screen, as
  // the check below would pass on empty pages.
  expect(tout).toContain("écart −2");
  // The dots on both sides return the whole line, which tells where a cost was shown. `\s?` allows
  // for a space between the thousands, and `match` gives null when nothing is found.
  expect(tout.match(/.*(7\s?331|Coût|Marge|Bénéfice|Valeur).*/g)).toBeNull();
});
