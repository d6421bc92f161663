import { useMemo } from "react";
import type { Mois } from "@/core/data/documents/formes";
import type { LibelleMontant } from "@/core/data/documents/personnel";
import { finDeMois, moisEntier } from "@/core/settings/jours";
import { type ElementsPaie, elementsOublies } from "@/domain/staff/calculerPaie";
import { type EmployeCourant, salaireDuJour, salairesEmploye } from "@/domain/staff/donneesPersonnel";
import { sousContrat } from "@/domain/staff/employes";
import { type PaieRetenue, paiesDuMois } from "@/domain/staff/paies";
import { type ProjectionPaie, projeterPaie, SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import type { Personnel } from "../usePersonnel";

/** Somebody's pay of the month that is shown: the validated payslip, or what it would be now. */
export interface PaieAffichee extends ProjectionPaie {
  /** With the salary of the month's end. */
  employe: EmployeCourant;
  retenue?: PaieRetenue;
  /** Typed, but not in the payslip that was validated meanwhile. */
  oublies: readonly LibelleMontant[];
}

/** What was typed for the month, by employee. */
export type ElementsParEmploye = Readonly<Record<string, ElementsPaie | undefined>>;

/** Typing a figure works out one payslip, not those of the others. */
export function usePaiesAffichees(
  personnel: Personnel,
  mois: Mois,
  saisis: ElementsParEmploye,
): readonly PaieAffichee[] {
  const afficher = useMemo(() => {
    const { donnees } = personnel;
    const retenues = paiesDuMois(donnees, mois);
    const connues = new Map<string, { elements: ElementsPaie; paie: PaieAffichee }>();
    return (fiche: EmployeCourant, elements = SANS_ELEMENTS): PaieAffichee => {
      const connue = connues.get(fiche.id);
      if (connue?.elements === elements) return connue.paie;
      const salaire = salaireDuJour(salairesEmploye(donnees, fiche.id), finDeMois(mois));
      const employe = { ...fiche, salaire };
      const retenue = retenues.get(employe.id);
      const projection = retenue
        ? { ligne: retenue.paie.ligne, departsManquants: [] }
        : projeterPaie(donnees, employe, { mois, elements }, personnel);
      const oublies = retenue ? elementsOublies(projection.ligne, elements) : [];
      const paie = { employe, retenue, oublies, ...projection };
      connues.set(employe.id, { elements, paie });
      return paie;
    };
  }, [personnel, mois]);
  return useMemo(() => {
    const periode = moisEntier(mois);
    return personnel.tous
      .filter((employe) => sousContrat(employe, periode))
      .map((employe) => afficher(employe, saisis[employe.id]));
  }, [personnel, mois, saisis, afficher]);
}
