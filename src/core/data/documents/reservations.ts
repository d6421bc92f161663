/*
 * Describes the stored documents for appointments, a waiting list, table reservations, hall
 * events, room stays and guest lists. A booking starts with one document; changes and steps are
 * separate documents that point back to it by id, so its present state has to be pieced together
 * from all of them. Fields common to a booking and its changes sit in a `champs…` object spread
 * into both. Each shape is a constant read as the module loads, so it must stand above the
 * documents that use it, and the exported types are derived from these constants.
 */
import { blocClient, changement, decideLe, remplace } from "./commun";
import {
  choix,
  date,
  documentDe,
  duree,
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
} from "./formes";
import { ligneDevis } from "./ventes";

/**
 * Name, price and duration are stored beside the product id, so a booking can be read without
 * looking the product up.
 */
const prestation = objet({
  produitId: texte,
  nom: texte,
  prix: nombre,
  duree,
});
export interface Prestation extends TypeDe<typeof prestation> {}

/**
 * A change carries this whole set again, not just what differs: a field added here reaches both
 * `rdv` and `rdv_modif`.
 */
const champsRdv = {
  client: blocClient,
  debut: date,
  prestations: liste(prestation),
  ressourceId: facultatif(texte),
  posteId: facultatif(texte),
  note: facultatif(raison),
};

export const rdv = documentDe("rdv", { commandeId: facultatif(texte), ...champsRdv });
export interface Rdv extends TypeDe<typeof rdv> {}

/**
 * `commandeId` isn't among the shared fields, so a change can't carry it; only the first document
 * and the steps can.
 */
export const modifRdv = documentDe("rdv_modif", { ...champsRdv, ...changement, rdvId: texte });
export interface ModifRdv extends TypeDe<typeof modifRdv> {}

export const etapeRdv = documentDe("rdv_etape", {
  rdvId: texte,
  etape: choix("confirme", "arrive", "absent", "annule"),
  debut: date,
  commandeId: facultatif(texte),
  decideLe,
});
export interface EtapeRdv extends TypeDe<typeof etapeRdv> {}

export const attente = documentDe("attente", {
  client: blocClient,
  prestations: liste(prestation),
  preferenceId: facultatif(texte),
});
export interface Attente extends TypeDe<typeof attente> {}

/**
 * `rdvId` is optional for both outcomes: the shape doesn't tie it to `pris`, so readers must cope
 * without it.
 */
export const finAttente = documentDe("attente_fin", {
  attenteId: texte,
  issue: choix("pris", "parti"),
  rdvId: facultatif(texte),
});
export interface FinAttente extends TypeDe<typeof finAttente> {}

/**
 * `acompte` is required, so a reservation without a deposit still has to write a number. `tables`
 * is a list, as one party may take several.
 */
const champsReservation = {
  client: blocClient,
  debut: date,
  couverts: nombre,
  tables: liste(texte),
  acompte: nombre,
  note: facultatif(raison),
};

export const reservation = documentDe("reservation", { ...champsReservation });
export interface Reservation extends TypeDe<typeof reservation> {}

export const modifReservation = documentDe("reservation_modif", {
  ...champsReservation,
  reservationId: texte,
  remplace,
});
export interface ModifReservation extends TypeDe<typeof modifReservation> {}

/**
 * Here `acompte` says what became of the deposit, while in the reservation it is the amount. The
 * two can't be read interchangeably.
 */
export const etapeReservation = documentDe("reservation_etape", {
  reservationId: texte,
  etape: choix("confirmee", "arrivee", "absente", "annulee"),
  debut: date,
  tableId: facultatif(texte),
  acompte: facultatif(choix("conserve", "rendu")),
  motif: facultatif(raison),
});
export interface EtapeReservation extends TypeDe<typeof etapeReservation> {}

/**
 * An event from 18:00 to 23:00 with `montage` 120 and `demontage` 60 takes the hall from 16:00 to
 * midnight, so a check for overlaps can't rely on `debut` and `fin` alone.
 */
const champsEvenement = {
  titre: texte,
  nature: texte,
  client: blocClient,
  salleId: texte,
  lieu: facultatif(texte),
  debut: date,
  fin: date,
  /** Minutes before and after the event during which the hall is taken. */
  montage: duree,
  demontage: duree,
  invites: facultatif(nombre),
  lignes: liste(ligneDevis),
  remise: facultatif(nombre),
  caution: facultatif(nombre),
  echeancier: liste(objet({ date: jour, montant: nombre })),
  optionJusquau: facultatif(jour),
  note: facultatif(raison),
};

export const evenement = documentDe("evenement", { numero: texte, ...champsEvenement });
export interface Evenement extends TypeDe<typeof evenement> {}

/**
 * `numero` is left out: the event keeps the one given by its first document.
 */
export const modifEvenement = documentDe("evenement_modif", {
  ...champsEvenement,
  ...changement,
  evenementId: texte,
});
export interface ModifEvenement extends TypeDe<typeof modifEvenement> {}

/**
 * `caution` and `caution_rendue` are steps too, so the latest step alone doesn't tell whether the
 * event was confirmed.
 */
export const etapeEvenement = documentDe("evenement_etape", {
  evenementId: texte,
  etape: choix("confirme", "caution", "caution_rendue", "jourj", "termine", "annule"),
  debut: date,
  commandeId: facultatif(texte),
  montant: facultatif(nombre),
  retenue: facultatif(nombre),
  motif: facultatif(raison),
  /** Who approved the discount of the quote. */
  valideParId: facultatif(personne),
  /** With the last step: all that was paid, known after the payments have left the device. */
  paye: facultatif(nombre),
  decideLe,
});
export interface EtapeEvenement extends TypeDe<typeof etapeEvenement> {}

/**
 * `prix` and `formule` go together: the same number means something else for a night than for a
 * month. `heures` is held to 24.
 */
const champsSejour = {
  chambreId: texte,
  client: blocClient,
  arrivee: date,
  depart: date,
  formule: choix("nuit", "passage", "semaine", "mois"),
  prix: nombre,
  heures: facultatif(nombreJusqua(24)),
  /** What the house keeps of the money paid for nights that the guest doesn't use. */
  retenu: facultatif(nombre),
  personnes: facultatif(nombre),
  source: texte,
  note: facultatif(raison),
  voyageur: facultatif(parCle(texte)),
};

export const sejour = documentDe("sejour", { numero: texte, ...champsSejour });
export interface Sejour extends TypeDe<typeof sejour> {}

export const modifSejour = documentDe("sejour_modif", { ...champsSejour, ...changement, sejourId: texte });
export interface ModifSejour extends TypeDe<typeof modifSejour> {}

export const etapeSejour = documentDe("sejour_etape", {
  sejourId: texte,
  etape: choix("acompte", "arrivee", "depart", "annule", "absent"),
  depart: date,
  commandeId: facultatif(texte),
  /** With the last step: all that was paid, known after the payments have left the device. */
  paye: facultatif(nombre),
  decideLe,
});
export interface EtapeSejour extends TypeDe<typeof etapeSejour> {}

/** `apres`: the departure that made it necessary, as whoever did it knew. */
export const menage = documentDe("menage", { chambreId: texte, apres: facultatif(date), remplace });
export interface Menage extends TypeDe<typeof menage> {}

/**
 * The key `liste` is a plain text field here, not the `liste` helper used for arrays.
 */
export const invite = documentDe("invite", { nom: texte, nombre: nombre, liste: texte, jour });
export interface Invite extends TypeDe<typeof invite> {}

/**
 * It has its own count, so a party can be recorded as it comes: 3 of an `invite` for 4.
 */
export const arriveeInvite = documentDe("invite_arrivee", { inviteId: texte, nombre: nombre });
export interface ArriveeInvite extends TypeDe<typeof arriveeInvite> {}
