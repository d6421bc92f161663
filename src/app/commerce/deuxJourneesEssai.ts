/*
 * Turns a list of seed and trade pairs into tests, each living two days on three devices out of
 * touch and then questioning every device in turn. essayerDeuxJournees registers its cases as soon
 * as it is called, so a test file calls it at its top level. The first day's ledger is kept as a
 * reference; after the second, each device must agree with the shared tally, with its own reports
 * and with that ledger.
 */
import { expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeDe } from "@/core/data/listes";
import { decalerJour, listeJours } from "@/core/settings/jours";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables, livreEssai } from "@/domain/accounting/accordsEssai";
import { avancesClients } from "@/domain/orders/compteAddition";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { ventesNettesZ } from "@/domain/till/rapportZ";
import type { MetierEssai } from "./journeesEssai";
import { dettes, oublierAvant } from "./oubliEssai";
import { DERNIER, ouvrirCommerce, PREMIER, verifierCommerce } from "./verificationEssai";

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
    const [debut, fin] = [jour, decalerJour(jour)].map((un) => `${un}T04:00:00.000Z`) as [string, string];
    const duJour = <D extends { jour: string }>(liste: readonly D[]) =>
      liste.filter((un) => un.jour === jour);
    const rapport = rapportClotureJour(donnees, debut, fin, reglages);
    // Days are matched by position, so activitePeriode has to return one entry per day from
    // PREMIER on; a missing one gives undefined and fails here.
    expect(rapport.ventes.net).toBe(jours[rang]?.ventes);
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
    // A shallow copy, so that emptying the Z reports here leaves the device's documents whole for
    // the checks that follow.
    const toutes = { ...donnees, rapportsZ };
    expect(dettes(oublierAvant(toutes, jour))).toEqual(dettes(toutes));
  }
}

/** The entries of the month that ends with the first day, as they go to the accountant. */
function moisExporte(donnees: Collections, aujourdhui: Jour) {
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  // The label is left out and entries after PREMIER vanish through flatMap, so what remains can be
  // compared between the two days.
  const livre = livreEssai(donnees, reglages, { aujourdhui, taux: tauxTva(reglages) });
  // A delivery is named otherwise once it is billed.
  return livre.flatMap(({ libelle, ...ecriture }) => (ecriture.date <= PREMIER ? ecriture : []));
}

/** Two days that the three devices of a house live apart, by the seed of their chances and what the house does. */
export const essayerDeuxJournees = (cas: readonly (readonly [graine: number, metier: MetierEssai])[]) =>
  test.each(cas)(
    "what three devices bought, sold and paid apart comes to what the shelves, the drawers and the books hold (%i, %s)",
    async (graine, metier) => {
      const commerce = await ouvrirCommerce(graine, metier);
      await commerce.passerJournee(false);
      // Read before the second day, which may add entries but not alter those of the month that
      // has ended.
      const mois = moisExporte(commerce.lire(), PREMIER);
      garderDettes(commerce.lire(), DERNIER);
      await commerce.passerJournee(true);
      const vues = [];
      for (const appareil of commerce.appareils) {
        // lire tells of the seated device only, so the documents are read again after each change
        // of seat.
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
        // A set of five equal figures has one member: 1,300 five times passes, while a single
        // 1,299 leaves two and fails.
        for (const memes of ventes) expect(new Set(memes)).toEqual(new Set([memes[0]]));
        vues.push(ventes);
        const numeros = [...donnees.tickets, ...donnees.retours].map(({ numero }) => numero);
        expect(new Set(numeros).size).toBe(numeros.length);
      }
      // The first two devices seated must tell the same sales for both days, figure by figure.
      expect(vues[1]).toEqual(vues[0]);
    },
  );
