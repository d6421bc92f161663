/*
 * Puts a tablet to sleep for five days with the application open, sells 200 times elsewhere
 * meanwhile, then closes the day on it and counts the tickets in the report. Sleep is imitated in
 * two parts: a script put in before the page loads replaces its clock, and the debugger then holds
 * the page still until that clock has reason to leap. The other sales are copies of the tablet's
 * own first sale, so that sale must have reached the server before the sleep begins. The server's
 * clock is moved by the same five days.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { RapportZ } from "@/core/data/documents/caisse";
import { CODES, garnirEpicerie } from "./outils/epicerie";
import { aller, bouton, fenetre } from "./outils/page";
import { ouvrirCaisse, scanner, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  garnirEpicerie(terrain);
});
afterEach(() => terrain?.fermer());

const JOUR = 86_400_000;
/** Sales of the others meanwhile. */
const AILLEURS = 200;

/** Lets the clock of the page leap once it has stood still, as that of a tablet does in a drawer. */
const preparerSommeil = (page: Page) =>
  page.addInitScript(() => {
    // Taken before Date is replaced below. Asking Date.now inside the new clock would make it call
    // itself without end.
    const vraie = Date.now.bind(Date);
    const globale = globalThis as unknown as { sommeil: number };
    let avance = 0;
    let vu = vraie();
    globale.sommeil = 0;
    const maintenant = () => {
      const instant = vraie();
      // A gap of more than 2,500 ms between two readings means the page stood still. The leap is
      // then added once and disarmed: 5 days add 432,000,000 ms, and later readings keep that
      // lead.
      if (globale.sommeil && instant - vu > 2_500) {
        avance += globale.sommeil;
        globale.sommeil = 0;
      }
      vu = instant;
      return instant + avance;
    };
    // A date made without arguments, and Date.now, follow the leaping clock; dates made from a
    // given value and the other members of Date pass through unchanged.
    globalThis.Date = new Proxy(Date, {
      construct: (date, args) => Reflect.construct(date, args.length ? args : [maintenant()]),
      get: (date, nom) => (nom === "now" ? maintenant : Reflect.get(date, nom)),
    });
  });

/**
 * The leap is armed first, as a paused page could no longer run the script that does it. What is
 * missed happens during the pause, and the 4 seconds of waiting exceed the 2.5 that the clock
 * takes for sleep.
 */
async function dormir(page: Page, jours: number, manquer: () => void) {
  const machine = await page.context().newCDPSession(page);
  await page.evaluate((ms) => Object.assign(globalThis, { sommeil: ms }), jours * JOUR);
  await machine.send("Debugger.enable");
  await machine.send("Debugger.pause");
  manquer();
  await new Promise((suite) => setTimeout(suite, 4_000));
  await machine.send("Debugger.resume");
  await machine.detach();
}

/** The same sale again and again, over some days, as another till would have made them. */
function vendreAilleurs(nombre: number, jours: number) {
  const [ticket] = terrain.recus<{ _id: string; commandeId: string }>("ticket");
  // The part after the colon, shared by the documents of one sale: those whose text contains it
  // are the ones to copy.
  const cle = ticket!.commandeId.split(":")[1]!;
  const vente = ["commande", "ligne", "paiement", "cloture", "ticket"].flatMap((type) =>
    terrain.recus<{ _id: string }>(type).filter((un) => JSON.stringify(un).includes(cle)),
  );
  for (let n = 0; n < nombre; n++) {
    // Spreads the sales evenly and strictly inside the period: 200 over 5 days come about 36
    // minutes apart.
    const creeLe = new Date(Date.now() + (jours * JOUR * (n + 1)) / (nombre + 1)).toISOString();
    terrain.operations().ecrire(
      vente.map(({ ...document }) => {
        // Replacing the key in the whole text renames the references along with the ids, so each
        // copy is a sale that holds together. The revision of the source is left out.
        const { _rev, ...copie } = JSON.parse(JSON.stringify(document).replaceAll(cle, `${cle}-${n}`));
        return {
          ...copie,
          _id: copie._id.includes(cle) ? copie._id : `${copie._id}-${n}`,
          creeLe,
          numero: `B-${n}`,
        };
      }),
    );
  }
}

test("a tablet that slept for days with the application open closes the day with all that was sold meanwhile", async () => {
  const page = await terrain.appareilAppaire("Tablette");
  await preparerSommeil(page);
  await page.goto("/");
  await seConnecter(page, "joel");
  await aller(page, "#/vente");
  await ouvrirCaisse(page, 10_000);
  await scanner(page, CODES.lait);
  await bouton(page, /^Encaisser/).click();
  await fenetre(page, "Encaissement")
    .getByRole("button", { name: /^Valider/ })
    .click();
  await page.getByRole("heading", { name: "Vente encaissée" }).waitFor();
  await expect.poll(() => terrain.recus("cloture")).toHaveLength(1);
  await page.getByText("Synchronisé", { exact: true }).waitFor();

  await dormir(page, 5, () => {
    vendreAilleurs(AILLEURS, 5);
    terrain.serveur.definirDecalage(5 * JOUR);
    // Slows the catching up, so that the closing is asked for while sales may still be on their
    // way.
    terrain.serveur.definirPannes({ lenteur: 1_500 });
  });
  // The touch that wakes it finds the session closed.
  await page.keyboard.press("Shift");
  await seConnecter(page, "joel");
  await aller(page, "#/rapports?onglet=z");
  await bouton(page, "Clôturer la journée").click();
  const cloturer = bouton(page, /^Clôturer et imprimer/);
  // The button has to wait for the missing sales. Pressed too early, it would make a report short
  // of the 201 tickets expected below.
  await expect.poll(() => cloturer.isEnabled(), { timeout: 60_000 }).toBe(true);
  await cloturer.click();
  await expect.poll(() => terrain.recus("rapport_z")).toHaveLength(1);
  const [rapport] = terrain.recus<RapportZ>("rapport_z");
  expect(rapport?.inclus.filter((id) => id.startsWith("ticket:"))).toHaveLength(1 + AILLEURS);
});
