/** For tests: what the books say, beside what the screens say of the same. */

import type { Collections } from "@/core/data/documents/collections";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeIso } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { avancesClients } from "@/domain/orders/compteAddition";
import { duTotal } from "@/domain/payments/dettes";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { tiroirsOuverts } from "@/domain/reports/tresorerie";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { valeurStock } from "@/domain/stock/valorisation";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import { soldesComptes } from "@/domain/till/soldes";
import { balanceParTiers } from "./balance";
import type { Compte } from "./comptes";
import { type Ecriture, soldeEcritures } from "./ecriture";
import { lignesFlux } from "./flux";
import { etablirLivre } from "./livre";
import { engagements } from "./synthese";

/**
 * Taken from the signature of etablirLivre, so the two can't drift apart.
 */
type Moment = Parameters<typeof etablirLivre>[2];

/**
 * Runs etablirLivre through to its end and gives the entries of the finished book.
 */
export function livreEssai(
  donnees: Collections,
  reglages: Parameters<typeof etablirLivre>[1],
  moment: Moment,
): readonly Ecriture[] {
  const etapes = etablirLivre(donnees, reglages, moment);
  // The book is the generator's return value, which a for...of loop would throw away. The values
  // yielded on the way are ignored.
  for (;;) {
    const { done, value } = etapes.next();
    if (done) return value.ecritures;
  }
}

const possede = (ecritures: readonly Ecriture[], ...comptes: Compte[]) =>
  sommeDe(comptes, (compte) => soldeEcritures(ecritures, compte));
/**
 * Turns the sign round, so that what is owed compares as a positive amount. Subtracting from 0
 * gives 0 for an empty balance, where a unary minus would give -0, which Object.is tells from 0.
 */
const doit = (ecritures: readonly Ecriture[], ...comptes: Compte[]) => 0 - possede(ecritures, ...comptes);

/** By account or third party, as the books have it and as the screens show it. */
export function accordsComptables(donnees: Collections, reglages: Reglages, moment: Moment) {
  const { aujourdhui, premier, taux } = moment;
  const gardeDepuis = premier && debutJourneeIso(premier, reglages);
  const ecritures = livreEssai(donnees, reglages, moment);
  const { momo, banque } = soldesComptes(donnees, reglages, premier);
  // Balance of each client on account 411, debits less credits: 5000 charged and 2000 paid leave
  // 3000. Lines that name no third party are passed over.
  const tiers = new Map<string, number>();
  for (const { lignes } of ecritures)
    for (const { compte, tiers: id, debit, credit } of lignes)
      if (compte === "411" && id) tiers.set(id, (tiers.get(id) ?? 0) + debit - credit);
  const comptes = [...comptesClients(donnees)].map(([id, { du }]) => [id, du] as const);
  // Without a first day, the period starts sixty days before today. The activity, the flows and
  // the balance by third party all use this same start.
  const debut = premier ?? decalerJour(aujourdhui, -60);
  const { totaux } = activitePeriode(
    donnees,
    { du: debut, au: aujourdhui, premier, maintenant: 0, taux },
    reglages,
  );
  const flux = lignesFlux(donnees, { du: debut, au: aujourdhui, premier }, reglages);
  // What was declared, or stood there before, didn't move.
  const passages = ecritures.filter(({ journal, lignes }) => journal !== "AN" || lignes[0]?.compte === "571");
  // What the books say. Clients at zero are dropped here and in ecrans, so a settled account can't
  // make the maps differ. The supplier debt is picked out by its translated label, so it depends
  // on engagements using the same wording.
  const livres = {
    clients: new Map([...tiers].filter(([, du]) => du)),
    fournisseurs: doit(ecritures, "401"),
    duFournisseurs: sommeDe(
      engagements(balanceParTiers(ecritures, { du: debut, au: aujourdhui, exercice: debut })),
      ({ libelle, montant }) => (libelle === traduire("Dû aux fournisseurs") ? -montant : 0),
    ),
    avances: doit(ecritures, "4191"),
    stock: possede(ecritures, "311"),
    banque: possede(ecritures, "521"),
    momo: possede(ecritures, "552"),
    caisse: possede(ecritures, "571"),
    ventes: doit(ecritures, "701", "706"),
    passages: possede(passages, "521", "552", "571"),
    desequilibrees: ecritures.filter(
      ({ lignes }) => sommeChamp(lignes, "debit") !== sommeChamp(lignes, "credit"),
    ),
  };
  // The same figures from the functions behind the screens. Typed as livres, so a figure added on
  // one side must be added on the other. Cash adds open drawers to what is held outside them,
  // since account 571 is read as a whole. The empty desequilibrees makes an entry whose debits and
  // credits differ show up as a disagreement.
  const ecrans: typeof livres = {
    clients: new Map(comptes.filter(([, du]) => du)),
    fournisseurs: sommeChamp(comptesFournisseurs(donnees, aujourdhui), "du"),
    duFournisseurs: duTotal(comptesFournisseurs(donnees, aujourdhui)),
    avances: avancesClients(donnees),
    stock: valeurStock(calculerStock(donnees), gardeDepuis),
    banque: banque.solde,
    momo: momo.solde,
    caisse: tiroirsOuverts(donnees).especes + especesHorsTiroirs(donnees).solde,
    ventes: totaux.ht,
    passages: sommeChamp(flux, "montant"),
    desequilibrees: [],
  };
  // Nothing is compared here: the caller sets the two side by side, key by key.
  return { livres, ecrans };
}
