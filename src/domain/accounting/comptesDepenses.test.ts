/*
 * Checks how an expense finds its account: by the words of its category and reason, by the owner's
 * choice, and by the day from which that choice holds. The later tests pass the settings returned
 * by choisirComptes back into compteDepense, so writing and reading of dated choices are tested
 * together. Expected accounts rely on the order of the word list, and a word added there can
 * change them.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { listesEssai } from "@/core/data/listesEssai";
import { categoriesDepenses, choisirComptes } from "./categoriesDepenses";
import { compteDepense } from "./comptesDepenses";

// Several rows guard a rule rather than a word. "Taxi moto" wins over a reason that speaks of
// wages, as the category is read first. Cleaning products go to 6054 although "entretien" alone
// means 624. "parents" and "different" contain "rent" but not as a word. "constructor" has to be
// treated like any unknown name.
test.each([
  ["Salaires", "", "661"],
  ["", "Facture électricité mars", "6052"],
  ["Divers", "achat de savon", "6054"],
  ["Taxi moto", "paie du gardien", "618"],
  ["Réparation", "", "624"],
  ["", "Produits d’entretien", "6054"],
  ["", "frais de transport bancaire", "618"],
  ["bureau", "imprimés", "658"],
  ["", "location de bâche", "622"],
  ["Staff salaries", "", "661"],
  ["", "Rent of the shop", "622"],
  ["", "parents of a client, a different event", "658"],
  ["Limpieza", "jabón", "6054"],
  ["", "Conta da eletricidade", "6052"],
  ["Sueldos", "recibo de la luz", "661"],
  ["", "recibo de la luz", "6052"],
  ["constructor", "__proto__", "658"],
  ["", "", "658"],
])("an expense for %s %s goes to %s%s", (categorie, motif, compte) => {
  // Without settings and a day, the words alone decide.
  expect(compteDepense({ categorie, motif })).toBe(compte);
});

test("the owner's choice comes first, and those of categories that no list shows any more stay", () => {
  const tresorerie = { comptes: { Transport: "624", Ancienne: "622", Fausse: "999" } };
  const le = { tresorerie, jour: "2027-01-31" } as const;
  expect(compteDepense({ categorie: "Transport", motif: "taxi" }, le)).toBe("624");
  // 999 is no account, so the choice is passed over and "taxi" in the reason gives 618.
  expect(compteDepense({ categorie: "Fausse", motif: "taxi" }, le)).toBe("618");
  // An empty account withdraws the choice for Transport, and Gaz gets a new one.
  const choix = new Map([
    ["Transport", ""],
    ["Gaz", "6053"],
  ]);
  const { comptes } = choisirComptes(tresorerie, choix, "2027-02-01");
  // Categories that the choice doesn't mention are kept as they were, even with an account that
  // doesn't exist.
  expect(comptes).toEqual({ Ancienne: "622", Fausse: "999", Gaz: "6053" });
  // Half of the 50 movements repeat "Gaz", the others have 25 different names. "Gaz" is to appear
  // once, at its place in the settings.
  const { mouvementsCaisse } = listesEssai({
    mouvementsCaisse: Array.from({ length: 50 }, (_, n) => ({ categorie: n % 2 ? `Usage ${n}` : "Gaz" })),
  });
  const proposees = categoriesDepenses({ categories: ["Loyer", "Gaz"] }, mouvementsCaisse);
  expect(proposees.slice(0, 3)).toEqual(["Loyer", "Gaz", "Usage 1"]);
});

test("an account holds from the first day for which it was chosen, in whatever order months are put right", () => {
  const choisir = (tresorerie: ReglagesTresorerie, depuis: Jour, compte: string, categorie = "Bois") =>
    choisirComptes(tresorerie, new Map([[categorie, compte]]), depuis);
  // Reads the account on both sides of two limits, the start of January and the start of March. No
  // word is known for "Bois", so 658 means that no choice applies.
  const parMois = (tresorerie: ReglagesTresorerie) =>
    (["2026-12-31", "2027-01-01", "2027-02-28", "2027-03-01"] as const).map((jour) =>
      compteDepense({ categorie: "Bois" }, { tresorerie, jour }),
    );
  const mars = choisir({}, "2027-03-01", "6053");
  expect(parMois(mars)).toEqual(["658", "658", "658", "6053"]);
  // A choice for another category splits the time before March once more, without touching "Bois".
  const autre = choisir(mars, "2027-02-01", "618", "Glace");
  expect(parMois(autre)).toEqual(["658", "658", "658", "6053"]);
  // A choice from an earlier day also replaces those made for later days: March goes from 6053 to
  // 601.
  const janvier = choisir(autre, "2027-01-01", "601");
  expect(parMois(janvier)).toEqual(["658", "601", "601", "601"]);
  // Withdrawing the choice from March on leaves January and February at 601.
  expect(parMois(choisir(janvier, "2027-03-01", ""))).toEqual(["658", "601", "601", "658"]);
});
