/** What is entered of an employee, and what is kept of it. */

import type { IdPersonne, Jour, JourSaisi, Mois } from "@/core/data/documents/formes";
import type { FicheEmploye, LibelleMontant } from "@/core/data/documents/personnel";
import { identiques } from "@/core/data/identiques";
import { traduire } from "@/core/i18n/traduire";
import { moisDe } from "@/core/settings/jours";
import { plein } from "@/core/settings/textes";

export const MAX_PERSONNES_A_CHARGE = 20;

/** Only the fields of a record, without those left blank. */
export function normaliserFicheEmploye(fiche: FicheEmploye): FicheEmploye {
  const { contrat, salaire, paiement, urgence, retenues, sortie } = fiche;
  const prevenir = plein(urgence?.nom) || plein(urgence?.telephone);
  return {
    nom: fiche.nom.trim(),
    poste: fiche.poste.trim(),
    telephone: plein(fiche.telephone),
    email: plein(fiche.email),
    adresse: plein(fiche.adresse),
    naissance: fiche.naissance,
    piece: plein(fiche.piece),
    cnps: plein(fiche.cnps),
    urgence: prevenir
      ? {
          nom: urgence?.nom.trim() ?? "",
          telephone: urgence?.telephone.trim() ?? "",
          lien: plein(urgence?.lien),
          adresse: plein(urgence?.adresse),
        }
      : undefined,
    contrat: {
      type: contrat.type,
      debut: contrat.debut,
      fin: contrat.fin,
      essaiFin: contrat.essaiFin,
    },
    salaire: {
      montant: Math.max(0, Math.round(salaire.montant)),
      periode: salaire.periode,
      depuis: salaire.depuis,
    },
    paiement: paiement && { mode: paiement.mode, numero: plein(paiement.numero) },
    personnesACharge: fiche.personnesACharge,
    utilisateurId: fiche.utilisateurId || undefined,
    retenues: retenues
      ?.map(({ libelle, montant }) => ({ libelle: libelle.trim(), montant: Math.round(montant) }))
      .filter(({ libelle, montant }) => libelle && montant > 0),
    retenuesDepuis: fiche.retenuesDepuis,
    note: plein(fiche.note),
    sortie: sortie && { date: sortie.date, motif: sortie.motif.trim() },
  };
}

/** The fields of the form. */
export interface SaisieEmploye
  extends Omit<FicheEmploye, "naissance" | "urgence" | "contrat" | "salaire" | "paiement" | "sortie"> {
  telephone: string;
  email: string;
  adresse: string;
  naissance: JourSaisi;
  piece: string;
  cnps: string;
  utilisateurId: IdPersonne;
  note: string;
  retenues: LibelleMontant[];
  type: FicheEmploye["contrat"]["type"];
  debut: Jour;
  fin: JourSaisi;
  essaiFin: JourSaisi;
  montant: number;
  periode: FicheEmploye["salaire"]["periode"];
  /** The first day of the salary, once somebody has chosen one. */
  depuis?: JourSaisi;
  mode: NonNullable<FicheEmploye["paiement"]>["mode"];
  numero: string;
  urgenceNom: string;
  urgenceTelephone: string;
  urgenceLien: string;
  urgenceAdresse: string;
}

/** What the form starts with: a record, or somebody who begins on `jour`. */
export function saisieEmploye(fiche: FicheEmploye | undefined, jour: Jour): SaisieEmploye {
  const { contrat, salaire, paiement, urgence } = fiche ?? {};
  return {
    nom: fiche?.nom ?? "",
    poste: fiche?.poste ?? "",
    telephone: fiche?.telephone ?? "",
    email: fiche?.email ?? "",
    adresse: fiche?.adresse ?? "",
    naissance: fiche?.naissance ?? "",
    piece: fiche?.piece ?? "",
    cnps: fiche?.cnps ?? "",
    utilisateurId: fiche?.utilisateurId ?? "",
    note: fiche?.note ?? "",
    personnesACharge: fiche?.personnesACharge,
    retenues: fiche?.retenues ?? [],
    type: contrat?.type ?? "cdi",
    debut: contrat?.debut ?? jour,
    fin: contrat?.fin ?? "",
    essaiFin: contrat?.essaiFin ?? "",
    montant: salaire?.montant ?? 0,
    periode: salaire?.periode ?? "mois",
    mode: paiement?.mode ?? "especes",
    numero: paiement?.numero ?? "",
    urgenceNom: urgence?.nom ?? "",
    urgenceTelephone: urgence?.telephone ?? "",
    urgenceLien: urgence?.lien ?? "",
    urgenceAdresse: urgence?.adresse ?? "",
  };
}

/**
 * The first day that a salary pays, when another one pays those before it. A new salary pays the month that runs, unless
 * the form says otherwise.
 */
export function debutSalaire(
  { montant, periode, depuis }: Pick<SaisieEmploye, "montant" | "periode" | "depuis">,
  avant: FicheEmploye["salaire"] | undefined,
  aujourdhui: Jour,
): JourSaisi | undefined {
  if (depuis !== undefined || !avant) return depuis;
  const nouveau = montant !== avant.montant || periode !== avant.periode;
  const ceMois: Jour = `${moisDe(aujourdhui)}-01`;
  return nouveau && (avant.depuis ?? "") < ceMois ? ceMois : avant.depuis;
}

/** The first month that these deductions are taken from, as `debutSalaire` has it for a salary. */
export function debutRetenues(
  { retenues, retenuesDepuis }: Pick<SaisieEmploye, "retenues" | "retenuesDepuis">,
  avant: Partial<FicheEmploye> | undefined,
  aujourdhui: Jour,
): Mois | undefined {
  if (retenuesDepuis || !avant) return retenuesDepuis;
  return identiques(retenues, avant.retenues ?? []) ? avant.retenuesDepuis : moisDe(aujourdhui);
}

/** The record that was entered. The form leaves the departure of the one before as it is. */
export const ficheSaisie = (
  saisie: SaisieEmploye,
  aujourdhui: Jour,
  avant?: Pick<FicheEmploye, "salaire" | "retenues" | "retenuesDepuis" | "sortie">,
): FicheEmploye =>
  normaliserFicheEmploye({
    ...saisie,
    naissance: saisie.naissance || undefined,
    contrat: {
      type: saisie.type,
      debut: saisie.debut,
      fin: saisie.fin || undefined,
      essaiFin: saisie.essaiFin || undefined,
    },
    salaire: {
      montant: saisie.montant,
      periode: saisie.periode,
      depuis: debutSalaire(saisie, avant?.salaire, aujourdhui) || undefined,
    },
    retenuesDepuis: debutRetenues(saisie, avant, aujourdhui),
    paiement: { mode: saisie.mode, numero: saisie.numero },
    urgence: {
      nom: saisie.urgenceNom,
      telephone: saisie.urgenceTelephone,
      lien: saisie.urgenceLien,
      adresse: saisie.urgenceAdresse,
    },
    sortie: avant?.sortie,
  });

/** What a record can't do without, by field. */
export const refusEmploye = ({ nom, poste, type, debut, fin, montant, depuis }: SaisieEmploye) => ({
  nom: !nom.trim() && traduire("Indiquez le nom."),
  poste: !poste.trim() && traduire("Indiquez le poste."),
  debut: debut ? undefined : traduire("Indiquez la date d’embauche."),
  fin: type === "cdd" && !fin && traduire("Indiquez la fin du contrat."),
  montant: montant <= 0 && type !== "stage" && traduire("Indiquez le salaire."),
  depuis: depuis === "" && traduire("Choisissez le jour."),
});
