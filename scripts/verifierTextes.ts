/** What is wrong in the translations, and what looks it. */

import { type Espaces, GABARITS, LANGUES, type Traductions } from "./catalogues.ts";
import { GLOSSAIRE } from "./glossaire.ts";

type Langue = keyof Traductions;

/**
 * The placeholders before the hint, sorted so that a translation may reorder them: "{a} of {b}"
 * and "{b}: {a}" both give "{a} {b}". Repeats count, so using one twice is a difference.
 */
const trous = (texte: string) => (texte.split("¦", 1)[0]?.match(/\{\w+\}/g) ?? []).sort().join(" ");

/** Characters that nobody sees in an editor; amounts and quotation marks of some texts hold a space that never breaks. */
const INVISIBLES = /[\p{Cc}\p{Cf}\p{Zl}\p{Zp}]/u;

/**
 * Each pattern is tested alone, so one text can raise several doubts. The punctuation mark must be
 * followed by a blank or the end: "Total :" is reported, " :x" is not. In Spanish, "Seguro?" is
 * reported and "¿Seguro?" is not.
 */
const TYPOGRAPHIE: Record<Langue, readonly [RegExp, string][]> = {
  en: [
    [/[^\s:] [:;?!](?!\S)/, "a space before : ; ? !"],
    [/[«»]/, "French quotation marks"],
    [/(\d|\}) %/, "a space before %"],
  ],
  es: [
    [/[^\s:] [:;?!](?!\S)/, "a space before : ; ? !"],
    [/« | »/, "spaces inside quotation marks"],
    [/['’]/, "an apostrophe"],
    [/^[^¿]*\w\?/, "a question without ¿"],
  ],
  pt: [
    [/[^\s:] [:;?!](?!\S)/, "a space before : ; ? !"],
    [/« | »/, "spaces inside quotation marks"],
    [/['’]/, "an apostrophe"],
  ],
};

/** The full stop of an abbreviation ends no sentence. */
const ABREGE = /(?<!\p{L})(?:art|pers|pess|pl|m[aá]x|unit|no|ptos?|dom|lun|mar|mié|jue|vie|sáb)\.$/iu;

/**
 * Looks before the hint only, as the hint is not part of what is shown.
 */
const finit = (texte: string) => /[.…]$/.test(texte.split("¦", 1)[0] ?? "");

/** Names on the screens that a text tells: « Code gérant », "Gestion › Matériel". */
const nomsCites = (cle: string): string[] => [
  ...[...cle.matchAll(/« ([^»{]+ [^»{]+) »/g)].map(([, nom = ""]) => nom),
  ...[...cle.matchAll(/(?<= › )[\p{L}’']+(?: [\p{L}’']+)*/gu)].map(([nom]) => nom),
];

/** What no catalogue may hold. */
export function fautesTextes(espaces: Espaces): string[] {
  const fautes: string[] = [];
  const connus = new Map<string, [string, Traductions]>();
  for (const [espace, textes] of espaces)
    for (const [cle, traductions] of textes) {
      // Read before the line below replaces it, or a text would be compared with itself. On a
      // key's first appearance both are undefined and the comparison is skipped.
      const [ailleurs, autres] = connus.get(cle) ?? [];
      // Catalogues of templates neither enter this map nor are compared with it, so they may
      // translate a key in their own way.
      if (!espace.endsWith(GABARITS)) connus.set(cle, [espace, traductions]);
      for (const langue of LANGUES) {
        const texte = traductions[langue];
        const faute = (quoi: string) =>
          fautes.push(`${langue}/${espace} ${JSON.stringify(cle)}: ${quoi}: ${JSON.stringify(texte)}`);
        if (!texte.trim()) faute("empty");
        if (texte.includes("¦")) faute("shows its hint");
        if (INVISIBLES.test(texte)) faute("an invisible character");
        if (trous(texte) !== trous(cle)) faute("other placeholders");
        if (autres && !espace.endsWith(GABARITS) && autres[langue] !== texte)
          faute(`${ailleurs} says ${JSON.stringify(autres[langue])}`);
      }
    }
  return fautes;
}

/** What a reader should look at: there may be a reason for it. */
export function doutesTextes(espaces: Espaces): string[] {
  const doutes: string[] = [];
  // The entries of all catalogues in one list, because a text may name a button of another screen.
  const ecrans = [...espaces.values()].flatMap((textes) => [...textes]);
  for (const [espace, textes] of espaces)
    for (const [cle, traductions] of textes)
      for (const langue of LANGUES) {
        const texte = traductions[langue];
        const doute = (quoi: string) =>
          doutes.push(`${langue}/${espace} ${JSON.stringify(cle)}: ${quoi}: ${JSON.stringify(texte)}`);
        for (const [motif, quoi] of TYPOGRAPHIE[langue]) if (motif.test(texte)) doute(quoi);
        // Reports a full stop or ellipsis that only one side has, such as "Enregistré." against
        // "Saved". An abbreviation at the end of either side, such as "máx.", silences it.
        if (finit(cle) !== finit(texte) && !ABREGE.test(cle) && !ABREGE.test(texte))
          doute("ends otherwise than the French");
        // Without this, the name inside a placeholder could pass for a word of the glossary.
        const mots = cle.replace(/\{\w+\}/g, "");
        for (const terme of GLOSSAIRE) {
          const trouve = terme.francais.exec(mots);
          if (trouve && !mots.slice(0, trouve.index).includes("¦") && !terme[langue].test(texte))
            doute(`« ${trouve[0]} » has another word`);
        }
        for (const nom of nomsCites(cle)) {
          // A quoted name is compared with keys stripped of their hint, so one name can have
          // several translations. Any of them will do, in any case; a name that is no key gives an
          // empty list and no doubt.
          const affiches = ecrans.flatMap(([autre, dits]) =>
            autre.split("¦", 1)[0] === nom ? dits[langue] : [],
          );
          if (affiches[0] && !affiches.some((affiche) => texte.toLowerCase().includes(affiche.toLowerCase())))
            doute(`the screen says ${JSON.stringify(affiches[0])}`);
        }
      }
  return doutes;
}
