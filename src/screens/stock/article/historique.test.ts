/*
 * Checks the history of a drink and of the empty bottle it leaves, both told from the same set of
 * events. The data mixes deliveries, a loss, a count, sales, cancellations and returns, including
 * cases that must leave no trace.
 */
import { expect, it } from "vitest";
import type { Article } from "@/core/data/documents/catalogue";
import { listesEssai } from "@/core/data/listesEssai";
import { historiqueArticle } from "./historique";

/**
 * The link to "vide" is what makes each beer sold count as one more empty bottle in the second
 * test.
 */
const biere = { _id: "biere", nom: "Bière", unite: "bouteille", emballageId: "vide" } as Article;
const vide = { _id: "vide", nom: "Bouteille vide", unite: "bouteille", consigne: true } as Article;
/**
 * Each sale also takes a lemon, which must stay out of both histories.
 */
const vendue = (_id: string, creeLe: string, quantite: number) => ({
  _id,
  creeLe,
  qte: 1,
  conso: [
    { articleId: "citron", quantite: 1 },
    { articleId: "biere", quantite },
  ],
});
/**
 * The two cancellations differ by conso. "annulee" has none, so its sale disappears. "cote" gives
 * one beer back, so the sale stays and the return gets an entry of its own.
 */
const donnees = listesEssai({
  articles: [biere, vide],
  utilisateurs: [{ _id: "utilisateur:awa", nom: "Awa" }],
  mouvements: [
    {
      _id: "livraison",
      creeLe: "2027-03-01T08:00:00.000Z",
      nature: "reception",
      fournisseur: "Brasseries",
      parId: "utilisateur:awa",
      lignes: [
        { articleId: "biere", quantite: 24 },
        { articleId: "biere", quantite: 12 },
      ],
    },
    {
      _id: "perte",
      creeLe: "2027-03-03T08:00:00.000Z",
      nature: "perte",
      motif: "casse",
      note: "tombée",
      lignes: [{ articleId: "biere", quantite: 1 }],
    },
  ],
  inventaires: [
    {
      _id: "compte",
      creeLe: "2027-03-04T08:00:00.000Z",
      parId: "utilisateur:awa",
      lignes: [{ articleId: "biere", compte: 30, theorique: 34.7, cout: 0 }],
    },
  ],
  lignes: [
    // Half past midnight in Douala.
    vendue("nuit", "2027-03-01T23:30:00.000Z", 2),
    vendue("jour", "2027-03-02T12:00:00.000Z", 0.1),
    vendue("soir", "2027-03-02T18:00:00.000Z", 0.2),
    vendue("annulee", "2027-03-02T19:00:00.000Z", 5),
    vendue("cote", "2027-03-02T19:30:00.000Z", 1),
  ],
  annulations: [
    { ligneId: "annulee" },
    {
      ligneId: "cote",
      creeLe: "2027-03-05T09:00:00.000Z",
      motif: "Le client a renoncé" as never,
      conso: [{ articleId: "biere", quantite: 1 }],
      parId: "utilisateur:awa",
    },
  ],
  retours: [
    {
      creeLe: "2027-03-03T09:00:00.000Z",
      ticketNumero: "P1-000007",
      lignes: [],
      parId: "utilisateur:awa",
      conso: [{ articleId: "biere", quantite: 2 }],
    },
    // Another device had cancelled the line: it never left.
    {
      creeLe: "2027-03-03T09:30:00.000Z",
      lignes: [{ ligneId: "annulee", nom: "Bière", qte: 1, prix: 0 }],
      conso: [{ articleId: "biere", quantite: 5 }],
    },
    // Nothing of it could be sold again.
    { creeLe: "2027-03-03T10:00:00.000Z", ticketNumero: "P1-000008", parId: "utilisateur:awa" },
  ],
});

it("tells what happened to an article, its sales by day", () => {
  const recit = historiqueArticle(biere, donnees, "Africa/Douala").map(
    ({ libelle, detail, change }) => `${change ?? "="} ${libelle} (${detail})`,
  );
  // The day's sales are 2 + 0.1 + 0.2 + 1 = 3.3 over four lines, without the 5 of the erased one.
  // The gap shown is not 30 - 34.7: the entries before the count lead to 36 - 3.3 - 1 + 2 = 33.7,
  // and 30 is 3.7 below that. The delivery lists the beer twice and gives two entries. The loss
  // names nobody, hence "Inconnu".
  expect(recit).toEqual([
    "1 Le client a renoncé (Awa)",
    "= Inventaire (Compté 30 bouteilles · écart −3,7 · Awa)",
    "2 Retour · P1-000007 (Awa)",
    "-1 Perte : casse (tombée · Inconnu)",
    "-3.3 Ventes de la journée (4 lignes de commande)",
    "24 Réception (Brasseries · Awa)",
    "12 Réception (Brasseries · Awa)",
  ]);
});

it("counts the empties that the sales of its drinks left", () => {
  const brune = { ...biere, _id: "brune", nom: "Brune" };
  // One sale holding two drinks that leave the same bottle: 3 beers and 2 brunes.
  const seau = vendue("seau", "2027-03-02T20:00:00.000Z", 3);
  seau.conso.push({ articleId: "brune", quantite: 2 });
  const recit = historiqueArticle(
    vide,
    { ...donnees, articles: [biere, brune, vide], lignes: [...donnees.lignes, seau as never] },
    "Africa/Douala",
  );
  // The 3.3 empties of the first test gain 3 + 2 and reach 8.3. Signs are reversed for what came
  // back, since a beer returned full left no empty.
  expect(recit.map(({ libelle, change }) => [libelle, change])).toEqual([
    ["Le client a renoncé", -1],
    ["Retour · P1-000007", -2],
    ["Vides laissés par les ventes", 8.3],
  ]);
});
