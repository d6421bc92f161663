/*
 * Checks what a bill comes to once discounts, cancellations, merged orders, kept deposits and
 * insurers have played their part. Small builders make lines and documents dated by the hour,
 * `listesEssai` turns them into the collections that the code reads, and the net or the cost by
 * line is compared. The dates carry the meaning: whether a line, a discount or a payment came
 * before or after another decides what it applies to. Several cases hold tickets or ids as older
 * devices wrote them, whose results must not change.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { additionPayee } from "./additionPayee";
import { totauxCommande } from "./totauxCommande";

/**
 * Takes hours of two digits only: dates are compared as strings, and a single digit would sort
 * wrongly.
 */
const le = (heure: number) => `2027-01-02T${heure}:00:00.000Z`;
/**
 * The product takes the bare id, so that a line can be given another `_id` and still be recognised
 * as the same article.
 */
const ligne = (_id: string, prix: number, heure = 10, commandeId = "commande:a") => ({
  _id: `ligne:${_id}`,
  commandeId,
  produitId: _id,
  nom: _id,
  prix,
  qte: 1,
  creeLe: le(heure),
});
const commandes = ["commande:a", "commande:b"].map((_id) => ({ _id, creeLe: le(10) }));
/**
 * Granted at 11:00, an hour before `cloture`. The amount is what was approved and caps the rate:
 * 10 % of a larger bill still takes off 1,000.
 */
const dixPourCent = { commandeId: "commande:a", montant: 1_000, taux: 10, creeLe: le(11) };
const cloture = { commandeId: "commande:a", creeLe: le(12) };

/** Sold as one ticket for what an older device took off. */
const vendu = (brut: number, remise: number) => ({
  clotures: [cloture],
  tickets: [
    {
      _id: "ticket:a",
      commandeId: "commande:a",
      commandes: ["commande:a"],
      lignes: [
        { nom: "robe", prix: 10_000, qte: 1 },
        { nom: "sac", prix: 5_000, qte: 1 },
      ],
      brut,
      remise,
      net: brut - remise,
    },
  ],
});

// The last member is the expected net. In the first case 15,000 is left after the cancellation: 10
// % would be 1,500 but stops at the approved 1,000, then 20 % of 14,000 takes 2,800, below its own
// cap, which leaves 11,200. In the last two, 17,000 of lines face a ticket of 15,000, and the rule
// that reproduces its discount is kept: 10 % without a cap gives 1,500, a plain sum gives 1,800.
// The late 2,000 is then owed in full.
test.each<[string, Parameters<typeof listesEssai>[0], number]>([
  [
    "stays what was approved when more is added, and falls with what is cancelled",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 11), ligne("annulee", 9_000)],
      annulations: [{ ligneId: "ligne:annulee" }],
      remises: [dixPourCent, { ...dixPourCent, montant: 3_800, taux: 20, creeLe: le(12) }],
    },
    11_200,
  ],
  [
    "isn't for a bill that joins later",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 10, "commande:b")],
      fusions: [{ commandeId: "commande:b", dansCommandeId: "commande:a" }],
      remises: [dixPourCent],
    },
    14_000,
  ],
  [
    "is for all that was joined before",
    {
      lignes: [ligne("robe", 4_000), ligne("sac", 5_000, 10, "commande:b")],
      fusions: [{ commandeId: "commande:b", dansCommandeId: "commande:a" }],
      remises: [{ ...dixPourCent, commandes: ["commande:a", "commande:b"] }],
    },
    8_100,
  ],
  [
    "joined to a bill with a sum off comes to what the two came to apart",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 10, "commande:b")],
      fusions: [{ commandeId: "commande:b", dansCommandeId: "commande:a" }],
      remises: [
        { commandeId: "commande:a", commandes: ["commande:a"], montant: 6_000, creeLe: le(11) },
        { commandeId: "commande:b", montant: 1_000, taux: 20, creeLe: le(12) },
      ],
    },
    8_000,
  ],
  [
    "isn't for what is added once the bill is settled, but for an article that its booking writes anew",
    {
      lignes: [
        ligne("robe", 10_000),
        ligne("sac", 5_000, 13),
        { ...ligne("robe", 10_000, 13), _id: "ligne:r2" },
      ],
      annulations: [{ ligneId: "ligne:robe" }],
      clotures: [cloture],
      remises: [dixPourCent],
    },
    14_000,
  ],
  [
    "stays what it came to on a till that didn't know that the bill was settled",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 13)],
      clotures: [cloture],
      remises: [{ ...dixPourCent, creeLe: le(14) }],
    },
    14_000,
  ],
  [
    "stays what its ticket took off on a device where it grew, whatever arrives late",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 11), ligne("pagne", 2_000, 11)],
      remises: [dixPourCent],
      ...vendu(15_000, 1_500),
    },
    15_500,
  ],
  [
    "stays what its ticket took off on a device where it was a sum, whatever arrives late",
    {
      lignes: [ligne("robe", 10_000), ligne("sac", 5_000, 11), ligne("pagne", 2_000, 11)],
      remises: [{ ...dixPourCent, montant: 1_800 }],
      ...vendu(15_000, 1_800),
    },
    15_200,
  ],
])("a part of a bill %s", (_nom, champs, net) => {
  const donnees = listesEssai({ commandes, ...champs });
  expect(additionPayee(donnees, "commande:a").net).toBe(net);
});

test("a deposit that was kept pays for the visit, and costs what was kept whatever discounts there are", () => {
  // The discount below ends in the same "x:01", the only link between the two.
  const conserve = { ...ligne("acompte:conserve", 5_000), _id: "ligne:x:01" };
  // Older devices name its line in the id alone.
  const remise = { _id: "remise:a:x:01", commandeId: "commande:a", montant: 5_000 };
  const visite = listesEssai({ commandes, lignes: [conserve, ligne("coupe", 7_000)], remises: [remise] });
  const { cout } = additionPayee(visite, "commande:a");
  // The 5,000 falls on the deposit line alone. Spread over the bill, it would make the haircut
  // cheaper as well.
  expect(visite.lignes.map((une) => cout(une).montant)).toEqual([0, 7_000]);

  const gardee = { commandes, remises: [dixPourCent], lignes: [ligne("acompte:conserve", 5_000)] };
  // A rate leaves out a kept deposit, so the 10 % finds nothing to reduce.
  expect(totauxCommande(listesEssai(gardee), "commande:a").net).toBe(5_000);
  // Older devices asked for more, so that the discount brought it back to what was kept.
  const { clotures, tickets } = vendu(5_000, 500);
  const lignes = [{ nom: "acompte:conserve", prix: 5_000, qte: 1 }];
  const ancienne = { ...gardee, clotures, tickets: [{ ...tickets[0], lignes }] };
  // The ticket shows 500 taken off 5,000, which only the older reading of the discount explains,
  // so that reading wins and the net stays at 4,500.
  expect(totauxCommande(listesEssai(ancienne), "commande:a").net).toBe(4_500);
});

test("an insurer bears its part of what is left, and the client the rest", () => {
  // The insurer's 7,000 is 70 % of a base of 10,000, syrup and gauze together. The gauze is then
  // cancelled, and the soap is added an hour after that payment.
  const champs = {
    commandes,
    lignes: [ligne("sirop", 4_000), ligne("gaze", 6_000), ligne("savon", 1_000, 13)],
    annulations: [{ ligneId: "ligne:gaze" }],
    paiements: [
      {
        commandeId: "commande:a",
        montant: 7_000,
        clientId: "client:m",
        creeLe: le(12),
        tiersPayant: { assure: "Awa", taux: 70, base: 10_000 },
      },
    ],
  };
  // A list given in `plus` replaces the one of the same name. With the closing added, the
  // insurer's payment keeps its full 7,000 against a net of 5,000, hence 2,000 too much.
  const compte = (plus = {}) => totauxCommande(listesEssai({ ...champs, ...plus }), "commande:a");
  // While the bill is open the insurer's part follows what is left of its base: 70 % of 4,000 is
  // 2,800. The soap is wholly the client's, who owes 1,200 + 1,000 = 2,200.
  expect(compte()).toMatchObject({ net: 5_000, paye: 2_800, reste: 2_200, enTrop: 0 });
  // Closed by a device that gave nothing back to the insurer.
  expect(compte({ clotures: [cloture] })).toMatchObject({ reste: 0, enTrop: 2_000 });
});
