import { afterAll, beforeAll, expect, test } from "vitest";
import type { Appareil } from "./outils/appareil.page";
import { type Flotte, ouvrirFlotte } from "./outils/flotte";

declare const appareil: Appareil;

let flotte: Flotte;
beforeAll(async () => {
  flotte = await ouvrirFlotte();
});
afterAll(() => flotte?.fermer());

const EQUIPE = ["mireille", "idriss", "joel"];
const TOURS = 10;

test.each([1, 2])(
  "an evening of cut networks, merged bills and late orders ends with every franc paid once (%i)",
  async (graine) => {
    const postes = await Promise.all(EQUIPE.map((nom) => flotte.ajouter(`${nom} ${graine}`)));
    for (const [rang, { page }] of postes.entries())
      await page.evaluate(([id, n]) => appareil.soiree.commencer(id, n), [
        `utilisateur:${EQUIPE[rang]}`,
        10 * graine + rang,
      ] as const);

    for (let tour = 0; tour < TOURS; tour++) {
      // One of them is always out of touch, and each in its turn.
      await Promise.all(
        postes.map((poste, rang) => (rang === tour % 3 ? poste.couperReseau() : poste.rendreReseau())),
      );
      for (let geste = 0; geste < 4; geste++)
        await Promise.all(
          postes.map(({ page }, rang) => page.evaluate((caisse) => appareil.soiree.agir(caisse), rang === 0)),
        );
    }
    await Promise.all(postes.map((poste) => poste.rendreReseau()));
    const contenus = () => Promise.all(postes.map((poste) => poste.contenu()));
    const accorder = () =>
      expect
        .poll(async () => new Set((await contenus()).map((contenu) => JSON.stringify(contenu))).size, {
          timeout: 40_000,
          interval: 300,
        })
        .toBe(1);
    await accorder();
    await postes[0]?.page.evaluate(() => appareil.soiree.solder());
    await accorder();

    for (const { page } of postes) {
      const { vendu, encaisse, tickets, enCours } = await page.evaluate(() => appareil.soiree.chiffres());
      expect(vendu).toBeGreaterThan(100_000);
      expect({ encaisse, tickets, enCours }).toEqual({ encaisse: vendu, tickets: vendu, enCours: 0 });
    }
    await Promise.all(postes.map(({ contexte }) => contexte.close()));
  },
);
