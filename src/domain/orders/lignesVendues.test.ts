/*
 * Checks how `lignesVendues` reads the rows of tickets back into the lines of their bill. Each
 * case builds lines and tickets, with cancellations or merged bills where needed, then asks every
 * ticket for its lines and compares ids and quantities. Most rows carry the same name and price on
 * purpose, so that noted ids, quantities, serial numbers and cancellations have to decide.
 */
import { expect, test } from "vitest";
import type { Annulation, Fusion, Ligne, Ticket } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { lignesVendues } from "./lignesVendues";

const commandeId = "commande:1";
/**
 * Same name and price by default: two such lines differ only by id, and a row without `de` takes
 * whichever the matching order reaches first.
 */
const riz = (_id: string, qte: number, champs: Partial<Ligne> = {}) => ({
  _id,
  commandeId,
  nom: "Riz",
  prix: 900,
  qte,
  ...champs,
});
const telephone = (_id: string, numero: string) =>
  riz(_id, 1, { nom: "Téléphone", prix: 85_000, series: [{ articleId: "telephone", numero }] });
const rangee = (nom: string, qte: number, champs = {}) => ({ nom, prix: 900, qte, ...champs });
const rangeeTelephone = (numero: string) => ({ nom: "Téléphone", prix: 85_000, qte: 1, series: [numero] });
const ticket = (lignes: Ticket["lignes"], champs: Partial<Ticket> = {}) => ({
  commandeId,
  commandes: [commandeId],
  lignes,
  ...champs,
});

interface Cas {
  lignes: Partial<Ligne>[];
  tickets: Partial<Ticket>[];
  annulations?: Partial<Annulation>[];
  fusions?: Partial<Fusion>[];
}

// Expected records follow the order of the tickets. Standing lines are tried before cancelled
// ones, and noted ids before names: for a row that notes `rendue`, the first pass already finds
// `rendue:vendue`, so `impayee` keeps its quantity although it comes earlier and looks the same.
// In the first case the rows take 3 then 2 of the 5, and the line at 1,000 matches neither.
test.each<[string, Cas, Record<string, number>[]]>([
  [
    "a part of a line each, on tills that speak two languages",
    {
      lignes: [riz("riz", 5, { niveau: "gros" }), riz("impayee", 1, { prix: 1_000 })],
      tickets: [ticket([rangee("Riz · wholesale", 3)]), ticket([rangee("Riz · gros", 2)])],
    },
    [{ riz: 3 }, { riz: 2 }],
  ],
  [
    "phones by their numbers",
    {
      lignes: [telephone("second", "356"), telephone("premier", "490")],
      tickets: [ticket([rangeeTelephone("490")]), ticket([rangeeTelephone("356")])],
    },
    [{ premier: 1 }, { second: 1 }],
  ],
  [
    "the lines that they note, whatever they are called since",
    {
      lignes: [riz("a", 1), riz("b", 1), riz("c", 1, { nom: "Rice" })],
      tickets: [ticket([rangee("Riz", 2, { de: ["b", "c"] })]), ticket([rangee("Riz", 1, { de: ["a"] })])],
    },
    [{ b: 1, c: 1 }, { a: 1 }],
  ],
  [
    "what stands again in the place of a line that was cancelled",
    {
      lignes: [riz("retiree", 1), riz("remise", 1)],
      annulations: [{ commandeId, ligneId: "retiree" }],
      tickets: [ticket([rangee("Riz", 1, { de: ["retiree"] })])],
    },
    [{ remise: 1 }],
  ],
  [
    "what was given up and left with the client after all, not the same that they haven't paid",
    {
      lignes: [riz("rendue", 1), riz("impayee", 1), riz("rendue:vendue", 1)],
      annulations: [{ commandeId, ligneId: "rendue" }],
      tickets: [ticket([rangee("Riz", 1, { de: ["rendue"] })])],
    },
    [{ "rendue:vendue": 1 }],
  ],
  [
    "what was cancelled since, where nothing like it stands",
    {
      lignes: [riz("annulee", 1), riz("poisson", 1, { nom: "Poisson" })],
      annulations: [{ commandeId, ligneId: "annulee" }],
      tickets: [ticket([rangee("Riz", 1)])],
    },
    [{ annulee: 1 }],
  ],
  [
    "nothing of a bill that joined theirs later",
    {
      lignes: [riz("jointe", 1, { commandeId: "commande:0" }), riz("sienne", 1)],
      fusions: [{ commandeId: "commande:0", dansCommandeId: commandeId }],
      tickets: [ticket([rangee("Riz", 1)])],
    },
    [{ sienne: 1 }],
  ],
  [
    "the same twice, when two tills out of touch printed one each",
    {
      lignes: [riz("riz", 1)],
      tickets: [ticket([rangee("Riz", 1)]), ticket([rangee("Riz", 1)], { doublonDe: "1" })],
    },
    [{ riz: 1 }, { riz: 1 }],
  ],
])("the tickets of a bill sold %s", (_, { lignes, tickets, annulations = [], fusions = [] }, vendues) => {
  // Ids are set here because quantities are kept by ticket id: two tickets without one would share
  // a single entry.
  const donnees = listesEssai({
    commandes: [{ _id: "commande:0" }, { _id: commandeId }],
    lignes,
    tickets: tickets.map((un, rang) => ({ ...un, _id: `ticket:${rang}` })),
    annulations,
    fusions,
  });
  // Quantities are those of the ticket, not of the line: a line of 5 shows as 3 on one ticket and
  // 2 on the other.
  const trouvees = donnees.tickets.map((un) =>
    Object.fromEntries(lignesVendues(donnees, un).map(({ _id, qte }) => [_id, qte])),
  );
  expect(trouvees).toEqual(vendues);
});
