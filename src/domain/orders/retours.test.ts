import { expect, it } from "vitest";
import type { Ligne, Paiement, Remise, Retour, Ticket } from "@/core/data/documents/ventes";
import { documentEssai } from "@/core/data/listesEssai";
import { lignesVendues } from "./contenuTicket";
import {
  apresRemisesPropres,
  consommationRetour,
  fondsRemboursables,
  lignesRetournables,
  montantRemboursable,
  montantRetour,
  partsAssureurs,
  resteRetournable,
  ticketQuiCompte,
} from "./retours";

const ligne = (champs: Partial<Ligne>) => documentEssai<Ligne>(champs);
const retour = (champs: Partial<Retour>) => documentEssai<Retour>({ ticketId: "t", lignes: [], ...champs });

it("prices each unit at what the client paid and counts what already came back", () => {
  const ticket = { _id: "t", brut: 10000, net: 9000 };
  const lignes = [
    ligne({ _id: "a", prix: 2500, qte: 3 }),
    ligne({ _id: "b", prix: 333, qte: 1 }),
    ligne({ _id: "servie", prix: 0, qte: 1, parentId: "a" }),
  ];
  const rendre = (qte: number, montant: number, ticketId = "t") =>
    retour({ ticketId, montant, lignes: [{ ligneId: "a", nom: "", qte, prix: 2250 }] });
  const retours = [rendre(1, 2250), rendre(1, 3750), rendre(1, 9999, "autre")];
  expect(
    lignesRetournables(ticket, lignes, retours).map(({ ligne, rendue, possible, prix }) => [
      ligne._id,
      rendue,
      possible,
      prix,
    ]),
  ).toEqual([
    ["a", 2, 1, 2250],
    ["b", 0, 1, 300],
  ]);
  expect(resteRetournable(ticket, retours)).toBe(3000);
});

it("gives back the whole price with the last articles, however the units were rounded", () => {
  const ticket = { _id: "t", brut: 3500, net: 3001 };
  const lignes = [ligne({ _id: "a", prix: 1500, qte: 1 }), ligne({ _id: "b", prix: 2000, qte: 1 })];
  const rendre = (ids: string[], retours: Retour[], vendues = lignes) => {
    const retournables = lignesRetournables(ticket, vendues, retours);
    const rendues = retournables.filter((r) => ids.includes(r.ligne._id)).map((r) => ({ ...r, qte: 1 }));
    return montantRetour(ticket, retournables, rendues, retours);
  };
  expect(rendre(["a", "b"], [])).toBe(3001);
  const premier = retour({ montant: 1286, lignes: [{ ligneId: "a", nom: "", qte: 1, prix: 1286 }] });
  expect(rendre(["a"], [])).toBe(1286);
  expect(rendre(["b"], [premier])).toBe(1715);
  // The other line was cancelled by a device that came back after the sale: its price is no part of this one's.
  expect(rendre(["b"], [], lignes.slice(1))).toBe(1715);
});

it("knows what each ticket of a bill sold, also when its till spoke another language", () => {
  const imei = (numero: string) => [{ articleId: "telephone", numero }];
  const lignes = [
    ligne({ _id: "riz", nom: "Riz", prix: 900, qte: 5, niveau: "gros" }),
    ligne({ _id: "second", nom: "Téléphone", prix: 85_000, qte: 1, series: imei("356") }),
    ligne({ _id: "premier", nom: "Téléphone", prix: 85_000, qte: 1, series: imei("490") }),
    ligne({ _id: "impayee", nom: "Riz", prix: 1_000, qte: 1 }),
  ];
  const tickets = [
    {
      lignes: [
        { nom: "Riz · wholesale", prix: 900, qte: 3 },
        { nom: "Téléphone", prix: 85_000, qte: 1, series: ["490"] },
      ],
    },
    {
      lignes: [
        { nom: "Riz · gros", prix: 900, qte: 2 },
        { nom: "Téléphone", prix: 85_000, qte: 1, series: ["356"] },
      ],
    },
  ];
  const vendues = tickets.map((ticket, rang) =>
    lignesVendues(lignes, ticket, tickets.slice(0, rang)).map(({ _id, qte }) => [_id, qte]),
  );
  expect(vendues).toEqual([
    [
      ["riz", 3],
      ["premier", 1],
    ],
    [
      ["riz", 2],
      ["second", 1],
    ],
  ]);
});

it("takes an offer or a package off the price of its own articles, not of the phone sold with them", () => {
  const vendues = [
    ligne({ _id: "telephone", prix: 85_000, qte: 1 }),
    ligne({ _id: "yaourt", prix: 500, qte: 3 }),
    ligne({ _id: "massage", prix: 5_000, qte: 1 }),
  ];
  const remises = [
    {
      montant: 500,
      lot: { promotionId: "p", nom: "3 pour 2", lots: 1, lignes: [{ ligneId: "yaourt", qte: 3 }] },
    },
    {
      montant: 5_000,
      forfait: { venteId: "v", numero: "F-1", lignes: [{ ligneId: "massage", qte: 1, valeur: 4_000 }] },
    },
    { montant: 860, motif: "Client fidèle" },
  ].map((remise) => documentEssai<Remise>(remise));
  const { ticket, lignes } = apresRemisesPropres({ _id: "t", brut: 91_500, net: 85_140 }, vendues, remises);
  const retournables = lignesRetournables(ticket, lignes, []);
  expect(retournables.map(({ ligne, prix }) => [ligne._id, prix])).toEqual([
    ["telephone", 84_150],
    ["yaourt", 330],
  ]);
  const toutes = retournables.map((retournable) => ({ ...retournable, qte: retournable.possible }));
  expect(montantRetour(ticket, retournables, toutes, [])).toBe(85_140);
});

it("gives back of a package the sessions that are left", () => {
  const vendues = [
    ligne({ _id: "forfait", prix: 20_000, qte: 1 }),
    ligne({ _id: "huile", prix: 5_000, qte: 1 }),
  ];
  // 10 % off, and 3 sessions of 5 used.
  const vendu = { _id: "t", brut: 25_000, net: 22_500 };
  const rendre = (utilise: number) => {
    const { ticket, lignes } = apresRemisesPropres(vendu, vendues, [], ({ _id }) =>
      _id === "forfait" ? utilise : 0,
    );
    const retournables = lignesRetournables(ticket, lignes, []);
    const toutes = retournables.map((retournable) => ({ ...retournable, qte: retournable.possible }));
    return [retournables.map(({ prix }) => prix), montantRetour(ticket, retournables, toutes, [])];
  };
  expect(rendre(12_000)).toEqual([[7_200, 4_500], 11_700]);
  expect(rendre(20_000)).toEqual([[4_500], 4_500]);
});

it("never gives back in cash what was charged to an account or paid by an insurer", () => {
  const payer = (mode: Paiement["mode"], montant: number, champs: Partial<Paiement> = {}) => ({
    mode,
    montant,
    ...champs,
  });
  const compte = [payer("especes", 6000), payer("ardoise", 4000, { clientId: "awa" })];
  const libre = fondsRemboursables(compte, []);
  expect(montantRemboursable(libre, "especes")).toBe(6000);
  expect(montantRemboursable(libre, "avoir", "awa")).toBe(10000);
  expect(montantRemboursable(libre, "avoir", "autre")).toBe(6000);

  const apres = fondsRemboursables(compte, [retour({ mode: "avoir", clientId: "awa", montant: 5000 })]);
  expect(montantRemboursable(apres, "especes")).toBe(5000);
  expect(montantRemboursable(apres, "avoir", "awa")).toBe(5000);

  const tiersPayant = { assure: "Awa", taux: 70, base: 10000 };
  const part = payer("ardoise", 7000, { clientId: "assureur", tiersPayant });
  const rendre = (articles: number, sansArticle: number, especes: number) =>
    partsAssureurs(
      fondsRemboursables([payer("especes", especes), part], []),
      { articles, sansArticle },
      especes - 3000,
    );
  expect(rendre(3333, 0, 3000)).toEqual([{ clientId: "assureur", montant: 2333, enTrop: 0 }]);
  expect(rendre(10000, 0, 3000)).toEqual([{ clientId: "assureur", montant: 7000, enTrop: 0 }]);
  // What the client sent too much is theirs alone.
  expect([rendre(0, 500, 3500), rendre(5000, 500, 3500)]).toEqual([
    [],
    [{ clientId: "assureur", montant: 3500, enTrop: 0 }],
  ]);
  // An article was cancelled after both had paid: the insurer has its part of it back.
  expect(rendre(0, 4000, 3000)).toEqual([{ clientId: "assureur", montant: 1000, enTrop: 1000 }]);
  expect(montantRemboursable(fondsRemboursables([part], []), "avoir", "assureur")).toBe(0);
});

it("brings back the stock of an article and of what was served with it", () => {
  const conso = (articleId: string, quantite: number) => [{ articleId, quantite }];
  const vendue = ligne({ _id: "a", qte: 2, conso: conso("riz", 0.5) });
  const servie = ligne({ parentId: "a", qte: 2, conso: conso("sauce", 0.05) });
  expect(consommationRetour([{ ligne: vendue, qte: 1 }], [vendue, servie])).toEqual([
    { articleId: "riz", quantite: 0.25 },
    { articleId: "sauce", quantite: 0.025 },
  ]);
});

it("takes articles back on the ticket that counts when two tills printed one each", () => {
  const garde = documentEssai<Ticket>({ _id: "ticket:a" });
  const doublon = documentEssai<Ticket>({ _id: "ticket:a:P2-1", doublonDe: "ticket:a" });
  expect([garde, doublon].map((ticket) => ticketQuiCompte([garde, doublon], ticket))).toEqual([garde, garde]);
  // This device no longer has the other one.
  expect(ticketQuiCompte([doublon], doublon)).toBe(doublon);
});
