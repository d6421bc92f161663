import type { EtapeSeance, EtapeTravail, FinQuart, ModifTravail, Quart, Seance, Travail } from "./atelier";
import type {
  Audit,
  ClotureJournee,
  Fermeture,
  MouvementCaisse,
  MouvementTresorerie,
  RapportZ,
  Session,
} from "./caisse";
import type {
  Article,
  Categorie,
  Forfait,
  Fournisseur,
  Modele,
  Produit,
  Promotion,
  Ressource,
  Table,
  Utilisateur,
} from "./catalogue";
import type { DocumentBase } from "./commun";
import type { ParametresEtablissement } from "./parametres";
import type {
  Absence,
  AnnulationAbsence,
  AnnulationAvance,
  AnnulationPaie,
  AnnulationRetard,
  AvanceSalaire,
  DocumentEmploye,
  Employe,
  ModifEmploye,
  Paie,
  Planning,
  Pointage,
  ReglagesPersonnel,
  ReglementPaie,
  Retard,
  RetraitDocumentEmploye,
} from "./personnel";
import type {
  ArriveeInvite,
  Attente,
  EtapeEvenement,
  EtapeRdv,
  EtapeReservation,
  EtapeSejour,
  Evenement,
  FinAttente,
  Invite,
  Menage,
  ModifEvenement,
  ModifRdv,
  ModifReservation,
  ModifSejour,
  Rdv,
  Reservation,
  Sejour,
} from "./reservations";
import type {
  Balle,
  Bon,
  BonDemandeAchat,
  ClotureBon,
  CoutArticle,
  DecisionDemandeAchat,
  DemandeAchat,
  EnvoiBon,
  FactureFournisseur,
  FinBalle,
  Inventaire,
  ModifBon,
  Mouvement,
  RappelLot,
  ReglementFournisseur,
  TransfertStock,
} from "./stock";
import type {
  Annulation,
  AppelTable,
  Campagne,
  Client,
  Cloture,
  Commande,
  CommandeClient,
  DemandeTable,
  Emporter,
  EnvoiCaisse,
  EnvoiCampagne,
  EtapeDemande,
  EtapeProforma,
  Etat,
  FicheClient,
  Fidelite,
  FinAppel,
  FinEnvoi,
  Fusion,
  Ligne,
  Livraison,
  ModifProforma,
  NomCommande,
  Ordonnance,
  Paiement,
  Proforma,
  Reglement,
  Remise,
  Retour,
  Rupture,
  SuiviEmporter,
  Ticket,
  Transfert,
} from "./ventes";

export type DocumentParametres = DocumentBase & ParametresEtablissement & { type: "parametres" };

/** The document type of each list of the central store. */
export interface DocumentsParCollection {
  parametres: DocumentParametres;
  utilisateurs: Utilisateur;
  categories: Categorie;
  produits: Produit;
  tables: Table;
  commandes: Commande;
  lignes: Ligne;
  etats: Etat;
  quarts: Quart;
  finsQuarts: FinQuart;
  employes: Employe;
  modifsEmployes: ModifEmploye;
  documentsEmployes: DocumentEmploye;
  retraitsDocumentsEmployes: RetraitDocumentEmploye;
  pointages: Pointage;
  absences: Absence;
  annulationsAbsences: AnnulationAbsence;
  retards: Retard;
  annulationsRetards: AnnulationRetard;
  demandesTable: DemandeTable;
  cloturesJournee: ClotureJournee;
  mouvementsTresorerie: MouvementTresorerie;
  etapesDemandes: EtapeDemande;
  appelsTable: AppelTable;
  finsAppels: FinAppel;
  envoisCaisse: EnvoiCaisse;
  finsEnvois: FinEnvoi;
  avancesSalaire: AvanceSalaire;
  annulationsAvances: AnnulationAvance;
  plannings: Planning;
  reglagesPersonnel: ReglagesPersonnel;
  paies: Paie;
  annulationsPaies: AnnulationPaie;
  reglementsPaies: ReglementPaie;
  annulations: Annulation;
  remises: Remise;
  paiements: Paiement;
  clotures: Cloture;
  sessions: Session;
  fermetures: Fermeture;
  mouvementsCaisse: MouvementCaisse;
  emporters: Emporter;
  suivisEmporter: SuiviEmporter;
  ruptures: Rupture;
  audits: Audit;
  articles: Article;
  mouvements: Mouvement;
  inventaires: Inventaire;
  coutsArticles: CoutArticle;
  fournisseurs: Fournisseur;
  promotions: Promotion;
  forfaits: Forfait;
  modeles: Modele;
  retours: Retour;
  commandesClients: CommandeClient;
  transfertsStock: TransfertStock;
  balles: Balle;
  finsBalles: FinBalle;
  ressources: Ressource;
  rdvs: Rdv;
  rdvModifs: ModifRdv;
  rdvEtapes: EtapeRdv;
  reservations: Reservation;
  reservationModifs: ModifReservation;
  reservationEtapes: EtapeReservation;
  campagnes: Campagne;
  envoisCampagnes: EnvoiCampagne;
  attentes: Attente;
  finsAttente: FinAttente;
  evenements: Evenement;
  evenementModifs: ModifEvenement;
  evenementEtapes: EtapeEvenement;
  sejours: Sejour;
  sejourModifs: ModifSejour;
  sejourEtapes: EtapeSejour;
  menages: Menage;
  ordonnances: Ordonnance;
  rappelsLots: RappelLot;
  travaux: Travail;
  travailModifs: ModifTravail;
  travailEtapes: EtapeTravail;
  seances: Seance;
  seanceEtapes: EtapeSeance;
  invites: Invite;
  arriveesInvites: ArriveeInvite;
  proformas: Proforma;
  proformaModifs: ModifProforma;
  proformaEtapes: EtapeProforma;
  livraisons: Livraison;
  facturesFournisseurs: FactureFournisseur;
  reglementsFournisseurs: ReglementFournisseur;
  bons: Bon;
  cloturesBons: ClotureBon;
  modifsBons: ModifBon;
  envoisBons: EnvoiBon;
  demandesAchat: DemandeAchat;
  decisionsDemandesAchat: DecisionDemandeAchat;
  bonsDemandesAchat: BonDemandeAchat;
  transferts: Transfert;
  fusions: Fusion;
  nomsCommandes: NomCommande;
  clients: Client;
  fichesClients: FicheClient;
  reglements: Reglement;
  fidelites: Fidelite;
  tickets: Ticket;
  rapportsZ: RapportZ;
}

export type Collection = keyof DocumentsParCollection;
export type Collections = { readonly [C in Collection]: readonly DocumentsParCollection[C][] };
