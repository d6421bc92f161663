import { afterEach, beforeEach, expect, test } from "vitest";
import type { Appareil } from "./outils/appareil.page";
import { type Flotte, ouvrirFlotte, type Poste } from "./outils/flotte";

declare const appareil: Appareil;

let flotte: Flotte;
// Each evening has a server of its own: a till that still receives the last one would be paid twice for it.
beforeEach(async () => {
  flotte = await ouvrirFlotte();
});
afterEach(() => flotte?.fermer());

const EQUIPE = ["mireille", "idriss", "joel"] as const;
const TOURS = 10;

const commencer = ({ page }: Poste, membre: string, graine: number) =>
  page.evaluate(([id, n]) => appareil.soiree.commencer(id, n), [`utilisateur:${membre}`, graine] as const);

/** Until every device holds the same documents. */
const accorder = (postes: readonly Poste[]) =>
  expect
    .poll(
      async () => {
        const contenus = await Promise.all(postes.map((poste) => poste.contenu()));
        return new Set(contenus.map((contenu) => JSON.stringify(contenu))).size;
      },
      { timeout: 40_000, interval: 300 },
    )
    .toBe(1);

test.each([1, 2])(
  "an evening of cut networks, merged bills and late orders ends with every franc paid once (%i)",
  async (graine) => {
    const postes = await Promise.all(EQUIPE.map((membre) => flotte.ajouter(`${membre} ${graine}`)));
    const [caisse] = postes as [Poste, ...Poste[]];
    for (const [rang, poste] of postes.entries())
      await commencer(poste, EQUIPE[rang] ?? "", 10 * graine + rang);

    for (let tour = 0; tour < TOURS; tour++) {
      // One of them is always out of touch, each in its turn.
      await Promise.all(
        postes.map((poste, rang) => (rang === tour % 3 ? poste.couperReseau() : poste.rendreReseau())),
      );
      for (let geste = 0; geste < 4; geste++)
        await Promise.all(
          postes.map((poste) =>
            poste.page.evaluate((encaisse) => appareil.soiree.agir(encaisse), poste === caisse),
          ),
        );
    }
    await Promise.all(postes.map((poste) => poste.rendreReseau()));
    await accorder(postes);

    // What is owed must be found again by a till that was switched off.
    await caisse.tuer();
    await commencer(caisse, EQUIPE[0], graine);
    await caisse.page.evaluate(() => appareil.soiree.solder());
    await accorder(postes);
    for (const { page } of postes) {
      const { vendu, encaisse, tickets, enCours } = await page.evaluate(() => appareil.soiree.chiffres());
      expect(vendu).toBeGreaterThan(100_000);
      expect({ encaisse, tickets, enCours }).toEqual({ encaisse: vendu, tickets: vendu, enCours: 0 });
    }
  },
);
