/*
 * Plays two tills that settle one bill without seeing each other, then checks that both printed
 * numbers stay in the books while the sale counts once. The first test runs the whole course on
 * two devices: sell, settle, replicate, file the ticket that gave way, replicate again. The second
 * stays on one device and hands `classerTicketsEvinces` a made-up before and after, to reach the
 * case where the losing ticket had sold more than the one kept.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import type { Ticket } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeChamp } from "@/core/data/listes";
import { charger, donneesLocales } from "@/core/data/magasin";
import { activiteClients } from "@/domain/customers/activiteClients";
import { tropPercu } from "@/domain/orders/tropPercu";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { lire } from "../baseEssai";
import { solderGroupe, tirerNumero } from "./cloturerAvecTicket";
import { ouvrirCommande } from "./commandes";
import { envoyerLignes } from "./lignes";
import { enregistrerPaiement } from "./paiements";
import { classerTicketsEvinces } from "./ticketsEvinces";

const AWA = "utilisateur:awa";
const [CAISSE, TERRASSE] = ["caisse", "terrasse"] as const;
const riz = { produitId: "produit:riz", nom: "Riz", prix: 1_000, qte: 1, station: "cuisine" };

afterEach(viderAppareils);

/**
 * Loads before it reads: each step below asks for the lists anew rather than keep some taken
 * before a write.
 */
async function magasin() {
  await charger();
  return donneesLocales.getState();
}

test("each number that two tills out of touch printed for one bill stays in the books, and sells once", async () => {
  ouvrirAppareil(CAISSE);
  const { _id } = await ouvrirCommande("table:5", AWA, 1, tirerId("commande"));
  // Each call draws a new prefix, so calling again sells another plate instead of passing for a
  // second try of the same send.
  const servir = () =>
    envoyerLignes({ _id, tableId: "table:5" }, [riz], AWA, {}, { prefixe: tirerId("ligne") });
  await servir();
  // The order and its plate must be on both tills before either one settles; from here to the next
  // replication, neither sees the other's ticket.
  await repliquerAppareils();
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
  const avant = new Map<string, readonly Ticket[]>();
  const imprimes: string[] = [];
  for (const appareil of [CAISSE, TERRASSE]) {
    ouvrirAppareil(appareil);
    // A till that has sold something else: its next number is its own.
    await tirerNumero(await magasin(), `ticket:${appareil}`);
    imprimes.push((await encaisser()).numero);
    // Taken after the settlement and before replication: this is the last moment at which the
    // till's own ticket is sure to be in its list.
    avant.set(appareil, (await magasin()).tickets);
  }
  await repliquerAppareils();
  for (const appareil of [CAISSE, TERRASSE]) {
    ouvrirAppareil(appareil);
    const donnees = await magasin();
    // One ticket has won on both devices. Each till then compares with its own `avant`, so the
    // test needn't know which of them lost.
    expect(donnees.tickets).toHaveLength(1);
    await classerTicketsEvinces(avant.get(appareil) ?? [], donnees);
  }
  await repliquerAppareils();
  const numeros = async () => (await lire<Ticket>("ticket")).map(({ numero }) => numero).sort();
  // The set of 2 proves that the tills did print different numbers, without which there would be
  // nothing to file again.
  expect([await numeros(), new Set(imprimes).size]).toEqual([imprimes.sort(), 2]);
  expect(sommeChamp([...activiteClients(await magasin()).values()], "depense")).toBe(1_000);

  // What comes to the bill later still gets a ticket of its own.
  await servir();
  await servir();
  // The bill is now 3 plates, so 3,000; the tills had taken 1,000 each, and this third payment
  // covers the rest.
  await encaisser();
  expect(await numeros()).toHaveLength(3);
});

test("what only the ticket that gave way had sold gets a ticket of its own", async () => {
  ouvrirAppareil(CAISSE);
  const { _id } = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const servir = () =>
    envoyerLignes({ _id, tableId: "comptoir" }, [riz], AWA, {}, { prefixe: tirerId("ligne") });
  const payer = (montant: number) =>
    enregistrerPaiement(
      { commandeId: _id, montant, mode: "especes", caissierId: AWA, sessionId: "session:1" },
      undefined,
      tirerId("paiement"),
    );
  await servir();
  await payer(1_000);
  const garde = { ...(await solderGroupe(await magasin(), _id, AWA)), numero: "TERR-000001" };
  // The other till had settled the plate that both knew; this one sold another with it.
  await servir();
  // Payments now come to 3,000 for two plates worth 2,000, hence the 1,000 overpaid at the end.
  await payer(2_000);
  const evince = { ...garde, numero: "CAIS-000001", net: 2_000 };
  const donnees = await magasin();
  // The list of tickets is replaced by the kept one alone, while orders, lines and payments come
  // from the store: the second plate is thus on the bill but in no kept ticket.
  await classerTicketsEvinces([evince], { ...donnees, tickets: [garde] });

  const tickets = await lire<Ticket>("ticket");
  // The kept ticket has 1,000 and the completing one the other 1,000; the evicted ticket's own
  // 2,000 isn't added to them.
  expect(sommeChamp(ticketsAddition(tickets, [_id]), "net")).toBe(2_000);
  expect(tropPercu(await magasin(), _id)).toBe(1_000);
});
