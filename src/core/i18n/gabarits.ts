/** Translation of French texts that arrive already filled with their values: server messages, stored journal details. */

export type LangueTraduite = "en" | "es" | "pt";

interface Gabarit {
  expression: RegExp;
  /** The French template between its holes. */
  litteraux: string[];
  variables: string[];
  texte: string;
  /** Characters of the French template outside its holes: the most specific template is tried first. */
  fixe: number;
}

const CAPACITE_CACHE = 500;
/** A number with its separators, as amounts and counts are written in any language. */
const MOTIF_NOMBRE = "(-?[0-9][0-9\\s.,]*)";
/** Captured texts that are themselves texts of the interface. */
const VARIABLES_TRADUITES = new Set(["motif", "libelle"]);

const listes: Record<LangueTraduite, Gabarit[]> = { en: [], es: [], pt: [] };
const cache = new Map<string, string | undefined>();

export const viderCacheGabarits = () => cache.clear();

function compilerGabarit(francais: string, texte: string): Gabarit {
  const variables: string[] = [];
  const expression = francais
    .split(/(\{\w+\})/)
    .map((morceau, rang) => {
      if (rang % 2 === 0) return morceau.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
      const nom = morceau.slice(1, -1);
      variables.push(nom);
      return nom === "n" ? MOTIF_NOMBRE : "([\\s\\S]+?)";
    })
    .join("");
  return {
    expression: new RegExp(`^${expression}$`),
    litteraux: francais.split(/\{\w+\}/),
    variables,
    texte,
    fixe: francais.replace(/\{\w+\}/g, "").length,
  };
}

export function compilerGabarits(langue: LangueTraduite, table: Readonly<Record<string, string>>): void {
  for (const [francais, texte] of Object.entries(table))
    listes[langue].push(compilerGabarit(francais, texte));
  listes[langue].sort((a, b) => b.fixe - a.fixe);
  viderCacheGabarits();
}

/**
 * Whether the texts between the holes follow one another, with something in each hole. The expression alone would try
 * every way to cut a text that doesn't match: minutes for a long reason that somebody pasted.
 */
function peutCorrespondre(texte: string, [debut = "", ...suite]: readonly string[]): boolean {
  const fin = suite.pop();
  if (fin === undefined) return texte === debut;
  if (!texte.startsWith(debut) || !texte.endsWith(fin)) return false;
  let place = debut.length;
  for (const litteral of suite) {
    const trouve = texte.indexOf(litteral, place + 1);
    if (trouve < 0) return false;
    place = trouve + litteral.length;
  }
  return place < texte.length - fin.length;
}

function chercher(texte: string, langue: LangueTraduite, dictionnaire: ReadonlyMap<string, string>) {
  for (const gabarit of listes[langue]) {
    const captures = peutCorrespondre(texte, gabarit.litteraux) && gabarit.expression.exec(texte);
    if (!captures) continue;
    return gabarit.texte.replace(/\{(\w+)\}/g, (trou, nom: string) => {
      const rang = gabarit.variables.indexOf(nom);
      const capture = captures[rang + 1];
      if (rang < 0 || capture === undefined) return trou;
      return VARIABLES_TRADUITES.has(nom) ? (dictionnaire.get(capture) ?? capture) : capture;
    });
  }
}

export function traduireParGabarit(
  texte: string,
  langue: LangueTraduite,
  dictionnaire: ReadonlyMap<string, string>,
): string | undefined {
  if (!listes[langue].length) return;
  if (cache.has(texte)) return cache.get(texte);
  const resultat = chercher(texte, langue, dictionnaire);
  if (cache.size >= CAPACITE_CACHE) cache.delete(cache.keys().next().value as string);
  cache.set(texte, resultat);
  return resultat;
}
