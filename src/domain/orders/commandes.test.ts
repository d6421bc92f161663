/*
 * Checks how orders, transfers, merges, closings and tickets combine into the bills of a table,
 * then how lines and take-away orders get their state and their number. Each test builds a few
 * partial records with listesEssai and reads them through the domain functions, so the ids, the
 * order in the lists and the dates given here decide what comes out.
 */
import { describe, expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import {
  commandeCouranteTable,
  commandesOuvertes,
  commandesOuvertesTable,
  estFusionnee,
  groupeCommandes,
  prochainNumeroTable,
  tableDeCommande,
} from "./commandes";
import { emporterDeCommande, numeroDuJour, statutEmporter } from "./emporter";
import { type EtatLigne, etatLigne, lignesActives } from "./etatsLignes";
import { libelleTableCommande } from "./libellesCommandes";

/**
 * Without a number, numeroCommande counts the bill as number 1.
 */
const commande = (_id: string, tableId = "t1", numero?: number) => ({ _id, tableId, numero });
const fusion = (commandeId: string, dansCommandeId: string) => ({ commandeId, dansCommandeId });
const ids = (documents: readonly { _id: string }[]) => documents.map(({ _id }) => _id);

describe("where an order stands", () => {
  it("follows the latest transfer, in whatever order the documents arrived", () => {
    const versTable = (versTableId: string, heure: string, numero = 1) => ({
      commandeId: "c1",
      versTableId,
      numero,
      creeLe: `2025-03-10T${heure}:00.000Z`,
    });
    // The transfer of 14:00 is listed before that of 13:00, so taking the last one of the list
    // would wrongly give t2.
    const donnees = listesEssai({
      commandes: [commande("c1"), commande("c2", "t3")],
      transferts: [versTable("t3", "14:00", 2), versTable("t2", "13:00")],
    });
    expect(tableDeCommande(donnees, "c1")).toBe("t3");
    // c1 takes number 2 from its latest transfer and c2 counts as 1, hence c2 first although c1
    // was listed before it.
    expect(ids(commandesOuvertesTable(donnees, "t3"))).toEqual(["c2", "c1"]);
    expect(tableDeCommande(donnees, "inconnue")).toBe("");
  });

  it("gathers a chain of merges under its end, and those merged into each other under the oldest", () => {
    // a leads to b and b to c, where the chain ends. x and y lead to each other: the walk from
    // either comes back on itself, and the first of the loop in the order of the collection, x,
    // becomes the main order.
    const donnees = listesEssai({
      commandes: ["a", "b", "c", "x", "y"].map((id) => commande(id)),
      fusions: [fusion("a", "b"), fusion("b", "c"), fusion("x", "y"), fusion("y", "x")],
    });
    // The main order leads, then the others in their own order: c, then a and b, whichever id was
    // asked for.
    for (const id of ["a", "b", "c"]) expect(groupeCommandes(donnees, id)).toEqual(["c", "a", "b"]);
    expect(estFusionnee(donnees, "a")).toBe(true);
    for (const id of ["x", "y"]) expect(groupeCommandes(donnees, id)).toEqual(["x", "y"]);
    expect(ids(commandesOuvertes(donnees))).toEqual(["c", "x"]);
  });

  it("shows a bill where it stands until the order that it was merged into has come", () => {
    // No order "enRoute" is in the list yet, so the merge is left aside and the bill stays on t1
    // instead of vanishing.
    const donnees = listesEssai({ commandes: [commande("a")], fusions: [fusion("a", "enRoute")] });
    expect(ids(commandesOuvertesTable(donnees, "t1"))).toEqual(["a"]);
    const suite = { ...donnees, ...listesEssai({ commandes: [commande("a"), commande("enRoute", "t2")] }) };
    // The second listesEssai brought its own fusions over those of donnees, so they are put back
    // here. Now that its target is known, the merge applies and a is no longer a bill of its own.
    expect(ids(commandesOuvertes({ ...suite, fusions: donnees.fusions }))).toEqual(["enRoute"]);
  });

  it("keeps a settled order with those that it was paid with, whatever merges come later", () => {
    const reglee = (commandeId: string, dansCommandeId: string) => ({ commandeId, dansCommandeId });
    // The closing of b names a, which replaces its merge into ouverte. seule was closed on itself,
    // so a merge dated after that closing is dropped. The merge of reunie is dated before its
    // closing, so it holds and reunie stays with ouverte.
    const donnees = listesEssai({
      commandes: ["a", "b", "seule", "ouverte", "reunie"].map((id) => commande(id)),
      clotures: [reglee("a", "a"), reglee("b", "a"), reglee("seule", "seule"), reglee("reunie", "reunie")],
      fusions: [
        fusion("b", "ouverte"),
        fusion("seule", "ouverte"),
        // The till that settled it didn't know.
        { ...fusion("reunie", "ouverte"), creeLe: "2024" },
      ],
    });
    expect(["b", "seule", "ouverte"].map((id) => groupeCommandes(donnees, id))).toEqual([
      ["a", "b"],
      ["seule"],
      ["ouverte", "reunie"],
    ]);
  });

  it("keeps together the orders that one ticket sold, though another till had closed one of them by itself", () => {
    const donnees = listesEssai({
      commandes: ["a", "liberee"].map((id) => commande(id)),
      clotures: ["liberee", "a"].map((id) => ({ commandeId: id, dansCommandeId: id })),
      fusions: [fusion("liberee", "a")],
    });
    // Closed on itself, liberee loses its later merge, so a stands alone as long as no ticket ties
    // them.
    expect(groupeCommandes(donnees, "a")).toEqual(["a"]);
    const { tickets } = listesEssai({ tickets: [{ commandes: ["a", "liberee"] }] });
    // The ticket sold two orders, and each is tied to the first one it lists: liberee goes back
    // under a.
    expect(groupeCommandes({ ...donnees, tickets }, "liberee")).toEqual(["a", "liberee"]);
  });

  it("numbers and names the bills of a table", () => {
    const donnees = listesEssai({
      tables: [{ _id: "t1", nom: "Table 1" }],
      commandes: [commande("troisieme", "t1", 3), commande("premiere"), commande("partie", "t1", 5)],
      clotures: [{ commandeId: "partie" }],
      nomsCommandes: [{ commandeId: "troisieme", nom: " Équipe bleue " }],
    });
    expect(ids(commandesOuvertesTable(donnees, "t1"))).toEqual(["premiere", "troisieme"]);
    // The current bill is the latest one created, not the one with the highest number: premiere
    // comes after troisieme in the list.
    expect(commandeCouranteTable(donnees, "t1")?._id).toBe("premiere");
    // partie has number 5 but is closed, so the highest open number is 3 and the next one 4.
    expect(prochainNumeroTable(donnees, "t1")).toBe(4);
    expect(prochainNumeroTable(donnees, "t2")).toBeUndefined();
    expect(libelleTableCommande(donnees, "premiere")).toBe("Table 1 · n° 1");
    // A name given to the bill takes the place of its number, without the spaces around it.
    expect(libelleTableCommande(donnees, "troisieme")).toBe("Table 1 · Équipe bleue");
    // Two waiters open the same free table at once.
    const jumelles = listesEssai({ tables: donnees.tables, commandes: [commande("a"), commande("b")] });
    // Both count as number 1, so a letter tells the second from the first.
    expect(["a", "b"].map((id) => libelleTableCommande(jumelles, id))).toEqual([
      "Table 1 · n° 1",
      "Table 1 · n° 1 B",
    ]);

    // Without troisieme, premiere is the only open bill of the table, and its label needs no
    // number.
    const seule = { ...donnees, commandes: donnees.commandes.slice(1) };
    expect(libelleTableCommande(seule, "premiere")).toBe("Table 1");
    // No order is known here, only tickets: the label falls back on the table name that the ticket
    // carries, and an empty one reads as the counter.
    const partie = listesEssai({
      tickets: [
        { commandes: ["table"], table: "Table 4", paiements: [] },
        { commandes: ["vente"], table: "", paiements: [] },
      ],
    });
    expect(["table", "vente"].map((id) => libelleTableCommande(partie, id))).toEqual(["Table 4", "Comptoir"]);
  });

  it("keeps the open bills right as orders open, close, and leave the device", () => {
    const { commandes } = listesEssai({ commandes: ["a", "b", "c"].map((id) => commande(id)) });
    const { clotures } = listesEssai({ clotures: [{ commandeId: "a" }, { commandeId: "c" }] });
    // Slices of the same two lists play successive states of a device. The order of the calls
    // below matters: commandesOuvertes relies on nonCloturees, which remembers the lists and the
    // open orders of the call before and starts from them when both lists have only grown.
    const ouvertes = (...[deA, aA, deC, aC]: [number, number, number, number]) =>
      ids(
        commandesOuvertes({
          ...listesEssai({}),
          commandes: commandes.slice(deA, aA),
          clotures: clotures.slice(deC, aC),
        }),
      );
    expect(ouvertes(1, 2, 0, 0)).toEqual(["b"]);
    // a comes in before b, which was already known, and c after it: the result must still follow
    // the order of creation.
    expect(ouvertes(0, 3, 0, 0)).toEqual(["a", "b", "c"]);
    expect(ouvertes(0, 3, 0, 2)).toEqual(["b"]);
    // The closing of c is gone, so c must be open again. The orders left from the call before
    // don't hold it any more; it has to be found in the whole list.
    expect(ouvertes(0, 3, 0, 1)).toEqual(["b", "c"]);
    // a has left along with its closing, and that of c is back: only b remains.
    expect(ouvertes(1, 3, 1, 2)).toEqual(["b"]);
  });

  it("names the counter, take-away orders and unknown tables", () => {
    // A table id that begins with "emporter:" leads to a take-away record, whose mode, number and
    // client make the label. "disparue" matches no table, hence the question mark.
    const donnees = listesEssai({
      commandes: [commande("c", "comptoir"), commande("e", "emporter:1"), commande("p", "disparue")],
      emporters: [{ _id: "emporter:1", mode: "livraison", numero: "007", client: { nom: "Awa" } }],
    });
    expect(["c", "e", "p"].map((id) => libelleTableCommande(donnees, id))).toEqual([
      "Comptoir",
      "Livraison 007 · Awa",
      "?",
    ]);
    expect(emporterDeCommande(donnees, "e")?.numero).toBe("007");
    expect(emporterDeCommande(donnees, "c")).toBeUndefined();
  });
});

describe("lines", () => {
  it("only rise in state, and a cancellation wins", () => {
    const etat = (ligneId: string, statut: "preparation" | "prete" | "servie") => ({ ligneId, statut });
    // a was served before the record that says "preparation", and doesn't go back. c has no record
    // at all, so it is merely sent.
    const donnees = listesEssai({
      etats: [etat("a", "servie"), etat("a", "preparation"), etat("b", "prete")],
      annulations: [{ ligneId: "b" }],
    });
    expect(["a", "b", "c"].map((id) => etatLigne(donnees, id))).toEqual(["servie", "annulee", "envoyee"]);
  });

  it("of merged orders come in the order of their creation, without the cancelled ones", () => {
    const ligne = (_id: string, commandeId: string) => ({ _id, commandeId });
    const donnees = listesEssai({
      commandes: [commande("a"), commande("b")],
      fusions: [fusion("a", "b")],
      lignes: [ligne("1", "a"), ligne("2", "b"), ligne("3", "a"), ligne("4", "b")],
      annulations: [{ ligneId: "2" }],
    });
    // Asking for a, which is merged into b, gives the lines of the whole bill. Read order by order
    // from the main one, they would come as 4, 1, 3.
    expect(ids(lignesActives(donnees, "a"))).toEqual(["1", "3", "4"]);
  });
});

it("tells how far a take-away order is", () => {
  const ligne = (statut: EtatLigne, champs = {}) => ({ statut, produitId: "p", ...champs });
  // A delivery fee stays at "envoyee", so counting it would keep an order from ever looking ready.
  const frais = ligne("envoyee", { produitId: "frais:livraison" });
  // Each case gives the lines, the steps and the state expected. Steps outrank lines, and "remis"
  // outranks the other steps. Without steps, the least advanced line decides, leaving out fees,
  // cancelled lines and the line marked formule: one ready line and one in preparation give
  // "preparation".
  const cas: [ReturnType<typeof ligne>[], ("remis" | "annule" | "depart")[], string][] = [
    [[ligne("prete")], ["annule"], "annulee"],
    // Given up on a device that didn't know that the customer had it.
    [[ligne("annulee")], ["annule", "remis"], "remise"],
    [[ligne("prete")], ["depart", "remis"], "remise"],
    [[ligne("envoyee")], ["depart"], "livraison"],
    [[frais, ligne("annulee")], [], "nouvelle"],
    [[frais, ligne("prete"), ligne("servie"), ligne("envoyee", { formule: true })], [], "prete"],
    [[ligne("prete"), ligne("preparation")], [], "preparation"],
  ];
  for (const [lignes, etapes, attendu] of cas)
    expect(
      statutEmporter(
        lignes,
        etapes.map((statut) => ({ statut })),
      ),
    ).toBe(attendu);
});

it("numbers take-away orders by business day, past numbers that two devices drew and over 999", () => {
  const debut = "2025-03-10T05:00:00.000Z";
  const du = (heure: string, numero: string) => ({ creeLe: `2025-03-10T${heure}:00.000Z`, numero });
  // 04:59 falls before the business day begins, so its 088 is ignored; 05:00 in the next case
  // already counts.
  expect(numeroDuJour([du("04:59", "088")], debut)).toBe("001");
  // The highest number plus one would give 002; with two orders that both drew 001, the next is
  // 003.
  expect(numeroDuJour([du("05:00", "001"), du("06:00", "001")], debut)).toBe("003");
  // Here the count of orders would give 002, but the highest number drawn wins.
  expect(numeroDuJour([du("06:00", "004")], debut)).toBe("005");
  // Three digits are a minimum width, not a limit.
  expect(numeroDuJour([du("06:00", "999")], debut)).toBe("1000");
});
