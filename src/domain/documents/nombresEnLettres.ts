/** Whole numbers in words, as papers end with: French and Spanish, and the Portuguese of Portugal and Africa. */

interface Groupes {
  /**
   * The one group without an upper bound; the other three stay between 0 and 999.
   */
  milliards: number;
  millions: number;
  milliers: number;
  reste: number;
}

/**
 * The sign is dropped and decimals are rounded: -12.6 is written as 13.
 */
const entier = (nombre: number): number => Math.round(Math.abs(nombre));

/**
 * Expects a whole number from 0 up, as `entier` gives: 1 234 567 splits into 0, 1, 234 and 567.
 */
const groupes = (nombre: number): Groupes => ({
  milliards: Math.floor(nombre / 1e9),
  millions: Math.floor(nombre / 1e6) % 1000,
  milliers: Math.floor(nombre / 1000) % 1000,
  reste: nombre % 1000,
});

/**
 * Also drops empty strings, which lets the helpers for hundreds return "" for 0 without leaving a
 * double space.
 */
const assembler = (...parties: (string | false | 0)[]): string => parties.filter(Boolean).join(" ");

const liste = (mots: string): readonly string[] => mots.split(" ");

/**
 * The index is the number itself. The list ends at 16 because 17 to 19 are composed: "dix" and
 * "sept" give "dix-sept".
 */
const UNITES_FR = liste(
  "zéro un deux trois quatre cinq six sept huit neuf dix onze douze treize quatorze quinze seize",
);
/**
 * Indexed by the tens digit, up to 6: from 70 on, names are built on 60 or 80.
 */
const DIZAINES_FR = liste("zéro dix vingt trente quarante cinquante soixante");

/** 0 to 99. */
function unitesEnLettresFr(nombre: number): string {
  if (nombre <= 16) return UNITES_FR[nombre]!;
  // The exceptions have to come before the general rules: the one for the seventies would give
  // "soixante-onze" here.
  if (nombre === 71) return "soixante et onze";
  if (nombre === 80) return "quatre-vingts";
  // Counts on from 80 up to 19, so 91 becomes "quatre-vingt-onze" and 81 takes no "et".
  if (nombre > 80) return `quatre-vingt-${unitesEnLettresFr(nombre - 80)}`;
  if (nombre >= 70) return `soixante-${unitesEnLettresFr(nombre - 60)}`;
  const dizaine = DIZAINES_FR[Math.floor(nombre / 10)]!;
  const unite = nombre % 10;
  if (unite === 0) return dizaine;
  return unite === 1 ? `${dizaine} et un` : `${dizaine}-${UNITES_FR[unite]}`;
}

/** 0 to 999; nothing for 0. */
function centainesEnLettresFr(nombre: number): string {
  // "cent" takes an s when multiplied and last: 200 is "deux cents", but 201 is "deux cent un" and
  // 100 is plain "cent".
  const centaines = Math.floor(nombre / 100);
  const reste = nombre % 100;
  return assembler(
    centaines > 1 && UNITES_FR[centaines]!,
    centaines > 0 && (centaines > 1 && reste === 0 ? "cents" : "cent"),
    reste > 0 && unitesEnLettresFr(reste),
  );
}

export function nombreEnLettresFr(nombre: number): string {
  const valeur = entier(nombre);
  // Each group of 0 yields no words, so without this the result would be empty.
  if (valeur === 0) return "zéro";
  const { milliards, millions, milliers, reste } = groupes(valeur);
  // 1 280 000 gives "un million", then "deux cent quatre-vingt" without its s, then "mille". A
  // single thousand is "mille" without "un".
  return assembler(
    milliards > 0 && `${nombreEnLettresFr(milliards)} ${milliards > 1 ? "milliards" : "milliard"}`,
    millions > 0 && `${centainesEnLettresFr(millions)} ${millions > 1 ? "millions" : "million"}`,
    // "mille" is a number: before it, "cents" and "vingts" lose their s.
    milliers > 1 && centainesEnLettresFr(milliers).replace(/(cent|vingt)s$/, "$1"),
    milliers > 0 && "mille",
    centainesEnLettresFr(reste),
  );
}

/**
 * Single words up to 29; from 30 on, tens and units are joined by "y".
 */
const UNITES_ES = liste(
  "cero uno dos tres cuatro cinco seis siete ocho nueve diez once doce trece catorce quince dieciséis diecisiete dieciocho diecinueve veinte veintiuno veintidós veintitrés veinticuatro veinticinco veintiséis veintisiete veintiocho veintinueve",
);
const DIZAINES_ES = liste("cero diez veinte treinta cuarenta cincuenta sesenta setenta ochenta noventa");
const CENTAINES_ES = liste(
  "cero ciento doscientos trescientos cuatrocientos quinientos seiscientos setecientos ochocientos novecientos",
);

function centainesEnLettresEs(nombre: number): string {
  // 100 alone is "cien", while 101 to 199 start with "ciento" from the table.
  if (nombre === 100) return "cien";
  const reste = nombre % 100;
  // 45 gives "cuarenta y cinco". For 40 the unit is 0 and is filtered out, so no "y" is left
  // hanging.
  const dizaines =
    reste < 30
      ? reste > 0 && UNITES_ES[reste]!
      : [DIZAINES_ES[Math.floor(reste / 10)], reste % 10 && UNITES_ES[reste % 10]]
          .filter(Boolean)
          .join(" y ");
  return assembler(nombre >= 100 && CENTAINES_ES[Math.floor(nombre / 100)]!, dizaines);
}

/** As before a noun: "veintiún francos", "un euro". */
const apocope = (texte: string): string => texte.replace(/veintiuno$/, "veintiún").replace(/uno$/, "un");

export function nombreEnLettresEs(nombre: number): string {
  const valeur = entier(nombre);
  if (valeur === 0) return "cero";
  const { milliers, reste } = groupes(valeur);
  // Not reduced modulo 1000, unlike the group of the same name: a thousand million is "mil
  // millones" here, with no word for a milliard.
  const millions = Math.floor(valeur / 1e6);
  // The shortened form applies before "mil" and at the end: 21 000 is "veintiún mil" and 31 is
  // "treinta y un".
  return assembler(
    millions > 0 && (millions === 1 ? "un millón" : `${nombreEnLettresEs(millions)} millones`),
    milliers > 1 && apocope(centainesEnLettresEs(milliers)),
    milliers > 0 && "mil",
    apocope(centainesEnLettresEs(reste)),
  );
}

const UNITES_PT = liste(
  "zero um dois três quatro cinco seis sete oito nove dez onze doze treze catorze quinze dezasseis dezassete dezoito dezanove",
);
const DIZAINES_PT = liste("zero dez vinte trinta quarenta cinquenta sessenta setenta oitenta noventa");
const CENTAINES_PT = liste(
  "zero cento duzentos trezentos quatrocentos quinhentos seiscentos setecentos oitocentos novecentos",
);

function centainesEnLettresPt(nombre: number): string {
  if (nombre === 100) return "cem";
  const reste = nombre % 100;
  // Hundreds, tens and units are joined by "e": 121 is "cento e vinte e um". Below 20 the
  // remainder is one word, so 115 is "cento e quinze".
  return [
    nombre >= 100 && CENTAINES_PT[Math.floor(nombre / 100)],
    reste >= 20 && DIZAINES_PT[Math.floor(reste / 10)],
    reste > 0 && reste < 20 ? UNITES_PT[reste] : reste % 10 > 0 && UNITES_PT[reste % 10],
  ]
    .filter(Boolean)
    .join(" e ");
}

export function nombreEnLettresPt(nombre: number): string {
  const valeur = entier(nombre);
  // This also ends the recursion: the text for milliards is built below even when that group is 0.
  if (valeur === 0) return "zero";
  const { milliards, millions, milliers, reste } = groupes(valeur);
  // Each text is paired with its number, so that empty groups can be removed after all the texts
  // are built.
  const parties: [number, string][] = [
    [milliards, milliards === 1 ? "mil milhões" : `${nombreEnLettresPt(milliards)} mil milhões`],
    [millions, millions === 1 ? "um milhão" : `${centainesEnLettresPt(millions)} milhões`],
    [milliers, milliers === 1 ? "mil" : `${centainesEnLettresPt(milliers)} mil`],
    [reste, centainesEnLettresPt(reste)],
  ];
  const presentes = parties.filter(([groupe]) => groupe > 0);
  const [dernier = 0] = presentes.at(-1) ?? [];
  // The last group takes an "e" when it is below 100 or a round hundred: 1050 is "mil e cinquenta"
  // and 1200 "mil e duzentos", but 1234 is "mil duzentos e trinta e quatro".
  const lie = presentes.length > 1 && (dernier < 100 || dernier % 100 === 0);
  return presentes
    .map(([, texte], rang) => (lie && rang === presentes.length - 1 ? `e ${texte}` : texte))
    .join(" ");
}
