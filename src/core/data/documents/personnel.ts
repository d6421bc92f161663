import type { DocumentBase } from "./commun";

export interface FicheEmploye {
  nom: string;
  poste: string;
  telephone?: string;
  utilisateurId?: string;
  contrat: { type: "cdi" | "cdd" | "stage" | "journalier" | "prestataire"; debut: string; fin?: string };
  salaire: { montant: number; periode: "mois" | "jour" | "heure" };
  paiement: { mode: "especes" | "momo" | "virement"; [champ: string]: unknown };
  sortie?: { date: string; motif: string };
  [champ: string]: unknown;
}

export type Employe = DocumentBase & FicheEmploye & { type: "employe" };
export type ModifEmploye = DocumentBase & FicheEmploye & { type: "employe_modif"; employeId: string };

export interface DocumentEmploye extends DocumentBase {
  type: "document_employe";
  employeId: string;
  nature: "photo" | "piece";
  nom: string;
  mime: string;
  taille: number;
}

export interface RetraitDocumentEmploye extends DocumentBase {
  type: "document_employe_retrait";
  documentId: string;
}

export interface Pointage extends DocumentBase {
  type: "pointage";
  employeId: string;
  sens: "arrivee" | "depart";
  par: "code" | "responsable";
}

export interface Absence extends DocumentBase {
  type: "absence";
  employeId: string;
  nature: "conge" | "maladie" | "permission" | "formation" | "absence";
  du: string;
  au: string;
  jours: number;
  payee: boolean;
  motif?: string;
}

export interface AnnulationAbsence extends DocumentBase {
  type: "absence_annulation";
  absenceId: string;
}

export interface Retard extends DocumentBase {
  type: "retard";
  employeId: string;
  [champ: string]: unknown;
}

export interface AnnulationRetard extends DocumentBase {
  type: "retard_annulation";
  retardId: string;
}

export interface AvanceSalaire extends DocumentBase {
  type: "avance_salaire";
  employeId: string;
  montant: number;
  [champ: string]: unknown;
}

export interface AnnulationAvance extends DocumentBase {
  type: "avance_salaire_annulation";
  avanceId: string;
}

export interface Planning extends DocumentBase {
  type: "planning";
  semaine: string;
  creneaux: unknown[];
}

/** A country's official monthly scale, in minor units. */
export interface BaremePaieMensuel {
  /** The scale applies to the gross less the pension contribution. */
  deduireCaisse: boolean;
  /** `fixes` by number of dependants; `null` where the bracket asks no tax. */
  tranches: { des: number; base: number; fixes: (number | null)[]; taux: number }[];
}

/** Rates in percent, amounts in minor units. */
export interface ReglagesPaie {
  /** Hours per week. */
  dureeLegale: number;
  congesParMois: number;
  /** Overtime surcharges, one per tier of 8 hours above the legal week; the last has no upper limit. */
  majorations: number[];
  /** The employee's pension contribution; a ceiling of 0 is none. */
  cnps: { actif: boolean; taux: number; plafond: number };
  /** The employee's other contribution. */
  cfc: { actif: boolean; taux: number };
  irpp: {
    actif: boolean;
    abattement: number;
    abattementFixe: number;
    /** Monthly gross below which no tax is due. */
    seuil: number;
    tranches: { jusqua: number | null; taux: number }[];
    /** Municipal surcharge on the tax. */
    cac: number;
    /** Replaces the yearly method above. */
    mensuel?: BaremePaieMensuel;
  };
  patronal: { cnps: number; cfc: number; fne: number };
  /** `tolerance` in minutes. */
  retards?: { tolerance: number; retenir: boolean };
  libelles?: Partial<LibellesPaie>;
}

/** Names shown for the two contributions and the income tax. */
export interface LibellesPaie {
  caisse: string;
  autre: string;
  impot: string;
}

export interface ReglagesPersonnel extends DocumentBase {
  type: "reglages_personnel";
  paie: ReglagesPaie;
}

export interface Paie extends DocumentBase {
  type: "paie";
  mois: string;
  employeId: string;
  ligne: Record<string, unknown>;
}

export interface AnnulationPaie extends DocumentBase {
  type: "paie_annulation";
  paieId: string;
}

export interface ReglementPaie extends DocumentBase {
  type: "paie_reglement";
  paieId: string;
  [champ: string]: unknown;
}
