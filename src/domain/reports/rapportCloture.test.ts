/*
 * Exercises the closing report on small hand-made stores, mostly through `calculerRapportCloture`
 * with stub labels, and once through `rapportClotureJour` with labels read from the store. The
 * window runs from 6:00 to 20:00 UTC on one date, and documents placed at 5:00 test what falls
 * outside it. The helpers build partial documents that are cast to the real types, so a field
 * newly read by the report may have to be added here. Two row helpers, `natureRemise` and
 * `valeursAvaries`, are also tested directly.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Remise } from "@/core/data/documents/ventes";
import { type AvarieRapport, natureRemise, valeursAvaries } from "./lignesRapport";
import { calculerRapportCloture, rapportClotureJour } from "./rapportCloture";

/**
 * The padding keeps every instant the same width, so that they compare correctly as texts.
 */
const le = (heure: number) => `2024-05-10T${String(heure).padStart(2, "0")}:00:00.000Z`;
const [debut, fin] = [le(6), le(20)];
const moyens: MoyenPaiement[] = [{ id: "m-orange", mode: "momo", operateur: "orange", actif: true }];
/**
 * The labels echo the ids, so an expected row shows which id was looked up. `jour` changes day at
 * noon, which makes a single window cover two business days.
 */
const libelles = {
  table: (id: string) => `table ${id}`,
  personne: (id?: string) => id ?? "",
  client: (id?: string) => `client ${id}`,
  article: (id: string) => ({ nom: id, unite: "kg" }),
  categorie: (id: string) => (id === "coca" ? "Bar" : "Cuisine"),
  mouvement: ({ nature }: { nature: string }) => nature,
  jour: (instant: string): Jour => (instant < le(12) ? "2024-05-10" : "2024-05-11"),
};

let suivant = 0;
type Champs = Record<string, unknown>;
/**
 * `champs` comes last and can thus replace the generated `_id` when another document has to refer
 * to it.
 */
const doc = (heure: number, champs: Champs) => ({ _id: `d${++suivant}`, creeLe: le(heure), ...champs });
const rapport = (listes: Partial<Record<keyof Collections, Champs[]>>) =>
  calculerRapportCloture(
    { ...COLLECTIONS_VIDES, ...listes } as unknown as Collections,
    { debut, fin },
    moyens,
    libelles,
  );

const session = { _id: "s1", creeLe: le(7), caissierId: "awa", fondInitial: 1000 };
const paye = (heure: number, montant: number, champs: Champs) =>
  doc(heure, { sessionId: "s1", commandeId: "c1", caissierId: "awa", montant, ...champs });

/**
 * Returns are placed at 15:00, after the noon change of day in `libelles.jour`.
 */
const rendu = (champs: Champs) => doc(15, { sessionId: "s1", commandeId: "c1", lignes: [], ...champs });

it("sorts the money of the tills of the day by where it came from", () => {
  // The till "veille" opened at 5:00, before the window. Its payment of 7777 at 11:00 must be left
  // out although that instant is inside: money follows the opening of its till.
  const bilan = rapport({
    sessions: [session, { ...session, _id: "veille", creeLe: le(5) }],
    paiements: [
      paye(9, 5000, { mode: "momo", moyen: "m-orange", reference: "R1" }),
      paye(8, 3000, { mode: "especes" }),
      paye(10, 900, { mode: "ardoise", clientId: "z" }),
      paye(10, 400, { mode: "ardoise", clientId: "z", prepaye: true }),
      paye(11, 7777, { mode: "especes", sessionId: "veille" }),
    ],
    reglements: [
      paye(13, 2000, { mode: "momo", operateur: "mtn", clientId: "z", nature: "acompte" }),
      paye(14, 500, { mode: "especes", clientId: "z" }),
    ],
    retours: [
      rendu({ mode: "momo", operateur: "orange", montant: 1000 }),
      rendu({ mode: "avoir", montant: 50 }),
    ],
    mouvementsCaisse: [
      doc(16, { sessionId: "s1", sens: "sortie", nature: "achat", montant: 300, valideParId: "chef" }),
      doc(16, { sessionId: "s1", sens: "sortie", nature: "remboursement", montant: 200, clientId: "z" }),
      doc(16, { sessionId: "s1", sens: "entree", nature: "appoint", montant: 100 }),
    ],
  });
  // Cash is 3000 + 500 over two receipts. Orange is 5000 less the 1000 returned, yet counts one
  // receipt because returns aren't counted. Tab and prepaid sales belong to none of these
  // channels.
  expect(bilan.encaissements.map(({ canal, attendu, nombre }) => [canal, attendu, nombre])).toEqual([
    ["especes", 3500, 2],
    ["mtn", 2000, 1],
    ["orange", 4000, 1],
  ]);
  // The orange payment is written before the cash one but made after it, and the rows come out by
  // instant. The return in "avoir" gives no mobile row.
  expect(bilan.mobile.map(({ canal, montant, nature, pour }) => [canal, montant, nature, pour])).toEqual([
    ["orange", 5000, "vente", "table c1"],
    ["mtn", 2000, "avance", "client z"],
    ["orange", -1000, "remboursement", "table c1"],
  ]);
  // The payment at 9:00 falls before noon, the settlement at 13:00 and the return at 15:00 after
  // it. The second day's orange total goes below 0, and channels without movement stay at 0.
  expect(bilan.mobileParJour).toEqual([
    { jour: "2024-05-10", mtn: 0, orange: 5000, momo: 0 },
    { jour: "2024-05-11", mtn: 2000, orange: -1000, momo: 0 },
  ]);
  // The settlement with a nature is an advance and the one without settles a tab. The 200 given
  // back to a client stays out of the 300 of expenses.
  expect(bilan.totaux).toMatchObject({
    impayes: 900,
    prepayes: 400,
    avances: 2000,
    reglementsArdoise: 500,
    remboursements: 200,
    depenses: 300,
    entrees: 100,
  });
  expect(bilan.depenses).toMatchObject([{ libelle: "achat", validePar: "chef" }]);
});

it("lists what was sold, a composed menu through what was served of it", () => {
  const ligne = (_id: string, produitId: string, qte: number, prix: number, champs: Champs = {}) =>
    doc(10, { _id, produitId, nom: produitId, qte, prix, ...champs });
  // The price is on the menu line; its components are lines at 0 that point to it with `parentId`.
  const menu = (_id: string, qte = 1) => ligne(_id, "menu", qte, 6000, { formule: true });
  const { articles, totaux, annulations } = rapport({
    lignes: [
      menu("m1", 2),
      ligne("m1a", "poulet", 2, 0, { parentId: "m1" }),
      ligne("m1b", "riz", 2, 0, { parentId: "m1" }),
      ligne("m1c", "coca", 2, 0, { parentId: "m1" }),
      menu("m2"),
      menu("m3"),
      ligne("m3a", "poulet", 1, 0, { parentId: "m3" }),
      ligne("m3b", "riz", 1, 0, { parentId: "m3" }),
      ligne("seul", "coca", 1.5, 333),
      ligne("avecBouteille", "coca", 3, 0, { diluant: true, parentId: "bouteille" }),
      ligne("annulee", "coca", 9, 500),
      { ...ligne("hier", "coca", 9, 500), creeLe: le(5) },
    ],
    annulations: [
      doc(12, { ligneId: "annulee", commandeId: "c1", motif: "erreur", valideParId: "chef" }),
      doc(12, { ligneId: "m3b", commandeId: "c1", motif: "rupture" }),
      doc(12, { ligneId: "perdue", commandeId: "c1", motif: "erreur" }),
    ],
  });
  // Menu m1 is worth 12,000, shared as 4000 for each of three components. The riz of m3 is
  // cancelled, so its 6000 goes wholly to poulet: 4000 + 6000 = 10,000. Nothing was served of m2,
  // which stays a menu. Coca adds 1.5 × 333 = 499.5, rounded to 500, to its 4000. The mixer has
  // its own row, "coca#".
  expect(articles.map(({ cle, qte, total }) => [cle, qte, total])).toEqual([
    ["coca", 3.5, 4500],
    ["coca#", 3, 0],
    ["poulet", 3, 10_000],
    ["menu", 1, 6000],
    ["riz", 2, 4000],
  ]);
  expect(totaux).toMatchObject({ diluants: 3, annulations: 4500 });
  // `toMatchObject` also compares the length of arrays, so this shows that neither the cancelled
  // component m3b nor the cancellation of an unknown line gives a row.
  expect(annulations).toMatchObject([{ nom: "coca", montant: 4500, validePar: "chef" }]);
});

it("counts as sold what the tickets of the day sold, and adds up from what was ordered to what stayed", () => {
  // One order with a single line, its cash payment and its ticket, all tied by `id`. A `net` below
  // `prix` stands for a reduction on the bill.
  const vendue = (heure: number, id: string, prix: number, net = prix) => ({
    lignes: doc(heure, { _id: `ligne:${id}`, commandeId: id, produitId: id, nom: id, qte: 1, prix }),
    paiements: paye(heure, net, { commandeId: id, mode: "especes" }),
    tickets: doc(heure, {
      _id: `ticket:${id}`,
      commandeId: id,
      commandes: [id],
      brut: prix,
      net,
      lignes: [],
    }),
  });
  const rendre = (commandeId: string, ligneId: string, montant: number) =>
    rendu({
      commandeId,
      mode: "especes",
      montant,
      ticketId: `ticket:${commandeId}`,
      ticketNumero: commandeId,
      lignes: [{ ligneId, nom: "", qte: 1, prix: montant }],
    });
  // "hier" was sold at 5:00, before the window, but is returned at 15:00, inside it.
  const ventes = [vendue(5, "hier", 2000), vendue(10, "a", 10_000, 9000), vendue(11, "b", 3000)];
  const { ventes: lues } = rapport({
    commandes: ["hier", "a", "b", "ouverte", "annulee"].map((_id) => ({ _id, creeLe: le(5) })),
    lignes: [
      ...ventes.map(({ lignes }) => lignes),
      doc(12, { commandeId: "ouverte", produitId: "x", nom: "x", qte: 1, prix: 700 }),
    ],
    paiements: [...ventes.map(({ paiements }) => paiements), paye(5, 15_000, { commandeId: "annulee" })],
    tickets: ventes.map(({ tickets }) => tickets),
    // A deposit that goes back was no sale.
    retours: [rendre("hier", "ligne:hier", 2000), rendre("annulee", "acompte:annulee", 15_000)],
  });
  // Ordered: 10,000 + 3000 + 700 = 13,700. The reduction on "a" takes off 1000 and the order still
  // without a ticket 700, which leaves 12,000 sold. The return of "hier" counts on the day it is
  // made, hence 10,000 net.
  expect(lues).toMatchObject({
    tickets: 2,
    commande: 13_700,
    ecarts: [{ montant: -1000 }, { montant: -700 }],
    vendu: 12_000,
    retours: [{ ticket: "hier", montant: 2000 }],
    net: 10_000,
  });
});

it("gives the articles and the cancelled lines the amounts that the bills had, to the franc", () => {
  const ligne = (_id: string, prix: number, qte: number, champs: Champs = {}) =>
    doc(10, { _id, produitId: _id, nom: _id, prix, qte, ...champs });
  // Three components share the 1000 of the menu, an amount that three doesn't divide.
  const servi = (_id: string) => ligne(_id, 0, 1, { parentId: "menu" });
  const { articles, totaux } = rapport({
    lignes: [
      ligne("tissu", 2333, 1.5),
      ligne("ruban", 2333, 1.5),
      ligne("rendu", 2333, 1.5),
      ligne("menu", 1000, 1, { formule: true }),
      servi("riz"),
      servi("poulet"),
      servi("jus"),
    ],
    annulations: [doc(12, { ligneId: "rendu", commandeId: "c1", motif: "erreur" })],
  });
  // 2333 × 1.5 = 3499.5 is rounded to 3500 line by line. The menu gives 334 + 333 + 333, so the
  // shares add up to exactly 1000.
  expect(articles.map(({ total }) => total)).toEqual([3500, 3500, 334, 333, 333]);
  expect(totaux.annulations).toBe(3500);
});

it("lists discounts and losses with who gave or recorded them", () => {
  // Giver and approver are the same person unless a case says otherwise.
  const remise = (montant: number, champs: Champs) =>
    doc(9, { commandeId: "c1", motif: "Geste", montant, parId: "awa", valideParId: "awa", ...champs });
  const { reductions, avaries, encaissements } = rapport({
    remises: [
      remise(500, { lot: { nom: "3 pour 2" } }),
      remise(200, { valideParId: "chef" }),
      remise(0, {}),
      remise(900, { forfait: { venteId: "f" } }),
    ],
    mouvements: [
      doc(9, { nature: "perte", parId: "awa", lignes: [{ articleId: "riz", quantite: 2 }] }),
      doc(9, { nature: "reception", lignes: [{ articleId: "riz", quantite: 50 }] }),
    ],
  });
  // The first discount hides its approver, who is also the giver. The one of 0 and the one that
  // carries a `forfait` give no row.
  expect(reductions.map(({ motif, nature, validePar }) => [motif, nature, validePar])).toEqual([
    ["3 pour 2", "promotion", undefined],
    ["Geste", "remise", "chef"],
  ]);
  // The reception of 50 isn't a loss, and the loss without a reason gets "autre".
  expect(avaries).toMatchObject([{ nom: "riz", unite: "kg", quantite: 2, motif: "autre", par: "awa" }]);
  // No till was opened here, and the cash row is still listed, at 0.
  expect(encaissements).toMatchObject([{ canal: "especes", nombre: 0, attendu: 0 }]);
  const nature = (champs: Partial<Remise>) => natureRemise({ motif: "", ...champs } as Remise);
  // The second case has both a loyalty discount and the word "offert", which fixes which of them
  // wins.
  expect([
    nature({ motif: "Cadeau de la MAISON" }),
    nature({ motif: "offert", fidelite: {} as never }),
    nature({ motif: "Invita la casa" }),
    nature({ motif: "Oferta" }),
  ]).toEqual(["offert", "fidelite", "offert", "offert"]);
});

it("names tables, people and categories from the store", () => {
  // The client "inconnu" and the product "x" are missing from the store on purpose, to reach the
  // fallback labels.
  const donnees = {
    ...COLLECTIONS_VIDES,
    sessions: [session],
    tables: [{ _id: "t1", nom: "Terrasse 4" }],
    commandes: [{ _id: "c1", tableId: "t1", creeLe: le(8) }],
    paiements: [paye(9, 900, { mode: "ardoise", clientId: "inconnu" })],
    utilisateurs: [{ _id: "awa", nom: "Awa" }],
    categories: [
      { _id: "boissons", nom: "Boissons" },
      { _id: "bieres", nom: "Bières", parentId: "boissons" },
    ],
    produits: [{ _id: "33", categorieId: "bieres" }],
    lignes: [doc(9, { produitId: "33", nom: "33", qte: 1, prix: 900 }), doc(9, { produitId: "x", nom: "X" })],
  } as unknown as Collections;
  const { impayes, articles } = rapportClotureJour(donnees, debut, fin, {
    fuseau: "Africa/Douala",
    finJournee: 6,
    tresorerie: {},
  });
  expect(impayes).toMatchObject([{ table: "Terrasse 4", client: "Client inconnu", caissier: "Awa" }]);
  // Product "33" is in "bieres", but its row carries the parent category "Boissons".
  expect(articles.map(({ categorie }) => categorie)).toEqual(["Boissons", "Sans catégorie"]);
});

it("values losses at their average cost, else at the last one", () => {
  // The loss is at 11:00, before the cost of 700 starts at 12:00, so riz is valued at 333.4: 2.5 ×
  // 333.4 = 833.5, rounded to 834. The average of sel is 0, so its last cost serves: 2.5 × 50 =
  // 125. "parti" has no state and is worth 0.
  const etats = new Map([
    [
      "riz",
      {
        couts: [
          { depuis: "", cout: 333.4 },
          { depuis: le(12), cout: 700 },
        ],
        cout: 900,
      },
    ],
    ["sel", { couts: [{ depuis: "", cout: 0 }], cout: 50 }],
  ]) as unknown as Parameters<typeof valeursAvaries>[1];
  const avaries = ["riz", "sel", "parti"].map(
    (articleId) => ({ creeLe: le(11), articleId, quantite: 2.5 }) as AvarieRapport,
  );
  expect(valeursAvaries(avaries, etats)).toEqual([834, 125, 0]);
});
