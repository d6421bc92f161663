import { traduire } from "@/core/i18n/traduire";

/** Lower case without accents: "Épicerie" is found by "epicerie". */
export const replierAccents = (texte: string): string =>
  texte
    .normalize("NFD")
    .replace(/[\u0300-\u036f]/g, "")
    .toLowerCase();

export const sansAccents = (texte: string): string => replierAccents(texte).trim();

/** For matching by keywords; lower case comes first, so that "Œufs" gives "oeufs". */
export const normaliserTexte = (texte: string): string => replierAccents(texte).replaceAll("œ", "oe");

/** Its letters and digits, in words separated by one space. */
export const enMots = (texte: string): string =>
  replierAccents(texte)
    .replace(/[^a-z0-9]+/g, " ")
    .trim();

const AUTRE_ALPHABET = /[^\p{Script=Latin}\P{L}]/u;

/** Key of a name: one of another alphabet, or without a letter or digit, is its own key. */
export const cleNom = (texte = ""): string =>
  (!AUTRE_ALPHABET.test(texte) && enMots(texte)) || texte.trim().toLowerCase();

/** However both were typed. */
export const memeNom = (a: string | undefined, b: string | undefined): boolean => cleNom(a) === cleNom(b);

const collation = new Intl.Collator("fr", { sensitivity: "base" });

/** Two plain characters that no accent or case brings together. */
const sOpposent = (a = "", b = ""): boolean =>
  a !== b && a >= " " && a <= "~" && b >= " " && b <= "~" && a.toLowerCase() !== b.toLowerCase();

/** Two names that people would take for the same: neither case nor accents count. */
export function nomsIdentiques(a: string, b: string): boolean {
  const [nom, autre] = [a.trim(), b.trim()];
  // Most names of a long list differ at one of their ends, which costs far less to see than to compare them whole.
  if (sOpposent(nom[0], autre[0]) || sOpposent(nom.at(-1), autre.at(-1))) return false;
  return collation.compare(nom, autre) === 0;
}

/**
 * A number for each name of a long list, the same for those that `nomsIdentiques` brings together: sorted, they stand side
 * by side.
 */
export function numeroterNoms(noms: readonly string[]): Map<string, number> {
  const numeros = new Map<string, number>();
  let precedent = "";
  for (const nom of [...noms].sort((a, b) => collation.compare(a.trim(), b.trim()))) {
    const jumeau = nomsIdentiques(precedent, nom) ? numeros.get(precedent) : undefined;
    numeros.set(nom, jumeau ?? numeros.size);
    precedent = nom;
  }
  return numeros;
}

/** Plain order of characters, the same in every language. */
export const comparerTextes = (a: string, b: string): -1 | 0 | 1 => (a < b ? -1 : a > b ? 1 : 0);

const ordreNumeros = new Intl.Collator("fr", { numeric: true });

/** Order of names that hold a number: "Chambre 9" before "Chambre 10". */
export const comparerNumerotes = (a: string, b: string): number => ordreNumeros.compare(a, b);

/** At most so many characters, each of them whole: half of one would keep a document from the server. */
export const couper = (texte: string, longueur: number): string => [...texte].slice(0, longueur).join("");

/** What was typed, without the blanks around it; nothing when that is all there is. */
export const plein = (texte: string | undefined): string | undefined => texte?.trim() || undefined;

const TITRE = /^(dra?|pr|me|mr?|mrs|ms|mme|mlle|sra?)\.?$/i;

/** First name, for tiles that have no room for the whole; a title alone is nobody's. */
export function premierMot(nom: string): string {
  const [premier = "", suivant] = nom.trim().split(/\s+/);
  return suivant && TITRE.test(premier) ? `${premier} ${suivant}` : premier;
}

/** What is known of something, on one line: "Table 4 · Awa · 12:30". */
export const joindre = (...parties: (string | false | null | undefined)[]): string =>
  parties.filter(Boolean).join(" · ");

/** What somebody wrote, between the quotation marks of the language. */
export const citer = (texte: string): string => traduire("« {texte} »", { texte });

/** A label and what it says: "Terrasse : 4". */
export const preciser = (libelle: string, valeur: string): string =>
  traduire("{libelle} : {valeur}", { libelle, valeur });
