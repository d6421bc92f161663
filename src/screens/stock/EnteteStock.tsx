import { Ellipsis } from "lucide-react";
import { useNavigate } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { EntetePage } from "@/ui/blocks/Entetes";
import { actionsStock } from "./actions";
import type { SuiteDialogue } from "./dialogues";
import { MenuActions } from "./MenuActions";

/** Buttons that a phone has room for, the main one among them. */
const TENUES_TELEPHONE = 2;

interface Proprietes extends Pick<SuiteDialogue, "ouvrir"> {
  role: string | undefined;
  /** There are articles to receive, count or take out. */
  garni: boolean;
  /** New products start in the category that is looked at. */
  categorieId?: string;
}

export function EnteteStock({ role, garni, categorieId, ouvrir }: Proprietes) {
  const naviguer = useNavigate();
  const actions = actionsStock(role, garni).map(({ libelle, icone, ouvre }) => ({
    libelle,
    icone,
    agir: () => {
      if (typeof ouvre === "string") naviguer(ouvre);
      else ouvrir(ouvre.genre === "produit" ? { ...ouvre, categorieId } : ouvre);
    },
  }));
  const principale = actions.length - 1;
  const repliees = Math.max(0, actions.length - TENUES_TELEPHONE);
  return (
    <EntetePage
      titre={traduire("Stock")}
      sousTitre={
        <span className="max-sm:hidden">
          {traduire("Prix d’achat et de vente, marges et niveaux en temps réel")}
        </span>
      }
      actions={
        <>
          <MenuActions
            libelle={traduire("Autres actions")}
            icone={Ellipsis}
            actions={actions.slice(0, repliees)}
            className="sm:hidden"
          />
          {actions.map(({ libelle, icone, agir }, rang) => (
            <Bouton
              key={libelle}
              icone={icone}
              variante={rang === principale ? "principal" : "secondaire"}
              onClick={agir}
              className={rang < repliees ? "max-sm:hidden" : undefined}
            >
              {libelle}
            </Bouton>
          ))}
        </>
      }
    />
  );
}
