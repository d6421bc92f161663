/*
 * Follows a hotel stay across two devices, then checks the hotel screens in both themes. Each test
 * starts with two rooms, a stay tax and a bar that sells one beer. In the long test, the reception
 * takes the booking and the bar adds drinks to the room, so each device waits for the other's
 * records before going on. Every amount in it derives from the prices set up first.
 */
import type { Locator } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Ticket } from "@/core/data/documents/ventes";
import { verifierVue } from "./outils/accessibilite";
import { changerMetier } from "./outils/metier";
import { aller, bouton, fenetre, ligneBilan, TELEPHONE } from "./outils/page";
import { codeDe, ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  // Both rooms share this rate of 20 000 a night; room 102 replaces it with 25 000.
  const chambre = { genre: "chambre", typeChambre: "Standard", tarifs: { nuit: 20_000 } };
  changerMetier(
    terrain,
    {
      secteur: "hotellerie",
      modules: ["hebergement", "epicerie"],
      taxeSejour: { montant: 1_000, parPersonne: false },
    },
    {
      "ressource:101": { ...chambre, nom: "101" },
      "ressource:102": { ...chambre, nom: "102", tarifs: { nuit: 25_000 } },
      "categorie:bar": { nom: "Bar", ordre: 0, station: "" },
      "produit:biere": { nom: "Bière blonde", prix: 1_500, categorieId: "categorie:bar" },
    },
  );
});
afterEach(() => terrain?.fermer());

/**
 * Finds the amount beside a label of the bill. The label must match exactly, since it may be part
 * of a longer one.
 */
const dansNote = (sejour: Locator, libelle: string) =>
  sejour
    .locator("dl > div")
    .filter({ has: sejour.page().getByText(libelle, { exact: true }) })
    .locator("dd");

test("a guest books, drinks on their room, moves, stays longer and leaves: bill, tax and till agree", async () => {
  const reception = await terrain.entrer("mireille");
  await aller(reception, "#/vente");
  await ouvrirCaisse(reception, 20_000);
  await aller(reception, "#/hebergement");

  await bouton(reception, "Nouvelle réservation").click();
  const saisie = fenetre(reception, "Nouvelle réservation");
  await saisie.getByLabel("Client", { exact: true }).fill("Paul Essomba");
  await saisie.getByRole("button", { name: "2", exact: true }).click();
  // 2 nights × 20 000 plus 2 × 1 000 of tax.
  await saisie.getByText("2 nuits · 42 000 F").waitFor();
  await verifierVue(reception);
  await saisie.getByLabel("Acompte", { exact: true }).fill("10000");
  // Double clicks are deliberate here and at the other payments: they must count once, which the
  // final cash total would reveal.
  await bouton(reception, "Enregistrer la réservation").dblclick();
  await bouton(reception, /^Valider le paiement · 10.000/).dblclick();
  await reception.getByText("Versement enregistré").waitFor();

  await bouton(reception, "Chambre 101").click();
  const sejour = fenetre(reception, "101 · Paul Essomba");
  await sejour.getByText("Acompte reçu").waitFor();
  await bouton(reception, "Arrivée du client").click();
  await reception.getByText("Arrivée enregistrée").waitFor();

  // The bar sells on the room from its own device.
  await expect.poll(() => terrain.recus("sejour_etape").length).toBe(2);
  const bar = await terrain.entrer("awa");
  await aller(bar, "#/vente");
  // The bar opens its own till at 0, so its cash doesn't mix with the reception's.
  await ouvrirCaisse(bar, 0);
  for (let n = 0; n < 2; n++)
    await bar
      .getByRole("button", { name: /Bière blonde/ })
      .first()
      .click();
  await bouton(bar, "Sur la chambre").click();
  await bouton(bar, /101.*Paul Essomba/s).click();
  await expect.poll(() => terrain.recus("fusion").length).toBe(1);

  // The air conditioning fails: the guest moves, and stays a night more.
  await bouton(reception, "Chambre 101").click();
  await sejour.getByText("2 × Bière blonde").waitFor();
  await verifierVue(reception);
  await bouton(reception, "Prolonger, changer").click();
  const changement = fenetre(reception, /^Séjour R-/);
  await changement.getByLabel("Chambre", { exact: true }).selectOption({ label: "102 · Standard" });
  await changement.getByRole("button", { name: "3", exact: true }).click();
  await bouton(reception, "Enregistrer").click();
  await reception.getByText("Séjour modifié").waitFor();
  const deplace = fenetre(reception, "102 · Paul Essomba");
  // The move keeps the booked rate: 3 × 20 000, 3 × 1 000 of tax and 2 beers at 1 500 make 66 000.
  // At the rate of room 102 it would be 81 000.
  await dansNote(deplace, "Note").getByText("66 000 F").waitFor();
  await reception.keyboard.press("Escape");
  await bouton(reception, "Chambre faite").click();
  await reception.getByText("Chambre faite").last().waitFor();

  // The reception adds a beer to the note, where it stays.
  await bouton(reception, "Chambre 102").click();
  await bouton(reception, "Ajouter des consommations").click();
  await reception
    .locator("[data-index]")
    .getByRole("button", { name: /Bière blonde/ })
    .click();
  await bouton(reception, "Laisser sur la note").click();
  await reception.getByText("Note enregistrée").waitFor();
  await aller(reception, "#/hebergement");

  // They leave the same evening after all.
  await bouton(reception, "Chambre 102").click();
  await bouton(reception, "Départ").click();
  await bouton(reception, "Enregistrer le départ").click();
  // Two nights less on the bill: a manager approves.
  await reception.getByText("Un gérant doit saisir son code").waitFor();
  await reception.keyboard.type(codeDe("joel"));
  await reception.keyboard.press("Enter");
  // One night and its tax, 21 000, plus 3 beers, 4 500, make 25 500; the deposit of 10 000 leaves
  // 15 500 to pay. The dot in the pattern stands for whichever space separates the thousands.
  await bouton(reception, /^Valider le paiement · 15.500/).dblclick();
  await reception.getByText("Départ enregistré").waitFor();
  await expect.poll(() => terrain.recus("ticket").length).toBe(1);
  const [ticket] = terrain.recus<Ticket>("ticket");
  expect(ticket?.net).toBe(25_500);
  // Sorted so that the order of the rows doesn't matter. The beers from the bar and the one added
  // at the reception must form a single row.
  expect(ticket?.lignes.map(({ nom, qte }) => `${qte} ${nom}`).sort()).toEqual([
    "1 Nuitée · 102",
    "1 Taxe de séjour",
    "3 Bière blonde",
  ]);

  await aller(reception, "#/hebergement?onglet=registre");
  await reception.getByRole("row").filter({ hasText: "Paul Essomba" }).getByText("À compléter").waitFor();
  await verifierVue(reception);
  await aller(reception, "#/caisse");
  // The opening 20 000, the deposit of 10 000 and the balance of 15 500.
  await expect.poll(() => ligneBilan(reception, "Espèces attendues").innerText()).toBe("45 500 F");
});

// Two runs cover both themes and two screen sizes, without trying every pairing.
test.each([
  { theme: "clair", ecran: {} },
  { theme: "sombre", ecran: TELEPHONE },
])("the rooms are accessible and fit their screen: $theme", async ({ theme, ecran }) => {
  const page = await terrain.entrer("joel", { ...ecran, theme });
  await aller(page, "#/hebergement");
  await bouton(page, "Arrivée sans réservation").click();
  await page.getByLabel("Client", { exact: true }).fill("Awa");
  await verifierVue(page);
  await bouton(page, "Enregistrer l’arrivée").click();
  await page.getByText("Arrivée enregistrée").waitFor();
  await verifierVue(page);
  for (const onglet of ["Planning", "Registre", "Rapport"]) {
    await page.getByRole("tab", { name: onglet }).click();
    // The panel must be there before the check, or the previous tab could be examined in its
    // place.
    await page.getByRole("tabpanel", { name: onglet }).waitFor();
    await verifierVue(page);
  }
});
