/*
 * Checks how typed phones become international digits, how they are displayed and put into chat
 * links, and which operator they belong to. Most of these results depend on the country of the
 * establishment, which some tests change through `reglerEssai`.
 */
import { afterEach, expect, test } from "vitest";
import { autreOperateurMz, operateurDuNumero } from "./operateurs";
import { reglerEssai } from "./reglagesEssai";
import {
  lienWhatsApp,
  lienWhatsAppLibre,
  normaliserTelephone,
  telephoneDeChamp,
  telephoneInternational,
} from "./telephones";

// Two tests below set another country, which must not carry over into the next ones.
afterEach(() => reglerEssai());

// An undefined country falls back on the establishment's. A prefix typed with the number wins over
// the country given: +225 stays Ivorian under CM. The leading 0 is kept for CI but dropped for GA.
test.each([
  ["+237 6 99 12 34 56", undefined, "237699123456"],
  ["00237699123456", undefined, "237699123456"],
  ["699 12 34 56", undefined, "237699123456"],
  ["12345", undefined, null],
  ["6991+23456", undefined, null],
  ["84 123 4567", "MZ", "258841234567"],
  ["84 123 4567", undefined, null],
  ["923 456 789", "AO", "244923456789"],
  ["07 01 02 03 04", "CI", "2250701020304"],
  ["+225 07 01 02 03 04", "CM", "2250701020304"],
  ["074 12 34 56", "GA", "24174123456"],
])("%j typed in %s is the number %s", (texte, pays, numero) =>
  expect(normaliserTelephone(texte, pays)).toBe(numero),
);

test("messages go to a number of the establishment's country", () => {
  // A function, not a value: the country is read at each call, so the same phone gives no link
  // before the setting changes and one after it.
  const lien = () => lienWhatsApp("77 123 45 67", "Prêt & payé");
  expect(lien()).toBeUndefined();
  expect(lienWhatsAppLibre("", "Bonjour")).toBe("https://wa.me/?text=Bonjour");
  reglerEssai({ parametres: { pays: "SN" } });
  expect(lien()).toBe("https://wa.me/221771234567?text=Pr%C3%AAt%20%26%20pay%C3%A9");
  // Half an emoji, left by a name that was cut.
  expect(lienWhatsAppLibre("", "Awa \ud83d, bonjour")).toBe("https://wa.me/?text=Awa%20%2C%20bonjour");
  // A landline too.
  expect(telephoneInternational("33 821 00 00")).toBe("221338210000");
});

test.each([
  ["237655123456", "orange"],
  ["237677123456", "mtn"],
  ["237640123456", "orange"],
  ["237620123456", null],
  ["258841234567", "mpesa"],
  ["244923456789", "mcx"],
  ["2250701020304", null],
])("%s belongs to %s", (numero, operateur) => {
  expect(operateurDuNumero(numero)).toBe(operateur);
});

test("a phone is written one way, however it was typed, and shows its country when it is another", () => {
  const affiches = (...telephones: string[]) => telephones.map(telephoneDeChamp);
  // The last number starts like a foreign prefix, 233, but its nine digits make a national number.
  expect(affiches("699123456", "+237 699 12 34 56", "237699123456", "233 42 11 22")).toEqual([
    "6 99 12 34 56",
    "6 99 12 34 56",
    "6 99 12 34 56",
    "2 33 42 11 22",
  ]);
  // What can't be grouped stays as it was typed, including a number too short or empty.
  expect(affiches("2250701020304", "+33612345678", "8012", "")).toEqual([
    "+225 07 01 02 03 04",
    "+33612345678",
    "8012",
    "",
  ]);
  reglerEssai({ parametres: { pays: "MZ" } });
  expect(affiches("841234567", "258841234567", "237699123456")).toEqual([
    "84 123 4567",
    "84 123 4567",
    "+237 6 99 12 34 56",
  ]);
});

test("other Mozambican wallets are told apart", () => {
  expect(["258861234567", "258821234567", "258841234567"].map(autreOperateurMz)).toEqual([
    "e-Mola",
    "mKesh",
    null,
  ]);
});
