/*
 * Checks the dashboard figures of a period, day by day and in total, and the choice of stock items
 * to watch. Small builders make tickets, lines and refunds, listesEssai turns them into
 * collections, and activite runs the calculation with fixed hours. The first test sets the same
 * evening against the other reports, which must agree; the following ones cover costs, late
 * arrivals, cancellations, tax, comparison and missing days. Expected amounts are worked out by
 * hand, so a change to a builder's default shifts several of them.
 */
import { expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Ticket } from "@/core/data/documents/ventes";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { deuxChiffres } from "@/core/settings/nombres";
import type { EtatsStock } from "@/domain/stock/niveaux";
import { bilanSession } from "@/domain/till/bilanSession";
import { chiffresJournee } from "@/domain/till/clotureJournee";
import { calculerRapportZ } from "@/domain/till/rapportZ";
import { resumeJournee } from "./resumeJournee";
import { activitePeriode, stockASurveiller } from "./tableauDeBord";
import { ticketsDuJour, totalTickets } from "./ticketsDuJour";
import { argentDuJour } from "./tresorerie";

/**
 * A business day ends at 05:00 UTC: the 12th runs from le(12, 5) up to le(13, 5), and a ticket at
 * 02:00 on the 13th belongs to the 12th.
 */
const HEURES = { finJournee: 5, fuseau: "UTC" };
/**
 * Months count from 0 in Date.UTC, so 2 is March. The default hour, 20, falls well inside the
 * business day of the same date.
 */
const le = (jour: number, heure = 20) => new Date(Date.UTC(2027, 2, jour, heure)).toISOString();
const jour = (n: number): Jour => `2027-03-${deuxChiffres(n)}`;

/**
 * By default the clock stands at the 28th, after the periods tested, so their days are over unless
 * a test sets maintenant. Leaving premier out means that no day is missing from the device.
 */
const activite = (
  donnees: Collections,
  [du, au]: [number, number],
  { premier, maintenant = le(28), taux = 0 }: { premier?: number; maintenant?: string; taux?: number } = {},
) =>
  activitePeriode(
    donnees,
    {
      du: jour(du),
      au: jour(au),
      premier: premier === undefined ? undefined : jour(premier),
      maintenant: Date.parse(maintenant),
      taux,
    },
    HEURES,
  );

/**
 * champs comes last and can replace any default. A second ticket for the same order needs its own
 * _id, since the default derives from the order.
 */
const vendre = (commandeId: string, creeLe: string, net: number, champs: Partial<Ticket> = {}) => ({
  _id: `ticket:${commandeId}`,
  commandeId,
  commandes: [commandeId],
  creeLe,
  net,
  brut: net,
  numero: `P1-${commandeId}`,
  lignes: [],
  paiements: [],
  ...champs,
});

// Each report reads different documents, so the refunds are chosen to pull them apart: an
// overpayment, a deposit on an order without a ticket, goods paid back in cash and goods turned
// into a credit note.
test("one evening comes to the same on the dashboard, in the summary, the Z report, the closing and the tills", () => {
  const creeLe = le(12, 23);
  const payer = (sessionId: string, commandeId: string, montant: number, mode = "especes", champs = {}) =>
    ({ creeLe, sessionId, commandeId, montant, mode, ...champs }) as object;
  // The order is read from the second part of the line id: "trop-percu:d" gives "d". A credit note
  // has no session, as no money leaves a till.
  const rendre = (ligneId: string, montant: number, mode = "especes") =>
    ({
      creeLe,
      commandeId: ligneId.split(":")[1],
      montant,
      mode,
      lignes: [{ ligneId, qte: 1, prix: montant }],
      ...(mode !== "avoir" && { sessionId: "t" }),
    }) as object;
  const donnees = listesEssai({
    sessions: [
      { _id: "s", creeLe: le(12, 18), fondInitial: 10_000 },
      { _id: "t", creeLe: le(12, 19), fondInitial: 0 },
    ],
    paiements: [
      payer("s", "a", 10_000),
      payer("s", "b", 3_000, "momo"),
      payer("t", "b", 3_000, "ardoise", { clientId: "awa" }),
      payer("t", "c", 2_000, "ardoise", { clientId: "awa", prepaye: true }),
      payer("s", "d", 7_000),
      payer("t", "annulee", 4_000),
    ],
    reglements: [{ creeLe, sessionId: "s", montant: 900, mode: "especes" }],
    tickets: [
      vendre("a", creeLe, 10_000),
      { ...vendre("a", creeLe, 10_000), _id: "ticket:a:P2-1", doublonDe: "ticket:a" },
      vendre("b", creeLe, 6_000, {
        paiements: [
          { mode: "momo", montant: 3_000 },
          { mode: "ardoise", montant: 3_000 },
        ],
      }),
      vendre("c", creeLe, 2_000, { paiements: [{ mode: "ardoise", montant: 2_000, prepaye: true }] }),
      vendre("d", creeLe, 5_000),
    ],
    retours: [
      rendre("trop-percu:d", 2_000),
      rendre("acompte:annulee", 4_000),
      rendre("ligne:a", 1_500),
      rendre("ligne:b", 1_000, "avoir"),
    ],
  });
  const [debut, fin] = [le(12, 5), le(13, 5)];
  // Five tickets are listed but the duplicate of "a" is left out: 10 000 + 6 000 + 2 000 + 5 000 =
  // 23 000.
  expect(totalTickets(ticketsDuJour(donnees.tickets, debut, fin))).toEqual({ nombre: 4, montant: 23_000 });
  const { modes, rembourse } = argentDuJour(donnees, { jour: jour(12), debut, fin }, {});
  expect(sommeChamp(modes, "brut") - rembourse).toBe(
    sommeDe(donnees.sessions, (session) => bilanSession(donnees, session).encaisse),
  );
  const [soiree] = activite(donnees, [12, 12]).jours;
  // Sales are the 23 000 of tickets less the 1 500 and 1 000 of returned goods. The amount settled
  // gets there otherwise: 29 000 of payments less 8 500 of refunds. The overpaid 2 000 and the
  // deposit of 4 000 enter and leave payments without touching sales. The credit omits the 2 000
  // that were prepaid.
  expect(soiree).toMatchObject({ ventes: 20_500, regle: 20_500, tickets: 4, credit: 3_000 });
  const z = calculerRapportZ(donnees, {
    maintenant: fin,
    debutService: debut,
    fiscalite: { tva: false, taux: 0 },
    ouvertes: { nombre: 0, montant: 0 },
  });
  // encaisse includes settlements, which pay for earlier sales, and lacks tabs and prepaid
  // amounts, which are sales of this evening. This gives 17 400 + 3 000 + 2 000 - 900 = 21 500;
  // the credit note, tied to no till, accounts for the 1 000 removed below.
  const caisses = sommeDe(donnees.sessions, (session) => {
    const { encaisse, ardoises, prepayes, reglements } = bilanSession(donnees, session);
    return encaisse + ardoises + prepayes - reglements;
  });
  expect({
    resume: resumeJournee(donnees, debut, fin).chiffreAffaires,
    z: z.cumul,
    cloture: chiffresJournee(donnees, debut, fin, []).ventes.ttc,
    caisses: caisses - 1_000,
  }).toEqual({ resume: 20_500, z: 20_500, cloture: 20_500, caisses: 20_500 });
});

const biere = { _id: "biere", actif: true, cout: 400, creeLe: le(1) };
const casier = { _id: "casier", actif: true, cout: 3_000, consigne: true, creeLe: le(1) };
/**
 * The quantity consumed equals the quantity sold, so a line's cost is its quantity times the unit
 * cost of the beer.
 */
const ligne = (_id: string, commandeId: string, creeLe: string, quantite: number) => ({
  _id,
  commandeId,
  creeLe,
  nom: "Bière",
  prix: 500,
  qte: quantite,
  conso: [{ articleId: "biere", quantite }],
});
/**
 * Ticket lines carry no conso here; the costs expected below follow from the order lines.
 */
const bieres = (qte: number) => ({ lignes: [{ nom: "Bière", prix: 500, qte }] });

// Several documents are there to be ignored: the cancelled line, the order without a ticket, the
// import without a supplier among purchases, the loss, and the cost that changes on the 14th. The
// ticket dates from 02:00 on the 13th and must still land on the 12th.
test("a day tells what it sold without VAT, what that cost, and what was bought", () => {
  const recu = (champs: object) => ({ creeLe: le(12, 9), nature: "reception" as const, ...champs });
  const donnees = listesEssai({
    articles: [biere, casier],
    tickets: [
      vendre("a", le(13, 2), 11_800, { ...bieres(10), tva: { taux: 18, ht: 10_000, montant: 1_800 } }),
    ],
    lignes: [ligne("l1", "a", le(12), 10), ligne("l2", "a", le(12), 5), ligne("ouverte", "b", le(12), 7)],
    annulations: [{ ligneId: "l2", commandeId: "a" }],
    retours: [
      {
        creeLe: le(13, 3),
        commandeId: "a",
        montant: 118,
        lignes: [],
        conso: [{ articleId: "biere", quantite: 1 }],
      },
    ],
    mouvements: [
      recu({
        lignes: [
          { articleId: "biere", quantite: 1.5, cout: 333 },
          { articleId: "biere", quantite: 1.5, cout: 333 },
          { articleId: "biere", quantite: 3, cout: 0 },
          { articleId: "casier", quantite: 2 },
        ],
      }),
      recu({ reference: "Import", lignes: [{ articleId: "biere", quantite: 100, cout: 400 }] }),
      recu({ reference: "Import", fournisseur: "Brasserie", lignes: [{ articleId: "biere", quantite: 0 }] }),
      { creeLe: le(12, 9), nature: "perte", lignes: [{ articleId: "biere", quantite: 1, cout: 400 }] },
    ],
    reglementsFournisseurs: [{ creeLe: le(12, 10), montant: 700 }],
    // Only from then on.
    coutsArticles: [{ creeLe: le(14), articleId: "biere", cout: 500, ancien: 400 }],
  });
  // The refund of 118 contains 100 before tax, hence 10 000 - 100 = 9 900. Ten beers less the one
  // returned leave 9, at about 41 000 / 106 each, free and imported ones included: 3 481, and a
  // profit of 6 419. Each purchase row of 1.5 at 333 is rounded to 500, giving 1 000 where the
  // exact sum is 999. With no payment recorded, regle holds the refund alone.
  expect(activite(donnees, [12, 13], { taux: 18 }).jours).toEqual([
    {
      jour: jour(12),
      tickets: 1,
      credit: 0,
      regle: -118,
      ventes: 11_682,
      ht: 9_900,
      // 9 at the average of what had come that morning.
      cout: 3_481,
      benefice: 6_419,
      achats: 1_000,
      fournisseursPayes: 700,
    },
    {
      jour: jour(13),
      tickets: 0,
      credit: 0,
      regle: 0,
      ventes: 0,
      ht: 0,
      cout: 0,
      benefice: 0,
      achats: 0,
      fournisseursPayes: 0,
    },
  ]);
});

// The catalogue cost is 0, so the 20 000 must come from the purchase: 100 beers at 200. The sale
// empties the stock, which would make a later beer bought at 1 weigh heavily if costs were worked
// out again from the latest average.
test("what a day sold costs what it cost then, whatever is bought later", () => {
  const acheter = (quantite: number, cout: number, creeLe: string) => ({
    nature: "reception" as const,
    lignes: [{ articleId: "biere", quantite, cout }],
    creeLe,
  });
  const vendu = listesEssai({
    articles: [{ ...biere, cout: 0 }],
    mouvements: [acheter(100, 200, le(9))],
    tickets: [vendre("a", le(10), 30_000, bieres(100))],
    lignes: [ligne("l1", "a", le(10, 19), 100)],
  });
  const couts = (...mouvements: object[]) => {
    // Starts again from the same base on each call, so one purchase tried does not remain for the
    // next.
    const donnees = { ...vendu, mouvements: [...vendu.mouvements, ...mouvements.map(documentEssai)] };
    return activite(donnees as Collections, [10, 11]).jours.map(({ cout }) => cout);
  };
  expect(couts()).toEqual([20_000, 0]);
  // Two hours after the ticket but within the same business day: the order of events counts, not
  // just the date.
  expect(couts(acheter(1, 1, le(10, 22)))).toEqual([20_000, 0]);
  expect(couts(acheter(1, 1, le(11)))).toEqual([20_000, 0]);
});

// The steps build on one another, so their order matters. With beer at 100, order "a" goes from 2
// beers to 3 with a late line, then to 1 once the line of 2 is cancelled. Order "b" gets a second
// ticket on the 12th, which must cost its 4 new beers and not the one already counted on the 11th.
test("past days follow what comes in late, and a bill that goes on costs each article once", () => {
  let donnees = listesEssai({
    articles: [{ ...biere, cout: 100 }],
    tickets: [vendre("a", le(10), 5_000, bieres(3)), vendre("b", le(11), 3_000, bieres(1))],
    lignes: [ligne("l1", "a", le(10, 19), 2), ligne("l2", "b", le(11, 19), 1)],
  });
  const couts = () => activite(donnees, [10, 12]).jours.map(({ cout }) => cout);
  const ajouter = (liste: "lignes" | "annulations" | "tickets" | "paiements", document: object) => {
    // Replaces both the collections and the list rather than pushing into it, so the earlier
    // objects stay as they were.
    donnees = { ...donnees, [liste]: [...donnees[liste], documentEssai(document)] };
  };
  expect(couts()).toEqual([200, 100, 0]);
  ajouter("lignes", ligne("l3", "a", le(10, 18), 1));
  expect(couts()).toEqual([300, 100, 0]);
  ajouter("annulations", { ligneId: "l1", commandeId: "a" });
  expect(couts()).toEqual([100, 100, 0]);
  ajouter("lignes", ligne("l4", "b", le(12, 19), 4));
  ajouter("tickets", { ...vendre("b", le(12), 900, bieres(4)), _id: "ticket:b:2" });
  expect(couts()).toEqual([100, 100, 400]);
  expect(activite(donnees, [10, 12]).clients).toEqual([]);
  // The payment is what ties order "b" to a client, and both of its tickets then follow: 3 000 +
  // 900 of sales, less 500 of costs, gives 3 400.
  ajouter("paiements", { commandeId: "b", clientId: "awa", mode: "ardoise", montant: 3_000 });
  expect(activite(donnees, [10, 12]).clients).toEqual([
    { clientId: "awa", ventes: 3_900, benefice: 3_400, tickets: 2 },
  ]);
});

// Each order has two beers at 650, the first one cancelled. "a" gives the price back as an
// overpayment, "b" against the line itself, and "c" was billed without it. All three must come to
// one beer, 1 950 in total; taking off both the cancellation and the refund would bring "a" and
// "b" down to 0.
test("what a till sold while another device cancelled it is no sale, whichever way its price comes back", () => {
  const biereServie = { nom: "Bière", prix: 650, qte: 1, station: "bar" };
  // biereServie is spread last, so its price of 650 replaces the 500 set by ligne.
  const servir = (commandeId: string) =>
    [1, 2].map((n) => ({ ...ligne(`${commandeId}${n}`, commandeId, le(10), 1), ...biereServie }));
  const regler = (commandeId: string, qte: number) =>
    vendre(commandeId, le(10), 650 * qte, { lignes: [{ ...biereServie, qte }] });
  const rendre = (commandeId: string, ligneId: string) => ({
    creeLe: le(10),
    commandeId,
    montant: 650,
    lignes: [{ ...biereServie, ligneId }],
  });
  const donnees = listesEssai({
    commandes: ["a", "b", "c"].map((_id) => ({ _id })),
    // The cancellation had reached the till that settled the last one.
    tickets: [regler("a", 2), regler("b", 2), regler("c", 1)],
    lignes: ["a", "b", "c"].flatMap(servir),
    annulations: ["a", "b", "c"].map((id) => ({ ligneId: `${id}1`, commandeId: id })),
    paiements: [
      { commandeId: "a", creeLe: le(10), montant: 1_300, mode: "especes" },
      { commandeId: "b", creeLe: le(10), montant: 1_300, mode: "especes" },
      { commandeId: "c", creeLe: le(10), montant: 650, mode: "especes" },
    ],
    retours: [rendre("a", "trop-percu:a"), rendre("b", "b1")],
  });
  expect(activite(donnees, [10, 10]).totaux).toMatchObject({ ventes: 1_950, ht: 1_950, regle: 1_950 });
});

// One loaf at 500 holds 419.29 before tax. Rounded to 419 each time, nine returns would take back
// 3 771 of the 3 774 and leave 3 behind. The returns at hours 0 to 4 belong to the 12th and the
// others to the 13th, so the remainder must also work out across two days.
test("what is brought back one by one takes its tax back to the franc", () => {
  const creeLe = le(12);
  const tva = { taux: 19.25, ht: 3_774, montant: 726 };
  const donnees = listesEssai({
    commandes: [{ _id: "a", creeLe }],
    lignes: [{ _id: "a1", commandeId: "a", creeLe, nom: "Pain", prix: 500, qte: 9 }],
    paiements: [{ creeLe, commandeId: "a", montant: 4_500, mode: "especes" }],
    tickets: [vendre("a", creeLe, 4_500, { tva, marchandises: 3_774 })],
    retours: Array.from({ length: 9 }, (_, n) => ({
      _id: `retour:${n}`,
      ticketId: "ticket:a",
      commandeId: "a",
      creeLe: le(13, n),
      montant: 500,
      mode: "especes",
      lignes: [{ ligneId: "a1", nom: "Pain", qte: 1, prix: 500 }],
    })),
  });
  expect(activite(donnees, [12, 13]).totaux).toMatchObject({ ventes: 0, ht: 0 });
});

// The 11th and 12th are set against the 9th and 10th. At 15:00 on the 12th, the 10th stops at
// 15:00 too: its sale of 1 000 counts and the 5 000 at 22:00 does not, hence 1 100. Once the
// period is over, whole days are compared, 6 100.
test("the period is compared with as many days just before, up to the same hour while its last day goes on", () => {
  const donnees = listesEssai({
    tickets: [
      vendre("a", le(10, 12), 1_000),
      vendre("b", le(10, 22), 5_000),
      vendre("c", le(12, 12), 1_500),
      vendre("d", le(9), 100),
    ],
  });
  const comparer = (maintenant: string, premier?: number) => {
    const { totaux, precedente } = activite(donnees, [11, 12], { maintenant, premier });
    return [totaux.ventes, precedente?.totaux.ventes, precedente?.jours.map(({ ventes }) => ventes)];
  };
  expect(comparer(le(12, 15))).toEqual([1_500, 1_100, [100, 1_000]]);
  expect(comparer(le(14))).toEqual([1_500, 6_100, [100, 6_000]]);
  // The 9th is the first day of the earlier period, so a device that starts there still has all it
  // needs; starting on the 10th leaves no comparison.
  expect(comparer(le(14), 9)).toEqual([1_500, 6_100, [100, 6_000]]);
  // This device has lost part of what it would compare with.
  expect(comparer(le(14), 10)).toEqual([1_500, undefined, undefined]);
});

// The refund of the 10th is still in the data, but the days begin at the 11th. Were it counted,
// the total would be 300 instead of 1 000.
test("days that this device keeps no more are left out, whatever it still has of them", () => {
  const donnees = listesEssai({
    tickets: [vendre("a", le(12), 1_000)],
    retours: [{ creeLe: le(10), montant: 700, mode: "avoir", lignes: [] }],
  });
  const { jours, totaux } = activite(donnees, [9, 12], { premier: 11 });
  expect([jours.map((chiffres) => chiffres.jour), totaux.ventes]).toEqual([[jour(11), jour(12)], 1_000]);
});

// The inactive item and the returnable crate are not tracked, which leaves 5, and the full one
// needs no watching, which leaves 4. Among the items sold out, 90 sales come before 1; the low
// ones follow by how little is left, 1 before 5 for the same threshold of 10.
test("what runs out shows first what is sold out and sells, then what is emptiest", () => {
  const etat = (_id: string, quantite: number, statut: string, ventes = 0, champs = {}) =>
    [_id, { article: { _id, actif: true, seuil: 10, ...champs }, quantite, statut, ventes }] as const;
  const etats = new Map<string, unknown>([
    etat("plein", 50, "ok"),
    etat("moitie", 5, "bas"),
    etat("oublie", 0, "epuise", 1),
    etat("presque", 1, "bas"),
    etat("demande", 0, "epuise", 90),
    etat("retire", 0, "epuise", 0, { actif: false }),
    etat("casier", 0, "epuise", 0, { consigne: true }),
  ]) as EtatsStock;
  const { suivis, aSurveiller, premiers } = stockASurveiller(etats);
  expect([suivis, aSurveiller, premiers.map(({ article }) => article._id)]).toEqual([
    5,
    4,
    ["demande", "oublie", "presque", "moitie"],
  ]);
});
