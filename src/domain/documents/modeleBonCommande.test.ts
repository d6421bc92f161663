/*
 * Builds one order through commander and compares its rows, total and supplier block with what the
 * paper should show. The three rows cover a quantity that fills whole crates, an article absent
 * from the map and a quantity that doesn't fill whole crates. The same rows then serve to check
 * the paper without prices.
 */
import { expect, it } from "vitest";
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { BonCommande, LigneBonCommande } from "@/core/data/documents/stock";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { modeleBonCommande } from "./modeleBonCommande";

const casier = { nom: "Bière", unite: "bouteille", conditionnement: { nom: "casier", quantite: 24 } };

const commander = (lignes: LigneBonCommande[], avecPrix = true) =>
  modeleBonCommande({
    emetteur: reglagesEtablissement(),
    bon: {
      numero: "BC-1",
      creeLe: "2027-01-01T10:00:00Z",
      fournisseur: "Brasserie",
      lignes,
    } as BonCommande,
    articles: new Map([["a", casier as unknown as Article]]),
    fournisseur: { nom: "BRASSERIE", telephone: "677", email: "a@b.cm" } as Fournisseur,
    telephone: "699",
    avecPrix,
  });
const rangees = ({ lignes }: ReturnType<typeof commander>) =>
  lignes.map(({ cellules }) => cellules.join(" | "));

it("orders with prices only for who sees them, and only where one is known", () => {
  const lignes = [
    { articleId: "a", quantite: 48, cout: 350.25 },
    { articleId: "parti", quantite: 3 },
    { articleId: "a", quantite: 30, cout: 350 },
  ];
  const bon = commander(lignes);
  // 48 bottles fill 2 crates of 24, priced 350.25 × 24 = 8 406 each; 30 is no multiple of 24, so
  // that row stays in bottles.
  expect(rangees(bon)).toEqual([
    "Bière | 2 casiers (48 bouteilles) | 8 406 F / casier | 16 812 F",
    "Article | 3 | — | —",
    "Bière | 30 bouteilles | 350 F | 10 500 F",
  ]);
  expect(bon.totaux).toEqual([{ libelle: "Total prévu", valeur: "27 312 F", net: true }]);
  // The order's own name and the given telephone win over "BRASSERIE" and "677" in the record.
  expect(bon.client).toEqual({ etiquette: "Fournisseur", nom: "Brasserie", lignes: ["699 · a@b.cm"] });

  // Either avecPrix is false, or the one row kept has no cost.
  for (const sansPrix of [commander(lignes, false), commander(lignes.slice(1, 2))])
    expect([sansPrix.colonnes.length, sansPrix.lignes[0]?.cellules.length, sansPrix.totaux]).toEqual([
      2,
      2,
      undefined,
    ]);
});
