import { remplace } from "./commun";
import {
  booleen,
  choix,
  documentDe,
  enService,
  facultatif,
  jour,
  libre,
  liste,
  mois,
  nombre,
  nul,
  objet,
  partiel,
  personne,
  raison,
  type TypeDe,
  texte,
} from "./formes";

const modeSalaire = choix("especes", "momo", "virement");

const libelleMontant = objet({ libelle: raison, montant: nombre });
export interface LibelleMontant extends TypeDe<typeof libelleMontant> {}

const ficheEmploye = objet({
  nom: texte,
  /** Job title. */
  poste: texte,
  telephone: facultatif(texte),
  email: facultatif(texte),
  adresse: facultatif(texte),
  naissance: facultatif(jour),
  /** Number of the identity document. */
  piece: facultatif(texte),
  /** Number at the country's social fund. */
  cnps: facultatif(texte),
  urgence: facultatif(
    objet({ nom: texte, telephone: texte, lien: facultatif(texte), adresse: facultatif(texte) }),
  ),
  contrat: objet({
    type: choix("cdi", "cdd", "stage", "journalier", "prestataire"),
    debut: jour,
    fin: facultatif(jour),
    /** End of the trial period. */
    essaiFin: facultatif(jour),
  }),
  /** `depuis`: the first day that it pays, when another one paid the days before. */
  salaire: objet({
    montant: nombre,
    periode: choix("mois", "jour", "heure"),
    depuis: facultatif(jour),
  }),
  paiement: facultatif(objet({ mode: modeSalaire, numero: facultatif(texte) })),
  personnesACharge: facultatif(nombre),
  /** Their profile on the devices. */
  utilisateurId: facultatif(personne),
  /** Taken every month. */
  retenues: facultatif(liste(libelleMontant)),
  /** The first month that they are taken from, when others, or none, were taken before. */
  retenuesDepuis: facultatif(mois),
  note: facultatif(raison),
  sortie: facultatif(objet({ date: jour, motif: raison })),
});
export interface FicheEmploye extends TypeDe<typeof ficheEmploye> {}

export const employe = documentDe("employe", ficheEmploye.champs);
export interface Employe extends TypeDe<typeof employe> {}

export const modifEmploye = documentDe("employe_modif", {
  ...ficheEmploye.champs,
  employeId: texte,
  remplace,
});
export interface ModifEmploye extends TypeDe<typeof modifEmploye> {}

export const documentEmploye = documentDe("document_employe", {
  employeId: texte,
  nature: choix("photo", "piece"),
  nom: texte,
  mime: texte,
  taille: nombre,
  /** The file itself, read apart. */
  _attachments: facultatif(libre),
});
export interface DocumentEmploye extends TypeDe<typeof documentEmploye> {}

export const retraitDocumentEmploye = documentDe("document_employe_retrait", { documentId: texte });
export interface RetraitDocumentEmploye extends TypeDe<typeof retraitDocumentEmploye> {}

export const pointage = documentDe("pointage", {
  employeId: texte,
  sens: choix("arrivee", "depart"),
  par: choix("code", "responsable"),
  remplace,
});
export interface Pointage extends TypeDe<typeof pointage> {}

export const absence = documentDe("absence", {
  employeId: texte,
  nature: choix("conge", "maladie", "permission", "formation", "absence"),
  du: jour,
  au: jour,
  jours: nombre,
  payee: booleen,
  motif: facultatif(raison),
});
export interface Absence extends TypeDe<typeof absence> {}

export const annulationAbsence = documentDe("absence_annulation", { absenceId: texte });
export interface AnnulationAbsence extends TypeDe<typeof annulationAbsence> {}

export const retard = documentDe("retard", {
  employeId: texte,
  jour,
  minutes: nombre,
  justifie: booleen,
  motif: facultatif(raison),
  remplace,
});
export interface Retard extends TypeDe<typeof retard> {}

export const annulationRetard = documentDe("retard_annulation", { retardId: texte });
export interface AnnulationRetard extends TypeDe<typeof annulationRetard> {}

export const avanceSalaire = documentDe("avance_salaire", {
  employeId: texte,
  montant: nombre,
  mode: modeSalaire,
  reference: facultatif(texte),
  motif: facultatif(raison),
});
export interface AvanceSalaire extends TypeDe<typeof avanceSalaire> {}

export const annulationAvance = documentDe("avance_salaire_annulation", { avanceId: texte });
export interface AnnulationAvance extends TypeDe<typeof annulationAvance> {}

/** `debut` and `fin` are times; an end that isn't after the start lies past midnight. */
const creneau = objet({
  employeId: texte,
  jour,
  debut: texte,
  fin: texte,
  /** Where the person works, such as the bar. */
  poste: facultatif(texte),
});
export interface Creneau extends TypeDe<typeof creneau> {}

export const planning = documentDe("planning", { semaine: jour, creneaux: liste(creneau), remplace });
export interface Planning extends TypeDe<typeof planning> {}

/** A country's official monthly scale, in minor units. */
const baremePaieMensuel = objet({
  /** The scale applies to the gross less the pension contribution. */
  deduireCaisse: booleen,
  /** `fixes` by number of dependants; `null` where the bracket asks no tax. */
  tranches: liste(objet({ des: nombre, base: nombre, fixes: liste(nul(nombre)), taux: nombre })),
});
export interface BaremePaieMensuel extends TypeDe<typeof baremePaieMensuel> {}

/** Names shown for the two contributions and the income tax. */
const libellesPaie = objet({ caisse: texte, autre: texte, impot: texte });
export interface LibellesPaie extends TypeDe<typeof libellesPaie> {}

/** Rates in percent, amounts in minor units. */
const reglagesPaie = objet({
  /** Hours per week. */
  dureeLegale: nombre,
  congesParMois: nombre,
  /** Overtime surcharges, one per tier of 8 hours above the legal week; the last has no upper limit. */
  majorations: liste(nombre),
  /** The employee's pension contribution; a ceiling of 0 is none. */
  cnps: objet({ actif: enService, taux: nombre, plafond: nombre }),
  /** The employee's other contribution. */
  cfc: objet({ actif: enService, taux: nombre }),
  irpp: objet({
    actif: enService,
    abattement: nombre,
    abattementFixe: nombre,
    /** Monthly gross below which no tax is due. */
    seuil: nombre,
    tranches: liste(objet({ jusqua: nul(nombre), taux: nombre })),
    /** Municipal surcharge on the tax. */
    cac: nombre,
    /** Replaces the yearly method above. */
    mensuel: facultatif(baremePaieMensuel),
  }),
  patronal: objet({ cnps: nombre, cfc: nombre, fne: nombre }),
  /** `tolerance` in minutes. */
  retards: facultatif(objet({ tolerance: nombre, retenir: booleen })),
  libelles: facultatif(partiel(libellesPaie)),
});
export interface ReglagesPaie extends TypeDe<typeof reglagesPaie> {}

export const reglagesPersonnel = documentDe("reglages_personnel", {
  paie: reglagesPaie,
  /** The first month whose pay follows them. */
  depuis: facultatif(mois),
  remplace,
});
export interface ReglagesPersonnel extends TypeDe<typeof reglagesPersonnel> {}

/** Attendance of the month; absences in working days. */
const presencePaie = objet({
  joursTravailles: nombre,
  retards: nombre,
  minutesRetard: nombre,
  retardsJustifies: facultatif(nombre),
  minutesJustifiees: facultatif(nombre),
  congesPayes: nombre,
  congesSansSolde: nombre,
  maladie: nombre,
  permissionsPayees: nombre,
  permissionsNonPayees: nombre,
  absencesInjustifiees: nombre,
  formation: nombre,
});
export interface PresencePaie extends TypeDe<typeof presencePaie> {}

/** A payslip as it was computed when it was validated. */
const lignePaie = objet({
  employeId: texte,
  mois,
  base: nombre,
  joursAbsence: nombre,
  retenueAbsence: nombre,
  retenueRetards: facultatif(nombre),
  presence: facultatif(presencePaie),
  heuresSup: liste(objet({ heures: nombre, majoration: nombre })),
  montantHeuresSup: nombre,
  primes: liste(libelleMontant),
  brut: nombre,
  cnps: nombre,
  cfc: nombre,
  irpp: nombre,
  cac: nombre,
  retenues: liste(libelleMontant),
  avances: nombre,
  avancesRetenues: facultatif(liste(objet({ id: texte, montant: nombre }))),
  avancesReportees: facultatif(nombre),
  net: nombre,
  chargesPatronales: nombre,
  coutEmployeur: nombre,
  libelles: facultatif(libellesPaie),
});
export interface LignePaie extends TypeDe<typeof lignePaie> {}

export const paie = documentDe("paie", { mois, employeId: texte, ligne: lignePaie });
export interface Paie extends TypeDe<typeof paie> {}

export const annulationPaie = documentDe("paie_annulation", { paieId: texte });
export interface AnnulationPaie extends TypeDe<typeof annulationPaie> {}

export const reglementPaie = documentDe("paie_reglement", {
  paieId: texte,
  montant: nombre,
  mode: modeSalaire,
  reference: facultatif(texte),
  mouvementCaisseId: facultatif(texte),
});
export interface ReglementPaie extends TypeDe<typeof reglementPaie> {}
