/*
 * Checks stock levels, costs and recipe portions against small sets of documents whose results can
 * be worked out by hand. Small builders make the documents, with times given in minutes of one
 * test day, and most tests pass them to `calculerStock`, which starts from nothing. Two tests go
 * through `stockCourant` and `preparerStock` instead, which share one memory, so there the order
 * of the calls matters. Sums that must come out the same by different routes, such as after a
 * cancellation or a double return, are the main concern.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { ClotureJournee } from "@/core/data/documents/caisse";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { CoutArticle, Inventaire, LigneInventaire, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import { enregistrerArticle } from "@/domain/catalogue/gestion/articles";
import { appliquerRegle } from "@/domain/catalogue/gestion/regle";
import { type EtatStockArticle, portionsDisponibles, preparerStock, stockCourant } from "./niveaux";
import { calculerStock } from "./niveauxEssai";

/** Minute n of the day of the tests. */
const a = (minute: number) => new Date(Date.UTC(2024, 4, 10, 8, minute)).toISOString();
/**
 * Shared by the whole file and never reset, so that two documents built by `doc` can't have the
 * same id and be taken for one.
 */
let suivant = 0;
/**
 * The fields are spread last, so they may replace the defaults; the cast means that a field left
 * out isn't reported by the compiler.
 */
const doc = <D>(type: string, creeLe: string, champs: object) =>
  ({ _id: `${type}:${++suivant}`, type, creeLe, ...champs }) as D;

/**
 * Expected statuses and values lean on these defaults: with a threshold of 5, a level of 5 already
 * counts as low, and a cost of 100 stands until another document tells one.
 */
const article = (_id: string, champs: Partial<Article> = {}): Article =>
  ({
    _id,
    type: "article",
    nom: _id,
    creeLe: a(0),
    cout: 100,
    seuil: 5,
    bloquer: false,
    actif: true,
    ...champs,
  }) as Article;
const vente = (minute: number, quantite: number, articleId = "biere") =>
  doc<Ligne>("ligne", a(minute), { qte: quantite, conso: [{ articleId, quantite }] });
/**
 * Without `cout`, the movement brings or takes pieces but tells no price.
 */
const mouvement = (minute: number, nature: string, quantite: number, cout?: number, articleId = "biere") =>
  doc<Mouvement>("mouvement", a(minute), { nature, lignes: [{ articleId, quantite, cout }] });
const comptage = (minute: number, compte: number, champs: Partial<LigneInventaire> = {}) =>
  doc<Inventaire>("inventaire", a(minute), { lignes: [{ articleId: "biere", compte, ...champs }] });
/**
 * The default `ligneId` belongs to no sale made here, so such a return stands alone; pass the id
 * of a sale to test how the two interact.
 */
const retour = (minute: number, quantite: number, ligneId = "ailleurs") =>
  doc<Retour>("retour", a(minute), {
    lignes: [{ ligneId, nom: "Bière", qte: quantite, prix: 500 }],
    conso: [{ articleId: "biere", quantite }],
  });
const changementCout = (minute: number, ancien: number, cout: number) =>
  doc<CoutArticle>("cout_article", a(minute), { articleId: "biere", ancien, cout });

/**
 * Lists given by a test replace these whole: one that passes its own `articles` must include
 * "biere" again if it reads it through `etatBiere`.
 */
const vide: Collections = { ...COLLECTIONS_VIDES, articles: [article("biere")] };
const etatBiere = (donnees: Partial<Collections>) =>
  calculerStock({ ...vide, ...donnees }).get("biere") as EtatStockArticle;

/**
 * Each row holds a name, the lists laid over `vide` and the fields expected. In the first, 24 - 2
 * - 3 + 1.5 - 4 + 1 gives 17.5, and the return brings `ventes` from 4 down to 3; the 99 received
 * at the instant of creation don't count. For the late count, a stamp within a day gives 20 - 2 =
 * 18, while one a millisecond too old is dropped and leaves 20.
 */
const cas: [string, Partial<Collections>, Partial<EtatStockArticle>][] = [
  [
    "every kind of movement since the creation, the creation's own instant left out",
    {
      mouvements: [
        mouvement(0, "reception", 99),
        mouvement(1, "reception", 24, 120),
        mouvement(2, "perte", 2),
        mouvement(3, "retourFournisseur", 3),
        mouvement(4, "arrivee", 1.5),
      ],
      lignes: [vente(5, 4)],
      retours: [retour(6, 1)],
    },
    { quantite: 17.5, entrees: 25.5, pertes: 2, sorties: 3, ventes: 3, cout: 120, statut: "ok" },
  ],
  [
    "from the last count on, strictly after it",
    { inventaires: [comptage(5, 50), comptage(10, 8)], lignes: [vente(7, 1), vente(10, 1), vente(11, 3)] },
    { quantite: 5, ventes: 3, statut: "bas", reference: { date: a(10), quantite: 8, inventaire: true } },
  ],
  [
    "a count stamped when typed, saved later: sales in between lower the level",
    { inventaires: [comptage(30, 20, { compteLe: a(10) })], lignes: [vente(20, 2)] },
    { quantite: 18 },
  ],
  [
    "a count supposedly typed more than a day before it was saved takes its saving",
    {
      inventaires: [comptage(30, 20, { compteLe: new Date(Date.parse(a(30)) - 86_400_001).toISOString() })],
      lignes: [vente(20, 2)],
    },
    { quantite: 20 },
  ],
  [
    "average of two receptions, untouched by a customer's return",
    {
      mouvements: [mouvement(1, "reception", 10, 100), mouvement(2, "reception", 10, 200)],
      retours: [retour(3, 5)],
    },
    { coutMoyen: 150, quantite: 25, valeur: 3750 },
  ],
  [
    "a reception into an empty or negative stock replaces the average",
    { lignes: [vente(1, 3)], mouvements: [mouvement(2, "reception", 10, 250)] },
    { coutMoyen: 250, quantite: 7 },
  ],
  [
    "a count that carries its average makes what came before indifferent",
    {
      mouvements: [mouvement(1, "reception", 10, 900), mouvement(6, "reception", 10, 200)],
      inventaires: [comptage(5, 10, { coutMoyen: 100 })],
    },
    { coutMoyen: 150, cout: 200 },
  ],
  [
    "stock without a known cost takes that of the first delivery, even when a count didn't know it yet",
    {
      articles: [article("biere", { cout: 0 })],
      mouvements: [mouvement(2, "reception", 10, 500)],
      inventaires: [comptage(1, 40, { coutMoyen: 0 }), comptage(3, 50, { coutMoyen: 0 })],
    },
    { coutMoyen: 500, valeur: 25_000 },
  ],
  [
    "earlier entries without a cost are replayed at the cost before the first change",
    {
      mouvements: [mouvement(1, "arrivee", 10), mouvement(2, "reception", 10, 120)],
      coutsArticles: [changementCout(4, 95, 130), changementCout(3, 80, 95)],
    },
    { cout: 130, coutMoyen: 130 },
  ],
  [
    "a cost change wins over a reception of the same instant",
    { mouvements: [mouvement(3, "reception", 10, 120)], coutsArticles: [changementCout(3, 80, 140)] },
    { cout: 140, coutMoyen: 140 },
  ],
  [
    "sales beyond the stock value nothing",
    { mouvements: [mouvement(1, "reception", 2, 100)], lignes: [vente(2, 5)] },
    { quantite: -3, valeur: 0, statut: "epuise" },
  ],
  ["a stock that was never told is to be counted", { lignes: [vente(1, 3)] }, { statut: "aCompter" }],
  [
    "less received than was sold before: the stock is still to be counted",
    { lignes: [vente(1, 30)], mouvements: [mouvement(2, "reception", 24, 100)] },
    { quantite: -6, statut: "aCompter" },
  ],
  [
    "sold in the morning, its delivery entered in the evening: known, and sold out by the last sale",
    { lignes: [vente(1, 3), vente(3, 7)], mouvements: [mouvement(2, "reception", 10, 100)] },
    { quantite: 0, statut: "epuise" },
  ],
];

it.each(cas)("computes the level: %s", (_, donnees, attendu) => {
  // Only the fields named in the row are compared, so a row says nothing about the others.
  expect(etatBiere(donnees)).toMatchObject(attendu);
});

it("gives back the empties of what is sold and drunk, from the packaging's own reference", () => {
  const articles = [article("biere", { emballageId: "vide" }), article("vide", { consigne: true })];
  // The count concerns the packaging alone. The sale at minute 4 comes before it and adds no
  // empties, but still lowers the beer, whose own history starts at its creation.
  const inventaires = [doc<Inventaire>("inventaire", a(5), { lignes: [{ articleId: "vide", compte: 0 }] })];
  const lignes = [vente(4, 2), vente(6, 3)];
  const stock = calculerStock({ ...vide, articles, inventaires, lignes, retours: [retour(7, 1)] });
  // 3 sold after the count less 1 returned leave 2 empties, while the beer stands at -2 - 3 + 1 =
  // -4.
  expect(stock.get("vide")).toMatchObject({ quantite: 2, vides: 2, ventes: 0, statut: "ok" });
  expect(stock.get("biere")).toMatchObject({ quantite: -4 });
});

it("has what was set aside back on the shelf once the client gives up, counted meanwhile or not", () => {
  const cote = vente(2, 3);
  const renoncer = (minute: number) =>
    doc<Annulation>("annulation", a(minute), { ligneId: cote._id, conso: cote.conso });
  const donnees = { mouvements: [mouvement(1, "reception", 10)], lignes: [cote] };
  // Two cancellations of one sale, the later one first: the 3 pieces must come back once, whatever
  // the order of the list.
  const annulations = [renoncer(6), renoncer(5)];
  expect(etatBiere({ ...donnees, annulations }).quantite).toBe(10);
  const compte = { ...donnees, inventaires: [comptage(3, 7, { theorique: 7 })] };
  // The count of 7 was made while the 3 were set aside, so the cancellation adds them to it: 7 + 3
  // = 10. Taking both cancellations would give 13.
  expect(etatBiere({ ...compte, annulations })).toMatchObject({ quantite: 10, comptesRevus: [] });
  // The device has forgotten the sale.
  expect(etatBiere({ ...compte, lignes: [], annulations }).quantite).toBe(10);
});

it("leaves the empties of a drink that comes in another bottle where they are", () => {
  // Two days earlier, as a negative minute rolls back over midnight; the articles thus exist
  // before the closing and before the first sale.
  const ancien = { creeLe: a(-48 * 60) };
  const vides = (emballageId?: string) => {
    const donnees = {
      ...vide,
      articles: [
        article("biere", { emballageId, ...ancien }),
        ...["brune", "verte"].map((id) => article(id, { consigne: true, ...ancien })),
      ],
      cloturesJournee: [doc<ClotureJournee>("cloture_journee", a(0), { jour: "2024-05-09" })],
      lignes: [vente(-24 * 60, 5), vente(4, 2), vente(20, 3)],
    };
    const demande = { ...(donnees.articles[0] as Article), emballageId: "verte" };
    // The bottle changes at minute 10, between the sales of minutes 4 and 20, so that each falls
    // on its own side of the change.
    const contexte = { parId: "", maintenant: a(10), appareil: "", nouvelId: String } as const;
    const [biere] = appliquerRegle(enregistrerArticle, donnees, demande, contexte).fiches as Article[];
    // The article as the rule returns it takes the place of the old one, and the sales stay as
    // they were: the split between bottles must come from the article itself.
    const stock = calculerStock({ ...donnees, articles: [biere as Article, ...donnees.articles.slice(1)] });
    return ["brune", "verte"].map((id) => stock.get(id)?.quantite);
  };
  // The brown bottle keeps the 5 + 2 sold before the change, and the green one gets only the 3
  // sold after it.
  expect(vides("brune")).toEqual([7, 3]);
  // The first one counts from the last closed day on.
  expect(vides()).toEqual([0, 5]);
});

it("follows the store document by document and agrees with a computation from nothing", () => {
  const articles = [
    article("biere", { emballageId: "vide" }),
    article("vide", { consigne: true }),
    article("eau"),
  ];
  const premiere = vente(2, 3);
  let donnees: Collections = {
    ...vide,
    articles,
    lignes: [premiere],
    mouvements: [mouvement(1, "reception", 48, 100)],
  };
  // Builds a new list instead of pushing into the old one, because `stockCourant` recognises a
  // change by the identity of the lists. Sorting by `creeLe` can put a late arrival in the middle,
  // as when documents from another device come in.
  const ajouter = (nom: keyof Collections, ...documents: unknown[]) => {
    const liste = [...donnees[nom], ...documents] as { creeLe: string }[];
    donnees = { ...donnees, [nom]: liste.sort((x, y) => x.creeLe.localeCompare(y.creeLe)) };
  };
  // This first reading also gives the shared memory its starting point, without which the first
  // step would have nothing to build on.
  const eau = stockCourant(donnees).get("eau");
  const annulation = (ligne: Ligne) => doc<Annulation>("annulation", a(59), { ligneId: ligne._id });
  const nee = vente(9, 7);
  const rendue = vente(10, 3);
  const etapes = [
    () => ajouter("lignes", vente(5, 1), vente(3, 2)),
    () => ajouter("annulations", annulation(premiere)),
    () => ajouter("annulations", { ...annulation(premiere), creeLe: a(40), conso: premiere.conso }),
    () => {
      // The cancellation is added before its sale, and both before the levels are read again, so
      // one pass meets the two together.
      ajouter("annulations", annulation(nee));
      ajouter("lignes", nee);
    },
    () => ajouter("mouvements", mouvement(4, "reception", 10, 300)),
    () => ajouter("inventaires", comptage(4, 20, { coutMoyen: 110 })),
    () => ajouter("retours", retour(8, 1)),
    () => ajouter("coutsArticles", changementCout(7, 300, 90)),
    () => ajouter("lignes", rendue),
    () => ajouter("retours", retour(12, 2, rendue._id)),
    () => ajouter("retours", retour(11, 2, rendue._id)),
    () => ajouter("annulations", annulation(rendue)),
    () => {
      // Drops `premiere`, the oldest sale, whose cancellations remain in their list and now point
      // to a sale that is gone.
      donnees = { ...donnees, lignes: donnees.lignes.slice(1) };
    },
    () => {
      // Drops `rendue`, the latest sale, while its two returns and its cancellation stay.
      donnees = { ...donnees, lignes: donnees.lignes.slice(0, -1) };
    },
    () => {
      // New article objects alone force a fresh start, even though no document has changed.
      donnees = { ...donnees, articles: articles.map((x) => ({ ...x, seuil: 500 })) };
    },
    () => {
      // Without articles the result must be empty; levels of the step before may not linger.
      donnees = { ...donnees, articles: [] };
    },
  ];
  for (const [rang, etape] of etapes.entries()) {
    etape();
    const courant = stockCourant(donnees);
    // Spreading both maps into arrays compares the order of the articles too, which plain map
    // equality would let pass.
    expect([...courant], `step ${rang}`).toEqual([...calculerStock(donnees)]);
    // The wrapper is new but the lists inside are the same, so the very same map must come back; a
    // new one would make every reader of the store think that the stock had changed.
    expect(stockCourant({ ...donnees })).toBe(courant);
    // During the first eight steps no document touches "eau", so its state must stay the same
    // object. Some later steps, such as cancelling a sale already returned or replacing the
    // articles, start over and build new ones.
    if (rang < 8) expect(courant.get("eau")).toBe(eau);
  }
});

it("tells whoever asks the levels of that moment, while it works them out ahead", () => {
  const lignes = Array.from({ length: 600 }, () => vente(5, 1));
  const avant = { ...vide, lignes };
  const apres = { ...vide, lignes: [...lignes, vente(6, 2)] };
  const vendus = (donnees: Collections) => stockCourant(donnees).get("biere")?.ventes;
  let pieces = 0;
  // Reading `apres` halfway runs a full pass of its own and makes the one in progress outdated;
  // that one stops when resumed, which keeps `pieces` at 2.
  for (const _ of preparerStock(avant)) if (++pieces === 2) expect(vendus(apres)).toBe(602);
  expect(pieces).toBe(2);
  // The first reading shows that the abandoned pass left the newer levels alone; the second goes
  // back to a shorter list, which can't be treated as an addition.
  expect([vendus(apres), vendus(avant)]).toEqual([602, 600]);
});

it("has once on the shelf what one device took back while another cancelled its sale, or took it back too", () => {
  const vendue = vente(2, 3);
  const annulations = [doc<Annulation>("annulation", a(5), { ligneId: vendue._id })];
  const donnees = { mouvements: [mouvement(1, "reception", 10)], lignes: [vendue] };
  // Together the two returns claim 4 pieces of a sale of 3, so at least one piece is claimed
  // twice.
  const [premier, second] = [retour(4, 2, vendue._id), retour(6, 2, vendue._id)];
  // 10 - 3 + 3 = 10: the cancellation adds only the piece that the return of 2 had left, not 3
  // more.
  expect(etatBiere({ ...donnees, annulations, retours: [premier] }).quantite).toBe(10);
  expect(etatBiere({ ...donnees, retours: [premier, second] })).toMatchObject({ quantite: 10, ventes: 0 });
  // What went to the bin is on no shelf.
  const jete = { ...premier, conso: undefined };
  // Without `conso` the first return puts nothing back, so only the 2 of the second reach the
  // shelf: 10 - 3 + 2 = 9.
  expect(etatBiere({ ...donnees, retours: [jete, second] }).quantite).toBe(9);
  // A count between the two had seen the first.
  const inventaires = [comptage(5, 9)];
  // The 9 counted already include the first 2 returned; of the second return only the third piece
  // is new, hence 10 and not 11.
  expect(etatBiere({ ...donnees, inventaires, retours: [premier, second] }).quantite).toBe(10);
});

it("tells what a recipe still allows", () => {
  const stock = calculerStock({
    ...vide,
    articles: [
      article("biere", { bloquer: true }),
      article("sirop"),
      article("vieux", { actif: false }),
      article("jamaisCompte", { bloquer: true }),
    ],
    lignes: [vente(2, 5, "jamaisCompte")],
    mouvements: [mouvement(1, "reception", 10), mouvement(1, "reception", 2, undefined, "sirop")],
  });
  // The cast is enough because `portionsDisponibles` reads nothing of the product but its
  // composition.
  const de = (...conso: [string, number][]) =>
    portionsDisponibles(
      { composition: conso.map(([articleId, quantite]) => ({ articleId, quantite })) } as Produit,
      stock,
    );
  // Beer allows floor(10 / 3) = 3 portions and syrup 2 / 0.5 = 4, so the scarcer one decides. Beer
  // makes it `bloquant`, and syrup, at 2 under a threshold of 5, makes it `bas`.
  expect(de(["biere", 3], ["sirop", 0.5])).toEqual({ portions: 3, bloquant: true, bloque: false, bas: true });
  expect(de(["biere", 10.5])).toEqual({ portions: 0, bloquant: true, bloque: true, bas: false });
  // Short as it is, syrup doesn't have `bloquer`, so no portion is left and yet the sale isn't
  // stopped.
  expect(de(["sirop", 3])).toMatchObject({ portions: 0, bloque: false });
  // An inactive article, an unknown one and a quantity of zero are each left out, and with no
  // ingredient remaining the answer is null rather than infinite portions.
  expect(de(["vieux", 1], ["inconnu", 1], ["biere", 0])).toBeNull();
  // It was sold but never counted or received, so its level means nothing and may not stop a sale,
  // even with `bloquer` set.
  expect(de(["jamaisCompte", 1])).toBeNull();
});
