import { memo } from "react";
import { useNavigate } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { ActionsPage } from "@/ui/blocks/ActionsPage";
import { EntetePage } from "@/ui/blocks/Entetes";
import { actionsStock } from "./actions";
import type { SuiteFenetre } from "./fenetres";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  role: string | undefined;
  /** There are articles to receive, count or take out. */
  garni: boolean;
  /** New products start in the category that is looked at. */
  categorieId?: string;
}

export const EnteteStock = memo(function EnteteStock({ role, garni, categorieId, ouvrir }: Proprietes) {
  const naviguer = useNavigate();
  const actions = actionsStock(role, garni).map(({ libelle, icone, ouvre }) => ({
    libelle,
    icone,
    agir: () => {
      if (typeof ouvre === "string") naviguer(ouvre);
      else ouvrir(ouvre.genre === "produit" ? { ...ouvre, categorieId } : ouvre);
    },
  }));
  return (
    <EntetePage
      titre={traduire("Stock")}
      sousTitre={
        <span className="max-sm:hidden">
          {traduire("Prix d’achat et de vente, marges et niveaux en temps réel")}
        </span>
      }
      actions={<ActionsPage actions={actions} />}
    />
  );
});
