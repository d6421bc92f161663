/*
 * Goes through the reports, the dashboard and the closing report of the running application, and
 * times each change of view until its content stands. Actions and expectations are pieces of
 * script kept as strings, which jusquaAffichage gets together with the page. The inner function
 * mesures files every duration under a name, and each name becomes one reported line. Between two
 * timed steps the page is brought back, untimed, to a place where the awaited content is absent.
 */
import { bouton, jusquaAffichage, ouvrirEcran } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

/**
 * The name is pasted between double quotes into the script, so it must not contain any itself.
 */
const onglet = (nom: string) =>
  `[...document.querySelectorAll('main [role="tab"]')].find((o) => o.innerText.startsWith("${nom}")).click()`;
const titreCarte = (debut: string) =>
  `[...document.querySelectorAll("main h2")].some((titre) => titre.innerText.startsWith("${debut}"))`;

/** What each tab shows only once its figures stand. */
const ONGLETS = [
  ["Vigilance", titreCarte("Ce qui mérite votre attention")],
  ["Bar et cuisine", titreCarte("Production du bar")],
  ["Caisses", `document.querySelector("main dl")`],
  ["Trésorerie", titreCarte("Encaissements de la journée")],
  ["Tickets", `document.querySelector("main tr[data-index] .chiffres")`],
  ["Rapports Z", titreCarte("Rapports Z")],
  ["Journée", titreCarte("Chiffre d'affaires")],
] as const;

/** The reports of a busy month, as the owner goes through them. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/rapports", "Aïcha");
  // Moves off the day first shown before anything is timed.
  await page.getByRole("button", { name: "Jour précédent" }).click();
  // A Map keeps the order in which names first came, so the report follows the walk: the seven
  // tabs, then the closing, the dashboard and the rest.
  const durees = new Map<string, number[]>();
  const mesures = async (nom: string, agir: string, attendu: string) => {
    const duree = await jusquaAffichage(page, agir, attendu);
    durees.set(nom, [...(durees.get(nom) ?? []), duree]);
    // Lets work that the view left behind finish, so it doesn't weigh on the next measure.
    await page.waitForTimeout(400);
  };
  // Going round all the tabs means that each one is left before it is opened again: after Journée,
  // the next round starts at Vigilance. That gives six times for each tab.
  for (let essai = 0; essai < 6; essai++)
    for (const [nom, attendu] of ONGLETS) await mesures(nom, onglet(nom), attendu);
  // The rounds ended on Journée, and the button pressed below is looked for in this tab.
  await page.evaluate(onglet("Rapports Z"));
  for (let essai = 0; essai < 4; essai++) {
    await mesures(
      "closing the day",
      `${bouton("Clôturer la journée")}.click()`,
      `document.querySelector('[role="dialog"] dl')`,
    );
    // The dialog has to be gone before the next round, or its dl would be found at once and the
    // time would mean nothing.
    await page.keyboard.press("Escape");
    await page.waitForTimeout(300);
  }
  const tableau = `document.querySelector('main [aria-label="Chiffres de la période"]')`;
  for (let essai = 0; essai < 4; essai++) {
    await mesures("dashboard", `location.hash = "#/tableau"`, tableau);
    // No fixed text tells that the period has changed, so the header is read beforehand and the
    // measure ends when it reads otherwise. JSON.stringify makes the text a valid literal inside
    // the script, whatever quotes it holds.
    const semaine = await page.evaluate<string>(`document.querySelector("main header p").innerText`);
    await mesures(
      "a month on the dashboard",
      `${bouton("30 jours")}.click()`,
      `document.querySelector("main header p").innerText !== ${JSON.stringify(semaine)}`,
    );
    await mesures(
      "a day to close",
      `location.hash = "#/comptabilite?onglet=journees"`,
      titreCarte("Stock de la journée"),
    );
    // Back to the reports without timing, so that the next round enters the dashboard from
    // elsewhere.
    await page.evaluate(`location.hash = "#/rapports"`);
    await page.waitForTimeout(300);
  }
  const titre = (texte: string) => `document.querySelector("main h1").innerText === "${texte}"`;
  for (let essai = 0; essai < 4; essai++) {
    await mesures("closing report", `location.hash = "#/soiree"`, titre("Rapport de clôture"));
    // The month view is opened outside the measure; only the step to the month before it is timed.
    await page.evaluate(onglet("Mois"));
    await page.waitForTimeout(300);
    const mois = await page.evaluate<string>(`document.querySelector("main header p").innerText`);
    await mesures(
      "a month of it",
      `document.querySelector('[aria-label="Mois précédent"]').click()`,
      `document.querySelector("main header p").innerText !== ${JSON.stringify(mois)}`,
    );
    await page.evaluate(`location.hash = "#/rapports"`);
    await page.waitForTimeout(300);
  }
  await page.close();
  return [...durees].map(([nom, valeurs]) => ({
    quoi: `Reports: ${nom}`,
    valeur: mediane(valeurs),
    unite: "ms",
    auPlus: 300,
  }));
};
export default mesurer;
