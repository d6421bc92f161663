/*
 * Draws the title of the stock page with its actions, each of which goes to a route or opens a
 * window through the parent. Memoized, so it is drawn again only when one of its properties
 * changes.
 */
import { memo } from "react";
import { useNavigate } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { ActionsPage } from "@/ui/blocks/ActionsPage";
import { EntetePage } from "@/ui/blocks/Entetes";
import { actionsStock } from "./actions";
import type { FenetreStock, SuiteFenetre } from "./fenetres";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  role: string | undefined;
  /** There are articles to receive, count or take out. */
  garni: boolean;
  /** What is looked at: new products start there, and counts. */
  categorie: string;
}

/**
 * Returns a copy with the category filled in and leaves the shared action definition as it was.
 */
const dansCategorie = (fenetre: FenetreStock, categorie: string): FenetreStock => {
  if (fenetre.genre === "inventaire") return { ...fenetre, categorie };
  if (fenetre.genre !== "produit" || !categorie.startsWith("c:")) return fenetre;
  // Cuts off the two characters of the prefix: "c:abc" gives "abc". The id is not checked against
  // the existing categories.
  return { ...fenetre, categorieId: categorie.slice(2) };
};

export const EnteteStock = memo(function EnteteStock({ role, garni, categorie, ouvrir }: Proprietes) {
  const naviguer = useNavigate();
  const actions = actionsStock(role, garni).map(({ libelle, icone, ouvre }) => ({
    libelle,
    icone,
    agir: () => {
      if (typeof ouvre === "string") naviguer(ouvre);
      else ouvrir(dansCategorie(ouvre, categorie));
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
