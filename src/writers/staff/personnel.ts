import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import type {
  Absence,
  Creneau,
  Employe,
  FicheEmploye,
  Pointage,
  Retard,
} from "@/core/data/documents/personnel";
import { ecrireDocuments, entree, tirerId } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { joindre, plein } from "@/core/settings/textes";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { normaliserFicheEmploye } from "@/domain/staff/ficheEmploye";
import { ecrireActe, ecrireUneFois, lireOperation, refuserReprise, sansVides } from "../ecriture";
import { type Champs, creerFiche, faitPrecedent, modifierFiche } from "../fiches";

export type EmployeNomme = Pick<EmployeCourant, "id" | "nom">;

/** Fields that hold nothing are left out at any depth. */
const ficheStockee = (fiche: FicheEmploye): FicheEmploye =>
  JSON.parse(JSON.stringify(normaliserFicheEmploye(fiche)));

/** What was changed after a try that seemed to fail becomes a change of the employee whom that one wrote. */
export async function embaucherEmploye(
  saisie: FicheEmploye,
  parId: IdPersonne,
  id: IdDe<"employe">,
): Promise<Employe> {
  const document = { ...ficheStockee(saisie), _id: id, type: "employe" as const, parId };
  const recit = entree(parId, "personnel.embauche", joindre(document.nom, document.poste));
  const ecrit = await ecrireUneFois(document, recit);
  const employe = (await lireOperation<Employe>(id)) as Employe;
  if (!ecrit) {
    refuserReprise(cleId(id), employe);
    await modifierEmploye({ id }, saisie, parId, tirerId("employe_modif"));
  }
  return employe;
}

function recitModification(
  avant: Pick<FicheEmploye, "sortie">,
  { nom, sortie }: FicheEmploye,
  parId: IdPersonne,
) {
  if (!sortie === !avant.sortie) return entree(parId, "personnel.modification", nom);
  return sortie
    ? entree(parId, "personnel.sortie", joindre(nom, sortie.motif))
    : entree(parId, "personnel.sortie_annulation", nom);
}

/** `avant`: the record that is changed. The day on which somebody leaves is such a change. */
export function modifierEmploye(
  avant: Pick<EmployeCourant, "id" | "sortie">,
  saisie: FicheEmploye,
  parId: IdPersonne,
  id: IdDe<"employe_modif">,
): Promise<void> {
  const fiche = ficheStockee(saisie);
  const recit = recitModification(avant, fiche, parId);
  return modifierFiche("employe_modif", { ...fiche, employeId: avant.id }, { parId, id }, recit);
}

interface PointageNote {
  employeId: string;
  sens: Pointage["sens"];
  parId: IdPersonne;
  par: Pointage["par"];
}

/** A punch of the time clock. `par` tells whether the person typed their code or a responsible noted it. */
export const enregistrerPointage = (
  { employeId, sens, parId, par }: PointageNote,
  id: IdDe<"pointage">,
): Promise<Pointage> =>
  ecrireActe({
    _id: id,
    type: "pointage",
    employeId,
    sens,
    parId,
    par,
    remplace: faitPrecedent("pointages", employeId),
  });

export function enregistrerAbsence(
  absence: Champs<Absence, "employeId">,
  { id: employeId, nom }: EmployeNomme,
  parId: IdPersonne,
  id: IdDe<"absence">,
): Promise<Absence> {
  const champs = { ...absence, employeId, motif: plein(absence.motif) };
  const recit = enFrancais(absence.jours > 1 ? "{nom} · {n} jours" : "{nom} · {n} jour", {
    nom,
    n: absence.jours,
  });
  return creerFiche("absence", champs, entree(parId, "personnel.absence", recit), id);
}

export async function annulerAbsence(absenceId: string, parId: IdPersonne): Promise<void> {
  const _id = `absence_annulation:${absenceId}` as const;
  await ecrireDocuments([{ _id, type: "absence_annulation", absenceId, parId }]);
}

/** A note stands above what the planning makes of the punches of its day. */
export function enregistrerRetard(
  retard: Champs<Retard, "employeId">,
  { id: employeId, nom }: EmployeNomme,
  parId: IdPersonne,
  id: IdDe<"retard">,
): Promise<void> {
  const minutes = Math.max(0, Math.round(retard.minutes));
  const recit = enFrancais(minutes > 1 ? "{nom} · {jour} · {n} minutes" : "{nom} · {jour} · {n} minute", {
    nom,
    jour: retard.jour,
    n: minutes,
  });
  const action = retard.justifie ? "personnel.retard_justifie" : "personnel.retard";
  const champs = { ...retard, employeId, minutes, motif: plein(retard.motif) };
  return modifierFiche("retard", champs, { parId, id }, entree(parId, action, recit));
}

export async function annulerRetard(retardId: string, parId: IdPersonne): Promise<void> {
  const _id = `retard_annulation:${retardId}` as const;
  await ecrireDocuments([{ _id, type: "retard_annulation", retardId, parId }]);
}

/** The latest planning of a week stands for it. `cle` is drawn for this one. */
export const enregistrerPlanning = (
  semaine: Jour,
  creneaux: readonly Creneau[],
  parId: IdPersonne,
  cle: string,
): Promise<void> =>
  modifierFiche(
    "planning",
    { semaine, creneaux: creneaux.map(sansVides) },
    { parId, id: `planning:${semaine}:${cle}` },
  );
