/*
 * Checks what is left to deliver of a sale, worked out from its lines, delivery notes,
 * cancellations and refunds. Small builders make those documents from a name and a quantity, and
 * the id derived from the name is what ties a line to the note, cancellation or refund about it.
 * The cases go from one sale opened on the device, to sales known through their notes, to notes
 * made by devices out of touch. The last ones cover the printed note, its number and the text of
 * quantities.
 */
import { describe, expect, it } from "vitest";
import type { Annulation, Ligne, Livraison, Retour, Ticket } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  estLigneAutomatique,
  lignesBonLivraison,
  numeroBonLivraison,
  texteQuantites,
  venteLivree,
  ventesALivrer,
  ventesLivreesEnTrop,
} from "./livraisons";
import { modeleBonLivraison } from "./modeleBonLivraison";

type Quantites = Record<string, number>;
/**
 * The id comes from the name, so "Ciment" on two notes is the same sold line.
 */
const articles = (quantites: Quantites) =>
  Object.entries(quantites).map(([nom, qte]) => ({ ligneId: `ligne:${nom}`, nom, qte }));

/** `jour`: of January. */
const bon = (jour: number, vendues: Quantites, lignes: Quantites, champs: Partial<Livraison> = {}) =>
  ({
    _id: `livraison:${jour}`,
    numero: `BL-000${jour}`,
    commandeId: "commande:1",
    creeLe: `2027-01-0${jour}T10:00:00Z`,
    vendues: articles(vendues),
    lignes: articles(lignes),
    ...champs,
  }) as Livraison;

/**
 * Belongs to the first order unless the fields given last say otherwise.
 */
const ligne = (nom: string, qte: number, champs: Partial<Ligne> = {}) =>
  ({ _id: `ligne:${nom}`, commandeId: "commande:1", produitId: "produit:1", nom, qte, ...champs }) as Ligne;

/**
 * Reduces the states to name and remainder, so that a case can compare them at a glance.
 */
const restes = (etats: readonly { nom: string; reste: number }[]) =>
  Object.fromEntries(etats.map(({ nom, reste }) => [nom, reste]));

const vide = listesEssai({});

describe("what remains to be delivered of a sale", () => {
  const vendues = { Ciment: 10, Sable: 0.3 };
  // Carries the client and ticket, which later notes of the same sale may lack.
  const premier = bon(1, vendues, { Ciment: 4, Sable: 0.1 }, { client: { nom: "Awa" }, ticket: "C1-7" });

  it("counts the orders of its ticket, without what nobody can load", () => {
    // Two orders share one ticket and so form one sale. The sauce hangs on another line, one line
    // has a quantity of 0, one is cancelled and one is the delivery fee: none of them should be
    // left to load.
    const donnees = {
      ...vide,
      tickets: [
        {
          numero: "C1-7",
          commandes: ["commande:1", "commande:2"],
          paiements: [] as Ticket["paiements"],
        } as Ticket,
      ],
      lignes: [
        ligne("Ciment", 10),
        ligne("Sable", 0.3, { commandeId: "commande:2" }),
        ligne("Sauce", 1, { parentId: "ligne:Ciment" }),
        ligne("Offert", 0),
        ligne("Cassé", 1),
        ligne("Livraison", 1, { produitId: "frais:livraison" }),
      ],
      annulations: [{ ligneId: "ligne:Cassé" } as Annulation],
      livraisons: [premier, bon(2, vendues, { Sable: 0.1 }, { commandeId: "commande:2" })],
    };
    const vente = venteLivree(donnees, "commande:2");
    // Cement: 10 less 4. Sand: 0.3 less 0.1 on each of two notes; in floating point that gives
    // 0.09999999999999998, so the result must be rounded to equal 0.1.
    expect(restes(vente.etats)).toEqual({ Ciment: 6, Sable: 0.1 });
    // All notes of a sale name one order, whichever it was opened from.
    expect([vente.commandeId, vente.bons.length]).toEqual(["commande:1", 2]);
    // The third argument leaves that note out of the count, so its 4 come back and 10 remain.
    expect(venteLivree(donnees, "commande:1", "livraison:1").etats[0]?.reste).toBe(10);
    expect(["minimum:t1", "temps:billard", "taxe:sejour"].every(estLigneAutomatique)).toBe(true);
  });

  it("delivers by measure what is sold by measure", () => {
    // Sold as 1 piece that measures 31.5, so counting pieces would let the load be all or nothing.
    const carrelage = ligne("Carrelage", 1, { nom: "Carrelage · 31,5 m²", poids: 31.5 });
    const donnees = {
      ...listesEssai({ produits: [{ _id: "produit:1", nom: "Carrelage", parPoids: true, mesure: "m2" }] }),
      lignes: [carrelage],
    };
    const { etats } = venteLivree(donnees, "commande:1");
    expect(restes(etats)).toEqual({ Carrelage: 31.5 });
    expect(texteQuantites(etats, "reste")).toBe("31,5 m² Carrelage");
    // Takes the states as they were sold, so the note keeps their measure and can be read without
    // the line.
    const note = bon(
      1,
      {},
      { Carrelage: 15 },
      { vendues: etats.map((etat) => ({ ...etat, qte: etat.vendu })) },
    );
    // 31.5 less 15. The same remainder must come out whether the sale is opened or found in the
    // list of those that wait.
    expect(venteLivree({ ...donnees, livraisons: [note] }, "commande:1").etats[0]?.reste).toBe(16.5);
    expect(ventesALivrer({ ...donnees, livraisons: [note] })[0]?.reste[0]?.reste).toBe(16.5);
    expect(modeleBonLivraison(reglagesEtablissement(), note, [note]).lignes[0]?.cellules).toEqual([
      "Carrelage",
      "31,5 m²",
      "15 m²",
      "16,5 m²",
    ]);
  });

  it("doesn't lose the lines that have left the device", () => {
    // Newer than the other note but put first in the list, so the result can't rest on the order
    // of the notes.
    const dernier = bon(2, { ...vendues, Rendu: 2 }, { Ciment: 1 });
    const donnees = {
      ...vide,
      lignes: [ligne("Ciment", 10)],
      annulations: [{ ligneId: "ligne:Rendu" } as Annulation],
      livraisons: [dernier, premier],
    };
    // The sand has no line on the device any more, but the notes still say 0.3 sold and 0.1
    // delivered. The cancelled line stays out though the last note names it.
    expect(restes(venteLivree(donnees, "commande:1").etats)).toEqual({ Ciment: 5, Sable: 0.2 });
    expect(venteLivree(vide, "commande:1").etats).toEqual([]);
    // With neither lines nor notes, the lines of the quote with the matching number are used,
    // under an id made from that number and their position.
    const devis = listesEssai({
      devisInitiaux: [{ _id: "proforma:1", lignes: [{ nom: "Fer", qte: 3, prix: 5 }] }],
    });
    expect(venteLivree(devis, "commande:1").etats).toMatchObject([
      { ligneId: "ligne:1:01", nom: "Fer", reste: 3 },
    ]);
  });

  it("lists the sale that waits longest first, until everything is gone", () => {
    const autre = { commandeId: "commande:2" };
    const livraisons = [
      bon(3, vendues, { Ciment: 1 }),
      premier,
      bon(2, { Fer: 3 }, { Fer: 1 }, autre),
      bon(4, { Clou: 1 }, { Clou: 1 }, { commandeId: "commande:3" }),
    ];
    // The first sale began on the 1st but was last served on the 3rd; the second was last served
    // on the 2nd and so comes first. The third had its one nail delivered and is gone from the
    // list. The client and ticket come from the note that has them.
    const listees = ventesALivrer({ ...vide, livraisons });
    expect(
      listees.map(({ reste, client, ticket, bons }) => [restes(reste), client?.nom, ticket, bons]),
    ).toEqual([
      [{ Fer: 2 }, undefined, undefined, 1],
      [{ Ciment: 5, Sable: 0.2 }, "Awa", "C1-7", 2],
    ]);
  });

  it("no longer waits for what was cancelled or refunded after a first load", () => {
    const livraisons = [bon(1, { Ciment: 10, Fer: 3, Sable: 31.5, Clou: 2 }, { Ciment: 4 })];
    // Dated between the first note and the one of the 3rd, which decides whether a refund is still
    // to be deducted.
    const rendre = (nom: string, qte: number, poids?: number) =>
      ({
        commandeId: "commande:1",
        creeLe: "2027-01-02",
        lignes: [{ ligneId: `ligne:${nom}`, nom, qte, poids }],
      }) as Retour;
    const donnees = {
      ...vide,
      livraisons,
      lignes: [ligne("Ciment", 10), ligne("Fer", 3)],
      annulations: [{ ligneId: "ligne:Fer" } as Annulation],
      retours: [rendre("Sable", 1, 31.5), rendre("Clou", 1)],
    };
    // Cement: 10 less 4. Iron was cancelled, the refund of one piece measuring 31.5 clears the
    // sand, and one nail of two is left.
    expect(ventesALivrer(donnees).map(({ reste }) => restes(reste))).toEqual([{ Ciment: 6, Clou: 1 }]);
    // A later note knows of the refunds before it.
    const suite = { ...donnees, livraisons: [...livraisons, bon(3, { Ciment: 10, Clou: 1 }, {})] };
    // The note of the 3rd already counts 1 nail sold. Deducting the refund of the 2nd again would
    // leave 0.
    expect(restes(venteLivree(suite, "commande:1").etats)).toEqual({ Ciment: 6, Clou: 1 });
    // Refunding the 6 that remained and the last nail leaves nothing to deliver, so the sale drops
    // out.
    const retours = [...donnees.retours, rendre("Ciment", 6), rendre("Clou", 1)];
    expect(ventesALivrer({ ...donnees, retours })).toEqual([]);
  });

  it("tells when two devices out of touch have loaded too much", () => {
    // Each note was fine by itself, but 7 and 6 make 13 of the 10 sold.
    const bons = [bon(1, { Ciment: 10 }, { Ciment: 7 }), bon(2, { Ciment: 10 }, { Ciment: 6 })];
    const [vente] = ventesLivreesEnTrop(bons, "2027-01-02");
    // The excess is told apart as 3, while the remainder stops at 0 and doesn't go negative.
    expect(vente?.enTrop).toMatchObject([{ nom: "Ciment", livre: 13, reste: 0, enTrop: 3 }]);
    // Nothing remains to deliver, so the sale doesn't wait. Asked from the 3rd, after both notes,
    // the excess is no longer told.
    expect([ventesALivrer({ ...vide, livraisons: bons }), ventesLivreesEnTrop(bons, "2027-01-03")]).toEqual([
      [],
      [],
    ]);
  });
});

it("prints on each note what remained just after it", () => {
  const bons = [
    bon(1, { Ciment: 10, Sable: 2, Fer: 1 }, { Ciment: 4, Fer: 1 }),
    bon(2, { Ciment: 10, Sable: 2, Fer: 1 }, { Ciment: 6 }, { transport: "Camion", client: { nom: "Awa" } }),
  ];
  const papiers = bons.map((un) => modeleBonLivraison(reglagesEtablissement(), un, bons));
  // The cells are name, sold, delivered and left, with a dash for nothing left. The first note
  // still shows 6 cement left though the second has since taken them. Iron, complete with the
  // first note, is off the second; sand stays on both with 0 delivered.
  expect(papiers.map(({ lignes }) => lignes.map(({ cellules }) => cellules.join(" ")))).toEqual([
    ["Ciment 10 4 6", "Sable 2 0 2", "Fer 1 1 —"],
    ["Ciment 10 6 —", "Sable 2 0 2"],
  ]);
  expect(papiers[1]?.mentions?.split("\n")[0]).toBe("Transport : Camion");
  // The copy at hand may not be in the list yet.
  expect(lignesBonLivraison(bons[0]!, [])[0]?.reste).toBe(6);
});

it("numbers after the highest note that the device holds, and writes decimals", () => {
  // An empty list starts at 1. Four digits are a minimum width, so numbering goes on past 9999.
  expect([
    numeroBonLivraison([]),
    numeroBonLivraison([{ numero: "BL-0007" }, { numero: "BL-10001" }]),
  ]).toEqual(["BL-0001", "BL-10002"]);
  // Without a measure, the quantity is written with a decimal comma and a multiplication sign.
  expect(texteQuantites([{ nom: "Sable", qte: 2.5 }], "qte")).toBe("2,5 × Sable");
});
