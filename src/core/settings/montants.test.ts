/*
 * Checks how amounts are written, typed and read back, and how a currency is resolved from its
 * code and the owner's changes. Amounts are whole numbers of minor units throughout, so 123450 is
 * 1234.50 in euros but 123450 in francs. The typing tests chain cleaning and reading, since the
 * second is given what the first returns.
 */
import { expect, test } from "vitest";
import { billetsEtPieces, resoudreDevise } from "./devises";
import {
  analyserMontant,
  formaterMontantDevise,
  formaterNombreDevise,
  nettoyerSaisieMontant,
  retirerSeparateursMilliers,
  texteSaisieMontant,
} from "./montants";

const devise = (code: string) => resoudreDevise(code);

// The sign comes before the symbol. A symbol that ends in a plain letter is set apart from the
// digits, as in AED, while GH₵ is not; F becomes FCFA in Spanish. TND has three decimals, so
// 1234567 is 1234.567.
test.each([
  [12500, "XAF", "12 500 F", "12,500 F", "12.500 FCFA"],
  [-2500, "XOF", "-2 500 F", "-2,500 F", "-2.500 FCFA"],
  [123450, "EUR", "1 234,50 €", "1,234.50 €", "1.234,50 €"],
  [123450, "USD", "$1 234,50", "$1,234.50", "$1.234,50"],
  [123450, "AED", "AED 1 234,50", "AED 1,234.50", "AED 1.234,50"],
  [123450, "GHS", "GH₵1 234,50", "GH₵1,234.50", "GH₵1.234,50"],
  [1234567, "TND", "1 234,567 DT", "1,234.567 DT", "1.234,567 DT"],
  [123450, "QAR", "QAR 1 234,50", "QAR 1,234.50", "QAR 1.234,50"],
])("%d in %s is written with plain spaces in each language", (montant, code, fr, en, es) => {
  const ecrits = ["fr-FR", "en-GB", "es-ES"].map((locale) =>
    formaterMontantDevise(montant, devise(code), locale),
  );
  expect(ecrits).toEqual([fr, en, es]);
});

// Math.round(-0.4) is negative zero, which Intl.NumberFormat would write as -0; adding 0 in the
// formatter makes it a plain zero.
test("a loss too small to count is written without a sign", () =>
  expect(formaterNombreDevise(Math.round(-0.4), 0, "fr-FR")).toBe("0"));

// With decimals, a lone separator is the decimal one: 1,234 in euros keeps two decimals and gives
// 123. Two equal separators before groups of three can only be grouping. When both kinds occur,
// the last one is the decimal. An unfinished 12. is left as it is, so that typing can go on.
test.each([
  ["XAF", "1.234.567", "1234567", 1234567],
  ["XAF", "1 234 567", "1234567", 1234567],
  ["XAF", "12,50", "12", 12],
  ["XAF", "0025", "25", 25],
  ["XAF", "12345678901", "1234567890", 1234567890],
  ["EUR", "1.234,56", "1234,56", 123456],
  ["EUR", "1,234.56", "1234,56", 123456],
  ["EUR", "1,234", "1,23", 123],
  ["EUR", "1,234,567", "1234567", 123456700],
  ["EUR", "12,345.6", "12345,6", 1234560],
  ["EUR", "00,50", "0,50", 50],
  ["EUR", "12.", "12.", 1200],
  ["EUR", ",", ",", null],
  ["EUR", "", "", null],
])("in %s, %j typed is cleaned to %j and read as %j", (code, saisie, propre, montant) => {
  expect(nettoyerSaisieMontant(saisie, devise(code))).toBe(propre);
  expect(analyserMontant(propre, devise(code))).toBe(montant);
});

test("a field shows an amount as it will be read back, in each language", () => {
  // The locales differ in their decimal separator and the currencies in their number of decimals;
  // the same integer must survive each combination.
  for (const locale of ["fr-FR", "en-GB", "es-ES", "pt-PT"])
    for (const code of ["XAF", "MZN", "TND"]) {
      const texte = texteSaisieMontant(1234567, devise(code), locale);
      expect(analyserMontant(texte, devise(code))).toBe(1234567);
    }
  // Without decimals, 1,500 could be taken for one and a half: the separator is found by
  // formatting 1000 in the locale, then removed.
  expect(retirerSeparateursMilliers("1,500", devise("XAF"), "en-GB")).toBe("1500");
  expect(retirerSeparateursMilliers("1.500", devise("XAF"), "es-ES")).toBe("1500");
  // With decimals the text is returned untouched, as its comma may be the decimal one.
  expect(retirerSeparateursMilliers("1,50", devise("EUR"), "en-GB")).toBe("1,50");
  // Three decimals are too many for euros: the amount is refused, not rounded.
  expect(analyserMontant("12,345", devise("EUR"))).toBeNull();
});

test("the owner's changes to a currency apply within their limits", () => {
  // The symbol is expected back without its outer spaces and full stop, and the single decimal is
  // not taken over.
  const format = { symbole: " FRANCS. ", decimales: 1, position: "avant" as const };
  expect(resoudreDevise("XOF", format)).toMatchObject({
    symbole: "FRANCS",
    decimales: 0,
    position: "avant",
  });
  expect(resoudreDevise("QAR")).toMatchObject({ symbole: "QAR", decimales: 2, billets: [] });
  // Codes are matched by exact case. The fallback also ignores the given format: its symbol stays
  // F, not FRANCS.
  for (const inconnu of ["qar", "", undefined])
    expect(resoudreDevise(inconnu, format)).toMatchObject({ code: "XAF", symbole: "F" });
});

test("notes and coins are counted in minor units, without those too small for the currency", () => {
  const valeurs = (code: string, decimales: number, nature: string) =>
    billetsEtPieces(resoudreDevise(code, { decimales }))
      .filter((coupure) => coupure.nature === nature)
      .map(({ valeur }) => valeur);
  // With two decimals the note of 500 is worth 50000 minor units.
  expect(valeurs("XOF", 2, "billet")).toContain(50000);
  expect(valeurs("MZN", 0, "piece")).toEqual([10, 5, 2, 1]);
  expect(valeurs("EUR", 2, "piece")).toEqual([200, 100, 50, 20, 10, 5, 2, 1]);
  // 500 exists both as a note and as a coin, so a value alone doesn't identify one: its nature is
  // needed too.
  expect(valeurs("XAF", 0, "billet")).toContain(500);
  expect(valeurs("XAF", 0, "piece")).toContain(500);
});
