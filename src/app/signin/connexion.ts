import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Pointage } from "@/core/data/documents/personnel";
import { estResponsable } from "@/core/data/documents/roles";
import { journaliser } from "@/core/data/ecrireDocument";
import { ouvrirSessionGestion } from "@/core/device/apiGestion";
import { verifierPin } from "@/core/device/codePin";
import { lirePoste } from "@/core/device/poste";
import { connecter } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { essayerCode, serrureDe } from "@/dialogs/approval/limiteCodesIncorrects";
import { type EmployeCourant, fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { peutPointer } from "@/domain/staff/presences";
import { enregistrerPointage } from "@/writers/staff/personnel";

/**
 * Fails with what to tell the person. Wrong codes of owners and managers count with those of the approvals, which the
 * same codes open.
 */
export async function verifierCodeConnexion(utilisateur: Utilisateur, code: string): Promise<void> {
  const verifier = () => verifierPin(code, utilisateur.sel, utilisateur.pinHash);
  if (!(await essayerCode(verifier, serrureDe(utilisateur))))
    throw new Error(traduire("Code incorrect. Réessayez."));
}

/** The route guard then leads the person from the lock screen to their first screen. */
export function entrer(utilisateur: Utilisateur): void {
  connecter(utilisateur);
  journaliser(utilisateur._id, "connexion").catch(() => {});
}

export function terminerConnexion(utilisateur: Utilisateur, code: string): void {
  entrer(utilisateur);
  // Without it, the management screens ask for the code when they need a session.
  if (lirePoste() && estResponsable(utilisateur.role))
    ouvrirSessionGestion(utilisateur._id, code).catch(() => {});
}

/** The employees whom the time clock is for, by the user account linked to them. */
export function fichesPointables(
  donnees: Collections,
  maintenant: string,
): ReadonlyMap<IdPersonne, EmployeCourant> {
  const jour = jourLocal(maintenant);
  const pointables = new Map<IdPersonne, EmployeCourant>();
  for (const fiche of fichesEmployes(donnees).values())
    if (fiche.utilisateurId && peutPointer(donnees.pointages, fiche, jour, maintenant))
      pointables.set(fiche.utilisateurId, fiche);
  return pointables;
}

export interface PointageNote {
  prenom: string;
  sens: Pointage["sens"];
  heure: string;
}

interface PassageCode {
  employeId: string;
  sens: Pointage["sens"];
  utilisateurId: IdPersonne;
  prenom: string;
}

export async function noterPointage(
  { employeId, sens, utilisateurId, prenom }: PassageCode,
  id: IdDe<"pointage">,
): Promise<PointageNote> {
  const { creeLe } = await enregistrerPointage({ employeId, sens, parId: utilisateurId, par: "code" }, id);
  return { prenom, sens, heure: formaterHeure(creeLe) };
}
