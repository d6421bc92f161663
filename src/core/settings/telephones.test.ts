import { afterEach, expect, test } from "vitest";
import { reglerEssai } from "./reglagesEssai";
import {
  autreOperateurMz,
  formaterTelephone,
  lienWhatsApp,
  lienWhatsAppLibre,
  normaliserTelephone,
  operateurDuNumero,
  telephoneInternational,
} from "./telephones";

afterEach(() => reglerEssai());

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
  ["237655123456", "orange", "6 55 12 34 56"],
  ["237677123456", "mtn", "6 77 12 34 56"],
  ["237640123456", "orange", "6 40 12 34 56"],
  ["237620123456", null, "6 20 12 34 56"],
  ["258841234567", "mpesa", "84 123 4567"],
  ["244923456789", "mcx", "923 456 789"],
  ["2250701020304", null, "+2250701020304"],
])("%s belongs to %s and is shown as %s", (numero, operateur, affiche) => {
  expect(operateurDuNumero(numero)).toBe(operateur);
  expect(formaterTelephone(numero)).toBe(affiche);
});

test("other Mozambican wallets are told apart", () => {
  expect(["258861234567", "258821234567", "258841234567"].map(autreOperateurMz)).toEqual([
    "e-Mola",
    "mKesh",
    null,
  ]);
});
