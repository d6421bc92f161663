/*
 * Checks how the lots in stock follow from the documents, and what is then served, counted,
 * blocked or traced. Small builders make documents dated in May 2024 for a single perishable
 * article, and `histoire` places them in otherwise empty collections. Results are mostly compared
 * as short texts made by `nommer`, in the order the code returns them, so the order of lots is
 * tested along with their quantities.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { PartLot } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { Inventaire, LigneMouvement, Mouvement, RappelLot } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { deuxChiffres } from "@/core/settings/nombres";
import { etatLot, quantitesBloquees, tracerLot } from "./lots";
import { lotsComptes, lotsEnStock, servirLots } from "./lotsEnStock";
import { stockCourant } from "./niveaux";
import { calculerStock } from "./niveauxEssai";

/** Noon of a day of May 2024. */
const le = (jour: number) => `${jourMai(jour)}T12:00:00.000Z`;
/**
 * Two digits keep the days in calendar order when they are compared as text.
 */
const jourMai = (jour: number): Jour => `2024-05-${deuxChiffres(jour)}`;
/**
 * Shared by all the builders of documents, so no two of them in this file get the same id from it.
 */
let suivant = 0;
const mouvement = (jour: number, nature: string, ligne: Partial<LigneMouvement>) =>
  ({
    _id: `m${++suivant}`,
    creeLe: le(jour),
    nature,
    lignes: [{ articleId: "doli", ...ligne }],
  }) as Mouvement;
const reception = (jour: number, quantite: number, lot?: string, expire?: number) =>
  mouvement(jour, "reception", { quantite, lot, peremption: expire && jourMai(expire) } as LigneMouvement);
const part = (qte: number, lot?: string, expire?: number): PartLot => ({
  articleId: "doli",
  qte,
  ...(lot && { lot }),
  ...(expire && { peremption: jourMai(expire) }),
});
/**
 * Without `lots` the sale doesn't say what it took, and the stock has to suppose it.
 */
const vente = (jour: number, quantite: number, lots?: PartLot[]) =>
  ({
    _id: `l${++suivant}`,
    creeLe: le(jour),
    qte: quantite,
    conso: [{ articleId: "doli", quantite }],
    ...(lots && { lots }),
  }) as unknown as Ligne;
const comptage = (jour: number, compte: number, lots?: PartLot[]) =>
  ({
    _id: `i${++suivant}`,
    creeLe: le(jour),
    lignes: [{ articleId: "doli", compte, lots }],
  }) as unknown as Inventaire;
/**
 * Dated the first of May by default, before the deliveries, so it is already in force for every
 * sale.
 */
const rappel = (lot: string, jour = 1, articleId = "doli") =>
  ({ _id: `r${++suivant}`, articleId, lot, creeLe: le(jour) }) as RappelLot;

const article = { _id: "doli", creeLe: le(1), cout: 1, seuil: 0, actif: true, perissable: true } as Article;
const histoire = (listes: Partial<Collections>): Collections => ({
  ...COLLECTIONS_VIDES,
  articles: [article],
  ...listes,
});
/**
 * Shows the lot's name, or else its date, or else "?", then the quantity: "vieux 2", "? 3".
 */
const nommer = (lots: readonly PartLot[]) =>
  lots.map(({ lot, peremption, qte }) => `${lot ?? peremption ?? "?"} ${qte}`);

const ancienEtNeuf = [reception(2, 10, "vieux", 15), reception(3, 10, "neuf", 28)];
/**
 * Takes the whole of "vieux", so any "vieux" found afterwards has come back.
 */
const rendue = vente(4, 10, [part(10, "vieux", 15)]);

// In the first case, the sale of day 4 takes 7 of the 10 "vieux". On day 18 these have expired, so
// 2 "neuf" go, and the loss of day 19 takes an expired one: 2 and 8 remain. In the count case, 24
// are found of 30: the 6 missing are taken from "perime", which leaves 4 there.
it.each<[string, Partial<Collections>, string[]]>([
  [
    "a sale took the first to expire of those that could be sold that day, a loss what had expired",
    {
      mouvements: [...ancienEtNeuf, mouvement(19, "perte", { quantite: 1 })],
      lignes: [vente(4, 7), vente(18, 2)],
    },
    ["vieux 2", "neuf 8"],
  ],
  [
    "a sale that undated goods cover leaves what has expired",
    { mouvements: [reception(2, 9), reception(3, 2, "vieux", 15)], lignes: [vente(18, 4)] },
    ["vieux 2"],
  ],
  [
    "what was recalled by then wasn't sold",
    { mouvements: ancienEtNeuf, lignes: [vente(6, 4)], rappelsLots: [rappel(" VIEUX ", 5)] },
    ["vieux 10", "neuf 6"],
  ],
  [
    "what had expired by a count was sold before, unless more was found",
    { mouvements: [reception(2, 10, "perime", 4), ...ancienEtNeuf], inventaires: [comptage(6, 24)] },
    ["perime 4", "vieux 10", "neuf 10"],
  ],
  [
    "a return finds its lots through its sale",
    {
      mouvements: ancienEtNeuf,
      lignes: [rendue],
      retours: [
        {
          creeLe: le(5),
          conso: [{ articleId: "doli", quantite: 4 }],
          lignes: [{ ligneId: rendue._id, qte: 4 }],
        } as unknown as Retour,
      ],
    },
    ["vieux 4", "neuf 10"],
  ],
])("supposes of documents without lots that %s", (_, listes, attendu) => {
  expect(nommer(lotsEnStock(histoire(listes)))).toEqual(attendu);
});

it("finds in its lot once what came back while another device cancelled its sale, or took it back too", () => {
  const lots = [part(10, "vieux", 15)];
  const retour = (jour: number) => {
    const conso = [{ articleId: "doli", quantite: 10 }];
    const lignes = [{ ligneId: rendue._id, qte: 10 }];
    return { _id: `retour:${jour}`, creeLe: le(jour), conso, lots, lignes } as unknown as Retour;
  };
  const annulations = [{ _id: "a", ligneId: rendue._id, creeLe: le(6) } as Annulation];
  const vendu = { mouvements: ancienEtNeuf, lignes: [rendue] };
  // Both pairs bring back the same ten boxes. Adding up the two documents would give 20 "vieux",
  // more than was ever delivered.
  for (const suite of [{ retours: [retour(5)], annulations }, { retours: [retour(5), retour(6)] }])
    expect(nommer(lotsEnStock(histoire({ ...vendu, ...suite })))).toEqual(["vieux 10", "neuf 10"]);
});

// Each step adds documents to those of the steps before, so the expected lots depend on the order
// of the list.
it("follows the store: sales before their delivery, a clock that ran ahead, a count that finds nothing, a lot without a date", () => {
  let donnees = histoire({ mouvements: [reception(2, 3, "vieux", 15)], lignes: [vente(3, 5, [part(5)])] });
  const sauf = donnees.lignes[0]!._id;
  // Their recipe names the article twice.
  const conso = [1, 1].map((quantite) => ({ articleId: "doli", quantite }));
  const misesDeCote = {
    _id: "b",
    ligneId: "b",
    creeLe: le(7),
    conso,
    lots: [part(2, "rendu")],
  } as Annulation;
  // The first sale takes 5 of 3, so the next delivery of 10 leaves 8. "avance" is sold before it
  // is delivered: 2 of its 5 are owed, and 3 remain. Cancelling the sale of day 3 adds nothing,
  // since the count of day 5 found an empty shelf. The last cancellation names a sale absent from
  // the lists, so its own lots are used, and its two lines of 1 match "rendu 2". After the recall
  // of "B7", the sale of day 9 can only take "rendu".
  const etapes: [Partial<Collections>, string[]][] = [
    [{}, []],
    [{ mouvements: [reception(4, 10, "neuf", 28)] }, ["neuf 8"]],
    [{ lignes: [vente(4, 2, [part(2, "avance", 27)])] }, ["neuf 8"]],
    [{ mouvements: [reception(5, 5, "avance", 27)] }, ["avance 3", "neuf 8"]],
    [{ inventaires: [comptage(5, 0, [])] }, []],
    [{ annulations: [{ _id: "a", ligneId: sauf, creeLe: le(6) } as Annulation] }, []],
    [{ mouvements: [reception(7, 6, "B7")] }, ["B7 6"]],
    [{ annulations: [misesDeCote] }, ["rendu 2", "B7 6"]],
    [{ rappelsLots: [rappel("b7", 8)] }, ["rendu 2", "B7 6"]],
    [{ lignes: [vente(9, 1)] }, ["rendu 1", "B7 6"]],
  ];
  for (const [ajouts, attendu] of etapes) {
    for (const [nom, documents] of Object.entries(ajouts))
      donnees = { ...donnees, [nom]: [...donnees[nom as "lignes"], ...(documents as Ligne[])] };
    expect(nommer(lotsEnStock(donnees))).toEqual(attendu);
    // The levels must also agree at every step with those that `calculerStock` gives for the same
    // documents.
    expect(stockCourant(donnees)).toEqual(calculerStock(donnees));
  }
  // Recalled goods stay in the stock, but are counted as blocked: the 6 of "B7".
  expect(quantitesBloquees(lotsEnStock(donnees), jourMai(9), donnees.rappelsLots)).toEqual(
    new Map([["doli", 6]]),
  );
});

it("tells which lots goods take, from one line to the next", () => {
  const donnees = histoire({
    mouvements: [
      reception(2, 5, "B", 28),
      reception(2, 2, "A", 25),
      reception(2, 9, "P", 15),
      reception(2, 3),
    ],
  });
  // One server for several calls: each call takes from what the previous ones left. On day 20, "P"
  // has expired.
  const servir = servirLots(donnees, jourMai(20));
  const sortir = (quantite: number, ecartes?: "avant" | "apres") =>
    nommer(servir([{ articleId: "doli", quantite }], ecartes));
  // From A 2, B 5 and 3 undated, the first two calls leave B 3. "avant" empties the expired "P"
  // before touching "B", and the last two calls finish "B" and then the undated goods.
  expect([sortir(1), sortir(3), sortir(10, "avant"), sortir(4), sortir(1)]).toEqual([
    ["A 1"],
    ["A 1", "B 2"],
    ["P 9", "B 1"],
    ["B 2", "? 2"],
    ["? 1"],
  ]);
  // A new server starts again from the full shelf. With "apres", the expired "P" gives only the
  // last 2 of the 12.
  const volees = servirLots(donnees, jourMai(20))([{ articleId: "doli", quantite: 12 }], "apres");
  expect(nommer(volees)).toEqual(["A 2", "B 5", "? 3", "P 2"]);
  // An article that isn't in the catalogue gets no lots.
  expect(servir([{ articleId: "eau", quantite: 1 }])).toEqual([]);
  // A count keeps first what would have been sold last. Of 13 found, 9 are "P" and 3 undated,
  // which leaves 1 for "B". The shelf holds 19 by the documents, so the twentieth has no label.
  const compter = (compte: number) =>
    nommer(lotsComptes(stockCourant(donnees).get("doli")!, compte, donnees, jourMai(20))!);
  expect([compter(0), compter(13), compter(20)]).toEqual([
    [],
    ["P 9", "? 3", "B 1"],
    ["P 9", "? 3", "B 5", "A 2", "? 1"],
  ]);
});

it("tells which lots may be sold", () => {
  // The recall with an empty lot must not touch goods that have no lot name.
  const etat = (peremption: Jour | undefined, lot?: string) =>
    etatLot({ articleId: "doli", lot, peremption }, "2024-05-20", [rappel("A"), rappel("")]);
  // A lot still sells on its expiry day. August 18 is 90 days after May 20 and is still "bientot";
  // the day after is not.
  expect(
    (["2024-05-19", "2024-05-20", "2024-08-18", "2024-08-19", undefined] as const).map((jour) => etat(jour)),
  ).toEqual(["perime", "bientot", "bientot", "ok", "ok"]);
  // A recall outweighs the date, whether it has passed or is missing.
  expect([etat("2024-05-01", " a"), etat(undefined, "a")]).toEqual(["rappele", "rappele"]);
});

it("finds who bought a lot", () => {
  const ligne = (id: string, jour: number, commandeId: string, ...deLots: [string, number][]) => ({
    ...vente(
      jour,
      3,
      deLots.map(([lot, qte]) => part(qte, lot)),
    ),
    _id: id,
    nom: "Doliprane",
    commandeId,
  });
  const store = {
    ...COLLECTIONS_VIDES,
    lignes: [
      ligne("1", 2, "c1", ["A", 1], ["B", 2]),
      ligne("2", 4, "c2", [" a ", 3]),
      ligne("3", 5, "c3", ["A", 3]),
      ligne("4", 6, "c4", ["A", 3]),
    ],
    annulations: [{ ligneId: "3" } as Annulation],
    tickets: [
      { numero: "P1-1", commandes: ["c0", "c1"], paiements: [] },
      { numero: "P1-2", commandes: ["c4"], client: { id: "fatou", nom: "Fatou" }, paiements: [] },
    ] as unknown as Ticket[],
    paiements: [
      { commandeId: "c0", clientId: "assureur", tiersPayant: { assure: "Awa" }, creeLe: le(2) },
      { commandeId: "c2", clientId: "blaise", creeLe: le(4) },
    ] as unknown as Paiement[],
  };
  // Sale 3 was cancelled. Sale 1 finds its buyer through "c0", another order on the same ticket;
  // that payment belongs to an insurer, so the insured person is named without an account. Names
  // in capitals have gone through `nomClient`.
  expect(tracerLot("doli", "a", store, (id) => id.toUpperCase())).toEqual([
    { date: le(6), qte: 3, produit: "Doliprane", ticket: "P1-2", client: "FATOU", clientId: "fatou" },
    { date: le(4), qte: 3, produit: "Doliprane", client: "BLAISE", clientId: "blaise" },
    { date: le(2), qte: 1, produit: "Doliprane", ticket: "P1-1", client: "Awa" },
  ]);
});
