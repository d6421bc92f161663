import type { DocumentBase } from "./commun";

export type NatureMouvement =
  "reception" | "perte" | "rendu" | "consigne" | "reprise" | "arrivee" | "envoi" | "retourFournisseur";

export type MotifPerte = "casse" | "peremption" | "offert" | "personnel" | "vol" | "autre";

export interface LigneMouvement {
  articleId: string;
  quantite: number;
  cout?: number;
  peremption?: string;
  lot?: string;
  series?: string[];
}

export interface Mouvement extends DocumentBase {
  type: "mouvement";
  nature: NatureMouvement;
  lignes: LigneMouvement[];
  fournisseur?: string;
  reference?: string;
  bonId?: string;
  note?: string;
  motif?: MotifPerte;
  avoir?: number;
  caisseId?: string;
  transfertId?: string;
}

export interface LigneInventaire {
  articleId: string;
  compte: number;
  theorique: number;
  cout: number;
  coutMoyen?: number;
  compteLe?: string;
}

export interface Inventaire extends DocumentBase {
  type: "inventaire";
  lignes: LigneInventaire[];
  note?: string;
}

export interface CoutArticle extends DocumentBase {
  type: "cout_article";
  articleId: string;
  cout: number;
  ancien: number;
}

/** Written by the server: stock sent by another establishment. */
export interface TransfertStock extends DocumentBase {
  type: "transfert_stock";
  numero: string;
  lignes: { nom: string; quantite: number; unite?: string; cout?: number; [champ: string]: unknown }[];
  [champ: string]: unknown;
}

export interface RappelLot extends DocumentBase {
  type: "rappel_lot";
  articleId: string;
  lot: string;
  motif: string;
}

export interface Balle extends DocumentBase {
  type: "balle";
  numero: string;
  nom: string;
  categorieId: string;
  cout: number;
  fournisseur?: string;
  pieces?: number;
}

export interface FinBalle extends DocumentBase {
  type: "balle_fin";
  balleId: string;
  ca: number;
  pieces: number;
}

export interface LigneBon {
  articleId: string;
  quantite: number;
  cout?: number;
}

interface ChampsBon {
  fournisseurId?: string;
  fournisseur: string;
  telephone?: string;
  lignes: LigneBon[];
  livraison?: string;
  note?: string;
}

export interface Bon extends DocumentBase, ChampsBon {
  type: "bon";
  numero: string;
  brouillon: true;
}

export interface ModifBon extends DocumentBase, ChampsBon {
  type: "bon_modif";
  bonId: string;
}

export interface EnvoiBon extends DocumentBase {
  type: "bon_envoi";
  bonId: string;
  canal: "whatsapp" | "pdf" | "impression" | "autre";
}

export interface ClotureBon extends DocumentBase {
  type: "bon_cloture";
  bonId: string;
  motif: "annule" | "solde";
}

export interface FactureFournisseur extends DocumentBase {
  type: "facture_fournisseur";
  fournisseur: string;
  date: string;
  montant: number;
  numero?: string;
  echeance?: string;
  receptionId?: string;
}

export interface ReglementFournisseur extends DocumentBase {
  type: "reglement_fournisseur";
  fournisseur: string;
  montant: number;
  mode: "especes" | "momo" | "banque" | "cheque";
  reference?: string;
  mouvementCaisseId?: string;
}

export interface DemandeAchat extends DocumentBase {
  type: "demande_achat";
  [champ: string]: unknown;
}

export interface DecisionDemandeAchat extends DocumentBase {
  type: "demande_achat_decision";
  demandeId: string;
  [champ: string]: unknown;
}

export interface BonDemandeAchat extends DocumentBase {
  type: "demande_achat_bon";
  demandeId: string;
  bonId: string;
}
