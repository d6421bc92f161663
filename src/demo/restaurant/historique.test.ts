/*
 * Installs the restaurant demo once, at a fixed instant, and checks the story it tells. The tests
 * share the resulting operations and catalogue, so none may modify them. Those on past days filter
 * the raw documents by type and day; the one on the present builds lists from them and passes
 * these to the domain functions. Expected values repeat facts set in the menu, the tables of the
 * history and the generators, so a change there has to be carried over here.
 */
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import type { Fermeture, MouvementCaisse } from "@/core/data/documents/caisse";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { Reservation } from "@/core/data/documents/reservations";
import type { Client, Ligne, Paiement, Reglement } from "@/core/data/documents/ventes";
import { sommeMontants } from "@/core/data/listes";
import { commandesOuvertesTable } from "@/domain/orders/commandes";
import { commandesComptoir } from "@/domain/orders/commandesComptoir";
import { articlesDeDemande } from "@/domain/service/articlesDemande";
import { pretsAServir } from "@/domain/service/avancement";
import { demandesTablesEnCours } from "@/domain/service/demandesTables";
import { envoisEnAttenteCaisse, trierArticlesEnvoi } from "@/domain/service/envoisCaisse";
import { lignesEnCours } from "@/domain/service/lignesEnCours";
import { generateurAleatoire, tirerPondere } from "../generateurAleatoire";
import { listesDe } from "../recit";
import { installerDemoRestaurant } from "./installerDemoRestaurant";

it("draws the sequence of its seed, and choices by their weight", () => {
  const tirer = generateurAleatoire(1);
  // Multiplying by 2^31 − 1 turns the draws back into the whole numbers behind them: 16,807, then
  // its square 282,475,249, then the next product reduced modulo 2^31 − 1. Rounding removes the
  // floating-point error.
  expect([tirer(), tirer(), tirer()].map((u) => Math.round(u * 2_147_483_647))).toEqual([
    16_807, 282_475_249, 1_622_650_073,
  ]);
  // Replaces the generator by a fixed draw, so the choice depends on the weights 1, 0 and 3 alone.
  const choisir = (u: number) =>
    tirerPondere(
      () => u,
      ["a", "b", "c"],
      (un) => ({ a: 1, b: 0, c: 3 })[un] ?? 0,
    );
  // With a total weight of 4, "a" covers draws up to 0.25 and "c" the rest: 0.2 × 4 = 0.8 falls in
  // "a", 0.26 × 4 = 1.04 is just past it. The zero weight of "b" leaves it no room.
  expect([0.2, 0.26, 0.99].map(choisir)).toEqual(["a", "c", "c"]);
});

/**
 * Minute 940 of the UTC day, between the services: lunch guests have left by minute 933 at the
 * latest and evening guests come from 1,020, so today's generated sales are the lunch ones.
 */
const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
const { operations, catalogue } = installerDemoRestaurant(MAINTENANT, { sel: "", pinHash: "" });
const deType = <D extends DocumentBase>(type: D["type"]) => operations.filter((d): d is D => d.type === type);
/**
 * Midnight UTC at the start of the day that lies jour days back; −1 gives tomorrow's, which closes
 * day 0.
 */
const minuit = (jour: number) => new Date(Date.parse("2027-03-10") - jour * 86_400_000).toISOString();
/**
 * ISO strings of the same format sort in time order, so plain comparison is enough. The start is
 * included and the end excluded, so a document at midnight belongs to one day only.
 */
const duJour = (jour: number) => (document: DocumentBase) =>
  document.creeLe >= minuit(jour) && document.creeLe < minuit(jour - 1);

it("offers the 34 items of the menu, and never sold the bottle of champagne nor the menu of the day", () => {
  // Returning an empty array drops the documents that are not products, since flatMap flattens it
  // away.
  const noms = catalogue.documents.flatMap((d) =>
    d.type === "produit" ? (d as DocumentBase & { nom: string }).nom : [],
  );
  expect(noms).toHaveLength(34);
  const vendus = new Set(deType<Ligne>("ligne").map(({ nom }) => nom));
  expect(vendus).not.toContain("Bouteille de champagne");
  expect(vendus).not.toContain("Menu du jour");
});

it("puts the bills of the story on the tabs, with an approval beyond the limit, and settles them in whole notes", () => {
  const ardoises = deType<Paiement>("paiement").filter(({ mode }) => mode === "ardoise");
  const compte = (cle: string) => ardoises.filter(({ clientId }) => clientId === `client:demo-${cle}`);
  expect(["habitue", "voisine", "societe", "passage"].map((cle) => compte(cle).length)).toEqual([4, 2, 3, 1]);
  // Day 13, rank 0: the first arrival of the oldest day checked here.
  expect(compte("habitue")[0]?.commandeId).toBe("commande:demo-13-0");
  const manager = "utilisateur:demo-rodrigue-fokou";
  expect(compte("passage")[0]?.valideParId).toBe(manager);
  const plafonds = new Map(deType<Client>("client").map(({ _id, plafond }) => [_id, plafond]));
  const reglements = deType<Reglement>("reglement");
  // Recomputes the debt at each bill: earlier bills, less earlier payments, plus this one. With a
  // limit of 50,000, tabs of 40,000, 10,000 paid back and a bill of 25,000, the debt is 55,000 and
  // the manager must have approved. Reaching the limit exactly needs no approval, and a client
  // without a limit counts as 0.
  for (const { creeLe, clientId = "", valideParId, montant } of ardoises) {
    const avant = <D extends Paiement | Reglement>(liste: readonly D[]) =>
      sommeMontants(liste.filter((un) => un.clientId === clientId && un.creeLe < creeLe));
    const du = avant(ardoises) - avant(reglements) + montant;
    // Client and time are on both sides only so that a failure shows which bill is meant.
    expect([clientId, creeLe, valideParId]).toEqual([
      clientId,
      creeLe,
      du > (plafonds.get(clientId) ?? 0) ? manager : undefined,
    ]);
  }
  // Payments without a nature settle a tab; those with one are money paid in advance, checked in
  // the next test.
  const soldes = reglements.filter(({ nature }) => !nature);
  expect(soldes.map(({ clientId, mode, montant }) => [clientId, mode, montant % 500])).toEqual([
    ["client:demo-habitue", "especes", 0],
    ["client:demo-voisine", "momo", 0],
    ["client:demo-societe", "carte", 0],
  ]);
});

it("keeps the money paid in advance, the movements of the drawer and the notes of the closings on their days", () => {
  const avances = deType<Reglement>("reglement").filter(({ nature }) => nature);
  expect(
    avances.map(({ montant, nature, operateur, reservationId }) => [
      montant,
      nature,
      operateur,
      reservationId,
    ]),
  ).toEqual([
    [30_000, "prepaiement", undefined, undefined],
    [20_000, "acompte", "mtn", "reservation:demo-famille"],
  ]);
  const habitue = deType<Client>("client").find(({ _id }) => _id === "client:demo-habitue");
  expect(habitue).toMatchObject({ anniversaire: "03-12" });
  // Other reservations may exist, in any order; these two clients must be among them.
  expect(deType<Reservation>("reservation").map(({ client }) => client.clientId)).toEqual(
    expect.arrayContaining(["client:demo-famille", "client:demo-equipe"]),
  );
  // The advance falls at minute 1,320, hence 22:00. Its motif and employee id show that the
  // waiter's name was joined to the text of the table.
  const [avance] = deType<MouvementCaisse>("mouvement_caisse").filter(duJour(7));
  expect(avance).toMatchObject({
    creeLe: minuit(7).replace("00:00", "22:00"),
    motif: "Avance sur salaire de Brice",
    employeId: "employe:demo-brice-nkoulou",
    montant: 5_000,
  });
  // Only the first eight characters are compared, so the rest of a note can be reworded freely.
  const notes = [6, 2, 1, 5].map((jour) =>
    deType<Fermeture>("fermeture").find(duJour(jour))?.note?.slice(0, 8),
  );
  expect(notes).toEqual(["Coupure ", "Remise d", "Billet d", undefined]);
});

it("has a room at work: something to bring, to cook, to validate and to print, and no order forgotten for hours", () => {
  const donnees = listesDe([...catalogue.documents, ...operations]);
  const enCours = lignesEnCours(donnees, { historique: "", journee: "", pretes: "9" });
  // Lines that are ready are left out: each of the three stations must still have something to
  // prepare.
  const stations = new Set(enCours.flatMap(({ ligne, etat }) => (etat === "prete" ? [] : ligne.station)));
  expect([...stations].sort()).toEqual(["bar", "chicha", "cuisine"]);
  const ilYaUneHeure = new Date(MAINTENANT - 3_600_000).toISOString();
  // Table 2 sat down 74 minutes ago but has been served, so it does not appear among the lines
  // under way.
  expect(enCours.filter(({ ligne }) => ligne.creeLe < ilYaUneHeure)).toEqual([]);
  for (const serveur of ["brice-nkoulou", "fatimatou-bello"])
    expect(
      pretsAServir(donnees, `utilisateur:demo-${serveur}`, { historique: "", journee: "", pretes: "9" }),
    ).not.toEqual([]);
  const attente = envoisEnAttenteCaisse(donnees);
  // Table 2 has asked for its bill, and Table 4 has a second round waiting at the till.
  expect(attente.map(({ nature, table }) => [table, nature])).toEqual([
    ["Table 2", "addition"],
    ["Table 4", "commande"],
  ]);
  // No article of a waiting request may be set aside when it is sorted at this instant.
  for (const envoi of attente)
    expect(trierArticlesEnvoi(donnees, envoi, MAINTENANT).gardes).toEqual(envoi.articles ?? []);
  // Two groups share Table 5, each with its own open order.
  expect(commandesOuvertesTable(donnees, "table:demo-table-5")).toHaveLength(2);

  // Follows the entries of EMPORTS_DU_MOMENT in order. The last one was only sent, with no etat,
  // and still counts as "preparation".
  expect(commandesComptoir(donnees).map(({ emporter, statut }) => [emporter.mode, statut])).toEqual([
    ["livraison", "livraison"],
    ["emporter", "prete"],
    ["livraison", "preparation"],
    ["comptoir", "preparation"],
  ]);
  const { demandes, appels } = demandesTablesEnCours(donnees, MAINTENANT);
  expect([...demandes, ...appels].map(({ table }) => table)).toEqual(["Alcôve", "Terrasse 3"]);
  // What guests ask for from a table must be on sale at that hour in Douala.
  for (const demande of demandes)
    expect(
      articlesDeDemande(demande, donnees, { instant: MAINTENANT, fuseau: "Africa/Douala" }).indisponibles,
    ).toEqual([]);
});
