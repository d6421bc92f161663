/*
 * Plays orders that don't begin with a waiter at a table: a delivery taken by phone, and guests
 * who order from the page of their table. Staff and guests work on pages of their own and meet
 * through the server, so a step on one side is awaited on the other before the test goes on.
 * `cuisiner` writes the answer of the kitchen straight to the server, and `attabler` gives a
 * guest's page with a way to order from it. The final checks count what the server received, where
 * a doubled order or bill would show.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { EtapeDemande, Ligne, SuiviEmporter, Ticket } from "@/core/data/documents/ventes";
import { verifierThemes } from "./outils/accessibilite";
import { bouton, fenetre, presserVu, TELEPHONE } from "./outils/page";
import { ouvrirCaissePourPayer } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

/**
 * The lookahead leaves out the button that starts with `Options` and also holds the name of the
 * dish. The name goes into the pattern unescaped, so it must hold no special signs.
 */
const article = (page: Page, nom: string) =>
  page.locator("[data-index]").getByRole("button", { name: new RegExp(`^(?!Options).*${nom}`) });

/** The stations answer from their own screens. */
async function cuisiner(commande: string) {
  // The till sends its lines in the background: without this wait there might be none to mark as
  // ready.
  await expect.poll(() => terrain.recus<Ligne>("ligne").some(({ nom }) => nom === commande)).toBe(true);
  // Taken from the server's clock, not from that of the test.
  const creeLe = terrain.serveur.plateforme.heure();
  // The identifier is made from the line and the state, so a line has one document for being
  // ready.
  const prete = ({ _id: ligneId }: Ligne) => ({
    _id: `etat:${ligneId}:prete`,
    type: "etat",
    ligneId,
    statut: "prete",
    creeLe,
  });
  terrain.operations().ecrire(
    terrain
      .recus<Ligne>("ligne")
      .filter(({ nom }) => nom === commande)
      .map(prete) as never[],
  );
}

test("a delivery goes from the phone call to the money that its courier brings back", async () => {
  const page = await terrain.entrer("mireille");
  await bouton(page, "À emporter").click();
  const nouvelle = fenetre(page, "Nouvelle commande");
  await nouvelle.getByRole("radio", { name: "Livraison" }).click();
  const creer = nouvelle.getByRole("button", { name: "Créer et saisir la commande" });
  await nouvelle.getByLabel("Nom du client").fill("Mme Owona");
  await nouvelle.getByLabel("Téléphone").fill("677 00 11 22");
  // Sent without an address on purpose, to see it refused.
  await creer.click();
  await nouvelle.getByText("Indiquez l’adresse de livraison.").waitFor();
  // The refused field has the focus.
  await page.keyboard.type("Bonapriso, face à l’école");
  await nouvelle.getByRole("button", { name: "1 000 F", exact: true }).click();
  await verifierThemes(page, '[role="dialog"]');
  // Two quick presses must create one order, which the count of `emporter` documents at the end
  // confirms.
  await creer.dblclick();

  await page.getByRole("heading", { name: "Livraison 001 · Mme Owona" }).waitFor();
  await article(page, "Poulet DG").click();
  await bouton(page, /^Envoyer en préparation/).click();
  await bouton(page, "Encaisser · 6 000 F").waitFor();
  await page.getByRole("link", { name: "Retour au plan de salle" }).click();

  const carte = page.getByRole("listitem", { name: "n° 001" });
  await carte.getByText("En préparation", { exact: true }).waitFor();
  await cuisiner("Poulet DG");
  await carte.getByText("Prête", { exact: true }).waitFor();
  // The number typed as `677 00 11 22` must come out without spaces and with 237 before it. The
  // link is decoded so that the message can be compared as it reads.
  const whatsApp = await carte.getByRole("link", { name: "Prévenir sur WhatsApp" }).getAttribute("href");
  expect(decodeURIComponent(whatsApp ?? "")).toBe(
    "https://wa.me/237677001122?text=Bonjour Mme Owona, votre commande n° 001 est prête chez Le Palmier. À tout de suite !",
  );
  await carte.getByRole("button", { name: "Partir en livraison" }).click();
  await fenetre(page, /^Départ en livraison/)
    .getByLabel("Livreur")
    .fill(" Hervé ");
  await page.keyboard.press("Enter");
  await carte.getByText("Livreur : Hervé").waitFor();
  // An unpaid delivery can't be closed: the button is missing here and is pressed further down,
  // once the 6,000 F are in.
  expect(await carte.getByRole("button", { name: "Livrée" }).count()).toBe(0);
  await verifierThemes(page);

  await carte.getByRole("button", { name: "Encaisser 6 000 F" }).click();
  await ouvrirCaissePourPayer(page);
  await bouton(page, /^Valider le paiement · 6 000 F/).click();
  await carte.getByRole("button", { name: "Livrée" }).click();
  await page.getByText("1 terminée aujourd’hui").waitFor();
  await expect.poll(() => carte.count()).toBe(0);

  // The screen moves on before the server has everything, hence the polling. Once both follow-ups
  // are in, the order and the ticket can be counted directly.
  await expect.poll(() => terrain.recus<SuiviEmporter>("suivi_emporter").length).toBe(2);
  expect(terrain.recus("emporter")).toHaveLength(1);
  expect(terrain.recus<Ticket>("ticket")).toMatchObject([
    { table: "Livraison 001 · Mme Owona", service: "livraison", net: 6_000 },
  ]);
});

/** Guests order and call from the page of their table. */
async function attabler(table: string) {
  const page = await terrain.appareil(TELEPHONE);
  await page.goto(`/menu.html?t=table:${table}`);
  return {
    page,
    // One note goes to each dish of the order. The name is filled in even when empty, so nothing
    // stays from the order before.
    async commander(articles: Record<string, number>, nom = "", note = "") {
      for (const [plat, qte] of Object.entries(articles)) {
        await page.getByLabel(plat, { exact: true }).fill(String(qte));
        await page.getByLabel(`Note · ${plat}`).fill(note);
      }
      await page.getByLabel("Votre nom").fill(nom);
      await bouton(page, "Commander").click();
    },
  };
}

test("a guest orders from the table, orders again, is refused a dish, and gets one right bill", async () => {
  const serveur = await terrain.entrer("idriss", TELEPHONE);
  const { page: client, commander } = await attabler("t5");
  // The tags in the note have to reach the waiter as plain characters, which the search for the
  // literal text below shows.
  await commander({ "Ndolé aux crevettes": 2 }, "Marie", "<b>sans</b> piment");
  await serveur.getByText("Commande de la table 5").waitFor();
  await bouton(serveur, /^1 commande à valider/).click();
  const panneau = fenetre(serveur, "Commandes depuis les tables");
  await panneau.getByText("<b>sans</b> piment").waitFor();
  await verifierThemes(serveur, '[role="dialog"]');
  await panneau.getByRole("button", { name: "Accepter et envoyer" }).click();
  await serveur.getByText("Table 5 · 2 articles envoyés").waitFor();
  await client.getByText("Commande 1 : acceptée").waitFor();

  // Her bill is found again, whatever the case; a neighbour gets a bill of his own.
  await commander({ "Soda 33 cl": 1 }, "marie ");
  // 9,000 F is what the two dishes of the first order came to; the soda isn't accepted yet.
  await panneau.getByRole("radio", { name: "Marie · 9 000 F", checked: true }).waitFor();
  await panneau.getByRole("button", { name: "Accepter et envoyer" }).click();
  await client.getByText("Commande 2 : acceptée").waitFor();
  await commander({ "Poisson braisé": 1 }, "Paul");
  await panneau.getByRole("radio", { name: "Nouvelle addition · Paul", checked: true }).waitFor();
  // A refusal takes three presses: to begin it, to give the reason that the guest will read, and
  // to confirm.
  await panneau.getByRole("button", { name: "Refuser" }).click();
  await panneau.getByRole("button", { name: "Cuisine fermée" }).click();
  await panneau.getByRole("button", { name: "Refuser la commande" }).click();
  await client.getByText("Commande 3 : refusée · Cuisine fermée").waitFor();

  await client.getByLabel("Paiement").selectOption("momo");
  await bouton(client, "Demander l’addition").click();
  const appel = panneau.getByRole("group", { name: "Table 5 : l’addition" });
  await appel.getByText("Paiement par Mobile Money").waitFor();
  await appel.getByRole("button", { name: "J’y vais" }).click();
  await panneau.getByText("Aucune commande ni aucun appel en attente.").waitFor();
  // The colon in the identifier is encoded, so the address ends in `table%3At5`.
  await serveur.goto(`/#/table/${encodeURIComponent("table:t5")}`);
  // Two dishes and a soda make 3 articles, 9,000 F and 700 F make 9,700 F. Paul's refused fish is
  // in neither. The `s` flag lets the dots run across line breaks.
  await bouton(serveur, /^Commande · 3 articles.*9 700 F/s).waitFor();
});

test("two waiters out of touch decide on the same guests: each order is cooked and billed once", async () => {
  const equipe = [await terrain.entrer("idriss", TELEPHONE), await terrain.entrer("mireille")] as const;
  // Two conflicts, one per table: on 7 both waiters accept, on 8 one accepts and the other
  // refuses.
  const tables = { t7: "7", t8: "8" };
  for (const table of Object.keys(tables))
    await (await attabler(table)).commander({ "Eru et water-fufu": 1, "Bière blonde 65 cl": 2 });
  const carte = (page: Page, table: string) =>
    page.getByRole("group", { name: `Table ${table}`, exact: true });
  // Both orders must be on a waiter's screen before the connection is cut, otherwise there would
  // be nothing to decide on offline.
  for (const page of equipe) {
    await page.goto("/#/salle?demandes=1");
    for (const table of Object.values(tables)) await carte(page, table).waitFor();
    await page.context().setOffline(true);
  }
  const [idriss, mireille] = equipe;
  const accepter = async (page: Page, table: string) => {
    await presserVu(carte(page, table).getByRole("button", { name: "Accepter et envoyer" }));
    // The card goes once the decision is taken on this device, with no answer from the server.
    await carte(page, table).waitFor({ state: "detached" });
  };
  await Promise.all(equipe.map((page) => accepter(page, "7")));
  await accepter(idriss, "8");
  // Mireille can't know that Idriss has accepted this order. Her refusal must not undo what he
  // sent to the kitchen.
  await carte(mireille, "8").getByRole("button", { name: "Refuser" }).click();
  await carte(mireille, "8").getByRole("button", { name: "Commande en double" }).click();
  await carte(mireille, "8").getByRole("button", { name: "Refuser la commande" }).click();
  await carte(mireille, "8").waitFor({ state: "detached" });
  // Reconnected after the last decision, so that the contradictions meet at the server rather than
  // on the screens.
  for (const page of equipe) await page.context().setOffline(false);

  // Sorted, because the order in which the lines of two devices arrive isn't fixed. Repeated lines
  // are kept, so a dish sent twice would show as a longer list.
  const lignes = (table: string) =>
    terrain
      .recus<Ligne>("ligne")
      .filter(({ tableId }) => tableId === `table:${table}`)
      .map(({ qte, nom }) => `${qte} ${nom}`)
      .sort();
  for (const table of Object.keys(tables))
    await expect
      .poll(() => lignes(table), { timeout: 30_000 })
      .toEqual(["1 Eru et water-fufu", "2 Bière blonde 65 cl"]);
  // Four decisions were made, but one step per order is left.
  expect(terrain.recus<EtapeDemande>("demande_etape")).toHaveLength(2);
  // Both devices must come to the same bill. An order counted twice would show 11,800 F instead of
  // 5,900 F.
  for (const page of equipe) {
    await page.goto("/#/salle");
    for (const table of Object.values(tables))
      await page
        .getByRole("region", { name: "Salle" })
        .getByRole("button")
        .filter({ has: page.getByText(`Table ${table}`, { exact: true }) })
        .getByText("5 900 F")
        .waitFor();
  }
});
