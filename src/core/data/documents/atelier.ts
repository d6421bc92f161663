import type { BlocClient, DocumentBase } from "./commun";

export interface LigneTravail {
  produitId?: string;
  nom: string;
  prix: number;
  qte: number;
  express?: true;
  qualite?: string;
}

export interface Travail extends DocumentBase {
  type: "travail";
  numero: string;
  /** A car wash. */
  lavage?: true;
  client: BlocClient;
  objet: string;
  reference?: string;
  probleme: string;
  etat?: string;
  accessoires?: string;
  code?: string;
  technicienId?: string;
  lignes: LigneTravail[];
  promisLe?: string;
  express?: true;
  emplacement?: string;
  garantieJours?: number;
  note?: string;
  mesures?: Record<string, string>;
  vehicule?: { annee?: string; chassis?: string; km?: number; carburant?: string };
  rappel?: { motif: string; le?: string; km?: number };
}

export interface ModifTravail extends Omit<Travail, "type" | "numero"> {
  type: "travail_modif";
  travailId: string;
}

export interface EtapeTravail extends DocumentBase {
  type: "travail_etape";
  travailId: string;
  etape: string;
  commandeId?: string;
}

export interface Seance extends DocumentBase {
  type: "seance";
  posteId: string;
  commandeId: string;
  client?: string;
  forfait?: { minutes: number; prix: number };
}

export interface EtapeSeance extends DocumentBase {
  type: "seance_etape";
  seanceId: string;
  etape: "pause" | "reprise" | "changement" | "fin";
  posteId?: string;
  minutes?: number;
  facturees?: number;
  montant?: number;
}

export interface BilanPreparation {
  articles: number;
  bons: number;
  montant: number;
  minutesMoyennes: number;
  retards: number;
}

export interface Quart extends DocumentBase {
  type: "quart";
  station: string;
  parId: string;
}

export interface FinQuart extends DocumentBase {
  type: "quart_fin";
  quartId: string;
  bilan: BilanPreparation;
  note?: string;
}
