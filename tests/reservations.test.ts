/*
 * Follows deposits of 10,000 through their three ends: deducted from a bill, kept when nobody
 * comes, given back on cancelling. One long test does it all in a single till session, so its
 * steps depend on their order, and the sums at closing count every earlier one. The till's own
 * figures are checked first, then the tickets and steps on the server, then the customers'
 * accounts worked out again from the server's documents. A second test walks through the windows
 * of a reservation without a deposit, in two themes, and checks each view on the way.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { EtapeReservation } from "@/core/data/documents/reservations";
import type { Ticket } from "@/core/data/documents/ventes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { verifierVue } from "./outils/accessibilite";
import { aller, autreAction, bouton, fenetre, ligneBilan, presserVu, TELEPHONE } from "./outils/page";
import { codeDe } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

/**
 * The till asks for an amount for each of these accounts at opening and again at closing. All the
 * deposits here are in cash, so both times the answer is 0.
 */
const COMPTES = ["MTN Mobile Money", "Orange Money"];
const codeGerant = codeDe("joel");

interface Reservee {
  nom: string;
  telephone: string;
  table: string;
}

/** Notes a party on the shown day, and takes the deposit of 10,000 that it is asked for. */
async function reserver(page: Page, { nom, telephone, table }: Reservee) {
  // The button can be on the page more than once, and a locator that matches several elements
  // refuses a click, hence the first.
  await bouton(page, "Nouvelle réservation").first().click();
  const formulaire = fenetre(page, "Nouvelle réservation");
  await formulaire.getByLabel("Nom du client").fill(nom);
  await formulaire.getByLabel("Téléphone").fill(telephone);
  // One press gives the 3 persons that the row must show further down, so the form starts at 2.
  await formulaire.getByRole("button", { name: "Une personne de plus" }).click();
  await formulaire.getByRole("button", { name: table, exact: true }).click();
  await formulaire.getByRole("button", { name: "10 000 F" }).click();
  await formulaire.getByRole("button", { name: "Enregistrer" }).click();
  const acompte = fenetre(page, "Acompte de la réservation");
  // The double click stands for an impatient cashier. A deposit taken twice would push the
  // expected cash above the 42,000 checked at closing.
  await acompte.getByRole("button", { name: "Encaisser · 10 000 F" }).dblclick();
  await acompte.waitFor({ state: "detached" });
  // The row proves in one go the name, the party, the table, the deposit and the state. Its parts
  // stand on several lines, and the s flag lets the dots run across them. The click opens the
  // panel that is returned.
  await bouton(page, new RegExp(`${nom}.*3 personnes · Table ${table}.*10 000 F.*Prévue`, "s")).click();
  return fenetre(page, nom);
}

/**
 * Works for any window that asks for a manager. The code is typed on the keyboard without choosing
 * a field, so the prompt must be on screen first or the digits would go elsewhere.
 */
async function valider(page: Page) {
  await bouton(page, "Demander la validation").click();
  await page.getByText("Un gérant doit saisir son code").waitFor();
  await page.keyboard.type(codeGerant);
  await page.keyboard.press("Enter");
}

test("deposits are deducted, kept or given back, and the till, the accounts and the server agree", async () => {
  const page = await terrain.entrer("mireille");
  await aller(page, "#/caisse");
  await page.getByLabel("Fond de caisse").fill("20000");
  for (const compte of COMPTES) await page.getByLabel(compte).fill("0");
  await bouton(page, "Ouvrir la caisse").click();
  await page.getByRole("heading", { name: "Ma caisse" }).waitFor();
  await aller(page, "#/reservations");

  // A party reserves, confirms, sits down, eats for 12,000 and pays with its deposit.
  const panneau = await reserver(page, { nom: "Mme Ngo Bassa", telephone: "699 11 22 33", table: "4" });
  const lien = await panneau.getByRole("link", { name: "Confirmation WhatsApp" }).getAttribute("href");
  // The number typed as 699 11 22 33 comes out without spaces and with 237 in front, the form the
  // link needs.
  expect(lien).toContain("wa.me/237699112233");
  // The dots in 10.000.F stand for whatever kind of space the amount is written with.
  expect(new URL(lien ?? "").searchParams.get("text")).toMatch(
    /Le Palmier est confirmée .* à 20:00, pour 3.*\nTable : 4\.\nAcompte reçu : 10.000.F/,
  );
  await autreAction(page, "Confirmée par le client");
  // The row must read as confirmed before it is pressed; this also opens the panel again for the
  // arrival.
  await bouton(page, /Mme Ngo Bassa.*Confirmée/s).click();
  await panneau.getByRole("button", { name: "Client arrivé" }).click();
  await bouton(page, "Installer à cette table").click();
  await page.getByText("Mme Ngo Bassa · Table 4 · acompte 10 000 F à déduire").waitFor();
  // Pressed twice, the dish makes the bill of 12,000, so one costs 6,000.
  const poisson = page.locator("[data-index]").getByRole("button", { name: /Poisson braisé/ });
  await poisson.first().click();
  await poisson.first().click();
  await bouton(page, "Envoyer en préparation · 12 000 F").click();
  await presserVu(bouton(page, "Encaisser · 12 000 F"));
  const paiement = fenetre(page, "Encaissement");
  await paiement.getByText("Acompte de la réservation : 10 000 F").waitFor();
  await paiement.getByRole("button", { name: "Déduire l’acompte" }).click();
  // The deposit covers 10,000 of the 12,000, which is why the button after it must ask for 2,000.
  await paiement.getByRole("button", { name: "Payer avec son crédit · 10 000 F" }).click();
  await presserVu(paiement.getByRole("button", { name: "Valider le paiement · 2 000 F" }));
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();

  // Nobody comes: a manager agrees to keep the deposit.
  await aller(page, "#/reservations");
  await reserver(page, { nom: "M. Kamga", telephone: "677000001", table: "5" });
  await autreAction(page, "Absent");
  // The window proposes what becomes of the deposit. The test reads the choice already made and
  // leaves it as it is: kept for an absence, given back for a cancellation two days ahead.
  const absence = fenetre(page, "M. Kamga ne s’est pas présenté(e)");
  await expect
    .poll(() => absence.getByRole("radio", { checked: true }).innerText())
    .toContain("L’acompte est conservé");
  await absence.getByRole("button", { name: "Client absent, sans prévenir" }).click();
  await valider(page);
  await page.getByText("M. Kamga · acompte de 10 000 F conservé").waitFor();

  // Somebody cancels two days ahead: the money goes back.
  for (let n = 0; n < 2; n++) await bouton(page, "Jour suivant").click();
  // Table 5 again, which is free because the book now shows another day.
  await reserver(page, { nom: "Dr Mbida", telephone: "655000002", table: "5" });
  await autreAction(page, "Annuler la réservation");
  const annulation = fenetre(page, "Annuler la réservation de Dr Mbida");
  await expect
    .poll(() => annulation.getByRole("radio", { checked: true }).innerText())
    .toContain("L’acompte est rendu");
  await annulation.getByRole("button", { name: "Annulée par le client" }).click();
  await valider(page);
  await page.getByText("Dr Mbida · acompte de 10 000 F rendu").waitFor();
  await bouton(page, /Dr Mbida.*Annulée/s).click();
  await page.getByText("Acompte rendu.").waitFor();

  // 20,000 of float, three deposits, 2,000 of the bill, one deposit given back.
  await aller(page, "#/caisse");
  // Two deposits served as payment: the 10,000 deducted from the bill and the 10,000 kept from the
  // party that didn't come.
  await page.getByText("20 000 F payés avec la carte prépayée ou l’acompte").waitFor();
  // 20,000 + 3 × 10,000 + 2,000 − 10,000 = 42,000. The deducted and the kept deposit add nothing
  // here, since their cash came in when they were taken.
  await expect.poll(() => ligneBilan(page, "Espèces attendues").innerText()).toBe("42 000 F");
  await page.getByLabel("Espèces comptées").fill("42000");
  for (const compte of COMPTES) await page.getByLabel(compte).fill("0");
  await bouton(page, "Clôturer et imprimer").click();
  await bouton(page, "Confirmer la clôture").click();
  await page.getByRole("heading", { name: "Caisse clôturée" }).waitFor();
  // Without the float: 3 × 10,000 + 2,000 = 32,000. The deposit given back lowers the cash
  // expected, but not this total.
  await expect.poll(() => ligneBilan(page, "Total encaissé").innerText()).toBe("32 000 F");

  // The closing has to be on the server before the tickets are read, because they are read just
  // once, without a poll.
  await expect.poll(() => terrain.recus("fermeture").length).toBe(1);
  // Each ticket becomes its net followed by its payments, and a payment without the prepaid mark
  // counts as false. The kept deposit has a ticket of its own, of 10,000 paid by itself. Sorting
  // makes the order of arrival irrelevant.
  const tickets = terrain
    .recus<Ticket>("ticket")
    .map(({ net, paiements }) => [
      net,
      ...paiements.map(({ montant, prepaye = false }) => [montant, prepaye]),
    ]);
  expect(tickets.sort()).toEqual([
    [10_000, [10_000, true]],
    [12_000, [10_000, true], [2_000, false]],
  ]);
  // Steps that say nothing of a deposit give an empty list, which flatMap drops.
  expect(terrain.recus<EtapeReservation>("reservation_etape").flatMap(({ acompte = [] }) => acompte)).toEqual(
    expect.arrayContaining(["conserve", "rendu"]),
  );
  const liste = (type: string) => terrain.recus(type) as never[];
  // The same function of the domain is run on the server's documents, with the other collections
  // left empty. All three must end at 0: a deposit used, kept or given back leaves no credit and
  // no debt behind.
  const comptes = comptesClients({
    ...COLLECTIONS_VIDES,
    clients: liste("client"),
    paiements: liste("paiement"),
    reglements: liste("reglement"),
    mouvementsCaisse: liste("mouvement_caisse"),
  });
  expect([...comptes.values()].map(({ client, du }) => [client.nom, du]).sort()).toEqual([
    ["Dr Mbida", 0],
    ["M. Kamga", 0],
    ["Mme Ngo Bassa", 0],
  ]);
});

test.each([
  { theme: "clair", ecran: {} },
  { theme: "sombre", ecran: TELEPHONE },
])("the book of reservations is accessible and fits its screen: $theme", async ({ theme, ecran }) => {
  const page = await terrain.entrer("joel", { ...ecran, theme });
  await aller(page, "#/reservations");
  await bouton(page, "Nouvelle réservation").first().click();
  // Limits the check to the window. Where one window lies over another, the last-of-type form
  // below aims at the one on top.
  const dialogue = '[role="dialog"]';
  await verifierVue(page, dialogue);
  // The theme in the name lets the patterns below find this very reservation.
  await page.getByLabel("Nom du client").fill(`Awa ${theme}`);
  await bouton(page, "Enregistrer").click();
  await bouton(page, new RegExp(`Awa ${theme}`)).click();
  await verifierVue(page, dialogue);
  await bouton(page, "Client arrivé").click();
  await verifierVue(page, `${dialogue}:last-of-type`);
  // Closes the choice of a table without seating anybody, so that the reservation can still be
  // cancelled.
  await page.keyboard.press("Escape");
  await autreAction(page, "Annuler la réservation");
  await verifierVue(page, `${dialogue}:last-of-type`);
  await bouton(page, "Erreur de réservation").click();
  await bouton(page, "Confirmer l'annulation").click();
  await bouton(page, new RegExp(`Awa ${theme}.*Annulée`, "s")).waitFor();
  await verifierVue(page);
});
