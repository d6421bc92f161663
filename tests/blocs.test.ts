/*
 * Drives a gallery of interface blocks in Chromium and checks what a person would meet there:
 * focus, keyboard, layout, typed values and printed pages. One server and one browser are started
 * before the tests and shared by them, while `galerie` opens a separate context for a test and has
 * it closed when that test ends. The query string passed to `galerie` picks the parts on show and,
 * where needed, the theme, currency and language. A test then finds elements by role and visible
 * name, acts on them and reads the document back. Within a test the order of steps matters,
 * because a key press goes to whatever the step before left focused or open.
 */
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from "vitest";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { ARGUMENTS_CHROMIUM, trouverChromium } from "../scripts/chromium";
import { corpsFacture } from "./galerie/facture";
import { corpsReleve, STYLE_RELEVE } from "./galerie/releve";
import { fautesAccessibilite } from "./outils/accessibilite";
import { presserVu } from "./outils/page";
import { servirPage } from "./outils/servirPage";
import { lireCode } from "./outils/session";

const ORDINATEUR = { width: 1366, height: 860 };
/**
 * The table test tells the phone layout by comparing its viewport with this very object, so a copy
 * with the same numbers would take the desktop branch there.
 */
const TELEPHONE = { width: 390, height: 844 };

/**
 * Both are filled by `beforeAll`. If the start fails halfway they can still be undefined at the
 * end, hence the `?.` in `afterAll` despite these types.
 */
let servie: Awaited<ReturnType<typeof servirPage>>;
let navigateur: Browser;

beforeAll(async () => {
  // The server comes first, so that it is already held for `afterAll` to stop if the browser fails
  // to launch.
  servie = await servirPage("tests/galerie");
  navigateur = await chromium.launch({ executablePath: trouverChromium(), args: ARGUMENTS_CHROMIUM });
});

afterAll(async () => {
  // The browser goes before the server, so no page is left asking a server that has stopped.
  await navigateur?.close();
  await servie?.fermer();
});

/** `reglages`: the parts to show, all unless told, and what else the address of the gallery sets up. */
async function galerie(reglages: string, viewport = ORDINATEUR): Promise<Page> {
  // A fresh context has its own storage, so a draft kept by one test can't turn up in another.
  // Reduced motion is announced to the page through its media query.
  const contexte = await navigateur.newContext({ viewport, reducedMotion: "reduce" });
  // Registered before the page is opened, so that a navigation that fails still gets its context
  // closed.
  onTestFinished(() => contexte.close());
  const page = await contexte.newPage();
  await page.goto(`${servie.adresse}?${reglages}`);
  // The load of the document doesn't prove that the blocks are drawn; the first region does.
  // Without this wait, reads that don't retry, such as `count` or `evaluate`, could run on an
  // empty page.
  await page.getByRole("region").first().waitFor();
  return page;
}

/**
 * The name must match whole, so "Fermer" doesn't find "Fermer sans enregistrer". Several blocks
 * may use the same name: `first` takes the earliest in the document, where a click on several
 * matches would throw.
 */
const bouton = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first();
/**
 * True when the focused element matches the selector or lies inside something that does, so a
 * focused child counts for its container.
 */
const aLeFocus = (page: Page, selecteur: string) =>
  page.evaluate((s) => !!document.activeElement?.closest(s), selecteur);

describe("every block", () => {
  test.each([
    ["clair", ORDINATEUR],
    ["sombre", ORDINATEUR],
    ["clair", TELEPHONE],
    ["sombre", TELEPHONE],
  ])("is accessible and fits its screen in the theme %s, %o", async (theme, ecran) => {
    const page = await galerie(`theme=${theme}`, ecran);
    // Pixels by which the content is wider than the screen. `scrollWidth` is never below
    // `clientWidth`, so 0 means that nothing makes the page scroll sideways.
    const largeur = () =>
      page.evaluate(() => document.documentElement.scrollWidth - document.documentElement.clientWidth);
    expect(await largeur()).toBe(0);
    expect(await fautesAccessibilite(page)).toEqual([]);

    // The box of a chart stays on the screen too.
    await page.getByRole("img", { name: /^6 janv/ }).focus();
    expect(await largeur()).toBe(0);

    // The error and the menu are both brought up before the second pass, so that the accessibility
    // check sees them as well as the page at rest.
    await bouton(page, "Erreur").click();
    await bouton(page, "Menu").click();
    expect(await fautesAccessibilite(page)).toEqual([]);
    // Closes the menu, so that it doesn't stand in the way of the button pressed next.
    await page.keyboard.press("Escape");
    await bouton(page, "Ouvrir un panneau").click();
    expect(await fautesAccessibilite(page)).toEqual([]);
    expect(await largeur()).toBe(0);
    // Lengths that follow the root font size grow by 30 % with the panel still open, which is
    // where a width that only just fitted would overflow.
    await page.addStyleTag({ content: "html { font-size: 130% }" });
    expect(await largeur()).toBe(0);
  });
});

describe("windows", () => {
  test("take the focus, keep it, and give it back; Escape closes the upper one alone", async () => {
    const page = await galerie("parties=Fenetres");
    const ouvreur = bouton(page, "Ouvrir un panneau");
    // The panel is opened from the keyboard with a known element focused, the one that must have
    // the focus again at the end.
    await ouvreur.focus();
    await page.keyboard.press("Enter");
    const panneau = page.getByRole("dialog", { name: "Mme Ngo Bassa" });
    // The field that asks for the focus has it.
    await expect
      .poll(() =>
        page
          .getByLabel("Nom", { exact: true })
          .last()
          .evaluate((e) => e === document.activeElement),
      )
      .toBe(true);

    // From the field, the first Shift+Tab reaches the "Fermer" button and the second goes round to
    // the last button, "Enregistrer". The Tab that follows goes round the other way, so both ends
    // of the loop are tried.
    await page.keyboard.press("Shift+Tab");
    await page.keyboard.press("Shift+Tab");
    expect(await page.evaluate(() => document.activeElement?.textContent)).toBe("Enregistrer");
    await page.keyboard.press("Tab");
    expect(await page.evaluate(() => document.activeElement?.getAttribute("aria-label"))).toBe("Fermer");

    await panneau.getByRole("button", { name: "Retirer" }).click();
    const confirmation = page.getByRole("dialog", { name: "Supprimer ce client ?" });
    await confirmation.waitFor();
    // The confirmation itself takes the focus, not one of its buttons, so an Enter pressed out of
    // habit doesn't land on "Supprimer".
    expect(await confirmation.evaluate((e) => e === document.activeElement)).toBe(true);
    await page.keyboard.press("Escape");
    await confirmation.waitFor({ state: "detached" });
    // One Escape closed one window: the panel below is still there, and the focus went back to the
    // button in it that had opened the confirmation.
    expect(await panneau.isVisible()).toBe(true);
    expect(await page.evaluate(() => document.activeElement?.textContent)).toBe("Retirer");

    // With the confirmation gone, the same key now closes the panel, and the focus returns to the
    // button on the page.
    await page.keyboard.press("Escape");
    await panneau.waitFor({ state: "detached" });
    expect(await ouvreur.evaluate((e) => e === document.activeElement)).toBe(true);
  });

  test("tell a failure beside the button, and in a notice when they were closed meanwhile", async () => {
    const page = await galerie("parties=Fenetres");
    await bouton(page, "Ouvrir un panneau").click();
    await page.getByRole("dialog").getByRole("button", { name: "Retirer" }).click();
    const confirmation = page.getByRole("dialog", { name: "Supprimer ce client ?" });
    const supprimer = confirmation.getByRole("button", { name: "Supprimer" });
    await supprimer.click();
    // Escape is pressed while the removal is still running. The message is then looked for inside
    // the confirmation, so the key must not have closed it.
    await page.keyboard.press("Escape");
    await confirmation.getByText("Le disque est plein.").waitFor();
    // Busy meanwhile, the button still has the keyboard.
    expect(await supprimer.evaluate((e) => e === document.activeElement)).toBe(true);
    // The second try is left through the "Fermer" button before the failure comes. With no window
    // to show the message in, it has to appear in the page's notice.
    await supprimer.click();
    await confirmation.getByRole("button", { name: "Fermer" }).click();
    await page.getByRole("status").getByText("Le disque est plein.").waitFor();
  });

  test("survive a double tap on what opens them, and close when their veil is pressed", async () => {
    const page = await galerie("parties=Fenetres");
    // `boundingBox` is measured from the visible screen and the mouse uses the same coordinates,
    // so the button has to be in view before it is measured.
    await bouton(page, "Ouvrir un panneau").scrollIntoViewIfNeeded();
    const cadre = await bouton(page, "Ouvrir un panneau").boundingBox();
    // The mouse is driven by position, not by element, so the second press falls on whatever lies
    // under it by then, even if the panel has already come over the button.
    await page.mouse.dblclick(cadre!.x + 10, cadre!.y + 10, { delay: 20 });
    const panneau = page.getByRole("dialog", { name: "Mme Ngo Bassa" });
    await panneau.waitFor();
    // Checking at once would pass even if the second press were about to close the panel. The
    // pause leaves time for a late closing to show.
    await page.waitForTimeout(600);
    expect(await panneau.isVisible()).toBe(true);
    // The first press outside closes the calendar alone.
    const calendrier = page.getByRole("dialog", { name: "Ouvrir le calendrier" });
    await panneau.getByRole("button", { name: "Ouvrir le calendrier" }).click();
    await calendrier.waitFor();
    // The point near the top left corner lies outside both the calendar and the panel, so the same
    // press serves to close first one, then the other.
    await page.mouse.click(20, 20);
    await calendrier.waitFor({ state: "detached" });
    // The same precaution as after the double tap: a panel that closed just behind its calendar
    // would be caught here.
    await page.waitForTimeout(200);
    expect(await panneau.isVisible()).toBe(true);
    await page.mouse.click(20, 20);
    await panneau.waitFor({ state: "detached" });
  });
});

test.each([
  { width: 360, height: 740 },
  { width: 768, height: 1024 },
  { width: 1024, height: 600 },
  { width: 1280, height: 800 },
])("a notice leaves the title of a side panel free, %o", async (ecran) => {
  const page = await galerie("parties=Fenetres", ecran);
  await bouton(page, "Succès").click();
  await bouton(page, "Ouvrir un panneau").click();
  // Both boxes are measured together, while the notice and the panel are on screen at the same
  // time.
  const [avis, titre] = await Promise.all(
    [
      page.getByRole("status").filter({ hasText: "Vente enregistrée" }),
      page.getByRole("dialog").getByRole("heading").first(),
    ].map((un) => un.boundingBox()),
  );
  // The notice may end before the title begins, lie wholly above it, or lie wholly below it;
  // touching edges are allowed. One of the three is enough, since two boxes apart on one axis
  // can't overlap. A notice ending at y = 60 over a title starting at y = 70 would pass by
  // `dessus`. A notice to the right of the title counts only if it is also above or below.
  const cote = avis!.x + avis!.width <= titre!.x;
  const [dessus, dessous] = [avis!.y + avis!.height <= titre!.y, avis!.y >= titre!.y + titre!.height];
  expect([cote, dessus, dessous]).toContain(true);
});

describe("forms", () => {
  test("a form tells what is wrong at its fields, and asks before it loses what was typed", async () => {
    const page = await galerie("parties=Formulaires", TELEPHONE);
    await bouton(page, "Ouvrir la fiche").click();
    const fiche = page.getByRole("dialog", { name: "Nouvel article" });
    const champ = (nom: string) => fiche.getByLabel(nom, { exact: true });
    const enregistrer = fiche.getByRole("button", { name: "Enregistrer" });
    // Only the name is filled in, so the summary must list the two other required fields, in their
    // order, and the focus must go to the first of them.
    await champ("Nom de l’article").fill("Panne");
    await enregistrer.click();
    await fiche.getByText("À corriger : Famille de l’article, Prix de vente").waitFor();
    expect(await champ("Famille de l’article").evaluate((e) => e === document.activeElement)).toBe(true);
    expect(await fautesAccessibilite(page, '[role="dialog"]')).toEqual([]);

    // Neither Escape nor the cross loses it.
    const question = page.getByRole("dialog", { name: "Fermer sans enregistrer ?" });
    // Escape on the form brings up the question, and so does the cross. Escape on the question
    // closes the question alone and leaves the form with its text, as the next steps need it.
    await page.keyboard.press("Escape");
    await question.getByRole("button", { name: "Continuer la saisie" }).click();
    await fiche.getByRole("button", { name: "Fermer", exact: true }).click();
    await question.waitFor();
    await page.keyboard.press("Escape");
    await question.waitFor({ state: "detached" });

    await champ("Famille de l’article").selectOption("boissons");
    await champ("Prix de vente").fill("1500");
    // 60,5 is above half the price, so it will call for a confirmation, but it is no error: the
    // form can still be saved with it.
    await champ("Remise").fill("60,5");
    // What a barcode reader types ends with Enter, and saves nothing.
    await champ("Nom de l’article").focus();
    // The line break is sent as the Enter key. The form is complete by now, so a save attempted
    // here would show the warning about the discount; its absence tells that none was attempted.
    await page.keyboard.type("6901234567892\n");
    expect(await fiche.getByText("Plus de la moitié du prix.").count()).toBe(0);
    // Puts back a plain name in place of whatever the reader's digits left in the field.
    await champ("Nom de l’article").fill("Panne");
    // A double press must not get past the warning: the second click may not count as the
    // confirmation.
    await enregistrer.dblclick();
    await fiche.getByText("Plus de la moitié du prix.").waitFor();
    await presserVu(fiche.getByRole("button", { name: "Enregistrer quand même" }));
    // The first save fails and the form stays open with what it held.
    await fiche.getByText("Le disque est plein.").waitFor();
    await champ("Nom de l’article").fill("Lait");
    // The discount is still 60,5, yet the form closes without the warning being confirmed a second
    // time, and the shortcut saves from inside a field.
    await page.keyboard.press("Control+Enter");
    await fiche.waitFor({ state: "detached" });
  });

  test("what is typed stands there again after an interruption, until it is saved or given up", async () => {
    const page = await galerie("parties=Formulaires");
    const fiche = page.getByRole("dialog", { name: "Nouvel article" });
    const nom = fiche.getByLabel("Nom de l’article", { exact: true });
    const rouvrir = async () => {
      // A reload stays in the same context, so what the page stored is still there, while anything
      // held in memory alone is gone.
      await page.reload();
      await bouton(page, "Ouvrir la fiche").click();
    };
    const reprise = fiche.getByText("Reprise de votre saisie");
    await bouton(page, "Ouvrir la fiche").click();
    await nom.fill("Lait");
    await rouvrir();
    await reprise.waitFor();
    expect(await nom.inputValue()).toBe("Lait");
    // Starting again must empty the field and also take away the message about the recovered text.
    await fiche.getByRole("button", { name: "Recommencer" }).click();
    expect(await nom.inputValue()).toBe("");
    await reprise.waitFor({ state: "detached" });
    // Nothing typed, nothing to ask.
    await fiche.getByRole("button", { name: "Annuler" }).click();
    await fiche.waitFor({ state: "detached" });

    // Every way out asks the same.
    await bouton(page, "Ouvrir la fiche").press("Enter");
    await nom.fill("Riz");
    // Each way out brings up the question, and carrying on returns to the form with "Riz" still in
    // it, which is why the next turn of the loop is asked again.
    for (const sortie of ["Annuler", "Fermer"]) {
      await fiche.getByRole("button", { name: sortie, exact: true }).press("Enter");
      await bouton(page, "Continuer la saisie").press("Enter");
    }
    await fiche.getByRole("button", { name: "Annuler" }).press("Enter");
    // Giving up must also drop the stored draft: after the reload the name is empty, where an
    // interruption alone would have brought "Riz" back.
    await bouton(page, "Fermer sans enregistrer").press("Enter");
    await fiche.waitFor({ state: "detached" });
    await rouvrir();
    expect(await nom.inputValue()).toBe("");
  });

  test("a barcode reader neither saves nor spoils anything, and Enter goes through the fields", async () => {
    const page = await galerie("parties=Formulaires");
    const code = "6001234567890";
    await bouton(page, "Ouvrir la fiche").click();
    const fiche = page.getByRole("dialog", { name: "Nouvel article" });
    const champ = (nom: string) => fiche.getByLabel(nom, { exact: true });
    await champ("Nom de l’article").fill("Lait");
    await champ("Famille de l’article").selectOption("boissons");
    await champ("Prix de vente").fill("1500");
    // The code is read with the focus in three places in turn: the price just filled in, the
    // brand, then the save button. The price must still show the 1500 that was typed.
    await lireCode(page, code);
    expect(await champ("Prix de vente").inputValue()).toBe("1 500");
    await champ("Marque").focus();
    await lireCode(page, code);
    await fiche.getByRole("button", { name: "Enregistrer" }).focus();
    await lireCode(page, code);
    // The required fields are filled, so any save set off by the reader would have gone through
    // and closed the form. That it is still open is what proves that nothing was saved.
    expect(await fiche.isVisible()).toBe(true);

    // A lone Enter goes to the next field and leaves the form open; Control+Enter is what saves.
    await champ("Prix de vente").press("Enter");
    expect(await champ("Poids net").evaluate((e) => e === document.activeElement)).toBe(true);
    expect(await fiche.isVisible()).toBe(true);
    await page.keyboard.press("Control+Enter");
    await fiche.waitFor({ state: "detached" });
  });

  test("days, times and long lists are typed as one writes, or picked with the arrows", async () => {
    const page = await galerie("parties=Formulaires");
    const formulaire = page.getByRole("region", { name: "Formulaire long" });
    const champ = (nom: string) => formulaire.getByLabel(nom, { exact: true });
    const jour = champ("Livré le");
    // Emptied first, then typed key by key, so that the slashes are put in as the digits come:
    // 03022027 becomes 03/02/2027, the day before the month.
    await jour.fill("");
    await jour.pressSequentially("03022027");
    expect(await jour.inputValue()).toBe("03/02/2027");
    await page.keyboard.press("ArrowDown");
    await page.getByRole("button", { name: "mercredi 3 février 2027" }).waitFor();
    // A slow machine draws nothing between two keys.
    await page.evaluate(() => {
      window.requestAnimationFrame = () => 0;
    });
    // From 3 February, PageDown goes to 3 March and ArrowLeft to 2 March, which Enter picks.
    for (const touche of ["PageDown", "ArrowLeft", "Enter"]) await page.keyboard.press(touche);
    await expect.poll(() => jour.inputValue()).toBe("02/03/2027");
    expect(await jour.evaluate((e) => e === document.activeElement)).toBe(true);
    // The first day that may be chosen stops the arrows.
    for (const touche of ["ArrowDown", "PageUp", "PageUp", "PageUp", "ArrowRight", "Enter"])
      await page.keyboard.press(touche);
    await expect.poll(() => jour.inputValue()).toBe("02/01/2027");

    // What can't be read is kept, and keeps the form from being written without it.
    await jour.fill("31/02/2027");
    await page.keyboard.press("Enter");
    await formulaire.getByText("Cette date n’existe pas", { exact: false }).waitFor();
    expect(await jour.inputValue()).toBe("31/02/2027");
    // Short forms are completed on leaving the field: 5/3 becomes 5 March of the current year,
    // 8h30 becomes 08:30. The click on the next field is what takes the focus out of the time.
    await jour.fill("5/3");
    await champ("Livré à").fill("8h30");
    await champ("Article de stock").click();
    expect([await jour.inputValue(), await champ("Livré à").inputValue()]).toEqual([
      `05/03/${new Date().getFullYear()}`,
      "08:30",
    ]);

    // The words are given in another order and without accents, and still find "Pâte à tartiner n°
    // 20000". The click above left the focus in this field.
    await page.keyboard.type("tartiner pate 20000");
    await page.keyboard.press("Enter");
    expect(await champ("Article de stock").inputValue()).toBe("Pâte à tartiner n° 20000");
    await page.keyboard.type("rien de tel");
    await page.getByText("Aucun résultat").waitFor();
    // Leaving with a text that matches nothing brings back the last choice. The same Tab moves on
    // to the brand, where the next letters are typed.
    await page.keyboard.press("Tab");
    expect(await champ("Article de stock").inputValue()).toBe("Pâte à tartiner n° 20000");

    await page.keyboard.type("nec");
    await page.keyboard.press("ArrowDown");
    await page.keyboard.press("Enter");
    expect(await champ("Marque").inputValue()).toBe("Nectar du Sahel");
    // The country prefix and the separators are dropped and the nine digits left are grouped as 6
    // 55 12 34 56.
    await champ("Téléphone du livreur").fill("+237 655-12-34-56");
    // A point is accepted for the decimal comma, and the last zero goes: 0.750 is shown as 0,75.
    await champ("Poids net").fill("0.750");
    await page.keyboard.press("Tab");
    expect(await champ("Téléphone du livreur").inputValue()).toBe("6 55 12 34 56");
    expect(await champ("Poids net").inputValue()).toBe("0,75");
    // A count of pieces is whole, so the decimal part is gone once the field is left.
    await champ("Pièces par carton").pressSequentially("12,0");
    await page.keyboard.press("Tab");
    expect(await champ("Pièces par carton").inputValue()).toBe("12");
    // No Tab this time: the value is brought down from 150 to the limit of 100 while it is typed,
    // with a message that says so.
    await champ("Remise").pressSequentially("150");
    expect(await champ("Remise").inputValue()).toBe("100");
    await page.getByText("100 au plus").waitFor();
  });
});

test("the menu opens from its button, follows the arrows, and closes on Escape or a press elsewhere", async () => {
  const page = await galerie("parties=Blocs,Fenetres", TELEPHONE);
  const ouvreur = bouton(page, "Menu");
  const menu = page.getByRole("menu", { name: "Mon compte" });
  await ouvreur.click();
  // The menu must start at 0 or later and end at 390 or earlier, the width of the phone.
  const cadre = await menu.boundingBox();
  expect(cadre!.x).toBeGreaterThanOrEqual(0);
  expect(cadre!.x + cadre!.width).toBeLessThanOrEqual(TELEPHONE.width);
  // The card that holds the button is no higher than it, and cuts what leaves it.
  await menu.getByRole("menuitem", { name: "Verrouiller" }).click({ trial: true, timeout: 5000 });
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowDown");
  expect(await page.evaluate(() => document.activeElement?.textContent?.trim())).toBe("Verrouiller");
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "detached" });
  expect(await ouvreur.evaluate((e) => e === document.activeElement)).toBe(true);

  await ouvreur.click();
  // Only the start of a press is sent, with no release and no click, so the menu has to close on
  // the press itself.
  await page.getByText("Boutons", { exact: true }).dispatchEvent("pointerdown");
  await menu.waitFor({ state: "detached" });
  // How many menus are expected after each press: open, closed, open. The last one is left open
  // for the Tab keys below.
  for (const ouvert of [1, 0, 1]) {
    // Sooner, it would be a double tap.
    await presserVu(ouvreur);
    expect(await menu.count()).toBe(ouvert);
  }
  // Tab also goes through the items, and two of them reach the same one as two arrows did. The
  // third leaves the menu, which closes, and lands on the button after its opener.
  for (let n = 0; n < 2; n++) await page.keyboard.press("Tab");
  expect(await page.evaluate(() => document.activeElement?.textContent?.trim())).toBe("Verrouiller");
  await page.keyboard.press("Tab");
  await menu.waitFor({ state: "detached" });
  expect(await page.evaluate(() => document.activeElement?.textContent?.trim())).toBe("Succès");
});

test("tabs are one stop of the keyboard and change with the arrows", async () => {
  const page = await galerie("parties=Blocs");
  const barre = page.getByRole("tablist", { name: "Zones" });
  const choisi = () => barre.locator('[aria-selected="true"]').textContent();
  await barre.getByRole("tab", { name: "Tout" }).focus();
  // An arrow moves the focus and selects at once, with no Enter. From "Hygiène", the last tab,
  // ArrowRight goes round to the first, "Tout".
  await page.keyboard.press("ArrowRight");
  expect(await choisi()).toContain("Les plus vendus");
  await page.keyboard.press("End");
  expect(await choisi()).toContain("Hygiène");
  await page.keyboard.press("ArrowRight");
  expect(await choisi()).toContain("Tout");
  // One Tab leaves the whole bar, though it holds several tabs; if each were a stop, the focus
  // would still be inside.
  await page.keyboard.press("Tab");
  expect(await aLeFocus(page, '[role="tablist"]')).toBe(false);
});

test("a screen keeps what is typed in a tab until somebody gives it up", async () => {
  const page = await galerie("parties=Ecrans");
  const ecran = page.getByRole("region", { name: "Écran à onglets", exact: true });
  const onglet = (name: string) => ecran.getByRole("tab", { name });
  const champ = ecran.getByRole("textbox", { name: "Consigne pour l’atelier" });
  await ecran.getByRole("button", { name: "Écrire la consigne" }).click();
  await champ.fill("Deux coupes");
  // Going to another tab with a text typed asks first. Carrying on must leave both the tab and its
  // text as they were.
  await onglet("Suivi").click();
  await bouton(page, "Continuer la saisie").click();
  expect(await champ.inputValue()).toBe("Deux coupes");
  // By the arrows too.
  await onglet("Consigne").focus();
  await page.keyboard.press("ArrowLeft");
  // Giving up lets the change of tab go through, and the text is gone when one comes back.
  await bouton(page, "Fermer sans enregistrer").click();
  await ecran.getByText("Tout est prêt").waitFor();
  await onglet("Consigne").click();
  expect(await champ.inputValue()).toBe("");
});

test("dates move by day, week and month, within their bounds, and back to now", async () => {
  const page = await galerie("parties=Ecrans");
  const dates = page.getByRole("region", { name: "Dates", exact: true });
  // The three groups are taken by position, in the order of the gallery: day, week, month.
  // Changing that order there would send the presses below to the wrong group.
  const [jour, semaine, mois] = await dates.locator(":scope > div > div").all();
  // The destructured groups may be undefined to the compiler. The default value makes the first
  // parameter accept that, at the price that a group that wasn't found would fall back on the day.
  const presser = (groupe = jour!, name: string) => groupe.getByRole("button", { name }).click();
  // The current week is that of 8 March, so the next one begins on the 15th.
  await presser(semaine, "Semaine suivante");
  await semaine!.getByText("Semaine du 15 mars").waitFor();
  await presser(semaine, "Choisir la semaine");
  // A day picked in the week's calendar stands for its whole week: Thursday 1 April belongs to the
  // one that begins on Monday 29 March.
  await page.getByRole("dialog").getByRole("button", { name: "jeudi 1er avril 2027" }).click();
  await semaine!.getByText("Semaine du 29 mars").waitFor();
  await presser(semaine, "Cette semaine");
  await semaine!.getByText("Semaine du 8 mars").waitFor();
  // Three months back from March 2027, across the new year.
  for (let n = 0; n < 3; n++) await presser(mois, "Mois précédent");
  await mois!.getByText("décembre 2026").waitFor();
  await presser(mois, "Choisir le mois");
  // PageUp goes back a year, from December 2026 to December 2025, and ArrowUp one row of three
  // months, to September. The year is awaited before Enter, so that the choice isn't made on the
  // old one.
  await page.keyboard.press("PageUp");
  await page.keyboard.press("ArrowUp");
  await page.getByRole("dialog").getByText("2025").waitFor();
  await page.keyboard.press("Enter");
  await mois!.getByText("septembre 2025").waitFor();
  await presser(jour, "Choisir le jour");
  await page.getByRole("dialog").getByRole("button", { name: "samedi 20 mars 2027" }).click();
  await jour!.getByText("sam. 20 mars").waitFor();
  // 20 March is the last day this group allows, so the way forward is closed. The week's group
  // reached 1 April above, so the limits belong to each group.
  expect(await jour!.getByRole("button", { name: "Jour suivant" }).isDisabled()).toBe(true);
});

test("a strip of figures cuts none: those without room come at a press", async () => {
  const page = await galerie("parties=Blocs", TELEPHONE);
  const bandeau = page.getByRole("region", { name: "Chiffres de la salle" });
  const figures = bandeau.locator(":scope > div");
  /** Texts that show, each whole. */
  const vus = () =>
    figures.evaluate((element) => {
      const cadre = element.getBoundingClientRect();
      return [...element.querySelectorAll(".chiffres")]
        .filter((chiffre) => chiffre.getBoundingClientRect().top < cadre.bottom)
        .map((chiffre) => {
          const { left, right } = chiffre.getBoundingClientRect();
          return left >= cadre.left && right <= cadre.right ? chiffre.textContent : "cut";
        });
    });
  // With room for a single figure, the one that shows is not the first in the list: "4 / 8" comes
  // before it once all are out. One shown and three hidden agree with the button's text.
  expect(await vus()).toEqual(["138 750 F"]);
  await bandeau.getByRole("button", { name: "Voir les 3 autres" }).click();
  expect(await vus()).toEqual(["4 / 8", "138 750 F", "12 345 678 F", "999 999 999 999 F"]);
  // With enough width nothing is hidden any more, so there must be no button left.
  await page.setViewportSize(ORDINATEUR);
  expect(await bandeau.getByRole("button").count()).toBe(0);
});

test("a strip scrolls with the wheel until its end, and keeps its chosen item clear of the edges", async () => {
  const page = await galerie("parties=Blocs");
  // The strip is the parent of one of its buttons.
  const bande = bouton(page, "Bières").locator("..");
  const place = () => bande.evaluate((e) => e.scrollLeft);
  await bande.scrollIntoViewIfNeeded();
  // The wheel acts on what lies under the mouse, so the strip has to be in view and hovered first.
  await bande.hover();
  const hauteur = () => page.evaluate(() => window.scrollY);
  // Read after the scrolling above, so that it is a fair starting point for telling whether the
  // wheel moved the page.
  const depart = await hauteur();
  // A vertical turn of 100 moves the strip 100 sideways and leaves the page where it was.
  await page.mouse.wheel(0, 100);
  await expect.poll(place).toBe(100);
  expect(await hauteur()).toBe(depart);
  // Far more than is left: the strip stops at its end. Less than 2 px is accepted there, because
  // `scrollLeft` can be a fraction while the two widths are rounded.
  await page.mouse.wheel(0, 5000);
  await expect
    .poll(() => bande.evaluate((e) => e.scrollWidth - e.clientWidth - e.scrollLeft))
    .toBeLessThan(2);
  expect(await page.getByRole("button", { name: "Voir les suivants" }).count()).toBe(0);
  // At the end the strip no longer holds the wheel, and the page scrolls as usual. Otherwise the
  // mouse would be stuck over it.
  await page.mouse.wheel(0, 100);
  await expect.poll(hauteur).toBeGreaterThan(depart);

  // Half hidden at the left, it comes to 48 px of the edge.
  await bande.evaluate((e) => {
    e.scrollLeft = 90;
  });
  // Clicked from within the page: a click by Playwright could scroll the button into view first
  // and hide the movement under test.
  await bouton(page, "Bières").evaluate((e: HTMLElement) => e.click());
  // The distance from the left edge of the strip to that of the chosen item, polled until the
  // scrolling has settled.
  await expect
    .poll(() =>
      bande.evaluate((e) => {
        const choisi = e.querySelector('[aria-pressed="true"]')!;
        return Math.round(choisi.getBoundingClientRect().left - e.getBoundingClientRect().left);
      }),
    )
    .toBe(48);
});

describe("a grid", () => {
  const grille = (page: Page, name: string) => page.getByRole("group", { name, exact: true });
  // The gallery writes in this line what was last pressed, which lets the tests see the outcome of
  // a press.
  const fait = (page: Page) =>
    page.getByRole("region", { name: "Grilles" }).getByRole("status").first().innerText();

  test("is one stop of the keyboard; the arrows go through its cells and the bars over them", async () => {
    const page = await galerie("parties=Grilles");
    // The name of what has the focus: its label or, failing that, the text meant for screen
    // readers.
    const focus = () =>
      page.evaluate(() => {
        const actif = document.activeElement!;
        return actif.getAttribute("aria-label") ?? actif.querySelector(".sr-only")?.textContent;
      });
    // Presses the keys one by one and notes the focus after each, so that a wrong step shows in
    // the list at its place.
    const parcourir = async (...touches: string[]) => {
      const noms = [];
      for (const touche of touches) {
        await page.keyboard.press(touche);
        noms.push(await focus());
      }
      return noms;
    };
    const chambres = grille(page, "Chambres");
    // The column is kept on the way down: the walk starts on the 16th, crosses both bookings and
    // comes out on the 16th of the next room.
    await chambres.getByRole("button", { name: "Réserver 102 le 15" }).focus();
    // Down to two bookings that overlap, one after the other, then to the room below.
    expect(await parcourir("ArrowRight", "ArrowDown", "ArrowDown", "ArrowDown")).toEqual([
      "Réserver 102 le 16",
      "HB-3 M. Diallo",
      "HB-4 Mme Sow",
      "Réserver Suite Wouri le 16",
    ]);
    // A day that is past can't be pressed, and a bar is one step however long.
    expect(await parcourir("ArrowUp", "ArrowUp", "ArrowLeft", "ArrowLeft")).toEqual([
      "HB-4 Mme Sow",
      "HB-3 M. Diallo",
      "Réserver 103 le 12",
      "Réserver 103 le 12",
    ]);
    // The second ArrowLeft changed nothing, so the focus is still on the 12th for Enter to press.
    await page.keyboard.press("Enter");
    expect(await fait(page)).toBe("103 · 12");
    // Of all the cells and bars, one alone can be reached with Tab, and the arrows move that place
    // along. Two would make the grid two stops.
    expect(await chambres.locator('[tabindex="0"]').count()).toBe(1);

    // Where time runs down, and under a day's number.
    await grille(page, "Agenda").getByRole("button", { name: "Agenda de Awa Mbarga, 20:15" }).focus();
    expect(await parcourir("ArrowDown", "ArrowRight", "ArrowUp")).toEqual([
      "Agenda de Awa Mbarga, 20:30",
      "Agenda de Joël Etoundi, 20:30",
      "19:30 Client 371",
    ]);
    // Two events lie under the 8th; after them comes the 15th, the same weekday one row below.
    await grille(page, "mars 2027").getByRole("button", { name: "lundi 8 mars 2027" }).focus();
    expect(await parcourir("ArrowDown", "ArrowDown", "ArrowDown")).toEqual([
      "EV-1 Mariage Abena",
      "EV-2 Séminaire",
      "lundi 15 mars 2027",
    ]);
  });

  test("shows today and now on a phone, and what is touched", async () => {
    // What follows the grids lets each come to the middle, away from the press before.
    const page = await galerie("parties=Grilles,Papiers,Graphiques", TELEPHONE);
    // Today's cell must lie wholly within the visible width of the grid as soon as it opens,
    // without any scrolling by the test.
    const place = await grille(page, "Semaine").evaluate((e) => {
      const [cadre, jour] = [e, e.querySelector("[data-actuel]")!].map((un) => un.getBoundingClientRect());
      return jour!.left >= cadre!.left && jour!.right <= cadre!.right;
    });
    expect(place).toBe(true);
    const agenda = grille(page, "Agenda");
    await agenda.getByRole("button", { name: "15:25 Client 250" }).click();
    expect(await fait(page)).toBe("250");
    await presserVu(agenda.getByRole("button", { name: "Agenda de Awa Mbarga, 20:45" }));
    expect(await fait(page)).toBe("0 · 20:45");
    // An event is a thin line there: the finger that falls below it means it too, and each of two can be touched.
    const mois = grille(page, "mars 2027");
    const jour = mois.getByRole("button", { name: "mercredi 31 mars 2027" });
    await jour.scrollIntoViewIfNeeded();
    // Measured after the scrolling, since the click below goes by position: halfway across the
    // cell and 4 px above its bottom, clear of the thin line.
    const { x, y, width, height } = (await jour.boundingBox())!;
    await page.mouse.click(x + width / 2, y + height - 4);
    await page.getByText("EV-3", { exact: true }).waitFor();
    for (const [evenement, nom] of [
      ["EV-1", "EV-1 Mariage Abena"],
      ["EV-2", "EV-2 Séminaire"],
    ] as const) {
      // The click aims at the part inside the button that is drawn, not at the middle of the
      // button, which could fall on the neighbouring event.
      await mois.getByRole("button", { name: nom }).last().locator("[aria-hidden]").click();
      await page.getByText(evenement, { exact: true }).waitFor();
    }
  });
});

describe("a table of 20,000 rows", () => {
  test.each([ORDINATEUR, TELEPHONE])(
    "is walked through, opened, sorted and chosen from, %o",
    async (ecran) => {
      const page = await galerie("parties=Tableaux", ecran);
      const tableau = page.getByRole("grid", { name: "Articles", exact: true });
      const ouvert = (nom: string) =>
        page.getByRole("region", { name: "Tableaux" }).getByText(nom, { exact: true });
      // The heading is row 1, so article n° 1 has index 2 and n° 20000 has index 20001.
      const rangee = () => page.evaluate(() => document.activeElement?.getAttribute("aria-rowindex"));

      // The `\b` keeps n° 1 from matching n° 10 or n° 19999.
      await tableau.getByRole("row", { name: /n° 1\b/ }).focus();
      await page.keyboard.press("End");
      expect(await rangee()).toBe("20001");
      // One up from index 20001 is 20000, article n° 19999, which Enter opens.
      await page.keyboard.press("ArrowUp");
      await page.keyboard.press("Enter");
      await ouvert("Huile végétale n° 19999").first().waitFor();

      // The row that has the focus stays, however far one scrolls.
      const defilant = tableau.locator("xpath=ancestor::*[contains(@class, 'overflow-y-auto')]");
      // Jumps back to the top without touching the focus, which stays on a row almost 20,000 lines
      // below.
      await defilant.evaluate((e) => e.scrollTo(0, 0));
      await tableau.getByRole("row", { name: /n° 1\b/ }).waitFor();
      expect(await rangee()).toBe("20000");
      // Only the rows near the view, and the focused one, are in the document. A count near 20,000
      // would mean that they are all drawn.
      expect(await tableau.getByRole("row").count()).toBeLessThan(40);

      // A button of a row does its own work only.
      await tableau.getByRole("button", { name: "Étiquette : Savon de ménage n° 3" }).click();
      await page.getByText("Étiquette : Savon de ménage n° 3").waitFor();
      expect(await ouvert("Huile végétale n° 19999").count()).toBe(1);

      // `nth` counts from 0: the second row is ticked with the mouse, then the third with the
      // arrow and Space, which gives two.
      await tableau.getByRole("checkbox", { name: "Sélectionner la ligne" }).nth(1).click();
      await page.keyboard.press("ArrowDown");
      await page.keyboard.press("Space");
      await page.getByRole("toolbar").getByText("2 lignes sélectionnées").waitFor();
      // Shift extends the choice from the third row to the fifth, so rows 2 to 5 are chosen: four,
      // the two from before included.
      await tableau
        .getByRole("checkbox", { name: "Sélectionner la ligne" })
        .nth(4)
        .click({ modifiers: ["Shift"] });
      await page.getByRole("toolbar").getByText("4 lignes sélectionnées").waitFor();
      // With part of the rows chosen, this box empties the choice, and the toolbar goes with it.
      await tableau.getByRole("checkbox", { name: "Tout sélectionner" }).click();
      expect(await page.getByRole("toolbar").count()).toBe(0);

      // The phone sorts through a panel, the desktop by pressing the column's heading. Both must
      // lead to the same first row.
      if (ecran === TELEPHONE) {
        await bouton(page, "Filtrer et trier").click();
        await page
          .getByRole("group", { name: "Filtrer et trier" })
          .getByLabel("Trier par")
          .selectOption("Valeur");
      } else await tableau.getByRole("button", { name: "Valeur" }).click();
      // Row 0 is the heading. The dot in the pattern stands for the separator of thousands,
      // whichever kind of space it is.
      await expect.poll(() => tableau.getByRole("row").nth(1).innerText()).toMatch(/536.900/);
    },
  );
});

// One row less, and each would do with a sheet less: repeated headings count, and the foot of the invoice, which falls
// between two sheets.
test.each([
  ["Relevé", STYLE_RELEVE, corpsReleve(106), 4],
  ["Facture", STYLE_DOCUMENT_A4, corpsFacture(49), 3],
])("the preview of a %s breaks its pages where the printer does", async (nom, style, corps, pages) => {
  const page = await galerie("parties=Papiers");
  const apercu = page.getByRole("region", { name: nom, exact: true });
  await apercu.getByRole("button", { name: "Page suivante" }).click();
  // The preview gives its own count of pages, held below against that of a printed file.
  await apercu.getByRole("status").getByText(`Page 2 sur ${pages}`).waitFor();

  // Opened in the same context, so it is closed along with the gallery when the test ends.
  const papier = await page.context().newPage();
  // The same style and body are laid out alone, for the browser's own printing to break into
  // pages. The doctype keeps it out of quirks mode, where sizes could differ.
  await papier.setContent(`<!doctype html><style>${style}</style>${corps}`);
  const pdf = await papier.pdf({ preferCSSPageSize: true });
  // latin1 turns each byte into one character, so a binary file can be searched as text. The `\b`
  // leaves out `/Pages`, the node that groups the pages, which would add to the count.
  expect(pdf.toString("latin1").match(/\/Type\s*\/Page\b/g)).toHaveLength(pages);
});

test("the reading goes on from the name of the step that came", async () => {
  const page = await galerie("parties=Papiers");
  const etapes = page.getByRole("region", { name: "Étapes", exact: true });
  await etapes.getByRole("button", { name: "Continuer" }).click();
  // The focus follows the new step; left on the button, a screen reader would not tell that the
  // content changed.
  expect(await etapes.locator('[aria-current="step"]').innerText()).toContain("Colonnes");
  expect(await aLeFocus(page, '[aria-current="step"]')).toBe(true);
});

describe("PIN pad", () => {
  test("takes the keyboard, but neither what a field receives nor what a window above it does", async () => {
    const page = await galerie("parties=Champs,Fenetres");
    // The pattern fits both the singular, "0 chiffre saisi", and the plural.
    const points = page.getByRole("img", { name: /chiffres? saisi/ }).first();
    const valider = page.getByRole("button", { name: "Valider" }).first();
    // The key 3 of a French keyboard, without Shift.
    await page.locator("body").dispatchEvent("keydown", { key: '"', code: "Digit3" });
    expect(await valider.isDisabled()).toBe(true);
    // At three digits the code can't be validated yet, so Enter must leave them as they are.
    await page.keyboard.press("Enter");
    expect(await points.getAttribute("aria-label")).toBe("3 chiffres saisis");
    // Three digits and four more would make seven; the pad stops at six and ignores the last.
    for (const touche of "4567") await page.keyboard.press(touche);
    expect(await points.getAttribute("aria-label")).toBe("6 chiffres saisis");
    await page.keyboard.press("Backspace");
    // One dot is drawn for each digit, five after the erasing.
    expect(await points.locator("span").count()).toBe(5);

    await page.getByLabel("Téléphone", { exact: true }).fill("");
    // Digits typed in a field belong to it, and the 8 pressed with the window open goes no further
    // than the window. The count is still five after both.
    await page.getByLabel("Téléphone", { exact: true }).pressSequentially("699");
    await bouton(page, "Ouvrir une fenêtre").click();
    await page.keyboard.press("8");
    await page.keyboard.press("Escape");
    expect(await points.getAttribute("aria-label")).toBe("5 chiffres saisis");

    // The button that opened the window has the focus again: Enter presses it, or ends a code typed since.
    await page.keyboard.press("Enter");
    await page.getByRole("dialog").waitFor();
    await page.keyboard.press("Escape");
    // The 8 makes six digits. This time Enter sends the code, which empties the pad, and does not
    // press the focused button: no window opens.
    await page.keyboard.press("8");
    await page.keyboard.press("Enter");
    expect(await points.getAttribute("aria-label")).toBe("0 chiffre saisi");
    expect(await page.getByRole("dialog").count()).toBe(0);
  });
});

describe("money field", () => {
  test.each([
    {
      devise: "XAF",
      langue: "fr",
      cas: [
        ["1500", "1 500", "1500"],
        ["0005", "5", "5"],
        ["12a3", "123", "123"],
        ["12345678901", "1 234 567 890", "1234567890"],
        ["1500,00", "1 500,00", "1500"],
        ["1.500.000", "1 500 000", "1500000"],
      ],
    },
    { devise: "XAF", langue: "en", cas: [["15000", "15,000", "15000"]] },
    {
      devise: "XAF",
      langue: "es",
      cas: [
        ["1500", "1.500", "1500"],
        ["1500,00", "1.500,00", "1500"],
        ["1.500.000", "1.500.000", "1500000"],
      ],
    },
    {
      devise: "AOA",
      langue: "fr",
      cas: [
        ["12,555", "12,55", "1255"],
        ["12,", "12,", "1200"],
        [",", ",", ""],
      ],
    },
  ])("$devise in $langue: shows what is typed and gives minor units", async ({ devise, langue, cas }) => {
    const page = await galerie(`parties=Champs&devise=${devise}&langue=${langue}`);
    const champ = page.getByRole("textbox", { name: "Somme remise" });
    // One entry for each case, in the same form: what was typed, what the field shows, the amount
    // in minor units. XAF has no decimals, so 1500,00 gives 1500; AOA has two, so 12,555 is cut to
    // 12,55 and gives 1255. A lone comma gives no amount. In Spanish the point separates the
    // thousands.
    const lus: (string | null)[][] = [];
    for (const [tape = ""] of cas) {
      await champ.fill("");
      // Typed key by key, so that the grouping is redone at each digit with the caret in the
      // middle of the work, which setting the value at once would not try.
      await champ.pressSequentially(tape);
      // The typed text is kept with the results, so that a failed comparison shows which case it
      // comes from.
      lus.push([
        tape,
        await champ.inputValue(),
        await page.getByLabel("Somme en petites unités").textContent(),
      ]);
    }
    expect(lus).toEqual(cas);
  });

  test("keeps the caret in place, follows its owner and the currency", async () => {
    const page = await galerie("parties=Champs");
    const champ = page.getByRole("textbox", { name: "Somme remise" });
    await champ.fill("1234567");
    await page.keyboard.press("Home");
    await page.keyboard.press("ArrowRight");
    // The caret stands after the 1, so 99 gives 199 234 567. A caret thrown to the end by the
    // regrouping would give 123 456 799 or another mix.
    await page.keyboard.type("99");
    expect(await champ.inputValue()).toBe("199 234 567");
    await page.keyboard.press("Backspace");
    await page.keyboard.press("Backspace");
    expect(await champ.inputValue()).toBe("1 234 567");

    // The value is set from outside the field, which has to show it.
    await bouton(page, "9000").click();
    expect(await champ.inputValue()).toBe("9 000");
    // The amount stays at 9000 minor units; with two decimals it reads 90,00.
    await page.getByRole("tab", { name: "AOA" }).click();
    expect(await champ.inputValue()).toBe("90,00");

    await champ.fill("125");
    // The caret goes before the 5, and the comma and the 7 are put in there: 125 becomes 12,75.
    await page.keyboard.press("ArrowLeft");
    await page.keyboard.type(",7");
    expect(await champ.inputValue()).toBe("12,75");
  });
});

test("chart axes count in whole units of the currency", async () => {
  // Opens a gallery in the given currency and reads the same bar twice: its spoken name in full
  // and the short figure drawn at its top.
  const haut = async (devise: string) => {
    const page = await galerie(`parties=Graphiques&devise=${devise}`);
    const barre = page.getByRole("img", { name: /^10 h à 11 h/ });
    return {
      nom: await barre.getAttribute("aria-label"),
      sommet: await barre.locator("> span").nth(1).textContent(),
    };
  };
  expect(await haut("XAF")).toEqual({
    nom: "10 h à 11 h : 150 000 F · Vendredi dernier : 180 000 F",
    sommet: "150 k",
  });
  // The same 150,000 minor units are 1 500,00 here, so the short figure is 1,5 k. Dividing the raw
  // number by a thousand would give 150 k in both currencies.
  expect(await haut("AOA")).toEqual({
    nom: "10 h à 11 h : 1 500,00 Kz · Vendredi dernier : 1 800,00 Kz",
    sommet: "1,5 k",
  });
});

test("a line ends before a day that isn't over, which stands apart from it", async () => {
  const page = await galerie("parties=Graphiques");
  const lignes = page.getByRole("group", { name: "Ventes et résultat par jour" }).locator("polyline");
  // Points are separated by spaces, so the length after the split is the number of days on each
  // line.
  const points = await lignes.evaluateAll((toutes) =>
    toutes.map((ligne) => ligne.getAttribute("points")?.split(" ").length),
  );
  // The earlier month is whole.
  expect(points).toEqual([11, 12, 11]);
});

test("a chosen picture becomes its central square on white, small enough, or says why not", async () => {
  const page = await galerie("parties=Papiers");
  const photo = (dessin: "bandes" | "bruit" | "texte") =>
    page.evaluate(async (genre) => {
      // The gallery puts this function on `window`, so it runs in the browser, where the canvas
      // and the image decoder are.
      const { photoEnDataUrl } = window as unknown as { photoEnDataUrl(fichier: File): Promise<string> };
      // The noise is made at the final size of 320, so no scaling smooths it. The bands are drawn
      // at 400 by 300, which leaves something to cut at the sides.
      const toile = new OffscreenCanvas(genre === "bruit" ? 320 : 400, genre === "bruit" ? 320 : 300);
      const pinceau = toile.getContext("2d")!;
      if (genre === "bruit") {
        const points = pinceau.createImageData(320, 320);
        // `getRandomValues` refuses more than 65,536 bytes at a time. The 320 × 320 × 4 = 409,600
        // bytes take seven turns, the last one shorter.
        for (let i = 0; i < points.data.length; i += 65_536)
          crypto.getRandomValues(points.data.subarray(i, i + 65_536));
        // Every fourth byte is the opacity; set to 255 so that the noise isn't faded by
        // transparent pixels.
        for (let i = 3; i < points.data.length; i += 4) points.data[i] = 255;
        pinceau.putImageData(points, 0, 0);
      } else {
        // Red bands at the sides, which the square leaves out; the middle stays transparent.
        pinceau.fillStyle = "#ff0000";
        // The central square of 300 runs from x = 50 to 350. The bands stop at 48 and start again
        // at 352, 2 px clear of it, so that scaling doesn't draw their red in.
        pinceau.fillRect(0, 0, 48, 300);
        pinceau.fillRect(352, 0, 48, 300);
      }
      const contenu = genre === "texte" ? "bonjour" : await toile.convertToBlob();
      const type = genre === "texte" ? "text/plain" : "image/png";
      try {
        const adresse = await photoEnDataUrl(new File([contenu], "photo", { type }));
        const image = new Image();
        image.src = adresse;
        // Waits until the picture can be drawn; before that its size and pixels can't be relied
        // on.
        await image.decode();
        const lecture = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
        lecture.drawImage(image, 0, 0);
        // One pixel at mid-height, with its opacity. Above 245 counts as 255, because lossy
        // compression can shift white slightly.
        const couleur = (x: number) =>
          [...lecture.getImageData(x, 160, 1, 1).data].map((c) => (c > 245 ? 255 : c));
        return {
          taille: [image.width, image.height],
          gauche: couleur(6),
          droite: couleur(313),
          milieu: couleur(160),
        };
      } catch (erreur) {
        // The message is handed back as the result, so that a refusal is compared in the same way
        // as a success.
        return (erreur as Error).message;
      }
    }, dessin);
  const blanc = [255, 255, 255, 255];
  // The points at 6 and 313 lie near the two edges: 6 of 320 falls at about x = 56 of the drawing,
  // just past the red band. The middle was transparent and must have become white.
  expect(await photo("bandes")).toEqual({ taille: [320, 320], gauche: blanc, droite: blanc, milieu: blanc });
  expect(await photo("texte")).toBe("Ce fichier n’est pas une image.");
  expect(await photo("bruit")).toBe("Photo trop détaillée : essayez-en une autre.");
});

test("a picture for papers keeps its shape, and the paper around a signature disappears", async () => {
  const page = await galerie("parties=Papiers");
  // Draws a picture of the given size, has it prepared for the given use, and returns its new
  // size, its opacity in the ink and in the paper, and whether it is light enough.
  const preparer = (sorte: string, largeur: number, hauteur: number, bruit = false) =>
    page.evaluate(
      async ([genre, large, haut, bruite]) => {
        const { preparerImageDocument } = window as unknown as {
          preparerImageDocument(f: File, sorte: string): Promise<string>;
        };
        const toile = new OffscreenCanvas(large, haut);
        const pinceau = toile.getContext("2d")!;
        pinceau.fillStyle = "#ffffff";
        pinceau.fillRect(0, 0, large, haut);
        pinceau.fillStyle = "#102040";
        // The left half is dark ink and the right half stays white paper, so one point in each
        // tells them apart.
        pinceau.fillRect(0, 0, large / 2, haut);
        if (bruite) {
          // The noise replaces the drawing, opacity included, as that byte is left random here.
          // The 255 expected of the paper then shows that a logo comes out opaque.
          const points = pinceau.createImageData(large, haut);
          for (let i = 0; i < points.data.length; i += 65_536)
            crypto.getRandomValues(points.data.subarray(i, i + 65_536));
          pinceau.putImageData(points, 0, 0);
        }
        const image = new Image();
        image.src = await preparerImageDocument(
          new File([await toile.convertToBlob()], "image", { type: "image/png" }),
          genre,
        );
        await image.decode();
        const lecture = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
        lecture.drawImage(image, 0, 0);
        // The fourth value of a pixel is its opacity: 0 is transparent, 255 is solid.
        const opacite = (x: number) => lecture.getImageData(x, 5, 1, 1).data[3];
        // The points lie 5 px from the left and right edges, one in each half. The weight is the
        // length of the data URL in characters, 110,000 at most.
        return {
          taille: [image.width, image.height],
          encre: opacite(5),
          papier: opacite(image.width - 5),
          leger: image.src.length <= 110_000,
        };
      },
      [sorte, largeur, hauteur, bruit] as const,
    );
  // A small logo keeps its size and its white paper.
  expect(await preparer("logo", 200, 100)).toMatchObject({ taille: [200, 100], encre: 255, papier: 255 });
  // Reduced to 380 wide with its proportions kept: 900 × 380 / 1200 = 285. The paper of a stamp
  // becomes transparent and the ink stays solid.
  expect(await preparer("cachet", 1200, 900)).toMatchObject({ taille: [380, 285], encre: 255, papier: 0 });
  // Noise compresses badly, yet a document picture must come out under the limit, where the photo
  // in the test above is refused with a message.
  expect(await preparer("logo", 900, 390, true)).toMatchObject({ leger: true, papier: 255 });
});
