/*
 * Draws a drop-down list of employees: the value of an option is the id, its words are the name
 * and the post, and the remaining props go to the field unchanged.
 */
import { joindre } from "@/core/settings/textes";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";

interface Proprietes {
  employes: readonly EmployeCourant[];
  valeur: string;
  onChange: (employeId: string) => void;
}

export const ChoixEmploye = ({ employes, ...champ }: Proprietes) => (
  <SaisieListe {...champ}>
    {employes.map(({ id, nom, poste }) => (
      <option key={id} value={id}>
        {joindre(nom, poste)}
      </option>
    ))}
  </SaisieListe>
);
