import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { categoriesDepenses, choisirComptes } from "./categoriesDepenses";
import { compteDepense } from "./comptesDepenses";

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
  expect(compteDepense({ categorie, motif })).toBe(compte);
});

test("the owner's choice comes first, and those of categories that no list shows any more stay", () => {
  const comptes = { Transport: "624", Ancienne: "622", Fausse: "999" };
  expect(compteDepense({ categorie: "Transport", motif: "taxi" }, comptes)).toBe("624");
  expect(compteDepense({ categorie: "Fausse", motif: "taxi" }, comptes)).toBe("618");
  const choix = new Map([
    ["Transport", ""],
    ["Gaz", "6053"],
  ]);
  expect(choisirComptes(comptes, choix)).toEqual({ Ancienne: "622", Fausse: "999", Gaz: "6053" });
  const { mouvementsCaisse } = listesEssai({
    mouvementsCaisse: Array.from({ length: 50 }, (_, n) => ({ categorie: n % 2 ? `Usage ${n}` : "Gaz" })),
  });
  const proposees = categoriesDepenses({ categories: ["Loyer", "Gaz"] }, mouvementsCaisse);
  expect(proposees.slice(0, 3)).toEqual(["Loyer", "Gaz", "Usage 1"]);
});
