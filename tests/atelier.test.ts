/*
 * Follows work left at a workshop from intake to hand-over, for a garage with a car wash and then
 * for a dry cleaner. changerMetier sets the trade and its catalogue before a device enters; the
 * tests then work through the interface and end on the expected cash. In the garage, one device
 * moves the work along while the other takes the money, so the test waits on what terrain has
 * received, or on what the other screen shows, before it goes on. Deposits, tickets and steps are
 * counted separately: a deposit adds cash without making a ticket.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Travail } from "@/core/data/documents/atelier";
import type { Ticket } from "@/core/data/documents/ventes";
import { codeBarreTravail } from "@/domain/catalogue/codesBarres";
import { verifierVue } from "./outils/accessibilite";
import { changerMetier } from "./outils/metier";
import { aller, bouton, fenetre, ligneBilan, presserVu, TELEPHONE } from "./outils/page";
import { codeDe, ouvrirCaisse, scanner } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

test("a garage takes a car in, orders its part, repairs and hands it over from two devices; then washes two cars", async () => {
  changerMetier(
    terrain,
    { secteur: "auto", modules: ["atelier", "epicerie"] },
    {
      "categorie:pieces": { nom: "Pièces", ordre: 0, station: "" },
      "categorie:lavage": { nom: "Lavage", ordre: 1, station: "" },
      "article:plaquettes": { nom: "Plaquettes", famille: "Pièces", unite: "jeu", seuil: 1, cout: 8_000 },
      "produit:plaquettes": {
        nom: "Plaquettes de frein",
        prix: 15_000,
        categorieId: "categorie:pieces",
        composition: [{ articleId: "article:plaquettes", quantite: 1 }],
      },
      "produit:lavage": { nom: "Lavage complet", prix: 3_000, categorieId: "categorie:lavage" },
      "produit:moteur": { nom: "Lavage moteur", prix: 5_000, categorieId: "categorie:lavage" },
    },
  );
  const atelier = await terrain.entrer("joel", TELEPHONE);
  await aller(atelier, "#/atelier");
  await bouton(atelier, "Nouveau dépôt").click();
  const depot = fenetre(atelier, "Nouveau dépôt");
  await depot.getByLabel("Client", { exact: true }).fill("Paul Essomba");
  await depot.getByLabel("Véhicule").fill("Corolla 2012");
  await depot.getByLabel("Immatriculation").fill("lt 482 az");
  await depot.getByRole("button", { name: "Freins" }).click();
  const article = depot.getByPlaceholder("Article du catalogue");
  // "Plaquettes" is in the catalogue and brings its price of 15 000. "Main-d’œuvre" isn't, so it
  // becomes a free line whose price is typed below: 15 000 + 10 000 = 25 000.
  for (const texte of ["Plaquettes", "Main-d’œuvre"]) {
    await article.fill(texte);
    await article.press("Enter");
  }
  await depot.getByLabel("Prix de Main-d’œuvre").fill("10000");
  await verifierVue(atelier);
  await bouton(atelier, "Enregistrer").click();
  const travail = fenetre(atelier, /^OT-0001/);
  await travail.getByText("25 000 F").first().waitFor();
  await verifierVue(atelier);

  // The till takes the deposit while the workshop waits for the part.
  await expect.poll(() => terrain.recus("travail").length).toBe(1);
  // The second device enters only once the job has been received, so that it finds it in its list.
  const caisse = await terrain.entrer("mireille");
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 10_000);
  await aller(caisse, "#/atelier");
  await bouton(caisse, /OT-0001/).click();
  await bouton(caisse, "Encaisser un acompte").click();
  // Half of 25 000 is proposed. A double click must take it once, or the balance at hand-over
  // would no longer be 12 500.
  await bouton(caisse, /^Valider le paiement · 12.500/).dblclick();
  await fenetre(caisse, "Versement").waitFor({ state: "detached" });

  // Waits for the name of the step to show before returning, so that the next one starts from the
  // new state and not from the old menu.
  const etape = async (nom: string) => {
    await bouton(atelier, "Autres étapes").click();
    await atelier.getByRole("menuitem", { name: nom, exact: true }).click();
    await atelier.getByText(nom, { exact: true }).last().waitFor();
  };
  await etape("Accord du client");
  await etape("Attente de pièce");
  // Double-clicked on purpose: a step recorded twice would take the count below past 5.
  await bouton(atelier, "En réparation").dblclick();
  await presserVu(bouton(atelier, "Prêt"));
  await expect.poll(() => terrain.recus("travail_etape").length).toBe(5);

  // A counter out of touch gave the same number to another car.
  await caisse.keyboard.press("Escape");
  // The copy keeps the number OT-0001 but gets an _id of its own. _rev is left out because it
  // belongs to the stored revision of the first car. The poll above guarantees that there is a
  // first element.
  const { _rev, ...voitureDePaul } = terrain.recus<Travail & { _rev: string }>("travail")[0]!;
  const autre = { ...voitureDePaul, _id: "travail:autre", client: { nom: "Mme Ngo" }, lignes: [] };
  terrain.operations().ecrire([autre as never]);
  // The second car must have reached the till before the scan, or the number would designate a
  // single job and the choice below wouldn't open.
  await bouton(caisse, /Mme Ngo/).waitFor();
  await scanner(caisse, codeBarreTravail("OT-0001") ?? "");
  const memes = fenetre(caisse, "OT-0001");
  await memes.getByRole("button", { name: /Mme Ngo/ }).waitFor();
  await verifierVue(caisse);
  await memes.getByRole("button", { name: /Paul Essomba/ }).click();
  await bouton(caisse, "Retrait par le client").click();
  // What is left after the deposit: 25 000 - 12 500 = 12 500.
  await bouton(caisse, /^Valider le paiement · 12.500/).dblclick();
  // The array must match in length too: there is one ticket, for the full 25 000, and the deposit
  // has made none of its own.
  await expect.poll(() => terrain.recus<Ticket>("ticket")).toMatchObject([{ net: 25_000 }]);
  // Handing the car over adds a single step to the five counted before.
  await expect.poll(() => terrain.recus("travail_etape").length).toBe(6);

  await atelier.keyboard.press("Escape");
  await atelier.getByRole("tab", { name: "Lavage" }).click();
  for (const [plaque, formule] of [
    ["LT 1 AA", "complet"],
    ["LT 2 BB", "moteur"],
  ] as const) {
    await bouton(atelier, "Ajouter à la file").click();
    await atelier.getByLabel("Immatriculation").fill(plaque);
    await atelier.getByRole("radio", { name: `Lavage ${formule}` }).click();
    await bouton(atelier, "Ajouter").last().click();
    await atelier.getByText("Ajouté à la file").last().waitFor();
  }
  await verifierVue(atelier);
  const voiture = atelier.getByRole("article").filter({ hasText: "LT 1 AA" });
  await voiture.getByRole("button", { name: "Commencer" }).click();
  // Whoever is chosen here is the one owed the share paid out further down.
  await atelier.getByRole("radio", { name: /Joël/ }).click();
  await voiture.getByRole("button", { name: "Terminé" }).click();
  await caisse.keyboard.press("Escape");
  await caisse.getByRole("tab", { name: "Lavage" }).click();
  // The amount in the label picks out the first car, since the second one's wash costs 5 000.
  await bouton(caisse, "Encaisser 3 000 F").click();
  await bouton(caisse, /^Valider le paiement · 3.000/).click();
  await expect.poll(() => terrain.recus("ticket").length).toBe(2);
  await atelier
    .getByRole("article")
    .filter({ hasText: "LT 2 BB" })
    .getByRole("button", { name: "Parti sans laver" })
    .click();
  // A car that comes back is shown its wash while its plate is typed.
  await bouton(atelier, "Ajouter à la file").click();
  // Typed key by key, because the suggestion has to come up during typing. The plate is written in
  // small letters without spaces and must still be recognised as "LT 2 BB".
  await atelier.getByLabel("Immatriculation").pressSequentially("lt2bb");
  // Nobody has chosen this option in the new form: it comes from the wash asked for before, even
  // though the car left without it.
  await atelier.getByRole("radio", { name: "Lavage moteur", checked: true }).waitFor();
  await atelier.keyboard.press("Escape");
  await bouton(caisse, "Verser").click();
  // The label depends on whether the person at the till may pay out alone; the code typed next is
  // that of another user, who approves.
  await bouton(caisse, /Confirmer|Demander la validation/).click();
  await caisse.keyboard.type(codeDe("joel"));
  await caisse.keyboard.press("Enter");
  await caisse.getByText("Part versée").waitFor();
  // 10 000 + 25 000 + 3 000 - 900 = 37 100, where 900 is 30 % of the 3 000 wash. The car that left
  // unwashed counts for nothing.
  await aller(caisse, "#/caisse");
  // 10,000 of float, the repair, a wash, and its 30 % for who washed.
  await expect.poll(() => ligneBilan(caisse, "Espèces attendues").innerText()).toBe("37 100 F");
});

test("a dry cleaner hands five shirts back against their price, and a refused alteration with its deposit", async () => {
  changerMetier(
    terrain,
    { secteur: "services", modules: ["atelier", "epicerie"] },
    {
      "categorie:linge": { nom: "Linge", ordre: 0, station: "" },
      "produit:chemise": { nom: "Chemise", prix: 1_000, categorieId: "categorie:linge" },
    },
  );
  const page = await terrain.entrer("awa");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 10_000);
  await aller(page, "#/atelier");
  // Returns the window still open and unsaved, so that the caller can set a quantity or a price
  // before pressing "Enregistrer".
  const deposer = async (client: string, objet: string, travail: string, ligne: string) => {
    await bouton(page, "Nouveau dépôt").click();
    const depot = fenetre(page, "Nouveau dépôt");
    await depot.getByLabel("Client", { exact: true }).fill(client);
    await depot.getByLabel("Objet déposé").fill(objet);
    await depot.getByRole("button", { name: travail }).click();
    const article = depot.getByPlaceholder("Article du catalogue");
    await article.fill(ligne);
    await article.press("Enter");
    return depot;
  };

  const chemises = await deposer("Mme Ngo", "5 chemises", "Repassage", "Chemise");
  // Five shirts at 1 000 make 5 000; express raises that by half, to 7 500.
  await chemises.getByLabel("Quantité de Chemise").fill("5");
  await chemises.getByRole("button", { name: /Express/ }).click();
  await bouton(page, "Enregistrer").click();
  const linge = fenetre(page, /^OT-0001/);
  await linge.getByText("7 500 F").first().waitFor();
  // The last of these steps opens the payment, and as no deposit was taken the whole 7 500 is due.
  for (const etape of ["En cours", "Prêt", "Retrait par le client"]) await presserVu(bouton(page, etape));
  await bouton(page, /^Valider le paiement · 7.500/).click();
  await expect.poll(() => terrain.recus<Ticket>("ticket")).toMatchObject([{ net: 7_500 }]);
  await page.keyboard.press("Escape");

  const robe = await deposer("Awa Bella", "Robe", "Retouche", "Ourlet");
  // "Ourlet" isn't in the catalogue, so its price is typed. The deposit proposed is half of it, 2
  // 000.
  await robe.getByLabel("Prix d’Ourlet").fill("4000");
  await bouton(page, "Enregistrer").click();
  await bouton(page, "Encaisser un acompte").click();
  await bouton(page, /^Valider le paiement · 2.000/).dblclick();
  await fenetre(page, "Versement").waitFor({ state: "detached" });
  await bouton(page, "Autres étapes").click();
  // Hand-over is chosen from the menu without passing through "Prêt", as the work was never done.
  // The window then asks what becomes of the deposit.
  await page.getByRole("menuitem", { name: "Retrait par le client" }).click();
  await page.getByRole("radio", { name: /L’acompte est rendu/ }).click();
  await bouton(page, "Le client a renoncé").click();
  await bouton(page, "Confirmer").click();
  await page.getByText("Objet rendu").waitFor();
  // 10 000 of float + 7 500 for the shirts + 2 000 of deposit - 2 000 given back = 17 500.
  await aller(page, "#/caisse");
  await expect.poll(() => ligneBilan(page, "Espèces attendues").innerText()).toBe("17 500 F");
});
