/** For tests: what the books say, beside what the screens say of the same. */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import { creerJourDe } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { avancesClients } from "@/domain/orders/avancesClients";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { soldesComptes, tiroirsOuverts } from "@/domain/reports/tresorerie";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { valeurStock } from "@/domain/stock/valorisation";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import type { Ecriture } from "./ecriture";
import { lignesFlux } from "./flux";
import { etablirLivre } from "./livre";

interface Moment {
  aujourdhui: Jour;
  premier?: Jour;
  /** The present VAT rate in percent. */
  taux: number;
}

export function livreEssai(
  donnees: Collections,
  reglages: Parameters<typeof etablirLivre>[1],
  moment: Moment,
): readonly Ecriture[] {
  const etapes = etablirLivre(donnees, reglages, moment);
  for (;;) {
    const { done, value } = etapes.next();
    if (done) return value.ecritures;
  }
}

/** What some accounts are owed together, or owe when `sens` is -1. */
const solde = (ecritures: readonly Ecriture[], comptes: readonly string[], sens = 1) =>
  sommeDe(ecritures, ({ lignes }) =>
    sommeDe(lignes, ({ compte, debit, credit }) => (comptes.includes(compte) ? sens * (debit - credit) : 0)),
  );

/** By account or third party, as the books have it and as the screens show it. */
export function accordsComptables(donnees: Collections, reglages: Reglages, moment: Moment) {
  const { aujourdhui, premier, taux } = moment;
  const ecritures = livreEssai(donnees, reglages, moment);
  const { momo, banque } = soldesComptes(donnees, reglages, premier);
  const tiers = new Map<string, number>();
  for (const { lignes } of ecritures)
    for (const { compte, tiers: id, debit, credit } of lignes)
      if (compte === "411" && id) tiers.set(id, (tiers.get(id) ?? 0) + debit - credit);
  const comptes = [...comptesClients(donnees)].map(([id, { du }]) => [id, du] as const);
  const debut = premier ?? decalerJour(aujourdhui, -60);
  const { totaux } = activitePeriode(
    donnees,
    { du: debut, au: aujourdhui, premier, maintenant: 0, taux },
    reglages,
  );
  const flux = lignesFlux(donnees, {
    du: debut,
    au: aujourdhui,
    premier,
    tresorerie: reglages.tresorerie,
    jourDe: creerJourDe(reglages),
  });
  // What was declared, or stood there before, didn't move.
  const passages = ecritures.filter(({ journal, lignes }) => journal !== "AN" || lignes[0]?.compte === "571");
  const livres = {
    clients: new Map([...tiers].filter(([, du]) => du)),
    fournisseurs: solde(ecritures, ["401"], -1),
    avances: solde(ecritures, ["4191"], -1),
    stock: solde(ecritures, ["311"]),
    banque: solde(ecritures, ["521"]),
    momo: solde(ecritures, ["552"]),
    caisse: solde(ecritures, ["571"]),
    ventes: solde(ecritures, ["701", "706"], -1),
    passages: solde(passages, ["521", "552", "571"]),
    desequilibrees: ecritures.filter(
      ({ lignes }) => sommeChamp(lignes, "debit") !== sommeChamp(lignes, "credit"),
    ),
  };
  const ecrans: typeof livres = {
    clients: new Map(comptes.filter(([, du]) => du)),
    fournisseurs: sommeChamp(comptesFournisseurs(donnees, aujourdhui), "du"),
    avances: avancesClients(donnees),
    stock: valeurStock(calculerStock(donnees)),
    banque: banque.solde,
    momo: momo.solde,
    caisse: tiroirsOuverts(donnees).especes + especesHorsTiroirs(donnees).solde,
    ventes: totaux.ht,
    passages: sommeChamp(flux, "montant"),
    desequilibrees: [],
  };
  return { livres, ecrans };
}
