/*
 * Plays the round trip of a waiter's order that has to pass through the till before the kitchen
 * gets it. The setup denies the waiter the right to send, so an order made on the phone waits in a
 * dialog of the till, where it is validated or refused. The tests act in the pages, then read what
 * the server received, since that is where a lost or doubled line shows. They cover the plain path
 * with a refusal, two tills deciding without a network, and a till whose page crashes while it
 * validates.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { FinEnvoi, Ligne } from "@/core/data/documents/ventes";
import { verifierVue } from "./outils/accessibilite";
import { bouton, presserVu, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

/**
 * Opened anew before each test, so orders and refusals of one test don't reach the next. The
 * helpers below read it when they are called, which is why they can be declared before it has a
 * value.
 */
let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  // Here, what waiters take goes through the till.
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  // The settings are read first and spread into what is written, so that only the rights change.
  // This has to happen before a test lets anyone in.
  const parametres = catalogue.lire("parametres:etablissement");
  catalogue.ecrire([{ ...parametres, droits: { serveur: { "commande.envoyer": "non" } } } as never]);
});
// The optional call matters when opening failed: terrain is then undefined, and the error to read
// is that of the opening.
afterEach(() => terrain?.fermer());

/**
 * The exact match keeps "Commande validée" on the till apart from "Commande validée par la caisse"
 * on the phone.
 */
const avis = (page: Page, texte: string) => page.getByText(texte, { exact: true }).first().waitFor();
const aLaCaisse = (page: Page) => page.getByRole("dialog", { name: "À valider par la caisse" });
/**
 * Exact because names match by substring otherwise: "Table 1" would also find "Table 10" and
 * "Table 11".
 */
const envoiDe = (page: Page, table: string) =>
  aLaCaisse(page).getByRole("group", { name: `Table ${table}`, exact: true });

/** On the waiter's phone: the order of a table, sent to the till. */
async function commander(page: Page, table: number, ...articles: string[]) {
  await page.goto("/#/salle");
  // The colon of the id is escaped: table 5 gives "table%3At5". Coming from the room makes this a
  // change of address even when the page was already on that table.
  await page.goto(`/#/table/${encodeURIComponent(`table:t${table}`)}`);
  const recherche = page.getByPlaceholder("Rechercher un article");
  for (const article of articles) {
    await recherche.fill(article);
    // The pattern is tied to the start only, so "Eru" finds the button of "Eru et water-fufu". The
    // name goes into the pattern as it is, so it must hold no special character.
    await bouton(page, new RegExp(`^${article}`)).click();
  }
  await bouton(page, /^Commande ·/).click();
  await presserVu(bouton(page, /^Envoyer à la caisse/));
  await page.getByText("À la caisse · en attente de validation").waitFor();
}

/**
 * Documents of one type that the server has received, kept when they belong to the table or carry
 * no tableId. Types without a table therefore pass whatever number is given.
 */
const surLeServeur = <D>(type: string, table: number): D[] =>
  terrain
    .recus<D & { tableId?: string }>(type)
    .filter(({ tableId }) => tableId === undefined || tableId === `table:t${table}`);
/**
 * One text for each line document, such as "2 Poulet DG". Sorting makes the comparison independent
 * of the order of arrival, and a line written twice shows up as an extra entry.
 */
const lignes = (table: number) =>
  surLeServeur<Ligne>("ligne", table)
    .map(({ qte, nom }) => `${qte} ${nom}`)
    .sort();

test("a waiter's order waits for the till, comes back once, leaves without what ran out, and its bill is printed", async () => {
  const serveur = await terrain.entrer("idriss", TELEPHONE);
  const caisse = await terrain.entrer("mireille");
  await commander(serveur, 5, "Poulet DG", "Poulet DG", "Poisson braisé");
  await caisse.getByText("Commande à valider · Table 5").waitFor();
  // The till has already announced the order here, so the empty list means that the wait itself
  // holds the lines back, not a slow network.
  expect(lignes(5)).toEqual([]);
  for (const page of [serveur, caisse]) await verifierVue(page);

  await bouton(caisse, "Voir").first().click();
  const envoi = envoiDe(caisse, "5");
  await envoi.getByRole("button", { name: "Refuser" }).click();
  await envoi.getByRole("button", { name: "Table à vérifier" }).click();
  await verifierVue(caisse);
  await envoi.getByRole("button", { name: "Refuser la commande" }).click();
  await avis(serveur, "Commande refusée par la caisse");
  // The order is sent again without picking an article, so the three that were refused have to
  // come back by themselves.
  await bouton(serveur, "Reprendre la commande").click();
  await bouton(serveur, /^Envoyer à la caisse/).click();

  // The kitchen runs out of fish while the order waits.
  const rupture = { _id: "rupture:produit:p0-2", type: "rupture", produitId: "produit:p0-2" };
  // Dated by the platform's own clock rather than that of the test.
  const creeLe = terrain.serveur.plateforme.heure();
  terrain.operations().ecrire([{ ...rupture, creeLe }]);
  // Validation waits for this warning. Clicked earlier, the till might not know yet that the fish
  // ran out and would send it too.
  await envoi.getByText("En rupture : Poisson braisé. Les autres articles partiront seuls.").waitFor();
  await envoi.getByRole("button", { name: "Valider et envoyer en préparation" }).click();
  await avis(caisse, "Commande validée");
  await aLaCaisse(caisse).getByText("Rien n’attend la caisse.").waitFor();
  await avis(serveur, "Commande validée par la caisse");
  await serveur.getByText("sans : Poisson braisé", { exact: false }).first().waitFor();
  // The two picks of the same dish make one line of quantity 2, and the fish is absent.
  await expect.poll(() => lignes(5)).toEqual(["2 Poulet DG"]);

  await presserVu(bouton(serveur, "Demander l’addition"));
  const demande = envoiDe(caisse, "5");
  // The bill counts the two Poulet DG alone: 10 000 F, with nothing for the fish.
  await demande.getByText("Total : 10 000 F").waitFor();
  await demande.getByRole("button", { name: "Imprimer l’addition" }).click();
  await avis(serveur, "Addition prête à la caisse");
});

test("two tills out of touch decide on the same orders: each is cooked and billed once, and every device agrees", async () => {
  const serveur = await terrain.entrer("idriss", TELEPHONE);
  const tills = [await terrain.entrer("mireille"), await terrain.entrer("joel")] as const;
  for (const table of [7, 8]) await commander(serveur, table, "Ndolé", "Soda");
  // A till is cut off only once it shows both orders, as it could not receive them afterwards.
  // From here on neither hears of the other's decision.
  for (const till of tills) {
    await till.goto("/#/salle?caisse=1");
    await envoiDe(till, "7").waitFor();
    await envoiDe(till, "8").waitFor();
    await till.context().setOffline(true);
  }
  const [mireille, joel] = tills;
  const valider = async (page: Page, table: string) => {
    await presserVu(envoiDe(page, table).getByRole("button", { name: "Valider et envoyer en préparation" }));
    // The order leaves the dialog while the till is offline, so the decision is taken on the
    // device without an answer from the server.
    await envoiDe(page, table).waitFor({ state: "detached" });
  };
  // Table 7 gets the same decision twice. Table 8 gets opposite ones: mireille validates it, joel
  // refuses it.
  await Promise.all(tills.map((till) => valider(till, "7")));
  await valider(mireille, "8");
  await envoiDe(joel, "8").getByRole("button", { name: "Refuser" }).click();
  await envoiDe(joel, "8").getByRole("button", { name: "Erreur de saisie" }).click();
  await envoiDe(joel, "8").getByRole("button", { name: "Refuser la commande" }).click();
  await envoiDe(joel, "8").waitFor({ state: "detached" });
  for (const till of tills) await till.context().setOffline(false);

  // Two validations that each wrote their lines would give four entries for table 7, and a refusal
  // that won would leave table 8 empty. The longer timeout leaves both tills time to reconnect and
  // exchange.
  for (const table of [7, 8])
    await expect
      .poll(() => lignes(table), { timeout: 30_000 })
      .toEqual(["1 Ndolé aux crevettes", "1 Soda 33 cl"]);
  // The refusal of the one may come before what the other has sent, but doesn't stand against it.
  for (const page of [serveur, ...tills]) {
    await page.goto("/#/salle");
    await page.goto(`/#/table/${encodeURIComponent("table:t8")}`);
    // Only the phone needs this step to show the order; the tills show it beside the table.
    if (page === serveur) await bouton(page, /^Commande ·/).click();
    await page.getByRole("region", { name: "Envoyé en préparation" }).getByText("Ndolé").waitFor();
    await page.getByText("5 200 F", { exact: true }).first().waitFor();
    // A refused order offers to be taken up again. None of the three devices may still offer it,
    // the one that refused included.
    await expect.poll(() => bouton(page, "Reprendre la commande").count()).toBe(0);
  }
});

test("a till that dies while it validates leaves the order whole: sent, or still to validate", async () => {
  const serveur = await terrain.entrer("idriss", TELEPHONE);
  let caisse = await terrain.entrer("mireille");
  const contexte = caisse.context();
  // The rank sets how long the page lives after the click: 0, 6, then 12 ms. The crash thus falls
  // at different moments of the validation.
  for (const [rang, table] of [9, 10, 11].entries()) {
    await commander(serveur, table, "Eru", "Riz", "Bière");
    await caisse.goto("/#/salle?caisse=1");
    const valider = envoiDe(caisse, String(table)).getByRole("button", { name: /^Valider/ });
    await valider.waitFor();
    const session = await contexte.newCDPSession(caisse);
    // Listened for before the crash is asked for, or the event could pass unseen and the wait
    // would not end.
    const mort = new Promise((suite) => caisse.once("crash", suite));
    // A click from inside the page returns at once. The usual click has waits of its own, which
    // would blur delays of a few milliseconds.
    await valider.evaluate((element: HTMLElement) => element.click());
    await new Promise((suite) => setTimeout(suite, rang * 6));
    // Not awaited, since the page that should answer is the one that dies; the error this may
    // raise is expected and dropped.
    session.send("Page.crash").catch(() => {});
    await mort;

    // Opened in the same context, so it finds the storage that the dead page left behind.
    const suivante = await contexte.newPage();
    await caisse.close();
    caisse = suivante;
    await caisse.goto("/");
    await seConnecter(caisse, "mireille");
    await caisse.goto("/#/salle?caisse=1");
    const reste = envoiDe(caisse, String(table)).getByRole("button", { name: /^Valider/ });
    // Both outcomes are right: the order went out, or it still waits. One of them must be visible
    // before counting, because count() answers at once and would read 0 on a page that is still
    // loading.
    await aLaCaisse(caisse).getByText("Rien n’attend la caisse.").or(reste).first().waitFor();
    if (await reste.count()) await reste.click();
    await expect
      .poll(() => lignes(table), { timeout: 30_000 })
      .toEqual(["1 Bière blonde 65 cl", "1 Eru et water-fufu", "1 Riz parfumé"]);
  }
  // Table 0 is used by no order, so this keeps the endings that carry no tableId. An envoiId found
  // twice would mean that one order was ended twice.
  const fins = surLeServeur<FinEnvoi>("envoi_caisse_fin", 0).map(({ envoiId }) => envoiId);
  expect(new Set(fins).size).toBe(fins.length);
});
