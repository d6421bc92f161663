/*
 * Times the start of the application up to a person's first screen, on a year of documents at full
 * speed, then on a month with the processor slowed. Each opening takes a new page through the
 * choice of a profile and its code, then reads the longest freeze and the memory kept. Five
 * openings in a row give the medians. The data to open is chosen beforehand with atelier.relier,
 * and the month is put back at the end of the year's turn.
 */
import type { BrowserContext } from "playwright-core";
import { type Figure, type MesureNavigateur, mediane, PIN_MESURES } from "./mesure";
import type { Atelier } from "./page";

declare const atelier: Atelier;

const ESSAIS = 5;
/** Between two digits of a code that its person knows by heart. */
const FRAPPE_MS = 250;
const MEMBRE = "Chantal";

interface Ouverture {
  /**
   * Milliseconds from the request of the address until the member's button is visible.
   */
  profils: number;
  /** Until somebody can sell, without the time in which they type their code. */
  attente: number;
  /**
   * The longest task of the page's main thread in milliseconds, 0 when none was reported. Browsers
   * report a long task from 50 ms up.
   */
  gel: number;
  memoire: number;
}

/** From the address to the first screen of a person, as a morning begins. */
async function ouvrir(contexte: BrowserContext, adresse: string, lent: boolean): Promise<Ouverture> {
  const page = await contexte.newPage();
  const outils = await contexte.newCDPSession(page);
  if (lent) await outils.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  // Installed before the navigation, so that it runs ahead of the application's own scripts and
  // sees the tasks of the start.
  await page.addInitScript(`globalThis.gels = [];
    new PerformanceObserver((liste) => gels.push(...liste.getEntries().map(({ duration }) => duration)))
      .observe({ type: "longtask", buffered: true });`);
  const depart = Date.now();
  // Returns as soon as the response arrives, without waiting for the load event, so the wait for
  // the button decides the time.
  await page.goto(adresse, { waitUntil: "commit" });
  await page.getByRole("button", { name: MEMBRE }).waitFor();
  const profils = Date.now() - depart;
  await page.getByRole("button", { name: MEMBRE }).click();
  await page.getByText("Saisissez votre code personnel").waitFor();
  await page.keyboard.type(PIN_MESURES, { delay: FRAPPE_MS });
  const code = Date.now();
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Mon compte" }).waitFor({ timeout: 60_000 });
  // With profiles at 400 ms and the first screen 900 ms after Enter, this gives 1,300 ms: the
  // choice of the profile and the typing fall between the two spans.
  const attente = profils + Date.now() - code;
  // What follows the first screen would hold up the first press too.
  await page.waitForTimeout(1_500);
  const gel: number = await page.evaluate("Math.max(0, ...gels)");
  // Garbage is collected first so that the heap read next is what the application holds on to, not
  // what the start left behind.
  await outils.send("HeapProfiler.collectGarbage");
  await outils.send("HeapProfiler.collectGarbage");
  const { usedSize } = await outils.send("Runtime.getHeapUsage");
  await page.close();
  return { profils, attente, gel, memoire: usedSize / 1_000_000 };
}

async function mesurer(contexte: BrowserContext, adresse: string, lent = false): Promise<Ouverture> {
  const ouvertures: Ouverture[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) ouvertures.push(await ouvrir(contexte, adresse, lent));
  // The median is taken field by field, so the four figures may come from different openings.
  const milieu = (champ: keyof Ouverture) => mediane(ouvertures.map((ouverture) => ouverture[champ]));
  return {
    profils: milieu("profils"),
    attente: milieu("attente"),
    gel: milieu("gel"),
    memoire: milieu("memoire"),
  };
}

const ms = (quoi: string, valeur: number, auPlus: number): Figure => ({ quoi, valeur, unite: "ms", auPlus });

/** A PC that keeps a year, then a slow device with its month. */
const annee: MesureNavigateur = async ({ contexte, adresse, adressePage }) => {
  const preparation = await contexte.newPage();
  await preparation.goto(adressePage);
  await preparation.evaluate(() => atelier.relier("annee"));
  const an = await mesurer(contexte, adresse);
  // The files measured after this one share the same browser context and expect the month.
  await preparation.evaluate(() => atelier.relier("mesures"));
  await preparation.close();
  const mois = await mesurer(contexte, adresse, true);
  return [
    ms("A year, 400,000 documents: profiles shown", an.profils, 700),
    ms("A year: waiting until somebody can sell", an.attente, 2_000),
    ms("A year: longest freeze", an.gel, 100),
    { quoi: "A year: memory", valeur: an.memoire, unite: "MB", auPlus: 170 },
    ms("A month, CPU ÷ 4: profiles shown", mois.profils, 1_500),
    ms("A month, CPU ÷ 4: waiting until somebody can sell", mois.attente, 4_500),
  ];
};
export default annee;
