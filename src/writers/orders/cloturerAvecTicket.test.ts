/*
 * Plays two devices, "caisse" and "terrasse", that write to the same bills while out of touch,
 * then checks the tickets, sales and loyalty points left once they have met. One device is open at
 * a time and takes the writes that follow; `magasin` opens one, loads its store and returns the
 * lists. Nothing passes between the devices until `repliquerAppareils` or `suivreCentrale` runs,
 * so where those calls stand decides what each till knew. Most scenarios end with `terminerVentes`
 * on both devices, which completes what neither could see alone.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import {
  type AppareilEssai,
  ouvrirAppareil,
  repliquerAppareils,
  viderAppareils,
} from "@/core/data/appareilEssai";
import type { IdDe } from "@/core/data/documents/commun";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { compteFidelite } from "@/domain/offers/fidelite";
import { estCloturee } from "@/domain/orders/commandes";
import { reprisDesVentes } from "@/domain/orders/compteAddition";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { suivreCentrale } from "@/replication/suivreCentrale";
import { lire, panneEcriture } from "../baseEssai";
import { enregistrerRetours } from "../till/caisse";
import { solderGroupe, terminerVentes, tirerNumero } from "./cloturerAvecTicket";
import { fusionnerCommandes, ouvrirCommande } from "./commandes";
import { annulerLigne, envoyerLignes } from "./lignes";
import { enregistrerPaiement } from "./paiementsEssai";
import { accorderRemise } from "./remises";

const AWA = "utilisateur:awa" as const;

afterEach(viderAppareils);

/**
 * Leaves the device open after returning, so the next writes land on it; several tests call it
 * just for that and drop the result. The lists are those of the moment: call it again after a
 * write to see that write.
 */
async function magasin(appareil: AppareilEssai) {
  ouvrirAppareil(appareil);
  await charger();
  return donneesLocales.getState();
}

const plat = (nom: string, prix: number) => ({
  produitId: `produit:${nom}`,
  nom,
  prix,
  qte: 1,
  station: "cuisine",
});
/**
 * Draws a fresh line prefix at each call, so a second round on the same order adds articles beside
 * the first. The tests rely on the lines coming back in the order of the dishes.
 */
const servir = (_id: IdDe<"commande">, ...plats: ReturnType<typeof plat>[]): Promise<Ligne[]> =>
  envoyerLignes({ _id, tableId: "table:5" }, plats, { parId: AWA, prefixe: tirerId("ligne") });
const annuler = (ligne: Ligne | undefined) =>
  annulerLigne(ligne as Ligne, { motif: "", parId: AWA, valideParId: AWA }, tirerId("annulation"));
const payer = (commandeId: string, montant: number) =>
  enregistrerPaiement(
    { commandeId, montant, mode: "especes", caissierId: AWA, sessionId: "session:1" },
    undefined,
    tirerId("paiement"),
  );
/**
 * The discount is worth 1_000 whatever the points, so 300 points and 100 points take the same
 * amount off a bill.
 */
const donner = (commandeId: string, clientId: string, points: number) => {
  const champs = { commandeId, montant: 1_000, motif: "", fidelite: { clientId, points } };
  return accorderRemise({ ...champs, parId: AWA, valideParId: AWA }, tirerId("remise"));
};
const tickets = async () => (await lire<Ticket>("ticket")).map(({ net, remise }) => ({ net, remise }));

test("what one till took of a bill gets its ticket, though it was joined to one that another till had settled", async () => {
  const [terrasse, salle] = [tirerId("commande"), tirerId("commande")];
  ouvrirAppareil("caisse");
  for (const _id of [terrasse, salle]) await ouvrirCommande("table:5", AWA, 1, _id);
  const [, trop] = await servir(terrasse, plat("riz", 3_000), plat("poisson", 4_000));
  await servir(salle, plat("poulet", 2_000));
  await repliquerAppareils();

  // "caisse" is opened last, so the payment below is taken there. Both states date from before the
  // tills part, and serve for both passes of the loop: the second pass looks at the same orders
  // again instead of finding nothing new.
  const avant = { terrasse: await magasin("terrasse"), caisse: await magasin("caisse") };
  await payer(salle, 2_000);
  await solderGroupe(await magasin("caisse"), salle, AWA);
  ouvrirAppareil("terrasse");
  await payer(terrasse, 3_000);
  // Without the fish, 3_000 of the 7_000 is left on this order, just what its guest has paid.
  await annuler(trop);
  await fusionnerCommandes(terrasse, salle, AWA, "");

  // Twice: what was done then is done.
  for (let fois = 0; fois < 2; fois++) {
    // Replicating first lets the second pass see the ticket written in the first. The last payment
    // was taken on "terrasse", so `terminerVente` returns early on "caisse" and a single device
    // issues the ticket.
    await repliquerAppareils();
    for (const appareil of ["caisse", "terrasse"] as const)
      await terminerVentes(await magasin(appareil), avant[appareil]);
  }
  await repliquerAppareils();
  // The joined bill holds 5_000, of which the first ticket sold 2_000; the second sells the other
  // 3_000. The default sort compares numbers as text, which is right here as they all have four
  // digits.
  expect((await tickets()).map(({ net }) => net).sort()).toEqual([2_000, 3_000]);
});

test("a bill that one till sold, and another joined to a second one and sold with it, counts once in the sales", async () => {
  const [salle, terrasse] = [tirerId("commande"), tirerId("commande")];
  ouvrirAppareil("caisse");
  for (const _id of [salle, terrasse]) await ouvrirCommande("table:5", AWA, 1, _id);
  await servir(salle, plat("riz", 3_000));
  await servir(terrasse, plat("poulet", 2_000));
  await payer(salle, 3_000);
  // Sent after the payment and before the ticket: "terrasse" knows that the 3_000 were paid, not
  // that they were sold, and so puts them on its own ticket of 5_000.
  await repliquerAppareils();
  await solderGroupe(await magasin("caisse"), salle, AWA);
  ouvrirAppareil("terrasse");
  await fusionnerCommandes(salle, terrasse, AWA, "");
  await payer(terrasse, 2_000);
  await solderGroupe(await magasin("terrasse"), terrasse, AWA);
  expect((await tickets()).map(({ net }) => net)).toEqual([5_000]);

  for (let fois = 0; fois < 2; fois++) {
    await repliquerAppareils();
    // With no earlier state given, `terminerVentes` starts from every closed order in the lists.
    for (const appareil of ["caisse", "terrasse"] as const) await terminerVentes(await magasin(appareil));
  }
  await repliquerAppareils();
  const donnees = await magasin("caisse");
  expect((await tickets()).map(({ net }) => net).sort()).toEqual([3_000, 5_000]);
  // The tickets tell 3_000 + 5_000 = 8_000 for a bill of 5_000, so 3_000 goes off the sales. A
  // single value after two passes shows that it was taken off once.
  expect([...reprisDesVentes(donnees).values()]).toEqual([3_000]);
  expect(totauxCommande(donnees, terrasse)).toMatchObject({ reste: 0, enTrop: 0, aVendre: 0 });
});

test("a bill that two tills out of touch have each refunded goes off the sales once, and nothing is made up for it", async () => {
  const commandeId = tirerId("commande");
  ouvrirAppareil("caisse");
  await ouvrirCommande("table:5", AWA, 1, commandeId);
  const [riz] = await servir(commandeId, plat("riz", 3_000));
  await payer(commandeId, 3_000);
  const ticket = await solderGroupe(await magasin("caisse"), commandeId, AWA);
  await repliquerAppareils();
  const rendu = {
    ticketId: ticket._id,
    ticketNumero: ticket.numero,
    commandeId,
    commandes: [commandeId],
    lignes: [{ ligneId: riz!._id, nom: "riz", prix: 3_000, qte: 1 }],
    montant: 3_000,
    mode: "especes" as const,
    motif: "",
    parId: AWA,
  };
  for (const appareil of ["caisse", "terrasse"] as const) {
    // The two refunds differ by their id alone, so replication keeps both instead of merging them
    // into one document.
    ouvrirAppareil(appareil);
    await enregistrerRetours([{ ...rendu, _id: `retour:${appareil}` }], []);
  }
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) await terminerVentes(await magasin(appareil));
  await repliquerAppareils();
  // The first refund takes the 3_000 off the sales and the second finds nothing left to take. A
  // third value would mean that `terminerVentes` had added a return of its own.
  expect([...reprisDesVentes(await magasin("caisse")).values()]).toEqual([3_000, 0]);
});

test("what a till sold again after its disk had lost a ticket that the house knows gets one of its own, and no number is lost", async () => {
  const _id = tirerId("commande");
  ouvrirAppareil("caisse");
  await ouvrirCommande("table:5", AWA, 1, _id);
  await servir(_id, plat("riz", 3_000));
  await payer(_id, 3_000);
  await repliquerAppareils();
  // What the till had sent before the power went.
  const maison = ouvrirAppareil("terrasse");
  // Writes go to the data of "terrasse" but under the name of "caisse": the house then holds a
  // ticket of that till which the till's own data lacks.
  localStorage.setItem("mavek_appareil", "caisse");
  await charger();
  const { _id: ticketId } = await solderGroupe(donneesLocales.getState(), _id, AWA);

  const caisse = ouvrirAppareil("caisse");
  await servir(_id, plat("poisson", 4_000));
  await payer(_id, 4_000);
  // It remembers the number that it had printed.
  await tirerNumero(await magasin("caisse"), "");
  // This ticket gets the same id as the one that the house holds, being the first of the same
  // order on this device. `dernierTirage` is shared by the whole process and would hand out the
  // same number again, had the draw above, for another id, not replaced it.
  await solderGroupe(await magasin("caisse"), _id, AWA);
  const avant = await magasin("caisse");
  const [{ numero: imprime = "" } = {}] = avant.tickets;
  expect(await suivreCentrale(caisse, maison, [ticketId])).toEqual([]);
  // Twice: what was done then is done.
  for (let fois = 0; fois < 2; fois++) await terminerVentes(await magasin("caisse"), avant);
  const emis = (await lire<Ticket>("ticket")).map(({ net, numero, doublonDe }) => [
    net,
    numero === imprime,
    doublonDe,
  ]);
  // The house's ticket of 3_000 keeps the id. The printed one of 7_000 stays under its number,
  // marked as a double of it, and the 4_000 that the house's ticket doesn't cover is sold on a new
  // one.
  expect(emis.sort()).toEqual([
    [3_000, false, undefined],
    [4_000, false, undefined],
    [7_000, true, ticketId],
  ]);
});

test("an article that a ticket sold and a device out of touch cancelled pays for what its guests order next", async () => {
  const _id = tirerId("commande");
  ouvrirAppareil("caisse");
  await ouvrirCommande("table:5", AWA, 1, _id);
  const [poisson] = await servir(_id, plat("poisson", 4_000), plat("riz", 3_000));
  await repliquerAppareils();
  await payer(_id, 7_000);
  await solderGroupe(await magasin("caisse"), _id, AWA);
  ouvrirAppareil("terrasse");
  await annuler(poisson);
  await servir(_id, plat("poulet", 5_000));
  await repliquerAppareils();

  // Rice and chicken make 8_000 and 7_000 is already paid, so 1_000 is due. The second ticket
  // lists the chicken at 5_000 less the 4_000 of the cancelled fish.
  const { reste } = totauxCommande(await magasin("caisse"), _id);
  await payer(_id, reste);
  await solderGroupe(await magasin("caisse"), _id, AWA);
  expect([reste, await tickets()]).toEqual([
    1_000,
    [
      { net: 7_000, remise: 0 },
      { net: 1_000, remise: 4_000 },
    ],
  ]);
});

test.each([
  ["joined it to another while a second till settled it", true],
  ["settled it with another, and a second till by itself", false],
])("points given on a bill go once, though one till %s", async (_, connu) => {
  const [terrasse, salle] = [tirerId("commande"), tirerId("commande")];
  ouvrirAppareil("caisse");
  for (const _id of [terrasse, salle]) await ouvrirCommande("table:5", AWA, 1, _id);
  await servir(terrasse, plat("riz", 3_000));
  await servir(salle, plat("poulet", 5_000));
  await donner(terrasse, "client:paul", 300);
  await donner(salle, "client:ngo", 100);
  await repliquerAppareils();

  // From here "terrasse" knows of the joined bill, while "caisse" still sees two separate orders
  // and settles one of them.
  await magasin("terrasse");
  await fusionnerCommandes(terrasse, salle, AWA, "");
  await magasin("caisse");
  await payer(terrasse, 2_000);
  await solderGroupe(await magasin("caisse"), terrasse, AWA);
  if (connu) await repliquerAppareils();
  await magasin("terrasse");
  // Both orders come to 8_000 less two discounts of 1_000, so 6_000. A till that has heard of the
  // 2_000 taken by the other asks for 4_000; one that hasn't takes the whole.
  await payer(salle, connu ? 4_000 : 6_000);
  await solderGroupe(await magasin("terrasse"), salle, AWA);
  await repliquerAppareils();
  const donnees = await magasin("terrasse");
  expect((await tickets()).map(({ net }) => net).sort()).toEqual([2_000, connu ? 4_000 : 6_000]);
  expect(compteFidelite(donnees, "client:ngo").utilises).toBe(100);
  // Both tills settled the order that carries these points; counting them for each would give 600.
  expect(compteFidelite(donnees, "client:paul").utilises).toBe(300);
});

test.each([
  ["had lost its articles before a till that didn't know of it settled the bill", false],
  ["was paid with the bill, and the power went right after their ticket", true],
])(
  "an order that joined a settled bill is closed with it, and holds no points any more: it %s",
  async (_, paye) => {
    const [terrasse, salle] = [tirerId("commande"), tirerId("commande")];
    ouvrirAppareil("caisse");
    for (const _id of [terrasse, salle]) await ouvrirCommande("table:5", AWA, 1, _id);
    const [riz] = await servir(terrasse, plat("riz", 3_000));
    await servir(salle, plat("poulet", 5_000));
    await donner(terrasse, "client:paul", 300);
    // The cancelled order has nothing left to sell, yet its discount still holds 300 points until
    // the order is closed.
    if (!paye) await annuler(riz);
    await repliquerAppareils();
    await payer(salle, 5_000);
    await solderGroupe(await magasin("caisse"), salle, AWA);
    await magasin("terrasse");
    await fusionnerCommandes(terrasse, salle, AWA, "");
    await repliquerAppareils();
    if (paye) {
      await magasin("caisse");
      // The joined order adds 3_000 less its discount of 1_000 to a bill of which 5_000 is already
      // paid and sold.
      await payer(salle, 2_000);
      const payee = await magasin("caisse");
      // `solderGroupe` writes the ticket, then the points, then the closures. Failing at the
      // points leaves a ticket whose order is still open, which `terminerVentes` must finish
      // without issuing another.
      panneEcriture("Plus de courant.", "fidelite");
      await expect(solderGroupe(payee, salle, AWA)).rejects.toThrow("courant");
    }

    await terminerVentes(await magasin("caisse"));
    const donnees = await magasin("caisse");
    expect(estCloturee(donnees, terrasse)).toBe(true);
    // Closing frees the points in both cases; they count as spent just where the order was really
    // sold.
    expect(compteFidelite(donnees, "client:paul")).toMatchObject({ reserves: 0, utilises: paye ? 300 : 0 });
    expect((await tickets()).map(({ net }) => net).sort()).toEqual(paye ? [2_000, 5_000] : [5_000]);
  },
);
