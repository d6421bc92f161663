import type { Role } from "./catalogue";
import type { ModePaiement, Operateur } from "./commun";

export interface FormatDevise {
  symbole?: string;
  position?: "avant" | "apres";
  decimales?: number;
}

export interface ParametresQuotidiens {
  pays?: string;
  fuseau?: string;
  devise?: string;
  formatDevise?: FormatDevise | null;
  /** Hour at which a business day ends and the next begins. */
  finJournee?: number;
  /** Days of operations kept on each device; 0: everything. */
  historique?: number;
  whatsapp?: string;
  emailsRapport?: string[];
}

export interface Fiscalite {
  tva: boolean;
  taux: number;
  niu: string;
  rccm: string;
  mention: string;
  identifiant?: string;
  adresse?: string;
  telephone?: string;
}

export interface ProgrammeFidelite {
  actif: boolean;
  palier: number;
  seuil: number;
  valeur: number;
}

export interface MoyenPaiement {
  id: string;
  mode: ModePaiement;
  nom?: string;
  operateur?: Operateur;
  actif: boolean;
  couleur?: string;
  /** How the till reconciles it: by the balance of its account, or payment by payment. */
  rapprochement?: "solde" | "transactions";
}

export interface ReglagesTresorerie {
  categories?: string[];
  /** Percentages. */
  frais?: { momo?: number; carte?: number };
  soldes?: Partial<Record<"banque" | "momo", { montant: number; le: string }>>;
  comptes?: Record<string, string>;
  modes?: ModePaiement[];
  moyens?: MoyenPaiement[];
}

export interface PostePreparation {
  id: string;
  nom: string;
  icone?: string;
  roles: Role[];
}

export interface TaxeSejour {
  montant: number;
  parPersonne: boolean;
}

export type NiveauDroit = "oui" | "gerant" | "non";

/** Differences from the default rights, by role then right. */
export type AjustementsDroits = Partial<Record<Role, Record<string, NiveauDroit>>>;

/** The single document `parametres:etablissement`; the resolver fills what is missing. */
export interface ParametresEtablissement {
  nom?: string;
  ville?: string;
  parametres?: ParametresQuotidiens;
  fiscalite?: Partial<Fiscalite>;
  modules?: string[];
  secteur?: string;
  fidelite?: Partial<ProgrammeFidelite>;
  tresorerie?: ReglagesTresorerie;
  documents?: Record<string, unknown>;
  postes?: PostePreparation[];
  menuPublic?: Record<string, unknown>;
  taxeSejour?: TaxeSejour;
  conditionsEvenement?: string;
  /** The owner's changes to the rights of each role. */
  droits?: AjustementsDroits;
}
