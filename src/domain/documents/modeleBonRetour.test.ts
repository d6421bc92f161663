/*
 * Builds a return note through rendre, varying the credit, the right to see it and the reason. The
 * full paper is compared first, then the two cases in which the credit must be absent.
 */
import { expect, it } from "vitest";
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { Mouvement } from "@/core/data/documents/stock";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { modeleBonRetour } from "./modeleBonRetour";

const rendre = (avoir: number, avecAvoir: boolean, note?: string) =>
  modeleBonRetour({
    emetteur: { ...reglagesEtablissement(), fuseau: "Africa/Douala" },
    retour: {
      mouvement: {
        // Past midnight where the establishment is.
        creeLe: "2027-01-31T23:30:00Z",
        lignes: [
          { articleId: "a", quantite: 2.5 },
          { articleId: "parti", quantite: 2, series: ["IM1", "IM2"] },
        ],
        note,
      } as Mouvement,
      numero: "BR-270131-1B2C",
      fournisseur: "Quincaillerie",
      avoir,
    },
    articles: new Map([["a", { nom: "Ciment", unite: "sac" } as Article]]),
    fournisseur: { nom: "QUINCAILLERIE", niu: "M01", telephone: "237699001122" } as Fournisseur,
    avecAvoir,
  });

it("tells the credit only where there is one, to those who may know it", () => {
  const bon = rendre(4500, true, "Sacs déchirés");
  // "parti" has no article in the map, so it gets the general name and a bare number; its serials
  // go on a second line.
  expect(bon.lignes.map(({ cellules }) => cellules)).toEqual([
    ["Ciment", "2,5 sacs"],
    ["Article\nIM1, IM2", "2"],
  ]);
  // 23:30 UTC is already 00:30 on 1 February in Douala. The supplier's name comes from the return,
  // the phone and NIU from the record.
  expect(bon).toMatchObject({
    infos: ["Date : 1er février 2027"],
    client: { nom: "Quincaillerie", lignes: ["6 99 00 11 22", "NIU : M01"] },
    totaux: [{ libelle: "Avoir accordé", valeur: "4 500 F" }],
    mentions: "Motif : Sacs déchirés\nMarchandise rendue au fournisseur, qui en accuse réception.",
  });
  // A credit of 0 and a reader without the right both leave totaux out.
  for (const sans of [rendre(0, true), rendre(4500, false)]) expect(sans.totaux).toBeUndefined();
});
