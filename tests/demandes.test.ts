/*
 * Follows requests from the bar to the manager and on to the till, each on its own device. The bar
 * asks for goods and for money; the manager orders the mint and lowers the expense; the till pays
 * the lowered amount, and the bar sees it paid. The setup writes the supplier, articles and
 * cocktail that the screens rely on. Accessibility is checked along the way, on forms and lists as
 * they stand at that moment.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Categorie } from "@/core/data/documents/catalogue";
import type { BonCommande, BonDemandeAchat } from "@/core/data/documents/stock";
import { verifierVue } from "./outils/accessibilite";
import { aller, autreAction, bouton, fenetre, TELEPHONE } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  const { serveur, etablissement } = terrain;
  const creeLe = serveur.plateforme.heure();
  // Common part of the two articles below, which add their own identifier, name and unit.
  const article = { type: "article", creeLe, actif: true, famille: "Bar", seuil: 0, cout: 100 };
  const catalogue = serveur.plateforme.catalogue(etablissement.id);
  // The mint is tied to the bar through the cocktail, whose category belongs to that station, and
  // to a supplier for the order. The oil has neither link, so the two can be told apart.
  catalogue.ecrire([
    { _id: "fournisseur:marche", type: "fournisseur", creeLe, nom: "Marché Mokolo", actif: true },
    { ...article, _id: "article:huile", nom: "Huile", unite: "litre" },
    {
      ...article,
      _id: "article:menthe",
      nom: "Menthe",
      unite: "botte",
      fournisseurId: "fournisseur:marche",
    },
    {
      _id: "produit:mojito",
      type: "produit",
      creeLe,
      nom: "Mojito",
      prix: 3000,
      actif: true,
      categorieId: catalogue.documents<Categorie>("categorie").find((c) => c.station === "bar")?._id,
      composition: [{ articleId: "article:menthe", quantite: 0.1 }],
    },
  ] as never[]);
});
afterEach(() => terrain?.fermer());

const demandes = (page: Page) => page.getByRole("main").getByRole("listitem");

test("the bar asks, the manager orders a part and changes the rest, the till pays", async () => {
  const bar = await terrain.entrer("carine", TELEPHONE);
  await aller(bar, "#/station/bar");
  await autreAction(bar, "Demande");
  // A locator is looked up at each use, so this one also serves for the second request, when the
  // window is opened again.
  const saisie = fenetre(bar, "Nouvelle demande au gérant");
  await saisie.getByRole("button", { name: /Menthe.*Votre poste/ }).click();
  // The press on the mint counts as one and this as one more, which gives the "2 Menthe" awaited
  // below.
  await bouton(bar, "Un Menthe de plus").click();
  await saisie.getByLabel("Autre chose (pas encore dans le stock)").fill("Glace");
  // The check comes before sending, while the filled form is still on the screen.
  await verifierVue(bar);
  await bouton(bar, "Envoyer la demande").click();
  await bar.getByText("2 Menthe, 1 Glace").waitFor();

  await aller(bar, "#/demandes");
  await bouton(bar, "Nouvelle demande").click();
  await saisie.getByRole("radio", { name: /Dépense/ }).click();
  await saisie.getByLabel("Montant").fill("5000");
  await saisie.getByLabel("À quoi sert la dépense").fill("Charbon");
  await verifierVue(bar);
  await bouton(bar, "Envoyer la demande").click();
  await demandes(bar).filter({ hasText: "Charbon" }).waitFor();

  const gerant = await terrain.entrer("joel");
  await aller(gerant, "#/demandes");
  await gerant.getByText("2 demandes en attente").waitFor();
  await demandes(gerant).filter({ hasText: "Charbon" }).getByRole("button", { name: "Changer" }).click();
  // The bar asked for 5 000 and gets 4 000. The lower amount is the one the till must pay.
  await fenetre(gerant, "Valider en changeant").getByLabel("Montant accordé").fill("4000");
  await verifierVue(gerant);
  await fenetre(gerant, "Valider en changeant").getByRole("button", { name: "Valider" }).click();
  await demandes(gerant).filter({ hasText: "Menthe" }).getByRole("button", { name: "Valider" }).click();
  // The ice was typed freely and has no article or supplier behind it, so the purchase order made
  // next holds the mint alone.
  await bouton(gerant, "Marquer comme acheté").click();
  await verifierVue(gerant);
  await bouton(gerant, "Créer le bon de commande").click();
  await bouton(gerant, "Enregistrer le brouillon").click();
  await gerant.getByText("1 demande commandée").waitFor();
  await expect.poll(() => terrain.recus<BonDemandeAchat>("demande_achat_bon").length).toBe(2);
  // The supplier was never chosen on the screen: it comes from the mint's own record, and the
  // quantity from the request.
  expect(terrain.recus<BonCommande>("bon")).toMatchObject([
    { fournisseur: "Marché Mokolo", lignes: [{ articleId: "article:menthe", quantite: 2 }] },
  ]);

  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "#/caisse");
  await bouton(caisse, "10 000 F").click();
  // The first field is left to the amount just pressed; the others are set to zero before the till
  // opens.
  for (const solde of (await caisse.getByRole("main").getByRole("textbox").all()).slice(1))
    await solde.fill("0");
  await bouton(caisse, "Ouvrir la caisse").click();
  await verifierVue(caisse);
  await bouton(caisse, "Payer").click();
  await caisse.getByText("Dépense payée").waitFor();
  // The cash movement must carry the granted amount and a reason that names both the expense and
  // the person who asked.
  await expect
    .poll(() => terrain.recus<MouvementCaisse>("mouvement_caisse"))
    .toMatchObject([{ montant: 4000, motif: "Charbon (demande de Carine Fotso)" }]);
  // The phone has stayed on its list since the second request, so the payment must show there
  // without a reload.
  await demandes(bar).filter({ hasText: "Charbon" }).getByText("Payée", { exact: false }).first().waitFor();
  await verifierVue(bar);
});
