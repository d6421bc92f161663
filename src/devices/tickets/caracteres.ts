import { traduire } from "@/core/i18n/traduire";

/** Code pages that thermal printers know, the usual one first. */
export const IDS_TABLES_CARACTERES = ["cp858", "cp850", "wpc1252", "ascii"] as const;
export type TableCaracteres = (typeof IDS_TABLES_CARACTERES)[number];

export const TABLES_CARACTERES: readonly { id: TableCaracteres; libelle: string }[] = [
  { id: "cp858", libelle: traduire("PC858 (Europe de l’Ouest, avec €)") },
  { id: "cp850", libelle: traduire("PC850 (Europe de l’Ouest)") },
  { id: "wpc1252", libelle: "Windows-1252" },
  { id: "ascii", libelle: traduire("Sans accents") },
];

/** What ESC t asks for. */
export const NUMEROS_TABLES_CARACTERES: Readonly<Record<TableCaracteres, number>> = {
  cp858: 19,
  cp850: 2,
  wpc1252: 16,
  ascii: 0,
};

/** Bytes 128 to 255 of code page 850. */
const HAUT_CP850 =
  "ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐└┴┬├─┼ãÃ╚╔╩╦╠═╬¤" +
  "ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´\u00ad±‗¾¶§÷¸°¨·¹³²■\u00a0";

const octetsDepuis = (caracteres: string, premier: number): [string, number][] =>
  [...caracteres].map((caractere, i) => [caractere, premier + i]);

const LATIN_1 = Array.from({ length: 96 }, (_, i) => String.fromCharCode(0xa0 + i)).join("");

const OCTETS: Readonly<Record<TableCaracteres, ReadonlyMap<string, number>>> = {
  cp858: new Map(octetsDepuis(HAUT_CP850.replace("ı", "€"), 128)),
  cp850: new Map(octetsDepuis(HAUT_CP850, 128)),
  wpc1252: new Map([["€", 128], ...octetsDepuis(LATIN_1, 0xa0)]),
  ascii: new Map(),
};

const TYPOGRAPHIE: Readonly<Record<string, string>> = {
  "\u202f": " ",
  "\u00a0": " ",
  "’": "'",
  "‘": "'",
  "“": '"',
  "”": '"',
  "–": "-",
  "—": "-",
  "…": "...",
  "→": "->",
  œ: "oe",
  Œ: "OE",
};

/** Only for what the code page lacks. */
const REPLIS: Readonly<Record<string, string>> = {
  "·": "-",
  "«": '"',
  "»": '"',
  "×": "x",
  "°": "o",
  º: "o",
  ª: "a",
  "²": "2",
  "¡": "",
  "¿": "",
  "€": "EUR",
  "₦": "NGN",
  "₵": "C",
};

/**
 * Takes out what a printer would obey instead of printing (a typed note must not open the cash drawer), and the marks
 * without a shape that come with emoji and pasted phone numbers: each would print as a question mark.
 */
export const sansCommandes = (texte: string): string =>
  texte
    .replaceAll("\t", " ")
    .replace(/[^\P{Cc}\n]|[^\P{Cf}\u00ad]|\p{Variation_Selector}|\p{Emoji_Modifier}/gu, "");

function imprimable(caractere: string, octets: ReadonlyMap<string, number>): string {
  if (caractere < "\u0080" || octets.has(caractere)) return caractere;
  const repli = REPLIS[caractere];
  if (repli !== undefined) return repli;
  const base = caractere.normalize("NFD").replace(/[\u0300-\u036f]/g, "");
  return base.length === 1 && base < "\u0080" ? base : "?";
}

/** The text with nothing but what the code page prints, and line feeds. */
export function translitterer(texte: string, table: TableCaracteres): string {
  const octets = OCTETS[table];
  let resultat = "";
  // Accents may come as characters of their own.
  for (const caractere of sansCommandes(texte.normalize("NFC")))
    resultat += TYPOGRAPHIE[caractere] ?? imprimable(caractere, octets);
  return resultat;
}

export function encoderTexteImprimante(texte: string, table: TableCaracteres): number[] {
  const octets = OCTETS[table];
  return Array.from(translitterer(texte, table), (c) => octets.get(c) ?? c.charCodeAt(0));
}

/** Characters per line on paper of a width in millimetres. */
export const colonnesImprimante = (largeur: number): number => (largeur === 58 ? 32 : 48);

/** Whether a line may end at this space: "!" and "«" stay with their word, the thousands of an amount together. */
function coupable(texte: readonly string[], espace: number): boolean {
  const suite = texte.slice(espace - 1, espace + 2).join("");
  return !/ [!?:;%»]|« |\d \d/.test(suite);
}

/** Word wrap; a word longer than a line is cut, on the line of the one before it if that is short. */
export function couperLignes(texte: string, largeur: number): string[] {
  const lignes: string[] = [];
  for (const morceau of texte.split("\n")) {
    // By character: one outside the basic plane must not be cut in two.
    let reste = [...morceau.trimEnd()];
    while (reste.length > largeur) {
      const derniere = reste.lastIndexOf(" ", largeur);
      let espace = derniere;
      while (espace > largeur / 3 && !coupable(reste, espace)) espace = reste.lastIndexOf(" ", espace - 1);
      const fin = reste.indexOf(" ", derniere + 1);
      const tient = (fin < 0 ? reste.length : fin) - derniere - 1 <= largeur;
      const coupe =
        [espace, derniere].find((place) => place > largeur / 3) ??
        (tient && derniere > 0 ? derniere : largeur);
      lignes.push(reste.slice(0, coupe).join("").trimEnd());
      let suite = coupe;
      while (reste[suite] === " ") suite++;
      reste = reste.slice(suite);
    }
    lignes.push(reste.join(""));
  }
  return lignes;
}

/** Begins a line that belongs to the one above. */
const RETRAIT = "  ";

/** `droite` takes lines of its own when the end of `gauche` leaves no room. */
export function ligneGaucheDroite(gauche: string, droite: string, largeur: number): string[] {
  const place = largeur - droite.length - 1;
  const texte = gauche.trimStart();
  // A typed name may begin with more spaces than a line holds.
  const retrait = gauche.startsWith(RETRAIT) ? RETRAIT : "";
  const mots = texte.split(/\s/).map(({ length }) => length + retrait.length);
  // No word is cut that a whole line would hold, and a value of several words leaves no column to wrap in.
  const colonne =
    droite.length > largeur / 2 && gauche.length > place
      ? largeur
      : Math.max(8, place, ...mots.filter((longueur) => longueur <= largeur));
  const lignes = couperLignes(texte, colonne - retrait.length).map((ligne) => retrait + ligne);
  const derniere = lignes.at(-1) ?? "";
  if (derniere.length <= place) lignes[lignes.length - 1] = derniere.padEnd(largeur - droite.length) + droite;
  else lignes.push(...couperLignes(droite, largeur).map((ligne) => ligne.padStart(largeur)));
  return lignes;
}
