/*
 * Opens the stock screen six times from the administration, then types five searches in it on a
 * slowed page. The first opening is reported apart from the five that follow, since it alone pays
 * for what is loaded once.
 */
import { ecrireDans, jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const RECHERCHE = 'main input[type="search"]';
/**
 * Looks at the second row. While there are fewer than two rows the ?. gives undefined, so the wait
 * simply goes on.
 */
const ligneAvec = (mot: string) =>
  `document.querySelectorAll("main tr[data-index]")[1]?.innerText.includes(${JSON.stringify(mot)})`;

/** The stock of 20,000 articles, as its owner looks at it. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/admin?onglet=materiel", "Aïcha");
  const ouvrir: number[] = [];
  for (let essai = 0; essai < 6; essai++) {
    // Leaves the stock so that its rows are gone before the next opening.
    await page.evaluate(`location.hash = "#/admin?onglet=materiel"`);
    await page.waitForTimeout(2_000);
    ouvrir.push(await jusquaAffichage(page, `location.hash = "#/stock"`, ligneAvec("F")));
    await page.waitForTimeout(1_000);
  }
  await ralentir(page);
  const chercher: number[] = [];
  for (const mot of ["Ndolé", "Eru", "Bissap", "Café", "Taro"]) {
    // Typed in small letters but awaited as the articles are written: "ndolé" has to bring "Ndolé"
    // to the second row.
    chercher.push(await jusquaAffichage(page, ecrireDans(RECHERCHE, mot.toLowerCase()), ligneAvec(mot)));
    await page.waitForTimeout(500);
  }
  await page.close();
  return [
    { quoi: "Stock: first opened, 20,000 articles", valeur: ouvrir[0] ?? 0, unite: "ms" },
    { quoi: "Stock: opened again", valeur: mediane(ouvrir.slice(1)), unite: "ms", auPlus: 300 },
    { quoi: "Stock, CPU ÷ 4: search", valeur: mediane(chercher), unite: "ms", auPlus: 300 },
  ];
};
export default mesurer;
