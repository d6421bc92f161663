import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Ticket } from "@/core/data/documents/ventes";
import { changerMetier } from "./outils/metier";
import { aller, bouton, fenetre } from "./outils/page";
import { codeDe, ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  changerMetier(
    terrain,
    { secteur: "sante", modules: ["epicerie"] },
    {
      "categorie:medicaments": { nom: "Médicaments", ordre: 0, station: "" },
      "produit:codeine": {
        nom: "Codéine 30 mg",
        prix: 5_000,
        categorieId: "categorie:medicaments",
        sante: { dci: "Codéine", liste: "liste1" },
      },
    },
  );
  // Taken from the platform's clock, so that the insurer's record follows the same time as the
  // server.
  const creeLe = terrain.serveur.plateforme.heure();
  // The share of 80% decides the amounts below: 4,000 of the 5,000 F for the insurer, 1,000 for
  // the customer.
  terrain.operations().ecrire([
    {
      _id: "client:activa",
      type: "client",
      creeLe,
      appareil: "serveur",
      nom: "Activa",
      telephone: "",
      note: "",
      plafond: 0,
      assureur: { taux: 80 },
    } as never,
  ]);
});
afterEach(() => terrain?.fermer());

/**
 * Needs the prescription window to be open already, and leaves it validated.
 */
async function inscrire(page: Page) {
  const ordonnance = fenetre(page, "Validation du pharmacien");
  await ordonnance.getByLabel("Prescripteur").fill("Dr Mbida");
  await ordonnance.getByLabel("Nom du patient").fill("Paul Essomba");
  // Either label will do, as the wording of the button may vary.
  await bouton(page, /Confirmer|Demander la validation/).click();
  // The till is held by awa, but the code is joel's. It goes to whatever has the focus, so the
  // code entry must take it by itself.
  await page.keyboard.type(codeDe("joel"));
  await page.keyboard.press("Enter");
}

async function choisirCodeine(): Promise<Page> {
  const page = await terrain.entrer("awa");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 0);
  await bouton(page, /Codéine/)
    .first()
    .click();
  return page;
}

test("a drug of list I with an insurer's share is in the register, and on the insurer's statement", async () => {
  const page = await choisirCodeine();
  // Here the prescription comes before any means of payment can be chosen.
  await bouton(page, /^Encaisser/).click();
  await inscrire(page);

  await bouton(page, "Tiers payant").click();
  const part = page.locator("form").filter({ hasText: "Assureur" });
  await part.getByLabel("Assuré").fill("Paul Essomba");
  await part.getByRole("button", { name: /^Appliquer · 4.000/ }).click();
  await bouton(page, /^Part de l’assureur sur son compte · 4.000/).click();
  await page.getByRole("radio", { name: "Espèces" }).click();
  await bouton(page, /^Valider le paiement · 1.000/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  // The ticket carries the full price, not just the 1,000 F paid in cash.
  await expect.poll(() => terrain.recus<Ticket>("ticket")).toMatchObject([{ net: 5_000 }]);

  await aller(page, "#/rapports?onglet=ordonnancier");
  await page.getByText("Dr Mbida").first().waitFor();
  await aller(page, "#/clients?onglet=entreprises");
  await page.getByText("Activa").first().click();
  await page.getByText("4 000 F").first().waitFor();
  await bouton(page, "Imprimer le bordereau").waitFor();
});

test("a regulated drug that was set aside asks for its prescription once it is paid and leaves", async () => {
  const page = await choisirCodeine();
  await bouton(page, "Commande client").click();
  await page.getByRole("radio", { name: "Mise de côté avec acompte" }).click();
  await page.getByLabel("Nom du client").fill("Paul Essomba");
  await page.getByLabel("Téléphone").fill("677001122");
  // 30% of 5,000 F is 1,500 F now, which leaves 3,500 F for the second payment.
  await bouton(page, /^30 %/).click();
  await bouton(page, /^Réserver et encaisser l’acompte/).click();
  // No prescription is asked for at the deposit: the next click would be blocked by its window.
  await bouton(page, "Valider le paiement · 1 500 F").click();
  await bouton(page, /^Mises de côté/).click();
  await bouton(page, "Versement").click();
  await bouton(page, "Valider le paiement · 3 500 F").click();
  await inscrire(page);
  await expect.poll(() => terrain.recus("ordonnance").length).toBe(1);
  // Deposit and balance end in one ticket for the whole price, not in one ticket each.
  expect(terrain.recus<Ticket>("ticket")).toMatchObject([{ net: 5_000 }]);
});
