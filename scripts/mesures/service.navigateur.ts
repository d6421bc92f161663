/*
 * Takes orders at a free table and times two things: an article tapped until it is in the list,
 * and an order sent until the screen confirms it. Each round taps one article twice and sends the
 * pair, so the list must be empty again when the next round begins.
 */
import { bouton, jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const ESSAIS = 7;

/** A table of the restaurant, with the month's documents and 20,000 articles on the menu. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/salle");
  await page.getByRole("region").getByRole("button").filter({ hasText: "Libre" }).first().click();
  await page.getByPlaceholder("Rechercher un article").waitFor();
  // Slowed down only once the table is open, so that loading isn't drawn out.
  await ralentir(page);

  const toucher: number[] = [];
  const envoyer: number[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) {
    // The round's number picks the button, so each round taps another place on the menu.
    const carte = `document.querySelectorAll("main [data-index] button")[${essai}]`;
    // The line break closes the number: "À envoyer · 1" would otherwise also be found in "À
    // envoyer · 12".
    const listes = (n: number) => `document.body.innerText.includes("À envoyer · ${n}\\n")`;
    toucher.push(await jusquaAffichage(page, `${carte}.click()`, listes(1)));
    toucher.push(await jusquaAffichage(page, `${carte}.click()`, listes(2)));
    // The count covers the whole table and grows by two a round: 2, 4, 6, up to 14. An older
    // message therefore can't pass for the new one.
    const envoyes = `document.body.innerText.includes("${2 * (essai + 1)} articles envoyés")`;
    const agir = `${bouton("Envoyer en préparation")}.click()`;
    envoyer.push(await jusquaAffichage(page, agir, envoyes));
    await page.waitForTimeout(500);
  }
  await page.close();
  return [
    {
      quoi: "Table, CPU ÷ 4: article tapped, in the list",
      valeur: mediane(toucher),
      unite: "ms",
      auPlus: 100,
    },
    {
      quoi: "Table, CPU ÷ 4: order sent, on the bill",
      valeur: mediane(envoyer),
      unite: "ms",
      auPlus: 500,
    },
  ];
};
export default mesurer;
