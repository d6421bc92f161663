/*
 * Gives tests the translation of a French text, and finds on a drawn page the texts left in
 * French, cut, or wider than the screen. The catalogues are read once, when the module loads, into
 * a map from which the sets of translations and of French texts are derived. `dans` looks a text
 * up in that map, while `fautesTextes` first measures inside the page, then sorts the results
 * here, where the sets are.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import type { Langue } from "@/core/i18n/traduire";
import { lireEspaces } from "../../scripts/catalogues";
import { fichiersSource } from "../../scripts/fichiers";
import { SOURCES } from "../../scripts/textesSource";
import { dessinee } from "./page";

/**
 * All the namespaces in one map: a key that two of them share keeps the translation read last.
 */
const traductions = new Map([...lireEspaces().values()].flatMap((textes) => [...textes]));

/** What a French text is on the screens of a language; a word after "¦" tells homonyms apart. */
export const dans = (langue: Langue, francais: string): string =>
  langue === "fr" ? francais : (traductions.get(francais)?.[langue] ?? francais);

/**
 * A word spelled alike in French and in the language is a proper translation there, not a
 * leftover.
 */
const propres = new Map(
  (["en", "es", "pt"] as const).map((langue) => [
    langue,
    new Set([...traductions.values()].map((t) => t[langue])),
  ]),
);

/** The demonstration's people, articles and notes are French in every language. */
const exemples = new Set(
  fichiersSource(join(SOURCES, "demo")).flatMap((fichier) =>
    Array.from(readFileSync(fichier, "utf8").matchAll(/"([^"\n]+)"/g), ([, texte = ""]) => texte),
  ),
);

/**
 * A key such as `mot¦sens` counts as `mot`, without the mark that tells homonyms apart.
 */
const francais = new Set([...traductions.keys()].map((cle) => cle.split("¦", 1)[0] ?? ""));

/** A single letter may be somebody's initial. */
const estReste = (texte: string, langue: Exclude<Langue, "fr">): boolean =>
  texte.length > 1 && francais.has(texte) && !propres.get(langue)?.has(texte) && !exemples.has(texte);

/** French texts, and labels without room enough. Names of people and things may be longer than their place. */
export async function fautesTextes(page: Page, langue: Exclude<Langue, "fr">): Promise<string[]> {
  await dessinee(page);
  const { largeur, textes, dits } = await page.evaluate(() => {
    const vus: { texte: string; coupe: boolean }[] = [];
    const marche = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let noeud = marche.nextNode(); noeud; noeud = marche.nextNode()) {
      const texte = noeud.textContent?.trim();
      const element = noeud.parentElement;
      if (!texte || !element?.checkVisibility({ visibilityProperty: true })) continue;
      // What explains a figure gives way to it, in French too.
      if (element.closest(".bandeau-chiffres [class*=truncate]")) continue;
      // A range measures the text itself, which may be wider than the element that holds it.
      const etendue = document.createRange();
      etendue.selectNodeContents(noeud);
      const { left, right, width } = etendue.getBoundingClientRect();
      let coupe = false;
      // Climbs until an ancestor cuts the text. It stops without a fault at a box that scrolls, is
      // clipped on purpose or is at most one pixel wide. A button counts even if it hides nothing,
      // and one pixel is tolerated: against an edge at 200, a text ending at 201.5 is cut, one at
      // 200.8 isn't.
      for (let boite: HTMLElement | null = element; boite && !coupe; boite = boite.parentElement) {
        const { overflowX, clip } = getComputedStyle(boite);
        if (clip !== "auto" || overflowX === "auto" || overflowX === "scroll" || boite.clientWidth <= 1)
          break;
        const bord = boite.getBoundingClientRect();
        if (overflowX === "hidden" || overflowX === "clip" || boite.tagName === "BUTTON")
          coupe = width > 1 && (right > bord.right + 1 || left < bord.left - 1);
      }
      vus.push({ texte, coupe });
    }
    const { scrollWidth, clientWidth } = document.documentElement;
    // These texts have no box to measure, so they are only checked for their language.
    const dits = ["aria-label", "placeholder", "title"].flatMap((nom) =>
      Array.from(document.querySelectorAll(`[${nom}]`), (element) => element.getAttribute(nom) ?? ""),
    );
    return { largeur: scrollWidth - clientWidth, textes: vus, dits };
  });
  const coupes = textes.filter(({ texte, coupe }) => coupe && propres.get(langue)?.has(texte));
  return [
    ...(largeur > 0 ? [`${largeur} px wider than the screen`] : []),
    ...new Set(coupes.map(({ texte }) => `cut: ${texte}`)),
    ...new Set(
      [...textes.map(({ texte }) => texte), ...dits]
        .filter((texte) => estReste(texte, langue))
        .map((texte) => `in French: ${texte}`),
    ),
  ];
}
