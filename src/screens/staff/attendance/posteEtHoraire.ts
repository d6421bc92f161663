/*
 * Describes a person's job and planned hours in one line. Without a planned shift the hours and
 * the shift's own post are undefined and only the usual job remains.
 */
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import type { SituationEmploye } from "@/domain/staff/situations";

export const horairePrevu = ({ prevu }: SituationEmploye): string | undefined =>
  prevu && traduire("prévu {debut}–{fin}", { debut: prevu.debut, fin: prevu.fin });

export const posteEtHoraire = (situation: SituationEmploye): string =>
  joindre(situation.employe.poste, horairePrevu(situation), situation.prevu?.poste);
