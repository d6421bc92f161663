/*
 * Replays short invented histories of receptions, sales, returns and losses through the serial
 * number functions and checks what comes out of them. The builders make partial documents, cast to
 * their full types, that hold little more than what the replay reads. The registry built from them
 * then serves the checks at the till and at a reception, and the search. The last tests need no
 * registry: they give a sale or a form state directly.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import {
  avecNumeros,
  etatGarantieSerie,
  etatNumerosSerie,
  imeiValide,
  listeSeries,
  rechercherSerie,
  seriesEnStock,
  verifierSerieReception,
  verifierSerieVente,
} from "./series";

/**
 * Every event of a day falls at 10:00 UTC, so two events on the same day share one instant and
 * their order rests on the kind of event.
 */
const le = (jour: number) => `2024-05-${String(jour).padStart(2, "0")}T10:00:00.000Z`;
/**
 * Shared by the three builders, so no two documents get the same identifier, even across tests.
 */
let suivant = 0;
/**
 * The quantity follows the numbers given; `champs` is spread last and can replace any field, such
 * as the supplier or the reason.
 */
const mouvement = (jour: number, nature: string, series: string[], champs: object = {}) =>
  ({
    _id: `m${++suivant}`,
    creeLe: le(jour),
    nature,
    lignes: [{ articleId: "tel", quantite: series.length, series, cout: 900 }],
    ...champs,
  }) as unknown as Mouvement;
const vente = (jour: number, numero: string) =>
  ({
    _id: `v${++suivant}`,
    creeLe: le(jour),
    commandeId: "c1",
    nom: "Téléphone",
    garantie: 12,
    series: [{ articleId: "tel", numero }],
  }) as unknown as Ligne;
/**
 * Without `conso` the return puts nothing back on the shelves, and the number ends as `sorti`.
 */
const retour = (jour: number, numero: string, conso?: unknown[]) =>
  ({
    _id: `r${++suivant}`,
    creeLe: le(jour),
    numero: "AV-1",
    conso,
    series: [{ articleId: "tel", numero }],
  }) as unknown as Retour;
/**
 * For the state of a number, only the fact that this list isn't empty counts.
 */
const conso = [{ articleId: "tel", quantite: 1 }];

// Each case gives the collections that differ from empty ones, then the part of the state expected
// for AB1. Documents are sometimes listed out of order on purpose of the sort: the arrival of day
// 3 stands before the loss of day 2.
it.each<[string, Partial<Collections>, object]>([
  [
    "received twice under two writings: one number, the latest reception",
    {
      mouvements: [
        mouvement(1, "reception", ["ab 1"], { fournisseur: "Ancien" }),
        mouvement(2, "reception", ["AB1"], { fournisseur: "Neuf" }),
      ],
    },
    { statut: "stock", recuLe: le(2), fournisseur: "Neuf", cout: 900 },
  ],
  [
    "received and sold at the same instant: sold",
    { lignes: [vente(2, "ab1")], mouvements: [mouvement(2, "reception", ["AB1"])] },
    { statut: "vendu", vente: { le: le(2), commandeId: "c1", garantie: 12 } },
  ],
  [
    "returned broken at the instant of the sale: out",
    { lignes: [vente(2, "AB1")], retours: [retour(2, "AB1")] },
    { statut: "sorti", vente: undefined },
  ],
  [
    "returned to the shelf",
    { lignes: [vente(2, "AB1")], retours: [retour(3, "AB1", conso)] },
    { statut: "stock" },
  ],
  [
    "received again after an exit",
    { mouvements: [mouvement(3, "arrivee", ["AB1"]), mouvement(2, "perte", ["AB1"], { motif: "vol" })] },
    { statut: "stock", historique: [{ quoi: "perte", detail: "vol" }, { quoi: "reception" }] },
  ],
  [
    "sold an hour before its delivery, as the clocks tell: sold, and its supplier known",
    {
      lignes: [{ ...vente(2, "AB1"), creeLe: "2024-05-02T09:00:00.000Z" }],
      mouvements: [mouvement(2, "reception", ["AB1"], { fournisseur: "Neuf" })],
    },
    { statut: "vendu", vente: { commandeId: "c1" }, fournisseur: "Neuf" },
  ],
  [
    "sold without having been received, and bought back days later",
    { lignes: [vente(2, "AB1")], mouvements: [mouvement(5, "reception", ["AB1"])] },
    { statut: "stock", vente: undefined },
  ],
  ["never received: sold all the same", { lignes: [vente(2, "AB1")] }, { statut: "vendu" }],
])("replays the life of a number: %s", (_, donnees, attendu) => {
  const etat = etatNumerosSerie({ ...COLLECTIONS_VIDES, ...donnees }).get("AB1");
  // `toMatchObject` wants an expected key to exist even when its value is undefined, and the
  // replay deletes `vente`; the default put first lets a case state that no sale is left.
  expect({ vente: undefined, ...etat }).toMatchObject(attendu);
});

it("gives a number back when its sale is cancelled", () => {
  const ligne = vente(2, "AB1");
  const donnees = { ...COLLECTIONS_VIDES, mouvements: [mouvement(1, "reception", ["AB1"])], lignes: [ligne] };
  expect(etatNumerosSerie(donnees).get("AB1")?.statut).toBe("vendu");
  // The cancellation points to the line by its identifier alone. The sale then yields no event,
  // and the reception of day 1 decides again.
  const annulations = [{ ligneId: ligne._id } as Annulation];
  expect(etatNumerosSerie({ ...donnees, annulations }).get("AB1")?.statut).toBe("stock");
});

it("checks the numbers typed at the till and at a reception", () => {
  const registre = etatNumerosSerie({
    ...COLLECTIONS_VIDES,
    mouvements: [mouvement(1, "reception", ["AB1", "AB2", "AB3"]), mouvement(2, "perte", ["AB3"])],
    lignes: [vente(3, "AB2")],
  });
  const verdict = (numero: string, articleId = "tel", imei = false) => {
    // "ab 9" stands for a number already in the basket, written differently from the "ab9" tried
    // below.
    const lu = verifierSerieVente(numero, { articleId, exigeImei: imei }, registre, ["ab 9"]);
    return lu.statut === "refus" ? lu.motif : lu.statut;
  };
  // AB7 was never received, AB2 was sold on day 3 and AB3 lost on day 2; "a b 1" is AB1 once its
  // spaces are gone.
  expect([" ", "AB1", "ab9", "AB7", "AB2", "AB3", "a b 1"].map((n) => verdict(n))).toEqual([
    "vide",
    "ok",
    "panier",
    "inconnu",
    "vendu",
    "sorti",
    "ok",
  ]);
  // AB2 is sold too, but the article is compared before the status.
  expect(verdict("AB2", "autre")).toBe("article");
  // The last digit should be 8: with 7 the weighted sum is 59 instead of 60.
  expect(verdict("490154203237517", "tel", true)).toBe("imei");
  expect(imeiValide("49 015420 323751 8")).toBe(true);
  const recu = (numero: string) => verifierSerieReception(numero, false, registre, ["AB8"]);
  // AB2 is sold, and a reception accepts it, since a sold device may come back into stock.
  expect(["", "ab8", "AB1", "AB2"].map(recu)).toEqual(["vide", "doublon", "stock", "ok"]);
  expect(seriesEnStock(registre, "tel").map(({ numero }) => numero)).toEqual(["AB1"]);
  expect(listeSeries(" ab1, AB1;ab2\nab3 ")).toEqual(["AB1", "AB2", "AB3"]);
});

it("searches the exact number, then its end, then any part", () => {
  const registre = etatNumerosSerie({
    ...COLLECTIONS_VIDES,
    mouvements: [mouvement(1, "reception", ["1234A", "99123", "123", "5678"])],
  });
  const trouves = (texte: string) => rechercherSerie(registre, texte).map(({ numero }) => numero);
  // 1234A was received first, yet comes last because it only contains the text.
  expect(trouves("123")).toEqual(["123", "99123", "1234A"]);
  expect(trouves("12")).toEqual([]);
});

it("covers a unit sold up to the last day of its warranty", () => {
  const garantie = (vendueLe: string, mois: number | undefined, aujourdhui: string) =>
    etatGarantieSerie(
      { vente: { le: vendueLe, ligneId: "l", commandeId: "c", nom: "Téléphone", garantie: mois } },
      aujourdhui,
      "Africa/Douala",
    );
  const janvier = "2023-01-31T10:00:00.000Z";
  // A month after 31 January ends on 28 February, and that day is still covered.
  expect(garantie(janvier, 1, "2023-02-28")).toEqual({ fin: "2023-02-28", active: true });
  expect(garantie(janvier, 1, "2023-03-01")).toEqual({ fin: "2023-02-28", active: false });
  expect(garantie(janvier, undefined, "2023-02-01")).toBeUndefined();
});

it("counts the devices that leave by their numbers, until somebody types another quantity", () => {
  const sortie = { quantite: undefined, series: "" };
  const deux = avecNumeros(avecNumeros(sortie, "A1"), "A1 B2");
  // An empty quantity counts as zero numbers, so it follows to 2, then goes back to undefined
  // rather than 0.
  expect([deux.quantite, avecNumeros(deux, "").quantite]).toEqual([2, undefined]);
  // 5 differs from the single number typed before, so it is kept.
  expect(avecNumeros({ quantite: 5, series: "A1" }, "A1 B2").quantite).toBe(5);
});
