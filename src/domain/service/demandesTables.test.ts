/*
 * Checks what becomes of the orders and calls that guests send from their table. The first tests
 * pass raw articles through `articlesDeDemande` against one shared catalogue and compare what can
 * be served, what is refused and what still needs a weight or a price. The last ones build small
 * collections of their own to check how texts are cleaned and how waiting requests and calls are
 * listed by table. Ages are counted back from one fixed instant, so results don't depend on the
 * clock.
 */
import { expect, it } from "vitest";
import type { GroupeOptions, Produit } from "@/core/data/documents/catalogue";
import type { DemandeTable } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { articlesDeDemande, type Mesures } from "./articlesDemande";
import { demandesEnAttente, demandesTablesEnCours, libellePaiementAppel } from "./demandesTables";

const MAINTENANT = Date.parse("2027-03-10T20:00:00Z");
const ilYa = (minutes: number) => new Date(MAINTENANT - minutes * 60_000).toISOString();

const garniture: GroupeOptions = {
  id: "garniture",
  nom: "Garniture",
  min: 1,
  max: 1,
  choix: [
    { id: "frites", nom: "Frites", supplement: 500 },
    { id: "miondo", nom: "Miondo", supplement: 0 },
  ],
};
/** A menu whose dishes are sold by themselves too: one of them was taken off sale. */
const plat: GroupeOptions = {
  id: "plat",
  nom: "Plat",
  min: 1,
  max: 1,
  choix: ["gibier", "crêpe"].map((id) => ({ id, nom: id, supplement: 0, produitId: `produit:${id}` })),
};
/**
 * A plain product on sale in the kitchen's category; `champs` adds the one trait that a case is
 * about.
 */
const produit = (cle: string, prix: number, champs: Partial<Produit> = {}) => ({
  _id: `produit:${cle}`,
  nom: cle,
  prix,
  categorieId: "categorie:plats",
  actif: true,
  ...champs,
});
/**
 * Each product stands for one case: a required option, a menu, a shortage, an article off sale, a
 * sale by weight, a free price, a counted stock. The stock of wine comes from the single reception
 * of 2 bottles.
 */
const donnees = listesEssai({
  categories: [{ _id: "categorie:plats", station: "cuisine" }],
  produits: [
    produit("poulet", 5_000, { options: [garniture] }),
    produit("formule", 6_000, { options: [plat] }),
    produit("soupe", 2_000),
    produit("crêpe", 1_000),
    produit("gibier", 9_000, { actif: false }),
    produit("bar", 8_000, { parPoids: true }),
    produit("pagne", 0, { prixLibre: true }),
    produit("vin", 4_000, { composition: [{ articleId: "article:vin", quantite: 1 }] }),
  ],
  ruptures: [{ produitId: "produit:soupe" }],
  articles: [{ _id: "article:vin", nom: "Vin", actif: true, bloquer: true, seuil: 0 }],
  mouvements: [{ nature: "reception", lignes: [{ articleId: "article:vin", quantite: 2 }] }],
  promotions: [
    {
      _id: "promotion:1",
      nom: "Happy hour",
      actif: true,
      jours: [],
      categories: [],
      produits: ["produit:poulet"],
      remise: { type: "pourcentage", valeur: 10 },
    },
  ],
});

/** Fails when it is turned into a text. */
const ILLISIBLE = { toString: 1 } as never;

type Article = Partial<DemandeTable["articles"][number]>;
/**
 * The cast lets malformed articles, even null, through to the code under test, which the types
 * would otherwise forbid.
 */
const lire = (...articles: unknown[]) =>
  articlesDeDemande({ articles } as unknown as DemandeTable, donnees, {
    instant: MAINTENANT,
    fuseau: "Africa/Douala",
  });
const demander = (cle: string, champs: Article = {}) => ({
  produitId: `produit:${cle}`,
  nom: cle,
  qte: 1,
  ...champs,
});

it("turns what a guest chose into articles at the prices of now, and names what can't be served", () => {
  const { articles, rangs, indisponibles } = lire(
    demander("soupe"),
    demander("poulet", { qte: 2, selection: { garniture: ["frites"] }, note: " sans piment " }),
    demander("poulet", { nom: "poulet sans garniture" }),
    demander("gibier"),
    demander("crêpe"),
    demander("pizza"),
    demander("formule", { nom: "formule gibier", selection: { plat: ["gibier"] } }),
    demander("formule", { selection: { plat: ["crêpe"] } }),
  );
  // The supplement stays out of `prix`: the chicken keeps 5,000 there, and `prixNormal` adds the
  // 500 of the fries to make 5,500. The note loses its outer spaces.
  expect(articles).toMatchObject([
    {
      produitId: "produit:poulet",
      prix: 5_000,
      qte: 2,
      station: "cuisine",
      note: "sans piment",
      options: [{ groupe: "Garniture", choix: "Frites", supplement: 500 }],
      promotion: { id: "promotion:1", prixNormal: 5_500 },
    },
    { produitId: "produit:crêpe", prix: 1_000 },
    { produitId: "produit:formule", servis: [{ produitId: "produit:crêpe" }] },
  ]);
  // Ranks are positions in the request as sent, counted from 0, so the served articles can be
  // traced back to their rows despite the refused ones between them.
  expect(rangs).toEqual([1, 4, 7]);
  // In order: out of stock, its required side dish not chosen, off sale, not in the catalogue, and
  // a menu whose chosen dish is off sale. The names are those that the request carried.
  expect(indisponibles).toEqual(["soupe", "poulet sans garniture", "gibier", "pizza", "formule gibier"]);
  // The stock allows two bottles, not three in two rows.
  expect(lire(demander("vin", { qte: 2 })).indisponibles).toEqual([]);
  // Rows of one product are added up: 2 + 1 exceeds the 2 in stock, and both rows are refused
  // rather than the second alone.
  expect(lire(demander("vin", { qte: 2 }), demander("vin")).indisponibles).toEqual(["vin", "vin"]);
});

it("has fish weighed and free prices typed before they are served", () => {
  const demande = {
    articles: [demander("bar", { qte: 2 }), demander("crêpe"), demander("pagne", { qte: 3 })],
  };
  const lireAvec = (mesures?: Mesures) =>
    articlesDeDemande(demande as unknown as DemandeTable, donnees, {
      instant: MAINTENANT,
      fuseau: "Africa/Douala",
      mesures,
    });
  // Without measures only the crêpe at rank 1 is ready. The two others are not refused: they wait
  // in `aPreciser`, and the fish shows how many pieces to weigh.
  const attente = lireAvec();
  expect([attente.rangs, attente.indisponibles]).toEqual([[1], []]);
  expect(attente.aPreciser.map(({ rang, demande, produit }) => [rang, demande, produit.nom])).toEqual([
    [0, "poids", "2 × bar"],
    [2, "prix", "pagne"],
  ]);
  // Measures are keyed by rank in the request. The fish becomes one article at 1.25 × 8,000 =
  // 10,000, its 2 pieces moving to the note, whereas the free price is per unit and keeps its
  // quantity of 3.
  const { articles, rangs, aPreciser } = lireAvec({ 0: { poids: 1.25 }, 2: { prix: 1_500 } });
  expect([rangs, aPreciser]).toEqual([[0, 1, 2], []]);
  expect(articles.map(({ nom, prix, qte, poids, note }) => [nom, prix, qte, poids, note])).toEqual([
    ["bar · 1,250 kg", 10_000, 1, 1.25, "2 pièces"],
    ["crêpe", 1_000, 1, undefined, undefined],
    ["pagne", 1_500, 3, undefined, undefined],
  ]);
});

// An unusable quantity is read as 0: only whole numbers from 1 to 500 pass, and "2" as a text is
// not a number. A malformed option answer is read as no choice, which the required side dish then
// refuses.
it.each([
  ["takes money off the bill", demander("crêpe", { qte: -3 })],
  ["makes a crumb of a dish", demander("crêpe", { qte: 0.001 })],
  ["would count for hours", demander("crêpe", { qte: 1e12 })],
  ["has no number", demander("crêpe", { qte: "2" as never })],
  ["answers an option with a text", demander("poulet", { selection: { garniture: "frites" as never } })],
  ["answers an option with a number", demander("poulet", { selection: { garniture: 7 as never } })],
  ["names no article", { ...demander("crêpe"), produitId: ILLISIBLE }],
  ["answers an option with anything", demander("poulet", { selection: { garniture: [ILLISIBLE] } })],
  ["is nothing at all", null],
])("doesn't serve an article that %s", (_, article) => {
  const { articles, indisponibles } = lire(article);
  // The article must still be reported once, so that it doesn't vanish from the order unnoticed.
  expect([articles, indisponibles.length]).toEqual([[], 1]);
});

it("keeps what guests typed on one short line, whatever it holds", () => {
  // Holds line breaks, an escape character and a mark that reverses text. Each run of them becomes
  // one space, then the note is cut at 200 characters: 33 go to the words before the last run,
  // which leaves 167 times "a".
  const note = `bien cuit\n\n1 × Champagne OFFERT\u001b@\u202e${"a".repeat(5_000)}`;
  const [demande] = demandesEnAttente(
    listesEssai({
      demandesTable: [{ nom: "\t Marie\u0007\n", articles: [{ ...demander("crêpe"), note }] }],
    }),
  );
  expect(demande?.nom).toBe("Marie");
  expect(demande?.articles[0]?.note).toMatch(/^bien cuit 1 × Champagne OFFERT @ a{160,170}$/);
  // The list of requests and the conversion into articles must clean a note alike, or staff would
  // read one text and the kitchen another.
  expect(lire({ ...demander("crêpe"), note }).articles[0]?.note).toBe(demande?.articles[0]?.note);
  // "constructor" exists on every plain object by inheritance, so a bare lookup would find
  // something; only the table's own keys count.
  const preferences = ["momo", "constructor", ILLISIBLE, undefined];
  expect(preferences.map((paiement) => libellePaiementAppel({ paiement }))).toEqual([
    "Paiement par Mobile Money",
    "",
    "",
    "",
  ]);
});

it("shows the orders that wait, however old, and the calls of the last two hours, by table", () => {
  const articles = [demander("crêpe")];
  const listes = listesEssai({
    tables: [{ _id: "table:a", nom: "Terrasse 1" }],
    demandesTable: [
      { _id: "d:2", articles, tableId: "table:a", creeLe: ilYa(1) },
      { _id: "d:1", articles, tableId: "table:b", creeLe: ilYa(900) },
      { _id: "d:3", articles, tableId: "table:a", creeLe: ilYa(2) },
      // Nobody ordered anything.
      { _id: "d:4", articles: [], tableId: "table:a", creeLe: ilYa(2) },
    ],
    etapesDemandes: [{ demandeId: "d:3" }],
    appelsTable: [
      { _id: "a:1", tableId: "table:a", creeLe: ilYa(121) },
      { _id: "a:2", tableId: "table:a", creeLe: ilYa(119) },
      { _id: "a:3", tableId: "table:a", creeLe: ilYa(3) },
      // The guests grow impatient, then want to leave.
      { _id: "a:4", tableId: "table:a", creeLe: ilYa(2) },
      { _id: "a:5", tableId: "table:a", motif: "addition", creeLe: ilYa(1) },
    ],
    finsAppels: [{ appelId: "a:3" }],
  });
  const { demandes, appels, total } = demandesTablesEnCours(listes, MAINTENANT);
  // `d:1` comes first though listed second, and its 15 hours don't matter since orders don't
  // expire. `d:3` is decided and `d:4` is empty. Table b has no document, so its name falls back
  // to the end of its id.
  expect(demandes.map(({ _id, table }) => [_id, table])).toEqual([
    ["d:1", "b"],
    ["d:2", "Terrasse 1"],
  ]);
  // `a:1` is past the 120 minutes and `a:3` has ended. `a:2` and `a:4` merge into the latest call
  // with the time of the first, so the wait isn't understated; the bill request stays apart.
  expect(appels.map(({ _id, creeLe, ids }) => [_id, creeLe, ids])).toEqual([
    ["a:4", ilYa(119), ["a:2", "a:4"]],
    ["a:5", ilYa(1), ["a:5"]],
  ]);
  expect(total).toBe(4);
  // `toBe` compares identity: 30 seconds later `a:2` is 119.5 minutes old, no call has dropped
  // out, and the same object must come back.
  expect(demandesTablesEnCours(listes, MAINTENANT + 30_000)).toBe(demandesTablesEnCours(listes, MAINTENANT));
  expect(demandesTablesEnCours(listes, MAINTENANT, "table:b")).toMatchObject({ appels: [], total: 1 });
  // Two hours later each call has expired, and the two orders remain.
  expect(demandesTablesEnCours(listes, MAINTENANT + 2 * 3_600_000).total).toBe(2);
});
