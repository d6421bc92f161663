import type { Jour, Mois } from "@/core/data/documents/formes";
import type {
  Absence,
  FicheEmploye,
  LibelleMontant,
  LibellesPaie,
  LignePaie,
  PresencePaie,
  ReglagesPaie,
} from "@/core/data/documents/personnel";
import { sommeMontants } from "@/core/data/listes";
import {
  decalerJour,
  finDeMois,
  joursEcoules,
  joursOuvres,
  listeJours,
  type Periode,
} from "@/core/settings/jours";
import { retardNonJustifie } from "./bilanPresences";
import { arrondiPaie, chargesPatronales, cotisations } from "./cotisations";
import { joursCommuns } from "./employes";
import { cumulerPaliers, heuresSupplementaires, parSemaine } from "./heuresSup";
import type { HeuresTravaillees } from "./presences";
import { JOURS_PAYES_PAR_MOIS, reglesRetards } from "./reglagesPaie";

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
  fiche: FicheEmploye & { id: string };
  /** `YYYY-MM`. */
  mois: Mois;
  elements: ElementsPaie;
  reglages: ReglagesPaie;
  libelles: LibellesPaie;
  /** The person's own. */
  absences: readonly Absence[];
  presence: PresencePaie;
  /** Of the month. */
  heures: Pick<HeuresTravaillees, "parJour" | "minutes" | "jours">;
  /** Minutes by day from the Monday of the week that holds the 1st. */
  heuresAvant: ReadonlyMap<Jour, number>;
  /** What is still due of each advance, oldest first. */
  avances: readonly { id: string; montant: number }[];
}

const HEURES_PAR_JOUR = 8;
const JOURS_OUVRES_SEMAINE = 6;

/** The days of a month that a person is under contract. */
const periodePayee = ({ contrat, sortie }: FicheEmploye, mois: Mois): Periode =>
  joursCommuns(
    { du: contrat.debut, au: sortie?.date ?? finDeMois(mois) },
    { du: `${mois}-01`, au: finDeMois(mois) },
  );

/** Working days of a period that absences cover, each once. */
function joursCouverts(absences: readonly Absence[], periode: Periode): Set<Jour> {
  const jours = absences.flatMap((absence) => {
    const { du, au } = joursCommuns(absence, periode);
    return listeJours(du, au);
  });
  return new Set(jours.filter((jour) => joursOuvres(jour, jour) > 0));
}

const tauxHoraire = ({ salaire }: FicheEmploye, { dureeLegale }: ReglagesPaie): number => {
  if (salaire.periode === "heure") return salaire.montant;
  if (salaire.periode === "jour") return salaire.montant / HEURES_PAR_JOUR;
  return salaire.montant / ((dureeLegale * 52) / 12);
};

/** People by the day and by the hour are paid for what they clocked and for their paid leave. */
function salaireDeBase(donnees: DonneesPaie, payee: Periode): number {
  const { fiche, mois, elements, heures, reglages, absences } = donnees;
  const { montant, periode } = fiche.salaire;
  if (periode === "mois") {
    const joursDuMois = Number(finDeMois(mois).slice(8));
    return arrondiPaie((montant * Math.max(0, joursEcoules(payee.du, payee.au) + 1)) / joursDuMois);
  }
  const couverts = joursCouverts(
    absences.filter((absence) => absence.payee),
    payee,
  );
  const conges = [...couverts].filter((jour) => !heures.parJour.has(jour)).length;
  if (periode === "jour") return arrondiPaie(montant * ((elements.jours ?? heures.jours) + conges));
  return arrondiPaie(
    montant * (heures.minutes / 60 + (conges * reglages.dureeLegale) / JOURS_OUVRES_SEMAINE),
  );
}

/**
 * A day not worked costs a 26th of the salary. Months have 23 to 27 working days: who worked none of them gets nothing, and
 * who worked one of them gets something.
 */
function absencesNonPayees({ fiche, absences }: DonneesPaie, payee: Periode, base: number) {
  if (fiche.salaire.periode !== "mois") return { joursAbsence: 0, retenueAbsence: 0 };
  const joursAbsence = joursCouverts(
    absences.filter((absence) => !absence.payee),
    payee,
  ).size;
  const ouvres = joursOuvres(payee.du, payee.au);
  const retenue = (fiche.salaire.montant * joursAbsence) / JOURS_PAYES_PAR_MOIS;
  const prorata = joursAbsence > 0 && (joursAbsence === ouvres || retenue >= base);
  return { joursAbsence, retenueAbsence: arrondiPaie(prorata ? (base * joursAbsence) / ouvres : retenue) };
}

/** A week counts in the month of its Sunday, or in that of the departure. */
function heuresSupDuMois({ fiche, mois, heures, heuresAvant, reglages }: DonneesPaie, { au }: Periode) {
  const { periode } = fiche.salaire;
  const taux = tauxHoraire(fiche, reglages);
  const dernier = finDeMois(mois);
  const partDansLeMois = fiche.sortie && fiche.sortie.date <= dernier;
  const jours = [...heuresAvant, ...heures.parJour].filter(
    ([jour]) => jour >= fiche.contrat.debut && jour <= au,
  );
  const paliers: LignePaie["heuresSup"] = [];
  let montant = 0;
  for (const [lundi, semaine] of parSemaine(jours)) {
    if (decalerJour(lundi, 6) > dernier && !partDansLeMois) continue;
    // Days are paid as they are worked, but no longer than 8 hours each.
    if (periode === "jour")
      montant += Math.max(0, semaine.minutes / 60 - HEURES_PAR_JOUR * semaine.jours) * taux;
    const siens = heuresSupplementaires(semaine.minutes, reglages);
    cumulerPaliers(paliers, siens);
    for (const { heures: h, majoration } of siens)
      montant += (h * taux * ((periode === "mois" ? 100 : 0) + majoration)) / 100;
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

/** A payslip, to the minor unit: every figure is rounded on its own. */
export function calculerPaie(contenu: DonneesPaie): LignePaie {
  const { fiche, mois, elements, reglages, libelles, presence } = contenu;
  const payee = periodePayee(fiche, mois);
  const base = salaireDeBase(contenu, payee);
  const { joursAbsence, retenueAbsence } = absencesNonPayees(contenu, payee, base);
  const retenir = elements.retenirRetards ?? reglesRetards(reglages).retenir;
  const retenueRetards =
    retenir && fiche.salaire.periode !== "heure"
      ? Math.min(
          arrondiPaie((retardNonJustifie(presence) / 60) * tauxHoraire(fiche, reglages)),
          base - retenueAbsence,
        )
      : 0;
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
    presence,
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
