/*
 * Times the catalogue on a slowed processor: its opening, a search, then keys typed into the form
 * of a new article. Each of five rounds leaves for the other tab, reopens the list and searches
 * one word. The form comes last, since its dialog would cover the list, and is left unsaved when
 * the page closes.
 */
import { ecrireDans, jusquaAffichage, jusquaImage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const RECHERCHE = 'main input[type="search"]';
/**
 * Looks at the second row; with fewer than two rows the result is undefined, which counts as not
 * there yet. JSON.stringify quotes the word for the script.
 */
const ligneAvec = (mot: string) =>
  `document.querySelectorAll("main tr[data-index]")[1]?.innerText.includes(${JSON.stringify(mot)})`;

/** The catalogue of 20,000 articles, as its owner edits it. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/admin?onglet=materiel", "Aïcha");
  await ralentir(page);
  const ouvrir: number[] = [];
  const chercher: number[] = [];
  for (const mot of ["Ndolé", "Eru", "Bissap", "Café", "Taro"]) {
    await page.evaluate(`location.hash = "#/admin?onglet=materiel"`);
    await page.waitForTimeout(800);
    ouvrir.push(await jusquaAffichage(page, `location.hash = "#/admin?onglet=menu"`, ligneAvec("F")));
    await page.waitForTimeout(500);
    // The word is typed in lower case but awaited as the article spells it: "eru" is typed, "Eru"
    // must show in the row.
    chercher.push(await jusquaAffichage(page, ecrireDans(RECHERCHE, mot.toLowerCase()), ligneAvec(mot)));
  }

  await page.getByRole("button", { name: "Nouvel article" }).click();
  await page.getByRole("button", { name: "+ Cuisson" }).click();
  await page.waitForTimeout(1_000);
  const taper: number[] = [];
  // Two fields with six growing texts give twelve times. The file input is passed over because a
  // script cannot write text into it.
  for (const champ of ['form input:not([type="file"])', 'input[placeholder="Choix"]'])
    for (const texte of ["B", "Bi", "Bis", "Biss", "Bissa", "Bissap"])
      taper.push(await jusquaImage(page, ecrireDans(`[role="dialog"] ${champ}`, texte)));
  await page.close();
  return [
    {
      quoi: "Catalogue, CPU ÷ 4: first opened, 20,000 articles",
      valeur: ouvrir[0] ?? 0,
      unite: "ms",
      auPlus: 300,
    },
    {
      quoi: "Catalogue, CPU ÷ 4: opened again",
      valeur: mediane(ouvrir.slice(1)),
      unite: "ms",
      auPlus: 300,
    },
    {
      quoi: "Catalogue, CPU ÷ 4: search",
      valeur: mediane(chercher),
      unite: "ms",
      auPlus: 300,
    },
    {
      quoi: "Catalogue, CPU ÷ 4: a key in the form of an article",
      valeur: mediane(taper),
      unite: "ms",
      auPlus: 50,
    },
    {
      quoi: "Catalogue, CPU ÷ 4: the slowest key",
      valeur: Math.max(...taper),
      unite: "ms",
      auPlus: 100,
    },
  ];
};
export default mesurer;
