/** Two devices: the owner sets the establishment up on a phone, and the others work by it at once. */

import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import type { Ticket } from "@/core/data/documents/ventes";
import { verifierThemes } from "./outils/accessibilite";
import { aller, bouton, fenetre, TELEPHONE } from "./outils/page";
import { ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  // Every test gets an establishment of its own, so settings saved by one don't reach the next.
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

/**
 * Sent as SVG on purpose of the last check in the first test: the stored logo must be a PNG data
 * URL, so the picture has to be converted on the way.
 */
const LOGO = Buffer.from(
  '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="100"><rect width="300" height="100" rx="50"/></svg>',
);

/**
 * A name given as a string matches any part of the label, without regard to capitals.
 */
const champ = (page: Page, name: string): Locator => page.getByRole("textbox", { name });
/**
 * Fails by timeout if the notice never shows. A notice still on screen from an earlier step would
 * satisfy it at once, so it proves a step only when its title is new.
 */
const avis = (page: Page, titre: string) => page.getByRole("status").filter({ hasText: titre }).waitFor();

// The till is signed in before anything changes and keeps its session throughout, so whatever it
// shows later has reached it from the phone's saves. The sale at the end uses the name, the tax,
// the payment methods and the message set on the way.
test("an owner makes a shop of another country on a phone, and the till sells by it", async () => {
  const caisse = await terrain.entrer("mireille");
  const telephone = await terrain.entrer("awa", TELEPHONE);
  await aller(telephone, "#/admin");
  await bouton(telephone, "Compléter").click();

  await bouton(telephone, "Changer").click();
  await fenetre(telephone, "Secteur d'activité")
    .getByRole("radio", { name: /Alimentation et commerce/ })
    .click();
  const commandeId = "commande:oubliee";
  const commun = { creeLe: terrain.serveur.plateforme.heure(), appareil: "Salle" };
  // Only the first table is needed, to give the order a place in the room.
  const [table] = terrain.serveur.plateforme.catalogue(terrain.etablissement.id).documents("table");
  const qui = { serveurId: "utilisateur:mireille", parId: "utilisateur:mireille" };
  const soda = { produitId: "produit:soda", nom: "Soda", prix: 1_000, qte: 2, station: "bar" };
  // An open note of 2 × 1 000 = 2 000 F, written straight into the operations as if another device
  // had taken it. It stands in the way of switching table service off.
  terrain.operations().ecrire([
    { ...commun, ...qui, _id: commandeId, type: "commande", tableId: table?._id },
    { ...commun, ...qui, ...soda, _id: "ligne:oubliee", type: "ligne", commandeId },
  ]);
  // The open note is announced as soon as the switch moves, and again when the card is saved, this
  // time with a link to the room where it can be settled.
  await telephone.getByRole("switch", { name: "Service à table" }).click();
  await telephone.getByText(/Service à table : une note n’est pas réglée/).waitFor();
  await bouton(telephone, "Enregistrer la fiche").click();
  await telephone.getByText(/Des notes ne sont pas réglées/).waitFor();
  await expect
    .poll(() => telephone.getByRole("link", { name: "Ouvrir « Service à table »" }).getAttribute("href"))
    .toBe("#/salle");
  const paye = {
    mode: "especes",
    montant: 2_000,
    caissierId: "utilisateur:mireille",
    sessionId: "session:1",
  };
  // Paying the full 2 000 F and closing the order lifts the obstacle. The link must vanish by
  // itself, with the form still open and the switch still moved.
  terrain.operations().ecrire([
    { ...commun, ...paye, _id: "paiement:oubliee", type: "paiement", commandeId },
    { ...commun, _id: `cloture:${commandeId}`, type: "cloture", commandeId },
  ]);
  await telephone.getByRole("link", { name: "Ouvrir « Service à table »" }).waitFor({ state: "detached" });
  await champ(telephone, "Nom de l'établissement").fill("Épicerie Ablodé");
  // The currency and the time zone are not entered anywhere in this test; the final check expects
  // both to follow from the country.
  await telephone.getByRole("combobox", { name: "Pays de l’établissement" }).selectOption("TG");
  await telephone.getByRole("switch", { name: "Facturer la TVA" }).click();
  // Four digits are too few, and the card isn't saved. The corrected number is typed with spaces
  // and expected without them in the stored settings.
  await champ(telephone, "Numéro WhatsApp qui reçoit les rapports").fill("9011");
  await bouton(telephone, "Enregistrer la fiche").click();
  await telephone.getByText("Numéro invalide.").waitFor();
  await champ(telephone, "Numéro WhatsApp qui reçoit les rapports").fill("90 11 22 33");
  await bouton(telephone, "Enregistrer la fiche").click();
  await avis(telephone, "Fiche enregistrée");

  // The till is a shop's now, without anybody touching it.
  await caisse.getByRole("banner").getByText("Épicerie Ablodé").waitFor({ timeout: 15_000 });
  // The link to the sales screen is part of the proof: the till offers it without having been
  // reloaded.
  await caisse.getByRole("link", { name: "Vente" }).click();

  await bouton(telephone, "Wave").click();
  // Switches cards off. The payment dialog on the till must then offer no such choice.
  await telephone.getByRole("switch", { name: "Carte accepté" }).click();
  // The anchored pattern is needed because the names of other save buttons begin with the same
  // word, and a click on several matches fails.
  await bouton(telephone, /^Enregistrer$/).click();
  await avis(telephone, "Moyens de paiement enregistrés");
  // Typed with a decimal comma, stored as the number 1.5.
  await champ(telephone, "Frais Mobile Money (%)").fill("1,5");
  await bouton(telephone, "Enregistrer la trésorerie").click();
  await avis(telephone, "Trésorerie enregistrée");

  // Two buttons carry this name: the first opens the till receipt, the last opens the other
  // documents.
  await bouton(telephone, "Personnaliser").first().click();
  const ticket = fenetre(telephone, "Ticket de caisse");
  await ticket.getByLabel("Message habituel").fill("Akpé, à demain !");
  // The locator is looked up again at each use, so it also serves for the preview of the second
  // dialog.
  const apercu = telephone.frameLocator("iframe");
  // The preview has to follow the form before anything is saved, the tax included, which was set
  // on another card.
  await apercu.getByText("Akpé, à demain !").waitFor();
  await apercu.getByText("dont TVA 18 %").waitFor();
  await ticket
    .locator("input[type=file]")
    .setInputFiles({ name: "logo.svg", mimeType: "image/svg+xml", buffer: LOGO });
  await apercu.locator("img.logo").waitFor();
  await verifierThemes(telephone, '[role="dialog"]');
  await ticket.getByRole("button", { name: "Enregistrer" }).click();
  await ticket.waitFor({ state: "detached" });

  await bouton(telephone, "Personnaliser").last().click();
  const papiers = fenetre(telephone, "Personnaliser les documents");
  await papiers.getByRole("radio", { name: /^Bandeau/ }).click();
  await apercu.getByRole("heading", { name: "FACTURE" }).waitFor();
  await verifierThemes(telephone, '[role="dialog"]');
  await papiers.getByRole("button", { name: "Enregistrer" }).click();
  await papiers.waitFor({ state: "detached" });

  await ouvrirCaisse(caisse, 10_000);
  await bouton(caisse, /Soda 33 cl/).click();
  await bouton(caisse, /^Encaisser/).click();
  const paiement = caisse.getByRole("dialog");
  // Counting doesn't wait for the page, hence the poll around it.
  await expect.poll(() => paiement.getByRole("radio", { name: "Carte" }).count()).toBe(0);
  await paiement.getByRole("radio", { name: "Wave" }).click();
  await paiement.getByLabel("Référence de la transaction").fill("W-1042");
  await paiement.getByRole("button", { name: /^Valider le paiement/ }).click();
  await caisse.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  // The message travels inside the link in encoded form, so it is decoded before the comparison. A
  // missing link becomes an empty string and fails the check.
  const recu = await caisse.locator('a[href^="https://wa.me/"]').first().getAttribute("href");
  expect(decodeURIComponent(recu ?? "")).toContain("Akpé, à demain !");
  // Comparing the whole list also proves that exactly one ticket arrived.
  await expect
    .poll(() =>
      terrain.recus<Ticket>("ticket").map(({ tva, paiements }) => [tva?.taux, paiements[0]?.libelle]),
    )
    .toEqual([[18, "Wave"]]);

  // One card after the other on the same settings: none erased another.
  const { catalogue } = terrain.serveur.plateforme;
  // Only the listed fields are compared. The town and the end of the day were never touched here,
  // so they show that saving one card keeps what it doesn't edit. The list of payment methods may
  // hold others besides the one added.
  expect(catalogue(terrain.etablissement.id).lire("parametres:etablissement")).toMatchObject({
    nom: "Épicerie Ablodé",
    ville: "Douala",
    parametres: { pays: "TG", devise: "XOF", fuseau: "Africa/Lome", whatsapp: "90112233", finJournee: 6 },
    tresorerie: {
      frais: { momo: 1.5 },
      moyens: expect.arrayContaining([expect.objectContaining({ nom: "Wave" })]),
    },
    documents: {
      modele: "bandeau",
      logo: expect.stringMatching(/^data:image\/png/),
      ticket: { message: "Akpé, à demain !" },
    },
  });
});

// The till stays on one device while the phone hires, grants, revokes, changes the role and
// dismisses. After each save the till has to change its screens without a reload.
test("somebody hired on a phone works at once, and holds no right a moment longer than it is given", async () => {
  // This establishment is separate from the shared one, so the test closes it itself at the end.
  const ailleurs = await ouvrirTerrain();
  const telephone = await ailleurs.entrer("awa", TELEPHONE);
  const caisse = await ailleurs.appareilAppaire();
  await caisse.goto("/");
  await aller(telephone, "#/admin?onglet=salle");
  await bouton(telephone, "Nouvelle table").click();
  await champ(telephone, "Nom").fill("VIP 1");
  await bouton(telephone, "Enregistrer").click();
  await avis(telephone, "Table ajoutée");
  await aller(telephone, "#/admin?onglet=equipe&action=ajouter");
  await champ(telephone, "Nom affiché").fill("Fatou Sow");
  await telephone.getByRole("radio", { name: /Caissier/ }).click();
  // Typed with a space here and without one at the till: the two must count as the same code.
  await champ(telephone, "Code PIN").fill("48 27");
  await bouton(telephone, "Ajouter le membre").click();
  await avis(telephone, "Membre ajouté");

  // What the till waits for from here on comes from another device, so it gets 15 seconds.
  caisse.setDefaultTimeout(15_000);
  await bouton(caisse, "Fatou Sow").click();
  await caisse.getByText("Saisissez votre code personnel").waitFor();
  await caisse.keyboard.type("4827");
  await caisse.keyboard.press("Enter");
  await bouton(caisse, /VIP 1/).waitFor();
  await aller(caisse, "#/caisse");
  await bouton(caisse, "Ouvrir la caisse").waitFor();

  await aller(telephone, "#/admin?onglet=acces");
  const regler = (droit: string, niveau: string) =>
    telephone.getByRole("radiogroup", { name: droit }).getByRole("radio", { name: niveau }).click();
  // One right is taken and another given in the same save, so the till must lose a screen and gain
  // one together.
  await regler("Ouvrir et clôturer sa caisse", "Non");
  await regler("Signaler une rupture", "Oui");
  await bouton(telephone, "Enregistrer les accès").click();
  await avis(telephone, "Accès enregistrés");
  // The till was on the cash screen, which it may no longer open. Seeing the table again shows
  // that it was moved to the room.
  await bouton(caisse, /VIP 1/).waitFor();
  await expect.poll(() => caisse.getByRole("link", { name: "Caisse" }).count()).toBe(0);

  // A right that opens no screen by itself leaves the one that shows.
  await aller(caisse, "#/disponibilites");
  const ruptures = caisse.getByRole("main").getByRole("switch");
  await ruptures.first().waitFor();
  // The defaults don't include the right just granted, so the switches must disappear from the
  // screen that is open. Waiting for that, rather than for the notice, avoids taking the earlier
  // identical notice for this save.
  await bouton(telephone, "Droits par défaut").click();
  await bouton(telephone, "Enregistrer les accès").click();
  await ruptures.first().waitFor({ state: "detached" });

  // A newer version has a role that this one doesn't know.
  const catalogue = ailleurs.serveur.plateforme.catalogue(ailleurs.etablissement.id);
  const awa = catalogue.lire("utilisateur:awa")!;
  // A copy of an existing member under a new identifier. The copied revision belongs to the other
  // document, so it is cleared.
  const zoe = { ...awa, _id: "utilisateur:zoe", _rev: undefined, nom: "Zoé Abena", role: "magasinier" };
  catalogue.ecrire([zoe]);
  await aller(telephone, "#/admin?onglet=equipe");
  // The unknown role is shown under its raw name and must not break the list.
  await telephone.getByRole("row", { name: /Zoé Abena.*magasinier/ }).waitFor();
  await bouton(telephone, "Rôle et fonction de Fatou Sow").click();
  await telephone.getByRole("radio", { name: /Cuisinier/ }).click();
  await bouton(telephone, "Enregistrer").click();
  await avis(telephone, "Rôle modifié");
  // The change of role takes the till to the kitchen at once, and the link to the room goes with
  // it.
  await caisse.getByRole("heading", { name: "Cuisine" }).waitFor();
  await expect.poll(() => caisse.getByRole("link", { name: "Salle" }).count()).toBe(0);

  await telephone
    .getByRole("row", { name: /Fatou Sow/ })
    .getByRole("button", { name: "Désactiver" })
    .click();
  await fenetre(telephone, "Désactiver Fatou Sow ?").getByRole("button", { name: "Désactiver" }).click();
  await avis(telephone, "Membre désactivé");
  // Waits for the list of members first. On the kitchen screen the button would be missing too,
  // and its absence would prove nothing.
  await bouton(caisse, "Mireille Ngo").waitFor();
  await expect.poll(() => bouton(caisse, "Fatou Sow").count()).toBe(0);
  await ailleurs.fermer();
});

test("a happy hour started on a phone lowers the prices at the tables, until it is suspended", async () => {
  const bar = await ouvrirTerrain();
  const serveur = await bar.entrer("idriss");
  await aller(serveur, "#/table/table:t1");
  // The locator is resolved at each use, so the filters below read the price of the moment.
  const soda = bouton(serveur, /Soda 33 cl.*Ajouter/);
  const telephone = await bar.entrer("awa", TELEPHONE);
  await aller(telephone, "#/admin?onglet=promotions&action=promotion");
  // The table expects the lower price right after the promotion is created, so it has to apply
  // whatever the day and hour of the run.
  for (const jour of ["Sam", "Dim"]) await bouton(telephone, jour).click();
  await telephone.getByRole("switch", { name: "Plage horaire" }).click();
  await bouton(telephone, "Créer la promotion").click();
  await avis(telephone, "Promotion créée");

  await serveur.getByRole("tab", { name: /Boissons/ }).click();
  await soda.filter({ hasText: "560 F" }).click();
  // The total repeats the reduced price of one soda, which shows that the order took it and not
  // just the button.
  await bouton(serveur, "Envoyer en préparation · 560 F").waitFor();
  await telephone.getByRole("switch", { name: "Happy hour active" }).click();
  await avis(telephone, "Promotion suspendue");
  await soda.filter({ hasNotText: "560 F" }).waitFor();
  await bar.fermer();
});

test("what the owner typed isn't lost on the way to another tab", async () => {
  const page = await terrain.entrer("awa");
  await aller(page, "#/admin?onglet=etablissement");
  await champ(page, "Ville").fill("Kpalimé");
  await champ(page, "Frais carte bancaire (%)").fill("2");
  await page.getByRole("tab", { name: "Journal d'activité" }).click();
  // Staying must keep the entry as typed; the second attempt gives it up and lets the other tab
  // open.
  await bouton(page, "Continuer la saisie").click();
  await expect.poll(() => champ(page, "Ville").inputValue()).toBe("Kpalimé");
  await page.getByRole("tab", { name: "Journal d'activité" }).click();
  await bouton(page, "Fermer sans enregistrer").click();
  await page.getByPlaceholder("Filtrer par action, personne, détail").waitFor();
});

test("another country asks before every price reads otherwise", async () => {
  const page = await terrain.entrer("awa");
  await aller(page, "#/admin?onglet=etablissement");
  await champ(page, "Numéro WhatsApp qui reçoit les rapports").fill("");
  await page.getByRole("combobox", { name: "Pays de l’établissement" }).selectOption("Angola");
  await bouton(page, "Enregistrer la fiche").click();
  const question = fenetre(page, "Changer la devise ?");
  // The same price goes from whole francs to an amount with two decimals. The pattern takes any
  // kind of space between the thousands.
  await question.getByText(/passera de [\d\s]+F à [\d\s]+,\d\d\sKz/).waitFor();
  await question.getByRole("button", { name: "Annuler" }).click();
  await question.waitFor({ state: "detached" });
  const { catalogue } = terrain.serveur.plateforme;
  // Reads the stored settings afresh at each call, so it can be compared before and after.
  const devise = () =>
    (catalogue(terrain.etablissement.id).lire("parametres:etablissement") as ParametresEtablissement)
      .parametres?.devise;
  expect(devise()).not.toBe("AOA");
  // The cancelled question saved nothing, but the form still holds the new country, so saving asks
  // again.
  await bouton(page, "Enregistrer la fiche").click();
  await question.getByRole("button", { name: "Changer la devise" }).click();
  await avis(page, "Fiche enregistrée");
  expect(devise()).toBe("AOA");
});
