import { role } from "./catalogue";
import { modePaiement, operateur } from "./commun";
import {
  anciennes,
  anciennesInstants,
  booleen,
  chaque,
  choix,
  documentDe,
  enService,
  facultatif,
  jour,
  liste,
  mot,
  nombre,
  nombreJusqua,
  nul,
  objet,
  parCle,
  partiel,
  type TypeDe,
  texte,
  texteLong,
} from "./formes";

const formatDevise = objet({
  symbole: facultatif(texte),
  position: facultatif(choix("avant", "apres")),
  decimales: facultatif(nombre),
});
export interface FormatDevise extends TypeDe<typeof formatDevise> {}

const HEURES = { finJournee: facultatif(nombreJusqua(23)) };

const parametresQuotidiens = objet({
  pays: facultatif(texte),
  fuseau: facultatif(texte),
  devise: facultatif(texte),
  formatDevise: facultatif(nul(formatDevise)),
  /** Hour at which a business day ends and the next begins. */
  ...HEURES,
  avant: anciennes(HEURES),
  /** Days of operations kept on each device; 0: everything. */
  historique: facultatif(nombreJusqua(36_500)),
  whatsapp: facultatif(texte),
  emailsRapport: facultatif(liste(texte)),
});
export interface ParametresQuotidiens extends TypeDe<typeof parametresQuotidiens> {}

const fiscalite = objet({
  tva: booleen,
  taux: nombre,
  niu: texte,
  rccm: texte,
  mention: texte,
  identifiant: facultatif(texte),
  adresse: facultatif(texte),
  telephone: facultatif(texte),
});
export interface Fiscalite extends TypeDe<typeof fiscalite> {}

const programmeFidelite = objet({ actif: enService, palier: nombre, seuil: nombre, valeur: nombre });
export interface ProgrammeFidelite extends TypeDe<typeof programmeFidelite> {}

const moyenPaiement = objet({
  id: texte,
  mode: modePaiement,
  nom: facultatif(texte),
  operateur: facultatif(operateur),
  actif: enService,
  couleur: facultatif(texte),
  /** How the till reconciles it: by the balance of its account, or payment by payment. */
  rapprochement: facultatif(choix("solde", "transactions")),
});
export interface MoyenPaiement extends TypeDe<typeof moyenPaiement> {}

/** Percentages. */
const FRAIS = { momo: facultatif(nombre), carte: facultatif(nombre) };

/** What an account held when the day `le` opened. */
const SOLDE = { montant: nombre, le: jour };
/** `avant`: the balances that were declared for earlier days, oldest first. */
const soldeDeclare = objet({ ...SOLDE, avant: facultatif(liste(objet(SOLDE))) });

const reglagesTresorerie = objet({
  categories: facultatif(liste(texte)),
  frais: facultatif(objet({ ...FRAIS, avant: anciennes(FRAIS) })),
  soldes: facultatif(partiel(chaque(choix("banque", "momo"), soldeDeclare))),
  /** Of the expenses, by category. */
  comptes: facultatif(parCle(texte)),
  /** Those of earlier days, oldest first. */
  anciensComptes: facultatif(liste(objet({ comptes: parCle(texte), jusquau: jour }))),
  modes: facultatif(liste(modePaiement)),
  moyens: facultatif(liste(moyenPaiement)),
});
export interface ReglagesTresorerie extends TypeDe<typeof reglagesTresorerie> {}

const stationPreparation = objet({
  id: texte,
  nom: texte,
  icone: facultatif(mot),
  roles: liste(role),
});
export interface StationPreparation extends TypeDe<typeof stationPreparation> {}

const reglagesTicket = objet({
  modele: facultatif(choix("restaurant", "commerce", "services")),
  message: facultatif(texte),
  /** Replaces the usual message up to the day `jusquau`, included. */
  messageMoment: facultatif(objet({ texte, jusquau: jour })),
  /** False hides the logo. */
  logo: facultatif(booleen),
  /** Suggested tips, in percent. */
  pourboire: facultatif(liste(nombre)),
  serviceNonCompris: facultatif(booleen),
  qr: facultatif(objet({ lien: texte, legende: facultatif(texte) })),
  echange: facultatif(texte),
});
export interface ReglagesTicket extends TypeDe<typeof reglagesTicket> {}

/** Looks of receipts and A4 documents; pictures are data addresses. */
const reglagesDocuments = objet({
  modele: facultatif(choix("classique", "moderne", "bandeau")),
  couleur: facultatif(texte),
  logo: facultatif(texteLong),
  slogan: facultatif(texte),
  email: facultatif(texte),
  siteWeb: facultatif(texte),
  banque: facultatif(texte),
  mtn: facultatif(texte),
  orange: facultatif(texte),
  conditions: facultatif(texteLong),
  remerciement: facultatif(texte),
  signature: facultatif(texteLong),
  cachet: facultatif(texteLong),
  ticket: facultatif(reglagesTicket),
});
export interface ReglagesDocuments extends TypeDe<typeof reglagesDocuments> {}

const menuPublic = objet({
  actif: facultatif(booleen),
  code: facultatif(texte),
  /** Guests order from their table. */
  commandes: facultatif(booleen),
  /** Of the tables' codes; the server's own. */
  serie: facultatif(texte),
});
export interface MenuPublic extends TypeDe<typeof menuPublic> {}

const TAXE = { montant: nombre, parPersonne: booleen };
const taxeSejour = objet({ ...TAXE, avant: anciennesInstants(partiel(objet(TAXE)).champs) });
export interface TaxeSejour extends TypeDe<typeof taxeSejour> {}

export const niveauDroit = choix("oui", "gerant", "non");
export type NiveauDroit = TypeDe<typeof niveauDroit>;

/** Differences from the default rights, by role then right. */
export const ajustementsDroits = partiel(chaque(role, parCle(niveauDroit)));
export type AjustementsDroits = TypeDe<typeof ajustementsDroits>;

/** The single document `parametres:etablissement`; the resolver fills what is missing. */
const parametresEtablissement = objet({
  nom: facultatif(texte),
  ville: facultatif(texte),
  parametres: facultatif(parametresQuotidiens),
  fiscalite: facultatif(partiel(fiscalite)),
  modules: facultatif(liste(texte)),
  secteur: facultatif(texte),
  fidelite: facultatif(partiel(programmeFidelite)),
  tresorerie: facultatif(reglagesTresorerie),
  documents: facultatif(reglagesDocuments),
  postes: facultatif(liste(stationPreparation)),
  menuPublic: facultatif(menuPublic),
  taxeSejour: facultatif(taxeSejour),
  conditionsEvenement: facultatif(texteLong),
  /** The owner's changes to the rights of each role. */
  droits: facultatif(ajustementsDroits),
});
export interface ParametresEtablissement extends TypeDe<typeof parametresEtablissement> {}

export const documentParametres = documentDe("parametres", parametresEtablissement.champs);
export interface DocumentParametres extends TypeDe<typeof documentParametres> {}
