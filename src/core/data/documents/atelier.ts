/*
 * Declares the shapes of jobs done on a client's object, of timed sessions at a post and of shifts
 * at a preparation station. Each begins with one document; later changes, steps or its end are
 * documents of their own that point back to it by id. The interfaces are inferred from the shapes,
 * so a field is added in one place.
 */
import { tarifTemps } from "./catalogue";
import { blocClient, changement, decideLe } from "./commun";
import {
  choix,
  date,
  documentDe,
  facultatif,
  jour,
  liste,
  nombre,
  objet,
  parCle,
  personne,
  raison,
  type TypeDe,
  texte,
  vrai,
} from "./formes";

const ligneTravail = objet({
  produitId: facultatif(texte),
  nom: texte,
  prix: nombre,
  qte: nombre,
  express: facultatif(vrai),
  qualite: facultatif(texte),
});
export interface LigneTravail extends TypeDe<typeof ligneTravail> {}

/**
 * Plain fields rather than an objet, so that the first document and its changes can both spread
 * them and stay alike.
 */
const champsTravail = {
  /** A car wash. */
  lavage: facultatif(vrai),
  client: blocClient,
  objet: texte,
  reference: facultatif(texte),
  probleme: texte,
  etat: facultatif(texte),
  accessoires: facultatif(texte),
  code: facultatif(texte),
  technicienId: facultatif(texte),
  lignes: liste(ligneTravail),
  promisLe: facultatif(jour),
  express: facultatif(vrai),
  emplacement: facultatif(texte),
  garantieJours: facultatif(nombre),
  note: facultatif(raison),
  mesures: facultatif(parCle(texte)),
  vehicule: facultatif(
    objet({
      annee: facultatif(texte),
      chassis: facultatif(texte),
      km: facultatif(nombre),
      carburant: facultatif(texte),
    }),
  ),
  rappel: facultatif(objet({ motif: raison, le: facultatif(date), km: facultatif(nombre) })),
};

export const travail = documentDe("travail", { numero: texte, ...champsTravail });
export interface Travail extends TypeDe<typeof travail> {}

/**
 * A change carries the whole job again except numero, which only the first document has.
 */
export const modifTravail = documentDe("travail_modif", {
  ...champsTravail,
  ...changement,
  travailId: texte,
});
export interface ModifTravail extends TypeDe<typeof modifTravail> {}

/**
 * Here etape is free text, whereas the steps of a session come from a fixed list.
 */
export const etapeTravail = documentDe("travail_etape", {
  travailId: texte,
  etape: texte,
  commandeId: facultatif(texte),
  /** The object went back as it came: its lines tell what wasn't billed. */
  sansFacturer: facultatif(vrai),
  motif: facultatif(raison),
  valideParId: facultatif(personne),
  decideLe,
});
export interface EtapeTravail extends TypeDe<typeof etapeTravail> {}

export const seance = documentDe("seance", {
  posteId: texte,
  commandeId: texte,
  client: facultatif(texte),
  forfait: facultatif(objet({ minutes: nombre, prix: nombre })),
  /** The game's prices of that moment: those who play keep them. */
  tarif: facultatif(tarifTemps),
});
export interface Seance extends TypeDe<typeof seance> {}

/**
 * One shape serves all four steps, so all but the session and the step is optional: the shape
 * doesn't tie minutes or montant to "fin".
 */
export const etapeSeance = documentDe("seance_etape", {
  seanceId: texte,
  etape: choix("pause", "reprise", "changement", "fin"),
  posteId: facultatif(texte),
  minutes: facultatif(nombre),
  facturees: facultatif(nombre),
  montant: facultatif(nombre),
  tarif: facultatif(tarifTemps),
});
export interface EtapeSeance extends TypeDe<typeof etapeSeance> {}

const bilanPreparation = objet({
  articles: nombre,
  bons: nombre,
  montant: nombre,
  minutesMoyennes: nombre,
  retards: nombre,
});
export interface BilanPreparation extends TypeDe<typeof bilanPreparation> {}

export const quart = documentDe("quart", { station: texte, parId: personne });
export interface Quart extends TypeDe<typeof quart> {}

/**
 * The figures are required and the note isn't: the end of a shift comes with its summary.
 */
export const finQuart = documentDe("quart_fin", {
  quartId: texte,
  bilan: bilanPreparation,
  note: facultatif(raison),
});
export interface FinQuart extends TypeDe<typeof finQuart> {}
