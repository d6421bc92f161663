/*
 * Drives the sale screen in real browser pages and checks each scenario by what the page shows,
 * and in several tests also by the documents that reached the server. Before each test a new
 * terrain is opened and filled with the shop's articles, and all helpers share it through one
 * module variable. A test usually opens the sale screen for a member, opens the till, fills the
 * cart by scanner or touch, then pays. Server reads are rebuilt from the stored documents at each
 * call, so a test has to wait or poll until a device has sent its work. Amounts are the main link
 * between steps: a button, a held cart or a ticket is mostly found by its total.
 */
import type { BrowserContextOptions, Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COLLECTION_PAR_TYPE } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { listesEssai } from "@/core/data/listesEssai";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { verifierVue } from "./outils/accessibilite";
import { CODES, ETIQUETTE_TOMATES, garnirEpicerie, IMEI } from "./outils/epicerie";
import { bouton, presserVu, TELEPHONE } from "./outils/page";
import { codeDe, lireCode, ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

/**
 * Reassigned before each test, so helpers must read it when they are called and never keep an
 * earlier value.
 */
let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
// If the very first opening rejects, the variable is still undefined; the optional call keeps this
// hook from adding a second error to the real one.
afterEach(() => terrain?.fermer());

/**
 * Waiting for the search field means the caller gets a page whose sale screen is drawn, so a scan
 * or a click can follow at once. The options go to the device's browser context, which is how a
 * test asks for a phone.
 */
async function ouvrirVente(membre: string, options?: BrowserContextOptions): Promise<Page> {
  const page = await terrain.entrer(membre, options);
  await page.goto("/#/vente");
  await page.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  return page;
}

/** Everything that reached the server, as the lists of a device. */
function surLeServeur(): Collections {
  // Catalogue and operations are two separate bases, and both are needed: the stock calculation,
  // for one, receives the merged lists.
  const { plateforme } = terrain.serveur;
  const listes: Record<string, object[]> = {};
  for (const base of [plateforme.catalogue, plateforme.operations])
    for (const document of base(terrain.etablissement.id).documents<{ type?: string }>()) {
      const liste = COLLECTION_PAR_TYPE[document.type as keyof typeof COLLECTION_PAR_TYPE];
      // A document whose type has no entry in the table is skipped. The others are grouped under
      // their list name, the first one of a type starting from an empty array.
      if (liste) listes[liste] = [...(listes[liste] ?? []), document];
    }
  return listesEssai(listes);
}

/**
 * Gives undefined when the calculation holds no level for the article, which is why the stock test
 * falls back to 0 for its starting figures.
 */
const stockDe = (article: string) => calculerStock(surLeServeur()).get(`article:${article}`)?.quantite;

/**
 * Throwing is what makes vi.waitFor try again, every 100 ms for up to 20 seconds; after that the
 * last error is reported with the amount. The first ticket with this net wins, so the sales of one
 * test need different totals to be told apart.
 */
const ticketDe = (net: number) =>
  vi.waitFor(
    () => {
      const ticket = surLeServeur().tickets.find((un) => un.net === net);
      if (!ticket) throw new Error(`No ticket of ${net} on the server`);
      return ticket;
    },
    { timeout: 20_000, interval: 100 },
  );

const dans = (page: Page) => page.getByRole("dialog");
const articles = (page: Page) => page.getByRole("list", { name: "Articles de la vente" });

/**
 * Goes through the whole payment dialog and returns only once the sale is confirmed on screen.
 * Without an amount, or with 0, the field for the sum handed over is left as the dialog presents
 * it.
 */
async function payer(page: Page, recu?: number): Promise<void> {
  await bouton(page, /^Encaisser/).click();
  await dans(page).waitFor();
  if (recu) await dans(page).getByLabel("Somme remise par le client").fill(String(recu));
  await dans(page)
    .getByRole("button", { name: /^Valider le paiement/ })
    .click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
}

/** A till that the other devices know too. */
async function ouvrirCaissePartout(page: Page, fond: number): Promise<void> {
  await ouvrirCaisse(page, fond);
  // Polls until the server holds exactly one session, so it suits one till opening per test. Tests
  // that cut the network or use a second device rely on this wait: the session must have left the
  // first device before they go on.
  await expect.poll(() => surLeServeur().sessions).toHaveLength(1);
}

test("a cashier sells by scanner, by touch, by weight, with choices and by the pack: every figure agrees", async () => {
  const page = await ouvrirVente("mireille");
  // Taken before anything is sold; the end of the sale is compared with these figures, not with
  // fixed stock levels.
  const avant = {
    lait: stockDe("lait"),
    savon: stockDe("savon"),
    eau: stockDe("eau"),
    tomate: stockDe("tomate"),
  };
  await ouvrirCaisse(page, 20_000);

  // The same milk code twice must end as one line of quantity 2, not as two lines.
  await scanner(page, CODES.lait, CODES.lait, ETIQUETTE_TOMATES, IMEI[0]);
  const recherche = page.getByPlaceholder("Scanner ou chercher un article…");
  // The prefix before the star is the quantity: four soaps from one entry, which the ticket shows
  // as a single line.
  await recherche.fill(`4*${CODES.savon}`);
  await recherche.press("Enter");
  await recherche.fill("huile");
  await recherche.press("Enter");
  // The field empties when the entry has been taken, so polling for that keeps the next click from
  // racing the search.
  await expect.poll(() => recherche.inputValue()).toBe("");

  await bouton(page, /Sandwich du jour/).click();
  await dans(page)
    .getByRole("radio", { name: /Complet/ })
    .click();
  // Three sauces are pressed, but the ticket line further down names only Piment and Mayonnaise:
  // the third choice must not be kept, nor change the price of 1 150 F.
  for (const sauce of ["Piment", "Mayonnaise", "Ail"])
    await dans(page).getByRole("checkbox", { name: sauce }).click();
  await dans(page).getByRole("button", { name: "Ajouter · 1 150 F" }).click();
  await bouton(page, /Eau minérale/).click();
  await dans(page)
    .getByRole("button", { name: /Pack de 6/ })
    .click();

  // Not without the code of a responsible.
  await bouton(page, /Vin rouge/).click();
  await page.getByText("Cet article demande le code d’un responsable à chaque commande.").waitFor();
  await page.keyboard.type(codeDe("joel"));
  await page.keyboard.press("Enter");
  await articles(page).getByText("Vin rouge 75 cl").waitFor();

  // Milk 5,300, tomatoes 1,000, phone 85,000, 4 soaps of which 3 for 900, oil 1,350, sandwich, water, wine.
  const total = 5_300 + 1_000 + 85_000 + 1_250 + 1_350 + 1_150 + 2_200 + 4_500;
  await bouton(page, "Encaisser 101 750 F").waitFor();
  expect(total).toBe(101_750);
  await payer(page, 110_000);
  await page.getByText("8 250 F", { exact: true }).waitFor();
  await page.getByText("1 vente · 101 750 F encaissés", { exact: false }).waitFor();

  const ticket = await ticketDe(total);
  expect(ticket.lignes.map(({ nom, qte }) => `${qte} ${nom}`)).toEqual([
    "2 Lait en poudre 400 g",
    "1 Tomates fraîches · 1,250 kg",
    "1 Téléphone A15",
    "4 Savon de ménage",
    "1 Huile végétale 1 L · Happy hour",
    "1 Sandwich du jour (Complet, Piment, Mayonnaise)",
    "1 Eau minérale 1,5 L · Pack de 6",
    "1 Vin rouge 75 cl",
  ]);
  // Four soaps at 350 make 1 400 against 1 250 charged, which is the discount of 150: 101 900 less
  // 150 is 101 750, and 110 000 handed over leaves 8 250. The happy hour price of the oil is
  // already inside the gross amount and adds nothing to the discount.
  expect([ticket.brut, ticket.remise, ticket.paiements[0]?.rendu]).toEqual([101_900, 150, 8_250]);
  // Stock moves by content, not by ticket quantity: one pack of water takes 6 bottles and one
  // weighed line of tomatoes takes 1.25.
  expect({
    lait: stockDe("lait"),
    savon: stockDe("savon"),
    eau: stockDe("eau"),
    tomate: stockDe("tomate"),
  }).toEqual({
    lait: (avant.lait ?? 0) - 2,
    savon: (avant.savon ?? 0) - 4,
    eau: (avant.eau ?? 0) - 6,
    tomate: (avant.tomate ?? 0) - 1.25,
  });

  // The customer wants an invoice in their name, as a file.
  await bouton(page, "Facture A4").click();
  await dans(page).getByLabel("Client", { exact: true }).fill("Awa Ndiaye");
  // The download is awaited before the click is sent; listening only afterwards could miss a file
  // that arrives quickly.
  const [fichier] = await Promise.all([page.waitForEvent("download"), bouton(page, "PDF").click()]);
  expect(fichier.suggestedFilename()).toBe(`Facture ${ticket.numero}.pdf`);
  await page.getByText("PDF enregistré").waitFor();
  await page.keyboard.press("Escape");
  await dans(page).waitFor({ state: "detached" });

  // The next customer's first article takes the place of the change; the phone that was sold can't come back.
  await scanner(page, IMEI[0]);
  await page.getByText("Appareil déjà vendu").waitFor();
  await scanner(page, CODES.sucre);
  // 900 F is the sugar alone, which proves that the refused phone left no line behind.
  await bouton(page, "Encaisser 900 F").waitFor();
  await bouton(page, /Téléphone A15/).click();
  await page.getByPlaceholder("IMEI (15 chiffres) ou ses derniers chiffres").waitFor();
  // The sold number is refused inside the picker too, which stays open for the next code. The
  // second phone then brings the cart to 85 000 + 900 = 85 900.
  await lireCode(page, IMEI[0]);
  await page.getByText(/^Déjà vendu le/).waitFor();
  await lireCode(page, IMEI[1]);
  await bouton(page, "Encaisser 85 900 F").waitFor();

  // Its number, read by the scanner, is enough to find its ticket.
  await page.keyboard.press("F8");
  // The line break at the end acts as the Enter key that closes a scanner's code.
  await page.keyboard.type(`${IMEI[0]}\n`);
  await page.getByRole("dialog", { name: `Retour sur le ticket ${ticket.numero}` }).waitFor();
});

test("with the network cut, carts wait, come back and are paid; a reload loses nothing that was saved", async () => {
  const page = await ouvrirVente("joel");
  await ouvrirCaissePartout(page, 0);
  // Applies to the whole browser context, so every page of this device loses the network, and the
  // till had to reach the server before this point.
  await page.context().setOffline(true);
  await scanner(page, CODES.sucre, CODES.sucre);
  await page.keyboard.press("F6");
  await page.getByText("Panier mis en attente").waitFor();

  await scanner(page, CODES.lait);
  await payer(page);
  await page.keyboard.press("F7");
  await dans(page).getByText("1 800 F").waitFor();
  await dans(page).getByRole("button", { name: "Reprendre" }).click();
  await page.getByRole("heading", { name: "Panier repris" }).waitFor();
  // Two sugars at 900 waited as 1 800; one soap at 350 brings the resumed cart to 2 150.
  await scanner(page, CODES.savon);
  await bouton(page, "Encaisser 2 150 F").click();
  await dans(page).waitFor();
  // The payment opens at once; the cart is saved behind it.
  await articles(page)
    .getByText(/^Enregistré/)
    .nth(1)
    .waitFor();
  // The network returns only after both lines are marked as saved, so the reload tests what the
  // device had kept and not what was still on its way.
  await page.context().setOffline(false);

  await page.reload();
  await seConnecter(page, "joel");
  await bouton(page, /^En attente/).click();
  await dans(page).getByRole("button", { name: "Reprendre" }).click();
  await expect.poll(() => articles(page).getByRole("listitem").count()).toBe(2);
  await payer(page, 2_150);
  // The milk sold offline for 2 650 and this cart of 2 150 make 4 800, so both sales count once
  // after the reload.
  await page.getByText("2 ventes · 4 800 F encaissés", { exact: false }).waitFor();
  expect((await ticketDe(2_150)).lignes).toHaveLength(2);
  expect((await ticketDe(2_650)).lignes).toHaveLength(1);

  // The power goes: the next window finds what its seller had on the counter, and another one doesn't take it.
  await scanner(page, CODES.lait, CODES.savon);
  await bouton(page, "Encaisser 3 000 F").waitFor();
  const ouvrirAussi = async () => {
    // A page of the same context shares the browser's storage with the first, as a second window
    // on the same device would. The sale address is opened again after signing in, so the result
    // doesn't depend on where signing in leads.
    const autre = await page.context().newPage();
    await autre.goto("/#/vente");
    await seConnecter(autre, "joel");
    await autre.goto("/#/vente");
    return autre;
  };
  // Opened while the first window still lives: its cart of 3 000 F is in use there and must not be
  // offered here. Only after that window closes may a new one recover it.
  const voisine = await ouvrirAussi();
  await voisine.getByText("Panier vide").waitFor();
  await page.close();
  const suivante = await ouvrirAussi();
  await suivante.getByText("Panier retrouvé").waitFor();
  await bouton(suivante, "Encaisser 3 000 F").waitFor();
  // Read once the cart has been recovered elsewhere: the window that was already open must not
  // have picked it up as well.
  expect(await bouton(voisine, "Encaisser 3 000 F").count()).toBe(0);
});

test("a cart settled on one device comes back for what another had added to it without a network", async () => {
  const [page, autre] = await Promise.all([ouvrirVente("joel"), ouvrirVente("awa")]);
  await ouvrirCaissePartout(page, 0);
  await scanner(page, CODES.savon);
  await page.keyboard.press("F6");
  // Picks a held cart by a text of its entry, an amount or a notice, since several could be
  // waiting. The heading confirms that the cart has reached the counter before anything is added
  // or paid.
  const reprendre = async (ou: Page, somme: string) => {
    await bouton(ou, /^En attente/).click();
    await dans(ou).getByRole("listitem").filter({ hasText: somme }).getByRole("button").click();
    await ou.getByRole("heading", { name: "Panier repris" }).waitFor();
  };
  await reprendre(autre, "350 F");
  // From here the two devices disagree: this one holds 350 + 900 while the other still sees 350
  // and settles it.
  await autre.context().setOffline(true);
  await scanner(autre, CODES.sucre);
  await autre.keyboard.press("F6");
  await autre.getByText("Panier mis en attente").waitFor();

  await reprendre(page, "350 F");
  await payer(page, 350);
  await autre.context().setOffline(false);
  await reprendre(page, "Déjà réglée, puis complétée sur un autre appareil");
  await page.getByText("il reste 900 F à encaisser", { exact: false }).waitFor();
  await payer(page, 900);
  // The second ticket carries only what was added later. The soap, already paid on the first one,
  // must not be charged again.
  expect((await ticketDe(900)).lignes.map(({ nom }) => nom)).toEqual(["Sucre en morceaux 1 kg"]);
  // The button loses its count and is disabled when nothing waits any more, so the device that was
  // cut off has also learnt that the cart is settled.
  await autre.locator("button:disabled", { hasText: /^En attente$/ }).waitFor();
});

test("a seller who takes no money sends the cart to the till, which takes it", async () => {
  const [rayon, caisse] = await Promise.all([ouvrirVente("idriss", TELEPHONE), ouvrirVente("mireille")]);
  await ouvrirCaisse(caisse, 0);
  await scanner(rayon, CODES.savon, CODES.lait);
  await bouton(rayon, "Envoyer à la caisse").click();
  await rayon.getByText("La caisse le reprend avec « En attente ».").waitFor();
  // The figure in the button shows that the cart sent from the phone has arrived; without that
  // wait the till could open an empty list.
  await bouton(caisse, /^En attente\s*1/).click();
  await dans(caisse).getByRole("button", { name: "Reprendre" }).click();
  await payer(caisse, 3_000);
});

test("a layaway is paid by instalments, another gives its deposit back, and an order is delivered", async () => {
  const page = await ouvrirVente("awa");
  await ouvrirCaissePartout(page, 0);
  // Scans a new cart and turns it into a customer order. A delivery asks for an address and takes
  // no deposit here, while the other form chooses the 30 % deposit and so leaves a payment to
  // validate with verser.
  const reserver = async (forme: string, nom: string, ...codes: string[]) => {
    await scanner(page, ...codes);
    await bouton(page, "Commande client").click();
    await dans(page).getByRole("radio", { name: forme }).click();
    await dans(page).getByLabel("Nom du client").fill(nom);
    if (forme === "Livraison")
      await dans(page).getByLabel("Adresse de livraison").fill("Akwa, face à la poste");
    else await dans(page).getByRole("button", { name: /^30 %/ }).click();
    await dans(page)
      .getByRole("button", { name: /^Réserver et encaisser l’acompte|^Mettre de côté/ })
      .click();
  };
  const verser = (somme: string) =>
    dans(page)
      .getByRole("button", { name: `Valider le paiement · ${somme}` })
      .click();
  const carte = (nom: string) => dans(page).getByRole("listitem").filter({ hasText: nom });

  await reserver("Mise de côté avec acompte", "Paul Essomba", CODES.lait, CODES.sucre);
  // Milk and sugar make 3 550, of which 30 % is 1 065; the till asks for 1 100 and leaves 2 450.
  // For the sugar alone, 270 becomes 300 and leaves 600.
  await verser("1 100 F");
  await page.getByText("MC-001 · 1 100 F · reste 2 450 F").waitFor();
  await reserver("Mise de côté avec acompte", "Mme Ngo Bassa", CODES.sucre);
  await verser("300 F");
  await page.getByText("MC-002 · 300 F · reste 600 F").waitFor();

  await bouton(page, /^Mises de côté/).click();
  await carte("Mme Ngo Bassa").getByRole("button", { name: "Autres actions" }).click();
  await page.getByRole("menuitem", { name: "Annuler la mise de côté" }).click();
  const annulation = page.getByRole("dialog", { name: "Annuler la mise de côté MC-002" });
  await annulation.getByRole("radio", { name: /L’acompte est rendu/ }).click();
  await annulation.getByRole("button", { name: "Le client a renoncé" }).click();
  await annulation.getByRole("button", { name: "Confirmer l'annulation" }).click();
  await annulation.waitFor({ state: "detached" });
  await carte("Paul Essomba").getByRole("button", { name: "Versement" }).click();
  await verser("2 450 F");
  await page.getByText("Mise de côté MC-001 soldée").waitFor();
  const ticket = await ticketDe(3_550);
  // Both instalments stand on the one ticket of 3 550, in the order in which they were paid.
  expect(ticket.paiements.map(({ montant }) => montant)).toEqual([1_100, 2_450]);
  expect(ticket.client?.nom).toBe("Paul Essomba");

  await reserver("Livraison", "Paul Essomba", CODES.savon);
  await bouton(page, /^Commandes/).click();
  // The stages are pressed in sequence because each button belongs to the state that the previous
  // one leaves. The last one brings the order to the counter, where it is paid before it can be
  // marked as delivered.
  for (const etape of ["Prête", "Partir en livraison", "Reprendre pour encaisser"])
    await presserVu(carte("Akwa, face à la poste").getByRole("button", { name: etape }));
  await page.getByRole("heading", { name: /Commande C-\d+ · Paul Essomba/ }).waitFor();
  await payer(page);
  await bouton(page, /^Commandes/).click();
  await carte("Akwa, face à la poste").getByRole("button", { name: "Livrée" }).click();
  await page.getByText("Aucune commande de client en cours.", { exact: false }).waitFor();
});

test("five quiet minutes sign the cashier out, and keep the cart", async () => {
  const page = await terrain.appareilAppaire("Caisse oubliée");
  // The clock has to be installed before the page loads, so that the timers of the application are
  // the ones moved forward later.
  await page.clock.install();
  await page.goto("/");
  await seConnecter(page, "awa");
  await page.goto("/#/vente");
  await page.getByText("Panier vide").waitFor();
  await scanner(page, ...Array.from({ length: 40 }, () => CODES.sucre));
  await bouton(page, "Encaisser 36 000 F").waitFor();
  // Five minutes and one second, just past the limit. The cart of 40 × 900 = 36 000 must then be
  // found among those on hold.
  await page.clock.fastForward("05:01");
  await page.getByText("Qui prend le service ?").waitFor();
  await page.clock.fastForward("00:01");
  await seConnecter(page, "awa");
  await page.goto("/#/vente");
  await bouton(page, /^En attente/).click();
  await dans(page).getByText("36 000 F").waitFor();
});

test("on a phone the articles stay under the thumb while the cart grows, and the total follows", async () => {
  const page = await ouvrirVente("mireille", TELEPHONE);
  const carte = page.locator("[data-index]").getByRole("button", { name: /Café moulu/ });
  // Measures the card's top edge against the screen, rounded so that fractions of a pixel don't
  // count as a move.
  const hauteur = async () => Math.round((await carte.boundingBox())?.y ?? 0);
  const avant = await hauteur();
  await carte.tap();
  // The price has to appear in a second place, so a single match on the page isn't enough to show
  // that the cart took the article.
  await page.getByText("1 850 F").nth(1).waitFor();
  expect(await hauteur()).toBe(avant);
  await carte.tap();
  await page.getByText("2 articles").last().waitFor();
  expect(await hauteur()).toBe(avant);
  // Another device brings the buttons of what customers have ordered and set aside.
  const { plateforme } = terrain.serveur;
  const creeLe = new Date(plateforme.maintenant()).toISOString();
  // Two orders that differ by one field: only the second has a due date. That is enough to bring
  // up both buttons awaited below, one for layaways and one for orders. Each customer document
  // points to its own order through commandeId.
  const misesDeCote = ["retrait", "echeance"].flatMap((cle) => [
    {
      _id: `commande:${cle}`,
      type: "commande",
      tableId: "comptoir",
      serveurId: "utilisateur:awa",
      creeLe,
    },
    {
      _id: `commande_client:${cle}`,
      type: "commande_client",
      commandeId: `commande:${cle}`,
      creeLe,
      numero: "C1",
      mode: "retrait",
      client: { nom: "Awa" },
      ...(cle === "echeance" && { echeance: "2099-01-01" }),
    },
  ]);
  terrain.operations().ecrire(misesDeCote as never[]);
  await bouton(page, /^Mises de côté/).waitFor();
  await bouton(page, /^Commandes/).waitFor();
  expect(await hauteur()).toBe(avant);
  // Further down, the total and the main action stay in reach, and lead back to the cart.
  await page.mouse.move(195, 500);
  await page.mouse.wheel(0, 700);
  await bouton(page, "2 articles 3 700 F").tap();
  await scanner(page, CODES.lait);
  await bouton(page, "Vider").tap();
  await expect.poll(() => bouton(page, "Vider").count()).toBe(0);
  // A notice stands over the header alone.
  const avis = await page.getByRole("status").filter({ hasText: "Panier vidé" }).boundingBox();
  const entete = await page.getByRole("banner").boundingBox();
  expect(avis!.y + avis!.height).toBeLessThanOrEqual(entete!.height);

  // What a search found stays there too, though nothing else would let the page move.
  const recherche = page.getByPlaceholder("Scanner ou chercher un article…");
  await recherche.fill("café");
  await expect.poll(() => page.locator("[data-index] button").count()).toBe(1);
  // The position is read once and all three taps go to that same point. Reaching 3 × 1 850 = 5 550
  // therefore proves that the card didn't slide away between taps.
  const { x, y, width, height } = (await carte.boundingBox())!;
  for (let appui = 0; appui < 3; appui++) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await page.waitForTimeout(200);
  }
  await bouton(page, "3 articles 5 550 F").waitFor();
  // The next search shows what it found, not the cart that stands above: the keyboard leaves half of the screen.
  await page.mouse.wheel(0, -3_000);
  await bouton(page, "Vider").waitFor();
  await recherche.fill("lait");
  await expect
    .poll(async () => (await page.locator("[data-index] button").first().boundingBox())?.y)
    .toBeLessThan(200);
});

test("after a sale on a phone the change to give back shows, then the articles are all there again", async () => {
  const page = await ouvrirVente("mireille", TELEPHONE);
  await ouvrirCaisse(page, 20_000);
  const cartes = page.locator("[data-index] button");
  // At least six cards must be drawn before the count is taken, or the later comparison could rest
  // on a list still being filled.
  await cartes.nth(5).waitFor();
  const avant = await cartes.count();
  await page
    .locator("[data-index]")
    .getByRole("button", { name: /Café moulu/ })
    .tap();
  await payer(page, 10_000);
  // A cart that grows moves the page in the frame that follows.
  await page.waitForTimeout(300);
  const haut = async (element: Locator) => (await element.boundingBox())?.y ?? 0;
  // The change must sit more than 44 pixels below the top of the search field, and so not be
  // hidden behind it.
  expect(await haut(page.getByText("Monnaie à rendre"))).toBeGreaterThan(
    44 + (await haut(page.getByPlaceholder("Scanner ou chercher un article…"))),
  );
  await bouton(page, /^Vente suivante/).tap();
  await expect.poll(() => cartes.count()).toBe(avant);
});

test("a stay resumed on a phone shows the VAT that its ticket will, and can be given up once emptied", async () => {
  const { plateforme } = terrain.serveur;
  const commande = { commandeId: "commande:sejour", tableId: "comptoir", serveurId: "utilisateur:joel" };
  const creeLe = new Date(plateforme.maintenant()).toISOString();
  // Builds an order line of quantity 1 attached to the stay by the spread of commande; the key
  // serves both as document id and as article id.
  const ligne = (cle: string, nom: string, prix: number) => ({
    _id: `ligne:${cle}`,
    type: "ligne",
    ...commande,
    creeLe,
    station: "",
    produitId: cle,
    nom,
    prix,
    qte: 1,
  });
  terrain
    .operations()
    .ecrire([
      { _id: commande.commandeId, type: "commande", ...commande, creeLe },
      ligne("nuit", "Chambre double", 20_000),
      ligne("taxe:sejour", "Taxe de séjour", 1_000),
    ] as never[]);

  const page = await ouvrirVente("joel", TELEPHONE);
  await bouton(page, /^En attente/).tap();
  await dans(page).getByRole("listitem").filter({ hasText: "21 000 F" }).getByRole("button").tap();
  await page.getByText("dont TVA (19,25 %)").waitFor();
  // The tourist tax bears none.
  await page.getByText("3 229 F", { exact: true }).waitFor();
  for (const nom of ["Chambre double", "Taxe de séjour"]) {
    await articles(page).getByRole("listitem").filter({ hasText: nom }).getByRole("button").tap();
    await dans(page).getByRole("button", { name: "Erreur de saisie" }).tap();
    await dans(page).getByRole("button", { name: "Confirmer l'annulation" }).tap();
    // The dialog must be gone before the next line is tapped, since both lines use the same button
    // names.
    await dans(page).waitFor({ state: "detached" });
  }
  await bouton(page, "Abandonner cette vente").tap();
  // Giving up the emptied sale has to write a closing document for this order on the server; the
  // screen alone wouldn't prove it. The bare number is the timeout in milliseconds.
  await vi.waitFor(
    () => expect(surLeServeur().clotures.map(({ commandeId }) => commandeId)).toContain(commande.commandeId),
    20_000,
  );
  await expect.poll(() => bouton(page, "Nouvelle vente").count()).toBe(0);
});

test.each([
  { ecran: "computer", theme: "clair", options: {} },
  { ecran: "small computer", theme: "clair", options: { viewport: { width: 1024, height: 600 } } },
  { ecran: "phone", theme: "sombre", options: TELEPHONE },
])("the counter on a $ecran is accessible and holds in its width", async ({ theme, options }) => {
  const page = await terrain.entrer("awa", { ...options, theme });
  await page.goto("/#/vente");
  await page.getByPlaceholder("Scanner ou chercher un article…").waitFor();
  await ouvrirCaissePartout(page, 1_000_000);
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // Whatever stands above them, the articles begin in the upper half of the screen.
  const premiere = await page.locator("[data-index]").getByRole("button").first().boundingBox();
  // A missing box or viewport makes this fail too, so the check can't pass without a card on
  // screen.
  expect(premiere?.y).toBeLessThan((page.viewportSize()?.height ?? 0) / 2);
  await scanner(page, CODES.lait, CODES.savon, ETIQUETTE_TOMATES);
  await articles(page).getByText("Savon de ménage").waitFor();
  await verifierVue(page);
  // Found by name: only the rows near the screen exist.
  for (const nom of ["Sandwich du jour", "T-shirt coton", "Tomates fraîches"]) {
    await page.getByPlaceholder("Scanner ou chercher un article…").fill(nom);
    await page.locator("[data-index]").getByRole("button", { name: nom }).click();
    await page.getByRole("dialog", { name: nom }).waitFor();
    await verifierVue(page);
    await page.keyboard.press("Escape");
  }
});
