/*
 * Follows a preparation station, the bar, from the order to the close of the shift, on tablets and
 * phones that share one server. Orders come either from a waiter's page or from `envoyer`, which
 * writes straight to the server. The station pages must then show them, sound, print and report
 * progress back to the waiter. States are counted on the server, sounds by a counter put into the
 * page, and slips by a printer plugged into a host that the test starts.
 */
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Etat, Ligne } from "@/core/data/documents/ventes";
import type { Imprimante } from "@/devices/output/imprimantes";
import { demarrerHote } from "../server/hote/hote";
import { verifierVue } from "./outils/accessibilite";
import { autreAction, bouton, presserVu, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
afterEach(() => terrain?.fermer());

const TABLETTE = { viewport: { width: 1024, height: 768 }, hasTouch: true };
/**
 * Exact, so that `Table 1` does not also find the tickets of tables 11 and 12.
 */
const bon = (page: Page, table: string) => page.getByRole("group", { name: `Table ${table}`, exact: true });
/**
 * One entry for each state that the server received. The tests compare its length with an earlier
 * one, so what was there at the start does not matter.
 */
const etats = () =>
  terrain
    .recus<Etat>("etat")
    .map(({ statut, parId }) => `${statut} ${parId}`)
    .sort();

/**
 * A change of hash loads no new document, so the session and the sound counter live on.
 */
const allerAuBar = (page: Page) =>
  page.evaluate(() => {
    location.hash = "#/station/bar";
  });

/** Counts the sounds that a page plays, in `sons`. */
const ecouter = (page: Page) =>
  page.addInitScript(() => {
    const compteur = globalThis as unknown as { sons: number };
    // Runs again at each load, so the count starts from zero after a reload.
    compteur.sons = 0;
    const { start } = OscillatorNode.prototype;
    // A `function` and not an arrow, since `this` must be the oscillator. The real `start` is
    // still called, so the sound plays as usual. What is counted is oscillators: a sound made of
    // two would count twice.
    OscillatorNode.prototype.start = function (...instants) {
      compteur.sons++;
      return start.apply(this, instants);
    };
  });
const sons = (page: Page) => page.evaluate(() => (globalThis as unknown as { sons: number }).sons);

/** What another device sent a moment ago. */
function envoyer(table: string, articles: [nom: string, qte: number][], station = "bar"): string {
  // The server's clock, which stays as it is when a test moves the clock of a page.
  const creeLe = terrain.serveur.plateforme.heure();
  const commandeId = `commande:${crypto.randomUUID()}`;
  const base = { creeLe, appareil: "Téléphone", parId: "utilisateur:idriss" };
  // One order and a line for each article, tied by `commandeId`. A unit costs 1 200 F whatever the
  // article, a price that the recap of the first test adds up.
  terrain.operations().ecrire([
    { ...base, _id: commandeId, type: "commande", tableId: `table:t${table}`, serveurId: base.parId },
    ...articles.map(([nom, qte]) => ({
      ...base,
      _id: `ligne:${crypto.randomUUID()}`,
      type: "ligne",
      commandeId,
      nom,
      qte,
      station,
      tableId: `table:t${table}`,
      produitId: `produit:${nom}`,
      prix: 1_200,
    })),
  ] as never[]);
  return commandeId;
}

test("a waiter sends, the bar prepares, the waiter is told, and the shift ends with its figures", async () => {
  // Sent before the tablet opens, so it is a ticket already known when the shift starts: it must
  // neither sound nor print, and it is still to be prepared at the close.
  envoyer("1", [["Jus de gingembre", 1]]);
  const hote = await demarrerHote({ centrale: terrain.serveur.plateforme, plateforme: "windows" });
  const papier = hote.brancher("windows", "BAR", "Bar");
  const imprimante: Imprimante = {
    id: "BAR",
    nom: "BAR",
    type: "windows",
    adresse: "BAR",
    largeur: 80,
    table: "cp858",
    coupe: true,
    langage: "escpos",
    tickets: true,
    postes: ["bar"],
  };
  const bar = await terrain.appareilAppaire("Tablette du bar", TABLETTE);
  await bar.goto("/");
  await seConnecter(bar, "carine");
  await bar.getByText("1 bon attend").waitFor();
  // From here on the tablet knows that ticket, and has a printer.
  await bar.addInitScript(hote.script);
  // Takes effect at the reload below, like the other init scripts. With `bonsAuto` set, the slip
  // of table 7 comes out without a press on the tablet.
  await bar.addInitScript(
    (materiel) => localStorage.setItem("mavek_materiel", materiel),
    JSON.stringify({ imprimantes: [imprimante], bonsAuto: true }),
  );
  await ecouter(bar);
  await bar.reload();
  await seConnecter(bar, "carine");
  await bar.getByText("1 bon attend").waitFor();
  // Signing in tells how many tickets wait; the tickets themselves appear once the shift is taken.
  expect(await bon(bar, "1").count()).toBe(0);
  await bouton(bar, "Prendre mon service").tap();
  await bon(bar, "1").waitFor();
  // Whatever has sounded up to here is set aside, so that the next ticket is measured alone.
  const avant = await sons(bar);

  const salle = await terrain.entrer("idriss", TELEPHONE);
  await salle
    .getByRole("region", { name: "Salle" })
    .getByRole("button", { name: /^Table 7/ })
    .tap();
  await salle.getByRole("tab", { name: /^Boissons/ }).tap();
  const biere = salle.locator("[data-index]").getByRole("button", { name: /Bière/ });
  await biere.tap();
  await biere.tap();
  await bouton(salle, /^Commande · 2 articles/).tap();
  await presserVu(bouton(salle, /^Envoyer en préparation/));

  // Heard once and printed once; the ticket that was there before is not.
  await bon(bar, "7").getByText("Nouveau").waitFor();
  // One sound for the ticket, not one for each of its two beers.
  expect(await sons(bar)).toBe(avant + 1);
  const [fiche = []] = await papier.attendre(1);
  expect(JSON.stringify(fiche)).toMatch(/BON BAR.*Table 7.*Idriss Bello.*2 × Bi/s);

  // Wet hands press everything twice.
  const avancer = bon(bar, "7").getByRole("button").last();
  // Measured once, because the taps go to a fixed point and not to a button: after the first one
  // has begun the ticket, the next two land on whatever stands there by then.
  const boite = await avancer.boundingBox();
  for (const _ of [1, 2, 3]) {
    await bar.touchscreen.tap((boite?.x ?? 0) + 60, (boite?.y ?? 0) + 20);
    await bar.waitForTimeout(150);
  }
  await bouton(bar, "Prêt à servir").waitFor();
  // Leaves time for an unwanted second step to show before the state is read.
  await bar.waitForTimeout(800);
  expect(await bon(bar, "7").innerText()).toContain("En préparation");
  await bouton(salle, "Suivi").tap();
  const suivi = salle.getByRole("dialog", { name: "Préparation · Table 7" });
  await expect
    .poll(() => suivi.innerText())
    .toMatch(/Bar.*En préparation.*En service à ce poste : Carine Fotso/s);
  await suivi.getByRole("button", { name: "Fermer" }).tap();
  await bon(bar, "7").getByRole("button", { name: "Prêt à servir" }).tap();
  await salle.getByText("Prêt à servir · Table 7").waitFor();
  await salle.getByText("2 Bière blonde 65 cl").first().waitFor();
  const prets = bar.getByRole("region", { name: "Prêts, en attente du serveur" });
  await expect.poll(() => prets.innerText()).toMatch(/7.*2 Bière.*Idriss Bello/s);

  await bouton(salle, "Marquer servi").tap();
  await prets.waitFor({ state: "detached" });

  await bouton(bar, "Clôturer mon service").tap();
  const fin = bar.getByRole("dialog");
  // 2 beers at 1 200 F make 2 400 F. The ticket left to prepare is that of table 1, which was not
  // begun.
  await expect
    .poll(() => fin.innerText())
    .toMatch(/ARTICLES PRÉPARÉS\s+2\s.*2 400 F.*1 bon reste à préparer/s);
  await fin.getByRole("textbox").fill("Plus de glace");
  await fin.getByRole("button", { name: "Clôturer et imprimer" }).tap();
  // The dots within the amount accept any kind of space, an ordinary one or a no-break one.
  await bar.getByText(/Service clôturé à \d\d:\d\d.: 2 articles préparés, 2.400.F\./).waitFor();
  const [, bilan = []] = await papier.attendre(2);
  expect(JSON.stringify(bilan)).toMatch(/SERVICE DU BAR.*Carine Fotso.*2 × Bi.*Plus de glace/s);
  await bouton(bar, "Imprimer le récap").tap();
  // The third paper, after the slip and the shift report. Its total adds the juice of table 1: 2
  // 400 + 1 200 = 3 600 F, all of it still waiting to be paid.
  const recap = JSON.stringify((await papier.attendre(3))[2]);
  expect(recap).toMatch(/RÉCAP BAR.*VENTES.*2 x Bi.*2.400.F.*Total.*3.600.F.*En attente.*3.600.F/s);
  await hote.arreter();
});

test("two tablets of one station, one of them cut off for a while, lose no ticket and begin none twice", async () => {
  const ouvrir = async (membre: string) => {
    const page = await terrain.appareilAppaire(`Bar de ${membre}`, TABLETTE);
    // Has to come before `goto`, or the counter would be missing from the page that is loaded.
    await ecouter(page);
    await page.goto("/");
    await seConnecter(page, membre);
    await allerAuBar(page);
    return page;
  };
  const joel = await ouvrir("joel");
  const awa = await ouvrir("awa");
  // Connected first, so that what follows is a loss of the network and not a page that has yet to
  // start.
  await awa.getByText("En direct").waitFor();
  await awa.context().setOffline(true);
  const debut = etats().length;
  envoyer("3", [["Eau minérale", 2]]);
  const annulee = envoyer("4", [["Soda 33 cl", 1]]);
  await bon(joel, "4").waitFor();
  await bon(joel, "3").getByRole("button", { name: "Commencer" }).tap();
  await expect.poll(() => etats().length).toBe(debut + 1);

  await awa.context().setOffline(false);
  await bon(awa, "3")
    .getByText(/commencé à .* Joël Etoundi/)
    .waitFor();
  expect(await bon(awa, "3").getByRole("button", { name: "Commencer" }).count()).toBe(0);
  // The counter began at zero with this page, which has heard of tickets 3 and 4 since the network
  // came back.
  expect(await sons(awa)).toBeGreaterThan(0);

  // Both press at the same moment: one state. By the key, as it stands where one of them has just pressed.
  await Promise.all(
    [joel, awa].map((page) => bon(page, "3").getByRole("button", { name: "Prêt à servir" }).press("Enter")),
  );
  for (const page of [joel, awa])
    await page
      .getByRole("region", { name: "Prêts, en attente du serveur" })
      .getByText("2 Eau minérale")
      .waitFor();
  // One state for begun and one for ready, though both tablets pressed `Prêt à servir`.
  await expect.poll(() => etats().length).toBe(debut + 2);

  // What is called off leaves the screens, and says so.
  const [ligne] = terrain.recus<Ligne>("ligne").filter(({ commandeId }) => commandeId === annulee);
  // The order had a single article, so calling off its line leaves nothing to prepare: the ticket
  // shows the notice, then goes.
  terrain.operations().ecrire([
    {
      _id: "annulation:essai",
      type: "annulation",
      ligneId: ligne?._id,
      commandeId: annulee,
      creeLe: terrain.serveur.plateforme.heure(),
      appareil: "Caisse",
      motif: "",
      parId: "",
    },
  ] as never[]);
  await joel.getByText("Annulé, ne pas préparer").waitFor();
  await bon(joel, "4").waitFor({ state: "detached" });
});

test("a screen on duty stays awake through a quiet hour; others lock, and strangers are sent home", async () => {
  const page = await terrain.appareilAppaire("Bar tranquille", TABLETTE);
  // Installed before the page loads, so that the timers of the app start on this clock.
  await page.clock.install();
  await page.goto("/");
  await seConnecter(page, "carine");
  await bouton(page, "Prendre mon service").tap();
  await bouton(page, "Clôturer mon service").waitFor();
  // Far beyond the five minutes that lock the page further down. The order sent next must reach a
  // screen that is still open.
  await page.clock.fastForward("01:00:00");
  envoyer("9", [["Bière blonde 65 cl", 1]]);
  await bon(page, "9").waitFor();
  await bouton(page, "Clôturer mon service").tap();
  // Exact, as `Clôturer et imprimer` begins with the same word.
  await page.getByRole("dialog").getByRole("button", { name: "Clôturer", exact: true }).tap();
  await page.getByText("Bonjour Carine").waitFor();
  // With the shift closed, the same page locks after five idle minutes like the others.
  await page.clock.fastForward("05:01");
  await page.getByText("Qui prend le service ?").waitFor();

  await page.clock.fastForward("00:01");
  await seConnecter(page, "idriss");
  // A waiter who asks for the station by its address lands on the floor plan.
  await allerAuBar(page);
  await page.getByRole("heading", { name: "Plan de salle" }).waitFor();
});

test.each<{ ecran: string; theme: string; table: string; options: BrowserContextOptions }>([
  { ecran: "tablet", theme: "clair", table: "11", options: TABLETTE },
  { ecran: "phone", theme: "sombre", table: "12", options: TELEPHONE },
])("a station on a $ecran is accessible and holds in its width", async ({ theme, table, options }) => {
  // Sent before the page opens, so that the station is checked with something to prepare.
  envoyer(table, [["Bière blonde 65 cl", 3]]);
  const page = await terrain.entrer("carine", { ...options, theme });
  const verifier = () => verifierVue(page);
  await bouton(page, "Prendre mon service").waitFor();
  await verifier();
  await bouton(page, "Prendre mon service").tap();
  await bon(page, table).waitFor();
  await verifier();
  for (const onglet of ["Historique", "Récap du jour", "Stock"]) {
    await page.getByRole("tab", { name: onglet }).tap();
    await verifier();
  }
  const cloturer = bouton(page, "Clôturer mon service");
  // Where the button is not in view, the same action is reached through `autreAction`.
  if (await cloturer.isVisible()) await cloturer.tap();
  else await autreAction(page, "Clôturer mon service");
  await page.getByRole("dialog").waitFor();
  await verifier();
  await page.getByRole("dialog").getByRole("button", { name: "Clôturer", exact: true }).tap();
});
