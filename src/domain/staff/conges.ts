import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeDe } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerMois, dernierAnniversaire, moisDe, moisEcoules } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { EmployeCourant } from "./donneesPersonnel";
import { absencesEmploye, joursAbsencePeriode } from "./employes";
import { reglagesPaieDuMois } from "./reglagesPaie";

/** In days. */
export interface SoldeConges {
  acquis: number;
  pris: number;
  solde: number;
}

interface ContexteConges extends Pick<Reglages, "pays" | "monnaie" | "fuseau"> {
  aujourdhui: Jour;
}

const FIN_DES_TEMPS = "9999-12-31";
const centiemes = (jours: number): number => Math.round(jours * 100) / 100;

/**
 * Paid leave earned and taken, booked days included. A month of service earns what the payroll settings gave when it began.
 * Of people who were there before their record, nobody noted the leave that they took: they start from the last anniversary
 * of their contract before it.
 */
export function soldeConges(
  donnees: Collections,
  { id, creeLe, contrat, sortie }: Pick<EmployeCourant, "id" | "creeLe" | "contrat" | "sortie">,
  contexte: ContexteConges,
): SoldeConges {
  const { aujourdhui, fuseau } = contexte;
  const depuis = dernierAnniversaire(contrat.debut, jourDansFuseau(creeLe, fuseau));
  const fin = sortie && sortie.date < aujourdhui ? sortie.date : aujourdhui;
  const mois = Array.from({ length: moisEcoules(depuis, fin) }, (_, n) => decalerMois(moisDe(depuis), n));
  const acquis = centiemes(
    sommeDe(mois, (un) => reglagesPaieDuMois(donnees.reglagesPersonnel, un, contexte).congesParMois),
  );
  const pris = sommeDe(
    absencesEmploye(donnees, id).filter(({ nature, payee }) => nature === "conge" && payee),
    (conge) => joursAbsencePeriode(conge, { du: depuis, au: FIN_DES_TEMPS }),
  );
  return { acquis, pris, solde: centiemes(acquis - pris) };
}
