import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { ECRANS } from "@/app/start/TableRoutes";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { grouper } from "@/core/data/listes";
import { fautesThemes } from "./outils/accessibilite";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { adresse, aEcran, ouvrirEcran } from "./outils/ecrans";
import { TELEPHONE } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** The first sector whose owner may open a path. */
function secteurDe(chemin: string): string {
  const secteur = SECTEURS.find((un) => aEcran(un, chemin));
  if (!secteur) throw new Error(`${chemin}: no sector opens it.`);
  return secteur.nom;
}

const parSecteur = grouper(Object.keys(ECRANS), secteurDe);

/** Read with their period and key figures, or group by group, each under a heading that is part of the list. */
const AUTREMENT = ["/comptabilite", "/rapports, Bar et cuisine", "/achats, Commandes"];

/** How far down the first row of a list stands that is what one came for: no other card comes before its own. */
const debutListe = (page: Page): Promise<number> =>
  page.evaluate(() => {
    const rangee = document.querySelector('main tr[data-index="0"]');
    const carte = [...document.querySelectorAll("main .carte")].find(
      (une) => !une.closest(".bandeau-chiffres"),
    );
    return rangee && carte?.contains(rangee) ? rangee.getBoundingClientRect().top / innerHeight : 0;
  });

/** Each screen of the route table with its tabs, on the data of a trade that has it. */
describe.each([
  { ecran: "computer", options: { viewport: { width: 1366, height: 768 } }, part: 0.4 },
  { ecran: "phone", options: TELEPHONE, part: 0.35 },
])("on a $ecran", ({ options, part }) => {
  test.concurrent.each([...parSecteur])(
    "everybody can read the screens of %s, in both themes",
    async (secteur, chemins) => {
      const { page, erreurs } = await essayer(terrain, secteur, options);
      await ouvrirSession(page);
      const fautes: string[] = [];
      const regarder = async (vue: string) => {
        fautes.push(...(await fautesThemes(page)).map((faute) => `${vue}: ${faute}`));
        const debut = await debutListe(page);
        if (debut > part && !AUTREMENT.some((debutNom) => vue.startsWith(debutNom)))
          fautes.push(`${vue}: the first row stands at ${Math.round(100 * debut)} % of the height`);
      };
      for (const chemin of chemins) {
        await ouvrirEcran(page, adresse(chemin));
        await regarder(chemin);
        const onglets = page.getByRole("main").getByRole("tab");
        for (let rang = 1; rang < (await onglets.count()); rang++) {
          await onglets.nth(rang).click();
          await regarder(`${chemin}, ${await onglets.nth(rang).innerText()}`);
        }
      }
      expect([...fautes, ...erreurs]).toEqual([]);
    },
  );
});
