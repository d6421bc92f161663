/** For tests of days by chance: opens a business, and compares what its devices tell with what is there. */

import { IDBFactory } from "fake-indexeddb";
import { afterEach, expect, vi } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import { indexerParId, sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueRendezVous } from "@/domain/bookings/rendezVous";
import { vueSejours } from "@/domain/bookings/sejours";
import { comptesClients } from "@/domain/customers/comptesClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { commandePrincipale, groupeCommandes } from "@/domain/orders/commandes";
import { reprisDesVentes } from "@/domain/orders/compteAddition";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie, seriesEnStock } from "@/domain/stock/series";
import { bilanSession } from "@/domain/till/bilanSession";
import { soldesComptes } from "@/domain/till/soldes";
import { seancesJeux } from "@/domain/workshop/jeux";
import { travauxPresents } from "@/domain/workshop/travaux";
import type { MetierEssai } from "./journeesEssai";

/** A month ends between them. */
export const [PREMIER, DERNIER] = ["2027-03-31", "2027-04-01"] as const;

// A try that is given up goes on, and would write into the databases of the next one.
vi.setConfig({ testTimeout: 600_000 });

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** On an application that has just started: a second try tells the same days as the first. */
export async function ouvrirCommerce(graine: number, metier: MetierEssai) {
  localStorage.clear();
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.resetModules();
  const journees = await import("./journeesEssai");
  return journees.ouvrirCommerce(graine, metier);
}

/** Bills of which the shop has kept more, or less, than it sold. */
function additionsFausses(donnees: Collections) {
  const reprises = reprisDesVentes(donnees);
  const payees = new Set(donnees.paiements.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
  return [...payees].flatMap((commandeId) => {
    const commandes = groupeCommandes(donnees, commandeId);
    const deGroupe = <D extends { commandeId: string }>(liste: readonly D[]) =>
      liste.filter((un) => commandes.includes(un.commandeId));
    const [tickets, retours] = [deGroupe(donnees.tickets), deGroupe(donnees.retours)];
    const garde = sommeMontants(deGroupe(donnees.paiements)) - sommeMontants(retours);
    const vendu =
      sommeDe(tickets, ({ doublonDe, net }) => (doublonDe ? 0 : net)) -
      sommeDe(retours, ({ _id }) => reprises.get(_id) ?? 0);
    const enTrop = totauxCommande(donnees, commandeId).enTrop;
    return garde === vendu ? [] : [{ commandeId, vendu, garde, enTrop }];
  });
}

/** Without what went back to insurers by itself, once bills were closed that had lost some of their articles. */
function sansSurplus({ paiements, retours }: Collections, du: ReadonlyMap<string, number>) {
  const reste = new Map(du);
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
export function verifierCommerce(commerce: Commerce) {
  const donnees = commerce.lire();
  const stock = [...calculerStock(donnees).values()];
  expect(new Map(stock.map(({ article, quantite }) => [article._id, quantite]))).toEqual(commerce.rayon);
  const presents = seriesEnStock(etatNumerosSerie(donnees), "article:telephone");
  expect(new Set(presents.map(({ numero }) => numero))).toEqual(commerce.numeros);
  const tiroirs = donnees.sessions.map((session) => [session._id, bilanSession(donnees, session).attendues]);
  expect(new Map(tiroirs as [string, number][])).toEqual(commerce.tiroirs);
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  const { momo, banque } = soldesComptes(donnees, reglages, undefined);
  const { mtn, orange } = commerce.comptes;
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
  for (const { gagnes, utilises, reserves } of comptesFidelite(donnees).values())
    expect([gagnes >= 0, utilises >= 0 && utilises <= promis, reserves]).toEqual([true, true, 0]);

  expect(additionsFausses(donnees)).toEqual([]);
  expect(restes(donnees)).toEqual([]);
}
