/*
 * Checks numbers in words in three languages, then the whole closing sentence, where the currency
 * and the paper decide on the agreement, the cents and whether there is a sentence at all.
 */
import { afterEach, expect, it } from "vitest";
import { definirLangue } from "@/core/i18n/traduire";
import { resoudreDevise } from "@/core/settings/devises";
import { arreteEnLettres } from "./arreteEnLettres";
import { nombreEnLettresEs, nombreEnLettresFr, nombreEnLettresPt } from "./nombresEnLettres";

// The language is shared by the whole module: left as the last case set it, it would leak into the
// next test.
afterEach(() => definirLangue("fr"));

// The French rows hold the rules of the plural s: `quatre-vingts` and `cents` lose it before
// another number or `mille`, but 80,000,000 keeps it before `millions`. Spanish uses the short
// forms `un` and `veintiún`, since a noun follows. At 2,000,000,000 French has a word of its own,
// where Spanish and Portuguese count thousands of millions.
it.each([
  [0, "zéro", "cero", "zero"],
  [17, "dix-sept", "diecisiete", "dezassete"],
  [21, "vingt et un", "veintiún", "vinte e um"],
  [71, "soixante et onze", "setenta y un", "setenta e um"],
  [77, "soixante-dix-sept", "setenta y siete", "setenta e sete"],
  [80, "quatre-vingts", "ochenta", "oitenta"],
  [81, "quatre-vingt-un", "ochenta y un", "oitenta e um"],
  [91, "quatre-vingt-onze", "noventa y un", "noventa e um"],
  [100, "cent", "cien", "cem"],
  [180, "cent quatre-vingts", "ciento ochenta", "cento e oitenta"],
  [200, "deux cents", "doscientos", "duzentos"],
  [201, "deux cent un", "doscientos un", "duzentos e um"],
  [1001, "mille un", "mil un", "mil e um"],
  [1150, "mille cent cinquante", "mil ciento cincuenta", "mil cento e cinquenta"],
  [21_000, "vingt et un mille", "veintiún mil", "vinte e um mil"],
  [80_000, "quatre-vingt mille", "ochenta mil", "oitenta mil"],
  [200_000, "deux cent mille", "doscientos mil", "duzentos mil"],
  [1_500_000, "un million cinq cent mille", "un millón quinientos mil", "um milhão e quinhentos mil"],
  [80_000_000, "quatre-vingts millions", "ochenta millones", "oitenta milhões"],
  [2_000_000_000, "deux milliards", "dos mil millones", "dois mil milhões"],
])("writes %d in words", (nombre, fr, es, pt) => {
  expect([nombreEnLettresFr(nombre), nombreEnLettresEs(nombre), nombreEnLettresPt(nombre)]).toEqual([
    fr,
    es,
    pt,
  ]);
});

// Amounts are in the smallest unit of the currency: 1001 is 10 euros and 1 cent, while 12,345 in
// TND is 12 dinars and 345 thousandths. French falls back on the code for QAR, which has no name;
// Spanish gives no sentence for NGN.
it.each([
  ["fr", "devis", "XAF", 1_000_000, "Arrêté le présent devis à la somme de un million francs CFA."],
  ["fr", "facture", "XAF", 0, "Arrêtée la présente facture à la somme de zéro franc CFA."],
  ["fr", "facture", "EUR", 1001, "Arrêtée la présente facture à la somme de dix euros et un centime."],
  [
    "fr",
    "facture",
    "TND",
    12_345,
    "Arrêtée la présente facture à la somme de douze dinars et trois cent quarante-cinq millimes.",
  ],
  [
    "fr",
    "facture",
    "QAR",
    1234,
    "Arrêtée la présente facture à la somme de douze QAR et trente-quatre centimes.",
  ],
  ["es", "facture", "XAF", 1_000_000, "La presente factura asciende a la suma de un millón de francos CFA."],
  ["es", "facture", "EUR", 101, "La presente factura asciende a la suma de un euro con un céntimo."],
  ["es", "devis", "XAF", 21, "El presente presupuesto asciende a la suma de veintiún francos CFA."],
  ["es", "facture", "NGN", 100, undefined],
  ["pt", "devis", "XAF", 1e9, "O presente orçamento importa na quantia de mil milhões de francos CFA."],
  [
    "pt",
    "facture",
    "AOA",
    2121,
    "A presente fatura importa na quantia de vinte e um kwanzas e vinte e um cêntimos.",
  ],
  ["en", "facture", "XAF", 100, undefined],
] as const)("closes in %s a %s of %s %d", (langue, papier, devise, montant, phrase) => {
  // Must come before the call, which reads the current language instead of taking it as an
  // argument.
  definirLangue(langue);
  expect(arreteEnLettres(papier, montant, resoudreDevise(devise))).toBe(phrase);
});
