/*
 * Pins the search, phone, e-mail and birthday rules with small literal cases. Several checks
 * filter a list down to the inputs that break the rule and expect nothing left, so a failure shows
 * the offending strings.
 */
import { expect, it } from "vitest";
import { anniversaireValide, joursAvantAnniversaire, libelleAnniversaire } from "./anniversaires";
import type { ClientDeCompte, ComptesClients } from "./comptesClients";
import { clientCorrespond, clientMemeTelephone, emailValide } from "./ficheClient";

const awa = {
  _id: "a",
  nom: "Awa Ngo",
  telephone: "677 12 34 56",
  carte: "CB7",
  actif: true,
} as ClientDeCompte;

it("finds a client by what one remembers of them", () => {
  const recherches = ["", "ngô", "cb7", "CB 7", "1234", "12 34"];
  expect(recherches.filter((texte) => !clientCorrespond(awa, texte))).toEqual([]);
  // "12" fails because digits count only from three on, and "cb" because a card must match whole.
  expect(["cb", "12", "essomba", "999"].filter((texte) => clientCorrespond(awa, texte))).toEqual([]);
});

it("recognises a phone with or without its country code", () => {
  const comptes = new Map([["a", { client: awa }]]) as unknown as ComptesClients;
  // Only the last nine digits are compared: 237677123456 ends in 677123456, as the stored number
  // does.
  expect(clientMemeTelephone(comptes, "+237677123456")).toBe(awa);
  expect(clientMemeTelephone(comptes, "+237677123456", "a")).toBeUndefined();
  // Under six digits there is nothing to compare, even though 3456 ends the stored number.
  expect(clientMemeTelephone(comptes, "3456")).toBeUndefined();
});

it("checks what is typed", () => {
  const justes = ["", "a@b.cm", "a.b@c-d.co.mz"];
  expect(justes.filter((email) => !emailValide(email))).toEqual([]);
  expect(["a@b", "a b@c.cm", "a@b.c", "@b.cm"].filter(emailValide)).toEqual([]);
  expect(["02-29", "12-31"].filter((jour) => !anniversaireValide(jour))).toEqual([]);
  expect(["02-30", "13-01", "1-1", "00-10"].filter(anniversaireValide)).toEqual([]);
});

it("counts the days to a birthday", () => {
  expect(joursAvantAnniversaire("05-10", "2024-05-10")).toBe(0);
  expect(joursAvantAnniversaire("01-02", "2023-12-30")).toBe(3);
  // Without a 29th, the day counts as 1 March: 27 to 28 February, then 1 March, makes 2.
  expect(joursAvantAnniversaire("02-29", "2023-02-27")).toBe(2);
  expect(joursAvantAnniversaire("02-29", "2024-02-27")).toBe(2);
  const libelle = (anniversaire?: string) => libelleAnniversaire(anniversaire, "2024-05-10");
  expect(["05-10", "05-11", "05-17", "05-18", undefined].map(libelle)).toEqual([
    "Anniversaire aujourd’hui",
    "Anniversaire demain",
    "Anniversaire dans 7 jours",
    null,
    null,
  ]);
});
