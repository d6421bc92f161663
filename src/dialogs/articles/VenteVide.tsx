/*
 * Shows an empty state whose words and buttons depend on the "admin" right. Those who have it get
 * two shortcuts into the menu tab of the administration page; the others are told who enters the
 * articles, with no button.
 */
import { PackagePlus, Plus, Upload } from "lucide-react";
import { useNavigate } from "react-router";
import { useDroit } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { PremieresActions } from "@/ui/blocks/ActionsPage";
import { EtatVide } from "@/ui/blocks/EtatVide";

/** In place of the articles of a house that has none to sell yet. */
export function VenteVide() {
  const naviguer = useNavigate();
  // The action travels in the address, for the page that opens to read: "importer" gives
  // `/admin?onglet=menu&action=importer`. It is inserted without encoding, so it must stay a plain
  // word.
  const commencer = (action: string) => naviguer(`/admin?onglet=menu&action=${action}`);
  const gere = useDroit("admin");
  return (
    <EtatVide
      icone={PackagePlus}
      titre={traduire("Aucun article à vendre pour l’instant")}
      description={
        gere
          ? traduire("Entrez-les un par un avec leur prix, ou tous à la fois depuis un fichier.")
          : traduire("Le propriétaire ou un gérant entre les articles et leurs prix.")
      }
      action={
        gere && (
          <PremieresActions
            actions={[
              { libelle: traduire("Nouvel article"), icone: Plus, agir: () => commencer("article") },
              { libelle: traduire("Importer un fichier"), icone: Upload, agir: () => commencer("importer") },
            ]}
          />
        )
      }
    />
  );
}
