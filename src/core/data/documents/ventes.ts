import { mesure, niveau, validite } from "./catalogue";
import {
  blocClient,
  consommationArticle,
  lots,
  modeEncaissement,
  modePaiement,
  numeroSerie,
  remplace,
} from "./commun";
import {
  booleen,
  choix,
  date,
  documentDe,
  facultatif,
  jour,
  liste,
  nombre,
  nombreJusqua,
  objet,
  parCle,
  personne,
  raison,
  type TypeDe,
  texte,
  vrai,
} from "./formes";

export const commande = documentDe("commande", {
  /** A table, `comptoir`, or the id of an `emporter` record. */
  tableId: texte,
  serveurId: personne,
  /** Stored only when above 1. */
  numero: facultatif(nombre),
});
export interface Commande extends TypeDe<typeof commande> {}

export const nomCommande = documentDe("commande_nom", {
  commandeId: texte,
  nom: texte,
  /** Of a counter sale that waits: whoever takes it up again finds the client's prices, points and credit. */
  clientId: facultatif(texte),
  remplace,
});
export interface NomCommande extends TypeDe<typeof nomCommande> {}

const optionChoisie = objet({ groupe: texte, choix: texte, supplement: nombre });
export interface OptionChoisie extends TypeDe<typeof optionChoisie> {}

const promotionLigne = objet({ id: texte, nom: texte, prixNormal: nombre });
export interface PromotionLigne extends TypeDe<typeof promotionLigne> {}

/** Multi-buy offer that ran when the article was ordered. */
const promoLot = objet({ id: texte, nom: texte, quantite: nombre, prix: nombre });
export interface PromoLot extends TypeDe<typeof promoLot> {}

/** The package of sessions a line sells, copied from its definition on the day of sale. */
const forfaitVendu = objet({
  forfaitId: texte,
  numero: texte,
  clientId: texte,
  nom: texte,
  formule: choix("seances", "choix"),
  prestations: liste(objet({ produitId: texte, nom: texte, seances: facultatif(nombre) })),
  seances: facultatif(nombre),
  validite: facultatif(validite),
});
export interface ForfaitVendu extends TypeDe<typeof forfaitVendu> {}

/** What one kilogram, metre or litre costs. */
const tarifMesure = objet({ unite: mesure, prix: nombre });
export interface TarifMesure extends TypeDe<typeof tarifMesure> {}

/** What an article ordered passes on to its line. */
const champsArticleVendu = {
  produitId: texte,
  nom: texte,
  /** Unit price, supplements included. */
  prix: nombre,
  qte: nombre,
  station: texte,
  note: facultatif(raison),
  /** How much of a measured article makes one piece at `prix`; without it, `qte` is the measure. */
  poids: facultatif(nombre),
  mesure: facultatif(tarifMesure),
  options: facultatif(liste(optionChoisie)),
  promotion: facultatif(promotionLigne),
  promoLot: facultatif(liste(promoLot)),
  niveau: facultatif(niveau),
  unite: facultatif(objet({ nom: texte, quantite: nombre })),
  intervenantId: facultatif(texte),
  forfait: facultatif(forfaitVendu),
  series: facultatif(liste(numeroSerie)),
  /** Months. */
  garantie: facultatif(nombre),
  autoriseParId: facultatif(personne),
  diluant: facultatif(vrai),
};

export const ligne = documentDe("ligne", {
  ...champsArticleVendu,
  commandeId: texte,
  tableId: texte,
  conso: facultatif(liste(consommationArticle)),
  lots,
  /** Whether it was a service when it was sold, where people earn by them. */
  prestation: facultatif(booleen),
  formule: facultatif(vrai),
  parentId: facultatif(texte),
  envoiCaisseId: facultatif(texte),
  valideParId: facultatif(personne),
  demandeId: facultatif(texte),
});
export interface Ligne extends TypeDe<typeof ligne> {}

export const annulation = documentDe("annulation", {
  ligneId: texte,
  commandeId: texte,
  motif: raison,
  valideParId: personne,
  series: facultatif(liste(numeroSerie)),
  /** Goods that were set aside and come back on the shelf at this moment. */
  conso: facultatif(liste(consommationArticle)),
  lots,
  /** A booking was changed: others stand in its place, and the bill is no lower. */
  remplacee: facultatif(vrai),
});
export interface Annulation extends TypeDe<typeof annulation> {}

export const remise = documentDe("remise", {
  commandeId: texte,
  /** What it came to when it was granted. */
  montant: nombre,
  /** Percent of what it is for, which follows the bill down; without it, the amount stays. */
  taux: facultatif(nombre),
  /** The lines that it is for; without them, the whole bill. */
  lignes: facultatif(liste(texte)),
  /** All orders of the bill, as it stood; without them, an older part is for that one alone, and a sum for the whole bill. */
  commandes: facultatif(liste(texte)),
  motif: raison,
  valideParId: personne,
  fidelite: facultatif(objet({ clientId: texte, points: nombre })),
  lot: facultatif(
    objet({
      promotionId: texte,
      nom: texte,
      lots: nombre,
      lignes: liste(objet({ ligneId: texte, qte: nombre })),
    }),
  ),
  forfait: facultatif(
    objet({
      venteId: texte,
      numero: texte,
      lignes: liste(objet({ ligneId: texte, qte: nombre, valeur: nombre })),
    }),
  ),
});
export interface Remise extends TypeDe<typeof remise> {}

const demandeMomoPayee = objet({ demande: texte, operateur: texte, telephone: texte });
export interface DemandeMomoPayee extends TypeDe<typeof demandeMomoPayee> {}

const tiersPayant = objet({
  assure: texte,
  carte: facultatif(texte),
  employeur: facultatif(texte),
  taux: nombre,
  base: nombre,
});
export interface TiersPayant extends TypeDe<typeof tiersPayant> {}

export const paiement = documentDe("paiement", {
  commandeId: texte,
  montant: nombre,
  mode: modePaiement,
  caissierId: personne,
  sessionId: texte,
  reference: facultatif(texte),
  articles: facultatif(liste(objet({ ligneId: texte, qte: nombre }))),
  clientId: facultatif(texte),
  valideParId: facultatif(personne),
  prepaye: facultatif(vrai),
  libelle: facultatif(raison),
  tiersPayant: facultatif(tiersPayant),
  momo: facultatif(demandeMomoPayee),
  operateur: facultatif(texte),
  moyen: facultatif(texte),
  banque: facultatif(texte),
  recu: facultatif(nombre),
  rendu: facultatif(nombre),
});
export interface Paiement extends TypeDe<typeof paiement> {}

export const cloture = documentDe("cloture", {
  commandeId: texte,
  /** Main order of the bill that it was settled with, itself for that one; missing when it was closed by itself. */
  dansCommandeId: facultatif(texte),
});
export interface Cloture extends TypeDe<typeof cloture> {}

export const fusion = documentDe("fusion", { commandeId: texte, dansCommandeId: texte });
export interface Fusion extends TypeDe<typeof fusion> {}

export const transfert = documentDe("transfert", {
  commandeId: texte,
  deTableId: texte,
  versTableId: texte,
  numero: nombre,
  remplace,
});
export interface Transfert extends TypeDe<typeof transfert> {}

export const statutPreparation = choix("preparation", "prete", "servie");
export type StatutPreparation = TypeDe<typeof statutPreparation>;

export const etat = documentDe("etat", { ligneId: texte, statut: statutPreparation });
export interface Etat extends TypeDe<typeof etat> {}

export const rupture = documentDe("rupture", { produitId: texte });
export interface Rupture extends TypeDe<typeof rupture> {}

const ligneTicket = objet({
  nom: texte,
  qte: nombre,
  prix: nombre,
  poids: facultatif(nombre),
  mesure: facultatif(tarifMesure),
  /** Stored when rounding each of the lines printed as this row makes it other than `prix` × `qte`. */
  montant: facultatif(nombre),
  series: facultatif(liste(texte)),
  garantie: facultatif(nombre),
  /** Staff who performed the service. */
  pour: facultatif(texte),
  /** Ids of the lines that it sold. */
  de: facultatif(liste(texte)),
});
export interface LigneTicket extends TypeDe<typeof ligneTicket> {}

const paiementTicket = objet({
  mode: modePaiement,
  montant: nombre,
  reference: facultatif(texte),
  client: facultatif(texte),
  recu: facultatif(nombre),
  rendu: facultatif(nombre),
  libelle: facultatif(raison),
  prepaye: facultatif(vrai),
});
export interface PaiementTicket extends TypeDe<typeof paiementTicket> {}

const fideliteTicket = objet({
  clientId: texte,
  client: texte,
  gagnes: nombre,
  utilises: nombre,
  solde: nombre,
});
export interface FideliteTicket extends TypeDe<typeof fideliteTicket> {}

export const modeEmporter = choix("emporter", "livraison", "comptoir");
export type ModeEmporter = TypeDe<typeof modeEmporter>;

export const ticket = documentDe("ticket", {
  numero: texte,
  commandeId: texte,
  commandes: liste(texte),
  table: texte,
  service: facultatif(modeEmporter),
  serveur: texte,
  caissierId: personne,
  lignes: liste(ligneTicket),
  brut: nombre,
  remise: nombre,
  net: nombre,
  tva: facultatif(objet({ taux: nombre, ht: nombre, montant: nombre })),
  /** Part of the amount without VAT that is goods. */
  marchandises: facultatif(nombre),
  paiements: liste(paiementTicket),
  fidelite: facultatif(fideliteTicket),
  economies: facultatif(nombre),
  client: facultatif(objet({ id: texte, nom: texte })),
  /** Part of `remise` that sessions of packages paid. */
  forfaits: facultatif(objet({ montant: nombre, numeros: liste(texte) })),
  /** Ticket kept for the same sale, when two tills printed one each: this one sold nothing more. */
  doublonDe: facultatif(texte),
});
export interface Ticket extends TypeDe<typeof ticket> {}

/** A line that came back, in part or whole, of what was sold of it. */
const articleRendu = objet({ ligneId: texte, qte: nombre, vendue: nombre });
export interface ArticleRendu extends TypeDe<typeof articleRendu> {}

export const fidelite = documentDe("fidelite", {
  nature: choix("vente", "retour"),
  clientId: texte,
  gagnes: nombre,
  utilises: nombre,
  montant: nombre,
  ticketId: texte,
  ticketNumero: texte,
  /**
   * Discounts that `utilises` paid for; the points of each are spent once, and come back once with each `article`, whoever tells
   * them.
   */
  remises: facultatif(liste(objet({ remiseId: texte, points: nombre, article: facultatif(articleRendu) }))),
});
export interface Fidelite extends TypeDe<typeof fidelite> {}

const clientEmporter = objet({ nom: texte, telephone: facultatif(texte), adresse: facultatif(texte) });
export interface ClientEmporter extends TypeDe<typeof clientEmporter> {}

export const emporter = documentDe("emporter", {
  mode: modeEmporter,
  numero: texte,
  client: clientEmporter,
  heure: facultatif(date),
  note: facultatif(raison),
});
export interface Emporter extends TypeDe<typeof emporter> {}

export const etapeEmporter = choix("prete", "depart", "remis", "annule");
export type EtapeEmporter = TypeDe<typeof etapeEmporter>;

export const suiviEmporter = documentDe("suivi_emporter", {
  emporterId: texte,
  statut: etapeEmporter,
  livreur: facultatif(texte),
});
export interface SuiviEmporter extends TypeDe<typeof suiviEmporter> {}

/** A customer order, or a layaway when it has an `echeance`. */
export const commandeClient = documentDe("commande_client", {
  commandeId: texte,
  numero: texte,
  mode: choix("retrait", "livraison"),
  client: clientEmporter,
  heure: facultatif(date),
  echeance: facultatif(jour),
  note: facultatif(raison),
});
export interface CommandeClient extends TypeDe<typeof commandeClient> {}

export const retour = documentDe("retour", {
  numero: texte,
  ticketId: texte,
  ticketNumero: texte,
  commandeId: texte,
  /** All orders of the bill, as it stood; without it, that one alone. */
  commandes: facultatif(liste(texte)),
  lignes: liste(
    objet({
      ligneId: texte,
      nom: texte,
      qte: nombre,
      prix: nombre,
      poids: facultatif(nombre),
      mesure: facultatif(tarifMesure),
    }),
  ),
  series: facultatif(liste(numeroSerie)),
  montant: nombre,
  mode: choix("especes", "momo", "carte", "avoir"),
  motif: raison,
  clientId: facultatif(texte),
  sessionId: facultatif(texte),
  operateur: facultatif(texte),
  conso: facultatif(liste(consommationArticle)),
  lots,
  valideParId: facultatif(personne),
});
export interface Retour extends TypeDe<typeof retour> {}

const champsClient = {
  nom: texte,
  telephone: texte,
  note: raison,
  /** Credit limit of the tab; 0: no credit. */
  plafond: nombre,
  actif: facultatif(booleen),
  genre: facultatif(choix("entreprise")),
  contact: facultatif(texte),
  niu: facultatif(texte),
  email: facultatif(texte),
  adresse: facultatif(texte),
  /** MM-DD. */
  anniversaire: facultatif(texte),
  carte: facultatif(texte),
  tarif: facultatif(choix("demiGros", "gros")),
  assureur: facultatif(objet({ taux: nombre })),
  sansMessages: facultatif(vrai),
};

export const client = documentDe("client", { ...champsClient });
export interface Client extends TypeDe<typeof client> {}

export const ficheClient = documentDe("fiche_client", {
  ...champsClient,
  clientId: texte,
  /** Fields that its author changed: the others stay as the sheets before have them. Without it, it says all. */
  modifies: facultatif(liste(texte)),
  remplace,
});
export interface FicheClient extends TypeDe<typeof ficheClient> {}

export const reglement = documentDe("reglement", {
  clientId: texte,
  montant: nombre,
  mode: modeEncaissement,
  reference: facultatif(texte),
  caissierId: personne,
  sessionId: texte,
  momo: facultatif(demandeMomoPayee),
  operateur: facultatif(texte),
  /** Absent: settles the tab. */
  nature: facultatif(choix("prepaiement", "acompte")),
  reservationId: facultatif(texte),
});
export interface Reglement extends TypeDe<typeof reglement> {}

const articleServi = objet({
  produitId: texte,
  nom: texte,
  qte: facultatif(nombre),
  station: texte,
  composition: facultatif(liste(consommationArticle)),
  diluant: facultatif(vrai),
});
export interface ArticleServi extends TypeDe<typeof articleServi> {}

/** An article ordered and not yet written as a line. */
const articleCommande = objet({
  ...champsArticleVendu,
  composition: facultatif(liste(consommationArticle)),
  formule: facultatif(booleen),
  /** Line already sent that this article goes with (a mixer given with a bottle). */
  rattacheA: facultatif(texte),
  servis: facultatif(liste(articleServi)),
});
export interface ArticleCommande extends TypeDe<typeof articleCommande> {}

export const envoiCaisse = documentDe("envoi_caisse", {
  nature: choix("commande", "addition"),
  commandeId: texte,
  tableId: texte,
  articles: facultatif(liste(articleCommande)),
  total: nombre,
  demandeId: facultatif(texte),
  repriseDe: facultatif(texte),
});
export interface EnvoiCaisse extends TypeDe<typeof envoiCaisse> {}

export const finEnvoi = documentDe("envoi_caisse_fin", {
  envoiId: texte,
  statut: choix("validee", "refusee", "retiree", "imprimee"),
  motif: facultatif(raison),
  retires: facultatif(liste(texte)),
});
export interface FinEnvoi extends TypeDe<typeof finEnvoi> {}

/** Written by the table page, outside the application. */
export const demandeTable = documentDe("demande_table", {
  tableId: texte,
  articles: liste(
    objet({
      produitId: texte,
      nom: texte,
      qte: nombre,
      selection: facultatif(parCle(liste(texte))),
      note: facultatif(raison),
    }),
  ),
  nom: facultatif(texte),
});
export interface DemandeTable extends TypeDe<typeof demandeTable> {}

export const etapeDemande = documentDe("demande_etape", {
  demandeId: texte,
  statut: texte,
  motif: facultatif(raison),
  commandeId: facultatif(texte),
});
export interface EtapeDemande extends TypeDe<typeof etapeDemande> {}

/** Written by the table page, outside the application. */
export const appelTable = documentDe("appel_table", {
  tableId: texte,
  motif: raison,
  paiement: facultatif(choix("especes", "momo", "carte")),
});
export interface AppelTable extends TypeDe<typeof appelTable> {}

export const finAppel = documentDe("appel_fin", { appelId: texte });
export interface FinAppel extends TypeDe<typeof finAppel> {}

export const campagne = documentDe("campagne", {
  nom: texte,
  message: texte,
  segment: texte,
  clientIds: liste(texte),
});
export interface Campagne extends TypeDe<typeof campagne> {}

export const envoiCampagne = documentDe("campagne_envoi", { campagneId: texte, clientId: texte });
export interface EnvoiCampagne extends TypeDe<typeof envoiCampagne> {}

export const ordonnance = documentDe("ordonnance", {
  numero: texte,
  commandeId: texte,
  prescripteur: texte,
  patient: objet({ nom: texte, age: facultatif(nombre), telephone: facultatif(texte) }),
  dateOrdonnance: jour,
  lignes: liste(objet({ produitId: texte, nom: texte, qte: nombre, liste: facultatif(texte) })),
  valideParId: facultatif(personne),
});
export interface Ordonnance extends TypeDe<typeof ordonnance> {}

export const ligneDevis = objet({ produitId: facultatif(texte), nom: texte, prix: nombre, qte: nombre });
export interface LigneDevis extends TypeDe<typeof ligneDevis> {}

/** A customer as quotes and delivery notes name them. */
const clientDevis = objet({
  ...blocClient.champs,
  entreprise: facultatif(texte),
  niu: facultatif(texte),
  adresse: facultatif(texte),
});

const champsProforma = {
  client: clientDevis,
  objet: facultatif(texte),
  lignes: liste(ligneDevis),
  remise: facultatif(nombre),
  validiteJours: nombreJusqua(10_000),
  note: facultatif(raison),
};

export const proforma = documentDe("proforma", { numero: texte, ...champsProforma });
export interface DevisInitial extends TypeDe<typeof proforma> {}

export const modifProforma = documentDe("proforma_modif", { ...champsProforma, proformaId: texte, remplace });
export interface ModifDevis extends TypeDe<typeof modifProforma> {}

export const etapeProforma = documentDe("proforma_etape", {
  proformaId: texte,
  etape: choix("envoye", "accepte", "refuse", "vente"),
  commandeId: facultatif(texte),
});
export interface EtapeDevis extends TypeDe<typeof etapeProforma> {}

/** In the unit of what is sold by measure. */
const ligneLivree = objet({ ligneId: texte, nom: texte, qte: nombre, mesure: facultatif(mesure) });

export const livraison = documentDe("livraison", {
  numero: texte,
  commandeId: texte,
  ticket: facultatif(texte),
  client: facultatif(clientDevis),
  lignes: liste(ligneLivree),
  vendues: liste(ligneLivree),
  transport: facultatif(texte),
  note: facultatif(raison),
});
export interface Livraison extends TypeDe<typeof livraison> {}
