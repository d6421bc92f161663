/*
 * Plays one round of purchasing through real browser pages: request, order, message to the
 * supplier, delivery in part, return, invoice and payment. Three people, at the bar, in management
 * and as owner, keep their own pages open on one server, so a step taken by one is awaited on the
 * screen of another. The scenario is a single chain: quantities and amounts build on the steps
 * before, and can't be reordered. Results are read from the screen and from the documents that the
 * server received.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ClotureBonCommande, EnvoiBonCommande } from "@/core/data/documents/stock";
import { verifierVue } from "./outils/accessibilite";
import { aller, bouton, fenetre, ligneBilan, TELEPHONE } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  const { serveur, etablissement } = terrain;
  const creeLe = serveur.plateforme.heure();
  // Shared by the three articles. With a threshold of 0, two of them run out only when somebody
  // asks; Malta overrides it with 30, and is the one to be proposed for ordering by itself.
  const article = {
    type: "article",
    creeLe,
    actif: true,
    famille: "Bar",
    unite: "bouteille",
    seuil: 0,
    cout: 500,
  };
  const fournisseurId = "fournisseur:marche";
  serveur.plateforme.catalogue(etablissement.id).ecrire([
    { _id: fournisseurId, type: "fournisseur", creeLe, nom: "Marché Mokolo", actif: true },
    { ...article, _id: "article:citron", nom: "Citron", unite: "kg", fournisseurId },
    { ...article, _id: "article:glace", nom: "Glace", unite: "sachet", fournisseurId },
    { ...article, _id: "article:malta", nom: "Malta", seuil: 30 },
  ] as never[]);
});
// `terrain` is still undefined if the first opening failed; without the `?.` that error would be
// followed by another.
afterEach(() => terrain?.fermer());

const bonDeCommande = (page: Page) => fenetre(page, /^Bon BC-/);
const ligne = (page: Page, texte: string) =>
  page.getByRole("main").getByRole("row").filter({ hasText: texte });

async function ouvrirBon(page: Page, fournisseur: string) {
  await aller(page, "#/achats?onglet=commandes");
  // What misses comes above the orders once the stock is known.
  await page.getByRole("banner").getByText("Synchronisé").waitFor();
  // Rows are told by the supplier, and "BC-" keeps to those that carry an order number.
  await ligne(page, fournisseur).filter({ hasText: "BC-" }).click();
  await bonDeCommande(page).waitFor();
}

test("what the bar needs is ordered, comes in part, goes back in part, and is half paid from the drawer", async () => {
  const bar = await terrain.entrer("carine");
  await aller(bar, "#/station/bar");
  await bouton(bar, /^Demande/).click();
  const demande = fenetre(bar, "Nouvelle demande au gérant");
  for (const nom of ["Citron", "Glace"]) await demande.getByRole("button", { name: nom }).click();
  await bouton(bar, "Envoyer la demande").click();

  const gerant = await terrain.entrer("joel", TELEPHONE);
  await aller(gerant, "#/achats");
  // Two articles in one request count as one; both have the same supplier, so one order is enough
  // for them.
  await gerant.getByRole("link", { name: "1 demande du personnel à traiter" }).click();
  await bouton(gerant, "Valider").click();
  await bouton(gerant, "Créer le bon de commande").click();
  await bouton(gerant, "Enregistrer le brouillon").click();
  await bonDeCommande(gerant).waitFor();
  // The bar's page learns by itself what became of its request.
  await aller(bar, "#/demandes");
  await bar.getByRole("main").getByRole("listitem").getByText("Commandée").waitFor();

  await aller(gerant, "#/achats?onglet=fournisseurs");
  await bouton(gerant, "Ajouter des fournisseurs").click();
  await gerant.getByRole("menuitem", { name: "Nouveau fournisseur" }).click();
  const fiche = fenetre(gerant, "Nouveau fournisseur");
  await fiche.getByLabel("Raison sociale").fill("Dépôt Ndokoti");
  await fiche.getByLabel("Téléphone (WhatsApp)").fill("699 00 01 11");
  await verifierVue(gerant);
  await bouton(gerant, "Ajouter le fournisseur").click();
  await fenetre(gerant, "Dépôt Ndokoti").getByRole("button", { name: "Fermer" }).first().click();

  // What runs out has no usual supplier; the message goes to the number of the one who is typed.
  await aller(gerant, "#/achats?onglet=commandes");
  await bouton(gerant, "Créer le bon (1)").waitFor();
  await verifierVue(gerant);
  await bouton(gerant, "Créer le bon (1)").click();
  const saisie = fenetre(gerant, "Nouveau bon de commande");
  await saisie.getByLabel("Fournisseur", { exact: true }).fill("Dépôt Ndokoti");
  await saisie.getByLabel(/^Prix d’achat de Malta/).fill("250");
  // 30 bottles, the threshold of an article with no stock, at the 250 typed here and not at the
  // cost of 500 in the catalogue.
  await saisie.getByText("1 article · 7 500 F").waitFor();
  await verifierVue(gerant);
  await bouton(gerant, "Enregistrer le brouillon").click();
  await bonDeCommande(gerant).getByText("Brouillon", { exact: true }).waitFor();
  await gerant.getByText("Rien à commander").waitFor();
  await verifierVue(gerant);
  const message = bonDeCommande(gerant).getByRole("link", { name: "WhatsApp" });
  // Without a link the empty string makes `new URL` throw, which fails the test at this point.
  const adresse = new URL((await message.getAttribute("href")) ?? "");
  // The number was typed in its local form; the link needs the country code and no spaces.
  expect(adresse.pathname).toBe("/237699000111");
  expect(adresse.searchParams.get("text")).toMatch(/^\*Bon de commande BC-.*• 30 bouteilles — Malta/s);
  // Set before the click, so that the message site is never reached; the click alone marks the
  // order as sent.
  await gerant.context().route(/wa\.me/, (route) => route.abort());
  await message.click();
  await bonDeCommande(gerant).getByText("Envoyé", { exact: true }).waitFor();

  // Who receives sees what is expected, and no price.
  await ouvrirBon(bar, "Dépôt Ndokoti");
  expect(await bar.locator("body").innerText()).not.toMatch(/250 F|7 500|Montant|Solder|Annuler/);
  await bonDeCommande(bar).getByRole("button", { name: "Fermer" }).first().click();
  // The truck is here: its order fills the delivery.
  await bouton(bar, "Réception").first().click();
  await bar.getByLabel("Bon de commande", { exact: true }).selectOption({ index: 1 });
  await fenetre(bar, /^Réception du bon BC-/).waitFor();
  // 20 out of 30: the order stays open for the other 10 until the owner settles it.
  await bar.getByLabel("Quantité reçue").fill("20");
  await bouton(bar, "Enregistrer la réception").click();

  const patronne = await terrain.entrer("awa");
  await ouvrirBon(patronne, "Dépôt Ndokoti");
  await bonDeCommande(patronne).getByText("Livré en partie").waitFor();
  await bouton(patronne, "Solder").click();
  await bouton(patronne, "Solder le bon").click();
  // Polled, as the document reaches the server some time after the click.
  await expect
    .poll(() => terrain.recus<ClotureBonCommande>("bon_cloture"))
    .toMatchObject([{ motif: "solde" }]);
  // Still the window that the manager left open: it follows the owner's decision, and no longer
  // offers to receive anything.
  await bonDeCommande(gerant).getByText("Soldé", { exact: true }).waitFor();
  expect(await bouton(gerant, "Réceptionner").count()).toBe(0);
  expect(terrain.recus<EnvoiBonCommande>("bon_envoi")).toMatchObject([{ canal: "whatsapp" }]);

  // Two bottles are broken.
  await aller(patronne, "#/achats?onglet=retours");
  await bouton(patronne, "Retour au fournisseur").first().click();
  const retour = fenetre(patronne, "Retour au fournisseur");
  await retour.getByLabel("Fournisseur", { exact: true }).fill("Dépôt Ndokoti");
  await retour.getByLabel("Article rendu").fill("malta");
  await retour.getByLabel("Article rendu").press("Enter");
  await retour.getByLabel("Quantité rendue").fill("2");
  await bouton(patronne, "Enregistrer le retour").click();
  await retour.waitFor({ state: "detached" });

  await aller(patronne, "#/caisse");
  await patronne.getByRole("main").getByRole("textbox").first().waitFor();
  // The first field is the cash in the drawer, the others are set to 0. With 3 000 in cash, the
  // full debt can't be paid from it.
  const [especes, ...soldes] = await patronne.getByRole("main").getByRole("textbox").all();
  await especes?.fill("3000");
  for (const solde of soldes) await solde.fill("0");
  await bouton(patronne, "Ouvrir la caisse").click();
  await ligneBilan(patronne, "Espèces attendues").waitFor();
  await aller(patronne, "#/achats?onglet=receptions");
  await bouton(patronne, "Saisir").click();
  await bouton(patronne, "Enregistrer la facture").click();
  await aller(patronne, "#/achats?onglet=factures");
  await patronne.getByRole("grid", { name: "Comptes des fournisseurs" }).waitFor();
  await ligne(patronne, "Dépôt Ndokoti").click();
  const compte = fenetre(patronne, "Dépôt Ndokoti");
  await compte.getByRole("button", { name: "Régler" }).click();
  // What is proposed is owed to whoever the field names.
  const paiement = fenetre(patronne, "Régler un fournisseur");
  // A supplier who is owed nothing gets no proposal; the real one gets (20 − 2) × 250 = 4 500.
  for (const [nom, propose] of [
    ["Ailleurs", ""],
    ["Dépôt Ndokoti", "4 500"],
  ] as const) {
    await paiement.getByLabel("Fournisseur").fill(nom);
    // Number formats may separate thousands with a non-breaking space, which is made plain before
    // comparing.
    expect((await paiement.getByLabel("Montant").inputValue()).replace(/\s/g, " ")).toBe(propose);
  }
  await patronne.getByRole("radio", { name: "Espèces de la caisse" }).click();
  await bouton(patronne, "Confirmer").click();
  // 4 500 is more than the 3 000 in the drawer, so the payment is refused; the next attempt pays
  // half.
  await patronne.getByText("Le tiroir ne contient pas assez d’espèces.").waitFor();
  await patronne.getByLabel("Montant").fill("2250");
  await verifierVue(patronne);
  await bouton(patronne, "Confirmer").click();
  await compte.getByText("Dû : 2 250 F").waitFor();
  // Exactly one: the refused attempt has left no document behind.
  await expect.poll(() => terrain.recus("reglement_fournisseur")).toHaveLength(1);
  const [sortie] = terrain.recus<MouvementCaisse>("mouvement_caisse");
  expect(sortie).toMatchObject({ sens: "sortie", montant: 2_250, motif: "Règlement Dépôt Ndokoti" });

  // 20 bottles at 250 F less 2, and the half of it: every device says the same.
  await aller(gerant, "#/achats");
  await gerant.getByRole("region", { name: "Étapes des achats" }).getByText("2 250 F").waitFor();
  await aller(bar, "#/stock");
  await ligne(bar, "Malta").getByText("18 bouteilles").waitFor();
  await aller(patronne, "#/caisse");
  // 3 000 − 2 250.
  await expect.poll(() => ligneBilan(patronne, "Espèces attendues").innerText()).toBe("750 F");
});
