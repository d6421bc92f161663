/*
 * Checks the path from a French key to the shown text: dictionary, then templates for texts that
 * arrive filled, then the French itself, with its elisions and plurals. Language, dictionaries and
 * templates are module state: each test starts in French, but catalogues added by earlier tests
 * stay.
 */
import { afterEach, beforeAll, expect, test } from "vitest";
import { compilerGabarits } from "./gabarits";
import {
  ajouterCatalogue,
  definirLangue,
  enFrancais,
  type Langue,
  texteDecimal,
  traduire,
  traduirePluriel,
} from "./traduire";

beforeAll(() => {
  ajouterCatalogue("en", {
    "Confirmé¦rdv": "Confirmed",
    "{n} vente": "{n} sale",
    "{n} ventes": "{n} sales",
    "{n} mois¦un": "{n} month",
    "{n} mois": "{n} months",
    "Client parti": "Customer left",
    "{qte} de {nom}": "{nom}: {qte}",
  });
  // The template with the most fixed characters is tried first, so the one with "Devis refusé"
  // comes before the two shorter ones that would also match its texts.
  compilerGabarits("en", {
    "{montant} — {motif}": "{montant} – {motif}",
    "{n} × {nom} — {motif}": "{n} × {nom} – {motif}",
    "{n} × {nom} — Devis refusé : {motif}": "{n} × {nom} – Quote declined: {motif}",
    "Réessayez dans {n} minute.": "Try again in {n} minute.",
    "Réessayez dans {n} minutes.": "Try again in {n} minutes.",
    "Note (interne) : {note}": "Note: {note} {autre}",
  });
});
afterEach(() => definirLangue("fr"));

test("a text shows in the language of the run, without its hint, with its variables", () => {
  expect(traduire("Confirmé¦rdv")).toBe("Confirmé");
  // A value goes in as it is: neither a hole nor a replacement pattern inside it is expanded.
  expect(traduire("Poste « {nom} »", { nom: "{nom} $& 2" })).toBe("Poste « {nom} $& 2 »");
  expect(traduire("Poste « {nom} »", {})).toBe("Poste « {nom} »");
  definirLangue("en");
  expect(traduire("Confirmé¦rdv")).toBe("Confirmed");
  expect(traduire("Confirmé¦événement")).toBe("Confirmé");
  expect(traduire("{qte} de {nom}", { nom: "Ndolé", qte: 1.5 })).toBe("Ndolé: 1.5");
  // Dictionaries are maps, so a name that plain objects inherit is not taken for a translation.
  expect(traduire("constructor")).toBe("constructor");
});

// "Yvette" elides because a consonant follows its y, "Yaya" does not. In "possède" the "de" ends a
// longer word and must stay whole.
test.each([
  ["La caisse de {nom}", "Awa", "La caisse d’Awa"],
  ["La paie de {nom}", "août", "La paie d’août"],
  ["Pendant que {nom} encaisse", "Élodie", "Pendant qu’Élodie encaisse"],
  ["La caisse de {nom}", "Yvette", "La caisse d’Yvette"],
  ["La caisse de {nom}", "Yaya", "La caisse de Yaya"],
  ["La caisse de {nom}", "Ouattara", "La caisse de Ouattara"],
  ["La caisse de {nom}", "Joël", "La caisse de Joël"],
  ["Il possède {nom}", "Awa", "Il possède Awa"],
])("« %s » reads well with %s", (texte, nom, attendu) => {
  expect(traduire(texte, { nom })).toBe(attendu);
  expect(enFrancais(texte, { nom })).toBe(texte.replace("{nom}", nom));
});

// Portuguese has no catalogue here: 1.5 picks the plural, which shows in French with a decimal
// comma.
test.each<[Langue, number, string]>([
  ["fr", 0, "0 vente"],
  ["fr", -1, "-1 vente"],
  ["fr", 0.5, "0,5 vente"],
  ["fr", 2, "2 ventes"],
  ["en", 0, "0 sales"],
  ["en", 0.5, "0.5 sales"],
  ["en", -1, "-1 sale"],
  ["pt", 1.5, "1,5 ventes"],
])("in %s, %d is counted as « %s »", (langue, n, attendu) => {
  definirLangue(langue);
  expect(traduirePluriel(n, "{n} vente", "{n} ventes")).toBe(attendu);
});

test("a count can show as another text than the one that chose its form", () => {
  // The form is chosen from 2500; the given `n` then replaces it in the text.
  expect(traduirePluriel(2500, "{n} vente", "{n} ventes", { n: "2 500" })).toBe("2 500 ventes");
  definirLangue("en");
  expect(traduirePluriel(1, "{n} mois¦un", "{n} mois")).toBe("1 month");
  expect(texteDecimal(2.5)).toBe("2.5");
});

// Each text is translated twice, the second time from the cache. A captured reason is translated
// only when the dictionary has it, and a hole that the French template lacks, like {autre}, stays
// visible.
test.each([
  ["2 × Bière — Devis refusé : Client parti", "2 × Bière – Quote declined: Customer left"],
  ["2 × Bière — Client parti", "2 × Bière – Customer left"],
  ["1 500 FCFA — Autre raison", "1 500 FCFA – Autre raison"],
  ["Réessayez dans 5 minutes.", "Try again in 5 minutes."],
  ["Réessayez dans -1\u00a0500,25 minutes.", "Try again in -1\u00a0500,25 minutes."],
  ["Réessayez dans quelques minutes.", "Réessayez dans quelques minutes."],
  ["Note (interne) : deux\nlignes", "Note: deux\nlignes {autre}"],
])("a text that arrives filled is recognised: %s", (recu, attendu) => {
  definirLangue("en");
  expect(traduire(recu)).toBe(attendu);
  expect(traduire(recu)).toBe(attendu);
});

test("a long text that matches no template holds nothing up", () => {
  definirLangue("en");
  compilerGabarits("en", { "{nom} : {a} → {b}, {c}.": "{nom}" });
  // It ends with a comma and a space instead of the template's full stop, so it is refused before
  // the costly expression runs.
  const colle = "Motif : à → de, ".repeat(1_000);
  expect(traduire(colle) === colle).toBe(true);
});

test("a text that matched nothing is looked up again once a catalogue brings it", () => {
  definirLangue("es");
  compilerGabarits("es", { "Solde : {montant}": "Saldo: {montant}" });
  // This miss is cached too; compiling the next template must empty the cache, or the second
  // lookup would still find nothing.
  expect(traduire("Reste : 300")).toBe("Reste : 300");
  compilerGabarits("es", { "Reste : {montant}": "Falta: {montant}" });
  expect(traduire("Reste : 300")).toBe("Falta: 300");
});
