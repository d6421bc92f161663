/*
 * Runs the bill actions against a real local database, from ordering to payment, and checks the
 * amounts, tickets and room plan that result. A test serves articles on one or both tables, acts
 * on the bills, then reads the store or the saved documents. The store only follows the database
 * once it is reloaded, so the helpers reload after writing, and some tests leave that out on
 * purpose to act on outdated data. Prices are chosen so that a lot, a discount and a payment leave
 * distinct sums.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Table, Utilisateur } from "@/core/data/documents/catalogue";
import type { ArticleCommande, Commande, Remise, Ticket, Transfert } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeChamp, sommeMontants } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { notificationsEnCours } from "@/core/device/notifications";
import { connecter, deconnecter } from "@/core/device/sessionUtilisateur";
import { encaissementEssai } from "@/dialogs/payments/encaissementEssai";
import {
  type Encaissement,
  enregistrerEncaissement,
  nouvelleTentative,
} from "@/dialogs/payments/enregistrerEncaissement";
import { etatAddition } from "@/domain/orders/calculEncaissement";
import { commandesOuvertes } from "@/domain/orders/commandes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { tablesSalle } from "@/domain/service/tablesSalle";
import { additionsOuvertes } from "@/domain/till/transactionsCaisse";
import { lire } from "@/writers/baseEssai";
import { fusionnerCommandes, ouvrirCommande } from "@/writers/orders/commandes";
import { annulerLigne, envoyerLignes } from "@/writers/orders/lignes";
import { envoyerCommandeCaisse } from "@/writers/service/envoisCaisse";
import { appliquerRemiseAddition, commandeAValider, libererTable, reunirAdditions } from "./actionsAddition";
import { confirmerDeplacementTable } from "./FenetreDeplacerTable";

/**
 * The cashier's role matters: the last test withdraws a right from that role.
 */
const AWA = documentEssai<Utilisateur>({
  _id: "utilisateur:awa",
  type: "utilisateur",
  creeLe: "2025",
  nom: "Awa Ndiaye",
  role: "caissier",
  actif: true,
});
const [T1, T2] = ["T1", "T2"].map((nom, ordre) => ({
  _id: `table:${nom}`,
  type: "table",
  creeLe: "2025",
  nom,
  ordre,
  zone: "Salle",
  places: 4,
  actif: true,
})) as [Table, Table];

appareilNeuf();
// The actions take the author of a write from the session, so someone has to be signed in before a
// test starts.
beforeEach(async () => {
  await baseCatalogue.bulkDocs([AWA, T1, T2] as never[]);
  await charger();
  connecter(AWA);
});
afterEach(() => {
  deconnecter();
});

/** Three for the price of two. */
const LOT = { id: "promotion:3pour2", nom: "Trois pour deux", quantite: 3, prix: 1_300 };
/**
 * Three beers cost 1,300 instead of 1,950, so a complete lot takes 650 off. One or two beers stay
 * at 650 each.
 */
const biere = (qte: number): ArticleCommande => ({
  produitId: "produit:biere",
  nom: "Bière",
  prix: 650,
  station: "bar",
  qte,
  promoLot: [LOT],
});
/**
 * Carries no promotion, so it never changes what the beers earn.
 */
const poisson: ArticleCommande = {
  produitId: "produit:poisson",
  nom: "Poisson braisé",
  prix: 4_500,
  station: "cuisine",
  qte: 1,
};

/**
 * Opens a separate order on each call, even on a table that already has one, which is how the
 * tests get two bills side by side.
 */
async function servir(
  table: Table,
  articles: readonly ArticleCommande[],
  numero?: number,
): Promise<Commande> {
  const commande = await ouvrirCommande(table._id, AWA._id, numero, tirerId("commande"));
  await envoyerLignes(commande, articles, { parId: AWA._id, prefixe: tirerId("ligne") });
  await charger();
  return commande;
}

/**
 * Reads the store anew on each call, so the same order can be checked before and after an action.
 */
const totaux = ({ _id }: Commande) => totauxCommande(donneesLocales.getState(), _id);
/**
 * One pair per table, T1 first: the number of open bills and their total. The total does not go
 * down with part payments.
 */
const salle = () =>
  tablesSalle(donneesLocales.getState()).map(({ additions, total }) => [additions.length, total]);
const derniereNotification = () => notificationsEnCours.getState().liste.at(-1);

/**
 * Each call is a new attempt, so two calls in a row are two payments. Without `choix`, the tests
 * rely on it paying what is left.
 */
async function payer({ _id }: Commande, choix?: Partial<Encaissement>) {
  const issue = await enregistrerEncaissement(encaissementEssai(_id, AWA, choix), {}, nouvelleTentative());
  await charger();
  return issue;
}

test("two bills that become one keep what was paid and granted, and earn what they earn together", async () => {
  const une = await servir(T1, [biere(2), poisson]);
  const autre = await servir(T2, [biere(1), poisson]);
  await appliquerRemiseAddition(
    { commandeId: une._id, montant: 300, motif: "Geste", valideParId: AWA._id },
    "remise:00000000-0000-4000-8000-000000000001",
  );
  // The beer was sent first and the fish second, so the second entry to pay is the fish.
  const [, plat] = etatAddition(donneesLocales.getState(), autre._id).aPayer;
  await payer(autre, {
    montant: 4_500,
    facon: "articles",
    articles: [{ ligneId: plat?.ligne._id ?? "", qte: 1 }],
  });
  // T1 holds 1,300 + 4,500 - 300 = 5,500. T2 still shows 650 + 4,500 = 5,150 although its fish is
  // paid.
  expect(salle()).toEqual([
    [1, 5_500],
    [1, 5_150],
  ]);

  // Neither bill had three beers; together they do, and the lot is worth 650. With the 300 granted
  // earlier, that makes the 950 expected below.
  await reunirAdditions(autre, une, "T1");
  // Three beers for 1,300, two fish, 300 off; one fish is paid.
  expect(totaux(une)).toMatchObject({ brut: 10_950, remise: 950, net: 10_000, paye: 4_500, reste: 5_500 });
  // The plan shows the net of 10,000, not the 5,500 left to pay.
  expect(salle()).toEqual([
    [1, 10_000],
    [0, 0],
  ]);

  // Shared between two.
  await payer(une, { montant: 2_750 });
  const issue = await payer(une);
  // The payments add up to the net: 4,500 + 2,750 + 2,750 = 10,000.
  expect(issue).toMatchObject({ etat: "solde", ticket: { net: 10_000, remise: 950, table: "T1" } });
  // Three payments give a single ticket, issued on settling, which names both orders with the
  // surviving one first.
  expect((await lire<Ticket>("ticket")).map(({ commandes }) => commandes)).toEqual([[une._id, autre._id]]);
  expect(commandesOuvertes(donneesLocales.getState())).toEqual([]);
});

test("a bill never joins one that was settled a moment before: nobody would pay it any more", async () => {
  const une = await servir(T1, [poisson]);
  const autre = await servir(T2, [poisson]);
  await payer(une);
  await expect(reunirAdditions(autre, une, "T1")).rejects.toThrow("vient d’être réglée");
  // The refusal must come before anything is saved: no merge is left behind, and T2 keeps its bill
  // of 4,500.
  expect(await lire("fusion")).toEqual([]);
  expect(salle()[1]).toEqual([1, 4_500]);

  // The store may not show yet that it joined another one.
  const voisine = await servir(T1, [poisson]);
  const troisieme = await servir(T1, [poisson]);
  // The merge goes straight to the writer and no reload follows, so the refusal below cannot count
  // on the store having been refreshed.
  await fusionnerCommandes(autre._id, troisieme._id, AWA._id, "");
  await expect(reunirAdditions(autre, voisine, "T1")).rejects.toThrow("ou réunie à une autre");
});

test("a till that settles a bill without knowing what another device did to it leaves nothing unpaid", async () => {
  const une = await servir(T1, [biere(2), poisson]);
  const autre = await servir(T2, [poisson]);
  await payer(une);
  expect(salle()[0]).toEqual([0, 0]);

  // Now come the beer of a waiter out of touch, and the merge of the neighbours' bill.
  await envoyerLignes(une, [biere(1)], { parId: AWA._id, prefixe: tirerId("ligne") });
  // Calls the writer directly, because `reunirAdditions` would refuse to join a settled bill. This
  // stands for a device that did not know of the payment.
  await fusionnerCommandes(autre._id, une._id, AWA._id, "");
  await charger();
  // The settled bill is open again with everything it holds: 5,800 + 650 + 4,500 = 10,950.
  expect(salle()).toEqual([
    [1, 10_950],
    [0, 0],
  ]);
  // The till asks only for what came later: 10,950 - 5,800 = 5,150.
  const dues = additionsOuvertes(donneesLocales.getState()).map(({ nom, reste }) => [nom, reste]);
  expect(dues).toEqual([["T1", 5_150]]);

  const issue = await payer(une);
  // The second ticket lists the late fish and beer, not the articles of the first one.
  const suite = { net: 5_150, lignes: [{ nom: "Poisson braisé", qte: 1 }, { nom: "Bière" }] };
  expect(issue).toMatchObject({ ticket: suite });
  // Three beers by now, but no lot is granted on what was charged.
  expect(totaux(une)).toMatchObject({ net: 10_950, paye: 10_950 });
  const tickets = await lire<Ticket>("ticket");
  expect(new Set(tickets.map(({ numero }) => numero)).size).toBe(2);
  // Tickets and payments must agree: 5,800 + 5,150 = 10,950 on both sides. A lot granted
  // afterwards would break this.
  const encaisse = sommeMontants(donneesLocales.getState().paiements);
  expect([sommeChamp(tickets, "net"), encaisse]).toEqual([10_950, 10_950]);
  expect(salle()).toEqual([
    [0, 0],
    [0, 0],
  ]);
});

test("a bill moves with all it holds, apart from those of its new table, and only once", async () => {
  const voisine = await servir(T2, [biere(1)]);
  const partie = await servir(T1, [poisson]);
  const jointe = await servir(T1, [biere(1)], 2);
  // Joined before the move, so the transfer has to take along an order that is not named in the
  // call.
  await reunirAdditions(jointe, partie, "T1");
  await payer(partie, { montant: 1_000 });

  const id = "transfert:00000000-0000-4000-8000-000000000002";
  await confirmerDeplacementTable(partie, "T1", T2, id);
  // Same id as the call before, like a double tap: one transfer must be saved, not two.
  await confirmerDeplacementTable(partie, "T1", T2, id);
  // Number 1 is held by the bill already on T2, so the one that arrives becomes number 2.
  expect((await lire<Transfert>("transfert")).map(({ numero }) => numero)).toEqual([2]);
  // The bills stay apart on T2: 650 + 5,150 = 5,800 for two of them.
  expect(salle()).toEqual([
    [0, 0],
    [2, 5_800],
  ]);
  // The part payment moves too: 5,150 - 1,000 = 4,150.
  expect(totaux(partie).reste).toBe(4_150);
  const nommer = ({ _id }: Commande) => libelleTableCommande(donneesLocales.getState(), _id);
  expect([voisine, partie].map(nommer)).toEqual(["T2 · n° 1", "T2 · n° 2"]);

  // One of the two pays and leaves: the other bill keeps the table.
  await payer(partie);
  expect(salle()).toEqual([
    [0, 0],
    [1, 650],
  ]);
});

test("a discount counts once however often it is confirmed", async () => {
  const commande = await servir(T1, [poisson]);
  // One fixed id for both calls, as when the same window is confirmed twice.
  const id = "remise:00000000-0000-4000-8000-000000000003";
  await appliquerRemiseAddition(
    { commandeId: commande._id, montant: 500, motif: "Geste", valideParId: AWA._id },
    id,
  );
  await appliquerRemiseAddition(
    { commandeId: commande._id, montant: 500, motif: "Geste", valideParId: AWA._id },
    id,
  );
  expect((await lire<Remise>("remise")).length).toBe(1);
  // 4,500 - 500 = 4,000; counted twice, the discount would leave 3,500.
  expect(totaux(commande).reste).toBe(4_000);
});

test("a table is freed when nothing is owed, with a ticket for what it held", async () => {
  const offerte = await servir(T1, [poisson]);
  // With 4,500 due, the call returns false and the bill stays open, as the next line checks.
  expect(await libererTable(offerte, "T1")).toBe(false);
  expect(salle()[0]).toEqual([1, 4_500]);

  // A discount equal to the price brings the amount due to zero without any payment.
  await appliquerRemiseAddition(
    { commandeId: offerte._id, montant: 4_500, motif: "Offert par la maison", valideParId: AWA._id },
    "remise:offert",
  );
  expect(await libererTable(offerte, "T1")).toBe(true);
  expect(derniereNotification()?.detail).toMatch(/^T1 · ticket DEMO-\d{6}$/);

  const annulee = await servir(T2, [biere(1)]);
  const [ligne] = donneesLocales.getState().lignes.filter(({ commandeId }) => commandeId === annulee._id);
  // Also narrows the type. If no line were found, the 650 would remain due and the next
  // `libererTable` would return false.
  if (ligne)
    await annulerLigne(
      ligne,
      { motif: "Erreur de saisie", parId: AWA._id, valideParId: AWA._id },
      tirerId("annulation"),
    );
  await charger();
  expect(await libererTable(annulee, "T2")).toBe(true);
  expect(derniereNotification()?.detail).toBe("T2 · aucun montant à payer");
  // The only ticket is that of the offered fish; the cancelled beer adds none.
  expect((await lire("ticket")).length).toBe(1);
  expect(salle()).toEqual([
    [0, 0],
    [0, 0],
  ]);
});

test("only those who may accept an order that waits at the till are told to", async () => {
  const { _id, tableId } = await servir(T1, [poisson]);
  const envoi = { id: tirerId("envoi_caisse"), libelle: "T1", parId: AWA._id };
  // Goes through the till, unlike the articles of `servir`, so it waits there to be accepted or
  // refused.
  await envoyerCommandeCaisse({ _id, tableId }, [poisson], envoi);
  await charger();
  const demande = () => commandeAValider(donneesLocales.getState(), _id);
  expect(demande()).toBe(true);
  const droits = { caissier: { "commande.envoyer": "non" } };
  // Only the right of the role changes. The order still waits at the till, so the switch to false
  // comes from the right alone.
  await baseCatalogue.put({ _id: "parametres:1", type: "parametres", creeLe: "2025", droits } as never);
  await charger();
  expect(demande()).toBe(false);
});
