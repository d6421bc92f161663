/*
 * Declares the records of the till and of money elsewhere. A session opens with its float, cash
 * movements and the closing refer to it by sessionId, and day closings, treasury movements and Z
 * reports stand beside them. The shapes compute nothing: totals and differences are stored as the
 * writer worked them out.
 */
import { canal, modeEncaissement, modePaiement } from "./commun";
import {
  chaque,
  choix,
  date,
  dateOuOrigine,
  documentDe,
  facultatif,
  jour,
  liste,
  mot,
  nombre,
  nul,
  objet,
  parCle,
  partiel,
  personne,
  raison,
  type TypeDe,
  texte,
} from "./formes";

/**
 * ACQUIS in acquis.ts counts fondInitial and caissierId as said for good: retouches reports
 * another version of the session that differs in either. The two maps of opening balances aren't
 * compared there.
 */
export const session = documentDe("session", {
  caissierId: personne,
  fondInitial: nombre,
  /** Opening balances of the Mobile Money phones. */
  momoDepart: facultatif(parCle(nombre)),
  /** Opening balances of the other accounts, by account key. */
  soldesDepart: facultatif(parCle(nombre)),
});
export interface Session extends TypeDe<typeof session> {}

/**
 * momoSoldes and soldesFin are keyed maps like momoDepart and soldesDepart of the session, so
 * opening and closing can be set against each other key by key.
 */
export const fermeture = documentDe("fermeture", {
  sessionId: texte,
  especesComptees: nombre,
  note: facultatif(raison),
  momo: facultatif(partiel(chaque(choix("mtn", "orange", "momo"), nombre))),
  recus: facultatif(partiel(chaque(choix("carte", "virement", "cheque"), nombre))),
  momoSoldes: facultatif(parCle(nombre)),
  soldesFin: facultatif(parCle(nombre)),
  /** How many payments and movements of the till its device knew. */
  connus: facultatif(nombre),
});
export interface Fermeture extends TypeDe<typeof fermeture> {}

/**
 * The nature also decides what a device keeps: CAISSE_DURABLE in definitions.ts names eight of
 * these eleven, and "achat" has a guard of its own. "apport" and "depense" have none by nature,
 * nor has a value added here until it is entered there.
 */
export const natureCaisse = choix(
  "appoint",
  "apport",
  "achat",
  "depense",
  "avance",
  "depot",
  "consigne",
  "pourboire",
  "caution",
  "remboursement",
  "autre",
);
export type NatureCaisse = TypeDe<typeof natureCaisse>;

/**
 * The direction stands in sens, apart from montant. The mere presence of demandeId, paieId or
 * evenementId makes a guard in definitions.ts keep the movement.
 */
export const mouvementCaisse = documentDe("mouvement_caisse", {
  sessionId: texte,
  sens: choix("entree", "sortie"),
  nature: natureCaisse,
  montant: nombre,
  motif: raison,
  valideParId: facultatif(personne),
  categorie: facultatif(texte),
  employeId: facultatif(texte),
  intervenantId: facultatif(texte),
  clientId: facultatif(texte),
  /** Whose deposit on packaging it is; a client's without one. */
  fournisseur: facultatif(texte),
  fournisseurId: facultatif(texte),
  reservationId: facultatif(texte),
  demandeId: facultatif(texte),
  evenementId: facultatif(texte),
  /** The payslip whose salary left the drawer. */
  paieId: facultatif(texte),
});
export interface MouvementCaisse extends TypeDe<typeof mouvementCaisse> {}

const ligneCloture = objet({
  canal: canal,
  attendu: nombre,
  recu: nombre,
  ecart: nombre,
  /** Takings, where some were refunded: fees are counted on them. */
  brut: facultatif(nombre),
  compte: facultatif(nombre),
  justification: facultatif(raison),
});
export interface LigneCloture extends TypeDe<typeof ligneCloture> {}

export const clotureJournee = documentDe("cloture_journee", {
  jour,
  canaux: liste(ligneCloture),
  /** End of the business day. */
  fin: date,
  ventes: objet({ ttc: nombre, ardoises: nombre, encaisse: nombre }),
  /** Till sessions of the day. */
  sessions: nombre,
  /** At cost. */
  stock: facultatif(objet({ vendu: nombre, recu: nombre, pertes: nombre, ecartInventaire: nombre })),
  note: facultatif(raison),
});
export interface ClotureJournee extends TypeDe<typeof clotureJournee> {}

/**
 * Both de and vers are optional, so the shape admits money with one account named as well as a
 * move between two.
 */
export const mouvementTresorerie = documentDe("mouvement_tresorerie", {
  jour,
  le: date,
  nature: choix("virement", "frais", "depense", "sortie", "apport", "entree"),
  de: facultatif(texte),
  vers: facultatif(texte),
  montant: nombre,
  motif: raison,
  piece: facultatif(texte),
  categorie: facultatif(texte),
});
export interface MouvementTresorerie extends TypeDe<typeof mouvementTresorerie> {}

const sessionRapportZ = objet({
  caissierId: personne,
  ouverture: date,
  fond: nombre,
  entrees: facultatif(nombre),
  sorties: facultatif(nombre),
  attendues: nombre,
  comptees: nombre,
});
export interface SessionRapportZ extends TypeDe<typeof sessionRapportZ> {}

/**
 * modes can have "ardoise" as a key and reglements can't, since modeEncaissement lacks it: a sale
 * may go on a tab, but a tab isn't settled with another.
 */
export const rapportZ = documentDe("rapport_z", {
  numero: nombre,
  depuis: dateOuOrigine,
  inclus: liste(texte),
  ventes: objet({
    ttc: nombre,
    additions: nombre,
    remises: objet({ nombre: nombre, montant: nombre }),
    annulations: objet({ nombre: nombre, montant: nombre }),
  }),
  tva: nul(objet({ taux: nombre, ht: nombre, montant: nombre })),
  modes: chaque(modePaiement, nombre),
  reglements: chaque(modeEncaissement, nombre),
  prepaye: facultatif(nombre),
  avances: facultatif(nombre),
  tickets: liste(objet({ code: texte, premier: texte, dernier: texte, nombre: nombre })),
  sessions: liste(sessionRapportZ),
  ouvertes: objet({ nombre: nombre, montant: nombre }),
  retours: facultatif(objet({ nombre: nombre, montant: nombre, modes: parCle(nombre) })),
  cumul: nombre,
  jour,
});
export interface RapportZ extends TypeDe<typeof rapportZ> {}

/**
 * All three fields are among what ACQUIS compares, so retouches reports any other version of an
 * entry that says something else.
 */
export const audit = documentDe("audit", { action: mot, detail: raison, parId: personne });
export interface Audit extends TypeDe<typeof audit> {}
