/*
 * Checks what the interface does with presses that come too early, twice, or on something that has
 * just changed place. milieu measures a point, marteler presses there whatever has come under it
 * since, and parution gives the time a text came up, from which the next press is dated. Ordinary
 * Playwright clicks wait for their target, so they serve only for the steps around the gesture
 * being tested. Fixed pauses separate one gesture from the next and leave a wrong effect time to
 * show before the page, or what terrain has received, is read.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { garnirEpicerie } from "./outils/epicerie";
import { marteler, milieu, parution } from "./outils/marteler";
import { aller, bouton, TELEPHONE } from "./outils/page";
import { codeDe, ouvrirCaisse, seConnecter } from "./outils/session";
import { type OptionsAppareil, ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

/**
 * The id doubles as the name, so the names given to one device must differ, and the "Retirer …"
 * buttons can be found by them.
 */
const imprimante = (id: string) => ({ id, nom: id, type: "systeme", tickets: false, postes: [] });

/** The hardware settings of a device that has printers. */
async function materiel(page: Page, ...noms: string[]) {
  // An init script runs before the page's own scripts, so it must be registered before goto. It
  // runs again at each full load and would put removed printers back; the later goto calls change
  // only the part after #, which doesn't reload the page.
  await page.addInitScript(
    (reglages) => localStorage.setItem("mavek_materiel", reglages),
    JSON.stringify({ imprimantes: noms.map(imprimante) }),
  );
  await page.goto("/#/connexion");
}

async function toucherDeuxFois(page: Page, cible: Locator) {
  // The centre is measured once, so the second press, 100 ms later, falls on the same spot even if
  // the target has moved or gone.
  await marteler(page, await milieu(cible), [100]);
  // Nobody goes on to the next one sooner.
  await page.waitForTimeout(600);
}

/** Presses, and once more at the same spot as `attendu` has just come up: nobody can have read it. */
async function insister(page: Page, cible: Locator, attendu: string) {
  // Measured before the first press, since the target may be gone by the second.
  const ici = await milieu(cible);
  // The watch starts before the press that brings the text up, and isn't awaited yet: awaiting it
  // here would block, as nothing has been pressed.
  const parue = parution(page, attendu);
  await marteler(page, ici);
  // The second press is dated 400 ms after the text came up.
  await marteler(page, ici, [], (await parue) + 400);
  await page.waitForTimeout(1_000);
}

test("a double tap does once what a single one does, and nothing to what took its place", async () => {
  const page = await terrain.appareilAppaire("Caisse", TELEPHONE);
  await materiel(page, "Bar", "Cuisine", "Terrasse");
  await toucherDeuxFois(page, bouton(page, /Mireille/));
  // The first tap opens the PIN pad under the finger; the second must not type a digit there.
  await page.getByRole("img", { name: "0 chiffre saisi" }).waitFor();
  await bouton(page, "Changer d'utilisateur").click();

  await seConnecter(page, "awa");
  await page.goto("/#/admin?onglet=materiel");
  const ticketAuto = page.getByRole("switch", { name: "Ticket à chaque vente payée" });
  await toucherDeuxFois(page, ticketAuto);
  // Two toggles would have brought the switch back to "false".
  expect(await ticketAuto.getAttribute("aria-checked")).toBe("true");
  await toucherDeuxFois(page, bouton(page, "Retirer Bar"));
  // Three printers less one. If the second tap had counted, it would have removed the printer that
  // moved up into the same place, leaving one.
  expect(await bouton(page, /^Retirer/).count()).toBe(2);
  // What can still be undone doesn't leave with a tap on its text.
  const avis = page.getByRole("status").filter({ hasText: "Imprimante retirée" });
  // If this tap closed the notice, the "Annuler" below would no longer be there to press.
  await avis.getByText("Imprimante retirée").tap();
  await avis.getByRole("button", { name: "Annuler" }).tap();
  // It would leave by itself after 8 s.
  await avis.waitFor({ state: "detached", timeout: 5_000 });
  await bouton(page, "Retirer Bar").waitFor();
  await toucherDeuxFois(page, bouton(page, "Mon compte"));
  await page.getByRole("group", { name: "Mon compte" }).waitFor();
});

test("notices stand over the header, one at a time, and let the mouse through to what they hide", async () => {
  const page = await terrain.appareilAppaire();
  await materiel(page, "Bar", "Cuisine", "Terrasse", "Salle");
  await seConnecter(page, "awa");
  await page.goto("/#/admin?onglet=materiel");
  for (const nom of ["Bar", "Cuisine", "Terrasse"]) {
    await bouton(page, `Retirer ${nom}`).click();
    // The next one comes up in its place.
    await page.waitForTimeout(600);
  }
  const avis = page.getByRole("status").filter({ hasText: "Imprimante retirée" });
  // Three removals, but only the notice of the last one is shown; the list must have exactly one
  // element.
  expect(await avis.allInnerTexts()).toEqual([expect.stringContaining("Terrasse")]);
  const [cadre, entete] = await Promise.all([avis, page.getByRole("banner")].map((un) => un.boundingBox()));
  // The bottom edge of the notice is compared with the header's height, which takes the header to
  // start at the top of the window.
  expect(cadre!.y + cadre!.height).toBeLessThanOrEqual(entete!.height);
  // The position is chosen under the notice. Playwright clicks only if the target would receive
  // the event, so a notice that caught the mouse would make this time out.
  await bouton(page, "Rechercher partout").click({ timeout: 5_000, position: { x: 60, y: 20 } });
  await page.keyboard.press("Escape");
  await bouton(page, "Voir 2 autres avis").click();
  // The one already visible plus the two that were folded away.
  expect(await avis.count()).toBe(3);
});

test.each<[string, OptionsAppareil]>([
  ["a small PC", { viewport: { width: 1024, height: 600 } }],
  ["a phone that lies", { ...TELEPHONE, viewport: { width: 915, height: 412 } }],
])(
  "on %s, whoever presses again as nothing happens yet pays nothing, then reads what to give back",
  async (_, options) => {
    // The shop is stocked before the device enters, so that the search below finds its articles.
    garnirEpicerie(terrain);
    const page = await terrain.entrer("mireille", options);
    await aller(page, "#/vente");
    await ouvrirCaisse(page, 0);
    await page.getByPlaceholder("Scanner ou chercher un article…").fill("riz");
    await bouton(page, /Riz parfumé/).click();
    const [encaisser, valider] = [bouton(page, /^Encaisser/).last(), bouton(page, /^Valider le paiement/)];
    await insister(page, encaisser, "Valider le paiement");
    await page.keyboard.press("Escape");
    // The payment must be gone before parution watches for the same text again, so that it sees
    // the new opening and not the old one.
    await valider.waitFor({ state: "detached" });
    // Nor does whoever presses something else meanwhile: the page was busy, and hears of it once the payment is there.
    const parue = parution(page, "Valider le paiement");
    // This press is dated two seconds back, and the next one 300 ms before the payment came up.
    // Both reach a page that has since changed, and the second falls on the button that would pay.
    await marteler(page, await milieu(encaisser), [], Date.now() - 2_000);
    await marteler(page, await milieu(valider), [], (await parue) - 300);
    await page.waitForTimeout(1_000);
    expect(terrain.recus("paiement")).toEqual([]);
    // Three presses, 900 and 700 ms apart. One of them pays; those that come after must neither
    // pay again nor close the screen that says what to give back.
    await marteler(page, await milieu(valider), [900, 700]);
    const encaissee = page.getByRole("heading", { name: "Vente encaissée" });
    await encaissee.waitFor();
    await page.waitForTimeout(1_000);
    expect(await encaissee.isVisible()).toBe(true);
    await expect.poll(() => terrain.recus("paiement")).toHaveLength(1);
  },
);

test("what an article asks stays for a hand that goes on to the next ones, until it pauses", async () => {
  garnirEpicerie(terrain);
  const page = await terrain.entrer("mireille", TELEPHONE);
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 0);
  const [eau, huile] = [bouton(page, /Eau minérale/), bouton(page, /Huile végétale/)];
  // Both points are taken before the question opens over the articles.
  const [premier, suivant] = [await milieu(eau), await milieu(huile)];
  const parue = parution(page, "À l’unité");
  await marteler(page, premier);
  // Three presses, about 100, 400 and 700 ms after the question came up, where the next article
  // was. None may close the question.
  await marteler(page, suivant, [300, 300], (await parue) + 100);
  const question = page.getByRole("dialog", { name: /Eau minérale/ });
  await page.waitForTimeout(600);
  expect(await question.isVisible()).toBe(true);
  // The same press at the same spot does close it now, because the hand has paused for more than
  // 600 ms: the earlier ones were ignored for their timing, not for their place.
  await marteler(page, suivant);
  await question.waitFor({ state: "detached" });
});

test("on a phone, a table touched twice takes no dish, and its order isn't sent before it was seen", async () => {
  const page = await terrain.entrer("idriss", TELEPHONE);
  await insister(page, bouton(page, /Table 5/), "Poulet DG");
  await bouton(page, /^Commande · 0 article/).waitFor();
  // The same one counts each time.
  await marteler(page, await milieu(bouton(page, /^Ndolé/).last()), [80, 80]);
  await insister(page, bouton(page, /^Commande · 3 articles/), "Envoyer");
  // Neither an order line nor a dispatch has left the phone, though three dishes are in the order
  // and "Envoyer" came up under the finger.
  expect([terrain.recus("ligne"), terrain.recus("envoi_caisse")]).toEqual([[], []]);
  await bouton(page, /^Envoyer/).waitFor();
});

test("a finger doesn't accept the request that has just come up in the place of another", async () => {
  // Writes the request directly, as if it came from another device, so that it can arrive between
  // measuring the button and pressing it. The _id is built from motif, so each call needs a
  // different one.
  const demander = (motif: string, montant: number) =>
    terrain.operations().ecrire([
      {
        _id: `demande_achat:${motif}`,
        type: "demande_achat",
        creeLe: terrain.serveur.plateforme.heure(),
        nature: "depense",
        parId: "utilisateur:carine",
        poste: "bar",
        motif,
        montant,
      },
    ] as never[]);
  demander("Charbon", 2_000);
  const page = await terrain.entrer("joel", TELEPHONE);
  await aller(page, "#/demandes");
  await page.getByText("Charbon").waitFor();
  const valider = bouton(page, "Valider").last();
  // In the place of the first comes the new one, and then that one, which another has pushed there.
  for (const motif of ["Glace", "Gaz"]) {
    // What one has pressed before asks for nothing any more.
    await page.waitForTimeout(600);
    // Measured again at each turn, before the new request shifts the list.
    const ici = await milieu(valider);
    const parue = parution(page, motif);
    demander(motif, 90_000);
    await marteler(page, ici, [], (await parue) + 100);
    await page.waitForTimeout(1_000);
    expect(terrain.recus("demande_achat_decision")).toEqual([]);
  }
  // A press made once the list has been still for a second is accepted, so the zero above doesn't
  // come from a button that never answers.
  await marteler(page, await milieu(valider));
  await expect.poll(() => terrain.recus("demande_achat_decision")).toHaveLength(1);
});

test("two keys of the PIN pad pressed at once are two digits, and Back closes what is open on the first screen", async () => {
  const page = await terrain.appareilAppaire("Caisse", TELEPHONE);
  await page.goto("/");
  await bouton(page, /Mireille/).tap();
  await page.waitForTimeout(600);
  // exact keeps "1" and "2" from matching longer names that contain these digits.
  const [un, deux] = await Promise.all(
    ["1", "2"].map((nom) => milieu(page.getByRole("button", { name: nom, exact: true }))),
  );
  // Where they are next to each other.
  const bord = (un!.x + deux!.x) / 2;
  // The two presses are only 18 px apart, one on each side of the border, and follow each other at
  // once. They must not be taken for a double tap on a single key.
  for (const x of [bord - 9, bord + 9]) await marteler(page, { x, y: un!.y });
  await page.getByRole("img", { name: "2 chiffres saisis" }).waitFor();
  // Clears the two digits, or the code typed next would be added to them.
  await page.keyboard.press("Backspace");
  await page.keyboard.press("Backspace");
  await page.keyboard.type(codeDe("mireille"));
  await page.keyboard.press("Enter");

  const compte = page.getByRole("group", { name: "Mon compte" });
  // The second turn checks that going back once leaves the menu able to open and close the same
  // way again.
  for (const _ of [1, 2]) {
    await bouton(page, "Mon compte").tap();
    await compte.waitFor();
    await page.goBack();
    await compte.waitFor({ state: "detached" });
    // The button is still there, so Back has closed the menu without leaving the screen.
    await bouton(page, "Mon compte").waitFor();
  }
});
