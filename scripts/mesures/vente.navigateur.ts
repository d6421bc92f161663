/*
 * Plays whole sales at the counter on a slowed page: searching, tapping, scanning, paying and
 * confirming. Another page first prepares the shop through atelier and is closed before the
 * counter opens. Each round of the sale leaves the cart empty for the next, since the expected
 * counts start again at one. Beside the times seen by the customer, a patched IndexedDB adds up
 * how long strict transactions take, to tell how much of the confirmation is disk work.
 */
import { bouton, DIALOGUE, ecrireDans, jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";
import type { Atelier } from "./page";

/**
 * Exists only in the page opened at adressePage: the function given to evaluate below runs there,
 * not in this process.
 */
declare const atelier: Atelier;

const ESSAIS = 7;

/**
 * compte(1) looks for "1 article" and compte(2) for "2 articles", each with the line break that
 * ends it, so "1 article" isn't found in "21 articles".
 */
const compte = (n: number) => `document.body.innerText.includes("${n} article${n > 1 ? "s" : ""}\\n")`;
const ecrire = (texte: string) => ecrireDans('main input[type="search"]', texte);
/**
 * Sends the code as a burst of keydown events on the body, one for each character and then Enter,
 * with no pause between them and no field in focus needed.
 */
const scanner = (code: string) =>
  `for (const key of [...${JSON.stringify(code)}, "Enter"]) document.body.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true }))`;

/** How long the page waits until writes that must outlive a power cut are on the disk, added up in `window.disque`. */
const CHRONOMETRER_DISQUE = `{
  const ouvrir = IDBDatabase.prototype.transaction;
  IDBDatabase.prototype.transaction = function (...options) {
    const transaction = ouvrir.apply(this, options);
    const debut = performance.now();
    if (transaction.durability === "strict")
      transaction.addEventListener("complete", () => { window.disque += performance.now() - debut; });
    return transaction;
  };
}`;

/** The counter of a shop with the month's documents and 20,000 articles on sale, 500 of them with a photo. */
const mesurer: MesureNavigateur = async ({ contexte, adresse, adressePage }) => {
  const preparation = await contexte.newPage();
  await preparation.goto(adressePage);
  await preparation.evaluate(() => atelier.ouvrirComptoir(500));
  await preparation.close();

  const page = await ouvrirEcran(contexte, adresse, "/vente");
  await page.getByText("Panier vide").waitFor();
  // The patch lives in this page's own objects, so a reload after this line would lose it. It must
  // also be in place before the sales whose writes it times.
  await page.evaluate(CHRONOMETRER_DISQUE);
  await ralentir(page);

  const temps = {
    toucher: [] as number[],
    scanner: [] as number[],
    chercher: [] as number[],
    encaisser: [] as number[],
    valider: [] as number[],
    disque: [] as number[],
  };
  // Only the first card is read: the search counts as shown when the best place holds the word.
  const carteAvec = (mot: string) =>
    `document.querySelector("main [data-index] button")?.innerText.includes(${JSON.stringify(mot)})`;
  for (const mot of ["Ndolé", "Eru", "Bissap", "Café", "Taro"]) {
    temps.chercher.push(await jusquaAffichage(page, ecrire(mot.toLowerCase()), carteAvec(mot)));
    // Empties the field outside the measure, so that every search starts from the full list.
    await page.evaluate(`{ ${ecrire("")} }`);
    await page.waitForTimeout(300);
  }
  for (let essai = 0; essai < ESSAIS; essai++) {
    const carte = `document.querySelectorAll("main [data-index] button")[${essai}]`;
    temps.toucher.push(await jusquaAffichage(page, `${carte}.click()`, compte(1)));
    // Codes follow the round: essai 3 scans "6000000000003", thirteen digits. The cart already
    // holds the tapped article, hence the expected count of two.
    temps.scanner.push(await jusquaAffichage(page, scanner(String(6_000_000_000_000 + essai)), compte(2)));
    // The dialog alone isn't enough: the button that confirms must be in it too, since the next
    // step presses it.
    temps.encaisser.push(
      await jusquaAffichage(
        page,
        `${bouton("Encaisser")}.click()`,
        `${DIALOGUE} && ${bouton("Valider", DIALOGUE)}`,
      ),
    );
    // From "Valider" to the first article of the next customer in the cart.
    await page.evaluate(`${bouton("Valider", DIALOGUE)}.focus()`);
    // Both are needed: the message shows that the sale went through, and the missing dialog that
    // the seller can go on.
    const fini = `!${DIALOGUE} && document.body.innerText.includes("Vente encaissée")`;
    // Set to zero in the same script as the click, so writes made before it don't count. The first
    // time, this also gives += a number to start from, as undefined would turn the sum into NaN.
    const valider = `window.disque = 0; ${bouton("Valider", DIALOGUE)}.click()`;
    temps.valider.push(await jusquaAffichage(page, valider, fini));
    // Holds the strict transactions completed up to this reading. Two that overlap are both
    // counted in full, so the sum can exceed the time that passed.
    temps.disque.push((await page.evaluate("window.disque")) as number);
    // Starts a new cart, without which compte(1) would not come in the next round.
    await page.getByRole("button", { name: "Vente suivante" }).click();
    await page.waitForTimeout(500);
  }
  await page.close();
  return [
    {
      quoi: "Counter, CPU ÷ 4: first search, 20,000 articles",
      valeur: temps.chercher[0] ?? 0,
      unite: "ms",
      auPlus: 500,
    },
    {
      quoi: "Counter, CPU ÷ 4: following searches",
      valeur: mediane(temps.chercher.slice(1)),
      unite: "ms",
      auPlus: 200,
    },
    {
      quoi: "Counter, CPU ÷ 4: article tapped, in the cart",
      valeur: mediane(temps.toucher),
      unite: "ms",
      auPlus: 100,
    },
    {
      quoi: "Counter, CPU ÷ 4: article scanned, in the cart",
      valeur: mediane(temps.scanner),
      unite: "ms",
      auPlus: 100,
    },
    {
      quoi: "Counter, CPU ÷ 4: first payment dialog",
      valeur: temps.encaisser[0] ?? 0,
      unite: "ms",
    },
    {
      quoi: "Counter, CPU ÷ 4: payment dialog open",
      valeur: mediane(temps.encaisser),
      unite: "ms",
      auPlus: 100,
    },
    {
      quoi: "Counter, CPU ÷ 4: next sale after « Valider »",
      valeur: mediane(temps.valider),
      unite: "ms",
      auPlus: 500,
    },
    {
      quoi: "Counter: of which writing safely to the disk",
      valeur: mediane(temps.disque),
      unite: "ms",
    },
  ];
};
export default mesurer;
