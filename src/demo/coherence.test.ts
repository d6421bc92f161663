/*
 * Installs the demonstration of each trade at a fixed instant and checks its records through the
 * same domain calculations that the application offers. The records are built once per trade and
 * shared by that trade's tests, which read them without changing them. Many checks rebuild the
 * lists as of an earlier instant, because a story can end well and still pass through an
 * impossible state on the way. The last test installs a few trades at other dates and compares
 * what happened before the day of installation.
 */
import "@/core/data/navigateurEssai";
import { describe, expect, it } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import type { DocumentBase } from "@/core/data/documents/commun";
import { grouper, indexerParId, sommeDe, sommeMontants } from "@/core/data/listes";
import { JOUR_MS } from "@/core/settings/jours";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { codesDuProduit, ean13Valide } from "@/domain/catalogue/codesBarres";
import { medicamentsListes, medicamentsNonInscrits } from "@/domain/catalogue/medicaments";
import { comptesClients } from "@/domain/customers/comptesClients";
import { listeDevis } from "@/domain/documents/devis";
import { groupeCommandes } from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { apercuAchats } from "@/domain/purchasing/apercuAchats";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { receptionAvecEcarts, registreReceptions } from "@/domain/purchasing/receptions";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { dureeCreneau } from "@/domain/staff/plannings";
import { heuresTravaillees, periodesPresence, presencesParJour } from "@/domain/staff/presences";
import { retardsEmploye } from "@/domain/staff/retards";
import { fluxStockPeriode } from "@/domain/stock/fluxStock";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie } from "@/domain/stock/series";
import { bilanSession, fermetureDe } from "@/domain/till/bilanSession";
import { chiffresJournee, lignesCloture, verifierCloture } from "@/domain/till/clotureJournee";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import { soldesComptes } from "@/domain/till/soldes";
import type { DonneesDemo } from "./fonderDemo";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

const CODE = { sel: "00", pinHash: "00" };
const APRES_MIDI = Date.parse("2027-03-10T15:40:00Z");

const AUJOURDHUI = "2027-03-10";

/**
 * The restaurant has its own installer; all other trades share one that takes the trade's id. The
 * instant is a parameter so that the last test can move it.
 */
const installer = (secteur: string, maintenant = APRES_MIDI): DonneesDemo =>
  secteur === "restauration"
    ? installerDemoRestaurant(maintenant, CODE)
    : installerDemoSecteur(secteur, maintenant, CODE);

describe.each(SECTEURS.map(({ id }) => id))("the demonstration of %s", (secteur) => {
  const { catalogue, operations } = installer(secteur);
  const documents = [...catalogue.documents, ...catalogue.equipe, ...operations];
  const donnees = listesDe(documents);
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  const moyens = moyensPaiement(donnees.parametres[0]?.tresorerie);
  // Sessions are expected from oldest to newest. Reversed, the first is today's, still open, and
  // the rest are the past ones, latest first.
  const [duJour, ...passees] = [...donnees.sessions].reverse();

  it("holds no document twice, none of the future, and none that names a missing record", () => {
    // A set drops duplicates, so an id used twice makes it smaller than the list.
    const ids = new Set(documents.map(({ _id }) => _id));
    expect(ids.size).toBe(documents.length);
    expect(documents.filter(({ creeLe }) => Date.parse(creeLe) > APRES_MIDI)).toEqual([]);
    // Whatever reads like the id of a catalogue record or of a person is one of theirs.
    const cites = JSON.stringify(documents).match(
      /"(?:article|categorie|produit|fournisseur|utilisateur|ressource|table|client|employe):[^" ]+"/g,
    );
    // The slice strips the JSON quotes that the pattern takes in. Text with a space after the
    // prefix does not match, so an ordinary sentence is not mistaken for an id. With no match at
    // all the set is built from null and is empty.
    expect([...new Set(cites)].map((id) => id.slice(1, -1)).filter((id) => !ids.has(id))).toEqual([]);
    const codes = donnees.produits.flatMap(codesDuProduit);
    expect(new Set(codes).size).toBe(codes.length);
    // The check digit is tested on codes of 13 characters; shorter or longer ones need only be
    // unique.
    expect(codes.filter((code) => code.length === 13 && !ean13Valide(code))).toEqual([]);
  });

  it("has every closed bill paid to the franc, with a ticket that says the same", () => {
    const tickets = indexerParId(donnees.tickets);
    expect(donnees.tickets.length).toBeGreaterThan(40);
    for (const { commandeId } of donnees.clotures) {
      const { net, paye, remise } = totauxCommande(donnees, commandeId);
      const ticket = tickets.get(`ticket:${commandeId}`);
      expect(ticket).toMatchObject({ net, remise, commandes: groupeCommandes(donnees, commandeId) });
      // The bill's id stands on both sides so that a failure names the bill. The amount paid and
      // the sum of the ticket's payments must both equal the net; a missing ticket already fails
      // the match above.
      expect([commandeId, paye, sommeMontants(ticket?.paiements ?? [])]).toEqual([commandeId, net, net]);
    }
    const numeros = donnees.tickets.map(({ numero }) => numero);
    // The numbers must follow the order of the list without a gap, from DEMO-000001 for index 0.
    expect(numeros).toEqual(numeros.map((_, i) => `DEMO-${String(i + 1).padStart(6, "0")}`));
  });

  it("closes the till of each past day with its count, and lets nobody take out more than it holds", () => {
    expect(passees).toHaveLength(14);
    expect(fermetureDe(donnees, duJour?._id ?? "")).toBeUndefined();
    for (const session of passees) {
      // A session without a count gets NaN, and since NaN is not less than or equal to anything,
      // the next check fails instead of passing over it.
      const { attendues, comptees = Number.NaN, fermeture } = bilanSession(donnees, session);
      expect(Math.abs(comptees - attendues)).toBeLessThanOrEqual(10_000);
      // What was counted for each operator must equal the Mobile Money taken in that session, both
      // on sales and on settled tabs. A payment that names no operator belongs to the channel
      // "momo".
      for (const [canal, recu] of Object.entries(fermeture?.momo ?? {}))
        expect(recu).toBe(
          sommeMontants(
            [...donnees.paiements, ...donnees.reglements].filter(
              ({ sessionId, operateur, mode }) =>
                sessionId === session._id && mode === "momo" && (operateur ?? "momo") === canal,
            ),
          ),
        );
    }
    // Each withdrawal is checked on the lists as of its own instant. Looking at the end of the day
    // would miss a till that went below zero at noon and was filled again by later sales.
    for (const { sens, creeLe, sessionId } of donnees.mouvementsCaisse) {
      const session = indexerParId(donnees.sessions).get(sessionId);
      if (sens === "sortie" && session)
        expect(bilanSession(listesDe(operations, creeLe), session).attendues).toBeGreaterThanOrEqual(0);
    }
  });

  it("counts each payment in one Z report, and leaves only yesterday to close on the figures of its till", () => {
    // An id that stood in two reports would shrink the set. The next check covers the opposite
    // case, a past payment that no report includes; today's session is left out because it has no
    // report yet.
    const comptes = donnees.rapportsZ.flatMap(({ inclus }) => inclus);
    expect(new Set(comptes).size).toBe(comptes.length);
    const passes = donnees.paiements.filter(({ sessionId }) => sessionId !== duJour?._id);
    expect(passes.filter(({ _id }) => !comptes.includes(_id))).toEqual([]);
    const rendu = sommeMontants(donnees.retours.filter(({ _id }) => comptes.includes(_id)));
    // The running total of the last report is all past payments less the refunds that the reports
    // include, so it also proves that the total was carried from day to day.
    expect(donnees.rapportsZ.at(-1)).toMatchObject({ numero: 14, cumul: sommeMontants(passes) - rendu });

    // From 24 February to 9 March is fourteen days, five in February and nine in March, which
    // matches the fourteen reports compared below day by day.
    const { jours, totaux } = activitePeriode(
      donnees,
      {
        du: "2027-02-24",
        au: "2027-03-09",
        premier: undefined,
        maintenant: APRES_MIDI,
        taux: reglages.fiscalite.tva ? reglages.fiscalite.taux : 0,
      },
      reglages,
    );
    expect(jours.map(({ regle }) => regle)).toEqual(
      donnees.rapportsZ.map(({ ventes, retours }) => ventes.ttc - (retours?.montant ?? 0)),
    );
    // The worst of these trades earn 20 francs out of 100, and each sells every day.
    expect(totaux.benefice / totaux.ht).toBeGreaterThan(0.18);
    expect(jours.filter(({ ventes }) => ventes <= 0)).toEqual([]);

    // Dropping the last day leaves thirteen closings for fourteen reports: yesterday has its
    // report but is not closed.
    expect(donnees.cloturesJournee.map(({ jour }) => jour)).toEqual(
      jours.slice(0, -1).map(({ jour }) => jour),
    );
    const etats = calculerStock(donnees);
    for (const { fin, canaux, stock } of donnees.cloturesJournee) {
      // A closing keeps its end, so its start is taken one day back: an end at 2027-03-09T05:00Z
      // gives a start at 2027-03-08T05:00Z.
      const debut = new Date(Date.parse(fin as string) - JOUR_MS).toISOString();
      const chiffres = chiffresJournee(donnees, debut, fin as string, moyens);
      expect(chiffres.sessions).toHaveLength(1);
      // The demonstration valued this flow with an empty map of stock states. Equal values with
      // the full states show that the shortcut changes no figure.
      expect(stock).toEqual(fluxStockPeriode(donnees, { debut, fin: fin as string }, etats).valeurs);
      expect(verifierCloture(chiffres, canaux)).toBeNull();
      // Reasons are left out of the comparison, since the lines are recalculated here without any.
      expect(canaux.map(({ canal, attendu, recu }) => [canal, attendu, recu])).toEqual(
        lignesCloture(chiffres, {}, {}).map(({ canal, attendu, recu }) => [canal, attendu, recu]),
      );
    }
  });

  it("never sold what it did not have", () => {
    // Fifteen looks at the stock, from fourteen days ago to today, each at the same hour. A
    // shortage made good by a later delivery would not show in today's stock alone.
    for (let jour = 14; jour >= 0; jour--) {
      const soir = new Date(APRES_MIDI - jour * JOUR_MS).toISOString();
      const manquants = [...calculerStock(listesDe(documents, soir)).values()].filter((e) => e.quantite < 0);
      expect(manquants.map(({ article, quantite }) => [soir, article.nom, quantite])).toEqual([]);
    }
    const etats = [...calculerStock(donnees).values()];
    // Some articles must call for attention, or the stock alerts would have nothing to show, but
    // more than half must be fine.
    expect(etats.some(({ statut }) => statut !== "ok")).toBe(true);
    expect(etats.filter(({ statut }) => statut === "ok").length).toBeGreaterThan(etats.length / 2);
    // Dates in ISO form compare correctly as text. A lot without an expiry date becomes an empty
    // string, which sorts before any date and fails. Expiry on the very day of the line fails too.
    for (const { lots = [], creeLe } of donnees.lignes)
      for (const { peremption = "" } of lots) expect(peremption > creeLe.slice(0, 10)).toBe(true);
    // A serial number must enter by a reception before anything else happens to it. An empty
    // history gives undefined and fails.
    for (const { historique, numero } of etatNumerosSerie(donnees).values())
      expect([numero, historique[0]?.quoi]).toEqual([numero, "reception"]);
  });

  it("bought what it received, owes what was billed, and leaves something to do at each step", () => {
    const receptions = registreReceptions(donnees, AUJOURDHUI).filter(({ fournisseur }) => fournisseur);
    // A pharmacy also received a box that its maker calls back.
    expect(receptions.filter(({ bon }) => !bon).length).toBeLessThanOrEqual(donnees.rappelsLots.length);
    expect(receptions.filter(receptionAvecEcarts)).toHaveLength(1);
    expect(receptions.filter(({ livraison }) => livraison === "partielle")).toHaveLength(1);
    // Comparing with a list of one value checks two things at once: there is exactly one return,
    // and its credit is at least 1,000.
    expect(retoursFournisseurs(donnees).map(({ avoir }) => avoir >= 1_000)).toEqual([true]);
    const { retards, envoyes, aPayer, echues } = apercuAchats(donnees, AUJOURDHUI, reglages.fuseau);
    expect([retards.length, envoyes.length, echues.length]).toEqual([1, 2, 0]);
    expect(aPayer).toBeGreaterThan(0);
    for (const { du, fournisseur } of comptesFournisseurs(donnees, AUJOURDHUI))
      expect(du, fournisseur).toBeGreaterThanOrEqual(0);
    // Only the index is used, as a number of days back from 0 to 13, so the balances are checked
    // today and on the thirteen days before. Mobile Money and the bank may reach zero but not go
    // below it.
    for (const [jour] of passees.entries()) {
      const soir = listesDe(documents, new Date(APRES_MIDI - jour * JOUR_MS).toISOString());
      const { momo, banque } = soldesComptes(soir, reglages, undefined);
      expect(Math.min(momo.solde, banque.solde)).toBeGreaterThanOrEqual(0);
    }
    // The owner brought the first float; all others came out of a safe that held them.
    expect([...especesHorsTiroirs(donnees).apports.keys()]).toEqual([donnees.sessions[0]]);

    const devis = listeDevis(donnees, AUJOURDHUI, reglages.fuseau);
    // One quote in each status, in the order the list gives them, so a change in sorting fails
    // here as well.
    expect(devis.map(({ statut }) => statut)).toEqual(["brouillon", "accepte", "vendu", "refuse", "envoye"]);
    const demandes = etatsDemandesAchat(donnees).map(({ statut }) => statut);
    // Sets ignore order and repeats: each of the four statuses must occur, and no other.
    expect(new Set(demandes)).toEqual(new Set(["attente", "commandee", "payee", "rejetee"]));
    // The end "9999" sorts after any ISO date of our time, which leaves the period open. It starts
    // at 05:00 UTC, 06:00 in Douala, where the demonstration's day begins.
    const points = pointsVigilance(
      donnees,
      { debut: "2027-03-10T05:00:00.000Z", fin: "9999" },
      reglages.monnaie,
    );
    expect(pointsAControler(points)).toHaveLength(1);
  });

  it("has a team that works plausible weeks, as planned", () => {
    // Adds up each person's slots within one planning and turns minutes into hours, so 2,400
    // minutes make a week of 40 hours. A person counts once per planning, not once overall.
    const semaines = donnees.plannings.flatMap(({ creneaux }) =>
      [...grouper(creneaux, ({ employeId }) => employeId).values()].map(
        (siens) => sommeDe(siens, dureeCreneau) / 60,
      ),
    );
    expect(Math.max(...semaines)).toBeLessThanOrEqual(45);
    expect(semaines.filter((heures) => heures === 40).length).toBeGreaterThan(semaines.length / 2);
    // People whose pay is zero or absent are left out of the attendance checks.
    const equipe = [...fichesEmployes(donnees).values()].filter(({ salaire }) => salaire.montant);
    const periode = { du: "2027-02-24", au: AUJOURDHUI } as const;
    const bilans = equipe.map(({ id }) => {
      const periodes = periodesPresence(donnees, id, periode, reglages.fuseau);
      const { parJour, departsManquants } = heuresTravaillees(periodes, new Date(APRES_MIDI).toISOString());
      // The id is there to name the person in a failure. Nobody may have a missing departure, and
      // the longest day must stay under the limit.
      expect([id, departsManquants, Math.max(...parJour.values()) < 600]).toEqual([id, [], true]);
      const regle = { tolerance: 10, fuseau: reglages.fuseau };
      return retardsEmploye(donnees, { employeId: id, periode, presences: presencesParJour(periodes) }, regle)
        .length;
    });
    // The sum runs over the whole team for the whole period, not per person; lateness is judged
    // with the tolerance set above.
    expect(sommeDe(bilans, (retards) => retards)).toBeLessThanOrEqual(3);
  });

  it("keeps tabs within their limit unless somebody approved, and registers prescriptions", () => {
    // A client with even one approved payment is exempt from the limit check below.
    const approuves = new Set(
      donnees.paiements.filter(({ valideParId }) => valideParId).map(({ clientId }) => clientId),
    );
    // Settlements that carry a nature mark clients who may have paid ahead, so their balance may
    // fall below zero. Plain settlements add nothing to the set.
    const avances = new Set(donnees.reglements.flatMap(({ nature, clientId }) => (nature ? clientId : [])));
    for (const { client, du } of comptesClients(donnees).values()) {
      // Insurers are exempt from the limit, as are clients with an approved payment. A debt equal
      // to the limit still passes.
      if (!client.assureur && !approuves.has(client._id)) expect(du).toBeLessThanOrEqual(client.plafond);
      if (!avances.has(client._id)) expect(du, client.nom).toBeGreaterThanOrEqual(0);
    }
    for (const { commandeId } of donnees.tickets) {
      const lignes = donnees.lignes.filter((ligne) => ligne.commandeId === commandeId);
      const inscrites = donnees.ordonnances.filter((une) => une.commandeId === commandeId);
      expect(medicamentsNonInscrits(medicamentsListes(lignes, donnees.produits), inscrites)).toEqual([]);
    }
  });
});

it("tells the same fourteen days whatever the day and the hour of the installation", () => {
  const histoire = (secteur: string, maintenant: string) => {
    const instant = Date.parse(maintenant);
    // Times are measured from midnight UTC of the installation day, which makes installations on
    // different dates comparable: 11:00 the day before is always minus 13 hours.
    const minuit = Math.floor(instant / JOUR_MS) * JOUR_MS;
    const { operations } = installer(secteur, instant);
    expect(operations.filter(({ creeLe }) => Date.parse(creeLe) > instant)).toEqual([]);
    return operations.flatMap((document) => {
      const { type, creeLe, montant, nom } = document as DocumentBase & { montant?: number; nom?: string };
      const le = Date.parse(creeLe) - minuit;
      // Events of the day itself are dropped, because how many there are depends on the hour of
      // installation. Of the rest, four kinds that carry names or amounts are compared.
      return ["ligne", "paiement", "reglement", "mouvement_caisse"].includes(type) && le < 0
        ? [[type, le, nom, montant]]
        : [];
    });
  };
  for (const secteur of ["restauration", "commerce", "auto"]) {
    const premiere = histoire(secteur, "2027-03-10T15:40:00Z");
    // Without this floor, two empty stories would count as equal.
    expect(premiere.length).toBeGreaterThan(300);
    expect(histoire(secteur, "2027-03-13T09:05:00Z")).toEqual(premiere);
    // A leap day, half an hour before midnight UTC, is the harshest of the three instants for date
    // arithmetic.
    expect(histoire(secteur, "2028-02-29T23:30:00Z")).toEqual(premiere);
  }
});
