/*
 * Plays two business days of a seeded shop on three devices that work apart, then sets what each
 * device computes against a tally of what really moved. Each case opens a fresh application, lives
 * the days through passerJournee, then seats each device with asseoir, after which lire tells what
 * that device holds. Shelves, drawers and accounts are held to the tally, and reports, ledgers and
 * debts to one another. A second scenario adds a late pairing, a return after an absence and an
 * interrupted purge.
 */
import "@/core/data/navigateurEssai";
import { IDBFactory } from "fake-indexeddb";
import { afterEach, expect, test, vi } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { horodatage } from "@/core/data/ecrireDocument";
import { indexerParId, sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { grainesEssai } from "@/core/data/listesEssai";
import { decalerJour, listeJours } from "@/core/settings/jours";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables, livreEssai } from "@/domain/accounting/accordsEssai";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueRendezVous } from "@/domain/bookings/rendezVous";
import { vueSejours } from "@/domain/bookings/sejours";
import { comptesClients } from "@/domain/customers/comptesClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { commandePrincipale, groupeCommandes } from "@/domain/orders/commandes";
import { avancesClients, reprisDesVentes } from "@/domain/orders/compteAddition";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie, seriesEnStock } from "@/domain/stock/series";
import { bilanSession } from "@/domain/till/bilanSession";
import { ventesNettesZ } from "@/domain/till/rapportZ";
import { soldesComptes } from "@/domain/till/soldes";
import { seancesJeux } from "@/domain/workshop/jeux";
import { travauxPresents } from "@/domain/workshop/travaux";
import type { MetierEssai } from "./journeesEssai";
import { dettes, oublierAvant } from "./oubliEssai";

/** A month ends between them. */
const [PREMIER, DERNIER] = ["2027-03-31", "2027-04-01"] as const;

// Faked dates, stubbed globals and spies on writes outlive a test, so they are undone even after a
// failing case, before the next one starts.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** On an application that has just started: a second try tells the same days as the first. */
async function ouvrirCommerce(graine: number, metier: MetierEssai) {
  // The order counts: storage is emptied and the module registry reset before journeesEssai is
  // imported, so that modules which keep state load again on an empty database. The static import
  // of that file is type-only and loads nothing. Helpers here belong to the earlier module
  // instances, so they must work from the documents they are handed.
  localStorage.clear();
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.resetModules();
  const journees = await import("./journeesEssai");
  return journees.ouvrirCommerce(graine, metier);
}

/** The same sales as each report tells them. */
function ventesParJour(donnees: Collections) {
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  const { jours, totaux } = activitePeriode(
    donnees,
    { du: PREMIER, au: DERNIER, premier: undefined, maintenant: 0, taux: reglages.fiscalite.taux },
    reglages,
  );
  // Every bill is paid.
  expect(totaux.ventes + avancesClients(donnees)).toBe(totaux.regle);
  return listeJours(PREMIER, DERNIER).map((jour, rang) => {
    // The shop's day ends at 5 in Africa/Douala, one hour ahead of UTC, hence 04:00Z: the first
    // day runs from 2027-03-31T04:00Z to 2027-04-01T04:00Z, and a sale at 02:00Z on April 1 still
    // belongs to it.
    const [debut, fin] = [jour, decalerJour(jour)].map((un) => `${un}T04:00:00.000Z`) as [string, string];
    const duJour = <D extends { jour: string }>(liste: readonly D[]) =>
      liste.filter((un) => un.jour === jour);
    const rapport = rapportClotureJour(donnees, debut, fin, reglages);
    expect(rapport.ventes.net).toBe(jours[rang]?.ventes);
    // Five sources tell one day's sales, and the caller wants a single value among them. A day
    // without its closing gives undefined here, which differs from any amount and fails the test.
    return [
      resumeJournee(donnees, debut, fin).chiffreAffaires,
      jours[rang]?.regle,
      rapport.chiffres.ventes.ttc,
      sommeDe(duJour(donnees.rapportsZ), ventesNettesZ),
      duJour(donnees.cloturesJournee)[0]?.ventes.ttc,
    ];
  });
}

/** A device that forgets the days before, whether or not a Z report keeps some of their sales, forgets no debt. */
function garderDettes(donnees: Collections, jour: Jour) {
  for (const rapportsZ of [donnees.rapportsZ, []]) {
    const toutes = { ...donnees, rapportsZ };
    expect(dettes(oublierAvant(toutes, jour))).toEqual(dettes(toutes));
  }
}

/** The entries of the month that ends with the first day, as they go to the accountant. */
function moisExporte(donnees: Collections, aujourdhui: Jour) {
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  // Called once as of each day. Only entries dated up to March 31 are kept, compared as ISO text,
  // which sorts like dates, so the second day's acts must leave the exported month unchanged.
  const livre = livreEssai(donnees, reglages, { aujourdhui, taux: tauxTva(reglages) });
  // A delivery is named otherwise once it is billed.
  return livre.flatMap(({ libelle, ...ecriture }) => (ecriture.date <= PREMIER ? ecriture : []));
}

/** Bills of which the shop has kept more, or less, than it sold. */
function additionsFausses(donnees: Collections) {
  const reprises = reprisDesVentes(donnees);
  // Payments are brought back to their main order first, so a bill paid in several parts or
  // grouped with others is examined once.
  const payees = new Set(donnees.paiements.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
  return [...payees].flatMap((commandeId) => {
    const commandes = groupeCommandes(donnees, commandeId);
    const deGroupe = <D extends { commandeId: string }>(liste: readonly D[]) =>
      liste.filter((un) => commandes.includes(un.commandeId));
    const [tickets, retours] = [deGroupe(donnees.tickets), deGroupe(donnees.retours)];
    const garde = sommeMontants(deGroupe(donnees.paiements)) - sommeMontants(retours);
    // A duplicate ticket counts for nothing, and a return only for what reprises records. With
    // 1,300 paid and ticketed, then 650 refunded, both sides come to 650 if reprises holds 650;
    // without that entry the bill would be listed with 1,300 sold against 650 kept.
    const vendu =
      sommeDe(tickets, ({ doublonDe, net }) => (doublonDe ? 0 : net)) -
      sommeDe(retours, ({ _id }) => reprises.get(_id) ?? 0);
    const enTrop = totauxCommande(donnees, commandeId).enTrop;
    return garde === vendu ? [] : [{ commandeId, vendu, garde, enTrop }];
  });
}

/** Without what went back to insurers by itself, once bills were closed that had lost some of their articles. */
function sansSurplus({ paiements, retours }: Collections, du: ReadonlyMap<string, number>) {
  // Copied because the debts handed in are the running tally itself: subtracting in place would
  // take the same refunds off again for the next device.
  const reste = new Map(du);
  // Such a return is known by a payment whose id is derived from its own. A debt of 5,000 with one
  // of 700 comes down to 4,300.
  for (const { _id, clientId = "", montant } of retours)
    if (indexerParId(paiements).has(`paiement:${cleId(_id)}`))
      reste.set(clientId, (reste.get(clientId) ?? 0) - montant);
  return reste;
}

/** Who came and isn't seen off, parties and games that nobody ended, and objects that nobody collected. */
const restes = (donnees: Collections) => [
  ...vueSejours(donnees).filter(({ statut }) => statut === "enCours"),
  ...vueRendezVous(donnees).filter(({ statut }) => statut === "encours"),
  ...evenementsSuivis(donnees, DERNIER).filter(({ statut }) => statut === "confirme"),
  ...travauxPresents(donnees),
  ...seancesJeux(donnees).filter(({ fin }) => !fin),
];

type Commerce = Awaited<ReturnType<typeof ouvrirCommerce>>;

/** What the device that is open tells of the shelves, the drawers and the accounts is what is there. */
function verifierCommerce(commerce: Commerce) {
  const donnees = commerce.lire();
  const stock = [...calculerStock(donnees).values()];
  // Articles that never moved stand in the tally at 0, so calculerStock has to list them too; the
  // order of the entries doesn't matter.
  expect(new Map(stock.map(({ article, quantite }) => [article._id, quantite]))).toEqual(commerce.rayon);
  const presents = seriesEnStock(etatNumerosSerie(donnees), "article:telephone");
  expect(new Set(presents.map(({ numero }) => numero))).toEqual(commerce.numeros);
  const tiroirs = donnees.sessions.map((session) => [session._id, bilanSession(donnees, session).attendues]);
  expect(new Map(tiroirs as [string, number][])).toEqual(commerce.tiroirs);
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  const { momo, banque } = soldesComptes(donnees, reglages, undefined);
  const { mtn, orange } = commerce.comptes;
  // The books keep one mobile balance for both operators. Fees in the tally follow the day's sum:
  // two card payments of 650 at 2.5 % cost 16, then 17, leaving 1,267 in the bank.
  expect([momo.solde, banque.solde]).toEqual([mtn + orange, commerce.comptes.banque]);
  // Whoever counts right finds nothing missing.
  const ecarts = donnees.cloturesJournee.flatMap(({ canaux }) => canaux.filter(({ ecart }) => ecart));
  expect(ecarts).toEqual([]);

  const comptes = [...comptesClients(donnees)].map(([id, { du }]) => [id, du] as const);
  expect(new Map(comptes)).toEqual(sansSurplus(donnees, commerce.du()));

  const { facturesFournisseurs, reglementsFournisseurs, mouvements } = donnees;
  const du = sommeChamp(comptesFournisseurs(donnees, DERNIER), "du");
  const avoirs = sommeDe(mouvements, ({ avoir = 0 }) => avoir);
  expect(du).toBe(sommeMontants(facturesFournisseurs) - sommeMontants(reglementsFournisseurs) - avoirs);

  // Points are spent once, and given back once.
  const promis = sommeDe(donnees.remises, ({ fidelite }) => fidelite?.points ?? 0);
  // promis adds up the points of all discounts, so it is a ceiling for each account, not its exact
  // figure. Nothing may stay reserved once the days are over.
  for (const { gagnes, utilises, reserves } of comptesFidelite(donnees).values())
    expect([gagnes >= 0, utilises >= 0 && utilises <= promis, reserves]).toEqual([true, true, 0]);

  expect(additionsFausses(donnees)).toEqual([]);
  expect(restes(donnees)).toEqual([]);
}

test.each([
  ...grainesEssai(2).flatMap((graine) =>
    (["sold", "served", "repaired"] as const).map((metier) => [graine, metier] as const),
  ),
  ...grainesEssai(1).flatMap((graine) =>
    (["treated", "invited"] as const).map((metier) => [graine, metier] as const),
  ),
  [282_338, "sold"] as const,
  [60, "shared"] as const,
  [76, "shared"] as const,
  [120, "shared"] as const,
  [180, "booked"] as const,
  [235, "booked"] as const,
  [314, "booked"] as const,
  [38, "repaired"] as const,
  [41, "repaired"] as const,
  [830_136, "repaired"] as const,
  [830_158, "repaired"] as const,
])(
  "what three devices bought, sold and paid apart comes to what the shelves, the drawers and the books hold (%i, %s)",
  async (graine, metier) => {
    const commerce = await ouvrirCommerce(graine, metier);
    await commerce.passerJournee(false);
    const mois = moisExporte(commerce.lire(), PREMIER);
    garderDettes(commerce.lire(), DERNIER);
    await commerce.passerJournee(true);
    const vues = [];
    for (const appareil of commerce.appareils) {
      await commerce.asseoir(appareil);
      const donnees = commerce.lire();
      garderDettes(donnees, DERNIER);
      verifierCommerce(commerce);
      expect(await commerce.refuses()).toEqual([]);

      expect(moisExporte(donnees, DERNIER)).toEqual(mois);
      const reglages = reglagesEtablissement(donnees.parametres[0]);
      const { livres, ecrans } = accordsComptables(donnees, reglages, {
        aujourdhui: DERNIER,
        taux: tauxTva(reglages),
      });
      expect(livres).toEqual(ecrans);

      const ventes = ventesParJour(donnees);
      for (const memes of ventes) expect(new Set(memes)).toEqual(new Set([memes[0]]));
      vues.push(ventes);
      // Tickets and returns share one numbering, so a number drawn twice, even by two devices out
      // of touch, makes the set smaller than the list.
      const numeros = [...donnees.tickets, ...donnees.retours].map(({ numero }) => numero);
      expect(new Set(numeros).size).toBe(numeros.length);
    }
    expect(vues[1]).toEqual(vues[0]);
  },
);

test.each([
  ...grainesEssai(1).flatMap((graine) =>
    (
      [
        ["sold", "asleep"],
        ["booked", "without a clock"],
        ["shared", "reached for a moment"],
      ] as const
    ).map(([metier, absence]) => [graine, metier, absence] as const),
  ),
  [287_976, "booked", "without a clock"] as const,
])(
  "devices that sell while the past arrives, one that comes back, and one whose purge is cut, do nothing that is wrong afterwards (%i, %s, %s)",
  async (graine, metier, absence) => {
    const commerce = await ouvrirCommerce(graine, metier);
    await commerce.passerJournee(false);
    await commerce.appairer("depot", 9);
    await commerce.revenir("caisse", 2, absence);
    const connues = commerce.lire();
    // The second day hasn't begun, so sales are summed up to the present moment and must already
    // match the Z reports.
    const vendu = resumeJournee(connues, `${PREMIER}T04:00:00.000Z`, horodatage()).chiffreAffaires;
    expect(sommeDe(connues.rapportsZ, ventesNettesZ)).toBe(vendu);
    await commerce.purger("terrasse");
    await commerce.passerJournee(true);
    const vues: [oubliee: boolean, dues: ReturnType<typeof dettes>][] = [];
    for (const appareil of commerce.appareils) {
      await commerce.asseoir(appareil);
      // An ISO time is compared with a bare date as text: "2027-04-01T08:00" sorts after
      // "2027-04-01", but "2027-03-31T08:00" before it. A device whose first audit dates from the
      // second day has therefore forgotten the first.
      const premier = commerce.lire().audits[0]?.creeLe ?? "";
      vues.push([premier > DERNIER, dettes(commerce.lire())]);
      // The purged device no longer holds the first day, which the tally still counts, so only its
      // debts are compared.
      if (appareil !== "terrasse") verifierCommerce(commerce);
    }
    expect(vues.map(([oubliee]) => oubliee)).toEqual(
      commerce.appareils.map((appareil) => appareil === "terrasse"),
    );
    // A set compares objects by identity, so the debts are turned into text, which also makes
    // their order count.
    expect(new Set(vues.map(([, dues]) => JSON.stringify(dues))).size).toBe(1);
  },
);
