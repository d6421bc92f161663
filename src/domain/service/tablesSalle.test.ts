/*
 * Checks what the room shows for each table and which open bills can be joined to another. Each
 * test builds its own small data set with the helpers below, where a table's name is its id, so
 * the expected labels can be read directly from the data.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { lignesEnCours } from "./lignesEnCours";
import { a, DEBUTS } from "./preparationEssai";
import { additionsAReunir, parZone, pretesReglees, tablesSalle } from "./tablesSalle";

const table = (_id: string, zone = "Salle", actif = true) => ({ _id, nom: _id, zone, places: 4, actif });
const commande = (_id: string, tableId: string, numero?: number) => ({ _id, tableId, numero });
/**
 * Two of each are ordered, so a line owes twice its price.
 */
const ligne = (commandeId: string, prix: number, _id = `ligne:${commandeId}`) => ({
  _id,
  commandeId,
  prix,
  qte: 2,
  produitId: "produit:1",
  station: "bar",
});

test("the room shows what each table owes, and a withdrawn table as long as somebody owes something there", () => {
  // Covers a table with two bills, one with a single paid bill, and two withdrawn tables of which
  // only T3 still owes something. The ready state of the cancelled line must not be counted.
  const donnees = listesEssai({
    tables: [table("T1"), table("T2", "Terrasse"), table("T3", "Salle", false), table("T4", "Salle", false)],
    commandes: [commande("a", "T1"), commande("b", "T1", 2), commande("c", "T3"), commande("payee", "T2")],
    clotures: [{ commandeId: "payee", creeLe: a("12:00") }],
    lignes: [
      ligne("a", 500),
      ligne("b", 1_000),
      ligne("b", 300, "annulee"),
      ligne("c", 50),
      ligne("payee", 10),
    ],
    annulations: [{ ligneId: "annulee" }],
    remises: [{ commandeId: "b", montant: 200 }],
    paiements: [{ commandeId: "payee", montant: 20 }],
    etats: [
      { ligneId: "ligne:a", statut: "prete" },
      { ligneId: "annulee", statut: "prete" },
      { ligneId: "ligne:c", statut: "servie" },
      { ligneId: "ligne:payee", statut: "prete", creeLe: a("12:10") },
    ],
  });
  const enCours = lignesEnCours(donnees, DEBUTS);
  const salle = tablesSalle(donnees, enCours);
  // T1 owes 2 × 500 and 2 × 1,000 less the discount of 200, that is 2,800, without the cancelled
  // line. T2 owes nothing but still waits for a dish. T3 stays for its 2 × 50, while T4 is left
  // out.
  expect(
    salle.map(({ table: { _id }, additions, total, pretes }) => [_id, additions.length, total, pretes]),
  ).toEqual([
    ["T1", 2, 2_800, 1],
    ["T2", 0, 0, 1],
    ["T3", 1, 100, 0],
  ]);
  // No bill shows it: the order screen does.
  expect(["T1", "T2"].map((id) => pretesReglees(donnees, enCours, id).map(({ _id }) => _id))).toEqual([
    [],
    ["ligne:payee"],
  ]);
  // "Salle" counts T1 and T3, as T4 was already left out.
  expect([...parZone(salle)].map(([zone, tables]) => [zone, tables.length])).toEqual([
    ["Salle", 2],
    ["Terrasse", 1],
  ]);
});

test("only bills that somebody still has to pay at a table can join another one, the neighbours first", () => {
  // T10 is created before T2, so the expected order can't come from the data. The last two orders
  // point to no table of the room, and "vide" has no active line left.
  const donnees = listesEssai({
    tables: [table("T1"), table("T2"), table("T10")],
    commandes: [
      commande("montree", "T1"),
      commande("t10", "T10"),
      commande("t2", "T2"),
      commande("voisine", "T1", 2),
      commande("reglee", "T2"),
      commande("jointe", "T2", 3),
      commande("vide", "T2", 4),
      commande("comptoir", "emporter:1"),
      commande("vente", "comptoir"),
    ],
    clotures: [{ commandeId: "reglee" }],
    fusions: [{ commandeId: "jointe", dansCommandeId: "t2" }],
    lignes: ["montree", "t10", "t2", "voisine", "reglee", "jointe", "vide", "comptoir", "vente"].map((id) =>
      ligne(id, 100),
    ),
    annulations: [{ ligneId: "ligne:vide" }],
  });
  const choix = (id: string) => additionsAReunir(donnees, id).map(({ libelle }) => libelle);
  // The other bill of T1 leads, then T2 comes before T10 because numbers are compared as numbers.
  // The settled, merged and empty bills of T2 are missing.
  expect(choix("montree")).toEqual(["T1 · n° 2", "T2 · n° 1", "T10"]);
  // From a bill that was merged meanwhile, its whole group is left out.
  expect(choix("jointe")).toEqual(["T1 · n° 1", "T1 · n° 2", "T10"]);
});
