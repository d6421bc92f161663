/*
 * Fills a salon's agenda and times three presses with the processor slowed: to the next day, back
 * to the crowded one, and on an appointment. The data is prepared through the measures' own page,
 * in a tab closed before the agenda opens. A round has to end on the crowded day with its dialog
 * dismissed, because the next round starts from there.
 */
import { DIALOGUE, jusquaAffichage, ouvrirEcran, ralentir } from "./gestes";
import { type MesureNavigateur, mediane } from "./mesure";
import type { Atelier } from "./page";

declare const atelier: Atelier;

const ESSAIS = 5;
/**
 * The space after the number matters: without it, 30 would also match 300 to 309.
 */
const cliente = (rang: number) =>
  `[...document.querySelectorAll("main button")].find((b) => b.textContent.includes("Cliente ${rang} "))`;
const changerJour = (sens: string) => `document.querySelector('[aria-label="Jour ${sens}"]').click()`;

/** A salon on a day with 400 appointments, among 12,000. */
const mesurer: MesureNavigateur = async ({ contexte, adresse, adressePage }) => {
  const preparation = await contexte.newPage();
  await preparation.goto(adressePage);
  await preparation.evaluate(() => atelier.ouvrirSalon());
  await preparation.close();

  const page = await ouvrirEcran(contexte, adresse, "/agenda", "Aïcha");
  await page.getByRole("button", { name: /Cliente 399/ }).waitFor({ state: "attached" });
  await ralentir(page);
  const ouvrir: number[] = [];
  const avancer: number[] = [];
  const toucher: number[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) {
    // Cliente 399 tells the two days apart: its absence means that the next day shows, its return
    // that the crowded one is back.
    avancer.push(await jusquaAffichage(page, changerJour("suivant"), `!${cliente(399)}`));
    await page.waitForTimeout(800);
    ouvrir.push(await jusquaAffichage(page, changerJour("précédent"), cliente(399)));
    await page.waitForTimeout(800);
    // Rounds 0 to 4 press appointments 30 to 34, so none is opened twice.
    toucher.push(await jusquaAffichage(page, `${cliente(30 + essai)}.click()`, DIALOGUE));
    await page.keyboard.press("Escape");
    await page.waitForTimeout(800);
  }
  await page.close();
  return [
    { quoi: "Agenda, CPU ÷ 4: a day of 400 appointments", valeur: mediane(ouvrir), unite: "ms", auPlus: 300 },
    { quoi: "Agenda, CPU ÷ 4: the next day, 200", valeur: mediane(avancer), unite: "ms", auPlus: 300 },
    { quoi: "Agenda, CPU ÷ 4: an appointment opened", valeur: mediane(toucher), unite: "ms", auPlus: 200 },
  ];
};
export default mesurer;
