/*
 * Builds a quote of sixty lines on a screen of phone size, then times a search, the adding of an
 * article and the keys of a quantity. The lines are entered at full speed, since the slowdown is
 * switched on once they are there. Each search leaves its word in the field, and the Enter that
 * follows adds from it, so the two steps go in pairs.
 */
import { ecrireDans, jusquaAffichage, jusquaImage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const LIGNES = 60;
const ARTICLE = '[role="dialog"] input[type="search"]';
const QUANTITES = '[role="dialog"] li input[inputmode="decimal"]';
const LISTE = `document.querySelectorAll('${QUANTITES}')`;
/**
 * Enter is sent by a script inside the page, because jusquaAffichage takes its action as text to
 * run there.
 */
const ENTREE = `document.querySelector('${ARTICLE}').dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true, cancelable: true }))`;

/** A long quote on a phone, from a catalogue of 20,000 articles. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/devis", "Aïcha");
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByRole("button", { name: "Nouveau devis" }).first().click();
  await page.locator(ARTICLE).waitFor();
  await page.waitForTimeout(1_000);
  for (let rang = 0; rang < LIGNES; rang++) {
    await page.locator(ARTICLE).fill(`Fourniture ${rang}`);
    await page.locator(ARTICLE).press("Enter");
  }
  await ralentir(page);
  const chercher: number[] = [];
  const ajouter: number[] = [];
  // Written in lower case because the section's text is lowered before the comparison. That text
  // does not include what a field contains, so the typed word cannot satisfy the condition by
  // itself.
  for (const mot of ["ndol", "eru", "bissa", "caf", "taro"]) {
    chercher.push(
      await jusquaAffichage(
        page,
        ecrireDans(ARTICLE, mot),
        `document.querySelector('${ARTICLE}').closest("section").innerText.toLowerCase().includes("${mot}")`,
      ),
    );
    // Counted again before each addition: with 60 quantities on the page, the wait ends once there
    // are 61.
    const avant = (await page.evaluate(`${LISTE}.length`)) as number;
    ajouter.push(await jusquaAffichage(page, ENTREE, `${LISTE}.length > ${avant}`));
  }
  const taper: number[] = [];
  // Each text differs from the one before, so no write leaves the field unchanged.
  for (const texte of ["1", "12", "120", "12", "1"])
    taper.push(await jusquaImage(page, ecrireDans(QUANTITES, texte)));
  await page.close();
  return [
    {
      quoi: "Quote of 60 lines, CPU ÷ 4: search an article",
      valeur: mediane(chercher),
      unite: "ms",
      auPlus: 300,
    },
    { quoi: "Quote of 60 lines, CPU ÷ 4: add it", valeur: mediane(ajouter), unite: "ms", auPlus: 300 },
    {
      quoi: "Quote of 60 lines, CPU ÷ 4: a key in a quantity",
      valeur: mediane(taper),
      unite: "ms",
      auPlus: 100,
    },
  ];
};
export default mesurer;
