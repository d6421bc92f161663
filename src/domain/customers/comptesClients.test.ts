/*
 * Checks what a client owes, the statement that explains it, the sheet that describes the client
 * and the purchases made. Small builders date documents by a day of May 2024, and the tests put
 * them into otherwise empty collections. Purchases on the slate and cash handed back raise the
 * balance; settlements and credit notes lower it, below zero when the client is ahead.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Client, FicheClient, Paiement, Reglement, Retour, Ticket } from "@/core/data/documents/ventes";
import { activiteClients } from "./activiteClients";
import {
  clientPourFacture,
  clientsDebiteurs,
  comptesClients,
  depassePlafond,
  messageRappelArdoise,
  releveClient,
} from "./comptesClients";

/**
 * Two digits for the day keep the instants in the right order when they are compared as text.
 */
const le = (jour: number) => `2024-05-${String(jour).padStart(2, "0")}T10:00:00.000Z`;
let suivant = 0;
/**
 * `champs` comes last, so it can replace the numbered id, as the client builder does.
 */
const doc = <D>(type: string, jour: number, champs: object) =>
  ({ _id: `${type}:${++suivant}`, type, creeLe: le(jour), ...champs }) as D;

/**
 * The name serves as id too, which lets the other builders refer to "Awa".
 */
const client = (nom: string, champs: Partial<Client> = {}) =>
  doc<Client>("client", 1, { _id: nom, nom, telephone: "", note: "", plafond: 5000, ...champs });
/**
 * Has no `modifies` unless a test gives it, and then speaks for the whole sheet.
 */
const fiche = (jour: number, clientId: string, champs: Partial<FicheClient>) =>
  doc<FicheClient>("fiche_client", jour, { clientId, nom: clientId, telephone: "", plafond: 0, ...champs });
/**
 * Without a client the amount belongs to no account.
 */
const ardoise = (jour: number, montant: number, clientId?: string, champs: Partial<Paiement> = {}) =>
  doc<Paiement>("paiement", jour, { mode: "ardoise", montant, clientId, commandeId: "c", ...champs });
const reglement = (jour: number, montant: number, clientId = "Awa", nature?: string) =>
  doc<Reglement>("reglement", jour, { montant, clientId, nature });
const rembourse = (jour: number, montant: number, nature = "remboursement") =>
  doc<MouvementCaisse>("mouvement_caisse", jour, { nature, montant, clientId: "Awa" });
const avoir = (jour: number, montant: number, mode = "avoir") =>
  doc<Retour>("retour", jour, { mode, montant, clientId: "Awa" });

const vide: Collections = { ...COLLECTIONS_VIDES, clients: [client("Awa")] };

// In the second case 4000 pays the 3000 of day 2 and 1000 of day 3, so the debt dates from day 3
// although that bill comes first in the list. In the last, 1000 of credit note less 1500 handed
// back makes -500 settled, hence 3000 + 500 = 3500 due; the purchase without a client, the cash
// ones and the expense change nothing.
it.each<[string, Partial<Collections>, object]>([
  ["nothing counted", {}, { credit: 0, regle: 0, du: 0 }],
  [
    "settlements cover the oldest bills first",
    { paiements: [ardoise(3, 2000, "Awa"), ardoise(2, 3000, "Awa")], reglements: [reglement(4, 4000)] },
    { credit: 5000, regle: 4000, du: 1000, depuis: le(3), derniere: le(4) },
  ],
  [
    "more settled than owed leaves a credit",
    { paiements: [ardoise(2, 3000, "Awa")], reglements: [reglement(3, 5000)] },
    { credit: 3000, regle: 5000, du: -2000, derniere: le(3) },
  ],
  [
    "credit notes settle, cash handed back does the contrary, the rest doesn't count",
    {
      paiements: [ardoise(2, 3000, "Awa"), ardoise(2, 700), ardoise(2, 800, "Awa", { mode: "especes" })],
      retours: [avoir(3, 1000), avoir(3, 400, "especes")],
      mouvementsCaisse: [rembourse(4, 1500), rembourse(4, 90, "depense")],
    },
    { credit: 3000, regle: -500, du: 3500, derniere: le(4), depuis: le(2) },
  ],
])("computes an account: %s", (_, donnees, attendu) => {
  // Only the figures are compared. `toEqual` takes an undefined field for an absent one, so cases
  // without a debt needn't mention `depuis`.
  const { client: _client, ...chiffres } = comptesClients({ ...vide, ...donnees }).get("Awa")!;
  expect(chiffres).toEqual(attendu);
});

it("explains the balance, entry by entry", () => {
  const donnees = {
    ...vide,
    reglements: [reglement(2, 10_000, "Awa", "prepaiement")],
    paiements: [ardoise(3, 4000, "Awa", { prepaye: true }), ardoise(5, 100, "Awa")],
    mouvementsCaisse: [rembourse(4, 6000), rembourse(5, 10)],
    retours: [avoir(5, 30)],
  };
  const releve = releveClient(donnees, "Awa");
  // Each balance is the one before plus or minus the entry: -10,000 + 4000 = -6000, then + 6000 =
  // 0. The three entries of day 5 share one instant, and are expected as purchase, credit note,
  // cash back.
  expect(releve.map(({ nature, montant, solde }) => [nature, montant, solde])).toEqual([
    ["reglement", 10_000, -10_000],
    ["ardoise", 4000, -6000],
    ["remboursement", 6000, 0],
    ["ardoise", 100, 100],
    ["avoir", 30, 70],
    ["remboursement", 10, 80],
  ]);
  expect(releve[0]).toMatchObject({ reglement: donnees.reglements[0] });
  // The last balance of the statement and the account must agree, since they are two readings of
  // the same documents.
  expect(comptesClients(donnees).get("Awa")?.du).toBe(80);
});

it("keeps what others have changed of a sheet while a till was out of touch", () => {
  const duGerant = fiche(4, "Awa", { plafond: 0, sansMessages: true, modifies: ["plafond", "sansMessages"] });
  // Later than the manager's sheet but declaring only the phone: its limit of 5000 and its price
  // list are old values that mustn't win.
  const deLaCaisse = fiche(5, "Awa", {
    plafond: 5000,
    tarif: "gros",
    telephone: "2",
    modifies: ["telephone"],
  });
  const awa = (...fichesClients: FicheClient[]) =>
    comptesClients({ ...vide, fichesClients }).get("Awa")?.client;
  const attendu = { telephone: "2", plafond: 0, sansMessages: true, tarif: undefined, actif: true };
  // Given newest first, so the sheets have to be applied by date and not by their place in the
  // list.
  expect(awa(deLaCaisse, duGerant)).toMatchObject(attendu);
  // Without `modifies` it replaces everything, and the refusal of messages goes with the rest.
  const entiere = fiche(6, "Awa", { telephone: "3" });
  expect(awa(deLaCaisse, duGerant, entiere)).toMatchObject({ telephone: "3", sansMessages: undefined });
});

it("describes a client by the latest sheet, and an unknown one by what is known", () => {
  const donnees: Collections = {
    ...vide,
    clients: [client("Awa", { tarif: "gros", actif: false }), client("Blaise")],
    fichesClients: [
      fiche(4, "Awa", { nom: "Awa B.", actif: true, carte: "A1" }),
      fiche(3, "Awa", { nom: "Awa", actif: false, tarif: "gros" }),
      fiche(3, "Blaise", { actif: false }),
      fiche(3, "personne", { nom: "Fantôme" }),
    ],
    paiements: [ardoise(6, 500, "perdu")],
  };
  const comptes = comptesClients(donnees);
  // A payment is enough to open an account for an unknown id, a sheet is not: "perdu" is there and
  // "personne" isn't.
  expect([...comptes.keys()]).toEqual(["Awa", "Blaise", "perdu"]);
  expect(comptes.get("Awa")?.client).toMatchObject({
    nom: "Awa B.",
    actif: true,
    carte: "A1",
    creeLe: le(1),
  });
  // The latest sheet has no price list, which removes the one of the original record instead of
  // leaving it.
  expect(comptes.get("Awa")?.client.tarif).toBeUndefined();
  // With no record to date it, the account takes the day of its payment.
  expect(comptes.get("perdu")?.client).toMatchObject({ nom: "Client inconnu", plafond: 0, creeLe: le(6) });
  // "Awa" is listed though she owes nothing; "Blaise", made inactive by his sheet, is not.
  expect(clientsDebiteurs(donnees).map(({ client }) => client._id)).toEqual(["perdu", "Awa"]);
  // The limit is 0 for both. "perdu" would owe 501, which is over it; "Awa" stays at 0, and
  // reaching the limit isn't passing it.
  expect(depassePlafond(comptes.get("perdu")!, 1)).toBe(true);
  expect(depassePlafond(comptes.get("Awa")!, 0)).toBe(false);
});

it("keeps its result while only other documents arrive", () => {
  const avant = comptesClients(vide);
  // `toBe` compares identity: a cash payment must leave the very same result in place, so that
  // whatever depends on it needn't be computed again.
  expect(comptesClients({ ...vide, paiements: [ardoise(2, 900, "Awa", { mode: "especes" })] })).toBe(avant);
  expect(comptesClients({ ...vide, paiements: [ardoise(2, 900, "Awa")] })).not.toBe(avant);
});

it("gathers the purchases of each client, newest first", () => {
  const ticket = (jour: number, net: number, champs: Partial<Ticket>) =>
    doc<Ticket>("ticket", jour, { net, commandes: [], ...champs });
  // The client named on the ticket wins over the payment of "c2", which says "Zoe".
  const nomme = ticket(2, 1000, { client: { id: "Awa", nom: "Awa" }, commandes: ["c2"] });
  // No payment is known for "c0", so "c1" decides; of its two payments the later in the list
  // counts, which gives "Awa".
  const parPaiement = ticket(5, 300, { commandes: ["c0", "c1"] });
  const tickets = [nomme, ticket(3, 7, { commandes: ["c9"] }), parPaiement];
  const paiements = [
    ardoise(5, 300, "Zoe", { commandeId: "c1" }),
    ardoise(5, 300, "Awa", { commandeId: "c1" }),
    ardoise(5, 300, "Zoe", { commandeId: "c2" }),
  ];
  // A part of the dearer purchase came back.
  const retours = [
    doc<Retour>("retour", 6, { ticketId: nomme._id, commandeId: "c2", montant: 400, lignes: [] }),
  ];
  const lire = (depuis?: string) => [
    ...activiteClients({ ...COLLECTIONS_VIDES, tickets, paiements, retours }, depuis),
  ];
  const vues = { tickets: [parPaiement, nomme], premiere: le(2), derniere: le(5) };
  // 1000 less the 400 returned, plus 300, makes 900.
  expect(lire()).toEqual([["Awa", { ...vues, achats: 2, depense: 900 }]]);
  // Of what was bought before, the device may have lost the rest.
  expect(lire(le(3))).toEqual([["Awa", { ...vues, achats: 1, depense: 300 }]]);
});

it("words what a client reads", () => {
  const rappel = { nom: "Awa", etablissement: "Chez Paul", du: "3 000 F" };
  expect(messageRappelArdoise({ ...rappel, depuis: "2 mai" })).toBe(
    "Bonjour Awa,\nVotre ardoise chez Chez Paul s'élève à 3 000 F (depuis le 2 mai).\n" +
      "Merci de passer la régler à votre convenance (espèces ou Mobile Money).\nÀ bientôt !",
  );
  // Without a date the whole parenthesis goes, leaving no gap before the full stop.
  expect(messageRappelArdoise(rappel)).toContain("s'élève à 3 000 F.\n");
  const societe = {
    ...client("Sodeco"),
    actif: true,
    genre: "entreprise",
    contact: "M. Essomba",
    niu: "M0123",
  };
  // For a company the contact becomes the person and the client's name moves to `entreprise`.
  expect(clientPourFacture(societe as Parameters<typeof clientPourFacture>[0])).toEqual({
    nom: "M. Essomba",
    entreprise: "Sodeco",
    clientId: "Sodeco",
    niu: "M0123",
  });
});
