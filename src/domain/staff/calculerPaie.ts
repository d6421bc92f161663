import type { Jour, Mois } from "@/core/data/documents/formes";
import type {
  Absence,
  FicheEmploye,
  LibelleMontant,
  LibellesPaie,
  LignePaie,
  ReglagesPaie,
} from "@/core/data/documents/personnel";
import { identiques } from "@/core/data/identiques";
import { sommeDe, sommeMontants } from "@/core/data/listes";
import {
  decalerJour,
  finDeMois,
  joursOuvres,
  listeJours,
  moisEntier,
  type Periode,
} from "@/core/settings/jours";
import { bilanPresences } from "./bilanPresences";
import { arrondiPaie, chargesPatronales, cotisations } from "./cotisations";
import { type SalaireDepuis, salaireDuJour } from "./donneesPersonnel";
import { joursCommuns } from "./employes";
import { cumulerPaliers, heuresSupplementaires, parSemaine } from "./heuresSup";
import { JOURS_PAYES_PAR_MOIS, reglesRetards } from "./reglagesPaie";
import { estJustifie, type RetardJour } from "./retards";

/** What the manager types for a month. */
export interface ElementsPaie {
  primes: readonly LibelleMontant[];
  retenues: readonly LibelleMontant[];
  /** Days worked, in place of those that were clocked. */
  jours?: number;
  /** In place of what the settings say of lateness. */
  retenirRetards?: boolean;
}

export interface DonneesPaie {
  fiche: Omit<FicheEmploye, "salaire"> & { id: string };
  /** The person's, oldest first: a raise pays from its own day on. */
  salaires: readonly SalaireDepuis[];
  /** `YYYY-MM`. */
  mois: Mois;
  elements: ElementsPaie;
  reglages: ReglagesPaie;
  libelles: LibellesPaie;
  /** The person's own. */
  absences: readonly Absence[];
  /** Of the month. */
  retards: readonly RetardJour[];
  /** Minutes by day of the month. */
  heures: ReadonlyMap<Jour, number>;
  /** The same from the Monday of the week that holds the 1st. */
  heuresAvant: ReadonlyMap<Jour, number>;
  /** What is still due of each advance, oldest first. */
  avances: readonly { id: string; montant: number }[];
}

const HEURES_PAR_JOUR = 8;
const JOURS_OUVRES_SEMAINE = 6;

/** The days of a month that a person is under contract. */
const periodePayee = ({ contrat, sortie }: DonneesPaie["fiche"], mois: Mois): Periode =>
  joursCommuns({ du: contrat.debut, au: sortie?.date ?? finDeMois(mois) }, moisEntier(mois));

const estOuvre = (jour: Jour): boolean => joursOuvres(jour, jour) > 0;

/** Working days of a period that paid or unpaid absences cover, each once. */
function joursCouverts(absences: readonly Absence[], payees: boolean, periode: Periode): Set<Jour> {
  const jours = absences.flatMap((absence) => {
    const { du, au } = joursCommuns(absence, periode);
    return absence.payee === payees ? listeJours(du, au) : [];
  });
  return new Set(jours.filter(estOuvre));
}

const tauxHoraire = ({ montant, periode }: SalaireDepuis, { dureeLegale }: ReglagesPaie): number => {
  if (periode === "heure") return montant;
  if (periode === "jour") return montant / HEURES_PAR_JOUR;
  return montant / ((dureeLegale * 52) / 12);
};

/** The salaries of some days, for those that are paid by the month, the day or the hour. */
function sommeSalaires(
  salaires: readonly SalaireDepuis[],
  periode: SalaireDepuis["periode"],
  jours: readonly Jour[],
  mesure: (jour: Jour) => number = () => 1,
): number {
  return sommeDe(jours, (jour) => {
    const salaire = salaireDuJour(salaires, jour);
    return salaire.periode === periode ? salaire.montant * mesure(jour) : 0;
  });
}

/** People by the day and by the hour are paid for what they clocked and for their paid leave. */
function salaireDeBase(
  { mois, salaires, elements, heures, reglages, absences }: DonneesPaie,
  payee: Periode,
) {
  const sousContrat = listeJours(payee.du, payee.au);
  const conges = [...joursCouverts(absences, true, payee)].filter((jour) => !heures.has(jour));
  const pointes = [...heures.keys()];
  const minutesConge = (reglages.dureeLegale * 60) / JOURS_OUVRES_SEMAINE;
  const parMois = sommeSalaires(salaires, "mois", sousContrat) / Number(finDeMois(mois).slice(8));
  const journees = () => {
    if (elements.jours === undefined) return sommeSalaires(salaires, "jour", pointes);
    const possibles = sousContrat.filter((jour) => salaireDuJour(salaires, jour).periode === "jour");
    return (sommeSalaires(salaires, "jour", possibles) * elements.jours) / (possibles.length || 1);
  };
  const minutes = (jour: Jour) => heures.get(jour) ?? minutesConge;
  return {
    parMois,
    base: arrondiPaie(
      parMois +
        journees() +
        sommeSalaires(salaires, "jour", conges) +
        sommeSalaires(salaires, "heure", [...pointes, ...conges], minutes) / 60,
    ),
  };
}

/**
 * A day not worked costs a 26th of the salary. Months have 23 to 27 working days: who worked none of them gets nothing, and
 * who worked one of them gets something. `parMois`: what the working days were to bring.
 */
function absencesNonPayees({ salaires, absences }: DonneesPaie, payee: Periode, parMois: number) {
  const auMois = (jour: Jour) => salaireDuJour(salaires, jour).periode === "mois";
  const manques = [...joursCouverts(absences, false, payee)].filter(auMois);
  const ouvres = listeJours(payee.du, payee.au).filter((jour) => estOuvre(jour) && auMois(jour));
  const joursAbsence = manques.length;
  const retenue = sommeSalaires(salaires, "mois", manques) / JOURS_PAYES_PAR_MOIS;
  const prorata = joursAbsence > 0 && (joursAbsence === ouvres.length || retenue >= parMois);
  return {
    joursAbsence,
    retenueAbsence: arrondiPaie(prorata ? (parMois * joursAbsence) / ouvres.length : retenue),
  };
}

/** At the rate of each day. Whoever is paid by the hour has lost that time already. */
function retenueDesRetards({ retards, salaires, reglages, elements }: DonneesPaie): number {
  if (!(elements.retenirRetards ?? reglesRetards(reglages).retenir)) return 0;
  return arrondiPaie(
    sommeDe(retards, (retard) => {
      const salaire = salaireDuJour(salaires, retard.jour);
      const retenu = salaire.periode !== "heure" && !estJustifie(retard);
      return retenu ? (retard.minutes / 60) * tauxHoraire(salaire, reglages) : 0;
    }),
  );
}

/** A week counts in the month of its Sunday, or in that of the departure, at the salary of its last day. */
function heuresSupDuMois(
  { fiche, mois, salaires, heures, heuresAvant, reglages }: DonneesPaie,
  { au }: Periode,
) {
  const dernier = finDeMois(mois);
  const partDansLeMois = fiche.sortie && fiche.sortie.date <= dernier;
  const jours = [...heuresAvant, ...heures].filter(([jour]) => jour >= fiche.contrat.debut && jour <= au);
  const paliers: LignePaie["heuresSup"] = [];
  let montant = 0;
  for (const [lundi, semaine] of parSemaine(jours)) {
    const dimanche = decalerJour(lundi, 6);
    if (dimanche > dernier && !partDansLeMois) continue;
    const salaire = salaireDuJour(salaires, dimanche < au ? dimanche : au);
    const taux = tauxHoraire(salaire, reglages);
    // Days are paid as they are worked, but no longer than 8 hours each.
    if (salaire.periode === "jour")
      montant += Math.max(0, semaine.minutes / 60 - HEURES_PAR_JOUR * semaine.jours) * taux;
    const siens = heuresSupplementaires(semaine.minutes, reglages);
    cumulerPaliers(paliers, siens);
    for (const { heures: h, majoration } of siens)
      montant += (h * taux * ((salaire.periode === "mois" ? 100 : 0) + majoration)) / 100;
  }
  return { heuresSup: paliers, montantHeuresSup: arrondiPaie(montant) };
}

/** Advances are taken in their order, as far as the money goes. */
function retenirAvances(avances: DonneesPaie["avances"], disponible: number) {
  let reste = Math.max(0, disponible);
  const avancesRetenues = avances.flatMap(({ id, montant: due }) => {
    const montant = Math.min(reste, due);
    reste -= montant;
    return montant > 0 ? { id, montant } : [];
  });
  const retenues = sommeMontants(avancesRetenues);
  const reportees = sommeMontants(avances) - retenues;
  return { avances: retenues, avancesRetenues, ...(reportees > 0 && { avancesReportees: reportees }) };
}

const positifs = (elements: readonly LibelleMontant[] = []) => elements.filter(({ montant }) => montant > 0);

/** What was typed for a month and isn't in its payslip, which another device validated first. */
export const elementsOublies = (ligne: LignePaie, elements: ElementsPaie): readonly LibelleMontant[] =>
  (["primes", "retenues"] as const).flatMap((genre) =>
    positifs(elements[genre]).filter((saisi) => !ligne[genre].some((dit) => identiques(dit, saisi))),
  );

/** A payslip, to the minor unit: every figure is rounded on its own. */
export function calculerPaie(contenu: DonneesPaie): LignePaie {
  const { fiche, mois, elements, reglages, libelles, retards, absences, heures } = contenu;
  const payee = periodePayee(fiche, mois);
  const { base, parMois } = salaireDeBase(contenu, payee);
  const { joursAbsence, retenueAbsence } = absencesNonPayees(contenu, payee, parMois);
  const retenueRetards = Math.min(retenueDesRetards(contenu), base - retenueAbsence);
  const heuresSup = heuresSupDuMois(contenu, payee);
  const primes = positifs(elements.primes);
  const brut = Math.max(
    0,
    base - retenueAbsence - retenueRetards + heuresSup.montantHeuresSup + sommeMontants(primes),
  );
  const cotise = cotisations(brut, reglages, fiche.personnesACharge);
  const retenues = [...positifs(fiche.retenues), ...positifs(elements.retenues)];
  const avantAvances = brut - cotise.cnps - cotise.cfc - cotise.irpp - cotise.cac - sommeMontants(retenues);
  const avances = retenirAvances(contenu.avances, avantAvances);
  const charges = arrondiPaie(chargesPatronales(brut, reglages));
  return {
    employeId: fiche.id,
    mois,
    base,
    joursAbsence,
    retenueAbsence,
    ...(retenueRetards > 0 && { retenueRetards }),
    presence: bilanPresences(heures.size, retards, absences, moisEntier(mois)),
    ...heuresSup,
    primes,
    brut,
    ...cotise,
    retenues,
    ...avances,
    net: avantAvances - avances.avances,
    chargesPatronales: charges,
    coutEmployeur: brut + charges,
    libelles,
  };
}
