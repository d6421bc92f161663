/*
 * Describes the stored documents for stock and purchasing: movements, counts, costs, transfers,
 * recalls, bales, purchase orders, supplier invoices and payments, and purchase requests. No
 * running quantity or balance is kept in these shapes; it has to be worked out from the documents.
 * What happens later to an order, a bale or a request is a document of its own that refers to it
 * by id. Line shapes and the order's common fields are constants declared before the documents
 * that include them, and the exported types follow from them.
 */
import { lots, remplace } from "./commun";
import {
  choix,
  date,
  documentDe,
  facultatif,
  jour,
  liste,
  nombre,
  objet,
  raison,
  type TypeDe,
  texte,
  vrai,
} from "./formes";

/**
 * Exported as a value as well as a type, so other code can use the same list of choices instead of
 * repeating it.
 */
export const natureMouvement = choix(
  "reception",
  "perte",
  "rendu",
  "consigne",
  "reprise",
  "arrivee",
  "envoi",
  "retourFournisseur",
);
export type NatureMouvement = TypeDe<typeof natureMouvement>;

export const motifPerte = choix("casse", "peremption", "offert", "personnel", "vol", "autre");
export type MotifPerte = TypeDe<typeof motifPerte>;

/**
 * One line shape serves each nature of movement, which is why most of its fields are optional.
 */
const ligneMouvement = objet({
  articleId: texte,
  quantite: nombre,
  cout: facultatif(nombre),
  /** Of a delivery. */
  peremption: facultatif(jour),
  lot: facultatif(texte),
  /** Of other goods. */
  lots,
  series: facultatif(liste(texte)),
});
export interface LigneMouvement extends TypeDe<typeof ligneMouvement> {}

/**
 * The shape doesn't link fields to `nature`: a loss without `motif` is accepted, as is a delivery
 * without a supplier. Whoever writes one must fill in what its nature needs. For `consigne`, 6,000
 * of packaging received against 9,000 sent back gives -3,000.
 */
export const mouvement = documentDe("mouvement", {
  nature: natureMouvement,
  lignes: liste(ligneMouvement),
  fournisseur: facultatif(texte),
  fournisseurId: facultatif(texte),
  reference: facultatif(texte),
  bonId: facultatif(texte),
  note: facultatif(raison),
  motif: facultatif(motifPerte),
  avoir: facultatif(nombre),
  /** Deposit on the packaging of a delivery: below 0 where more went back than came. */
  consigne: facultatif(nombre),
  caisseId: facultatif(texte),
  transfertId: facultatif(texte),
  /** The other side of a transfer. */
  etablissement: facultatif(objet({ nom: texte })),
});
export interface Mouvement extends TypeDe<typeof mouvement> {}

/**
 * Both the count and the expected quantity are stored, so the gap can be read later without
 * rebuilding the stock of that moment: `compte` 8 against `theorique` 10 is 2 missing. `remplace`
 * belongs to each line here, not to the whole inventory.
 */
const ligneInventaire = objet({
  articleId: texte,
  compte: nombre,
  theorique: nombre,
  cout: nombre,
  coutMoyen: facultatif(nombre),
  compteLe: facultatif(date),
  /** What was found. */
  lots,
  remplace,
});
export interface LigneInventaire extends TypeDe<typeof ligneInventaire> {}

export const inventaire = documentDe("inventaire", {
  lignes: liste(ligneInventaire),
  note: facultatif(raison),
});
export interface Inventaire extends TypeDe<typeof inventaire> {}

/**
 * Keeping the former cost makes the change readable from this document alone: `ancien` 500 and
 * `cout` 650 is a rise of 150.
 */
export const coutArticle = documentDe("cout_article", { articleId: texte, cout: nombre, ancien: nombre });
export interface CoutArticle extends TypeDe<typeof coutArticle> {}

/** Written by the server: stock sent by another establishment. */
export const transfertStock = documentDe("transfert_stock", {
  numero: texte,
  lignes: liste(
    objet({
      articleId: texte,
      nom: texte,
      quantite: nombre,
      unite: facultatif(texte),
      cout: facultatif(nombre),
      lots,
      series: facultatif(liste(texte)),
    }),
  ),
  depuis: objet({ id: facultatif(texte), nom: texte }),
  note: facultatif(raison),
});
export interface TransfertStock extends TypeDe<typeof transfertStock> {}

/**
 * Names one lot of one article; a recall that touches several lots takes a document for each.
 */
export const rappelLot = documentDe("rappel_lot", { articleId: texte, lot: texte, motif: raison });
export interface RappelLot extends TypeDe<typeof rappelLot> {}

export const balle = documentDe("balle", {
  numero: texte,
  nom: texte,
  categorieId: texte,
  cout: nombre,
  fournisseur: facultatif(texte),
  pieces: facultatif(nombre),
});
export interface Balle extends TypeDe<typeof balle> {}

/**
 * `pieces` is required here though optional in `balle`, so the number may become known only at the
 * end.
 */
export const finBalle = documentDe("balle_fin", { balleId: texte, ca: nombre, pieces: nombre });
export interface FinBalle extends TypeDe<typeof finBalle> {}

const ligneBon = objet({ articleId: texte, quantite: nombre, cout: facultatif(nombre) });
export interface LigneBonCommande extends TypeDe<typeof ligneBon> {}

/**
 * The supplier's name is required and the id isn't, so an order can go to a supplier who has no
 * record.
 */
const champsBon = {
  fournisseurId: facultatif(texte),
  fournisseur: texte,
  telephone: facultatif(texte),
  lignes: liste(ligneBon),
  livraison: facultatif(jour),
  note: facultatif(raison),
};

/**
 * `brouillon` is either `vrai` or absent: test for its presence rather than for a false value.
 */
export const bon = documentDe("bon", { ...champsBon, numero: texte, brouillon: facultatif(vrai) });
export interface BonCommande extends TypeDe<typeof bon> {}

/**
 * Repeats the full order, lines included, but neither `numero` nor `brouillon`, which a change
 * therefore can't alter.
 */
export const modifBon = documentDe("bon_modif", { ...champsBon, bonId: texte, remplace });
export interface ModifBonCommande extends TypeDe<typeof modifBon> {}

/**
 * Records only that the order went out and how, not the content that was sent.
 */
export const envoiBon = documentDe("bon_envoi", {
  bonId: texte,
  canal: choix("whatsapp", "pdf", "impression", "autre"),
});
export interface EnvoiBonCommande extends TypeDe<typeof envoiBon> {}

export const clotureBon = documentDe("bon_cloture", { bonId: texte, motif: choix("annule", "solde") });
export interface ClotureBonCommande extends TypeDe<typeof clotureBon> {}

/**
 * `receptionId` holds a single delivery. An invoice for three deliveries names one here and the
 * other two in `reception_facturee` documents.
 */
export const factureFournisseur = documentDe("facture_fournisseur", {
  fournisseur: texte,
  fournisseurId: facultatif(texte),
  date: jour,
  montant: nombre,
  numero: facultatif(texte),
  echeance: facultatif(jour),
  receptionId: facultatif(texte),
});
export interface FactureFournisseur extends TypeDe<typeof factureFournisseur> {}

/** A delivery that an invoice bills beside the one that it names. */
export const receptionFacturee = documentDe("reception_facturee", { receptionId: texte, factureId: texte });
export interface ReceptionFacturee extends TypeDe<typeof receptionFacturee> {}

/**
 * No invoice is named: a payment counts toward the supplier, and matching it with invoices is left
 * to the reader of these documents.
 */
export const reglementFournisseur = documentDe("reglement_fournisseur", {
  fournisseur: texte,
  fournisseurId: facultatif(texte),
  montant: nombre,
  mode: choix("especes", "momo", "banque", "cheque"),
  /** The phone that Mobile Money left. */
  operateur: facultatif(choix("mtn", "orange", "momo")),
  reference: facultatif(texte),
  mouvementCaisseId: facultatif(texte),
});
export interface ReglementFournisseur extends TypeDe<typeof reglementFournisseur> {}

/**
 * `nom` is required and `articleId` isn't, so goods that aren't in the stock list can be asked
 * for.
 */
const ligneDemandeAchat = objet({ articleId: facultatif(texte), nom: texte, quantite: nombre });
export interface LigneDemandeAchat extends TypeDe<typeof ligneDemandeAchat> {}

export const demandeAchat = documentDe("demande_achat", {
  nature: choix("achat", "depense"),
  motif: raison,
  lignes: facultatif(liste(ligneDemandeAchat)),
  montant: facultatif(nombre),
  /** Preparation station of the person asking. */
  poste: facultatif(texte),
});
export interface DemandeAchat extends TypeDe<typeof demandeAchat> {}

/**
 * Has its own lines and amount, so what is granted may differ from what was asked: a request for
 * 10 can be approved for 6 while the request itself keeps its 10.
 */
export const decisionDemandeAchat = documentDe("demande_achat_decision", {
  demandeId: texte,
  decision: choix("validee", "rejetee"),
  lignes: facultatif(liste(ligneDemandeAchat)),
  montant: facultatif(nombre),
  motif: facultatif(raison),
});
export interface DecisionDemandeAchat extends TypeDe<typeof decisionDemandeAchat> {}

/**
 * A request split between suppliers can have several of these, one per `groupe`. As `bonId` may
 * hold `HORS_BON`, check for that before looking up an order.
 */
export const bonDemandeAchat = documentDe("demande_achat_bon", {
  demandeId: texte,
  /** Lines that it covers, by usual supplier; without one, all of them. */
  groupe: facultatif(texte),
  /** The order, or `HORS_BON`. */
  bonId: texte,
  articles: facultatif(liste(texte)),
});
export interface BonDemandeAchat extends TypeDe<typeof bonDemandeAchat> {}
