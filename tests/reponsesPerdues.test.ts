/** The network breaks after the server has done what it was asked, and before it says so. */

import { afterEach, beforeEach, expect, test } from "vitest";
import type { Inventaire } from "@/core/data/documents/stock";
import type { Paiement } from "@/core/data/documents/ventes";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre } from "./outils/page";
import { ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

/**
 * Opened afresh before each test, so the faults and documents of one don't reach the next.
 */
let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

test("a customer is asked for the money once, however often the cashier and the browser try", async () => {
  const { serveur, recus } = terrain;
  const demandes = () => Object.values(serveur.plateforme.etat.demandes);
  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 10_000);
  await scanner(caisse, CODES.lait);
  await bouton(caisse, /^Encaisser/).click();
  await caisse.getByRole("radio", { name: "Mobile Money" }).click();
  await caisse.getByLabel("Téléphone du client").fill("677 11 22 33");

  // Requests whose address matches are carried out and their answer is lost. The count of one just
  // below shows that the demand exists, although the cashier reads that nobody answered.
  serveur.definirPannes({ sansReponse: /momo\/demandes/ });
  await bouton(caisse, /^Envoyer la demande/).click();
  await caisse.getByText("Le serveur n’a pas répondu").waitFor();
  expect(demandes()).toHaveLength(1);

  serveur.definirPannes({ sansReponse: undefined });
  // With the fault lifted, the second press must end in the sale of the first demand. Taken for a
  // new one, it would leave two on the server.
  await bouton(caisse, /^Renvoyer la demande/).click();
  await caisse.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  expect(demandes()).toHaveLength(1);
  // The payment may reach the server after the heading shows, hence the poll. The pattern fixes
  // the length too: a list of two doesn't match.
  await expect.poll(() => recus<Paiement>("paiement")).toMatchObject([{ mode: "momo" }]);
});

test("a new member is made once, and a device pairs with the code whose answer was lost", async () => {
  const { serveur, etablissement } = terrain;
  const { plateforme } = serveur;
  const page = await terrain.appareil();
  await page.goto("/");
  const code = plateforme.creerCode(etablissement.id, "Bureau");
  const champ = page.getByRole("textbox", { name: /Code/ });
  await champ.fill(code);
  // Counted before the first attempt, which may already add the device: both attempts together
  // must add exactly one.
  const postes = plateforme.etat.postes.length;
  serveur.definirPannes({ sansReponse: /appairage|membres/ });
  await page.keyboard.press("Enter");
  await page.getByText("Serveur injoignable").waitFor();
  serveur.definirPannes({ sansReponse: undefined });
  // The reload drops what the page held in memory. The same code is typed again, so the server has
  // to accept one it has already been given.
  await page.reload();
  await champ.fill(code);
  await page.keyboard.press("Enter");
  await seConnecter(page, "awa");
  expect(plateforme.etat.postes).toHaveLength(postes + 1);

  await aller(page, "#/admin?onglet=equipe&action=ajouter");
  await page.getByRole("textbox", { name: "Nom affiché" }).fill("Fatou Sow");
  await page.getByRole("textbox", { name: "Code PIN" }).fill("482761");
  serveur.definirPannes({ sansReponse: /membres/ });
  await bouton(page, "Ajouter le membre").click();
  await page.getByText("Serveur injoignable").waitFor();
  serveur.definirPannes({ sansReponse: undefined });
  // The row appears though the answer was lost, so the member exists before the button is pressed
  // again. Without this wait the second press might not be a repeat at all.
  await page.getByRole("row", { name: /Fatou Sow/ }).waitFor();
  await bouton(page, "Ajouter le membre").click();
  await page.getByText("Membre ajouté").waitFor();
  const actifs = () =>
    plateforme.utilisateurs(etablissement.id).flatMap(({ nom, actif }) => (actif ? nom : []));
  expect(actifs().filter((nom) => nom === "Fatou Sow")).toHaveLength(1);

  // Corrected before the next press.
  await bouton(page, "Ajouter un membre").click();
  const nom = page.getByRole("textbox", { name: "Nom affiché" });
  await nom.fill("Mariam Diallo");
  await page.getByRole("textbox", { name: "Code PIN" }).fill("592768");
  serveur.definirPannes({ sansReponse: /membres$/ });
  await bouton(page, "Ajouter le membre").click();
  await page.getByText("Serveur injoignable").waitFor();
  serveur.definirPannes({ sansReponse: undefined });
  // The server may already hold the first spelling. The last check picks active members by the end
  // of their name, so an old spelling left beside the new one would give two.
  await nom.fill("Mariame Diallo");
  await bouton(page, "Ajouter le membre").click();
  await nom.waitFor({ state: "detached" });
  expect(actifs().filter((un) => un.endsWith("Diallo"))).toEqual(["Mariame Diallo"]);
});

test("a product whose answer was lost is made once, with its pieces, though the page was loaded again meanwhile", async () => {
  const { serveur, etablissement } = terrain;
  const page = await terrain.entrer("awa");
  await aller(page, "#/stock");
  await bouton(page, "Nouveau produit").click();
  const fiche = fenetre(page, "Nouveau produit");
  await fiche.getByLabel("Nom", { exact: true }).fill("Miel de l’Adamaoua");
  await fiche.getByLabel("Prix de vente").fill("3500");
  await fiche.getByLabel("Stock de départ").fill("24");
  await fiche.getByLabel("Catégorie", { exact: true }).selectOption({ index: 1 });
  const creer = fiche.getByRole("button", { name: "Créer le produit" });
  // Round one loses the answer about the article, round two the one about the product. Each
  // reloads and signs in again, so the next press starts from the draft with part of the work
  // already done.
  for (const perdue of [/gestion\/articles/, /gestion\/produits/]) {
    serveur.definirPannes({ sansReponse: perdue });
    await creer.click();
    await fiche.getByText("Serveur injoignable").waitFor();
    serveur.definirPannes({ sansReponse: undefined });
    await page.reload();
    await seConnecter(page, "awa");
    // The window may be back by itself after signing in; the stock screen is opened only if it
    // isn't.
    if (!(await fiche.count())) await aller(page, "#/stock");
    await fiche.getByText("Reprise de votre saisie").waitFor();
  }
  await creer.click();
  await page.getByText("Produit créé").waitFor();
  const catalogue = serveur.plateforme.catalogue(etablissement.id);
  for (const type of ["article", "produit"])
    expect(catalogue.documents(type).filter(({ nom }) => nom === "Miel de l’Adamaoua")).toHaveLength(1);
  // The opening stock arrives as a line of an inventory. Lines of all inventories are put
  // together, so pieces counted twice would show as two lines of 24.
  const comptes = () => terrain.recus<Inventaire>("inventaire").flatMap(({ lignes }) => lignes);
  await expect.poll(() => comptes().filter(({ compte }) => compte === 24)).toHaveLength(1);
});

test("on a slow line, what is saved next doesn't take back what was saved just before", async () => {
  const { serveur, etablissement } = terrain;
  const page = await terrain.entrer("awa");
  await aller(page, "#/admin?onglet=menu");
  const fiche = fenetre(page, "Modifier l'article");
  const prix = fiche.getByLabel("Prix de vente", { exact: true });
  const ouvrir = () => bouton(page, "Modifier Riz parfumé 5 kg").click();
  const enregistrer = () => fiche.getByRole("button", { name: "Enregistrer" }).click();
  await ouvrir();
  // Slowed once the window is open, so that the first save can still be on its way when the
  // article is opened again.
  serveur.definirPannes({ lenteur: 1_000 });
  await prix.fill("6500");
  await enregistrer();
  await fiche.waitFor({ state: "detached" });
  await ouvrir();
  // The second save starts from what the window shows, so the new price must be there first. The
  // pattern allows a space between thousands, as in 6 500.
  await expect.poll(() => prix.inputValue()).toMatch(/^6\s?500$/);
  await fiche.getByLabel("Marque").fill("Éléphant");
  await enregistrer();
  await fiche.waitFor({ state: "detached" });
  const riz = serveur.plateforme.catalogue(etablissement.id).lire("produit:riz");
  expect(riz).toMatchObject({ prix: 6_500, marque: "Éléphant" });
});
