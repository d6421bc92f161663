import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import type { Langue } from "@/core/i18n/traduire";
import { fautesPlace, fautesThemes } from "./outils/accessibilite";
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

/**
 * The screens that each trade shows: a restaurant those that have the most tabs there, and of the others whoever has the
 * fewest so far takes the next. Few trades hold them all: each demonstration takes its time.
 */
const parSecteur = new Map([["Restauration et boissons", ["/stock", "/rapports"]]]);
const autres = CHEMINS.filter((chemin) => ![...parSecteur.values()].flat().includes(chemin))
  .map((chemin) => ({ chemin, noms: SECTEURS.filter((un) => aEcran(un, chemin)).map(({ nom }) => nom) }))
  .sort((a, b) => a.noms.length - b.noms.length);
for (const { chemin, noms } of autres) {
  const vus = (nom: string) => parSecteur.get(nom) ?? [];
  const [nom = noms[0]] = noms
    .filter((un) => parSecteur.has(un))
    .sort((a, b) => vus(a).length - vus(b).length);
  if (!nom) throw new Error(`${chemin}: no sector opens it.`);
  parSecteur.set(nom, [...vus(nom), chemin]);
}

/** What follows the size of the page is drawn a moment after it. */
async function changerTaille(page: Page, taille: { width: number; height: number }): Promise<void> {
  await page.setViewportSize(taille);
  await page.evaluate(
    () => new Promise((finir) => requestAnimationFrame(() => requestAnimationFrame(finir))),
  );
}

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

/** `part`: of the height, above which the first row of a list stands. The last size is the one that most have. */
const APPAREILS = [
  {
    appareil: "computer",
    options: {},
    tailles: [
      { width: 768, height: 1024, part: 0.35 },
      { width: 1024, height: 768, part: 0.45 },
      { width: 1440, height: 900, part: 0.45 },
      { width: 1366, height: 768, part: 0.4 },
    ],
  },
  {
    appareil: "phone",
    options: TELEPHONE,
    tailles: [
      { width: 360, height: 740, part: 0.4 },
      { width: 390, height: 844, part: 0.35 },
    ],
  },
];

test.concurrent.each(
  APPAREILS.flatMap((appareil) =>
    [...parSecteur].map(([secteur, chemins]) => ({ ...appareil, secteur, chemins })),
  ),
)(
  "everybody can read the screens of $secteur on a $appareil, in both themes",
  async ({ options, tailles, secteur, chemins }) => {
    const chercher = async (page: Page) => {
      const fautes: string[] = [];
      for (const { part, ...taille } of tailles) {
        await changerTaille(page, taille);
        const debut = await debutListe(page);
        const serrees = [
          ...(await fautesPlace(page)),
          ...(await recherchesEtroites(page)),
          ...(await chiffresCoupes(page)),
          ...(debut > part ? [`the first row stands at ${Math.round(100 * debut)} % of the height`] : []),
        ];
        fautes.push(...serrees.map((faute) => `${taille.width} × ${taille.height}: ${faute}`));
      }
      return [...fautes, ...(await fautesThemes(page)), ...(await fautesSoin(page))];
    };
    expect(await fautesEcrans(secteur, chemins, options, "fr", chercher)).toEqual([]);
  },
);

test.concurrent.each(
  (["en", "es", "pt"] as const).flatMap((langue) =>
    [...parSecteur].map(([secteur, chemins]) => ({ langue, secteur, chemins })),
  ),
)("the screens of $secteur have room for their texts in $langue", async ({ langue, secteur, chemins }) => {
  const chercher = async (page: Page) => {
    const fautes: string[] = [];
    for (const taille of [{ width: 1366, height: 768 }, TELEPHONE.viewport]) {
      await changerTaille(page, taille);
      fautes.push(...(await fautesTextes(page, langue)).map((faute) => `${taille.width} px: ${faute}`));
    }
    return fautes;
  };
  expect(await fautesEcrans(secteur, chemins, TELEPHONE, langue, chercher)).toEqual([]);
});
