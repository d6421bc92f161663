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

export interface ReglagesPersonnel extends DocumentBase {
  type: "reglages_personnel";
  paie: Record<string, unknown>;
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
