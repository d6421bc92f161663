/*
 * Works a shop's till through a browser, from opening and selling to cash movements, returns and
 * closing, and compares the figures on screen with the documents that reached the server. Each
 * test starts on a new terrain stocked with grocery articles, and a till must be open before
 * anything is sold. Several tests open a second window in the same browser context, or write a
 * document straight to the server, to play another till at work on the same sale. Reloads stand
 * for power cuts: what was typed must come back, and no movement may be lost or recorded twice.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Paiement } from "@/core/data/documents/ventes";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { verifierVue } from "./outils/accessibilite";
import { garnirEpicerie } from "./outils/epicerie";
import { aller, fenetre, ligneBilan, presserVu, TELEPHONE } from "./outils/page";
import { ouvrirCaisse, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
// The articles go into the terrain just opened, so the order matters, and no sale of one test
// changes the stock of the next.
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

/**
 * Sells the articles in one ticket and returns with the screen ready for another. The same name
 * given twice adds two of it. The payment is confirmed without typing an amount, so it relies on
 * what the window proposes.
 */
async function vendre(page: Page, ...articles: string[]) {
  await aller(page, "#/vente");
  for (const article of articles) await page.getByRole("button", { name: article }).first().click();
  await page.getByRole("button", { name: /^Encaisser/ }).click();
  await fenetre(page, "Encaissement")
    .getByRole("button", { name: /^Valider/ })
    .click();
  await page.getByRole("button", { name: "Vente suivante" }).click();
}

/** Level of an article by the documents that reached the server. */
function stock(articleId: string): number | undefined {
  const { plateforme } = terrain.serveur;
  const catalogue = plateforme.catalogue(terrain.etablissement.id);
  const operations = terrain.operations();
  const liste = (type: string) => operations.documents(type) as never[];
  // Starts from empty collections and fills in just those passed here. The result is undefined for
  // an article the calculation doesn't know, which lets a caller poll until the documents have
  // arrived.
  return calculerStock({
    ...COLLECTIONS_VIDES,
    articles: catalogue.documents("article") as never[],
    mouvements: liste("mouvement"),
    inventaires: liste("inventaire"),
    lignes: liste("ligne"),
    annulations: liste("annulation"),
    retours: liste("retour"),
  }).get(articleId)?.quantite;
}

test("a till is opened, sells, moves cash, takes an article back and closes; every figure agrees", async () => {
  const page = await terrain.entrer("mireille");
  await aller(page, "#/caisse");
  await page.getByRole("button", { name: "Compter billet par billet" }).click();
  await fenetre(page, "Compter le fond de caisse").getByLabel("Billets de 10 000", { exact: true }).fill("2");
  // The float is 2 × 10,000 + 2 × 2,000 + 2 × 500 = 25,000. The three kinds are entered by a
  // field, by the plus button and by a field again, so both ways must feed one total.
  for (let n = 0; n < 2; n++)
    await page.getByRole("button", { name: "Un de plus : Billets de 2 000" }).click();
  await page.getByLabel("Pièces de 500", { exact: true }).fill("2");
  await page.getByRole("button", { name: "Utiliser ce total" }).click();
  await fenetre(page, "Compter le fond de caisse").waitFor({ state: "detached" });
  // Nothing is clicked here. The focus must have come back from the count, and Enter must move it
  // on to the mobile money field, where the typed digits land.
  await page.keyboard.press("Enter");
  await page.keyboard.type("120000");
  // The dot stands for whatever space separates the thousands, which need not be an ordinary one.
  await expect.poll(() => page.getByLabel("MTN Mobile Money").inputValue()).toMatch(/^120.000$/);
  // A balance left blank isn't taken as zero: the till can't open until 0 is typed for Orange
  // Money.
  await expect.poll(() => page.getByRole("button", { name: "Ouvrir la caisse" }).isDisabled()).toBe(true);
  await page.getByLabel("Orange Money").fill("0");
  await page.getByRole("button", { name: "Ouvrir la caisse" }).dblclick();
  await page.getByRole("heading", { name: "Ma caisse" }).waitFor();

  // Two milks and a soap make 5,650. One milk is 2,650, as the return below shows, so the soap is
  // 350.
  await vendre(page, "Lait en poudre 400 g", "Lait en poudre 400 g", "Savon de ménage");

  // A cashier needs a manager's code to take cash out.
  await page.getByRole("button", { name: "Sortie d'espèces" }).click();
  const sortie = fenetre(page, "Sortie d'espèces");
  // One franc more than the drawer holds: 25,000 + 5,650 = 30,650. The limit is checked before any
  // code is asked for, and the lower amount then goes through in the same window.
  await sortie.getByLabel("Montant").fill("30651");
  await sortie.getByRole("button", { name: "Produits d’entretien" }).click();
  await sortie.getByRole("button", { name: "Demander la validation" }).click();
  await sortie.getByText("D’après la caisse, le tiroir ne contient que 30 650 F.").waitFor();
  await sortie.getByLabel("Montant").fill("1500");
  await sortie.getByRole("button", { name: "Demander la validation" }).click();
  await page.keyboard.type("417300");
  await page.keyboard.press("Enter");
  await page.getByText("Sortie d'espèces enregistrée").waitFor();

  // Reloads the page, signs in again and finds the ticket by its soap. A reload clears the page's
  // memory, so anything still filled in afterwards was stored. The window is returned so that both
  // calls can go on from it.
  const ouvrirRetour = async () => {
    await page.reload();
    await seConnecter(page, "mireille");
    await aller(page, "#/vente");
    await page.getByRole("button", { name: "Retour d’articles" }).click();
    await fenetre(page, "Retour d’articles")
      .getByRole("button", { name: /Savon de ménage/ })
      .click();
    return fenetre(page, /^Retour sur le ticket/);
  };
  let retour = await ouvrirRetour();
  await retour.getByRole("button", { name: "Rendre un Lait en poudre 400 g de plus" }).click();
  await retour.getByRole("button", { name: "Article défectueux" }).click();
  // The power goes before it is confirmed: the articles and the reason are still there.
  retour = await ouvrirRetour();
  await retour.getByText("Reprise de votre saisie").waitFor();
  const confirmer = retour.getByRole("button", { name: /^(Confirmer|Demander la validation)$/ });
  // The button's label tells whether this return needs a manager's code. It has to be read before
  // the click, which may replace it.
  const avecCode = (await confirmer.innerText()) !== "Confirmer";
  // The double click must refund once: the rows below have a single return of 2,650.
  await confirmer.dblclick();
  if (avecCode) {
    await page.keyboard.type("417300");
    await page.keyboard.press("Enter");
  }
  await page.getByText("Retour remboursé").waitFor();
  await retour.waitFor({ state: "detached" });

  await aller(page, "#/caisse");
  await expect.poll(() => ligneBilan(page, "Espèces attendues").innerText()).toBe("26 500 F");
  // The header row is dropped, then the first amount followed by F is taken from each row, with
  // its sign if it has one. Special spaces are turned into plain ones first, so that the
  // comparison holds.
  const montants = (await page.getByRole("row").allInnerTexts())
    .slice(1)
    .map((texte) => /([+−] )?\d[\d ]* F/.exec(texte.replace(/\s/g, " "))?.[0]);
  // The latest comes first: return, cash taken out, sale. Together they explain the 26,500
  // expected: 25,000 + 5,650 − 1,500 − 2,650.
  expect(montants).toEqual(["− 2 650 F", "− 1 500 F", "5 650 F"]);
  // The page sends its documents in its own time, so the first level is polled. The soap left in
  // the same sale as the milk and can then be read at once.
  await expect.poll(() => stock("article:lait")).toBe(39);
  expect(stock("article:savon")).toBe(59);

  // Height of the closing button on the page, taken before and after the gap is shown: the message
  // must not push the button away from under a finger.
  const place = async () =>
    (await page.getByRole("button", { name: "Clôturer et imprimer" }).boundingBox())?.y;
  const avant = await place();
  await page.getByLabel("Espèces comptées").fill("26000");
  await page.getByText("Manque de 500 F").waitFor();
  expect(await place()).toBe(avant);
  // A look at something else doesn't cost the count.
  await aller(page, "#/vente");
  await aller(page, "#/caisse");
  await expect.poll(() => page.getByLabel("Espèces comptées").inputValue()).toBe("26 000");
  await page.getByLabel("MTN Mobile Money").fill("120000");
  await page.getByLabel("Orange Money").fill("0");
  await page.getByRole("button", { name: "Clôturer et imprimer" }).click();
  await page.getByRole("button", { name: "Confirmer la clôture" }).dblclick();
  await page.getByRole("heading", { name: "Caisse clôturée" }).waitFor();
  await expect.poll(() => ligneBilan(page, "Espèces comptées").innerText()).toBe("26 000 F");
  // 5,650 sold less 2,650 given back. The 1,500 taken out changes the cash in the drawer but not
  // the takings.
  await expect.poll(() => ligneBilan(page, "Total encaissé").innerText()).toBe("3 000 F");
  const lien = await page.getByRole("link", { name: "Envoyer le rapport sur WhatsApp" }).getAttribute("href");
  // searchParams decodes the message; line breaks and special spaces then become single spaces, so
  // each label can be matched with its figure.
  const rapport = new URL(lien ?? "").searchParams.get("text")?.replace(/\s+/g, " ");
  for (const texte of ["Espèces attendues 26 500 F", "Espèces comptées 26 000 F", "Total encaissé 3 000 F"])
    expect(rapport).toContain(texte);
  const fermetures = () => terrain.recus("fermeture");
  // The confirmation was double-clicked, yet one closing may reach the server.
  await expect.poll(() => fermetures().length).toBe(1);

  await presserVu(page.getByRole("button", { name: "Ouvrir une nouvelle caisse" }));
  // The next till proposes the mobile money balance counted at the last closing.
  await expect.poll(() => page.getByLabel("MTN Mobile Money").inputValue()).toBe("120 000");
  await page.getByRole("button", { name: "Voir le résultat" }).click();
  await page.getByRole("heading", { name: "Caisse clôturée" }).waitFor();
});

test("cash that leaves from two windows, or again after a power cut, is recorded each time", async () => {
  const page = await terrain.entrer("awa");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 20_000);
  await aller(page, "#/caisse");
  // A page of the same context shares the browser's storage with the first but keeps its own
  // memory and signs in by itself.
  const autre = await page.context().newPage();
  await autre.goto("/");
  await seConnecter(autre, "awa");
  await aller(autre, "#/caisse");

  const sortie = (de: Page) => fenetre(de, "Sortie d'espèces");
  const montant = (de: Page) => sortie(de).getByLabel("Montant");
  const saisir = async (de: Page, somme: string, motif: string) => {
    await montant(de).fill(somme);
    await sortie(de).getByRole("button", { name: motif }).click();
  };
  // Found by its style and not by its label, so the same helper confirms both the first time and
  // after a warning.
  const valider = (de: Page) => sortie(de).locator(".bouton-principal").last().click();
  // Sorted because the order of arrival doesn't matter. The comparison is by number: the default
  // sort works on text and would put 1000 before 300.
  const sommes = () =>
    terrain
      .recus<MouvementCaisse>("mouvement_caisse")
      .map((mouvement) => mouvement.montant)
      .sort((a, b) => a - b);
  const gardees = (de: Page) => de.evaluate(() => localStorage.getItem("mavek_saisies") ?? "");

  await page.getByRole("button", { name: "Sortie d'espèces" }).click();
  await saisir(page, "1000", "Sachets et emballages");
  // The other window may open once this entry is on the disk; otherwise the empty field checked
  // there would prove nothing.
  await expect.poll(() => gardees(page)).toContain("1000");
  await autre.getByRole("button", { name: "Sortie d'espèces" }).click();
  expect(await montant(autre).inputValue()).toBe("");
  await saisir(autre, "700", "Produits d’entretien");
  await valider(autre);
  await sortie(autre).waitFor({ state: "detached" });
  await autre.close();
  // Keeps the stored entry as it is just before the 1,000 is confirmed, to be put back after the
  // confirmation.
  const surLeDisque = await gardees(page);
  await valider(page);
  await sortie(page).waitFor({ state: "detached" });
  await expect.poll(sommes).toEqual([700, 1_000]);

  // The disk has the movement, and still what was typed for it.
  await page.evaluate((texte) => localStorage.setItem("mavek_saisies", texte), surLeDisque);
  await page.reload();
  await seConnecter(page, "awa");
  await aller(page, "#/caisse");
  await page.getByRole("button", { name: "Sortie d'espèces" }).click();
  await sortie(page).getByText("Reprise de votre saisie").waitFor();
  // The restored entry is overwritten by a different movement, so this one is real and must not be
  // dropped as a repeat.
  await saisir(page, "300", "Produits d’entretien");
  // The first confirmation records nothing: it warns that the 1,000 of the restored entry is
  // already in. The second one below records the 300.
  await valider(page);
  await sortie(page)
    .getByText(/^Déjà enregistré.: 1.000.F · Sachets et emballages/)
    .waitFor();
  await valider(page);
  await sortie(page).waitFor({ state: "detached" });
  await expect.poll(sommes).toEqual([300, 700, 1_000]);
});

test("what another till gave back while the manager was fetched isn't given back again", async () => {
  const page = await terrain.entrer("mireille");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 20_000);
  await vendre(page, "Café moulu 250 g");
  const autre = await page.context().newPage();
  await autre.goto("/");
  await seConnecter(autre, "mireille");
  // Takes the return as far as the request for a code and stops there, so that two windows can
  // both be waiting before either is approved.
  const demander = async (de: Page) => {
    await aller(de, "#/vente");
    await de.getByRole("button", { name: "Retour d’articles" }).click();
    await fenetre(de, "Retour d’articles").getByRole("button", { name: /Café/ }).click();
    const retour = fenetre(de, /^Retour sur le ticket/);
    await retour.getByRole("button", { name: /de plus$/ }).click();
    await retour.getByRole("button", { name: "Erreur de vente" }).click();
    await retour.getByRole("button", { name: "Demander la validation" }).click();
    return retour;
  };
  // The keyboard belongs to the page it is taken from, so the code goes to that window even when
  // the other was used last.
  const approuver = async (de: Page) => {
    await de.keyboard.type("417300");
    await de.keyboard.press("Enter");
  };
  const retour = await demander(page);
  // Both requests must be open before the first approval. Asked for later, the second would start
  // from a ticket already given back, and the check made at approval would go untested.
  await demander(autre);
  await approuver(autre);
  await autre.getByText("Retour remboursé").waitFor();
  // This window still offers the one coffee it saw as unreturned. The approval must look again,
  // refuse, and bring the count up to date.
  await approuver(page);
  await retour.getByText("Café moulu 250 g : déjà rendu à une autre caisse.").waitFor();
  await retour.getByText("Déjà rendu : 1 sur 1").waitFor();
  await expect.poll(() => terrain.recus("retour").length).toBe(1);
});

test("what another till took for the same bill is told, and given back", async () => {
  const page = await terrain.entrer("awa");
  await aller(page, "#/caisse");
  await page.getByLabel("Fond de caisse").fill("10000");
  // The balance fields aren't there in every case. count doesn't wait, but the float filled in
  // just above shows that the form is drawn.
  for (const solde of ["MTN Mobile Money", "Orange Money"])
    if (await page.getByLabel(solde).count()) await page.getByLabel(solde).fill("0");
  await page.getByRole("button", { name: "Ouvrir la caisse" }).click();
  await page.getByRole("heading", { name: "Ma caisse" }).waitFor();
  await vendre(page, "Café moulu 250 g");

  const operations = terrain.operations();
  const paiements = () => operations.documents("paiement") as Paiement[];
  // Picks the payment by its cashier, since the terrain may hold payments of others. It is
  // undefined until the sale reaches the server, hence the poll.
  const recu = () => paiements().find(({ caissierId }) => caissierId === "utilisateur:awa");
  await expect.poll(recu).toBeDefined();
  // _rev belongs to the stored document. The copy gets a new _id and must be written as a new one,
  // so it goes without it.
  const { _rev, ...champs } = recu() as Paiement;
  // All other fields stay the same, so the bill is now paid twice, the second time in a session
  // that isn't this till's.
  operations.ecrire([{ ...champs, _id: "paiement:hors-reseau", sessionId: "session:ailleurs" } as never]);

  await aller(page, "#/caisse");
  await page.getByText("1 vente payée en trop").waitFor();
  await page.getByRole("button", { name: "Rendre" }).click();
  const retour = fenetre(page, /^Retour sur le ticket/);
  await retour.getByRole("button", { name: "Erreur de vente" }).click();
  await retour.getByRole("button", { name: "Confirmer" }).click();
  await page.getByText("Retour remboursé").waitFor();
  await page.getByText("1 vente payée en trop").waitFor({ state: "detached" });
  // The sale went into this drawer and the refund came out of it, so 10,000 is left. The other
  // session's payment must not count here: it would leave the price of one coffee too much.
  await expect.poll(() => ligneBilan(page, "Espèces attendues").innerText()).toBe("10 000 F");
});

test.each([
  { theme: "clair", ecran: {} },
  { theme: "sombre", ecran: TELEPHONE },
])("the till is accessible and fits its screen: $theme, $ecran.viewport.width", async ({ theme, ecran }) => {
  // The two cases also differ in the member who signs in, so the accounts are checked along with
  // the themes and sizes.
  const page = await terrain.entrer(theme === "clair" ? "mireille" : "joel", { ...ecran, theme });
  const verifier = () => verifierVue(page);
  await aller(page, "#/caisse");
  await page.getByLabel("Fond de caisse").fill("10000");
  // The opening form is checked before it is sent, as it is gone once the till is open.
  await verifier();
  for (const solde of ["MTN Mobile Money", "Orange Money"])
    if (await page.getByLabel(solde).count()) await page.getByLabel(solde).fill("0");
  await page.getByRole("button", { name: "Ouvrir la caisse" }).click();
  await page.getByRole("heading", { name: "Ma caisse" }).waitFor();
  // A sale first, so that the open till is checked with a movement in its list and not empty.
  await vendre(page, "Café moulu 250 g");
  await aller(page, "#/caisse");
  await page.getByRole("heading", { name: "Ma caisse" }).waitFor();
  await verifier();
  for (const nom of ["Entrée d'espèces", "Compter billet par billet"]) {
    await page.getByRole("button", { name: nom }).click();
    await verifier();
    // Each window is closed before the next button is pressed, so a check sees one window at a
    // time.
    await page.keyboard.press("Escape");
  }
});
