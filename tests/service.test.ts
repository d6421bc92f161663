/*
 * Plays the service of a restaurant through browser pages: taking orders, printing slips, losing
 * the network and paying. Each test gets a server of its own, `terrain`, whose catalogue is
 * completed before a page opens. The tests act on the screens as the staff do, then compare what
 * the devices show with the tickets and lines that the server received. As devices catch up in
 * their own time, most results are polled or waited for rather than read once.
 */
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import type { Imprimante } from "@/devices/output/imprimantes";
import { demarrerHote } from "../server/hote/hote";
import { verifierVue } from "./outils/accessibilite";
import { aller, bouton, fenetre, presserVu, TELEPHONE } from "./outils/page";
import { ouvrirCaissePourPayer, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  // Needs `terrain` to be set, and runs before a page signs in, so that devices load the completed
  // menu.
  completerCarte();
});
// `terrain` is still undefined if opening the first one failed, hence the `?.`.
afterEach(() => terrain?.fermer());

/** Chicken with a side, and a bottle that comes with two sodas or a ginger juice. */
function completerCarte(): void {
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  // Starts from the stored document, so that the fields not named in `champs` keep their values.
  const changer = (cle: string, champs: Partial<Produit>) => ({
    ...catalogue.lire(`produit:${cle}`),
    ...champs,
  });
  // Ties a drink to the bottle by its id. The bottle below has `diluantsCompris: 2`, so one soda
  // leaves one mixer to give, which the first test takes later as a ginger juice.
  const diluant = { liqueurs: ["produit:whisky"] };
  catalogue.ecrire([
    changer("p0-1", {
      options: [
        {
          id: "garniture",
          nom: "Garniture",
          min: 1,
          max: 1,
          choix: [
            { id: "plantain", nom: "Plantain", supplement: 0 },
            { id: "miondo", nom: "Miondo", supplement: 500 },
          ],
        },
      ],
    }),
    changer("p2-1", { diluant }),
    changer("p2-2", { diluant }),
    {
      _id: "produit:whisky",
      type: "produit",
      creeLe: terrain.serveur.plateforme.heure(),
      nom: "Bouteille de whisky",
      prix: 45_000,
      categorieId: "categorie:c2",
      actif: true,
      diluantsCompris: 2,
    },
  ] as never[]);
}

/**
 * Exact, as `Table 1` would otherwise match `Table 12` too. The filter goes by a text inside the
 * button, because the button also carries the state of the table or the amount due.
 */
const table = (page: Page, nom: string) =>
  page
    .getByRole("region", { name: "Salle" })
    .getByRole("button")
    .filter({ has: page.getByText(`Table ${nom}`, { exact: true }) });
/**
 * The lookahead passes over buttons whose name begins with `Options`, which could otherwise match
 * on the same product name.
 */
const tuile = (page: Page, nom: string) =>
  page.locator("[data-index]").getByRole("button", { name: new RegExp(`^(?!Options).*${nom}`) });
const aEnvoyer = (page: Page) => page.getByRole("list", { name: "À envoyer" }).getByRole("listitem");

test("a table orders with choices and mixers, its slips print, it orders again, pays, and is free", async () => {
  const hote = await demarrerHote({ centrale: terrain.serveur.plateforme, plateforme: "windows" });
  const cuisine = hote.brancher("windows", "CUISINE", "Cuisine");
  const caisse = hote.brancher("windows", "CAISSE", "Caisse");
  const imprimante = (adresse: string, champs: Partial<Imprimante>): Imprimante => ({
    id: adresse,
    nom: adresse,
    type: "windows",
    adresse,
    largeur: 80,
    table: "cp858",
    coupe: true,
    langage: "escpos",
    tickets: false,
    postes: [],
    ...champs,
  });
  // Neither printer has the `bar` station. The kitchen slip therefore comes out by itself, while
  // the bar slip waits for a press on `Imprimer les fiches` and comes out at the till.
  const imprimantes = [
    imprimante("CUISINE", { postes: ["cuisine"] }),
    imprimante("CAISSE", { tickets: true }),
  ];
  const page = await terrain.appareilAppaire("Caisse du restaurant");
  // Init scripts run before the scripts of the page at each load, so both must be in place before
  // `goto`: the app then finds its host and its printers when it starts.
  await page.addInitScript(hote.script);
  await page.addInitScript(
    (choisies) => localStorage.setItem("mavek_materiel", choisies),
    JSON.stringify({ imprimantes }),
  );
  await page.goto("/");
  await seConnecter(page, "mireille");

  await table(page, "7").click();
  await tuile(page, "Poulet DG").click();
  await fenetre(page, "Poulet DG")
    .getByRole("radio", { name: /Miondo/ })
    .click();
  // The amount includes the 500 F supplement for Miondo; Plantain would have added nothing.
  await fenetre(page, "Poulet DG").getByRole("button", { name: "Ajouter · 5 500 F" }).click();
  await page.getByRole("tab", { name: /^Boissons/ }).click();
  await tuile(page, "Bière blonde").click();
  await tuile(page, "Bière blonde").click();
  await tuile(page, "Bouteille de whisky").click();
  const diluants = fenetre(page, "Diluants compris · Bouteille de whisky");
  await diluants.getByRole("button", { name: "Un Soda 33 cl de plus" }).click();
  await diluants.getByRole("button", { name: "Ajouter 1 diluant" }).click();
  await aEnvoyer(page).filter({ hasText: "Bière" }).getByRole("button", { name: "Ajouter une note" }).click();
  await page.keyboard.type("bien fraîches");
  await page.keyboard.press("Enter");
  // 5 500 for the dish, 2 × 1 200 for the beers and 45 000 for the bottle make 52 900 F. The soda
  // costs nothing and is left out of the 4 articles that the next message counts.
  await bouton(page, "Envoyer en préparation · 52 900 F").click();
  await page.getByText("4 articles au bar et en cuisine · Table 7").waitFor();

  // Puts each element of a slip on a line of its own, which is why the patterns below need the `s`
  // flag to reach across them.
  const texte = (papier: readonly { t: string; texte?: string }[] = []) =>
    papier.map((element) => element.texte ?? "").join("\n");
  const [bonCuisine] = await cuisine.attendre(1);
  expect(texte(bonCuisine)).toMatch(/BON CUISINE.*Table 7.*Mireille Ngo.*1 × Poulet DG\s+Miondo/s);
  await bouton(page, "Imprimer les fiches").click();
  const [bonBar] = await caisse.attendre(1);
  expect(texte(bonBar)).toMatch(/BON BAR.*2 × Bière.*bien fra.*# Soda 33 cl\s+Pour : Bouteille/s);

  // The rest of the mixers, and another round.
  await bouton(page, "1 diluant à donner").click();
  await diluants.getByRole("button", { name: "Un Jus de gingembre de plus" }).click();
  await diluants.getByRole("button", { name: "Ajouter 1 diluant" }).click();
  await tuile(page, "Bière blonde").click();
  await bouton(page, "Envoyer en préparation · 1 200 F").click();
  // 52 900 F from the first round and 1 200 F for the third beer; the ginger juice adds nothing.
  await presserVu(bouton(page, "Encaisser · 54 100 F"));

  await ouvrirCaissePourPayer(page);
  await bouton(page, /^Valider le paiement/).click();
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
  await expect.poll(() => table(page, "7").innerText()).toContain("Libre");

  // `vi.waitFor` tries again as long as its callback throws, so the error is what keeps it waiting
  // for the ticket.
  const ticket = await vi.waitFor(
    () => {
      const [emis] = terrain.recus<Ticket>("ticket");
      if (!emis) throw new Error("No ticket on the server");
      return emis;
    },
    { timeout: 20_000 },
  );
  expect([ticket.table, ticket.net]).toEqual(["Table 7", 54_100]);
  const lignes = terrain.recus<Ligne>("ligne").map(({ qte, nom, prix }) => `${qte} ${nom} ${prix}`);
  // Sorted, so that the order of arrival does not matter. The beers of the two rounds stay two
  // lines, 2 and 1, and the mixers are lines at 0 F.
  expect(lignes.sort()).toEqual([
    "1 # Jus de gingembre 0",
    "1 # Soda 33 cl 0",
    "1 Bière blonde 65 cl 1200",
    "1 Bouteille de whisky 45000",
    "1 Poulet DG 5500",
    "2 Bière blonde 65 cl 1200",
  ]);
  await hote.arreter();
});

test("five quiet minutes, a wrong turn and a cut network cost a waiter none of the articles taken", async () => {
  const page = await terrain.appareilAppaire("Téléphone d'Idriss", TELEPHONE);
  // Has to come before `goto`, so that the timers of the app start on the clock that the test
  // moves.
  await page.clock.install();
  await page.goto("/");
  await seConnecter(page, "idriss");
  await table(page, "2").tap();
  // Measured while the order is empty, to be compared with the same bar once it counts three
  // articles.
  const barre = await bouton(page, /^Commande · 0 article/).boundingBox();
  // Not first the one that stands where the table was: that would be the second half of a double tap.
  for (const nom of ["Poisson", "Ndolé", "Eru"]) await tuile(page, nom).tap();
  await bouton(page, /^Commande · 3 articles/).waitFor();
  // It came up over no article.
  expect(await bouton(page, /^Commande · 3 articles/).boundingBox()).toEqual(barre);

  // One second past the five minutes without a touch after which the page asks who is there.
  await page.clock.fastForward("05:01");
  await page.getByText("Qui prend le service ?").waitFor();
  await page.clock.fastForward("00:01");
  await seConnecter(page, "idriss");
  await page.getByText("Commande non envoyée · Table 2").waitFor();
  await bouton(page, "Reprendre").tap();
  await bouton(page, /^Commande · 3 articles/).waitFor();

  await page.getByRole("link", { name: "Retour au plan de salle" }).tap();
  // Back on the same table by hand, where the list is offered still.
  await table(page, "2").tap();
  // Playwright refuses to tap a locator that matches several elements, so `last()` picks one where
  // more than one button may offer to resume.
  await bouton(page, "Reprendre").last().tap();
  await page.context().setOffline(true);
  await bouton(page, /^Commande · 3 articles/).tap();
  // Going back closes the open ticket but stays on the table, so the order is still there to be
  // opened again.
  await page.goBack();
  await bouton(page, "Fermer le ticket").waitFor({ state: "detached" });
  await bouton(page, /^Commande · 3 articles/).tap();
  await presserVu(bouton(page, "Envoyer en préparation · 14 000 F"));
  await page.getByText("Commande en attente du réseau").waitFor();
  await page.getByText("3 articles en cuisine · Table 2").waitFor();
  const envoyees = page.getByRole("region", { name: "Envoyé en préparation" });
  // One mark for each of the three articles. The same three must read `Envoyé` once the network is
  // back, exact so that the longer name of the region is not counted.
  await expect.poll(() => envoyees.getByText("En attente du réseau").count()).toBe(3);
  await page.context().setOffline(false);
  await expect.poll(() => envoyees.getByText("Envoyé", { exact: true }).count(), { timeout: 20_000 }).toBe(3);
  await bouton(page, "Fermer le ticket").tap();
  await page.getByRole("link", { name: "Retour au plan de salle" }).tap();
  await expect.poll(() => table(page, "2").innerText()).toContain("14 000 F");
  await expect.poll(() => page.getByText("Commande non envoyée").count()).toBe(0);
});

test("what a waiter without network adds to a bill is paid, though the till had settled it meanwhile", async () => {
  const serveur = await terrain.entrer("idriss");
  const caisse = await terrain.entrer("mireille");
  const commander = async () => {
    await tuile(serveur, "Eru").click();
    await bouton(serveur, /^Envoyer en préparation/).click();
    // The button goes once nothing is left to send, with or without a network. Waiting for that
    // keeps a later call from pressing the button of this one.
    await bouton(serveur, /^Envoyer en préparation/).waitFor({ state: "detached" });
  };
  const encaisser = async () => {
    await table(caisse, "8").click();
    await bouton(caisse, "Encaisser · 3 500 F").click();
    const valider = bouton(caisse, /^Valider le paiement/);
    // The first payment has to open the till, the second finds it open. `count` does not wait, so
    // one of the two buttons must be there before it is asked.
    await valider.or(bouton(caisse, "Ouvrir ma caisse")).waitFor();
    if (!(await valider.count())) await ouvrirCaissePourPayer(caisse);
    await valider.click();
    await expect.poll(() => table(caisse, "8").innerText()).toContain("Libre");
  };

  await table(serveur, "8").click();
  await commander();
  await expect.poll(() => table(caisse, "8").innerText()).toContain("3 500 F");
  await serveur.context().setOffline(true);
  await commander();
  // The second order is still on the waiter's device, so the till sees a bill of 3 500 F, settles
  // it and shows the table free.
  await encaisser();

  await serveur.context().setOffline(false);
  // Both orders are on the bill now, 2 × 3 500 F. The first is paid, so 3 500 F remain.
  await expect.poll(() => table(caisse, "8").innerText(), { timeout: 30_000 }).toContain("7 000 F");
  // The bill is still there, whoever opens its table: what is left of it is to be paid.
  await table(caisse, "8").click();
  await bouton(caisse, "Encaisser · 3 500 F").waitFor();
  await aller(serveur, "#/salle");
  await table(serveur, "8").click();
  await serveur.getByText("Reste à payer").waitFor();
  expect(await serveur.getByText("Cette vente a déjà été réglée sur un autre appareil.").count()).toBe(0);
  await aller(caisse, "#/salle");
  await encaisser();
  // The waiter's page has kept the table open, and says this now that nothing is left to pay.
  await serveur.getByText("Cette vente a déjà été réglée sur un autre appareil.").waitFor();
  await vi.waitFor(
    () => {
      // `table` is renamed to `nom`, as it would hide the helper of that name.
      const emis = terrain.recus<Ticket>("ticket").filter(({ table: nom }) => nom === "Table 8");
      expect(emis.map(({ net }) => net)).toEqual([3_500, 3_500]);
    },
    { timeout: 20_000 },
  );
});

test.each<{ ecran: string; theme: string; options: BrowserContextOptions }>([
  { ecran: "computer", theme: "clair", options: {} },
  { ecran: "phone", theme: "sombre", options: TELEPHONE },
])("taking an order on a $ecran is accessible and holds in its width", async ({ theme, options }) => {
  const page = await terrain.entrer("awa", { ...options, theme });
  const verifier = () => verifierVue(page);

  await table(page, "5").click();
  await tuile(page, "Poisson").click();
  await page.getByRole("tab", { name: /^Boissons/ }).click();
  await verifier();
  await tuile(page, "Bouteille de whisky").click();
  await fenetre(page, /^Diluants compris/).waitFor();
  await verifier();
  await bouton(page, "Sans diluant").click();
  // On a phone the order lies behind its bar, and has to be opened before it can be checked and
  // sent.
  if (options.isMobile) await bouton(page, /^Commande ·/).click();
  await verifier();
  await presserVu(bouton(page, /^Envoyer en préparation/));
  await bouton(page, /^Fiches$/).click();
  await fenetre(page, "Fiches de préparation").getByRole("button", { name: /^Bar/ }).click();
  await bouton(page, "Imprimer 1 fiche").waitFor();
  await verifier();
});
