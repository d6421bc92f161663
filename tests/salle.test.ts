/*
 * Runs a restaurant's room on bills written straight to the server before each test: two at table
 * 3 and one at table 9. The first test looks at the windows on a phone, the second takes one bill
 * through serving, cancelling, merging, discount, move and split payment, and the third changes a
 * right while a window is open. In the second, each step is awaited through the amount on the pay
 * button, which goes from 8,400 to 6,000, 8,100 and 7,290, so the order of the steps matters.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Ticket } from "@/core/data/documents/ventes";
import { verifierThemes } from "./outils/accessibilite";
import { bouton, fenetre, presserVu, TELEPHONE } from "./outils/page";
import { codeDe, ouvrirCaissePourPayer } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  // Comes after the opening, because it writes to the server that was just started.
  attabler();
});
afterEach(() => terrain?.fermer());

/** Two bills at table 3, the second one named, and one at table 9. */
function attabler(): void {
  // The bills begin 75 minutes ago by the server's clock, which the tile shows as 1 h 15. Each
  // document then takes the next millisecond, so the order of writing is also the order of
  // creation.
  let instant = terrain.serveur.plateforme.maintenant() - 75 * 60_000;
  const document = (type: string, cle: string, champs: object) => ({
    _id: `${type}:${cle}`,
    type,
    creeLe: new Date(instant++).toISOString(),
    appareil: "serveur",
    ...champs,
  });
  const commande = (cle: string, table: string, serveur: string, champs = {}) =>
    document("commande", cle, { tableId: `table:${table}`, serveurId: `utilisateur:${serveur}`, ...champs });
  const ligne = (cle: string, commandeId: string, nom: string, prix: number, qte: number, station: string) =>
    document("ligne", cle, {
      commandeId: `commande:${commandeId}`,
      nom,
      prix,
      qte,
      station,
      parId: "utilisateur:idriss",
      tableId: "table:t3",
      produitId: "produit:p0-0",
    });
  // Both lines of the first bill are ready to be served, the others are not. The bills come to
  // 8,400, 4,500 and 2,100.
  terrain
    .operations()
    .ecrire([
      commande("une", "t3", "idriss"),
      commande("deux", "t3", "mireille", { numero: 2 }),
      document("commande_nom", "deux", { commandeId: "commande:deux", nom: "Chemise bleue" }),
      commande("neuf", "t9", "idriss"),
      ligne("bieres", "une", "Bière blonde 65 cl", 1_200, 2, "bar"),
      ligne("poisson", "une", "Poisson braisé", 6_000, 1, "cuisine"),
      ligne("ndole", "deux", "Ndolé aux crevettes", 4_500, 1, "cuisine"),
      ligne("sodas", "neuf", "Soda 33 cl", 700, 3, "bar"),
      ...["ligne:poisson", "ligne:bieres"].map((ligneId) =>
        document("etat", `${ligneId}:prete`, { ligneId, statut: "prete" }),
      ),
    ] as never[]);
}

/**
 * The exact text matters: looked for loosely, Table 1 would also find Table 12.
 */
const tuile = (page: Page, zone: string, table: string) =>
  page
    .getByRole("region", { name: zone })
    .getByRole("button")
    .filter({ has: page.getByText(`Table ${table}`, { exact: true }) });
const codeGerant = codeDe("joel");

test("on a phone the room, its bills and their windows fit, in both themes", async () => {
  const page = await terrain.entrer("mireille", TELEPHONE);
  // What lies under a veil can't be read, nor has it to be.
  const verifierFenetre = () => verifierThemes(page, '[role="dialog"]');
  await tuile(page, "Salle", "3").waitFor();
  await verifierThemes(page);
  await tuile(page, "Salle", "3").click();
  await verifierFenetre();
  await fenetre(page, "Table 3")
    .getByRole("button", { name: /Chemise bleue/ })
    .click();
  // On a narrow screen the order lies behind this button, and the actions on the bill are reached
  // through it.
  await bouton(page, /^Commande · 1 article/).click();
  await bouton(page, "Déplacer").click();
  await fenetre(page, /^Déplacer/)
    .getByRole("radio", { name: /^Table 9/ })
    .click();
  await verifierFenetre();
  await page.keyboard.press("Escape");
  await bouton(page, "Réunir").click();
  await verifierFenetre();
  await page.keyboard.press("Escape");
  await bouton(page, "Encaisser · 4 500 F").waitFor();
  await verifierFenetre();

  // Without the exact match, the name would also fit the link that leads back to the room, since
  // names are compared by part and without regard to case.
  await page.getByRole("link", { name: "Plan de salle", exact: true }).click();
  await tuile(page, "Terrasse", "9").click();
  await page.getByRole("link", { name: "Retour au plan de salle" }).click();
  // Where the last table was, for the next one.
  await expect.poll(() => page.getByRole("main").evaluate((main) => main.scrollTop)).toBeGreaterThan(0);
});

test("a party changes places, shares a bill with its neighbours, gets a discount and pays in two: the till has every franc", async () => {
  const page = await terrain.entrer("mireille");
  // Counts tables and not bills: three bills are open on two tables.
  await page.getByText("2 / 12", { exact: true }).waitFor();
  // 2 beers, a fish, a ndolé and 3 sodas.
  await page.getByText("15 000 F", { exact: true }).waitFor();
  // Both bills of the table share one tile: 2,400 + 6,000 + 4,500 = 12,900. The last digit of the
  // time is left open, so the test may take up to four minutes to get here.
  await expect
    .poll(() => tuile(page, "Salle", "3").innerText())
    .toMatch(/2 prêts.*n° 1 · Chemise bleue.*12 900 F.*Vous · 1 h 1\d/s);

  await tuile(page, "Salle", "3").click();
  await fenetre(page, "Table 3")
    .getByRole("button", { name: /n° 1.*3 articles/ })
    .click();
  // Two lines are ready. Waiting for the count to fall to 1, then 0, keeps the second press from
  // landing on the button that is about to go.
  for (const restants of [1, 0]) {
    await bouton(page, "Marquer servi").first().click();
    await expect.poll(() => bouton(page, "Marquer servi").count()).toBe(restants);
  }

  await bouton(page, "Annuler Bière blonde 65 cl").click();
  const annulation = fenetre(page, "Annuler 2 × Bière blonde 65 cl");
  await annulation.getByRole("button", { name: "Erreur de saisie" }).click();
  await annulation.getByRole("button", { name: "Demander la validation" }).click();
  // The manager's code is typed on the keyboard, without choosing a field.
  await page.keyboard.type(codeGerant);
  await page.keyboard.press("Enter");
  // The two beers are gone: 8,400 − 2 × 1,200 = 6,000.
  await bouton(page, "Encaisser · 6 000 F").waitFor();

  await bouton(page, "Réunir").click();
  const reunion = fenetre(page, /^Réunir une addition à Table 3/);
  await reunion.getByRole("radio", { name: /^Table 9/ }).click();
  await reunion.getByRole("button", { name: "Réunir Table 9 à Table 3 · n° 1" }).click();
  // The three sodas of table 9 join the bill: 6,000 + 2,100 = 8,100.
  await bouton(page, "Encaisser · 8 100 F").waitFor();

  await bouton(page, "Remise").click();
  const remise = fenetre(page, "Appliquer une remise");
  await remise.getByRole("button", { name: "10 %" }).click();
  await remise.getByRole("button", { name: "Client fidèle" }).click();
  await remise.getByRole("button", { name: "Demander la validation" }).click();
  await page.keyboard.type(codeGerant);
  await page.keyboard.press("Enter");
  // Ten per cent of 8,100 is 810, which leaves 7,290.
  await bouton(page, "Encaisser · 7 290 F").waitFor();

  await bouton(page, "Déplacer").click();
  const deplacement = fenetre(page, "Déplacer la table 3 · n° 1");
  await deplacement.getByRole("radio", { name: /^Table 12/ }).click();
  await deplacement.getByRole("button", { name: "Déplacer vers Table 12" }).click();
  // The address follows the bill to its new table; %3A is the encoded colon of its id.
  await expect.poll(() => page.url()).toContain("table%3At12");

  await bouton(page, "Encaisser · 7 290 F").click();
  await ouvrirCaissePourPayer(page);
  const paiement = fenetre(page, "Encaissement");
  // Split between two, 7,290 gives parts of 3,645 without a remainder.
  await paiement.getByText("Par personne").click();
  // Somebody turns the tablet, and back.
  await page.setViewportSize({ width: 800, height: 1_180 });
  // This button belongs to the narrow layout. Waiting for it makes sure the page was really laid
  // out anew before it is turned back, and the split must outlive both changes.
  await bouton(page, /^Commande · /).waitFor();
  await page.setViewportSize({ width: 1_366, height: 860 });
  await paiement.getByRole("button", { name: /^Régler la part 1 sur 2/ }).click();
  await presserVu(paiement.getByRole("button", { name: /^Valider le paiement · 3 645 F/ }));
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();

  // One table is still taken: the named bill stays at table 3, while table 9 was merged away and
  // table 12 has paid.
  await page.getByText("1 / 12", { exact: true }).waitFor();
  // Throwing makes waitFor try again until a ticket arrives, and the list is then returned to the
  // test.
  const [ticket] = await vi.waitFor(
    () => {
      const tickets = terrain.recus<Ticket>("ticket");
      if (!tickets.length) throw new Error("No ticket on the server");
      return tickets;
    },
    { timeout: 20_000, interval: 100 },
  );
  expect(ticket).toMatchObject({ table: "Table 12", brut: 8_100, remise: 810, net: 7_290 });
  expect(ticket?.paiements.map(({ montant }) => montant)).toEqual([3_645, 3_645]);
  // The merged order is listed after the one that took it in; the other bill of table 3 has no
  // part in the ticket.
  expect(ticket?.commandes).toEqual(["commande:une", "commande:neuf"]);
});

test("a right that the owner takes away leaves no open window with less to ask", async () => {
  const page = await terrain.entrer("mireille");
  // Goes straight to the named bill, without choosing between the two of the table.
  await page.goto("/#/table/table%3At3?addition=commande%3Adeux");
  await bouton(page, "Remise").click();
  const remise = fenetre(page, "Appliquer une remise");
  await remise.getByRole("button", { name: "10 %" }).click();
  await remise.getByRole("button", { name: "Client fidèle" }).click();

  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  const reglages = catalogue.lire("parametres:etablissement")!;
  // The other settings are written back as they were, while the rights are replaced as a whole.
  catalogue.ecrire([{ ...reglages, droits: { caissier: { "remise.appliquer": "non" } } }]);
  // The open window hides the page behind it from searches by role. Without includeHidden the
  // button would count as gone at once, and the test would go on before the new right had arrived.
  await page.getByRole("button", { name: "Remise", includeHidden: true }).waitFor({ state: "detached" });
  // The window opened under the old right keeps its choices, and its request must still lead to
  // the demand for a manager's code.
  await remise.getByRole("button", { name: "Demander la validation" }).click();
  await remise.getByText("Un gérant doit saisir son code pour autoriser cette opération.").waitFor();
});
