/** The French texts of the code, which are the keys of their translations. */

import { readFileSync } from "node:fs";
import { join, relative } from "node:path";
import { type ESTree, parseSync, Visitor } from "vite";
import { importsDe } from "./etages.ts";
import { fichiersSource } from "./fichiers.ts";

export const SOURCES = join(import.meta.dirname, "../src");

/** Which arguments of a call are French texts. */
const APPELS: Record<string, number[]> = {
  traduire: [0],
  traduirePluriel: [1, 2],
  compterEntiers: [1, 2],
  ErreurApi: [2],
  enFrancais: [0],
};

/** The literals that an expression can give; a text that comes from elsewhere gives none. */
function litteraux(expression: ESTree.Node | undefined): string[] {
  switch (expression?.type) {
    case "Literal":
      return typeof expression.value === "string" ? [expression.value] : [];
    case "TemplateLiteral":
      return expression.expressions.length ? [] : [expression.quasis[0]?.value.cooked ?? ""];
    case "ConditionalExpression":
      return [...litteraux(expression.consequent), ...litteraux(expression.alternate)];
    case "LogicalExpression":
      return [...litteraux(expression.left), ...litteraux(expression.right)];
    default:
      return [];
  }
}

export interface TextesSource {
  /** Each text that is shown, with the line of its first use. */
  textes: Map<string, number>;
  /** The same of those that are stored filled with their values: they are recognised by a template when they are shown. */
  stockes: Map<string, number>;
  /** The two halves of each counted text. */
  pluriels: [singulier: string, pluriel: string][];
  /** Lines that translate what no literal gives: a text that a helper passes on, or that is filled already. */
  sansLitteral: number[];
}

export function lireTextes(nomFichier: string, source: string): TextesSource {
  const trouves: TextesSource = { textes: new Map(), stockes: new Map(), pluriels: [], sansLitteral: [] };
  const { program } = parseSync(nomFichier, source);
  const noter = ({ callee, arguments: valeurs, start }: ESTree.CallExpression | ESTree.NewExpression) => {
    if (callee.type !== "Identifier" || !Object.hasOwn(APPELS, callee.name)) return;
    const ligne = source.slice(0, start).split("\n").length;
    const parRang = (APPELS[callee.name] ?? []).map((rang) => litteraux(valeurs[rang]));
    for (const textes of parRang) {
      if (!textes.length) trouves.sansLitteral.push(ligne);
      for (const texte of textes) {
        const emplois =
          callee.name === "enFrancais" && texte.includes("{") ? trouves.stockes : trouves.textes;
        if (!emplois.has(texte)) emplois.set(texte, ligne);
      }
    }
    const [singuliers = [], pluriels] = parRang;
    pluriels?.forEach((pluriel, rang) => {
      trouves.pluriels.push([singuliers[rang] ?? singuliers[0] ?? "", pluriel]);
    });
  };
  new Visitor({ CallExpression: noter, NewExpression: noter }).visit(program);
  return trouves;
}

export const lireFichier = (fichier: string): TextesSource =>
  lireTextes(fichier, readFileSync(join(SOURCES, fichier), "utf8"));

/** Files of the application, by their path below `src/`. */
export const fichiersApplication = (): string[] =>
  fichiersSource(SOURCES)
    .map((fichier) => relative(SOURCES, fichier))
    .filter((fichier) => !fichier.includes(".test."));

/** The files that the application's start brings along. */
export function fichiersDuDebut(): Set<string> {
  const connus = new Set(fichiersApplication());
  const amenes = new Set(["main.ts", "app/start/principal.ts"]);
  for (const fichier of amenes)
    for (const { cible, dynamique, typeSeul } of importsDe(SOURCES, fichier, connus).internes)
      if (!dynamique && !typeSeul) amenes.add(cible);
  return amenes;
}

/** What the application says before it opens anything else. */
export const textesDuDebut = (): Set<string> =>
  new Set([...fichiersDuDebut()].flatMap((fichier) => [...lireFichier(fichier).textes.keys()]));
