/*
 * Presses the first ticket of the kitchen screen and times the answer in two ways: until the press
 * is acknowledged, and until another ticket stands first. Both use the same press, once each in
 * every round, with a pause between them so that the first has time to settle.
 */
import { bouton, jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";

const ESSAIS = 7;

/** The kitchen on a busy evening, with the month's documents and 20,000 articles on the menu. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await ouvrirEcran(contexte, adresse, "/station/cuisine", "Fabrice");
  await page.getByRole("button", { name: "Prendre mon service" }).click();
  await page.getByRole("button", { name: "Prêt à servir" }).first().waitFor();
  await ralentir(page);

  const repondre: number[] = [];
  const avancer: number[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) {
    const carte = 'document.querySelector("[data-bon]")';
    // Notes in window.bon which ticket came first, then presses its button. carte is a piece of
    // script evaluated afresh each time, so after the press it may find another ticket, and
    // comparing the two tells that the list has moved on.
    const appuyer = `window.bon = ${carte}.dataset.bon; ${bouton("Prêt à servir", carte)}.click()`;
    // Either sign will do: a busy mark on the ticket, or the ticket already gone, which happens
    // when the work ends before the mark is seen.
    repondre.push(
      await jusquaAffichage(
        page,
        appuyer,
        `${carte}.querySelector("[aria-busy]") || ${carte}.dataset.bon !== window.bon`,
      ),
    );
    await page.waitForTimeout(1_500);
    avancer.push(await jusquaAffichage(page, appuyer, `${carte}.dataset.bon !== window.bon`));
    await page.waitForTimeout(1_500);
  }
  await page.close();
  return [
    {
      quoi: "Kitchen, CPU ÷ 4: ticket pressed, answered",
      valeur: mediane(repondre),
      unite: "ms",
      auPlus: 100,
    },
    {
      quoi: "Kitchen, CPU ÷ 4: ticket ready, on the screen",
      valeur: mediane(avancer),
      unite: "ms",
      auPlus: 300,
    },
  ];
};
export default mesurer;
