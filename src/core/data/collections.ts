import type { Collection, Collections } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";

/** The list of the central store that holds each document type. */
export const COLLECTION_PAR_TYPE = {
  parametres: "parametres",
  utilisateur: "utilisateurs",
  categorie: "categories",
  produit: "produits",
  table: "tables",
  commande: "commandes",
  ligne: "lignes",
  etat: "etats",
  quart: "quarts",
  quart_fin: "finsQuarts",
  employe: "employes",
  employe_modif: "modifsEmployes",
  document_employe: "documentsEmployes",
  document_employe_retrait: "retraitsDocumentsEmployes",
  pointage: "pointages",
  absence: "absences",
  absence_annulation: "annulationsAbsences",
  retard: "retards",
  retard_annulation: "annulationsRetards",
  demande_table: "demandesTable",
  cloture_journee: "cloturesJournee",
  mouvement_tresorerie: "mouvementsTresorerie",
  demande_etape: "etapesDemandes",
  appel_table: "appelsTable",
  appel_fin: "finsAppels",
  envoi_caisse: "envoisCaisse",
  envoi_caisse_fin: "finsEnvois",
  avance_salaire: "avancesSalaire",
  avance_salaire_annulation: "annulationsAvances",
  planning: "plannings",
  reglages_personnel: "reglagesPersonnel",
  paie: "paies",
  paie_annulation: "annulationsPaies",
  paie_reglement: "reglementsPaies",
  annulation: "annulations",
  remise: "remises",
  paiement: "paiements",
  cloture: "clotures",
  session: "sessions",
  fermeture: "fermetures",
  mouvement_caisse: "mouvementsCaisse",
  emporter: "emporters",
  suivi_emporter: "suivisEmporter",
  rupture: "ruptures",
  audit: "audits",
  article: "articles",
  mouvement: "mouvements",
  inventaire: "inventaires",
  cout_article: "coutsArticles",
  fournisseur: "fournisseurs",
  promotion: "promotions",
  forfait: "forfaits",
  modele: "modeles",
  retour: "retours",
  commande_client: "commandesClients",
  transfert_stock: "transfertsStock",
  balle: "balles",
  balle_fin: "finsBalles",
  ressource: "ressources",
  rdv: "rdvs",
  rdv_modif: "rdvModifs",
  rdv_etape: "rdvEtapes",
  reservation: "reservations",
  reservation_modif: "reservationModifs",
  reservation_etape: "reservationEtapes",
  campagne: "campagnes",
  campagne_envoi: "envoisCampagnes",
  attente: "attentes",
  attente_fin: "finsAttente",
  evenement: "evenements",
  evenement_modif: "evenementModifs",
  evenement_etape: "evenementEtapes",
  sejour: "sejours",
  sejour_modif: "sejourModifs",
  sejour_etape: "sejourEtapes",
  menage: "menages",
  ordonnance: "ordonnances",
  rappel_lot: "rappelsLots",
  travail: "travaux",
  travail_modif: "travailModifs",
  travail_etape: "travailEtapes",
  seance: "seances",
  seance_etape: "seanceEtapes",
  invite: "invites",
  invite_arrivee: "arriveesInvites",
  proforma: "proformas",
  proforma_modif: "proformaModifs",
  proforma_etape: "proformaEtapes",
  livraison: "livraisons",
  facture_fournisseur: "facturesFournisseurs",
  reglement_fournisseur: "reglementsFournisseurs",
  bon: "bons",
  bon_cloture: "cloturesBons",
  bon_modif: "modifsBons",
  bon_envoi: "envoisBons",
  demande_achat: "demandesAchat",
  demande_achat_decision: "decisionsDemandesAchat",
  demande_achat_bon: "bonsDemandesAchat",
  transfert: "transferts",
  fusion: "fusions",
  commande_nom: "nomsCommandes",
  client: "clients",
  fiche_client: "fichesClients",
  reglement: "reglements",
  fidelite: "fidelites",
  ticket: "tickets",
  rapport_z: "rapportsZ",
} as const satisfies Record<string, Collection>;

export const COLLECTIONS = Object.values(COLLECTION_PAR_TYPE) as Collection[];

/** What describes the establishment. On a paired device only the server writes it. */
export const COLLECTIONS_CATALOGUE: ReadonlySet<Collection> = new Set([
  "parametres",
  "utilisateurs",
  "categories",
  "produits",
  "tables",
  "articles",
  "fournisseurs",
  "promotions",
  "forfaits",
  "modeles",
  "ressources",
]);

export const COLLECTIONS_VIDES = Object.fromEntries(
  COLLECTIONS.map((collection) => [collection, []]),
) as unknown as Collections;

type Comparer = (a: DocumentBase, b: DocumentBase) => number;
type Champs = DocumentBase & { nom?: string; role?: string; ordre?: number; numero?: number };

export const comparerFrancais = new Intl.Collator("fr").compare;
const RANG_ROLES = ["proprietaire", "gerant", "caissier", "serveur", "barman", "cuisinier", "comptable"];

const parTexte = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);
const parCreeLe: Comparer = (a, b) => parTexte(a.creeLe ?? "", b.creeLe ?? "");
const parNom = (a: Champs, b: Champs) => comparerFrancais(a.nom ?? "", b.nom ?? "");
const parOrdre = (a: Champs, b: Champs) => (a.ordre ?? 0) - (b.ordre ?? 0);
const parRole = (a: Champs, b: Champs) => RANG_ROLES.indexOf(a.role ?? "") - RANG_ROLES.indexOf(b.role ?? "");

const ORDRES: Partial<Record<Collection, Comparer>> = {
  utilisateurs: (a, b) => parRole(a, b) || parNom(a, b),
  categories: parOrdre,
  tables: parOrdre,
  ressources: parOrdre,
  produits: parNom,
  employes: parNom,
  articles: parNom,
  fournisseurs: parNom,
  promotions: parNom,
  forfaits: parNom,
  commandes: parCreeLe,
  lignes: parCreeLe,
  quarts: parCreeLe,
  pointages: parCreeLe,
  reglagesPersonnel: parCreeLe,
  paiements: parCreeLe,
  audits: parCreeLe,
  mouvements: parCreeLe,
  inventaires: parCreeLe,
  bons: parCreeLe,
  clients: parCreeLe,
  fichesClients: parCreeLe,
  reglements: parCreeLe,
  tickets: parCreeLe,
  rapportsZ: (a: Champs, b: Champs) => (a.numero ?? 0) - (b.numero ?? 0),
};

const parId: Comparer = (a, b) => parTexte(a._id, b._id);

/** Total order of a list: documents of equal rank follow their ids, as the database lists them. */
export function ordreCollection(collection: string): Comparer {
  const ordre = ORDRES[collection as Collection];
  return ordre ? (a, b) => ordre(a, b) || parId(a, b) : parId;
}
