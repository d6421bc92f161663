/*
 * Follows one article with serial numbers from its reception to an empty stock, checking which
 * numbers an exit has to give. The steps build on one another, and charger runs after each
 * movement so that the store read next includes it.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { etatNumerosSerie, seriesEnStock } from "@/domain/stock/series";
import { enregistrerMouvementStock } from "@/writers/stock/mouvements";
import { type Ajustement, enregistrerAjustement, verifierAjustement } from "./ajustement";
import { niveauArticle } from "./compterArticle";

appareilNeuf();

const articleId = "article:telephone";

test("devices leave the stock under their numbers, and those that never had one without", async () => {
  await baseCatalogue.put({
    _id: articleId,
    type: "article",
    nom: "Téléphone",
    unite: "pièce",
    serie: "serie",
    actif: true,
    cout: 60_000,
    creeLe: "2020-01-01T00:00:00.000Z",
  } as never);
  // Makes a level of 4 with 3 known numbers: one unit has none.
  const lignes = [
    { articleId, quantite: 3, series: ["SN1", "SN2", "SN3"] },
    { articleId, quantite: 1 },
  ];
  await enregistrerMouvementStock(
    { nature: "reception", lignes },
    "utilisateur:awa",
    `mouvement:${nouvelId()}`,
  );
  await charger();

  const sortie = (quantite: number, series: string) =>
    ({
      genre: "sortie",
      articleId,
      quantite,
      series,
      motif: "vol",
      fournisseur: "",
      lot: "",
      note: "",
    }) as Ajustement;
  const refus = (quantite: number, series: string) => verifierAjustement(sortie(quantite, series), "").series;
  const manque = "Indiquez le numéro de chaque appareil retiré.";
  // One unit may leave unnamed, 2 need at least one number, and two numbers are too many for 1
  // unit. Taking all 4 needs none typed. Asking for 5 with three numbers passes, as no more are
  // known.
  expect([
    refus(4, ""),
    refus(1, ""),
    refus(2, ""),
    refus(1, "sn1 sn2"),
    refus(2, "sn2"),
    refus(5, "sn1 sn2 sn3"),
  ]).toEqual([false, false, manque, manque, false, false]);

  const cle = nouvelId();
  await enregistrerAjustement(sortie(1, " sn2 "), cle);
  await charger();
  const presents = seriesEnStock(etatNumerosSerie(donneesLocales.getState()), articleId);
  expect([niveauArticle(articleId)?.quantite, ...presents.map(({ numero }) => numero)]).toEqual([
    3,
    "SN1",
    "SN3",
  ]);
  expect(refus(1, "sn2")).toBe("SN2 n’est pas en stock pour Téléphone.");
  // The same try, were its answer lost.
  expect(verifierAjustement(sortie(1, "sn2"), cle).series).toBe(false);

  // The 3 left are the whole level, so SN1 and SN3 go without being typed.
  await enregistrerAjustement(sortie(3, ""), nouvelId());
  await charger();
  expect(seriesEnStock(etatNumerosSerie(donneesLocales.getState()), articleId)).toEqual([]);
});
