/*
 * Checks the two views of kitchen progress: what a given person can carry out now, and how far
 * each station is with a set of lines. Each test builds its own lists, with short keys and hours
 * that the helpers turn into full records. A line built without further fields belongs to the
 * first bill, sent by Awa to the kitchen, and bears its key as its name. The expected values show
 * which lines are left out as much as which are kept.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { avancementParStation, pretsAServir } from "./avancement";
import { a, DEBUTS, etatEssai, ligneEssai } from "./preparationEssai";

test("what is ready is grouped by send for who took it or serves its bill", () => {
  // All of these are marked ready at 12:30, so a line missing from the result is missing for
  // another reason than its state. Frites is the one line still in preparation.
  const pretes = ["poulet", "eau1", "eau2", "menu", "comptoir", "ancienne", "eric", "eue", "payee", "autre"];
  const donnees = listesEssai({
    tables: [
      { _id: "table:1", nom: "T1" },
      { _id: "table:2", nom: "T2" },
    ],
    commandes: [
      { _id: "commande:1", tableId: "table:1", serveurId: "utilisateur:awa" },
      { _id: "commande:2", tableId: "table:1", serveurId: "utilisateur:eric", numero: 2 },
      { _id: "commande:3", tableId: "table:1", serveurId: "utilisateur:awa" },
      { _id: "commande:4", tableId: "table:1", serveurId: "utilisateur:awa", numero: 3 },
    ],
    // One table paid after having been served, the other one before, then changed places.
    clotures: [
      { commandeId: "commande:3", creeLe: a("13:00") },
      { commandeId: "commande:4", creeLe: a("12:25") },
    ],
    transferts: [{ commandeId: "commande:4", versTableId: "table:2" }],
    lignes: [
      ligneEssai("ancienne", "08:00", { creeLe: "2025-03-01T12:00:00.000Z" }),
      ligneEssai("poulet", "12:00"),
      ligneEssai("eau1", "12:00", { nom: "Eau", qte: 2 }),
      ligneEssai("eau2", "12:00", { nom: "Eau" }),
      ligneEssai("menu", "12:00", { formule: true }),
      ligneEssai("frites", "12:00"),
      ligneEssai("comptoir", "12:00", { tableId: "comptoir" }),
      ligneEssai("eric", "12:10", { parId: "utilisateur:eric" }),
      ligneEssai("eue", "12:20", { commandeId: "commande:3" }),
      ligneEssai("payee", "12:20", { commandeId: "commande:4" }),
      ligneEssai("autre", "12:20", { commandeId: "commande:2", parId: "utilisateur:eric" }),
    ],
    etats: [
      ...pretes.map((cle) => etatEssai(cle, "prete", "12:30")),
      etatEssai("frites", "preparation", "12:30"),
    ],
  });
  // The two waters add up to 3 in one group, while the 12:10 send of the same bill makes its own.
  // Eric's line is there because Awa serves that bill; "autre" is not, since Eric both sent and
  // serves it. "payee" was paid at 12:25, before it was ready at 12:30, so it must still be
  // brought, to the table the bill moved to.
  expect(
    pretsAServir(donnees, "utilisateur:awa", DEBUTS).map(({ commandeId, tableId, table, articles }) => [
      commandeId,
      tableId,
      table,
      articles,
    ]),
  ).toEqual([
    ["commande:1", "table:1", "T1 · n° 1", "1 poulet, 3 Eau"],
    ["commande:1", "table:1", "T1 · n° 1", "1 eric"],
    ["commande:4", "table:2", "T2 · n° 3", "1 payee"],
  ]);
  // Without a person nothing is theirs to bring, even though ready lines exist.
  expect(pretsAServir(donnees, undefined, DEBUTS)).toEqual([]);
});

test("each station tells how far it is, since when and by whom", () => {
  const donnees = listesEssai({
    lignes: [
      ligneEssai("menu", "12:00", { formule: true }),
      ligneEssai("poulet", "12:00", { parentId: "ligne:menu" }),
      ligneEssai("frites", "12:10"),
      ligneEssai("riz", "12:05"),
      ligneEssai("eau", "12:00", { station: "bar" }),
      ligneEssai("jus", "12:20", { station: "bar" }),
      ligneEssai("pizza", "12:00", { station: "four" }),
      ligneEssai("annulee", "12:00", { station: "four" }),
      ligneEssai("chicha", "12:00", { station: "terrasse" }),
    ],
    annulations: [{ ligneId: "ligne:annulee" }],
    etats: [
      etatEssai("poulet", "preparation", "12:01", "paul"),
      etatEssai("poulet", "prete", "12:15", "paul"),
      etatEssai("frites", "preparation", "12:14", "grace"),
      etatEssai("riz", "preparation", "12:12", "paul"),
      etatEssai("eau", "prete", "12:02"),
      etatEssai("eau", "servie", "12:04", "awa"),
      etatEssai("jus", "prete", "12:25"),
      etatEssai("pizza", "prete", "12:30"),
      etatEssai("pizza", "servie", "12:31"),
    ],
  });
  // The stage is worked out from the state carried by each line, so it has to be joined first; the
  // list of states gives only dates and names.
  const lignes = donnees.lignes.map((une) => ({ ...une, statut: etatLigne(donnees, une._id) }));
  const stations = avancementParStation(lignes, donnees.etats, ["bar", "cuisine"]);
  // The kitchen counts from what is left: poulet is ready, so riz gives both 12:05 and 12:12, not
  // poulet's 12:00 and 12:01. Awa served the water but is not among those who prepared. Four and
  // terrasse are missing from the given order, so they follow it in the order of their first line.
  expect(stations.map(({ articles, ...station }) => station)).toEqual([
    { station: "bar", etape: "prete", envoyeLe: a("12:00"), preteLe: a("12:25"), par: ["utilisateur:p"] },
    {
      station: "cuisine",
      etape: "preparation",
      envoyeLe: a("12:05"),
      prisLe: a("12:12"),
      par: ["utilisateur:paul", "utilisateur:grace"],
    },
    { station: "four", etape: "servie", envoyeLe: a("12:00"), preteLe: a("12:30"), par: ["utilisateur:p"] },
    { station: "terrasse", etape: "attente", envoyeLe: a("12:00"), par: [] },
  ]);
  // Articles follow the time they were sent, so riz (12:05) precedes frites (12:10) though it was
  // written later.
  expect(stations[1]?.articles.map(({ nom, pour }) => [nom, pour])).toEqual([
    ["poulet", "menu"],
    ["riz", undefined],
    ["frites", undefined],
  ]);
});
