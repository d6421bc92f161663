import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ClotureBon, EnvoiBon } from "@/core/data/documents/stock";
import { verifierVue } from "./outils/accessibilite";
import { garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre, TELEPHONE } from "./outils/page";
import { ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

const bonDeCommande = (page: Page) => fenetre(page, /^Bon BC-/);

async function ouvrirBon(page: Page) {
  await aller(page, "#/achats?onglet=commandes");
  await page.getByRole("main").getByRole("row").filter({ hasText: "BC-" }).click();
  await bonDeCommande(page).waitFor();
}

test("a manager orders from a new supplier, the bar receives a part, and the owner pays half of it from the drawer", async () => {
  const gerant = await terrain.entrer("joel", TELEPHONE);
  await aller(gerant, "#/achats?onglet=fournisseurs");
  await bouton(gerant, "Nouveau fournisseur").first().click();
  const fiche = fenetre(gerant, "Nouveau fournisseur");
  await fiche.getByLabel("Raison sociale").fill("Dépôt Ndokoti");
  await fiche.getByLabel("Téléphone (WhatsApp)").fill("699 00 01 11");
  await verifierVue(gerant);
  await bouton(gerant, "Ajouter le fournisseur").click();

  // Every article is there to be ordered; the message goes to the supplier's number.
  await fenetre(gerant, "Dépôt Ndokoti").getByRole("button", { name: "Nouveau bon de commande" }).click();
  const saisie = fenetre(gerant, "Nouveau bon de commande");
  expect(await saisie.getByLabel("Fournisseur", { exact: true }).inputValue()).toBe("Dépôt Ndokoti");
  await saisie.getByLabel("Article de stock").fill("savon");
  await saisie.getByLabel("Article de stock").press("Enter");
  await saisie.getByLabel("Quantité commandée").fill("30");
  await saisie.getByLabel(/^Prix d’achat de Savon/).fill("250");
  await saisie.getByText("1 article · 7 500 F").waitFor();
  await verifierVue(gerant);
  await bouton(gerant, "Enregistrer le brouillon").click();
  await bonDeCommande(gerant).getByText("Brouillon", { exact: true }).waitFor();
  await verifierVue(gerant);
  const message = bonDeCommande(gerant).getByRole("link", { name: "WhatsApp" });
  const adresse = new URL((await message.getAttribute("href")) ?? "");
  expect(adresse.pathname).toBe("/237699000111");
  expect(adresse.searchParams.get("text")).toMatch(/^\*Bon de commande BC-.*• 30 pièces — Savon/s);
  await gerant.context().route(/wa\.me/, (route) => route.abort());
  await message.click();
  await bonDeCommande(gerant).getByText("Envoyé", { exact: true }).waitFor();

  // Who receives sees what is expected, and no price.
  const bar = await terrain.entrer("carine");
  await ouvrirBon(bar);
  expect(await bar.locator("body").innerText()).not.toMatch(/250 F|7 500|Montant|Solder|Annuler/);
  await bouton(bar, "Réceptionner").click();
  await bar.getByLabel("Quantité reçue").fill("20");
  await bouton(bar, "Enregistrer la réception").click();
  await bonDeCommande(bar).getByText("Livré en partie").waitFor();

  const patronne = await terrain.entrer("awa");
  await ouvrirBon(patronne);
  await bonDeCommande(patronne).getByText("Livré en partie").waitFor();
  await bouton(patronne, "Solder").click();
  await bouton(patronne, "Solder le bon").click();
  await expect.poll(() => terrain.recus<ClotureBon>("bon_cloture")).toMatchObject([{ motif: "solde" }]);
  await bonDeCommande(gerant).getByText("Soldé", { exact: true }).waitFor();
  expect(await bouton(gerant, "Réceptionner").count()).toBe(0);
  expect(terrain.recus<EnvoiBon>("bon_envoi")).toMatchObject([{ canal: "whatsapp" }]);

  await aller(patronne, "#/vente");
  await ouvrirCaisse(patronne, 3_000);
  await aller(patronne, "#/achats?onglet=receptions");
  await bouton(patronne, "Saisir").click();
  await bouton(patronne, "Enregistrer la facture").click();
  await aller(patronne, "#/achats?onglet=factures");
  await bouton(patronne, "Régler").click();
  // What is proposed is owed to whoever the field names.
  const paiement = fenetre(patronne, "Régler un fournisseur");
  for (const [nom, propose] of [
    ["Ailleurs", ""],
    ["Dépôt Ndokoti", "5 000"],
  ] as const) {
    await paiement.getByLabel("Fournisseur").fill(nom);
    expect((await paiement.getByLabel("Montant").inputValue()).replace(/\s/g, " ")).toBe(propose);
  }
  await patronne.getByRole("radio", { name: "Espèces de la caisse" }).click();
  await bouton(patronne, "Confirmer").click();
  await patronne.getByText("Le tiroir ne contient pas assez d’espèces.").waitFor();
  await patronne.getByLabel("Montant").fill("2500");
  await verifierVue(patronne);
  await bouton(patronne, "Confirmer").click();
  await expect.poll(() => terrain.recus("reglement_fournisseur")).toHaveLength(1);
  const [sortie] = terrain.recus<MouvementCaisse>("mouvement_caisse");
  expect(sortie).toMatchObject({ sens: "sortie", montant: 2_500, motif: "Règlement Dépôt Ndokoti" });
  await aller(gerant, "#/achats?onglet=factures");
  await gerant.getByRole("row").filter({ hasText: "Dépôt Ndokoti" }).getByText("2 500 F").waitFor();
});
