/*
 * Ties each type of document to its list in the central store, its shape and its order, and each
 * operation also to its guards. Those are plain selectors, or functions that get what a device
 * currently needs and return a selector or undefined. `as const satisfies` keeps the literal names
 * and exact shapes, from which collections.ts and Documents derive the types of the lists and
 * records. The guards named here have to stand before OPERATIONS, which reads them as the module
 * loads.
 */
import * as atelier from "./atelier";
import * as caisse from "./caisse";
import * as catalogue from "./catalogue";
import type { TypeDe } from "./formes";
import { depuis, type Garde, parmi, present, RECENTS, TOUJOURS } from "./gardes";
import { type Ordre, parCreation, parNom, parNumero, parOrdre, parRole } from "./ordres";
import * as parametres from "./parametres";
import * as personnel from "./personnel";
import * as reservations from "./reservations";
import * as stock from "./stock";
import * as ventes from "./ventes";

/**
 * Only a constraint for `satisfies`: the entries keep their own narrower types. Were the tables
 * annotated with it instead, liste would widen from "produits" to string, and
 * DocumentsParCollection, which makes its keys of those literals, would lose the name of every
 * list.
 */
interface Definition {
  /** The list of the central store. */
  liste: string;
  /**
   * Asks for no more than a type among the fields, which is enough to refuse a mere part such as
   * tarifTemps when it compiles. The name given to documentDe isn't compared with the key of the
   * table: "travail_etape" has to be written alike in both places.
   */
  forme: { champs: { type: object } };
  /** By id unless given. */
  ordre?: Ordre;
}

/** What describes the establishment, changed in place. On a paired device only the server writes it. */
export const CATALOGUE = {
  parametres: { liste: "parametres", forme: parametres.documentParametres },
  utilisateur: { liste: "utilisateurs", forme: catalogue.utilisateur, ordre: parRole },
  categorie: { liste: "categories", forme: catalogue.categorie, ordre: parOrdre },
  produit: { liste: "produits", forme: catalogue.produit, ordre: parNom },
  table: { liste: "tables", forme: catalogue.table, ordre: parOrdre },
  article: { liste: "articles", forme: catalogue.article, ordre: parNom },
  fournisseur: { liste: "fournisseurs", forme: catalogue.fournisseur, ordre: parNom },
  promotion: { liste: "promotions", forme: catalogue.promotion, ordre: parNom },
  forfait: { liste: "forfaits", forme: catalogue.forfait, ordre: parNom },
  modele: { liste: "modeles", forme: catalogue.modele },
  ressource: { liste: "ressources", forme: catalogue.ressource, ordre: parOrdre },
} as const satisfies Record<string, Definition>;

/** The next Z report reads them. */
export const depuisZ = depuis("z");
/**
 * Narrower than depuisStock below: of the lines, this one takes those that have conso, whereas
 * cancellations and returns are taken without that condition.
 */
const consommations = depuis("stock", { conso: present });
/** As long as the lines that they undo, though they moved no stock: what was given back once isn't given back again. */
const depuisStock = depuis("stock");
/**
 * Has no date, so what carries serial numbers is kept whatever its age. It serves as a guard by
 * itself for lines, cancellations and returns, and inside $elemMatch for the lines of a ticket.
 * That second use needs a plain selector: a guard that is a function couldn't stand there.
 */
const avecSeries = { series: present };
/**
 * The ways of paying in modeEncaissement without "especes". Payments and returns share it, so that
 * money received and money given back are kept over the same span: one without the other would
 * shift the balance of an account. "ardoise" isn't here, as payments have a guard of its own for
 * it. No payment could meet both, which shows that the guards of a list are alternatives.
 */
const soldesComptes = depuis("comptes", { mode: parmi(["momo", "carte", "virement", "cheque"]) });
/**
 * Without balles, or with an empty produits, the length is undefined or 0 and the guard selects
 * nothing. Otherwise it takes whatever was created from balles.depuis on, that instant included,
 * comparing creeLe as text. It doesn't look at the product: cancellations and returns use it as it
 * is, while lines have a variant in OPERATIONS that also asks for one of balles.produits.
 */
const balles: Garde = ({ balles }) =>
  balles?.produits.length ? { creeLe: { $gte: balles.depuis } } : undefined;
/**
 * The third argument names the field that is compared: an appointment counts by when it begins,
 * not by when it was entered, so one made long ago for next week is still kept. Changes and steps
 * go by their own debut as well. Orders of clients do the same with heure.
 */
const aVenir = depuis("historique", {}, "debut");
/** Paid ahead. Those of the past come once the screens are open. */
const acomptes: Garde = ({ stock }) => (stock ? { commandeId: present } : undefined);
/**
 * Goes by the departure, so a long stay isn't dropped for having begun early. One of the two
 * guards is enough, so the earlier start decides: if history began on 10 June and the month on 1
 * June, a departure on 3 June would be kept by the second. It is a list already, and the entries
 * below take it without brackets.
 */
const sejours = [depuis("historique", {}, "depart"), depuis("mois", {}, "depart")];

/**
 * Depends on a flag and on no date: with it, all purchases paid from the till are kept; without
 * it, one is kept only if another guard of mouvement_caisse takes it, as "achat" isn't in
 * CAISSE_DURABLE. Inside the arrow, achats is the flag and hides the constant of the same name.
 */
const achats: Garde = ({ achats }) => (achats ? { nature: "achat" } : undefined);

/** Cash that is owed to somebody since, or that stands elsewhere. */
const CAISSE_DURABLE: readonly caisse.NatureCaisse[] = [
  ...(["remboursement", "avance", "pourboire", "caution", "consigne", "autre"] as const),
  ...(["depot", "appoint"] as const),
];

/** What happens: a change is a new document. `garde` says which ones outlive the days of history that a device keeps. */
export const OPERATIONS = {
  commande: { liste: "commandes", forme: ventes.commande, ordre: parCreation, garde: RECENTS },
  ligne: {
    liste: "lignes",
    forme: ventes.ligne,
    ordre: parCreation,
    garde: [
      depuisZ,
      consommations,
      avecSeries,
      { forfait: present },
      ({ balles }) =>
        balles?.produits.length
          ? { produitId: parmi(balles.produits), creeLe: { $gte: balles.depuis } }
          : undefined,
    ],
  },
  annulation: {
    liste: "annulations",
    forme: ventes.annulation,
    garde: [depuisZ, depuisStock, avecSeries, balles],
  },
  transfert: { liste: "transferts", forme: ventes.transfert, garde: RECENTS },
  fusion: { liste: "fusions", forme: ventes.fusion, garde: RECENTS },
  commande_nom: { liste: "nomsCommandes", forme: ventes.nomCommande, garde: RECENTS },
  remise: { liste: "remises", forme: ventes.remise, garde: [depuisZ, { forfait: present }] },
  paiement: {
    liste: "paiements",
    forme: ventes.paiement,
    ordre: parCreation,
    garde: [depuisZ, { mode: "ardoise" }, soldesComptes],
  },
  cloture: {
    liste: "clotures",
    forme: ventes.cloture,
    garde: [
      ({ misesDeCote }) =>
        misesDeCote?.toutes.length ? { commandeId: parmi(misesDeCote.toutes) } : undefined,
    ],
  },
  ticket: {
    liste: "tickets",
    forme: ventes.ticket,
    ordre: parCreation,
    garde: [
      depuisZ,
      { lignes: { $elemMatch: avecSeries } },
      // Last month's statements of insurers name them.
      depuis("mois", { paiements: { $elemMatch: { mode: "ardoise" } } }),
    ],
  },
  retour: {
    liste: "retours",
    forme: ventes.retour,
    garde: [depuisZ, { mode: "avoir" }, depuisStock, avecSeries, balles, soldesComptes],
  },
  ordonnance: { liste: "ordonnances", forme: ventes.ordonnance, garde: [TOUJOURS] },

  etat: { liste: "etats", forme: ventes.etat, garde: RECENTS },
  rupture: { liste: "ruptures", forme: ventes.rupture, garde: [TOUJOURS] },
  quart: { liste: "quarts", forme: atelier.quart, ordre: parCreation, garde: RECENTS },
  quart_fin: { liste: "finsQuarts", forme: atelier.finQuart, garde: RECENTS },
  demande_table: { liste: "demandesTable", forme: ventes.demandeTable, garde: RECENTS },
  demande_etape: { liste: "etapesDemandes", forme: ventes.etapeDemande, garde: RECENTS },
  appel_table: { liste: "appelsTable", forme: ventes.appelTable, garde: RECENTS },
  appel_fin: { liste: "finsAppels", forme: ventes.finAppel, garde: RECENTS },
  envoi_caisse: { liste: "envoisCaisse", forme: ventes.envoiCaisse, ordre: parCreation, garde: RECENTS },
  envoi_caisse_fin: { liste: "finsEnvois", forme: ventes.finEnvoi, ordre: parCreation, garde: RECENTS },
  emporter: { liste: "emporters", forme: ventes.emporter, garde: RECENTS },
  suivi_emporter: {
    liste: "suivisEmporter",
    forme: ventes.suiviEmporter,
    garde: [
      ({ misesDeCote }) =>
        misesDeCote?.fiches.length ? { emporterId: parmi(misesDeCote.fiches) } : undefined,
    ],
  },
  commande_client: {
    liste: "commandesClients",
    forme: ventes.commandeClient,
    garde: [{ echeance: present }, depuis("historique", {}, "heure")],
  },

  session: { liste: "sessions", forme: caisse.session, garde: [TOUJOURS] },
  fermeture: { liste: "fermetures", forme: caisse.fermeture, garde: [TOUJOURS] },
  mouvement_caisse: {
    liste: "mouvementsCaisse",
    forme: caisse.mouvementCaisse,
    garde: [
      depuisZ,
      { nature: parmi(CAISSE_DURABLE) },
      achats,
      { demandeId: present },
      { paieId: present },
      { evenementId: present },
    ],
  },
  rapport_z: { liste: "rapportsZ", forme: caisse.rapportZ, ordre: parNumero, garde: [TOUJOURS] },
  cloture_journee: { liste: "cloturesJournee", forme: caisse.clotureJournee, garde: [TOUJOURS] },
  mouvement_tresorerie: {
    liste: "mouvementsTresorerie",
    forme: caisse.mouvementTresorerie,
    garde: [TOUJOURS],
  },
  audit: { liste: "audits", forme: caisse.audit, ordre: parCreation, garde: RECENTS },

  client: { liste: "clients", forme: ventes.client, ordre: parCreation, garde: [TOUJOURS] },
  fiche_client: { liste: "fichesClients", forme: ventes.ficheClient, ordre: parCreation, garde: [TOUJOURS] },
  reglement: { liste: "reglements", forme: ventes.reglement, ordre: parCreation, garde: [TOUJOURS, depuisZ] },
  fidelite: { liste: "fidelites", forme: ventes.fidelite, garde: [TOUJOURS] },
  campagne: { liste: "campagnes", forme: ventes.campagne, garde: RECENTS },
  campagne_envoi: { liste: "envoisCampagnes", forme: ventes.envoiCampagne, garde: RECENTS },

  mouvement: { liste: "mouvements", forme: stock.mouvement, ordre: parCreation, garde: [TOUJOURS] },
  inventaire: { liste: "inventaires", forme: stock.inventaire, ordre: parCreation, garde: [TOUJOURS] },
  cout_article: { liste: "coutsArticles", forme: stock.coutArticle, garde: [TOUJOURS] },
  transfert_stock: { liste: "transfertsStock", forme: stock.transfertStock, garde: [TOUJOURS] },
  rappel_lot: { liste: "rappelsLots", forme: stock.rappelLot, garde: [TOUJOURS] },
  balle: { liste: "balles", forme: stock.balle, garde: [TOUJOURS] },
  balle_fin: { liste: "finsBalles", forme: stock.finBalle, garde: [TOUJOURS] },

  bon: { liste: "bons", forme: stock.bon, ordre: parCreation, garde: [TOUJOURS] },
  bon_modif: { liste: "modifsBons", forme: stock.modifBon, garde: [TOUJOURS] },
  bon_envoi: { liste: "envoisBons", forme: stock.envoiBon, garde: [TOUJOURS] },
  bon_cloture: { liste: "cloturesBons", forme: stock.clotureBon, garde: [TOUJOURS] },
  facture_fournisseur: {
    liste: "facturesFournisseurs",
    forme: stock.factureFournisseur,
    garde: [TOUJOURS],
  },
  reception_facturee: {
    liste: "receptionsFacturees",
    forme: stock.receptionFacturee,
    garde: [TOUJOURS],
  },
  reglement_fournisseur: {
    liste: "reglementsFournisseurs",
    forme: stock.reglementFournisseur,
    garde: [TOUJOURS],
  },
  demande_achat: { liste: "demandesAchat", forme: stock.demandeAchat, garde: [TOUJOURS] },
  demande_achat_decision: {
    liste: "decisionsDemandesAchat",
    forme: stock.decisionDemandeAchat,
    garde: [TOUJOURS],
  },
  demande_achat_bon: { liste: "bonsDemandesAchat", forme: stock.bonDemandeAchat, garde: [TOUJOURS] },

  proforma: { liste: "devisInitiaux", forme: ventes.proforma, garde: [TOUJOURS] },
  proforma_modif: { liste: "modifsDevis", forme: ventes.modifProforma, garde: [TOUJOURS] },
  proforma_etape: { liste: "etapesDevis", forme: ventes.etapeProforma, garde: [TOUJOURS] },
  livraison: { liste: "livraisons", forme: ventes.livraison, garde: [TOUJOURS] },

  rdv: { liste: "rdvs", forme: reservations.rdv, garde: [acomptes, aVenir] },
  rdv_modif: { liste: "rdvModifs", forme: reservations.modifRdv, garde: [aVenir] },
  rdv_etape: { liste: "rdvEtapes", forme: reservations.etapeRdv, garde: [aVenir] },
  attente: { liste: "attentes", forme: reservations.attente, garde: RECENTS },
  attente_fin: { liste: "finsAttente", forme: reservations.finAttente, garde: RECENTS },
  reservation: { liste: "reservations", forme: reservations.reservation, garde: [aVenir] },
  reservation_modif: { liste: "reservationModifs", forme: reservations.modifReservation, garde: [aVenir] },
  reservation_etape: { liste: "reservationEtapes", forme: reservations.etapeReservation, garde: [aVenir] },
  evenement: { liste: "evenements", forme: reservations.evenement, garde: [TOUJOURS] },
  evenement_modif: { liste: "evenementModifs", forme: reservations.modifEvenement, garde: [TOUJOURS] },
  evenement_etape: { liste: "evenementEtapes", forme: reservations.etapeEvenement, garde: [TOUJOURS] },
  sejour: { liste: "sejours", forme: reservations.sejour, garde: sejours },
  sejour_modif: { liste: "sejourModifs", forme: reservations.modifSejour, garde: sejours },
  sejour_etape: { liste: "sejourEtapes", forme: reservations.etapeSejour, garde: sejours },
  menage: { liste: "menages", forme: reservations.menage, garde: RECENTS },
  invite: { liste: "invites", forme: reservations.invite, garde: RECENTS },
  invite_arrivee: { liste: "arriveesInvites", forme: reservations.arriveeInvite, garde: RECENTS },

  travail: { liste: "travaux", forme: atelier.travail, garde: [TOUJOURS] },
  travail_modif: { liste: "travailModifs", forme: atelier.modifTravail, garde: [TOUJOURS] },
  travail_etape: { liste: "travailEtapes", forme: atelier.etapeTravail, garde: [TOUJOURS] },
  seance: { liste: "seances", forme: atelier.seance, garde: RECENTS },
  seance_etape: { liste: "seanceEtapes", forme: atelier.etapeSeance, garde: RECENTS },

  employe: { liste: "employes", forme: personnel.employe, ordre: parNom, garde: [TOUJOURS] },
  employe_modif: { liste: "modifsEmployes", forme: personnel.modifEmploye, garde: [TOUJOURS] },
  document_employe: { liste: "documentsEmployes", forme: personnel.documentEmploye, garde: [TOUJOURS] },
  document_employe_retrait: {
    liste: "retraitsDocumentsEmployes",
    forme: personnel.retraitDocumentEmploye,
    garde: [TOUJOURS],
  },
  pointage: { liste: "pointages", forme: personnel.pointage, ordre: parCreation, garde: [TOUJOURS] },
  absence: { liste: "absences", forme: personnel.absence, garde: [TOUJOURS] },
  absence_annulation: {
    liste: "annulationsAbsences",
    forme: personnel.annulationAbsence,
    garde: [TOUJOURS],
  },
  retard: { liste: "retards", forme: personnel.retard, garde: [TOUJOURS] },
  retard_annulation: { liste: "annulationsRetards", forme: personnel.annulationRetard, garde: [TOUJOURS] },
  avance_salaire: { liste: "avancesSalaire", forme: personnel.avanceSalaire, garde: [TOUJOURS] },
  avance_salaire_annulation: {
    liste: "annulationsAvances",
    forme: personnel.annulationAvance,
    garde: [TOUJOURS],
  },
  planning: { liste: "plannings", forme: personnel.planning, garde: [TOUJOURS] },
  reglages_personnel: {
    liste: "reglagesPersonnel",
    forme: personnel.reglagesPersonnel,
    ordre: parCreation,
    garde: [TOUJOURS],
  },
  paie: { liste: "paies", forme: personnel.paie, garde: [TOUJOURS] },
  paie_annulation: { liste: "annulationsPaies", forme: personnel.annulationPaie, garde: [TOUJOURS] },
  paie_reglement: { liste: "reglementsPaies", forme: personnel.reglementPaie, garde: [TOUJOURS] },
} as const satisfies Record<string, Definition & { garde: readonly Garde[] }>;

/**
 * What other documents complete, cancel or end. Without those it would be open again, and somebody would act on it: they
 * reach a device before it, and leave it after.
 */
export const OUVRANTS: ReadonlySet<string> = new Set<keyof typeof OPERATIONS>([
  ...(["commande", "ligne", "ticket", "commande_client", "emporter", "envoi_caisse"] as const),
  ...(["demande_table", "appel_table", "quart", "seance", "invite", "campagne"] as const),
  ...(["rdv", "reservation", "sejour", "attente"] as const),
]);

/** Every type of document: a new one is entered here, and nowhere else. */
export const DEFINITIONS = { ...CATALOGUE, ...OPERATIONS };

/**
 * Taken from the keys, so an entry added to the table is in the type with no change here.
 */
export type TypeCatalogue = keyof typeof CATALOGUE;
/**
 * Names of types, not of lists: "commande", not "commandes". ACQUIS and OUVRANTS are typed with
 * these keys, so a misspelt name there doesn't compile, but nothing asks for a new type to be
 * entered in them.
 */
export type TypeOperation = keyof typeof OPERATIONS;
/**
 * Matches the keys of DEFINITIONS. A name has to stand in one table only: DEFINITIONS spreads
 * OPERATIONS last, so its entry would replace that of the catalogue.
 */
export type TypeDocument = TypeCatalogue | TypeOperation;

/** The document of each type. */
export type Documents = { [T in TypeDocument]: TypeDe<(typeof DEFINITIONS)[T]["forme"]> };
