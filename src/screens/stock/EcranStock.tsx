/*
 * Puts the stock page together: tabs, header actions, windows and the view they share. It waits
 * until the past is complete, then shows either the tabs or, when no stock exists, an invitation
 * to begin. The view and the open window are held here, so the header, the tabs and the windows
 * act on the same state. The analysis is computed once and handed to the tabs through a context.
 */
import { useState } from "react";
import { useNavigate } from "react-router";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { Categorie } from "@/core/data/documents/catalogue";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { useAnalyseStock } from "@/dialogs/articles/useAnalyseStock";
import { stockCourant } from "@/domain/stock/niveaux";
import { ActionsPage } from "@/ui/blocks/ActionsPage";
import { AttentePasse } from "@/ui/blocks/AttentePasse";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EcranOnglets } from "@/ui/blocks/EcranOnglets";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { actionsStock } from "./actions";
import { FournirAnalyse } from "./analyseCourante";
import { FENETRES, type FenetreStock, FICHES } from "./fenetres";
import { estSuivi } from "./list/listeArticles";
import { ongletsStock } from "./onglets";
import { StockVide } from "./StockVide";
import { useVue } from "./vueStock";

/** New products start in the category that is looked at, and counts. */
const dansCategorie = (
  fenetre: FenetreStock,
  categorie: string,
  categories: readonly Categorie[],
): FenetreStock => {
  // A count takes the category as it is, prefix included, whereas a new product needs the bare id.
  if (fenetre.genre === "inventaire") return { ...fenetre, categorie };
  if (fenetre.genre !== "produit") return fenetre;
  // The view writes a category as "c:" and its id. Comparing with the real list means that any
  // other value, or a category that no longer exists, gives undefined and the product starts
  // without one.
  return { ...fenetre, categorieId: categories.find(({ _id }) => categorie === `c:${_id}`)?._id };
};

/**
 * The inner component is mounted only once the past is complete, so its analysis does not run on
 * partial data.
 */
export const EcranStock = () =>
  usePasseComplet() ? (
    <Stock />
  ) : (
    <CadreEcran titre={traduire("Stock")}>
      <AttentePasse />
    </CadreEcran>
  );

function Stock() {
  const role = useRole();
  const { secteur } = useReglagesCourants();
  const donnees = useListes();
  const analyse = useAnalyseStock();
  const naviguer = useNavigate();
  const [vue, changerVue] = useVue();
  const [fenetre, ouvrir] = useState<FenetreStock>();

  const onglets = ongletsStock(donnees, role, secteur, analyse);
  const actions = actionsStock(role, donnees.articles.some(estSuivi)).map(({ libelle, icone, ouvre }) => ({
    libelle,
    icone,
    // An action leads either to a route, given as a string, or to a window. The category is read
    // at the click, from the view as last rendered.
    agir: () => {
      if (typeof ouvre === "string") naviguer(ouvre);
      else ouvrir(dansCategorie(ouvre, vue.categorie, donnees.categories));
    },
  }));
  const entete = {
    titre: traduire("Stock"),
    aide: traduire("Prix d’achat et de vente, marges et niveaux en temps réel"),
    actions: <ActionsPage actions={actions} />,
  };
  // Built once and placed in both layouts below, so that a window can be opened from the empty
  // page as well.
  const fenetres = <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />;
  const avec = { vue, onVue: changerVue, ouvrir };

  // Tests the stock itself, not the list of products: an establishment can have a menu and still
  // nothing in stock, which the empty page is told about.
  if (stockCourant(donnees).size === 0) {
    // This tab stays within reach without any stock, provided the role and trade gave it in the
    // list of tabs.
    const balles = onglets.find(({ id }) => id === "balles");
    return (
      <CadreEcran {...entete}>
        {fenetres}
        <StockVide gere={aDroit(role, "admin")} carte={donnees.produits.length > 0} ouvrir={ouvrir} />
        {balles && <EcranDiffere charger={balles.charger} avec={avec} />}
      </CadreEcran>
    );
  }
  return (
    <FournirAnalyse value={analyse}>
      <EcranOnglets {...entete} libelle={traduire("Rubriques du stock")} onglets={onglets} avec={avec}>
        {fenetres}
      </EcranOnglets>
    </FournirAnalyse>
  );
}
