/*
 * Checks whom each campaign segment selects, in what order and for what reason, then the week's
 * pause and the filling of messages. The clients are built from the few fields that the selection
 * reads, around one fixed instant.
 */
import { expect, test } from "vitest";
import type { EnvoiCampagne } from "@/core/data/documents/ventes";
import type { ActiviteClient } from "./activiteClients";
import { type CibleCampagne, ciblesCampagne, clientsRelances, remplirMessage } from "./campagnes";
import type { ClientDeCompte } from "./comptesClients";
import type { SituationClient } from "./situationsClients";

const MAINTENANT = "2027-03-12T15:00:00.000Z";
const ilYA = (jours: number, minutes = 0) =>
  new Date(Date.parse(MAINTENANT) - jours * 86_400_000 - minutes * 60_000).toISOString();

interface Essai extends Partial<ClientDeCompte> {
  du?: number;
  visite?: string;
  depense?: number;
}

/**
 * Every client gets another number, so that none is dropped as sharing a phone unless a test gives
 * the number itself.
 */
let numeros = 677000000;
const situation = (nom: string, { du = 0, visite, depense, ...client }: Essai = {}): SituationClient =>
  ({
    compte: { client: { _id: nom, nom, telephone: `${numeros++}`, actif: true, ...client }, du },
    visite,
    activite: depense === undefined ? undefined : ({ depense } as ActiviteClient),
  }) as SituationClient;

const cibles = (...clients: SituationClient[]) =>
  ciblesCampagne(clients, {
    maintenant: MAINTENANT,
    fuseau: "Africa/Douala",
    montant: (montant) => `${montant} F`,
    prepayes: new Set(["a chargé"]),
    // Stands in for the real conversion: under nine characters can't be reached, and spaces don't
    // tell two phones apart.
    numero: (telephone) => (telephone.length < 9 ? null : telephone.replaceAll(" ", "")),
  });
const lire = (liste: readonly CibleCampagne[]) => liste.map(({ nom, raison }) => `${nom}: ${raison}`);

test("writes to nobody who refuses, who is billed for others, or whom WhatsApp can't reach", () => {
  // "son mari" refuses nothing himself, but his phone is the one on which "refuse" wants no
  // messages.
  const { tous } = cibles(
    situation("Awa"),
    situation("refuse", { sansMessages: true, telephone: "677 11 22 33" }),
    situation("son mari", { telephone: "677112233" }),
    situation("mutuelle", { assureur: { taux: 80 } }),
    situation("sans numéro", { telephone: "" }),
    situation("fixe", { telephone: "12345" }),
  );
  expect(lire(tous)).toEqual(["Awa: "]);
});

test("chooses by birthday, absence, purchases and credit, and says why", () => {
  const meilleurs = Array.from({ length: 25 }, (_, i) => situation(`n° ${i}`, { depense: i }));
  // The limits are tested from both sides: 11 April is 30 days away and 12 April 31; a visit
  // exactly 30 days old is no absence, one minute more is. "avoir" has credit but neither a card
  // nor a prepayment, so it isn't among the prepaid.
  const choisis = cibles(
    situation("dans un mois", { anniversaire: "04-11" }),
    situation("trop tard", { anniversaire: "04-12" }),
    situation("ce jour", { anniversaire: "03-12" }),
    situation("hier encore", { visite: ilYA(30) }),
    situation("perdu de vue", { visite: ilYA(30, 1) }),
    situation("disparu", { visite: ilYA(400) }),
    situation("avoir", { du: -900 }),
    situation("a chargé", { du: -100 }),
    situation("porte une carte", { du: -500, carte: "MV-1" }),
    ...meilleurs,
  );
  expect(lire(choisis.anniversaires)).toEqual(["ce jour: aujourd’hui", "dans un mois: dans 30 jours"]);
  expect(lire(choisis.absents)).toEqual([
    "disparu: 400 jours sans venir",
    "perdu de vue: 30 jours sans venir",
  ]);
  expect(lire(choisis.prepayes)).toEqual(["porte une carte: solde 500 F", "a chargé: solde 100 F"]);
  // "n° 0" spent nothing, which leaves 24 candidates for 20 places.
  expect([choisis.meilleurs.length, ...lire(choisis.meilleurs).slice(0, 1)]).toEqual([
    20,
    "n° 24: 24 F dépensés",
  ]);
});

test("writes once to a phone that two clients share", () => {
  const telephones = ["677 11 22 33", "677112233"];
  // The second of the two leads by absence (41 days against 40), spending (901 against 900) and
  // credit (101 against 100), so each segment must choose between them by its own order.
  const couple = telephones.map((telephone, i) =>
    situation(`${i}`, {
      telephone,
      anniversaire: "03-12",
      visite: ilYA(40 + i),
      depense: 900 + i,
      carte: "MV",
      du: -100 - i,
    }),
  );
  const autres = Array.from({ length: 25 }, (_, i) => situation(`n° ${i}`, { depense: i }));
  const { meilleurs, tous, ...segments } = cibles(...couple, ...autres);
  // What is left after the destructuring is birthdays, absences and prepaid, in that order.
  expect(Object.values(segments).map((liste) => liste.map(({ nom }) => nom))).toEqual([["0"], ["1"], ["1"]]);
  expect(meilleurs.map(({ nom }) => nom).slice(0, 2)).toEqual(["1", "n° 24"]);
  // 26 is the 25 others and one of the two who share a phone.
  expect([meilleurs.length, tous.length]).toEqual([20, 26]);
});

test("leaves out for seven days who was written to, under any of their names", () => {
  // Exactly seven days ago is already outside the pause.
  const envois = [
    { clientId: "lundi", creeLe: ilYA(6) },
    { clientId: "avant", creeLe: ilYA(7) },
  ] as EnvoiCampagne[];
  const relances = clientsRelances(envois, MAINTENANT, (id) => (id === "lundi" ? "237677000000" : null));
  expect([...relances]).toEqual(["lundi", "237677000000"]);
});

// A title takes the next word with it, but may stand alone; "$&" has a meaning in replacement
// texts and must come out as typed.
test.each<[string, ClientDeCompte["genre"], string]>([
  ["Awa Ndiaye", undefined, "Awa"],
  ["  PAPA  Jean Mbarga", undefined, "PAPA Jean"],
  ["mme", undefined, "mme"],
  ["Hôtel du Port", "entreprise", "Hôtel du Port"],
  ["$& Ngo", undefined, "$&"],
])("greets %j (%s) as %j", (nom, genre, prenom) => {
  const message = "{prenom}, {solde} chez {etablissement} {Prenom} {client}";
  const rempli = remplirMessage(message, { nom, genre, solde: 500, etablissement: "Chez $1" }, String);
  expect(rempli).toBe(`${prenom}, 500 chez Chez $1 {Prenom} {client}`);
});
