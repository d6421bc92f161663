/** What the staff screens and papers call the values that records keep, in the order of the choices. */

import type { Absence, DocumentEmploye, FicheEmploye, ReglementPaie } from "@/core/data/documents/personnel";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";

/**
 * The record type makes the compiler ask for a label when a contract type is added. As with the
 * other tables here, `traduire` runs once, when the module loads.
 */
export const TYPES_CONTRAT: Readonly<Record<FicheEmploye["contrat"]["type"], string>> = {
  cdi: traduire("CDI"),
  cdd: traduire("CDD"),
  stage: traduire("Stage"),
  journalier: traduire("Journalier"),
  prestataire: traduire("Prestataire"),
};

export const PERIODES_SALAIRE: Readonly<Record<FicheEmploye["salaire"]["periode"], string>> = {
  mois: traduire("par mois"),
  jour: traduire("par jour"),
  heure: traduire("de l’heure"),
};

/**
 * The keys are the modes of a payslip's payment.
 */
export const MODES_PAIEMENT_SALAIRE: Readonly<Record<ReglementPaie["mode"], string>> = {
  especes: traduire("Espèces"),
  momo: traduire("Mobile Money"),
  virement: traduire("Virement"),
};

/** `payee`: unless the manager says otherwise. */
export const NATURES_ABSENCE: Readonly<
  Record<Absence["nature"], { libelle: string; payee: boolean; ton: "succes" | "info" | "neutre" | "danger" }>
> = {
  conge: { libelle: traduire("Congé payé"), payee: true, ton: "succes" },
  maladie: { libelle: traduire("Maladie"), payee: true, ton: "info" },
  permission: { libelle: traduire("Permission"), payee: false, ton: "neutre" },
  formation: { libelle: traduire("Formation"), payee: true, ton: "info" },
  absence: { libelle: traduire("Absence injustifiée"), payee: false, ton: "danger" },
};

/** "1 an et 2 mois" for 14 months. */
export function dureeAnciennete(mois: number): string {
  // "mois" is spelled alike in singular and plural, so the mark after ¦ is what tells the two
  // texts apart. It isn't shown: 1 gives "1 mois".
  const texteMois = (n: number) => traduirePluriel(n, "{n} mois¦un", "{n} mois");
  // Expects a whole number from 0 up: 14 gives 1 year and 2 months.
  const [annees, reste] = [Math.floor(mois / 12), mois % 12];
  // Below one year the months stand alone, so 0 still reads "0 mois".
  if (!annees) return texteMois(reste);
  const ans = traduirePluriel(annees, "{n} an", "{n} ans");
  // A round number of years leaves the months out: 24 gives "2 ans".
  return reste ? traduire("{ans} et {mois}", { ans, mois: texteMois(reste) }) : ans;
}

/** "2,5 j". */
export const texteJours = (jours: number): string => traduire("{n} j", { n: jours });

export const NATURES_FICHIER: Readonly<Record<DocumentEmploye["nature"], string>> = {
  photo: traduire("Photo"),
  piece: traduire("Pièce d’identité"),
};
