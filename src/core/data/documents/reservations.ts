import type { BlocClient, DocumentBase } from "./commun";
import type { LigneDevis } from "./ventes";

export interface Prestation {
  produitId: string;
  nom: string;
  prix: number;
  /** Minutes. */
  duree: number;
}

export interface Rdv extends DocumentBase {
  type: "rdv";
  client: BlocClient;
  debut: string;
  prestations: Prestation[];
  ressourceId?: string;
  posteId?: string;
  note?: string;
  commandeId?: string;
}

export interface ModifRdv extends Omit<Rdv, "type" | "commandeId"> {
  type: "rdv_modif";
  rdvId: string;
}

export interface EtapeRdv extends DocumentBase {
  type: "rdv_etape";
  rdvId: string;
  etape: "confirme" | "arrive" | "absent" | "annule";
  debut: string;
  commandeId?: string;
}

export interface Attente extends DocumentBase {
  type: "attente";
  client: BlocClient;
  prestations: Prestation[];
  preferenceId?: string;
}

export interface FinAttente extends DocumentBase {
  type: "attente_fin";
  attenteId: string;
  issue: "pris" | "parti";
  rdvId?: string;
}

export interface Reservation extends DocumentBase {
  type: "reservation";
  client: BlocClient;
  debut: string;
  couverts: number;
  tables: string[];
  acompte: number;
  note?: string;
}

export interface ModifReservation extends Omit<Reservation, "type"> {
  type: "reservation_modif";
  reservationId: string;
}

export interface EtapeReservation extends DocumentBase {
  type: "reservation_etape";
  reservationId: string;
  etape: "confirmee" | "arrivee" | "absente" | "annulee";
  debut: string;
  tableId?: string;
  acompte?: "conserve" | "rendu";
  motif?: string;
}

export interface Evenement extends DocumentBase {
  type: "evenement";
  numero: string;
  titre: string;
  nature: string;
  client: BlocClient;
  salleId: string;
  lieu?: string;
  debut: string;
  fin: string;
  /** Minutes before and after the event during which the hall is taken. */
  montage: number;
  demontage: number;
  invites?: number;
  lignes: LigneDevis[];
  remise?: number;
  caution?: number;
  echeancier: { date: string; montant: number }[];
  optionJusquau?: string;
  note?: string;
}

export interface ModifEvenement extends Omit<Evenement, "type" | "numero"> {
  type: "evenement_modif";
  evenementId: string;
}

export interface EtapeEvenement extends DocumentBase {
  type: "evenement_etape";
  evenementId: string;
  etape: "confirme" | "caution" | "caution_rendue" | "jourj" | "termine" | "annule";
  debut: string;
  commandeId?: string;
  montant?: number;
  retenue?: number;
  motif?: string;
}

export interface Sejour extends DocumentBase {
  type: "sejour";
  numero: string;
  chambreId: string;
  client: BlocClient;
  arrivee: string;
  depart: string;
  formule: "nuit" | "passage" | "semaine" | "mois";
  prix: number;
  heures?: number;
  personnes?: number;
  source: string;
  note?: string;
  voyageur?: Record<string, string>;
}

export interface ModifSejour extends Omit<Sejour, "type" | "numero"> {
  type: "sejour_modif";
  sejourId: string;
}

export interface EtapeSejour extends DocumentBase {
  type: "sejour_etape";
  sejourId: string;
  etape: "acompte" | "arrivee" | "depart" | "annule" | "absent";
  depart: string;
  commandeId?: string;
}

export interface Menage extends DocumentBase {
  type: "menage";
  chambreId: string;
}

export interface Invite extends DocumentBase {
  type: "invite";
  nom: string;
  nombre: number;
  liste: string;
  jour: string;
}

export interface ArriveeInvite extends DocumentBase {
  type: "invite_arrivee";
  inviteId: string;
  nombre: number;
}
