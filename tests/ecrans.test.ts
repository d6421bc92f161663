import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { grouper } from "@/core/data/listes";
import type { Langue } from "@/core/i18n/traduire";
import { fautesThemes } from "./outils/accessibilite";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { adresse, aEcran, CHEMINS, ouvrirEcran } from "./outils/ecrans";
import { fautesTextes } from "./outils/langue";
import { TELEPHONE } from "./outils/page";
import { type OptionsAppareil, ouvrirTerrain, type Terrain } from "./outils/terrain";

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

const parSecteur = grouper(CHEMINS, secteurDe);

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
async function fautesEcrans(
  secteur: string,
  chemins: readonly string[],
  options: OptionsAppareil,
  langue: Langue,
  chercher: (page: Page, vue: string) => Promise<string[]>,
): Promise<string[]> {
  const { page, erreurs } = await essayer(terrain, secteur, options, langue);
  await ouvrirSession(page, undefined, langue);
  const fautes: string[] = [];
  const regarder = async (vue: string) =>
    fautes.push(...(await chercher(page, vue)).map((faute) => `${vue}: ${faute}`));
  for (const chemin of chemins) {
    await ouvrirEcran(page, adresse(chemin));
    await regarder(chemin);
    const onglets = page.getByRole("main").getByRole("tab");
    for (let rang = 1; rang < (await onglets.count()); rang++) {
      await onglets.nth(rang).click();
      await regarder(`${chemin}, ${await onglets.nth(rang).innerText()}`);
    }
  }
  return [...fautes, ...erreurs];
}

/** In pixels: whoever looks for something reads what they type. */
const RECHERCHE_MIN = 120;

const recherchesEtroites = (page: Page): Promise<string[]> =>
  page.evaluate(
    (min) =>
      [...document.querySelectorAll<HTMLInputElement>('main input[type="search"]')]
        .filter((champ) => champ.checkVisibility() && champ.offsetWidth < min)
        .map(({ placeholder, offsetWidth }) => `"${placeholder}" is ${offsetWidth} px wide`),
    RECHERCHE_MIN,
  );

/** Buttons that all ask to be pressed first, and names of values that aren't there. */
const fautesSoin = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const visibles = (selecteur: string) =>
      [...document.querySelectorAll<HTMLElement>(selecteur)].filter((un) => un.checkVisibility());
    const temoin = document.body.appendChild(document.createElement("i"));
    temoin.className = "bouton-principal";
    const laiton = getComputedStyle(temoin).backgroundColor;
    temoin.remove();
    // At a station, the colour of a ticket's button tells what its state is.
    const principaux = visibles("main .bouton-principal:enabled:not([data-bon] *)").filter(
      (bouton) => getComputedStyle(bouton).backgroundColor === laiton,
    );
    return [
      ...(principaux.length > 1
        ? [
            `${principaux.length} main buttons: ${principaux.map(({ textContent }) => textContent).join(", ")}`,
          ]
        : []),
      ...visibles("main dt + dd:empty").map(
        (vide) => `"${vide.previousElementSibling?.textContent}" of nothing`,
      ),
    ];
  });

/** Figures of a strip that run into the next one, or words of theirs that are cut. */
const chiffresCoupes = (page: Page): Promise<string[]> =>
  page.evaluate(() =>
    [...document.querySelectorAll("main .bandeau-chiffres > *")].flatMap((carte) => {
      const cadre = carte.getBoundingClientRect();
      const textes = document.createTreeWalker(carte, NodeFilter.SHOW_TEXT);
      const portee = document.createRange();
      while (textes.nextNode()) {
        portee.selectNodeContents(textes.currentNode);
        const { left, right, top, width } = portee.getBoundingClientRect();
        // What had no room whole stands below the strip, where nobody sees it.
        const vu = width > 2 && top < cadre.bottom;
        if (vu && (left < cadre.left - 1 || right > cadre.right + 1))
          return [`"${textes.currentNode.textContent}" is cut in the strip of figures`];
      }
      return [];
    }),
  );

const ECRANS = [
  { ecran: "computer", options: { viewport: { width: 1366, height: 768 } }, part: 0.4 },
  { ecran: "phone", options: TELEPHONE, part: 0.35 },
];
const GRAND = { ecran: "high screen", options: { viewport: { width: 1440, height: 900 } }, part: 0.45 };

describe.each([...ECRANS, GRAND])("on a $ecran", ({ options, part }) => {
  test.concurrent.each([...parSecteur])(
    "everybody can read the screens of %s, in both themes",
    async (secteur, chemins) => {
      const chercher = async (page: Page) => {
        const fautes = await fautesThemes(page);
        const debut = await debutListe(page);
        return [
          ...fautes,
          ...(await recherchesEtroites(page)),
          ...(await fautesSoin(page)),
          ...(await chiffresCoupes(page)),
          ...(debut > part ? [`the first row stands at ${Math.round(100 * debut)} % of the height`] : []),
        ];
      };
      expect(await fautesEcrans(secteur, chemins, options, "fr", chercher)).toEqual([]);
    },
  );
});

describe.each(ECRANS)("on a $ecran", ({ options }) => {
  test.concurrent.each(
    (["en", "es", "pt"] as const).flatMap((langue) =>
      [...parSecteur].map(([secteur, chemins]) => ({ langue, secteur, chemins })),
    ),
  )("the screens of $secteur have room for their texts in $langue", async ({ langue, secteur, chemins }) => {
    const chercher = (page: Page) => fautesTextes(page, langue);
    expect(await fautesEcrans(secteur, chemins, options, langue, chercher)).toEqual([]);
  });
});
