/*
 * Checks the return calculations on small bills built in memory. The first two tests chain the
 * functions as a refund does: earlier returns and a cost function give the returnable lines, a
 * chosen quantity is added to each, and the amount is capped by what the ticket has left. The
 * others cover who may get money back, which stock returns and which of two tickets counts. No
 * state is shared between tests.
 */
import { expect, it } from "vitest";
import type { Ligne, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { documentEssai } from "@/core/data/listesEssai";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  consommationRetour,
  fondsRemboursables,
  lignesRetournables,
  montantRemboursable,
  montantRetour,
  partsAssureurs,
  rendSeance,
  resteRetournable,
  ticketQuiCompte,
} from "./retours";

const ligne = (champs: Partial<Ligne>) => documentEssai<Ligne>(champs);
const retour = (champs: Partial<Retour>) => documentEssai<Retour>({ ticketId: "t", lignes: [], ...champs });

it("prices each unit at what the client paid and counts what already came back", () => {
  const ticket = { _id: "t", net: 9_000 };
  // The served line has a parent and a zero price; either one keeps it out of the result.
  const lignes = [
    ligne({ _id: "a", prix: 2_500, qte: 3 }),
    ligne({ _id: "b", prix: 333, qte: 1 }),
    ligne({ _id: "servie", prix: 0, qte: 1, parentId: "a" }),
  ];
  // The client paid a tenth less than list price: 6 750 for the three "a", so 2 250 each, and
  // 299.7 rounded to 300 for "b".
  const cout = (vendue: Ligne) => ({ qte: vendue.qte, montant: Math.round(montantLigne(vendue) * 0.9) });
  const rendre = (qte: number, montant: number, ticketId = "t") =>
    retour({ ticketId, montant, lignes: [{ ligneId: "a", nom: "", qte, prix: 2_250 }] });
  // The third return belongs to another ticket, so it must change neither the quantities nor the
  // amount left.
  const retours = [rendre(1, 2_250), rendre(1, 3_750), rendre(1, 9_999, "autre")];
  const retournables = lignesRetournables(ticket, lignes, cout, retours);
  expect(
    retournables.map(({ ligne, rendue, possible, prix }) => [ligne._id, rendue, possible, prix]),
  ).toEqual([
    ["a", 2, 1, 2_250],
    ["b", 0, 1, 300],
  ]);
  // 9 000 less the 2 250 and 3 750 really given back, whatever the unit price says.
  expect(resteRetournable(ticket, retours)).toBe(3_000);
  // Whatever articles are worth by now, a ticket gives back what it sold.
  const rendues = retournables.map((une) => ({ ...une, qte: 1 }));
  // One unit of each is worth 2 250 + 300, but only 8 000 − 6 000 is left.
  expect(montantRetour({ ...ticket, net: 8_000 }, rendues, retours)).toBe(2_000);
});

it("gives back the whole price however it comes back, first what money had paid and then the sessions", () => {
  const ticket = { _id: "t", net: 1_000 };
  const coupes = ligne({ _id: "coupes", prix: 500, qte: 4 });
  // Three for 1 000 F, and a session.
  const cout = () => ({ qte: 3, montant: 1_000 });
  const rendre = (rendue: number, qte: number) => {
    const retours = rendue
      ? [retour({ montant: 333 * rendue, lignes: [{ ligneId: "coupes", nom: "", qte: rendue, prix: 333 }] })]
      : [];
    const rendues = lignesRetournables(ticket, [coupes], cout, retours).map((une) => ({ ...une, qte }));
    return [montantRetour(ticket, rendues, retours), rendues.some(rendSeance)];
  };
  // With one unit back, two more bring 1 000 − 333 = 667, so rounding loses nothing. Units beyond
  // the three paid with money are sessions: the fourth brings 0.
  expect([rendre(0, 1), rendre(1, 2), rendre(0, 4), rendre(3, 1)]).toEqual([
    [333, false],
    [667, false],
    [1_000, true],
    [0, true],
  ]);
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

  // The credit first clears the 4 000 on the account; the other 1 000 comes out of the cash,
  // leaving 5 000.
  const apres = fondsRemboursables(compte, [retour({ mode: "avoir", clientId: "awa", montant: 5000 })]);
  expect(montantRemboursable(apres, "especes")).toBe(5000);
  expect(montantRemboursable(apres, "avoir", "awa")).toBe(5000);

  const tiersPayant = { assure: "Awa", taux: 70, base: 10000 };
  const part = payer("ardoise", 7000, { clientId: "assureur", tiersPayant });
  // The client's own share is 3 000, so any cash above it is the overpayment.
  const rendre = (articles: number, sansArticle: number, especes: number) =>
    partsAssureurs(
      fondsRemboursables([payer("especes", especes), part], []),
      { articles, sansArticle },
      especes - 3000,
    );
  // 70% of 3 333, rounded.
  expect(rendre(3333, 0, 3000)).toEqual([{ clientId: "assureur", montant: 2333, enTrop: 0 }]);
  expect(rendre(10000, 0, 3000)).toEqual([{ clientId: "assureur", montant: 7000, enTrop: 0 }]);
  // What the client sent too much is theirs alone.
  expect([rendre(0, 500, 3500), rendre(5000, 500, 3500)]).toEqual([
    [],
    [{ clientId: "assureur", montant: 3500, enTrop: 0 }],
  ]);
  // An article was cancelled after both had paid: the insurer has its part of it back.
  expect(rendre(0, 4000, 3000)).toEqual([{ clientId: "assureur", montant: 1000, enTrop: 1000 }]);
  // An insurer's account can't be credited this way, even with 7 000 charged to it.
  expect(montantRemboursable(fondsRemboursables([part], []), "avoir", "assureur")).toBe(0);
});

it("brings back the stock of an article and of what was served with it", () => {
  const conso = (articleId: string, quantite: number) => [{ articleId, quantite }];
  const vendue = ligne({ _id: "a", qte: 2, conso: conso("riz", 0.5) });
  const servie = ligne({ parentId: "a", qte: 2, conso: conso("sauce", 0.05) });
  // Half of the parent's quantity comes back, and that ratio applies to the sauce too.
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
