import { expect, it } from "vitest";
import { depensesValideesAPayer, groupeLigneDemande, memesLignesDemande } from "./demandesAchat";

it("groups what is asked by usual supplier", () => {
  const fournisseurs = new Map([
    ["riz", "f1"],
    ["sel", ""],
  ]);
  const groupe = (articleId?: string) => groupeLigneDemande({ articleId }, fournisseurs);
  expect(["riz", "sel", "disparu", undefined].map(groupe)).toEqual(["f1", "", "~libres", "~libres"]);
  const lignes = [{ articleId: "riz", nom: "Riz", quantite: 2 }];
  expect(memesLignesDemande(lignes, [{ ...lignes[0]! }])).toBe(true);
  expect(memesLignesDemande(lignes, [{ ...lignes[0]!, quantite: 3 }])).toBe(false);
  expect(memesLignesDemande(lignes, [...lignes, ...lignes])).toBe(false);
});

it("hands the till the approved expenses, oldest first", () => {
  const etat = (creeLe: string, nature: string, statut: string) => ({ demande: { creeLe, nature }, statut });
  const etats = [
    etat("3", "depense", "validee"),
    etat("1", "achat", "validee"),
    etat("2", "depense", "payee"),
    etat("1", "depense", "validee"),
  ];
  expect(depensesValideesAPayer(etats)).toEqual([etats[3], etats[0]]);
});
