import type { Niveau, Validite } from "./catalogue";
import type {
  BlocClient,
  ConsommationArticle,
  DocumentBase,
  ModeEncaissement,
  ModePaiement,
  NumeroSerie,
} from "./commun";

export interface Commande extends DocumentBase {
  type: "commande";
  /** A table, `comptoir`, or the id of an `emporter` record. */
  tableId: string;
  serveurId: string;
  /** Stored only when above 1. */
  numero?: number;
}

export interface NomCommande extends DocumentBase {
  type: "commande_nom";
  commandeId: string;
  nom: string;
}

export interface OptionChoisie {
  groupe: string;
  choix: string;
  supplement: number;
}

export interface PromotionLigne {
  id: string;
  nom: string;
  prixNormal: number;
}

/** Multi-buy offer that ran when the article was ordered. */
export interface PromoLot {
  id: string;
  nom: string;
  quantite: number;
  prix: number;
}

export interface LotVendu {
  articleId: string;
  lot?: string;
  peremption?: string;
  qte: number;
}

/** The package of sessions a line sells, copied from its definition on the day of sale. */
export interface ForfaitVendu {
  forfaitId: string;
  numero: string;
  clientId: string;
  nom: string;
  formule: "seances" | "choix";
  prestations: { produitId: string; nom: string; seances?: number }[];
  seances?: number;
  validite?: Validite;
}

/** What an article ordered passes on to its line. */
interface ArticleVendu {
  produitId: string;
  nom: string;
  /** Unit price, supplements included. */
  prix: number;
  qte: number;
  station: string;
  note?: string;
  poids?: number;
  options?: OptionChoisie[];
  promotion?: PromotionLigne;
  promoLot?: PromoLot[];
  niveau?: Niveau;
  unite?: { nom: string; quantite: number };
  intervenantId?: string;
  forfait?: ForfaitVendu;
  lots?: LotVendu[];
  series?: NumeroSerie[];
  /** Months. */
  garantie?: number;
  autoriseParId?: string;
  diluant?: true;
}

export interface Ligne extends DocumentBase, ArticleVendu {
  type: "ligne";
  commandeId: string;
  tableId: string;
  conso?: ConsommationArticle[];
  formule?: true;
  parentId?: string;
  envoiCaisseId?: string;
  valideParId?: string;
  demandeId?: string;
}

export interface Annulation extends DocumentBase {
  type: "annulation";
  ligneId: string;
  commandeId: string;
  motif: string;
  valideParId: string;
  series?: NumeroSerie[];
}

export interface Remise extends DocumentBase {
  type: "remise";
  commandeId: string;
  montant: number;
  motif: string;
  valideParId: string;
  fidelite?: { clientId: string; points: number };
  lot?: { promotionId: string; nom: string; lots: number; lignes: { ligneId: string; qte: number }[] };
  forfait?: { venteId: string; numero: string; lignes: { ligneId: string; qte: number; valeur: number }[] };
}

export interface DemandeMomoPayee {
  demande: string;
  operateur: string;
  telephone: string;
}

export interface TiersPayant {
  assure: string;
  carte?: string;
  employeur?: string;
  taux: number;
  base: number;
}

export interface Paiement extends DocumentBase {
  type: "paiement";
  commandeId: string;
  montant: number;
  mode: ModePaiement;
  caissierId: string;
  sessionId: string;
  reference?: string;
  articles?: { ligneId: string; qte: number }[];
  clientId?: string;
  valideParId?: string;
  prepaye?: true;
  libelle?: string;
  tiersPayant?: TiersPayant;
  momo?: DemandeMomoPayee;
  operateur?: string;
  moyen?: string;
  banque?: string;
  recu?: number;
  rendu?: number;
}

export interface Cloture extends DocumentBase {
  type: "cloture";
  commandeId: string;
  /** Main order of the bill that it was settled with, itself for that one; missing when it was closed by itself. */
  dansCommandeId?: string;
}

export interface Fusion extends DocumentBase {
  type: "fusion";
  commandeId: string;
  dansCommandeId: string;
}

export interface Transfert extends DocumentBase {
  type: "transfert";
  commandeId: string;
  deTableId: string;
  versTableId: string;
  numero: number;
}

export type StatutPreparation = "preparation" | "prete" | "servie";

export interface Etat extends DocumentBase {
  type: "etat";
  ligneId: string;
  statut: StatutPreparation;
}

export interface Rupture extends DocumentBase {
  type: "rupture";
  produitId: string;
}

export interface LigneTicket {
  nom: string;
  qte: number;
  prix: number;
  /** Stored when rounding each of the lines printed as this row makes it other than `prix` × `qte`. */
  montant?: number;
  series?: string[];
  garantie?: number;
  /** Staff who performed the service. */
  pour?: string;
}

export interface PaiementTicket {
  mode: ModePaiement;
  montant: number;
  reference?: string;
  client?: string;
  recu?: number;
  rendu?: number;
  libelle?: string;
  prepaye?: true;
}

export interface FideliteTicket {
  clientId: string;
  client: string;
  gagnes: number;
  utilises: number;
  solde: number;
}

export interface Ticket extends DocumentBase {
  type: "ticket";
  numero: string;
  commandeId: string;
  commandes: string[];
  table: string;
  service?: ModeEmporter;
  serveur: string;
  caissierId: string;
  lignes: LigneTicket[];
  brut: number;
  remise: number;
  net: number;
  tva?: { taux: number; ht: number; montant: number };
  paiements: PaiementTicket[];
  fidelite?: FideliteTicket;
  economies?: number;
  client?: { id: string; nom: string };
  /** Part of `remise` that sessions of packages paid. */
  forfaits?: { montant: number; numeros: string[] };
}

export interface Fidelite extends DocumentBase {
  type: "fidelite";
  nature: "vente" | "retour";
  clientId: string;
  gagnes: number;
  utilises: number;
  montant: number;
  ticketId: string;
  ticketNumero: string;
}

export type ModeEmporter = "emporter" | "livraison" | "comptoir";

export interface ClientEmporter {
  nom: string;
  telephone?: string;
  adresse?: string;
}

export interface Emporter extends DocumentBase {
  type: "emporter";
  mode: ModeEmporter;
  numero: string;
  client: ClientEmporter;
  heure?: string;
  note?: string;
}

export type EtapeEmporter = "prete" | "depart" | "remis" | "annule";

export interface SuiviEmporter extends DocumentBase {
  type: "suivi_emporter";
  emporterId: string;
  statut: EtapeEmporter;
  livreur?: string;
}

/** A customer order, or a layaway when it has an `echeance`. */
export interface CommandeClient extends DocumentBase {
  type: "commande_client";
  commandeId: string;
  numero: string;
  mode: "retrait" | "livraison";
  client: ClientEmporter;
  heure?: string;
  echeance?: string;
  note?: string;
}

export interface Retour extends DocumentBase {
  type: "retour";
  numero: string;
  ticketId: string;
  ticketNumero: string;
  commandeId: string;
  lignes: { ligneId: string; nom: string; qte: number; prix: number }[];
  series?: NumeroSerie[];
  montant: number;
  mode: "especes" | "momo" | "carte" | "avoir";
  motif: string;
  clientId?: string;
  sessionId?: string;
  operateur?: string;
  conso?: ConsommationArticle[];
  valideParId?: string;
}

export interface Client extends DocumentBase {
  type: "client";
  nom: string;
  telephone: string;
  note: string;
  /** Credit limit of the tab; 0: no credit. */
  plafond: number;
  actif?: boolean;
  genre?: "entreprise";
  contact?: string;
  niu?: string;
  email?: string;
  adresse?: string;
  /** MM-DD. */
  anniversaire?: string;
  carte?: string;
  tarif?: "demiGros" | "gros";
  assureur?: { taux: number };
  sansMessages?: true;
}

export interface FicheClient extends Omit<Client, "type"> {
  type: "fiche_client";
  clientId: string;
}

export interface Reglement extends DocumentBase {
  type: "reglement";
  clientId: string;
  montant: number;
  mode: ModeEncaissement;
  reference?: string;
  caissierId: string;
  sessionId: string;
  momo?: DemandeMomoPayee;
  operateur?: string;
  /** Absent: settles the tab. */
  nature?: "prepaiement" | "acompte";
  reservationId?: string;
}

/** An article ordered and not yet written as a line. */
export interface ArticleCommande extends ArticleVendu {
  composition?: ConsommationArticle[];
  formule?: boolean;
  /** Line already sent that this article goes with (a mixer given with a bottle). */
  rattacheA?: string;
  servis?: ArticleServi[];
}

export interface ArticleServi {
  produitId: string;
  nom: string;
  qte?: number;
  station: string;
  composition?: ConsommationArticle[];
  diluant?: true;
}

export interface EnvoiCaisse extends DocumentBase {
  type: "envoi_caisse";
  nature: "commande" | "addition";
  commandeId: string;
  tableId: string;
  articles?: ArticleCommande[];
  total: number;
  demandeId?: string;
  repriseDe?: string;
}

export interface FinEnvoi extends DocumentBase {
  type: "envoi_caisse_fin";
  envoiId: string;
  statut: "validee" | "refusee" | "retiree" | "imprimee";
  motif?: string;
  retires?: string[];
}

/** Written by the table page, outside the application. */
export interface DemandeTable extends DocumentBase {
  type: "demande_table";
  tableId: string;
  articles: {
    produitId: string;
    nom: string;
    qte: number;
    selection?: Record<string, string[]>;
    note?: string;
  }[];
  nom?: string;
}

export interface EtapeDemande extends DocumentBase {
  type: "demande_etape";
  demandeId: string;
  statut: string;
  motif?: string;
  commandeId?: string;
}

/** Written by the table page, outside the application. */
export interface AppelTable extends DocumentBase {
  type: "appel_table";
  tableId: string;
  motif: string;
  paiement?: "especes" | "momo" | "carte";
}

export interface FinAppel extends DocumentBase {
  type: "appel_fin";
  appelId: string;
}

export interface Campagne extends DocumentBase {
  type: "campagne";
  nom: string;
  message: string;
  [champ: string]: unknown;
}

export interface EnvoiCampagne extends DocumentBase {
  type: "campagne_envoi";
  campagneId: string;
  clientId: string;
}

export interface Ordonnance extends DocumentBase {
  type: "ordonnance";
  numero: string;
  commandeId: string;
  prescripteur: string;
  patient: { nom: string; age?: number; telephone?: string };
  dateOrdonnance: string;
  lignes: { produitId: string; nom: string; qte: number; liste?: string }[];
  valideParId?: string;
}

export interface LigneDevis {
  produitId?: string;
  nom: string;
  prix: number;
  qte: number;
}

export interface Proforma extends DocumentBase {
  type: "proforma";
  numero: string;
  client: BlocClient & { entreprise?: string; niu?: string; adresse?: string };
  objet?: string;
  lignes: LigneDevis[];
  remise?: number;
  validiteJours: number;
  note?: string;
}

export interface ModifProforma extends Omit<Proforma, "type" | "numero"> {
  type: "proforma_modif";
  proformaId: string;
}

export interface EtapeProforma extends DocumentBase {
  type: "proforma_etape";
  proformaId: string;
  etape: "envoye" | "accepte" | "refuse" | "vente";
  commandeId?: string;
}

export interface Livraison extends DocumentBase {
  type: "livraison";
  numero: string;
  commandeId: string;
  ticket?: string;
  client?: BlocClient & { entreprise?: string; niu?: string; adresse?: string };
  lignes: { ligneId: string; nom: string; qte: number }[];
  vendues: { ligneId: string; nom: string; qte: number }[];
  transport?: string;
  note?: string;
}
