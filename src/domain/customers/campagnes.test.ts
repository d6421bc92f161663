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

const situation = (nom: string, { du = 0, visite, depense, ...client }: Essai = {}): SituationClient =>
  ({
    compte: { client: { _id: nom, nom, telephone: "677000000", ...client }, du },
    visite,
    activite: depense === undefined ? undefined : ({ depense } as ActiviteClient),
  }) as SituationClient;

const cibles = (...clients: SituationClient[]) =>
  ciblesCampagne(clients, {
    maintenant: MAINTENANT,
    fuseau: "Africa/Douala",
    montant: (montant) => `${montant} F`,
    prepayes: new Set(["a chargé"]),
    joignable: (telephone) => telephone.length === 9,
  });
const lire = (liste: readonly CibleCampagne[]) => liste.map(({ nom, raison }) => `${nom}: ${raison}`);

test("writes to nobody who refuses, who is billed for others, or whom WhatsApp can't reach", () => {
  const { tous } = cibles(
    situation("Awa"),
    situation("refuse", { sansMessages: true }),
    situation("mutuelle", { assureur: { taux: 80 } }),
    situation("sans numéro", { telephone: "" }),
    situation("fixe", { telephone: "12345" }),
  );
  expect(lire(tous)).toEqual(["Awa: "]);
});

test("chooses by birthday, absence, purchases and credit, and says why", () => {
  const meilleurs = Array.from({ length: 25 }, (_, i) => situation(`n° ${i}`, { depense: i }));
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
  expect([choisis.meilleurs.length, ...lire(choisis.meilleurs).slice(0, 1)]).toEqual([
    20,
    "n° 24: 24 F dépensés",
  ]);
});

test("leaves out for seven days who was written to", () => {
  const envois = [
    { clientId: "lundi", creeLe: ilYA(6) },
    { clientId: "avant", creeLe: ilYA(7) },
  ] as EnvoiCampagne[];
  expect([...clientsRelances(envois, MAINTENANT)]).toEqual(["lundi"]);
});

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
