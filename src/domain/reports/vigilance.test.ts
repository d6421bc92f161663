/*
 * Builds small stores of documents and checks which points `pointsVigilance` and
 * `vigilanceSemaine` draw from them. Cases that go through `dire` turn a point into "severity |
 * text | people", so that one expected string checks the three together and the order of the array
 * checks the sort. Instants are mostly given as hours from the start of the period, through `le`,
 * and amounts sit on or just under a threshold. The weekly totals are read from the same stores as
 * the points of the day, which ties the two results together.
 */
import { expect, it, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { auteursVigilance, texteVigilance } from "./textesVigilance";
import { pointsVigilance, vigilanceSemaine } from "./vigilance";

/**
 * The period lasts exactly 24 hours, so `le(24)` is the same instant as FIN.
 */
const [DEBUT, FIN] = ["2027-03-12T05:00:00.000Z", "2027-03-13T05:00:00.000Z"];
const FRANC = resoudreDevise("XAF");
/**
 * Takes negative hours too, for what happened before the period: `le(-1)` is 04:00 UTC on 12
 * March.
 */
const le = (heure: number) => new Date(Date.parse(DEBUT) + heure * 3_600_000).toISOString();
/**
 * The default instant of a document, 09:00 UTC, well inside the period. Cases set their own
 * instant when the order or the bounds matter.
 */
const creeLe = le(4);

/**
 * The people whose names can be found. A document may name someone who isn't here, such as
 * "utilisateur:parti" below, who is then told as "Inconnu".
 */
const utilisateurs = [
  { _id: "utilisateur:awa" as const, nom: "Awa" },
  { _id: "utilisateur:paul" as const, nom: "Paul" },
];

/** Each point as the manager reads it: how serious, what, who. */
const dire = (donnees: Collections, monnaie = FRANC, gardeDepuis?: string) =>
  pointsVigilance(donnees, { debut: DEBUT, fin: FIN, gardeDepuis }, monnaie).map((point) =>
    [point.gravite, texteVigilance(point, donnees, monnaie), auteursVigilance(point, donnees)].join(" | "),
  );

test("a cancelled article is as serious as its preparation went far", () => {
  // Two at 800, hence the 1 600 F of the expected texts, unless `champs` says otherwise.
  const ligne = (_id: string, champs = {}) => ({ _id, nom: "Mützig", prix: 800, qte: 2, ...champs });
  // Asked by Awa and approved by Paul, so both are named by default. A case that makes them the
  // same person expects no approval in the text.
  const annulation = (ligneId: string, champs = {}) => ({
    creeLe,
    ligneId,
    motif: "Erreur de saisie",
    parId: "utilisateur:awa" as const,
    valideParId: "utilisateur:paul" as const,
    ...champs,
  });
  // Nine cancellations for four points. Of the two on "servie", the earlier one counts, so Awa is
  // named and not Paul. The component of another article, the line that doesn't exist and the one
  // cancelled the day before give nothing. "servie" also gets a lower state after the higher one,
  // which must not lower its severity.
  const donnees = listesEssai({
    utilisateurs,
    lignes: [
      ligne("servie"),
      ligne("prete"),
      ligne("commencee", { nom: "Poisson au kilo", prix: 333, qte: 1.5 }),
      ligne("envoyee"),
      ligne("composant", { parentId: "servie" }),
      ligne("hier"),
    ],
    etats: [
      { ligneId: "servie", statut: "servie" },
      { ligneId: "servie", statut: "preparation" },
      { ligneId: "prete", statut: "prete" },
      { ligneId: "commencee", statut: "preparation" },
    ],
    annulations: [
      annulation("servie", { creeLe: le(5), parId: "utilisateur:paul" as const }),
      annulation("servie", { creeLe: le(1) }),
      annulation("prete", { creeLe: le(2), valideParId: "utilisateur:awa" as const, motif: " " }),
      annulation("commencee"),
      annulation("envoyee", { parId: "utilisateur:parti" as const }),
      annulation("composant"),
      annulation("disparue"),
      annulation("hier", { creeLe: le(-1) }),
      annulation("hier", { creeLe: FIN }),
    ],
  });
  // The ready article comes before the served one because both are "danger" and it was cancelled
  // an hour later. Its blank reason leaves no empty quotes. 1.5 × 333 is 499.5, told as 500 F.
  expect(dire(donnees)).toEqual([
    "danger | Annulé après service : 2 × Mützig (1 600 F) | Awa",
    "danger | Annulé après service : 2 × Mützig (1 600 F) | Awa · validé par Paul · « Erreur de saisie »",
    "alerte | Annulé pendant la préparation : 1,5 × Poisson au kilo (500 F) | Awa · validé par Paul · « Erreur de saisie »",
    "info | Annulé avant préparation : 2 × Mützig (1 600 F) | Inconnu · validé par Paul · « Erreur de saisie »",
  ]);
});

test("a discount counts by its amount or by its share of the whole bill", () => {
  // The shares are rounded for display but judged before that: 1,999 of 20,000 is 9.995 %, and 299
  // of 2,000 is 14.95 %, so both stay "info" beside their neighbours one franc higher. A bill
  // whose lines are all cancelled has a share of 0, and a loyalty discount stays "info" even at
  // 100 %.
  const cas: [commandeId: string, montant: number, champs: object, attendu: string | undefined][] = [
    ["grosse", 2_000, {}, "alerte 10 %"],
    ["grosse", 1_999, {}, "info 10 %"],
    ["petite", 300, {}, "alerte 15 %"],
    ["petite", 299, {}, "info 15 %"],
    ["annulee", 500, {}, "info 0 %"],
    ["petite", 2_000, { fidelite: { clientId: "c", points: 100 } }, "info 100 %"],
    ["petite", 900, { lot: {} }, undefined],
    ["petite", 900, { forfait: {} }, undefined],
    // Its table was joined to the big one.
    ["jointe", 1_000, {}, "info 5 %"],
  ];
  // The line takes the id of its order unless another is given. The second line of "petite" needs
  // its own, so that it can be cancelled alone and leave a bill of 2,000.
  const vente = (commandeId: string, prix: number, _id = commandeId) => ({ _id, commandeId, prix, qte: 1 });
  for (const [commandeId, montant, champs, attendu] of cas) {
    // Taking the first point is enough: the cancellations are nine hours before the period, so the
    // discount is the one document that can give a point.
    const [point] = pointsVigilance(
      listesEssai({
        commandes: ["grosse", "petite", "annulee", "jointe", "avec"].map((_id) => ({ _id })),
        fusions: [{ commandeId: "jointe", dansCommandeId: "avec" }],
        lignes: [
          vente("grosse", 20_000),
          vente("petite", 2_000),
          vente("annulee", 9_000),
          vente("petite", 5_000, "retiree"),
          vente("jointe", 2_000),
          vente("avec", 18_000),
        ],
        annulations: [
          { ligneId: "annulee", creeLe: le(-9) },
          { ligneId: "retiree", creeLe: le(-9) },
        ],
        remises: [{ creeLe, commandeId, montant, motif: "Geste", ...champs }],
      }),
      { debut: DEBUT, fin: FIN },
      FRANC,
    );
    // Checking the type lets TypeScript read `part`, and gives undefined when there is no point,
    // as the cases with `lot` and `forfait` expect.
    const dit = point?.type === "remise" ? `${point.gravite} ${point.part} %` : undefined;
    expect(dit, `${montant} on ${commandeId}`).toBe(attendu);
  }
});

/** A till that should hold 10,000. */
const caisse = (comptees: number, fermeeLe = creeLe) =>
  listesEssai({
    utilisateurs,
    sessions: [{ _id: "s", creeLe: le(-40), caissierId: "utilisateur:awa" as const, fondInitial: 4_000 }],
    paiements: [{ sessionId: "s", mode: "especes", montant: 6_000 }],
    fermetures: [
      { sessionId: "s", creeLe: fermeeLe, parId: "utilisateur:paul" as const, especesComptees: comptees },
      { sessionId: "inconnue", creeLe: fermeeLe, especesComptees: 0 },
    ],
  });

it("tells the gap of a till under its cashier's name, unless it is small or can't be known here", () => {
  // 4,000 at opening and 6,000 in cash make 10,000, so 500 are missing, which just reaches the
  // threshold. Paul closed the till, but Awa held it. The other closing has no known session and
  // adds nothing.
  expect(dire(caisse(9_500))).toEqual(["danger | Manque de 500 F à la clôture de la caisse | Awa"]);
  expect(dire(caisse(10_500))).toEqual(["alerte | Excédent de 500 F à la clôture de la caisse | Awa"]);
  expect(dire(caisse(9_501))).toEqual([]);
  // Opened before the first day kept, but closed since: its payments are still there.
  expect(dire(caisse(9_500), FRANC, creeLe)).toHaveLength(1);
  expect(dire({ ...caisse(4_000), paiements: [] }, FRANC, le(5))).toEqual([]);
  // Seven days before FIN is `le(-144)`, so a closing at -140 hours belongs to the week and one at
  // -150 doesn't. The instant of the closing decides, not that of the session.
  const semaine = (heure: number) => vigilanceSemaine(caisse(9_500, le(heure)), { fin: FIN }, FRANC);
  expect(semaine(-140)).toEqual([{ parId: "utilisateur:awa", graves: 1, alertes: 0, montant: 500 }]);
  expect(semaine(-150)).toEqual([]);
  // 500 centavos are 5 meticais; 50 are worth as much as 500 francs.
  const METICAL = resoudreDevise("MZN");
  expect(dire(caisse(9_500), METICAL)).toEqual([]);
  // Amounts are in centavos here: 10,000 expected less 5,000 counted leaves 5,000, which is 50
  // meticais and exactly the threshold.
  expect(dire(caisse(5_000), METICAL)).toEqual([
    "danger | Manque de 50,00 MT à la clôture de la caisse | Awa",
  ]);
});

test("what left the drawer, the customers' credit and the stock is told with who approved it", () => {
  // Several documents are there to be ignored: the cash that came in, the tab that its own cashier
  // approved, the payment in cash, the audit of another action and the reception of stock.
  const donnees = listesEssai({
    utilisateurs,
    clients: [{ _id: "client", nom: "Garage <b>Étoile</b>", plafond: 0 }],
    retours: [
      {
        creeLe: le(6),
        montant: 1_500,
        ticketNumero: "A-000012",
        motif: "Tiède",
        mode: "avoir",
        parId: "utilisateur:awa" as const,
      },
      {
        creeLe: le(5),
        montant: 700,
        ticketNumero: "A-000013",
        motif: "Cassé",
        mode: "momo",
        parId: "utilisateur:awa" as const,
      },
    ],
    mouvementsCaisse: [
      {
        creeLe: le(4),
        sens: "sortie",
        montant: 10_000,
        nature: "depot",
        motif: "Banque",
        parId: "utilisateur:awa" as const,
      },
      {
        creeLe,
        sens: "sortie",
        montant: 9_999,
        nature: "pourboire",
        motif: "Semaine",
        parId: "utilisateur:awa" as const,
      },
      { creeLe, sens: "entree", montant: 90_000, nature: "appoint" },
    ],
    paiements: [
      {
        creeLe: le(3),
        mode: "ardoise",
        montant: 8_000,
        clientId: "client",
        caissierId: "utilisateur:awa" as const,
        valideParId: "utilisateur:paul" as const,
      },
      {
        creeLe,
        mode: "ardoise",
        montant: 8_000,
        caissierId: "utilisateur:paul" as const,
        valideParId: "utilisateur:paul" as const,
      },
      { creeLe, mode: "especes", montant: 8_000, caissierId: "utilisateur:awa" as const },
    ],
    audits: [
      { creeLe: le(2), action: "caisse.tiroir", parId: "utilisateur:awa" as const },
      { creeLe, action: "caisse.sortie", parId: "utilisateur:awa" as const },
    ],
    mouvements: [
      {
        creeLe,
        nature: "perte",
        motif: "vol",
        parId: "utilisateur:paul" as const,
        lignes: [{ articleId: "a", quantite: 1 }],
      },
      {
        creeLe: le(1),
        nature: "perte",
        motif: "personnel",
        parId: "utilisateur:paul" as const,
        lignes: [
          { articleId: "a", quantite: 1 },
          { articleId: "b", quantite: 2 },
        ],
      },
      { creeLe: le(3), nature: "perte", parId: "utilisateur:paul" as const, lignes: [] },
      { creeLe, nature: "reception", lignes: [] },
    ],
  });
  // Within "alerte", the hours go down from 6 to 1, which shows the newest first. A loss counts
  // its lines and not their quantities: 1 and 2 units of two articles make "2 articles". The loss
  // without a reason is told as "autre motif".
  expect(dire(donnees)).toEqual([
    "danger | Perte déclarée (vol ou disparition) : 1 article | Paul · « Vol ou disparition »",
    "alerte | Retour sur le ticket A-000012 : 1 500 F (avoir) | Awa · « Tiède »",
    "alerte | Retour sur le ticket A-000013 : 700 F (Mobile Money) | Awa · « Cassé »",
    "alerte | Sortie d’espèces de 10 000 F · Remise au coffre ou en banque | Awa · « Banque »",
    "alerte | Ardoise au-delà du plafond : 8 000 F pour Garage <b>Étoile</b> | Awa · validé par Paul",
    "alerte | Tiroir-caisse ouvert sans vente | Awa",
    "alerte | Perte déclarée (consommation du personnel) : 2 articles | Paul · « Consommation du personnel »",
    "info | Sortie d’espèces de 9 999 F · Pourboire | Awa · « Semaine »",
    "info | Perte déclarée (autre motif) : 0 article | Paul · « Autre motif »",
  ]);
  // Awa's five alerts add up to 1,500 + 700 + 10,000 + 8,000 = 20,200; the opened drawer counts as
  // an alert but has no amount, and the 9,999 that left as "info" are in neither figure. Paul
  // comes first with a smaller amount, because a grave point outweighs alerts.
  expect(vigilanceSemaine(donnees, { fin: FIN }, FRANC)).toEqual([
    { parId: "utilisateur:paul" as const, graves: 1, alertes: 1, montant: 0 },
    { parId: "utilisateur:awa" as const, graves: 0, alertes: 5, montant: 20_200 },
  ]);
});
