/*
 * Walks through the screens of each trade in the demonstration and gathers what makes them hard to
 * read, as a list of sentences. `parcourir` opens the screens and their tabs and hands the page to
 * a search function. `lire` builds one that checks layout at several sizes, then themes and
 * buttons; `lireEn` builds one that checks the texts of a language. Faults are collected rather
 * than thrown, so one run reports them together, and a test passes when its list is empty.
 */
import "@/core/data/navigateurEssai";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { Langue } from "@/core/i18n/traduire";
import { fautesPlace, fautesThemes, montantsCoupes, textesCoupes } from "./outils/accessibilite";
import { essayer, ouvrirSession } from "./outils/demonstration";
import { adresse, ecransParSecteur, ouvrirEcran } from "./outils/ecrans";
import { fautesTextes } from "./outils/langue";
import { dessinee, TELEPHONE } from "./outils/page";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

/** How far down the first ticket or row stands that is what one came for: no other card comes before its own. */
const debutListe = (page: Page): Promise<number> =>
  page.evaluate(() => {
    // A ticket takes precedence over a table. The result is a share of the window's height: a top
    // at 450 px in a window of 900 gives 0.5.
    const bon = document.querySelector("main [data-bon]");
    if (bon) return bon.getBoundingClientRect().top / innerHeight;
    const rangee = document.querySelector('main tr[data-index="0"]');
    const carte = [...document.querySelectorAll("main .carte")].find(
      (une) => !une.closest(".bandeau-chiffres"),
    );
    // A row counts when it lies in the first card that isn't a band of figures. Otherwise the
    // result is 0, which no limit can find too low on the page.
    return rangee && carte?.contains(rangee) ? rangee.getBoundingClientRect().top / innerHeight : 0;
  });

/** What is found on each of these screens, and in their tabs. */
async function parcourir(
  page: Page,
  chemins: readonly string[],
  chercher: (page: Page) => Promise<string[]>,
): Promise<string[]> {
  const fautes: string[] = [];
  // Puts the screen, and the tab if there is one, before each fault, as the searches themselves
  // don't know where they are.
  const regarder = async (vue: string) =>
    fautes.push(...(await chercher(page)).map((faute) => `${vue}: ${faute}`));
  for (const chemin of chemins) {
    await ouvrirEcran(page, adresse(chemin));
    await regarder(chemin);
    const onglets = page.getByRole("main").getByRole("tab");
    // Starts at 1 because the view that opens with the screen has just been looked at. The tabs
    // are counted again at each turn, since a click may change them.
    for (let rang = 1; rang < (await onglets.count()); rang++) {
      await onglets.nth(rang).click();
      await regarder(`${chemin}, ${await onglets.nth(rang).innerText()}`);
    }
  }
  return fautes;
}

/** In pixels: whoever looks for something reads what they type. */
const RECHERCHE_MIN = 120;

/**
 * The function runs inside the browser, where the constants of this module don't exist, so the
 * minimum is handed over as an argument. Hidden fields are left out: their width would be 0.
 */
const recherchesEtroites = (page: Page): Promise<string[]> =>
  page.evaluate(
    (min) =>
      [...document.querySelectorAll<HTMLInputElement>('main input[type="search"]')]
        .filter((champ) => champ.checkVisibility() && champ.offsetWidth < min)
        .map(({ placeholder, offsetWidth }) => `"${placeholder}" is ${offsetWidth} px wide`),
    RECHERCHE_MIN,
  );

/** Buttons that all ask to be pressed first, or none of those that should, and names of values that aren't there. */
const fautesSoin = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const visibles = (selecteur: string) =>
      [...document.querySelectorAll<HTMLElement>(selecteur)].filter((un) => un.checkVisibility());
    // A throwaway element with the class tells what colour a main button has in the present theme,
    // written the way the browser writes the colours it is compared with.
    const temoin = document.body.appendChild(document.createElement("i"));
    temoin.className = "bouton-principal";
    const laiton = getComputedStyle(temoin).backgroundColor;
    temoin.remove();
    // At a station, the colour of a ticket's button tells what its state is.
    const principaux = visibles("main .bouton-principal:enabled:not([data-bon] *)").filter(
      (bouton) => getComputedStyle(bouton).backgroundColor === laiton,
    );
    // Takes in those that don't have the colour too. If there are some but none stands out, that
    // is a fault, unless the screen shows tickets. A screen without such buttons is fine.
    const enRetrait = visibles("main .bouton-principal:enabled");
    return [
      ...(enRetrait.length && !principaux.length && !document.querySelector("main [data-bon]")
        ? [`no main button stands out: ${enRetrait.map(({ textContent }) => textContent).join(", ")}`]
        : []),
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

interface Taille {
  width: number;
  height: number;
  /** Of the height, above which the first row of a list stands. */
  part: number;
}

/**
 * `part` is split off because the rest goes as it is to `setViewportSize`, which wants a width and
 * a height.
 */
async function fautesTaille(page: Page, { part, ...taille }: Taille): Promise<string[]> {
  await page.setViewportSize(taille);
  // Measuring before the page is drawn at its new size would give the positions of the old one.
  await dessinee(page);
  const debut = await debutListe(page);
  const fautes = [
    ...(await fautesPlace(page)),
    ...(await recherchesEtroites(page)),
    ...(await textesCoupes(page, "main")),
    ...(await montantsCoupes(page, "main")),
    ...(debut > part ? [`the first row stands at ${Math.round(100 * debut)} % of the height`] : []),
  ];
  return fautes.map((faute) => `${taille.width} × ${taille.height}: ${faute}`);
}

/** The last size is the one that most have. */
const lire = (tailles: readonly Taille[]) => async (page: Page) => {
  const fautes: string[] = [];
  for (const taille of tailles) fautes.push(...(await fautesTaille(page, taille)));
  // Themes and buttons are checked once, at the size that the loop leaves behind, which makes the
  // order of the sizes matter.
  return [...fautes, ...(await fautesThemes(page)), ...(await fautesSoin(page))];
};

/** On a phone and on a PC. */
const lireEn = (langue: Exclude<Langue, "fr">) => async (page: Page) => {
  const fautes: string[] = [];
  for (const taille of [{ width: 1366, height: 768 }, TELEPHONE.viewport]) {
    // The size changes without a reload, so both widths are read from the same opened screen.
    await page.setViewportSize(taille);
    fautes.push(
      ...(await fautesTextes(page, langue)).map((faute) => `${langue}, ${taille.width} px: ${faute}`),
    );
  }
  return fautes;
};

/** For all screens of a trade, on a slow machine that looks at several trades at once. */
const DUREE_MAX = 900_000;

// The trades run at the same time on one terrain, so the tests keep their page and errors in local
// variables.
describe.concurrent.each([...ecransParSecteur()])(
  "everybody can read the screens of %s",
  (secteur, chemins) => {
    test(
      "on a computer",
      async () => {
        const { page, erreurs } = await essayer(terrain, secteur);
        await ouvrirSession(page);
        // `part` is how far down the list may begin: at 768 px of height, 0.45 allows its first
        // row to stand at about 345 px.
        const tailles = [
          { width: 768, height: 1024, part: 0.45 },
          { width: 1024, height: 768, part: 0.48 },
          { width: 1440, height: 900, part: 0.45 },
          { width: 1366, height: 768, part: 0.45 },
        ];
        // Errors of the page join the faults in one list, so a failure prints both.
        expect([...(await parcourir(page, chemins, lire(tailles))), ...erreurs]).toEqual([]);
      },
      DUREE_MAX,
    );

    test(
      "on a phone, and in every language",
      async () => {
        const { page, erreurs } = await essayer(terrain, secteur, TELEPHONE);
        await ouvrirSession(page);
        const tailles = [
          { width: 360, height: 740, part: 0.43 },
          { width: 390, height: 844, part: 0.35 },
        ];
        const fautes = await parcourir(page, chemins, lire(tailles));
        for (const langue of ["en", "es", "pt"] as const) {
          // The address is loaded in full, which is why the session is opened again, this time by
          // the labels of the language.
          await page.goto(`/?langue=${langue}`);
          await ouvrirSession(page, undefined, langue);
          fautes.push(...(await parcourir(page, chemins, lireEn(langue))));
        }
        expect([...fautes, ...erreurs]).toEqual([]);
      },
      DUREE_MAX,
    );
  },
);
