/*
 * Runs the writers of jobs, games and guest lists on local data of two devices, and reads the
 * outcome back through the functions that compute states, bills, stock and reports.
 * `ouvrirAppareil` sets the device on which the next calls act, and `repliquerAppareils` brings
 * the devices together: whatever is written between two replications is written out of touch. A
 * state read earlier and passed on later stands for what the person still had before their eyes,
 * so the moment at which a test calls `magasin()` is part of its scenario. Ids such as `travail:1`
 * are fixed, so that two devices meet on the same documents.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { pointsVigilance } from "@/domain/reports/vigilance";
import { stockCourant } from "@/domain/stock/niveaux";
import { comptesTravail, lignesTravail } from "@/domain/workshop/comptesTravail";
import { invitesDuJour } from "@/domain/workshop/entrees";
import { seancesJeux } from "@/domain/workshop/jeux";
import { passeEnCaisse, travauxEtat } from "@/domain/workshop/travaux";
import { journal, lire } from "../baseEssai";
import { alignerVentes } from "../bookings/dossiers";
import { classerEvinces } from "../evinces";
import { cloturerAvecTicket, tirerNumero } from "../orders/cloturerAvecTicket";
import { enregistrerPaiement } from "../orders/paiementsEssai";
import { enregistrerInventaire } from "../stock/inventaires";
import { ajouterInvites, arriveeInvite } from "./invites";
import { demarrerSeance, suspendreSeance, terminerSansFacturer, terminerSeance } from "./seances";
import {
  creerTravail,
  etapeTravail,
  modifierTravail,
  ouvrirVenteTravail,
  rendreSansTravail,
} from "./travaux";

/**
 * Whoever acts in these tests; approvals come from `utilisateur:chef`, so that an assertion can
 * tell the two apart.
 */
const AWA = "utilisateur:awa" as const;
/**
 * The tests hand over each bill ready made, so this rate computes none of them; it is what a game
 * has to copy into its `tarif` when it begins.
 */
const BILLARD = { _id: "ressource:billard", nom: "Billard", tarifTemps: { heure: 3_000 } };

// Runs after a failed test too: the fake clock must not reach the next test, and ids such as
// `travail:1` and `commande:1` serve again from one test to another.
afterEach(async () => {
  vi.useRealTimers();
  await viderAppareils();
});

/**
 * Loads before it reads, so each call gives the open device's data as it now stands. Keep the
 * result in a variable only where the test needs the older view.
 */
async function magasin() {
  await charger();
  return donneesLocales.getState();
}

test("a job is sold on one order, which follows its lines on every device", async () => {
  // Names come from the position: in `lignes(10_000, 5_000)` the first line is the same as in
  // `lignes(10_000)`, and only the second is new.
  const lignes = (...prix: number[]) => prix.map((un, i) => ({ nom: `Pièce ${i}`, prix: un, qte: 1 }));
  const champs = { client: { nom: "Awa" }, objet: "Berline", probleme: "Freins", lignes: lignes(10_000) };
  const travail = async () => travauxEtat(await magasin())[0]!;
  ouvrirAppareil("caisse");
  await creerTravail({ ...champs, numero: "OT-0001" }, AWA, "travail:1");
  await repliquerAppareils();
  // No replication between the two: the terrasse doesn't know that the caisse has opened the sale,
  // and opens it too. The step "vente" has an id without a counter, and the order's id comes from
  // the job's, so both devices write the same documents.
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    await ouvrirVenteTravail(await travail(), AWA);
  }
  const ouvert = await travail();
  // Done on the terrasse, which the loop opened last; the caisse learns of the 5 000 more only by
  // the replication that follows.
  await modifierTravail(
    ouvert._id,
    { avant: ouvert, apres: { ...ouvert, lignes: lignes(10_000, 5_000) } },
    AWA,
  );
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    expect(totauxCommande(await magasin(), "commande:1").net).toBe(15_000);
  }
  const accord = { motif: "Devis refusé", valideParId: "utilisateur:chef" } as const;
  await rendreSansTravail(await travail(), { parId: AWA, ...accord });
  const rendu = await travail();
  expect(rendu).toMatchObject({ statut: "retire", total: 0, rendu: accord });
  // What nobody was billed for is still told.
  expect(sommeDe(lignesTravail(await magasin(), rendu), montantLigne)).toBe(15_000);
  // The job keeps its lines, worth 15 000, while the order that they were sold on comes down to
  // nothing.
  expect(totauxCommande(await magasin(), "commande:1").net).toBe(0);
  expect(await journal()).toContain("travail.retire | OT-0001 · 15 000 F → 0 F · Devis refusé");
});

test("a job collected on one device, and changed on another before, lists what was sold", async () => {
  const ligne = (nom: string, prix: number) => ({ nom, prix, qte: 1 });
  const champs = { client: { nom: "Awa" }, objet: "Berline", probleme: "Freins" };
  const travail = async () => travauxEtat(await magasin())[0]!;
  ouvrirAppareil("caisse");
  // At a price of 0 the job can be closed without a payment, which leaves the ticket as the only
  // trace of what was sold.
  await creerTravail({ ...champs, numero: "OT-0001", lignes: [ligne("Disques", 0)] }, AWA, "travail:1");
  await ouvrirVenteTravail(await travail(), AWA);
  await repliquerAppareils();
  ouvrirAppareil("terrasse");
  const vu = await travail();
  // Replaces the line rather than adding one, and stays unknown to the caisse until it has closed
  // the order.
  await modifierTravail(vu._id, { avant: vu, apres: { ...vu, lignes: [ligne("Plaquettes", 9_000)] } }, AWA);
  ouvrirAppareil("caisse");
  await cloturerAvecTicket(await magasin(), "commande:1", AWA);
  await etapeTravail(await travail(), "retire", AWA);
  await repliquerAppareils();
  await alignerVentes(await magasin());
  const donnees = await magasin();
  // The ticket has the last word: the 9 000 of the other line is neither listed nor owed, although
  // the change was written before the sale.
  expect(lignesTravail(donnees, await travail())).toMatchObject([{ nom: "Disques" }]);
  expect(comptesTravail(donnees, await travail())).toMatchObject({ total: 0, reste: 0 });
});

test.each([0, 2_000])(
  "a part that another device added before the job was sold, and before it knew, is owed (deposit of %i)",
  async (acompte) => {
    const ligne = (nom: string, prix: number) => ({ nom, prix, qte: 1 });
    const champs = { client: { nom: "Awa" }, objet: "Berline", probleme: "Freins" };
    const travail = async () => travauxEtat(await magasin())[0]!;
    // Goes through `ouvrirVenteTravail` for each payment: the first one opens the order, a later
    // one finds `commandeId` on the job and aligns the order with its lines.
    const payer = async (montant: number) => {
      const commandeId = await ouvrirVenteTravail(await travail(), AWA);
      const versement = { commandeId, montant, mode: "especes", caissierId: AWA, sessionId: "s" } as const;
      if (montant) await enregistrerPaiement(versement, undefined, tirerId("paiement"));
    };
    ouvrirAppareil("caisse");
    await creerTravail({ ...champs, numero: "OT-0001", lignes: [ligne("Disques", 9_000)] }, AWA, "travail:1");
    // With a deposit, the order exists and is known to both devices before the terrasse adds its
    // part; with 0, the terrasse changes a job that has no order yet.
    if (acompte) await payer(acompte);
    await repliquerAppareils();
    ouvrirAppareil("terrasse");
    const vu = await travail();
    // Adds to the lines seen, so the job comes to 9 000 + 15 000 = 24 000.
    const lignes = [...vu.lignes, ligne("Plaquettes", 15_000)];
    await modifierTravail(vu._id, { avant: vu, apres: { ...vu, lignes } }, AWA);
    ouvrirAppareil("caisse");
    // The caisse collects what it knows of: 7 000 after a deposit of 2 000, or else 9 000. Either
    // way 9 000 is paid when the ticket is made.
    await payer(9_000 - acompte);
    await cloturerAvecTicket(await magasin(), "commande:1", AWA);
    await etapeTravail(await travail(), "retire", AWA);
    // Each round replicates, then aligns on one device, so that the next round receives what the
    // last one wrote. The terrasse comes twice: aligning again must not add the missing part a
    // second time.
    for (const appareil of ["terrasse", "caisse", "terrasse"] as const) {
      await repliquerAppareils();
      ouvrirAppareil(appareil);
      await alignerVentes(await magasin());
      expect(comptesTravail(await magasin(), await travail())).toMatchObject({
        total: 24_000,
        reste: 15_000,
      });
    }
  },
);

test("a part fitted for nothing leaves the shelf, with a ticket of 0", async () => {
  // The `produitId` makes the difference between the two free lines: this one is a product with
  // stock behind it, the next one is labour only.
  const piece = { produitId: "produit:ecran", nom: "Écran", prix: 0, qte: 1 };
  const geste = { nom: "Réglage", prix: 0, qte: 1 };
  const champs = { client: { nom: "Awa" }, objet: "Téléphone", probleme: "Écran noir" };
  ouvrirAppareil("caisse");
  for (const [id, ligne] of [
    ["travail:1", piece],
    ["travail:2", geste],
  ] as const)
    await creerTravail({ ...champs, numero: id, lignes: [ligne] }, AWA, id);
  const composition = [{ articleId: "article:ecran", quantite: 1 }];
  // The composition is stored before the order is opened, as the sold line takes its `conso` from
  // it.
  await baseCatalogue.put({ _id: piece.produitId, type: "produit", composition } as never);
  const donnees = await magasin();
  const travaux = indexerParId(travauxEtat(donnees));
  // Free labour has nothing to pay and nothing to take off the shelf, so it skips the till; the
  // free part has to go through it.
  expect(passeEnCaisse(donnees, travaux.get("travail:2")!)).toBe(false);
  expect(passeEnCaisse(donnees, travaux.get("travail:1")!)).toBe(true);
  const vente = await ouvrirVenteTravail(travaux.get("travail:1")!, AWA);
  expect(await cloturerAvecTicket(await magasin(), vente, AWA)).toMatchObject({ net: 0 });
  // One line in all: the second job never opened an order.
  expect(await lire<Ligne>("ligne")).toMatchObject([{ conso: composition }]);
});

test("a part counted as gone leaves the shelf once, whatever becomes of its price, and comes back with it", async () => {
  ouvrirAppareil("caisse");
  const articleId = "article:disque";
  const produit = { _id: "produit:disque", type: "produit", composition: [{ articleId, quantite: 1 }] };
  const article = { _id: articleId, type: "article", nom: "Disque", actif: true };
  await baseCatalogue.bulkDocs([article, produit].map((un) => ({ ...un, creeLe: "2020-01-01" })) as never[]);
  const piece = (prix: number) => ({ produitId: produit._id, nom: "Disque", prix, qte: 1 });
  const travail = async () => travauxEtat(await magasin())[0]!;
  const lignes = [piece(9_000)];
  // The result is dropped: the call is there to load the article and the product before the
  // writers run.
  await magasin();
  await creerTravail(
    { client: { nom: "Awa" }, objet: "Berline", probleme: "", numero: "1", lignes },
    AWA,
    "travail:1",
  );
  // Opened before the count, so the disc has already left the shelf when 4 are counted.
  await ouvrirVenteTravail(await travail(), AWA);
  const comptees = [{ articleId, compte: 4, theorique: 4, cout: 0 }];
  await enregistrerInventaire({ lignes: comptees }, AWA, tirerId("inventaire"));
  const niveaux: (number | undefined)[] = [];
  // First the price alone changes, from 9 000 to 8 000, then the line goes away altogether.
  for (const lignes of [[piece(8_000)], []]) {
    const vu = await travail();
    await modifierTravail(vu._id, { avant: vu, apres: { ...vu, lignes } }, AWA);
    // An article that is missing from the levels gives undefined, which fails the comparison below
    // instead of throwing here.
    niveaux.push(stockCourant(await magasin()).get(articleId)?.quantite);
  }
  // A new price takes no second disc, so the count of 4 holds; without the line the disc comes
  // back, which makes 5.
  expect(niveaux).toEqual([4, 5]);
});

test("a job goes back to work as often as it has to, and a second press tells nothing new", async () => {
  const champs = { client: { nom: "Awa" }, objet: "Berline", probleme: "Freins", lignes: [] };
  ouvrirAppareil("caisse");
  await creerTravail({ ...champs, numero: "OT-0001" }, AWA, "travail:1");
  const travail = async () => travauxEtat(await magasin())[0]!;
  // "enCours" comes twice on purpose: the number of steps already known is part of the id, which
  // keeps the return to work apart from the first start.
  for (const [rang, etape] of (["enCours", "pret", "enCours", "refuse"] as const).entries()) {
    const vu = await travail();
    await etapeTravail(vu, etape, AWA);
    // Same `vu`, hence the same `nombreEtapes` and the same id as the press before. Reading the
    // job again here would make it a new step.
    await etapeTravail(vu, etape, AWA);
    // Done once, it stays due.
    expect(await travail()).toMatchObject({ statut: etape, fait: rang > 0 });
  }
  expect(await lire("travail_etape")).toHaveLength(4);
});

test("two devices out of touch change the same quote: its order comes to the later one", async () => {
  const lignes = (nom: string, prix: number) => [{ nom, prix, qte: 1 }];
  const champs = { client: { nom: "Awa" }, objet: "Berline", probleme: "Freins" };
  const travail = async () => travauxEtat(await magasin())[0]!;
  ouvrirAppareil("caisse");
  await creerTravail({ ...champs, numero: "OT-0001", lignes: lignes("Disques", 20_000) }, AWA, "travail:1");
  await ouvrirVenteTravail(await travail(), AWA);
  await repliquerAppareils();
  // The later change is the lower one, so that neither the highest price nor the sum could pass
  // for the right answer.
  for (const [appareil, prix] of [
    ["caisse", 30_000],
    ["terrasse", 15_000],
  ] as const) {
    ouvrirAppareil(appareil);
    const vu = await travail();
    await modifierTravail(vu._id, { avant: vu, apres: { ...vu, lignes: lignes("Disques", prix) } }, AWA);
  }
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    const donnees = await magasin();
    // The other tests pass a single state; here a second one goes with it, the same but for its
    // empty `travailModifs`.
    await alignerVentes(donnees, { ...donnees, travailModifs: [] });
    expect(totauxCommande(await magasin(), "commande:1").net).toBe(15_000);
  }
});

test("a game ends once on the bill that it began with, also when two devices end it", async () => {
  ouvrirAppareil("caisse");
  const forfait = { minutes: 60, prix: 2_500 };
  // A name made of spaces is trimmed to nothing, and the field is then left out rather than stored
  // empty.
  const debut = await demarrerSeance({ jeu: BILLARD, client: "  ", forfait }, AWA, "1");
  expect(debut).toMatchObject({ tarif: BILLARD.tarifTemps });
  expect(debut).not.toHaveProperty("client");
  // The counter adds to its bill, and doesn't end it.
  expect(dossierEnCours(await magasin(), debut.commandeId)).toBeTruthy();
  await suspendreSeance(debut._id, { etape: "pause", jeu: BILLARD }, AWA, nouvelId());
  await repliquerAppareils();
  for (const appareil of ["caisse", "terrasse"] as const) {
    ouvrirAppareil(appareil);
    const [seance] = seancesJeux(await magasin());
    // 75 minutes are billed for 70 played. Less the 60 minutes and 2 500 sold ahead, the end adds
    // one line of 15 minutes at 750.
    await terminerSeance(seance!, BILLARD, { minutes: 70, facturees: 75, montant: 3_250 }, AWA);
  }
  await repliquerAppareils();
  const donnees = await magasin();
  // 2 500 + 750; had the second device's end counted as well, it would be 4 000.
  expect(totauxCommande(donnees, debut.commandeId).net).toBe(3_250);
  expect((await lire<Ligne>("ligne")).map(({ nom }) => nom)).toEqual(["Billard · 1 h", "Billard · 15 min"]);
  expect(seancesJeux(donnees)).toMatchObject([{ fin: { montant: 3_250 } }]);
});

// Which of two lines and of two tickets replication keeps depends on the instant: at the first two, not of the same till.
test.each([0, 1, 2])(
  "a game that two tills out of touch have each ended and sold has one ticket, of what stands on its bill (%i)",
  async (minute) => {
    // Only `Date` is faked: real timers go on, so the awaited work on the databases can still
    // finish. The case number moves the clock by as many minutes.
    vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2027-01-02T10:00:00.000Z") + minute * 60_000 });
    ouvrirAppareil("caisse");
    await demarrerSeance({ jeu: BILLARD }, AWA, "1");
    await repliquerAppareils();
    // Different amounts for the same game, so the two devices write different contents under the
    // same ids.
    for (const [appareil, montant] of [
      ["caisse", 1_500],
      ["terrasse", 3_000],
    ] as const) {
      ouvrirAppareil(appareil);
      const [seance] = seancesJeux(await magasin());
      const facture = { minutes: 30, facturees: 30, montant };
      await terminerSeance(seance!, BILLARD, facture, AWA);
      const paiement = { commandeId: "commande:1", montant, caissierId: AWA, sessionId: "s" } as const;
      await enregistrerPaiement({ ...paiement, mode: "especes" }, undefined, tirerId("paiement"));
      // Each till counts its own tickets.
      await tirerNumero(await magasin(), `ticket:${appareil}`);
      await cloturerAvecTicket(await magasin(), "commande:1", AWA);
    }
    for (const appareil of ["terrasse", "caisse", "terrasse"] as const) {
      await repliquerAppareils();
      ouvrirAppareil(appareil);
      await magasin();
      // Comes before the alignment, which has to work on the orders as this step leaves them.
      await classerEvinces();
      await alignerVentes(await magasin());
    }
    const donnees = await magasin();
    // A ticket with `doublonDe` repeats another one; a single ticket may remain without it.
    const tickets = donnees.tickets.filter(({ doublonDe }) => !doublonDe);
    const { net, enTrop } = totauxCommande(donnees, "commande:1");
    expect(tickets.map((ticket) => ticket.net)).toEqual([net]);
    // 1 500 + 3 000: whichever ticket is kept, neither payment gets lost, and what the bill
    // doesn't cover is told as too much.
    expect(net + enTrop).toBe(4_500);
  },
);

// For each motive, the report total in which the cost must appear, and the number of tickets left:
// an offered game is sold under a full discount, a mistaken one has its lines cancelled and leaves
// nothing to sell.
test.each([
  ["Offerte par la maison", "reductions", 1],
  ["Démarrée par erreur", "annulations", 0],
] as const)(
  "a game that nobody pays is told with what it would have cost, and who approved it (%s)",
  async (motif, rubrique, tickets) => {
    ouvrirAppareil("caisse");
    const forfait = { minutes: 60, prix: 2_500 };
    await demarrerSeance({ jeu: BILLARD, forfait }, AWA, "1");
    const donnees = await magasin();
    const facture = { minutes: 70, facturees: 75, montant: 3_250 };
    // `lignes` holds the time sold ahead, 2 500; the writer adds the other 750, and both must be
    // covered for the bill to reach 0.
    const fin = { seance: seancesJeux(donnees)[0]!, jeu: BILLARD, facture, lignes: donnees.lignes };
    await terminerSansFacturer({ ...fin, motif, valideParId: "utilisateur:chef" }, AWA);
    await cloturerAvecTicket(await magasin(), "commande:1", AWA);
    const apres = await magasin();
    expect(totauxCommande(apres, "commande:1").net).toBe(0);
    expect(apres.tickets).toHaveLength(tickets);
    const rapport = rapportClotureJour(apres, "2000", "2100", reglagesEtablissement());
    expect(rapport.totaux[rubrique]).toBe(3_250);
    expect(rapport.ventes.net).toBe(0);
    // The discount is one point for the whole game; cancelling gives two, one for the line sold
    // ahead and one for the line added at the end.
    expect(
      pointsVigilance(apres, { debut: "2000", fin: "2100" }, reglagesEtablissement().monnaie),
    ).toMatchObject(Array(tickets || 2).fill({ parId: AWA, valideParId: "utilisateur:chef" }));
    // The story tells the 70 minutes played, not the 75 that would have been billed.
    expect(await journal()).toContain(`seance.fin | Billard · 1 h 10 · 3 250 F → 0 F · ${motif}`);
  },
);

test("a list pasted twice adds nobody twice, and a party comes in by two doors", async () => {
  ouvrirAppareil("caisse");
  const liste = [
    { nom: "Awa", nombre: 4 },
    { nom: "Éric", nombre: 1 },
  ];
  await ajouterInvites("VIP", "2027-01-01", liste, AWA);
  await repliquerAppareils();
  // "Zoé" and "zoe" come to one id, as case and accents don't count. The first of them is written,
  // with its party of 2.
  const encore = [...liste, { nom: "Zoé", nombre: 2 }, { nom: "zoe", nombre: 1 }];
  // The space and the lower case still mean the list "VIP", or the first two guests would be added
  // again.
  const connus = await ajouterInvites(" vip", "2027-01-01", encore, AWA);
  // Those returned are the ones not added: two known from before, and the second mention of a name
  // within the same paste.
  expect(connus.map(({ nom }) => nom)).toEqual(["Awa", "Éric", "zoe"]);
  const awa = "invite:2027-01-01:vip:awa";
  await arriveeInvite(awa, 1, 0, AWA);
  // The same device and the same number already in give the same id, so this press adds nobody.
  await arriveeInvite(awa, 1, 0, AWA);
  ouvrirAppareil("terrasse");
  // Also starts from 0 already in, but the device's name is part of the id, so it counts: 1 + 2 =
  // 3 arrived.
  await arriveeInvite(awa, 2, 0, AWA);
  await repliquerAppareils();
  const { invites, arriveesInvites } = await magasin();
  expect(invitesDuJour(invites, arriveesInvites, "2027-01-01")).toMatchObject([
    { nom: "Awa", arrives: 3 },
    { nom: "Éric", arrives: 0 },
    { nom: "Zoé", nombre: 2 },
  ]);
});
