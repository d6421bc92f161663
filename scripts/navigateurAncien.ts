/** What the built application asks of a browser and Chromium 109, the last one of Windows 7 and 8, lacks. */

import type { Identifier } from "@mdn/browser-compat-data";
import donnees from "@mdn/browser-compat-data/forLegacyNode";
import postcss, { type ChildNode, type Declaration } from "postcss";
import { build, type Rolldown } from "vite";

const VERSION = 109;
/** Nothing is missed without them, or whoever calls them looks first whether they are there. */
const FACULTATIFS = new Set([
  "text-wrap",
  "font-family",
  "scrollbar-width",
  "overscroll-behavior",
  "startViewTransition",
  // Also a method that the PDF library gives its colours.
  "toHex",
]);

const manque = (fiche?: Identifier): boolean =>
  !!fiche?.__compat &&
  ![fiche.__compat.support.chrome ?? []]
    .flat()
    .some(
      ({ version_added: depuis, prefix, flags, alternative_name: autreNom }) =>
        !prefix && !flags && !autreNom && Number.parseInt(String(depuis).replace("≤", ""), 10) <= VERSION,
    );

const entrees = (fiches: Identifier = {}) => Object.entries(fiches) as [string, Identifier][];
const OBJETS = entrees({ ...donnees.api, ...donnees.javascript.builtins });
const NOMS = [...OBJETS, ...OBJETS.flatMap(([, objet]) => (manque(objet) ? [] : entrees(objet)))].map(
  ([nom, fiche]) => ({ nom: nom.replace("_static", ""), connu: !manque(fiche) }),
);
/** A call is told by its name alone: nothing is said of a name that some object already had. */
const CONNUS = new Set(NOMS.filter(({ connu }) => connu).map(({ nom }) => nom));
const MANQUANTS = new Set(NOMS.map(({ nom }) => nom).filter((nom) => !CONNUS.has(nom)));

/** Colours in the styles that scripts write. */
const COULEURS = entrees(donnees.css.types?.color)
  .filter(([nom, fiche]) => nom.length > 3 && manque(fiche))
  .map(([nom]) => nom);
/** A spread function, as in `...ic()`, isn't a member. */
const APPEL = new RegExp(`(?:(?<!\\.)\\.|\\bnew )(\\w+)\\(|(?<![\\w.-])(?:${COULEURS.join("|")})\\(`, "g");

/** The name of what is missing, and the line that asks for it. */
const fautesScript = (code: string): string[] =>
  [...code.matchAll(APPEL)].flatMap(({ 0: appel, 1: nom, index }) => {
    if (nom && (!MANQUANTS.has(nom) || FACULTATIFS.has(nom))) return [];
    const ligne = code.slice(code.lastIndexOf("\n", index) + 1).split("\n", 1)[0] ?? "";
    return `${nom ?? appel.replace("(", "")} in ${ligne.trim().slice(0, 160)}`;
  });

const TYPES = new Map(entrees(donnees.css.types).flatMap(([nom, type]) => [[nom, type], ...entrees(type)]));

function refusee({ prop, value }: Declaration): boolean {
  const propriete = donnees.css.properties?.[prop];
  return (
    !FACULTATIFS.has(prop) &&
    (manque(propriete) ||
      [...value.matchAll(/(?<![\w-])([a-z][\w-]*)(\(?)/g)].some(([, nom = "", fonction]) =>
        manque(fonction ? TYPES.get(nom) : propriete?.[nom]),
      ))
  );
}

/** The same property in words that it knows stands beside it. */
const remplacee = (declaration: Declaration): boolean =>
  !!declaration.parent?.some(
    (autre) =>
      autre.type === "decl" && autre.prop.replace("-webkit-", "") === declaration.prop && !refusee(autre),
  );

function fauteStyle(noeud: ChildNode): boolean {
  if (noeud.type === "decl") return refusee(noeud) && !remplacee(noeud);
  if (noeud.type === "atrule") return manque(donnees.css["at-rules"]?.[noeud.name]);
  return (
    noeud.type === "rule" &&
    [...noeud.selector.matchAll(/(?<!\\):([a-z][\w-]*)/g)].some(([, nom = ""]) =>
      manque(donnees.css.selectors?.[nom]),
    )
  );
}

function fautesStyle(css: string): string[] {
  const feuille = postcss.parse(css);
  feuille.walkAtRules("supports", (condition) => {
    condition.remove();
  });
  const fautes: string[] = [];
  feuille.walk((noeud) => {
    if (fauteStyle(noeud)) fautes.push(`${noeud.type === "decl" ? noeud.parent : noeud}`.slice(0, 200));
  });
  return fautes;
}

export async function verifierNavigateurAncien(): Promise<string[]> {
  // Short names that a minifier draws may be those of newer calls.
  const { output } = (await build({
    logLevel: "error",
    build: { write: false, minify: false, cssMinify: true },
  })) as Rolldown.RolldownOutput;
  return output.flatMap((fichier) => {
    const fautes =
      fichier.type === "chunk"
        ? fautesScript(fichier.code)
        : fichier.fileName.endsWith(".css")
          ? fautesStyle(String(fichier.source))
          : [];
    return fautes.map((faute) => `${fichier.fileName}: ${faute}`);
  });
}
