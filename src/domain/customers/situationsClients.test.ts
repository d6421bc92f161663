/*
 * Builds one small set of accounts, sales and loyalty points, groups it once, and checks groups,
 * figures and birthdays against that shared result. Changing one client here moves the expected
 * values of several tests.
 */
import { expect, test } from "vitest";
import type { ActiviteClient } from "./activiteClients";
import type { ClientDeCompte, CompteClient } from "./comptesClients";
import {
  type ActivitesClients,
  anniversairesProches,
  chiffresClients,
  clientsParNom,
  groupesClients,
  type SituationClient,
} from "./situationsClients";

/**
 * `du` is what the client owes, negative when the shop owes them; `credit` and `regle` are derived
 * so that their difference stays `du`. The name serves as id, which lets the other maps be keyed
 * by it.
 */
const compte = (nom: string, du = 0, champs: Partial<ClientDeCompte> = {}): [string, CompteClient] => [
  nom,
  {
    client: {
      _id: nom,
      nom,
      telephone: "",
      note: "",
      plafond: 0,
      actif: true,
      creeLe: "2026-01-05T10:00:00.000Z",
      ...champs,
    },
    credit: Math.max(0, du),
    regle: Math.max(0, -du),
    du,
  },
];

/**
 * Sales must be given newest first, as the first one becomes the last visit. The date is also the
 * ticket's id, which `repris` refers to.
 */
const achats = (...ventes: [creeLe: string, net: number][]) =>
  ({
    tickets: ventes.map(([creeLe, net]) => ({ _id: creeLe, creeLe, net })),
    derniere: ventes[0]?.[0],
  }) as ActiviteClient;

const comptes = new Map([
  compte("Zoé", 4_000, { plafond: 10_000, anniversaire: "03-14" }),
  compte("Awa", 2_500, { anniversaire: "03-12" }),
  compte("Mutuelle", 8_000, { assureur: { taux: 80 } }),
  compte("Étienne", -5_000, { creeLe: "2027-02-28T23:30:00.000Z", anniversaire: "03-20" }),
  compte("Cantine", 0, { genre: "entreprise" }),
  compte("Parti", 9_000, { actif: false, anniversaire: "03-12" }),
]);
const activites: ActivitesClients = new Map([
  ["Zoé", achats(["2027-03-10T10:00:00.000Z", 1_500], ["2027-01-02T10:00:00.000Z", 700])],
]);
const fidelite = { solde: 12, gagnes: 12, utilises: 0, reserves: 0, achats: 1, depense: 1_200 };
const fidelites = new Map([["Cantine", { ...fidelite, dernier: "2027-01-26T10:00:00.000Z" }]]);

const groupes = groupesClients(comptes, activites, fidelites);
const noms = (clients: readonly SituationClient[]) => clients.map((un) => un.compte.client.nom).join(" ");

test("puts each client where one looks for them", () => {
  // Parti is archived and still among those who owe, but not in `tous`. Étienne has money in his
  // favour, so he owes nothing.
  expect(
    Object.fromEntries(Object.entries(groupes).map(([nom, clients]) => [nom, noms(clientsParNom(clients))])),
  ).toEqual({
    tous: "Awa Cantine Étienne Mutuelle Zoé",
    doivent: "Awa Mutuelle Parti Zoé",
    fideles: "Cantine",
    entreprises: "Cantine",
    archives: "Parti",
  });
});

test("knows the last visit of a client whose tickets have left the device", () => {
  // Cantine has neither tickets nor a date on its account: the date can only come from its points.
  expect(groupes.fideles[0]).toMatchObject({ points: 12, visite: "2027-01-26T10:00:00.000Z" });
});

test("adds up what clients owe, archived ones too, beyond their limits, and what active ones bought this month", () => {
  const repris = new Map([["2027-03-10T10:00:00.000Z", 400]]);
  // The tabs are 4,000 + 2,500 + 8,000 + 9,000. Awa and Parti have a limit of 0, so all they owe
  // is over it: 2,500 + 9,000; Zoé stays under 10,000. Visits count over the last 30 days, from 10
  // February: Zoé's sale of 1,500 less the 400 taken back, without January's 700.
  expect(chiffresClients(groupes, "2027-03-12T15:00:00Z", "Africa/Douala", repris)).toEqual({
    // Created on the first of March where the shop is.
    nouveaux: 1,
    ardoises: 23_500,
    // Not the insurer, whose tab no limit holds back.
    depasses: 2,
    exces: 11_500,
    venus: 1,
    achats: 1_100,
  });
});

test("names the next birthdays, the nearest first", () => {
  // Étienne's birthday is 8 days away, one too many, and Parti isn't in `tous`.
  const proches = anniversairesProches(groupes.tous, "2027-03-12", 7);
  expect(proches.map(({ compte: { client }, dans }) => [client.nom, dans])).toEqual([
    ["Awa", 0],
    ["Zoé", 2],
  ]);
});
