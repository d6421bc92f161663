/*
 * Fills the client list when it has no rows, with a message chosen by whether a search is running
 * and by the group shown. A search takes precedence over the group, and the button to create a
 * client appears only outside a search.
 */
import { SearchX, UserPlus, Users } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import type { GroupeClients } from "@/domain/customers/situationsClients";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";

/**
 * Groups without an entry, companies and archives, fall back to the general title and have no
 * description.
 */
const TEXTES: { readonly [G in GroupeClients]?: { titre: string; description?: string } } = {
  tous: {
    titre: traduire("Aucun client enregistré"),
    description: traduire("Créez vos clients ici ou à l’encaissement, ou importez votre liste depuis Excel."),
  },
  doivent: {
    titre: traduire("Aucune ardoise en cours"),
    description: traduire(
      "Pour mettre une vente sur l'ardoise d'un client, choisissez « Ardoise » à l'encaissement.",
    ),
  },
  fideles: {
    titre: traduire("Aucun client fidèle pour l’instant"),
    description: traduire(
      "À l’encaissement, « Rattacher un client » : il gagne des points sur ce qu’il paie.",
    ),
  },
};

interface Proprietes {
  groupe: GroupeClients;
  cherche: boolean;
  /** Absent for who may not. */
  onNouveau?: () => void;
}

export function AucunClient({ groupe, cherche, onNouveau }: Proprietes) {
  // An empty search says nothing about the group itself, so neither its advice nor the creation
  // button is offered here.
  if (cherche) return <EtatVide icone={SearchX} titre={traduire("Aucun client trouvé")} />;
  // The group's texts are spread after the default title, so they replace it when present;
  // spreading undefined leaves it as is. Archives get no creation button even when onNouveau is
  // given.
  return (
    <EtatVide
      icone={Users}
      titre={traduire("Aucun client enregistré")}
      {...TEXTES[groupe]}
      action={
        onNouveau &&
        groupe !== "archives" && (
          <Bouton icone={UserPlus} variante="principal" onClick={onNouveau}>
            {traduire("Nouveau client")}
          </Bouton>
        )
      }
    />
  );
}
