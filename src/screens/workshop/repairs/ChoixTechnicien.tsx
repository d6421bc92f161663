/*
 * Drop-down of the people a job can be given to. The choices come from the user list: active users
 * whose role holds atelier.gerer, plus the current value whatever its state, so an old choice
 * still has its option to show.
 */
import { aDroit } from "@/core/access/droits";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";

/** Who repairs, cleans or washes, and whoever was chosen before. */
export const techniciens = (utilisateurs: readonly Utilisateur[], choisi = ""): readonly Utilisateur[] =>
  utilisateurs.filter(({ _id, actif, role }) => _id === choisi || (actif && aDroit(role, "atelier.gerer")));

interface Proprietes {
  /**
   * A user's id, or empty for nobody, as the first option has it.
   */
  valeur: string;
  onChange: (utilisateurId: string) => void;
}

export function ChoixTechnicien(champ: Proprietes) {
  const { utilisateurs } = useListes();
  return (
    <SaisieListe {...champ}>
      <option value="">{traduire("Personne pour l’instant")}</option>
      {techniciens(utilisateurs, champ.valeur).map(({ _id, nom }) => (
        <option key={_id} value={_id}>
          {nom}
        </option>
      ))}
    </SaisieListe>
  );
}
