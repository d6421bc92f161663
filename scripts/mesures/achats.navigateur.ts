/*
 * Times how long the suggested orders take to show, coming from another tab through the address's
 * hash. One visit at full speed comes before the slowdown; five rounds after it time the title and
 * the first suggestion in separate visits, and their medians are reported.
 */
import { jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const TITRE = `document.querySelector("main h1")?.innerText === "Achats"`;
const SUGGESTION = `document.querySelector("main tr[data-index] input[inputmode]")`;

/** What to order of 20,000 articles, as their owner looks it up. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/admin?onglet=materiel", "Aïcha");
  // Going back to the other tab first takes the awaited element off the screen; otherwise the
  // condition could hold before the change of address. The two seconds stay out of the time
  // returned.
  const ouvrir = async (attendu: string) => {
    await page.evaluate(`location.hash = "#/admin?onglet=materiel"`);
    await page.waitForTimeout(2_000);
    return jusquaAffichage(page, `location.hash = "#/achats?onglet=commandes"`, attendu);
  };
  const premier = await ouvrir(SUGGESTION);
  await ralentir(page);
  const titres: number[] = [];
  const suggestions: number[] = [];
  for (let essai = 0; essai < 5; essai++) {
    titres.push(await ouvrir(TITRE));
    suggestions.push(await ouvrir(SUGGESTION));
  }
  await page.close();
  return [
    { quoi: "What to order of 20,000 articles: first", valeur: premier, unite: "ms", auPlus: 500 },
    { quoi: "What to order, CPU ÷ 4: the screen", valeur: mediane(titres), unite: "ms" },
    {
      quoi: "What to order, CPU ÷ 4: its suggestions",
      valeur: mediane(suggestions),
      unite: "ms",
      auPlus: 500,
    },
  ];
};
export default mesurer;
