import type { Canal, DocumentBase, ModeEncaissement, ModePaiement } from "./commun";

export interface Session extends DocumentBase {
  type: "session";
  caissierId: string;
  fondInitial: number;
  /** Opening balances of the Mobile Money phones. */
  momoDepart?: Record<string, number>;
  /** Opening balances of the other accounts, by account key. */
  soldesDepart?: Record<string, number>;
}

export interface Fermeture extends DocumentBase {
  type: "fermeture";
  sessionId: string;
  especesComptees: number;
  note?: string;
  momo?: Partial<Record<"mtn" | "orange" | "momo", number>>;
  recus?: Partial<Record<"carte" | "virement" | "cheque", number>>;
  momoSoldes?: Record<string, number>;
  soldesFin?: Record<string, number>;
}

export type NatureCaisse =
  | "appoint"
  | "apport"
  | "achat"
  | "depense"
  | "avance"
  | "depot"
  | "consigne"
  | "pourboire"
  | "caution"
  | "remboursement"
  | "autre";

export interface MouvementCaisse extends DocumentBase {
  type: "mouvement_caisse";
  sessionId: string;
  sens: "entree" | "sortie";
  nature: NatureCaisse;
  montant: number;
  motif: string;
  valideParId?: string;
  categorie?: string;
  employeId?: string;
  intervenantId?: string;
  clientId?: string;
  reservationId?: string;
  demandeId?: string;
  evenementId?: string;
}

export interface LigneCloture {
  canal: Canal;
  attendu: number;
  recu: number;
  ecart: number;
  compte?: number;
  justification?: string;
}

export interface ClotureJournee extends DocumentBase {
  type: "cloture_journee";
  jour: string;
  canaux: LigneCloture[];
  [champ: string]: unknown;
}

export interface MouvementTresorerie extends DocumentBase {
  type: "mouvement_tresorerie";
  jour: string;
  le: string;
  nature: "virement" | "frais" | "depense" | "sortie" | "apport" | "entree";
  de?: string;
  vers?: string;
  montant: number;
  motif: string;
  piece?: string;
  categorie?: string;
}

export interface SessionRapportZ {
  caissierId: string;
  ouverture: string;
  fond: number;
  entrees?: number;
  sorties?: number;
  attendues: number;
  comptees: number;
}

export interface RapportZ extends DocumentBase {
  type: "rapport_z";
  numero: number;
  depuis: string;
  inclus: string[];
  ventes: {
    ttc: number;
    additions: number;
    remises: { nombre: number; montant: number };
    annulations: { nombre: number; montant: number };
  };
  tva: { taux: number; ht: number; montant: number } | null;
  modes: Record<ModePaiement, number>;
  reglements: Record<ModeEncaissement, number>;
  prepaye?: number;
  avances?: number;
  tickets: { code: string; premier: string; dernier: string; nombre: number }[];
  sessions: SessionRapportZ[];
  ouvertes: { nombre: number; montant: number };
  retours?: { nombre: number; montant: number; modes: Record<string, number> };
  cumul: number;
  jour: string;
}

export interface Audit extends DocumentBase {
  type: "audit";
  action: string;
  detail: string;
  parId: string;
}
