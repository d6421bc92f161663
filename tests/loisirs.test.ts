/*
 * Runs a games room and a club door through the screen, and checks that played time, drinks and
 * entries end up as the right money and head counts. The set-up turns the shop into a leisure
 * business with its own prices, then `attendre` moves the server's clock forward so that hours
 * pass in seconds. `decalage` holds the total shift, shared by the set-up and `attendre`. The
 * amounts depend on the order of the waits: a game left running collects all the minutes added
 * after its start.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { sommeChamp } from "@/core/data/listes";
import { formaterMontant } from "@/core/settings/formats";
import { verifierVue } from "./outils/accessibilite";
import { changerMetier } from "./outils/metier";
import { aller, bouton, fenetre, ligneBilan, presserVu, TELEPHONE } from "./outils/page";
import { ouvrirCaisse, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  // A shift left by the former test would otherwise add to the first wait of this one.
  decalage = 0;
  terrain = await ouvrirTerrain();
  const tarif = { heure: 3_000, minimum: 15, arrondi: 5 };
  // Later keys win over the spread ones. PS5 keeps the common rate and gains a package, while the
  // billiard table replaces the whole rate, so it has neither the 15-minute minimum nor the
  // rounding to 5.
  const jeu = { genre: "jeu", famille: "Consoles", tarifTemps: tarif };
  changerMetier(
    terrain,
    { secteur: "loisirs", modules: ["temps", "restauration", "epicerie"] },
    {
      "ressource:ps5": {
        ...jeu,
        nom: "PS5",
        tarifTemps: { ...tarif, forfaits: [{ minutes: 60, prix: 2_500 }] },
      },
      "ressource:billard": { ...jeu, nom: "Billard", famille: "Salle", tarifTemps: { heure: 2_000 } },
      "ressource:volant": { ...jeu, nom: "Simulateur" },
      "table:1": { nom: "1", zone: "Salle", places: 4, ordre: 0 },
      "categorie:bar": { nom: "Bar", ordre: 0, station: "bar" },
      "produit:soda": { nom: "Soda", prix: 700, categorieId: "categorie:bar" },
      "categorie:entrees": { nom: "Entrées", ordre: 1, station: "" },
      "produit:entree": { nom: "Entrée simple", prix: 2_000, categorieId: "categorie:entrees" },
    },
  );
});
afterEach(() => terrain?.fermer());

/** Devices follow the server's clock; the screen was locked meanwhile, or the power went. */
async function attendre(page: Page, minutes: number) {
  // The server is given the total shift and not the step: waits of 20, 30 and 10 minutes send 20,
  // 50, then 60 minutes in milliseconds. The reload locks the page, so the cashier signs in again
  // before the games are looked at.
  decalage += minutes * 60_000;
  terrain.serveur.definirDecalage(decalage);
  await page.reload();
  await seConnecter(page, "mireille");
  await aller(page, "#/temps");
  await page.getByRole("heading", { name: "Jeux" }).waitFor();
}
/**
 * Declared below its first uses, which is fine because the hooks and the tests run once the module
 * has been read to its end.
 */
let decalage = 0;

test("games are paused, changed, reloaded and paid: every franc is on a ticket", async () => {
  const page = await terrain.entrer("mireille");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 5_000);
  await aller(page, "#/temps");
  await verifierVue(page);
  const table = page.getByRole("main").getByRole("button", { name: /^Table 1\b/ });
  const terminer = page.getByRole("button", { name: "Terminer", exact: true });

  for (const jeu of ["PS5", "Billard"]) {
    await bouton(page, new RegExp(jeu)).click();
    await page.getByLabel("Nom du client (facultatif)").fill(`Client ${jeu}`);
    // The double press must start a single game; the window has to be gone before the next one is
    // chosen.
    await bouton(page, "Démarrer").dblclick();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  }
  await attendre(page, 20);
  await bouton(page, /PS5/).click();
  await verifierVue(page);
  await bouton(page, "Pause").click();
  await bouton(page, "Reprendre").waitFor();
  await attendre(page, 30);
  await bouton(page, /PS5/).click();
  await bouton(page, "Reprendre").click();
  await bouton(page, "Changer de jeu").click();
  await page.getByRole("radio", { name: /Simulateur/ }).click();
  await fenetre(page, "Simulateur").waitFor();
  await attendre(page, 10);
  // The client's name is part of the search: it has to follow the players from PS5 to the
  // simulator.
  await bouton(page, /Simulateur.*Client PS5/s).click();
  await terminer.click();
  await verifierVue(page);
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Valider le paiement/).click();
  await expect.poll(() => terrain.recus<Ticket>("ticket").length).toBe(1);
  const [ticket] = terrain.recus<Ticket>("ticket");
  // Paused time is free: 20 minutes on PS5 and 10 on the simulator at 3 000 F an hour make 1 000 +
  // 500 F. The 15-minute minimum doesn't apply to the second part alone, which would then cost 750
  // F.
  expect(ticket?.net).toBe(1_500);

  // An hour sold ahead, which two players share, runs over by ten minutes.
  await bouton(page, /^PS5/).click();
  await page.getByRole("radio", { name: /2 500 F/ }).click();
  await bouton(page, "Démarrer").click();
  // The first player pays 1 000 of the 2 500 F, so the button for the second must offer the 1 500
  // F left.
  await page.getByRole("textbox", { name: "Montant encaissé" }).fill("1000");
  await bouton(page, /^Valider le paiement · 1.000/).click();
  await presserVu(bouton(page, /^Valider le paiement · 1.500/));
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // The players of the billiard table also drink at a table, which pays for both.
  await aller(page, "#/salle");
  await table.click();
  await page.getByRole("button", { name: /Soda/ }).first().click();
  await bouton(page, /^Envoyer en préparation/).click();
  const lignes = () => terrain.recus<Ligne>("ligne").map(({ nom }) => nom);
  await expect.poll(lignes).toContain("Soda");
  // Whole minutes are billed: a slow machine has most of one.
  await attendre(page, 69.6);
  await page.getByText("Temps écoulé").first().waitFor();
  await bouton(page, /Billard.*Client/s).click();
  await terminer.click();
  await bouton(page, "Mettre sur une addition").click();
  await page.getByRole("radio", { name: /1/ }).click();
  await page.getByText("Partie mise sur l’addition").waitFor();
  await bouton(page, /^PS5/).click();
  await terminer.click();
  // The package covers 60 of the 70 minutes. The 10 others cost 500 F at 3 000 F an hour.
  await bouton(page, "Encaisser 500 F").click();
  await bouton(page, /^Valider le paiement · 500/).click();
  await expect.poll(() => terrain.recus("ticket").length).toBe(2);

  await aller(page, "#/salle");
  await table.click();
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Valider le paiement/).click();
  await expect.poll(() => terrain.recus("ticket").length).toBe(3);
  const vendu = sommeChamp(terrain.recus<Ticket>("ticket"), "net");
  // Three tickets: the first game, PS5 with its package and overrun (2 500 + 500), then the table
  // with its soda and the billiards. Billiards ran through all the waits, 20 + 30 + 10 + 69.6
  // minutes, so 130 whole ones: 4 333 F at 2 000 F an hour, brought up to 4 350.
  expect(vendu).toBe(1_500 + 3_000 + 700 + 4_350);
  await aller(page, "#/caisse");
  await expect
    .poll(() => ligneBilan(page, "Espèces attendues").innerText())
    .toBe(formaterMontant(5_000 + vendu));
});

test("two doors of a club, one of them out of touch for a while, count everybody once", async () => {
  const caisse = await terrain.entrer("mireille", TELEPHONE);
  await aller(caisse, "#/vente");
  await ouvrirCaisse(caisse, 0);
  await aller(caisse, "#/entree");
  // Four presses up and one down leave 3 entries at 2 000 F, which the next button must show.
  for (let n = 0; n < 4; n++) await bouton(caisse, "Un Entrée simple de plus").click();
  await bouton(caisse, "Un Entrée simple de moins").click();
  await bouton(caisse, "Encaisser 3 entrées · 6 000 F").click();
  await bouton(caisse, /^Valider le paiement · 6.000/).click();
  await caisse.getByText("3 personnes entrées").waitFor();
  const coller = async (page: Page) => {
    await bouton(page, "Ajouter des invités").first().click();
    await page.getByLabel("Liste").fill("Anniversaire");
    await page.getByRole("textbox", { name: "Invités" }).fill("Awa +2\nPaul Essomba");
    await verifierVue(page);
    await bouton(page, "Ajouter 2 invités").click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
  };
  await coller(caisse);
  // The same list pasted twice still makes 4 guests: Awa with two others, and Paul.
  await coller(caisse);
  await caisse.getByText("0 invités arrivés sur 4").waitFor();

  const porte = await terrain.entrer("awa");
  await aller(porte, "#/entree");
  await porte.getByText("0 invités arrivés sur 4").waitFor();
  await porte.context().setOffline(true);
  await porte.getByText("Hors ligne : les arrivées des autres portes n’apparaissent pas.").waitFor();
  // Awa's group of 3 comes in by halves: one person at each door, entered while the doors can't
  // see each other. Both arrivals must be kept and added up.
  for (const page of [caisse, porte]) {
    await bouton(page, "Une personne de moins avec Awa").click();
    await bouton(page, "Une personne de moins avec Awa").click();
    await bouton(page, "Arrivé : Awa").click();
  }
  // The double press must count Paul once. With one of Awa's group at each door, that makes 3
  // arrivals out of 4.
  await bouton(porte, "Arrivé : Paul Essomba").dblclick();
  await porte.context().setOffline(false);
  for (const page of [caisse, porte])
    await page.getByText("3 invités arrivés sur 4").waitFor({ timeout: 30_000 });
  // The 3 paid entries and the 3 guests.
  await caisse.getByText("6 personnes entrées").waitFor();
  await verifierVue(caisse);
});
