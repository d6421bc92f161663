/*
 * Follows an event from quote to final count, then checks how its screens look in two themes. The
 * long test is one chain: amounts paid early decide what is proposed later, and the drawer at the
 * end adds up every movement of cash. Twice it writes a document straight to the server, as if
 * another device had been offline, to see the event take in a late payment and a late sale. The
 * steps can't be reordered without working out the sums again.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Ligne, Paiement, Ticket } from "@/core/data/documents/ventes";
import { formaterDansFuseau } from "@/core/settings/fuseaux";
import { verifierVue } from "./outils/accessibilite";
import { changerMetier } from "./outils/metier";
import { aller, bouton, fenetre, ligneBilan, TELEPHONE } from "./outils/page";
import { ouvrirCaisse } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  // The catalogue the sums rest on: chairs at 500, water at 1,000. "Salle" has no price of its own
  // here, which is why the test types one.
  changerMetier(
    terrain,
    { secteur: "evenementiel", modules: ["evenements", "epicerie"] },
    {
      "ressource:salle": { genre: "salle", nom: "Grande salle", capacite: 200 },
      "categorie:location": { nom: "Location", ordre: 0, station: "" },
      "produit:chaise": { nom: "Chaise", prix: 500, categorieId: "categorie:location", parc: 150 },
      "produit:eau": { nom: "Eau minérale", prix: 1_000, categorieId: "categorie:location" },
    },
  );
});
afterEach(() => terrain?.fermer());

test("a wedding is held, confirmed, paid in parts and given its deposit back: one ticket, and the drawer agrees", async () => {
  const page = await terrain.entrer("awa");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 20_000);
  await aller(page, "#/evenements");

  await bouton(page, "Nouvel événement").click();
  const saisie = fenetre(page, "Nouvel événement");
  await saisie.getByLabel("Événement", { exact: true }).fill("Mariage Ngo et Mballa");
  await saisie.getByLabel("Client", { exact: true }).fill("Mme Ngo");
  // The guests set the number of chairs: 120 × 500 = 60,000, and with 240,000 for the room the
  // quote comes to 300,000. The 150 chairs of the stock are enough.
  await saisie.getByLabel("Invités").fill("120");
  const article = saisie.getByPlaceholder("Article du catalogue");
  for (const texte of ["Chaise", "Salle"]) {
    await article.fill(texte);
    await article.press("Enter");
  }
  await saisie.getByLabel("Prix de Salle").fill("240000");
  await saisie.getByLabel("Caution", { exact: true }).fill("50000");
  await saisie.getByText("Total du devis : 300 000 F").waitFor();
  await verifierVue(page);
  // Double clicks on the steps that write check that the second one adds nothing.
  await bouton(page, "Enregistrer").dblclick();

  const evenement = fenetre(page, /^EV-001/);
  await evenement.getByText("Option", { exact: true }).waitFor();
  await verifierVue(page);
  await bouton(page, "Confirmer et encaisser l’acompte").click();
  const versement = fenetre(page, "Versement");
  await versement.getByRole("textbox", { name: "Montant encaissé" }).fill("90000");
  // Were this payment recorded twice, 120,000 would be left to pay instead of the 210,000 expected
  // further down.
  await bouton(page, /^Valider le paiement · 90.000/).dblclick();
  await page.getByText("Versement enregistré").waitFor();

  await evenement.getByRole("button", { name: "Encaisser la caution" }).click();
  // Windows stack up in the page, so the last match is the button of the one opened most recently.
  await bouton(page, "Confirmer").last().click();
  await page.getByText("Caution encaissée").waitFor();

  // Another device sells the drinks of the day on a note of their own.
  await expect.poll(() => terrain.recus("evenement_etape").length).toBe(2);
  await evenement.getByRole("button", { name: "Ouvrir la note du jour J" }).click();
  await bouton(page, /Eau minérale/)
    .first()
    .click();
  await bouton(page, /^Encaisser/).click();
  await bouton(page, /^Valider le paiement · 1.000/).click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();

  await aller(page, "#/evenements");
  await bouton(page, /Mariage Ngo et Mballa/)
    .first()
    .click();
  await bouton(page, "Versement").click();
  // Proposes what remains of the quote: 300,000 − 90,000 = 210,000. The deposit of 50,000 and the
  // drinks don't lower it.
  await versement.getByRole("button", { name: "Totalité" }).click();
  await bouton(page, /^Valider le paiement · 210.000/).click();
  await page.getByText("Versement enregistré").last().waitFor();
  // Another till, out of touch, had taken 5,000 the day before: whoever ends the event gives them back.
  const { _rev: _, ...verse } = terrain
    .recus<Paiement & { _rev: string }>("paiement")
    .find(({ montant }) => montant === 90_000)!;
  const hier = new Date(Date.now() - 86_400_000);
  const enTrop = {
    ...verse,
    _id: "paiement:autre",
    creeLe: hier.toISOString(),
    montant: 5_000,
    sessionId: "",
    appareil: "Autre",
  };
  terrain.operations().ecrire([enTrop as never]);
  // 90,000 + 210,000 + 5,000 is 5,000 more than the quote. While the event runs the excess is kept
  // for what may be added; once it is ended, the text says to give it back.
  await evenement.getByText("Trop-perçu : 5 000 F. Il paie ce qui s’ajoutera").waitFor();
  await bouton(page, "Marquer terminé").dblclick();
  await page.getByText("Événement terminé").waitFor();
  await evenement.getByText("Trop-perçu : 5 000 F, à rendre au client.").waitFor();
  await evenement.getByRole("button", { name: "Rendre", exact: true }).click();
  await bouton(page, "Erreur de vente").click();
  await bouton(page, "Confirmer").last().click();
  await page.getByText("Retour remboursé").waitFor();
  await evenement.getByRole("button", { name: "État des lieux" }).click();
  const etat = page.getByRole("dialog").last();
  // A quarter of the deposit is kept: 12,500 of 50,000, so 37,500 leaves the drawer.
  await etat.getByRole("button", { name: "25 %" }).click();
  await etat.getByRole("button", { name: "Casse ou dégâts" }).click();
  await bouton(page, "Confirmer").last().click();
  await page.getByText("État des lieux enregistré").waitFor();

  // What a device out of touch had sold with it is owed, though the event is over.
  const { _rev, ...chaises } = terrain
    .recus<Ligne & { _rev: string }>("ligne")
    .find((l) => l.nom === "Chaise")!;
  const tardive = {
    ...chaises,
    _id: "ligne:tardive",
    nom: "Rallonge",
    qte: 1,
    prix: 10_000,
    appareil: "Autre",
  };
  terrain.operations().ecrire([tardive as never]);
  // With the excess given back, 300,000 stays paid against 310,000 now due, so the window proposes
  // 10,000.
  await bouton(page, "Versement").click();
  // The late payment must be listed under the day it was taken, not the day it arrived. That day
  // is read in the time zone of Douala, as it can differ from the one of the machine running the
  // test.
  const jour = formaterDansFuseau(hier.toISOString(), "Africa/Douala", { day: "numeric", month: "short" });
  await versement.getByText(`${jour} · `).waitFor();
  await bouton(page, /^Valider le paiement · 10.000/).click();

  // Three tickets: the drinks, the late line and the event, whose part payments make none of their
  // own. Without a comparator sort() compares as text, which here gives the same order as the
  // numbers.
  await expect
    .poll(() =>
      terrain
        .recus<Ticket>("ticket")
        .map(({ net }) => net)
        .sort(),
    )
    .toEqual([1_000, 10_000, 300_000]);
  await aller(page, "#/caisse");
  // 20,000 at opening + 90,000 + 50,000 + 1,000 + 210,000 − 5,000 − 37,500 + 10,000 = 338,500. The
  // 5,000 taken on the other till is not in this drawer, though giving it back is.
  await expect.poll(() => ligneBilan(page, "Espèces attendues").innerText()).toBe("338 500 F");
});

// Two cases cover both themes and both screen sizes, without crossing them.
test.each([
  { theme: "clair", ecran: {} },
  { theme: "sombre", ecran: TELEPHONE },
])("the events are accessible and fit their screen: $theme", async ({ theme, ecran }) => {
  const page = await terrain.entrer("joel", { ...ecran, theme });
  await aller(page, "#/evenements");
  await page.getByRole("heading", { name: "Événements" }).waitFor();
  await verifierVue(page);
  await bouton(page, "Nouvel événement").click();
  await verifierVue(page);
});
