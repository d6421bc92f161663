/*
 * Plays two tills that wrote under the same ids while out of touch, and checks what the books say
 * once their databases meet. Replication keeps one version of each such document; `classerEvinces`
 * then files what the other version alone tells under an id of its own. Reads and writes go to the
 * device that `ouvrirAppareil` opened last, so the order of opening, replicating and loading is
 * part of each scenario. The ticket test with a single device puts the other till's version into
 * the database by hand instead.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { BonDemandeAchat } from "@/core/data/documents/stock";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeChamp } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { comparerTextes } from "@/core/settings/textes";
import { activiteClients } from "@/domain/customers/activiteClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { depensesValideesAPayer, etatsDemandesAchat, GROUPE_LIBRES } from "@/domain/purchasing/demandesAchat";
import { bilanSession } from "@/domain/till/bilanSession";
import { lire } from "./baseEssai";
import { classerEvinces } from "./evinces";
import { solderGroupe, tirerNumero } from "./orders/cloturerAvecTicket";
import { ouvrirCommande } from "./orders/commandes";
import { envoyerLignes } from "./orders/lignes";
import { enregistrerPaiement } from "./orders/paiementsEssai";
import { cloturerBonCommande, creerBonCommande } from "./purchasing/bonsCommande";
import { creerDemandeAchat, deciderDemandeAchat, payerDepenseDemandee } from "./purchasing/demandesAchat";
import { ouvrirSession } from "./till/caisse";

const AWA = "utilisateur:awa" as const;
const CAISSES = ["caisse", "terrasse"] as const;
const riz = { produitId: "produit:riz", nom: "Riz", prix: 1_000, qte: 1, station: "cuisine" };

// The tests share the two device names and ids such as `session:1`, so what one leaves behind
// would change the figures of the next.
afterEach(viderAppareils);

/**
 * Loads anew at each call, so that what is passed on or checked includes the latest writes of the
 * open device.
 */
async function magasin() {
  await charger();
  return donneesLocales.getState();
}

/** As each of them does when it starts, or has received something. */
async function classerPartout() {
  // The first exchange brings the rival versions together, without which there is no dispute to
  // file.
  await repliquerAppareils();
  for (const caisse of CAISSES) {
    ouvrirAppareil(caisse);
    // Filing a ticket reads the bill from the loaded data, so this device's data has to be in
    // before `classerEvinces` runs.
    await magasin();
    await classerEvinces();
  }
  // What one device has just filed again must reach the other before anything is compared.
  await repliquerAppareils();
}

test("each number that two tills out of touch printed for one bill stays in the books, and sells once", async () => {
  ouvrirAppareil("caisse");
  const { _id } = await ouvrirCommande("table:5", AWA, 1, tirerId("commande"));
  // A prefix drawn at each call makes a second call one more plate, not a repeat of the first.
  const servir = () =>
    envoyerLignes({ _id, tableId: "table:5" }, [riz], { parId: AWA, prefixe: tirerId("ligne") });
  await servir();
  await repliquerAppareils();
  // Pays 1,000 under an id of its own, so both tills' payments survive replication, then settles
  // from data loaded after that payment.
  const encaisser = async () => {
    const argent = {
      commandeId: _id,
      montant: 1_000,
      mode: "especes",
      caissierId: AWA,
      clientId: "k",
    } as const;
    await enregistrerPaiement({ ...argent, sessionId: "session:1" }, undefined, tirerId("paiement"));
    return solderGroupe(await magasin(), _id, AWA);
  };
  const imprimes: string[] = [];
  // Nothing is replicated inside this loop: the second till settles the bill without knowing that
  // the first one has.
  for (const appareil of CAISSES) {
    ouvrirAppareil(appareil);
    // A till that has sold something else: its next number is its own.
    await tirerNumero(await magasin(), `ticket:${appareil}`);
    imprimes.push((await encaisser()).numero);
  }
  await classerPartout();
  const numeros = async () => (await lire<Ticket>("ticket")).map(({ numero }) => numero).sort();
  // Two distinct numbers are needed for the test to mean anything, since tickets are in dispute
  // only where `numero` differs.
  expect([await numeros(), new Set(imprimes).size]).toEqual([imprimes.sort(), 2]);
  // Two tickets and two payments of 1,000, yet the client has bought one plate.
  expect(sommeChamp([...activiteClients(await magasin()).values()], "depense")).toBe(1_000);

  // What comes to the bill later still gets a ticket of its own.
  await servir();
  // The bill now comes to 3,000 for three plates. The two tills already took 2,000, so the single
  // payment of 1,000 that follows covers the rest.
  await servir();
  await encaisser();
  expect(await numeros()).toHaveLength(3);
});

test("what only the ticket that gave way had sold gets a ticket of its own", async () => {
  ouvrirAppareil("caisse");
  const { _id } = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const servir = () =>
    envoyerLignes({ _id, tableId: "comptoir" }, [riz], { parId: AWA, prefixe: tirerId("ligne") });
  const payer = (montant: number) =>
    enregistrerPaiement(
      { commandeId: _id, montant, mode: "especes", caissierId: AWA, sessionId: "session:1" },
      undefined,
      tirerId("paiement"),
    );
  await servir();
  await servir();
  await payer(2_000);
  const sien = await solderGroupe(await magasin(), _id, AWA);
  // The other till knew one plate only, and was paid for it.
  await payer(1_000);
  const lignes = sien.lignes.map((ligne) => ({ ...ligne, qte: 1 }));
  // Between revisions of the same generation the higher hash wins, so a hash of f's makes the
  // other till's ticket the one that is kept.
  const rev = `1-${"f".repeat(32)}`;
  const garde = { ...sien, _rev: rev, appareil: "terrasse", numero: "TERR-000001", lignes, net: 1_000 };
  // With `new_edits: false` the revision is stored as given, beside the existing one, as
  // replication would do. An ordinary write would be refused as a conflict.
  await baseOperations.bulkDocs([garde], { new_edits: false });
  await magasin();
  await classerEvinces();

  const tickets = await lire<Ticket>("ticket");
  // The kept ticket sold 1,000 of the 2,000 on the bill; the missing plate adds a ticket of 1,000.
  expect(sommeChamp(ticketsAddition(tickets, [_id]), "net")).toBe(2_000);
  // Paid 2,000 and then 1,000 for a bill of 2,000: the surplus has to show, not vanish with the
  // ticket that gave way.
  expect(totauxCommande(await magasin(), _id).enTrop).toBe(1_000);
});

test("an expense that two tills out of touch have both paid leaves both drawers", async () => {
  ouvrirAppareil("caisse");
  const _id = "demande_achat:gaz";
  await creerDemandeAchat({ nature: "depense", montant: 3_000, motif: "Gaz" }, AWA, _id);
  await deciderDemandeAchat({ _id }, "validee", AWA);
  await repliquerAppareils();

  for (const caisse of CAISSES) {
    ouvrirAppareil(caisse);
    await ouvrirSession(`utilisateur:${caisse}`, 10_000, {}, `session:${caisse}`);
    const [depense] = depensesValideesAPayer(etatsDemandesAchat(await magasin()));
    if (depense) await payerDepenseDemandee(depense, `session:${caisse}`, AWA, "Joël");
    // A power cut had taken the payment from the disk once it was sent, and it was entered again.
    const [{ _rev, ...sortie }] = (await lire<MouvementCaisse>("mouvement_caisse")) as [MouvementCaisse];
    // Same id and same device, but five seconds later: `creeLe` differs, so only the comparison of
    // `appareil` keeps this copy from counting as another payment.
    const encore = { ...sortie, _rev: `1-${caisse}`, creeLe: new Date(Date.now() + 5_000).toISOString() };
    await baseOperations.bulkDocs([encore], { new_edits: false });
  }
  const tiroirs = async () => {
    const donnees = await magasin();
    return donnees.sessions.map((session: Session) => bilanSession(donnees, session).attendues);
  };
  await repliquerAppareils();
  // Whoever closes the day there counts both drawers, though the other device is off again.
  ouvrirAppareil("terrasse");
  await magasin();
  // Cash movements are filed by whichever device sees the dispute. The new id ends with the
  // session, so two versions from one drawer come to a single movement.
  await classerEvinces();
  // Each drawer opened with 10,000 and paid 3,000 once.
  expect(await tiroirs()).toEqual([7_000, 7_000]);
  await classerPartout();
  // Filing again on both devices finds the ids taken and takes no further 3,000 from either
  // drawer.
  expect(await tiroirs()).toEqual([7_000, 7_000]);
  expect(etatsDemandesAchat(await magasin())).toMatchObject([{ statut: "payee" }]);
});

test("a request that two devices out of touch have both ordered stays so when one of the orders is given up", async () => {
  ouvrirAppareil("caisse");
  const _id = "demande_achat:menthe";
  const lignes = [{ nom: "Menthe", quantite: 2 }];
  await creerDemandeAchat({ nature: "achat", lignes, motif: "" }, AWA, _id);
  await deciderDemandeAchat({ _id }, "validee", AWA);
  await repliquerAppareils();

  for (const appareil of CAISSES) {
    ouvrirAppareil(appareil);
    const demandes = { demandeIds: [_id], groupe: GROUPE_LIBRES };
    // Both tills link their own order to the same request; the links differ by `bonId`, and the
    // one that gives way is filed under an id ending with it.
    await creerBonCommande({ fournisseur: "Marché", lignes: [] }, AWA, `bon:${appareil}`, demandes);
  }
  await classerPartout();
  // The order that replication kept first.
  const liens = (await lire<BonDemandeAchat>("demande_achat_bon")).sort((a, b) =>
    comparerTextes(a._id, b._id),
  );
  for (const { bonId } of liens) {
    // Checked before each cancellation: first with both orders standing, then with one left. Only
    // when both are given up does the request fall back to validated.
    expect(etatsDemandesAchat(await magasin())).toMatchObject([{ statut: "commandee" }]);
    await cloturerBonCommande({ _id: bonId, numero: "BC" }, "annule", AWA);
  }
  expect(etatsDemandesAchat(await magasin())).toMatchObject([{ statut: "validee" }]);
  // Without this, a single link would go through the loop once and the test would still pass.
  expect(liens).toHaveLength(2);
});
