/*
 * Checks how amounts, payment means, typed numbers, names and paper numbers are read and written.
 * The language and the trial settings are state shared between tests: a test changes them midway
 * and the hook after each test sets them again. The last test compares two functions with each
 * other over a list of awkward names instead of with fixed results.
 */
import { afterEach, expect, test } from "vitest";
import { definirLangue } from "@/core/i18n/traduire";
import {
  formaterEcart,
  formaterMontant,
  formaterMontantSansSymbole,
  formaterPourcentage,
  montantPourExport,
  montantSigne,
  nomDevise,
  sansCoupure,
} from "./formats";
import { formatDuree, libelleDuree } from "./fuseaux";
import { moyensActifs, moyensPaiement } from "./moyensPaiement";
import { lireDecimalSaisi, lireNombre } from "./nombres";
import { numeroSuivant, prefixeTicket } from "./numeros";
import { reglerEssai } from "./reglagesEssai";
import { enMots, nomsIdentiques, normaliserTexte, numeroterNoms, premierMot } from "./textes";

// The first test ends in English with meticais; without this the following ones would start from
// there.
afterEach(() => {
  definirLangue("fr");
  reglerEssai();
});

test("amounts follow the establishment's currency and the language", () => {
  expect([formaterMontant(12500), formaterMontantSansSymbole(-12500)]).toEqual(["12 500 F", "-12 500"]);
  expect([montantPourExport(123456), nomDevise()]).toEqual([123456, "francs CFA"]);
  // Zero is where the two differ: a variance of 0 has no sign, a signed amount has a plus. The
  // escapes show that only `montantSigne` is asked here for no-break spaces.
  expect([formaterEcart(0), formaterEcart(-1500), montantSigne(0)]).toEqual([
    "0 F",
    "− 1 500 F",
    "+\u00a00\u00a0F",
  ]);
  // The space in "2 sacs" stays ordinary because a small letter follows the digit; those before
  // the colon, between groups of digits and before the F don't.
  expect(sansCoupure("Ngo : 2 sacs · 1 250 000 F · ticket 12")).toBe(
    "Ngo\u00a0: 2 sacs · 1\u00a0250\u00a0000\u00a0F · ticket 12",
  );
  // With two decimals the same 123456 means 1234.56 and is exported as text, with the separator of
  // the language; without decimals it stayed a number.
  reglerEssai({ parametres: { devise: "MZN" } });
  expect([montantPourExport(123456), formaterPourcentage(19.25)]).toEqual(["1234,56", "19,25 %"]);
  definirLangue("en");
  expect([montantPourExport(123456), formaterPourcentage(19.25), nomDevise()]).toEqual([
    "1234.56",
    "19.25%",
    "MZN",
  ]);
});

test("cash is always a payment means, first and accepted", () => {
  const wave = { id: "m-1", mode: "momo", nom: "Wave", actif: false } as const;
  expect(moyensPaiement({ moyens: [wave] }).map(({ id, actif }) => [id, actif])).toEqual([
    ["especes", true],
    ["m-1", false],
  ]);
  // Cash that is stored as switched off is still returned as active.
  const refusee = { id: "especes", mode: "especes", actif: false } as const;
  expect(moyensActifs({ moyens: [wave, refusee] }).map(({ id }) => id)).toEqual(["especes"]);
  expect(moyensActifs().map(({ id }) => id)).toEqual(["especes", "momo", "carte", "ardoise"]);
  expect(moyensActifs({ modes: ["cheque"] }).map(({ id }) => id)).toEqual(["especes", "cheque"]);
});

test("typed numbers, names and paper numbers", () => {
  // Empty and malformed entries give null, not 0, while `lireDecimalSaisi` drops the sign and the
  // unit.
  expect([lireNombre("1 234,5"), lireNombre(""), lireNombre("3x"), lireDecimalSaisi("-2,5 kg")]).toEqual([
    1234.5,
    null,
    null,
    2.5,
  ]);
  expect([normaliserTexte("Œufs Élevés"), enMots(" Prix d’Achat ")]).toEqual([
    "oeufs eleves",
    "prix d achat",
  ]);
  expect([nomsIdentiques("Éric ", "eric"), nomsIdentiques("Œufs CAFÉ", "oeufs cafe")]).toEqual([true, true]);
  // Digits tell names apart, and names in Arabic script must not both shrink to the same empty
  // text.
  expect([nomsIdentiques("Bière 33", "Bière 65"), nomsIdentiques("ماء", "خبز")]).toEqual([false, false]);
  expect(["Awa Diallo", "Dr Odile Ngono", "Mme Ngo", "Dr"].map(premierMot)).toEqual([
    "Awa",
    "Dr Odile",
    "Mme Ngo",
    "Dr",
  ]);
  // "P12-000050" belongs to another series although it starts with P1, and the entries without a
  // number are skipped: 9 + 1 gives 000010.
  expect(numeroSuivant(["P1-000009", "P12-000050", undefined, "P1-x"], "P1")).toBe("P1-000010");
  expect([prefixeTicket("poste:ab-12cd"), prefixeTicket("poste:")]).toEqual(["AB12", "P1"]);
  expect([formatDuree(59), formatDuree(120), libelleDuree(120), libelleDuree(65)]).toEqual([
    "59 min",
    "2 h 00",
    "2 h",
    "1 h 05",
  ]);
});

test("names that are the same get the same number, whatever they are made of", () => {
  const noms = [
    "",
    " ",
    "\u0000",
    "\u200b",
    "\u0301",
    "-",
    "- -",
    "'",
    "’",
    "<img onerror>",
    "🍺",
    "🍺🍺",
    "🍻",
    "Éric",
    " eric ",
    "E\u0301RIC",
    "er-ic",
    "er ic",
    "er\u00a0ic",
    "er\u200bic",
    "eric\u0000",
    "eric.",
    "érïç",
    "Œufs",
    "oeufs",
    "OEUFS",
    "Œ",
    "æ",
    "ae",
    "Straße",
    "strasse",
    "ﬁlet",
    "filet",
    "ø",
    "o",
    "ı",
    "i",
    "İ",
    "Bière 33",
    "biere ３３",
    "Bière ³³",
    "Bière 65",
    "½",
    "1/2",
    "ماء",
    "مَاء",
    "خبز",
    "水",
    "ガ",
    "が",
    "か",
    "ñ",
    "n",
    "ŋ",
    "ɔ",
    "Ɔ",
    "ᴇ",
    "e",
    "Å",
    "Å",
    "Ω",
    "Ω",
    "a\u0323\u0302",
    "ậ",
    "\ud800",
    "a\ud800",
  ];
  const numeros = numeroterNoms(noms);
  // Takes each pair both ways, and each name with itself. Equal numbers are transitive, so
  // `nomsIdentiques` has to be so as well over this list. The names are repeated in both arrays so
  // that a failure shows which pair broke.
  for (const a of noms)
    for (const b of noms)
      expect([a, b, numeros.get(a) === numeros.get(b)]).toEqual([a, b, nomsIdentiques(a, b)]);
  // The loop would also pass if both functions told all names apart; this requires that some share
  // a number.
  expect(new Set(numeros.values()).size).toBeLessThan(noms.length);
});
