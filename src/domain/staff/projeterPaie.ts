import type { Collections } from "@/core/data/documents/collections";
import type { Mois } from "@/core/data/documents/formes";
import type { LignePaie, Paie } from "@/core/data/documents/personnel";
import { lundiSemaine, moisEntier, veille } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { avancesARetenir } from "./avances";
import { calculerPaie, type ElementsPaie } from "./calculerPaie";
import { type EmployeCourant, retenuesDuMois, salairesEmploye } from "./donneesPersonnel";
import { absencesEmploye } from "./employes";
import { heuresTravaillees, periodesPresence, presencesParJour } from "./presences";
import { libellesCotisations, reglagesPaieDuMois, reglesRetards } from "./reglagesPaie";
import { retardsEmploye } from "./retards";

export interface ContextePaie extends Pick<Reglages, "pays" | "monnaie" | "fuseau"> {
  /** ISO instant. */
  maintenant: string;
}

export const SANS_ELEMENTS: ElementsPaie = { primes: [], retenues: [] };

export interface ProjectionPaie {
  ligne: LignePaie;
  /** Arrivals whose departure nobody clocked: their hours are missing. */
  departsManquants: readonly string[];
}

/** A person's payslip of a month as things stand, until it is validated. */
export function projeterPaie(
  donnees: Collections,
  fiche: EmployeCourant,
  { mois, elements }: { mois: Mois; elements: ElementsPaie },
  contexte: ContextePaie,
): ProjectionPaie {
  const { pays, maintenant, fuseau } = contexte;
  const reglages = reglagesPaieDuMois(donnees.reglagesPersonnel, mois, contexte);
  const periode = moisEntier(mois);
  const avant = { du: lundiSemaine(periode.du), au: veille(periode.du) };
  const periodes = periodesPresence(donnees, fiche.id, { ...periode, du: avant.du }, fuseau);
  const duMois = periodes.filter(({ jour }) => jour >= periode.du);
  const absences = absencesEmploye(donnees, fiche.id);
  const heures = heuresTravaillees(duMois, maintenant);
  const { tolerance } = reglesRetards(reglages);
  const retards = retardsEmploye(
    donnees,
    { employeId: fiche.id, periode, presences: presencesParJour(duMois) },
    { tolerance, fuseau },
  );
  const ligne = calculerPaie({
    fiche: { ...fiche, retenues: retenuesDuMois(donnees, fiche.id, mois, fuseau) },
    salaires: salairesEmploye(donnees, fiche.id),
    mois,
    elements,
    reglages,
    libelles: libellesCotisations(reglages, pays),
    absences,
    heures: heures.parJour,
    retards,
    heuresAvant: heuresTravaillees(
      periodes.filter(({ jour }) => jour < periode.du),
      maintenant,
    ).parJour,
    avances: avancesARetenir(donnees, fiche.id, mois, fuseau).map(({ id, retenu }) => ({
      id,
      montant: retenu,
    })),
  });
  return { ligne, departsManquants: heures.departsManquants };
}

/**
 * The gross salary of a validated payslip, with what came to be known since: who is paid before the month's end may still
 * work late, or stay away. The settings are those of its day. Nothing when it is the same, or rests on days that were
 * typed.
 */
export function brutDepuisValidation(
  donnees: Collections,
  fiche: EmployeCourant,
  { creeLe, ligne: { mois, brut, primes, retenueRetards } }: Pick<Paie, "creeLe" | "ligne">,
  contexte: ContextePaie,
): number | undefined {
  if (fiche.salaire.periode === "jour") return;
  const elements = { primes, retenues: [], retenirRetards: !!retenueRetards };
  const reglagesPersonnel = donnees.reglagesPersonnel.filter((reglages) => reglages.creeLe <= creeLe);
  const { ligne } = projeterPaie({ ...donnees, reglagesPersonnel }, fiche, { mois, elements }, contexte);
  return ligne.brut === brut ? undefined : ligne.brut;
}
