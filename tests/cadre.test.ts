/*
 * Drives the app's frame in a browser, signed in as different members: navigation by role, command
 * palette, account menu, Back button, alerts and screen loading. A new terrain is opened before
 * each test and closed after it, and it hands out the signed-in pages. Some tests also write
 * documents straight to the terrain's server while a page is open, then wait for the page to show
 * the change without a reload. Results that arrive in their own time are waited for or polled; a
 * bare expect marks something that must already be true at that moment.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { verifierVue } from "./outils/accessibilite";
import { aller, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
// Returning the promise makes the runner wait for the closing before the next test opens its own
// terrain. The optional call keeps a failed first opening from adding a second error here.
afterEach(() => terrain?.fermer());

/**
 * The app routes by the part after #, so comparing the hash alone leaves out the host and port.
 */
const route = (page: Page) => new URL(page.url()).hash;
const navigation = (page: Page) => page.getByRole("navigation", { name: "Navigation principale" });

test.each([
  { membre: "idriss", accueil: "#/salle", entrees: ["Salle", "Disponibilités"], refuse: "#/admin" },
  {
    membre: "carine",
    accueil: "#/station/bar",
    entrees: ["Bar", "Stock", "Achats", "Demandes"],
    refuse: "#/caisse",
  },
])("$membre gets the screens of the role, and home from every other path", async ({ membre, ...cas }) => {
  const page = await terrain.entrer(membre);
  await page.waitForURL(`**/${cas.accueil}`);
  // Polled because the address can change before the links are drawn. The comparison covers order
  // too, so a section added, missing or moved fails.
  await expect.poll(() => navigation(page).getByRole("link").allInnerTexts()).toEqual(cas.entrees);
  // Four kinds of path must all end at home: a screen the role may not open, one that doesn't
  // exist, and two that make no sense once signed in.
  for (const chemin of [cas.refuse, "#/inconnu", "#/connexion", "#/entree"]) {
    // Setting the hash inside the page keeps the document and its session; the app has to react to
    // the change itself.
    await page.evaluate((hash) => {
      location.hash = hash;
    }, chemin);
    await page.waitForURL(`**/${cas.accueil}`);
  }
  await page.getByRole("button", { name: "Verrouiller la session" }).click();
  await page.getByText("Qui prend le service ?").waitFor();
  await expect.poll(() => route(page)).toBe("#/connexion");
  // After the lock, a direct path must lead back to the sign-in screen, even #/stock, which is in
  // carine's navigation.
  await aller(page, "#/stock");
  await page.waitForURL("**/#/connexion");
});

test("the palette leads anywhere by the keyboard, from inside a field too, and gives the focus back", async () => {
  const page = await terrain.entrer("awa");
  const compte = page.getByRole("button", { name: "Mon compte" });
  await compte.focus();
  await page.keyboard.press("Control+k");
  const palette = page.getByRole("dialog", { name: "Rechercher partout" });
  const choisi = palette.getByRole("option", { selected: true });
  // No field is clicked first: the arrow keys and the typing below work only if the palette took
  // the focus when it opened.
  await page.keyboard.press("ArrowUp");
  await expect.poll(() => choisi.innerText()).toBe("Ouvrir ou clôturer ma caisse");
  await page.keyboard.press("ArrowDown");
  await expect.poll(() => choisi.innerText()).toBe("Articles à réapprovisionner");
  await page.keyboard.type("zzz");
  await palette.getByText("Aucun résultat pour « zzz »").waitFor();
  // With no result listed, Enter has nothing to open. It must leave the screen as it is, because
  // the check after Escape looks for the same button element.
  await page.keyboard.press("Enter");
  await page.keyboard.press("Escape");
  await palette.waitFor({ state: "detached" });
  // Compared inside the page, where both sides are DOM nodes. It isn't polled, so the focus must
  // be back by the time the palette is gone.
  expect(await compte.evaluate((bouton) => bouton === document.activeElement)).toBe(true);

  // A capital K sends another key value than the small k above, as Caps Lock would, and the
  // shortcut must take both.
  await page.keyboard.press("Control+K");
  await page.keyboard.type("compta");
  await page.keyboard.press("Enter");
  await page.waitForURL("**/#/comptabilite");
  await page.getByRole("heading", { name: "Comptabilité" }).waitFor();
  await expect.poll(() => palette.count()).toBe(0);
});

test("a role that no screen is open to comes to its own as soon as it has its rights back", async () => {
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  // Reads the settings at each call and replaces droits whole. That is why regler({}) removes the
  // earlier refusal instead of adding to it.
  const regler = (droits: object) =>
    catalogue.ecrire([{ ...catalogue.lire("parametres:etablissement")!, droits }]);
  const page = await terrain.entrer("idriss");
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  // The page stays open from here on: losing the right and getting it back must both reach it
  // without a reload or a new sign-in.
  regler({ serveur: { "commande.prendre": "non" } });
  await page.getByRole("heading", { name: "Aucun écran ouvert à votre rôle" }).waitFor();
  regler({});
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
});

test("an ordinary screen shows that there are more sections than it has room for, and a narrow one the account", async () => {
  const page = await terrain.entrer("awa", { viewport: { width: 1366, height: 768 } });
  await navigation(page).getByRole("button", { name: "Plus" }).click();
  await page
    .getByRole("dialog", { name: "Toutes les rubriques" })
    .getByRole("link", { name: "Gestion" })
    .click();
  await page.waitForURL("**/#/admin");

  const { catalogue } = terrain.serveur.plateforme;
  const reglages = catalogue(terrain.etablissement.id).lire("parametres:etablissement")!;
  const nom = "Complexe hôtelier et commercial du Grand Palmier";
  catalogue(terrain.etablissement.id).ecrire([{ ...reglages, nom }]);
  // The long name has to be on screen before the window narrows, or the menu would be measured
  // beside a short one.
  await page.getByRole("banner").getByText(nom).waitFor();
  await page.setViewportSize({ width: 768, height: 1024 });
  await page.getByRole("button", { name: "Mon compte" }).click();
  const menu = await page.getByRole("group", { name: "Mon compte" }).boundingBox();
  // The right edge of the menu is x plus width and may reach 756 at most, which leaves 12 pixels
  // of the 768. A menu at x 500 may be 256 wide, not 257.
  expect(menu!.x + menu!.width).toBeLessThanOrEqual(768 - 12);
});

test("a phone reaches every section by touch", async () => {
  const page = await terrain.entrer("awa", TELEPHONE);
  const barre = navigation(page);
  await expect.poll(() => barre.getByRole("link").count()).toBe(4);
  await barre.getByRole("button", { name: "Plus" }).tap();
  // A locator is looked up again at each use, so this one serves for every opening and closing of
  // the window below.
  const rubriques = page.getByRole("dialog", { name: "Toutes les rubriques" });
  await page.waitForTimeout(500);
  await rubriques.getByRole("link", { name: "Personnel" }).tap();
  await page.waitForURL("**/#/personnel");
  await rubriques.waitFor({ state: "detached" });

  // The Back button closes the menu, then the window, with the same screen below; then it leaves the screen.
  const retour = () => page.evaluate(() => history.back());
  // A handle, unlike a locator, stays tied to this one DOM node. If the screen were rebuilt while
  // the menu or the window closes, the visibility check further down would fail even with an
  // identical heading in its place.
  const ecran = await page.getByRole("heading", { name: "Personnel" }).elementHandle();
  const menu = page.getByRole("group", { name: "Mon compte" });
  await page.getByRole("button", { name: "Mon compte" }).tap();
  await menu.waitFor();
  await retour();
  await menu.waitFor({ state: "detached" });
  await page.waitForURL("**/#/personnel");
  await barre.getByRole("button", { name: "Plus" }).tap();
  await rubriques.waitFor();
  await retour();
  await rubriques.waitFor({ state: "detached" });
  await page.waitForURL("**/#/personnel");
  expect(await ecran?.isVisible()).toBe(true);
  // Menu and window have each used up their own step, so this third Back is the first that may
  // change the screen.
  await retour();
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  // Going forward must bring back the screen without the window that was once open above it.
  await page.evaluate(() => history.forward());
  await page.waitForURL("**/#/personnel");
  await rubriques.waitFor({ state: "detached" });
  // Personnel was reached through the window, not by a link of the bar, so Plus is what carries
  // the mark of the current page.
  await barre.locator("button[aria-current=page]", { hasText: "Plus" }).waitFor();

  await page.getByRole("button", { name: "Rechercher partout" }).tap();
  await page.getByRole("combobox").fill("ndole");
  await page.getByRole("option", { name: /Ndolé aux crevettes/ }).tap();
  // The pattern stops before the é, which an address may hold in encoded form. The search itself
  // was typed without accent or capital.
  await page.waitForURL(/#\/stock\?q=Ndol/);

  const serveur = await terrain.entrer("idriss", TELEPHONE);
  await expect.poll(() => navigation(serveur).getByRole("link").count()).toBe(2);
  // Read at once, since the two links above show that the bar is drawn. Both sections fit, so
  // there is no Plus button.
  expect(await navigation(serveur).getByRole("button").count()).toBe(0);
});

test("a table is part of the floor plan", async () => {
  const page = await terrain.entrer("idriss");
  await aller(page, "#/table/table:t1");
  // Waiting for the table's own search field makes sure the navigation is read on that screen and
  // not on the one before.
  await page.getByRole("searchbox", { name: "Rechercher un article" }).waitFor();
  await expect.poll(() => navigation(page).locator("[aria-current=page]").allInnerTexts()).toEqual(["Salle"]);
});

test("the Back button closes a panel that the address names, and only then leaves the screen", async () => {
  const page = await terrain.entrer("awa");
  // Two visits in this order give the history a known past: Caisse, then Salle on top.
  for (const nom of ["Caisse", "Salle"]) {
    await navigation(page).getByRole("link", { name: nom }).click();
    // A link to the screen that still shows would replace the step of the one under way.
    await navigation(page).locator("[aria-current=page]", { hasText: nom }).waitFor();
  }
  // The call is dated by the server's clock, not by that of the test.
  const creeLe = terrain.serveur.plateforme.heure();
  const appel = { _id: "appel_table:retour", type: "appel_table", tableId: "table:t3", motif: "service" };
  terrain.operations().ecrire([{ ...appel, creeLe }] as never[]);
  await page.getByRole("button", { name: /^1 appel/ }).click();
  const panneau = page.getByRole("dialog", { name: "Commandes depuis les tables" });
  await panneau.waitFor();
  await page.evaluate(() => history.back());
  await panneau.waitFor({ state: "detached" });
  // The whole hash is compared, so nothing of the panel may remain in the address after the first
  // Back.
  await expect.poll(() => route(page)).toBe("#/salle");
  await page.evaluate(() => history.back());
  await page.waitForURL("**/#/caisse");
});

test("orders that arrive from another device count at their station, old ones without states don't", async () => {
  const page = await terrain.entrer("carine");
  const operations = terrain.operations();
  // Builds an order line with no state at all. The two lines below differ in identifiers and age,
  // so age alone can decide which one counts.
  const ligne = (id: string, creeLe: number) => ({
    _id: `ligne:${id}`,
    type: "ligne",
    commandeId: `commande:${id}`,
    tableId: "table:t1",
    produitId: "produit:p2-3",
    nom: "Bière blonde 65 cl",
    prix: 1200,
    qte: 1,
    station: "bar",
    conso: [],
    creeLe: new Date(creeLe).toISOString(),
    appareil: "Salle",
  });
  operations.ecrire([ligne("recente", Date.now()), ligne("vieille", Date.now() - 40 * 86_400_000)]);
  await navigation(page).getByRole("link", { name: "1 Bar" }).waitFor();
  await page.getByRole("button", { name: "1 alerte" }).click();
  await page.getByRole("menuitem", { name: "1 bon en attente au bar" }).click();
  await expect.poll(() => route(page)).toBe("#/station/bar");
  await expect.poll(() => page.getByRole("menu").count()).toBe(0);
});

test("a screen comes when it is first opened, and can be tried again after a cut", async () => {
  const page = await terrain.appareilAppaire("Caisse");
  const charges = new Set<string>();
  // Listening starts before the first load, so no screen file can slip by uncounted. From
  // /assets/EcranCaisse-x.js the pattern keeps EcranCaisse, and the set holds a name once however
  // often it is requested.
  page.on("request", (demande) => {
    const ecran = /\/assets\/(Ecran\w+)/.exec(demande.url())?.[1];
    if (ecran) charges.add(ecran);
  });
  await page.goto("/");
  await seConnecter(page, "mireille");
  const caisse = "**/assets/EcranCaisse*.js";
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  // At this point the floor plan is the one screen fetched; the till's file must wait until its
  // link is used.
  expect([...charges]).toEqual(["EcranPlanSalle"]);
  await page.route(caisse, (demande) => demande.abort());
  await navigation(page).getByRole("link", { name: "Caisse" }).click();
  await page.getByRole("heading", { name: "Cet écran n’a pas pu se charger" }).waitFor();
  // The block has to go before the retry, which must then fetch the file again without a reload of
  // the page.
  await page.unroute(caisse);
  await page.getByRole("button", { name: "Réessayer" }).click();
  await page.getByRole("heading", { name: "Ouvrir ma caisse" }).waitFor();
});

test("a device whose clock is wrong says so above every screen", async () => {
  // 3 times 60,000 ms puts the server three minutes ahead, so it is the device that appears to be
  // late.
  terrain.serveur.definirDecalage(3 * 60_000);
  try {
    const page = await terrain.entrer("idriss");
    await page
      .getByRole("alert")
      .filter({ hasText: "L’heure de cet appareil retarde de 3 minutes." })
      .waitFor();
  } finally {
    terrain.serveur.definirDecalage(0);
  }
});

test("the account menu changes the theme at once, and the language by a restart", async () => {
  const page = await terrain.entrer("mireille");
  const theme = () => page.locator("html").getAttribute("data-theme");
  const compte = page.getByRole("button", { name: "Mon compte" });
  await compte.click();
  expect(await page.getByRole("link", { name: "Imprimantes de ce poste" }).count()).toBe(0);
  expect(await theme()).toBe("sombre");
  await page.getByRole("button", { name: "Thème clair", exact: true }).click();
  // Read straight after the click, without polling: the theme must change with no reload and no
  // delay.
  expect(await theme()).toBe("clair");
  await page.getByRole("button", { name: "Thème sombre", exact: true }).waitFor();

  await page.getByRole("banner").getByText("Synchronisé").waitFor();
  // Without a network a browser would not find the page again.
  await page.context().setOffline(true);
  await page.getByRole("banner").getByText("Hors ligne").waitFor();
  // Offline, the change of language must be refused with a message, and the choice must fall back
  // to French.
  await page.getByRole("radio", { name: "English" }).click();
  await page.getByText("Serveur injoignable. Vérifiez la connexion Internet du poste.").waitFor();
  await page.getByRole("radio", { name: "Français", checked: true }).waitFor();
  await page.context().setOffline(false);

  await page.getByRole("radio", { name: "Português" }).click();
  await page.locator("html[lang=pt]").waitFor();
  // The restart ends the session, but the theme chosen before it has to survive.
  await page.waitForURL("**/#/connexion");
  expect(await theme()).toBe("clair");
});

test.each([
  ["clair", "computer", {}],
  ["sombre", "computer", {}],
  ["clair", "phone", TELEPHONE],
  ["sombre", "phone", TELEPHONE],
])("the frame is accessible and fits its screen: %s, %s", async (theme, _, ecran) => {
  const page = await terrain.entrer("awa", { ...ecran, theme });
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  const verifier = () => verifierVue(page);
  await verifier();
  for (const nom of [/alerte/, "Mon compte", "Rechercher partout", "Plus"]) {
    const bouton = page.getByRole("button", { name: nom });
    // Not every layout shows all four buttons. isVisible answers at once without waiting, so an
    // absent one is skipped.
    if (!(await bouton.isVisible())) continue;
    await bouton.click();
    await verifier();
    // Closes what was just opened, so that it neither covers the next button nor enters the next
    // check.
    await page.keyboard.press("Escape");
  }
});
