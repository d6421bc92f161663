/*
 * Renders a dropdown of the active users whose role holds the `atelier.gerer` right, after an
 * empty option that stands for nobody yet. The value and its change handler pass straight through,
 * so the parent form owns the choice.
 */
import { aDroit } from "@/core/access/droits";
import type { IdPersonne } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";

interface Proprietes {
  valeur: IdPersonne;
  onChange: (utilisateurId: IdPersonne) => void;
}

/** Somebody of the workshop. */
export function ChoixLaveur(champ: Proprietes) {
  const { utilisateurs } = useListes();
  return (
    <SaisieListe {...champ}>
      <option value="">{traduire("Personne pour l’instant")}</option>
      {utilisateurs
        .filter(({ actif, role }) => actif && aDroit(role, "atelier.gerer"))
        .map(({ _id, nom }) => (
          <option key={_id} value={_id}>
            {nom}
          </option>
        ))}
    </SaisieListe>
  );
}
