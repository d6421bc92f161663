/** The power goes: a till is started again from what its disk surely held. */

import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { type AppareilBranche, brancher } from "./outils/courant";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, autreAction, bouton } from "./outils/page";
import { ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
let caisse: AppareilBranche;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
  // The device comes last because it needs the address of the running server. The teardown goes
  // the other way round, device first.
  caisse = await brancher(terrain.serveur.adresse);
});
afterEach(async () => {
  await caisse?.fermer();
  await terrain?.fermer();
});

/** The device pairs with its code, as on its first day. */
async function associer(): Promise<Page> {
  // Taken from the device at the time of the call, as a restart gives another page.
  const { page } = caisse;
  await page.goto("/");
  await page
    .getByLabel("Code d'appairage")
    .fill(terrain.serveur.plateforme.creerCode(terrain.etablissement.id, "Caisse"));
  await bouton(page, "Associer ce poste").click();
  // Pairing is done here but nobody is signed in. Callers go on with seConnecter, or with couper,
  // which signs in after the restart.
  await page.getByText("Qui prend le service ?").waitFor();
  return page;
}

const produits = () =>
  terrain.serveur.plateforme.catalogue(terrain.etablissement.id).documents<Produit>("produit");

/**
 * Expects the sale screen with the till open, and stops as soon as the sale is shown as paid. The
 * caller can then cut the power at that very moment.
 */
async function vendre(page: Page): Promise<void> {
  await bouton(page, /Café moulu/).click();
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Valider le paiement/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
}

/** The power goes now, and comes back. */
async function couper(membre: string, ecran: string): Promise<Page> {
  await caisse.couper();
  // The page from before the cut is dead. Callers must use the one returned here, which is why
  // they assign it again.
  const page = await caisse.rallumer();
  await seConnecter(page, membre);
  await aller(page, ecran);
  return page;
}

test("a sale outlives a power cut as soon as the screen says that it is paid, and so does the pairing", async () => {
  await associer();
  // The cut comes right after the pairing. Signing in without a new code shows that the pairing
  // was already on the disk.
  let page = await couper("mireille", "#/vente");
  await ouvrirCaisse(page, 10_000);
  // With the link down, the three sales can survive on the disk of the till alone. The empty list
  // of payments further down confirms that nothing had left it.
  caisse.relier(false);
  // The till is opened once, before the loop: its opening has to survive the three cuts as well as
  // the sales.
  for (let vente = 1; vente <= 3; vente++) {
    await vendre(page);
    page = await couper("mireille", "#/vente");
  }
  expect(terrain.recus("paiement")).toEqual([]);
  caisse.relier(true);
  await expect.poll(() => terrain.recus<Paiement>("paiement")).toHaveLength(3);
  // Three different numbers show that numbering goes on after a restart instead of starting again
  // from the same ticket.
  await expect.poll(() => new Set(terrain.recus<Ticket>("ticket").map(({ numero }) => numero)).size).toBe(3);
});

test("what was under way goes on after a power cut: the cart, the customer's payment, the new prices", async () => {
  const { serveur } = terrain;
  let page = await associer();
  await seConnecter(page, "mireille");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 10_000);
  await scanner(page, CODES.lait, CODES.savon);
  await page.getByText("2 articles").first().waitFor();
  // The paid sales of the test above are cut without this step. A cart that is still being filled
  // gets it before the power goes.
  await caisse.ecrire();
  page = await couper("mireille", "#/vente");
  await page.getByText("Panier retrouvé").waitFor();

  await bouton(page, /^Encaisser/).click();
  await page.getByRole("radio", { name: "Mobile Money" }).click();
  await page.getByLabel("Téléphone du client").fill("677 11 22 33");
  // The request reaches the platform but its answer never reaches the till, so the till cannot
  // know whether the customer was asked to pay.
  serveur.definirPannes({ sansReponse: /momo\/demandes/ });
  await bouton(page, /^Envoyer la demande/).click();
  // The cut must wait until the platform holds the request, or there would be nothing to find
  // again.
  await expect.poll(() => Object.keys(serveur.plateforme.etat.demandes)).toHaveLength(1);
  serveur.definirPannes({ sansReponse: undefined });
  page = await couper("mireille", "#/vente");
  await bouton(page, /^En attente/).click();
  await page.getByRole("dialog").getByRole("button", { name: "Reprendre" }).click();
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Renvoyer la demande/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  // Sending again must take up the request already held. A second one would ask the customer to
  // pay twice.
  expect(Object.keys(serveur.plateforme.etat.demandes)).toHaveLength(1);
  await expect.poll(() => terrain.recus<Paiement>("paiement")).toMatchObject([{ mode: "momo" }]);

  await couper("awa", "#/admin?onglet=menu");
  const prix = () => new Map(produits().map(({ nom, prix }) => [nom, prix]));
  const avant = prix();
  // Slow answers leave time to cut the power in the middle of the change, once at least five
  // prices have moved.
  serveur.definirPannes({ lenteur: 500 });
  page = caisse.page;
  await autreAction(page, "Modifier les prix");
  await page.getByRole("textbox", { name: "Valeur du changement" }).fill("100");
  await bouton(page, /^Appliquer à \d+ articles/).click();
  await expect.poll(() => [...prix()].filter(([nom, un]) => un !== avant.get(nom)).length).toBeGreaterThan(4);
  page = await couper("awa", "#/admin?onglet=menu");
  serveur.definirPannes({ lenteur: 0 });
  // The window in which its person was interrupted comes back by itself.
  await bouton(page, /^Appliquer à \d+ articles/).click();
  await page.getByText(/prix modifiés/).waitFor();
  // A change of 100 percent doubles a price. The articles done before the cut must not be done
  // again: milk at 2 650 has to end at 5 300, not 10 600.
  expect(prix()).toEqual(new Map([...avant].map(([nom, un]) => [nom, 2 * un])));
});

test("a till receives again what other devices had sent it before a power cut", async () => {
  let page = await associer();
  await seConnecter(page, "mireille");
  await aller(page, "#/vente");
  /** Another till puts a cart aside. */
  const mettreEnAttente = async (n: number) => {
    const commun = { creeLe: new Date().toISOString(), appareil: "Autre", tableId: "comptoir" };
    const commandeId = `commande:${n}`;
    const pain = { commandeId, produitId: "produit:riz", nom: "Riz", prix: 5_200, qte: 1, station: "bar" };
    // The order and its line are written together on the server, as if another device had sent
    // them.
    terrain.operations().ecrire([
      { ...commun, _id: commandeId, type: "commande", serveurId: "utilisateur:joel" },
      { ...commun, ...pain, _id: `ligne:${n}`, type: "ligne", parId: "utilisateur:joel" },
    ]);
    await bouton(page, `En attente ${n}`).waitFor();
  };
  await mettreEnAttente(1);
  await ouvrirCaisse(page, 10_000);
  await mettreEnAttente(2);
  page = await couper("mireille", "#/vente");
  // Nothing makes sure that the two carts were on the disk before the cut. Whatever it lacked has
  // to come from the server again, and the count must be back at 2.
  await bouton(page, "En attente 2").waitFor();
});
