import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import type { SituationEmploye } from "@/domain/staff/situations";

export const posteEtHoraire = ({ employe, prevu }: SituationEmploye): string =>
  joindre(
    employe.poste,
    prevu && traduire("prévu {debut}–{fin}", { debut: prevu.debut, fin: prevu.fin }),
    prevu?.poste,
  );
