/*
 * Plays one working day of a salon through the interface, on a till and a phone that share the
 * same terrain, then compares the money with what was done. The steps form a single chain:
 * bookings create the appointments that are later received, paid or refunded, so moving one step
 * shifts the sums at the end. reserver fills in a booking and payer settles the payment window
 * that a deposit or a sale opens. Double clicks are put on the payments and confirmations, where a
 * repeated action would show in the totals.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { sommeMontants } from "@/core/data/listes";
import { aller, autreAction, bouton, fenetre, ligneBilan, TELEPHONE } from "./outils/page";
import { ouvrirSalon } from "./outils/salon";
import { ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  ouvrirSalon(terrain);
});
// terrain stays undefined until ouvrirTerrain has resolved, so ?. keeps a failed opening from
// raising a second error here.
afterEach(() => terrain?.fermer());

/** Takes what the payment window proposes, in cash; a second tap takes nothing more. */
async function payer(page: Page, montant: string) {
  // A deposit opens a window named Versement and a final payment one named Encaissement; the
  // pattern lets one helper serve both.
  const paiement = page.getByRole("dialog", { name: /Versement|Encaissement/ });
  // The s flag lets .* run across line breaks in the button's name. The amount goes into the
  // pattern as it stands, so it must hold no pattern characters.
  await paiement.getByRole("button", { name: new RegExp(`Valider le paiement.*${montant}`, "s") }).dblclick();
  await paiement.waitFor({ state: "detached" });
}

/**
 * Needs the agenda to be open already. With the default "Aucun" the booking ends here; with "30 %"
 * a payment window follows, which the caller must settle with payer before doing anything else on
 * that page.
 */
async function reserver(page: Page, place: string, nom: string, prestation: string, acompte = "Aucun") {
  await bouton(page, place).click();
  const saisie = fenetre(page, "Nouveau rendez-vous");
  await saisie.getByRole("combobox", { name: "Client" }).fill(nom);
  await saisie.getByRole("button", { name: prestation }).click();
  await saisie.getByRole("button", { name: acompte }).click();
  await saisie.getByRole("button", { name: "Enregistrer" }).click();
  await saisie.waitFor({ state: "detached" });
}

test("a salon's day: deposits, walk-ins, packages and who doesn't come, on two devices", async () => {
  const page = await terrain.entrer("joel");
  const telephone = await terrain.entrer("idriss", TELEPHONE);
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 20_000);

  // Two clients book, one with a deposit.
  await aller(page, "#/agenda");
  await reserver(page, "Agenda d’Aminata, 10:00", "Mme Ngo", "Tresses longues", "30 %");
  await payer(page, "4 500 F");
  // 30 % of 15 000 is 4 500, which leaves 10 500 to pay on the day.
  await page.getByText("Mme Ngo · 4 500 F · reste 10 500 F à l’arrivée").waitFor();
  await reserver(page, "Agenda de Francis, 10:00", "Paul", "Coupe homme");

  // The phone sees them, and takes a client who has no appointment.
  await aller(telephone, "#/agenda");
  // Waiting for the booking made on the till shows that it has reached the phone before the phone
  // goes on.
  await bouton(telephone, /^10:00 Mme Ngo/).waitFor();
  await bouton(telephone, "Autres actions").click();
  await telephone.getByRole("menuitem", { name: "Sans rendez-vous" }).click();
  const inscription = fenetre(telephone, "Client sans rendez-vous");
  await inscription.getByRole("combobox", { name: "Client" }).fill("Fatou");
  await inscription.getByRole("button", { name: "Inscrire dans la file" }).click();
  await telephone.getByRole("tab", { name: /File d’attente/ }).click();
  await bouton(telephone, "Prendre en charge").click();
  const prise = fenetre(telephone, "Prendre en charge Fatou");
  await prise.getByRole("combobox", { name: "Avec" }).selectOption("Francis");
  await prise.getByRole("button", { name: "Coupe homme" }).click();
  await prise.getByRole("button", { name: "Prendre en charge" }).dblclick();
  await prise.waitFor({ state: "detached" });

  // At the till, each pays what is left: the walk-in all of it, with a bottle of oil; the other less her deposit.
  await bouton(page, /Fatou/).click();
  await fenetre(page, "Fatou").getByRole("button", { name: "Encaisser" }).click();
  await payer(page, "3 000 F");
  await bouton(page, /^10:00 Mme Ngo/).click();
  await fenetre(page, "Mme Ngo").getByRole("button", { name: "Client arrivé" }).click();
  await page.getByText("Mme Ngo · à encaisser à la fin : 10 500 F").waitFor();
  await bouton(page, /^10:00 Mme Ngo/).click();
  await fenetre(page, "Mme Ngo").getByRole("button", { name: "Encaisser" }).click();
  await payer(page, "10 500 F");
  await bouton(page, /^10:00 Mme Ngo.*Encaissé/).waitFor();

  // The till gives up on a client whom the phone, out of touch, receives: they are there, and pay.
  await telephone.context().setOffline(true);
  // The arrival is entered first but stays on the phone, so the till can still mark the same
  // client absent.
  await bouton(telephone, /^10:00 Paul/).click();
  await fenetre(telephone, "Paul").getByRole("button", { name: "Client arrivé" }).click();
  await bouton(page, /^10:00 Paul/).click();
  await autreAction(page, "Absent");
  // The absence must be on screen before the phone reconnects. Otherwise the arrival could get
  // there first and the two entries would never contradict each other.
  await bouton(page, /^10:00 Paul.*Absent/).waitFor();
  await telephone.context().setOffline(false);
  // The entry has to turn from Absent to Client arrivé by itself once the phone is back: the
  // arrival wins although the absence was entered after it.
  await bouton(page, /^10:00 Paul.*Client arrivé/).click();
  await fenetre(page, "Paul").getByRole("button", { name: "Encaisser" }).click();
  await payer(page, "3 000 F");

  // Whoever left a deposit and then pays with a session of their package gets the money back.
  await aller(page, "#/vente");
  await bouton(page, "Client de passage").click();
  const choix = page.getByRole("dialog");
  await choix.getByRole("button", { name: "Inès Kamga" }).click();
  await page.getByRole("tab", { name: "Forfaits" }).click();
  await bouton(page, /5 soins du visage/)
    .first()
    .click();
  await bouton(page, /^Encaisser/).click();
  await payer(page, "30 000 F");
  await aller(page, "#/agenda");
  await reserver(page, "Agenda d’Aminata, 14:00", "Inès Kamga", "Soin du visage", "30 %");
  await payer(page, "2 500 F");
  await bouton(page, /^14:00 Inès/).click();
  await fenetre(page, "Inès Kamga").getByRole("button", { name: "Client arrivé" }).click();
  await bouton(page, /^14:00 Inès/).click();
  await fenetre(page, "Inès Kamga").getByRole("button", { name: "Encaisser" }).click();
  await page.getByText("Rendez-vous d’Inès Kamga").waitFor();
  // The session covers the whole price, so nothing is due and the sale ends without a payment
  // window. The 2 500 already left as a deposit becomes the overpayment.
  await bouton(page, "Utiliser").click();
  await bouton(page, "Terminer la vente").click();
  await page.getByText("Trop-perçu : 2 500 F, à rendre au client.").waitFor();
  await aller(page, "#/agenda");
  await bouton(page, /^14:00 Inès.*Encaissé/).click();
  await fenetre(page, "Inès Kamga").getByRole("button", { name: "Rendre" }).click();
  const retour = fenetre(page, /^Retour sur le ticket/);
  await retour.getByRole("button", { name: "Erreur de vente" }).click();
  // Giving the money back twice would take another 2 500 out of the expected cash.
  await retour.getByRole("button", { name: "Confirmer" }).dblclick();
  await retour.waitFor({ state: "detached" });

  await aller(page, "#/caisse");
  // 20 000 of float + 4 500 + 3 000 + 10 500 + 3 000 + 30 000 + 2 500 - 2 500 given back = 71 000.
  // The dot in the pattern accepts whichever character separates the thousands.
  await expect.poll(() => ligneBilan(page, "Espèces attendues").first().innerText()).toMatch(/71.000/);
  await expect.poll(() => terrain.recus<Ticket>("ticket").length).toBe(5);
  const tickets = terrain.recus<Ticket>("ticket");
  // Five tickets give four distinct amounts, as two haircuts cost 3 000 each. The 15 000 is the
  // full price, deposit included, and the 0 is the sale paid with a package session.
  expect(new Set(tickets.map(({ net }) => net))).toEqual(new Set([3_000, 15_000, 30_000, 0]));
  // The payments add up to 53 500 because the 2 500 given back isn't deducted from them; only the
  // expected cash takes it into account.
  expect(sommeMontants(terrain.recus<Paiement>("paiement"))).toBe(53_500);
});
