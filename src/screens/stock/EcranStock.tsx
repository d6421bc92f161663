import { useCallback, useMemo, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { useListes } from "@/core/data/useListes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { useAnalyseStock } from "@/dialogs/articles/useAnalyseStock";
import { classementArticleStock } from "@/domain/stock/marges";
import { stockCourant } from "@/domain/stock/niveaux";
import { valeurStock, valoriserStock } from "@/domain/stock/valorisation";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { Onglets } from "@/ui/blocks/Onglets";
import { AvisStock } from "./AvisStock";
import { FournirAnalyse } from "./analyseCourante";
import { ChiffresStock } from "./ChiffresStock";
import { EnteteStock } from "./EnteteStock";
import { FENETRES, type FenetreStock, FICHES } from "./fenetres";
import { produitsNonSuivis, ranger, repartir } from "./list/listeArticles";
import { type FiltreArticles, OngletArticles } from "./list/OngletArticles";
import { ongletsStock } from "./onglets";
import { StockVide } from "./StockVide";
import { ARTICLES, useVue } from "./vueStock";

export function EcranStock() {
  const role = useStore(sessionUtilisateur, (session) => session.utilisateur?.role);
  const reglages = useReglagesCourants();
  const donnees = useListes();
  const analyse = useAnalyseStock();
  const [vue, changerVue] = useVue();
  const [fenetre, ouvrir] = useState<FenetreStock>();

  const etats = stockCourant(donnees);
  const { articles, produits } = donnees;
  const classer = classementArticleStock(donnees);
  const taux = tauxTva(reglages);
  const listes = useMemo(
    () => repartir(ranger(valoriserStock(etats.values(), produits, taux), articles, classer)),
    [etats, produits, taux, articles, classer],
  );
  const { suivies, aCommander } = listes;

  const { tri } = vue;
  // What stands above the list isn't drawn again at each key of a search.
  const filtrer = useCallback(
    (filtre: FiltreArticles) => {
      const urgences = { cle: "statut" };
      const sansUrgences = tri?.cle === urgences.cle ? undefined : tri;
      changerVue({ onglet: ARTICLES, filtre, tri: filtre === "alerte" ? urgences : sansUrgences });
    },
    [tri, changerVue],
  );
  const voirAlertes = useCallback(() => filtrer("alerte"), [filtrer]);
  const onglets = ongletsStock(donnees, role, reglages.secteur, analyse);
  const ouvert = onglets.find(({ id }) => id === vue.onglet);
  const balles = onglets.find(({ id }) => id === "balles");
  const contenu = ({ charger }: (typeof onglets)[number]) => (
    <EcranDiffere charger={charger} avec={{ vue, onVue: changerVue, ouvrir }} />
  );

  return (
    <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
      <EnteteStock role={role} garni={suivies.length > 0} categorie={vue.categorie} ouvrir={ouvrir} />
      {etats.size === 0 ? (
        <>
          <StockVide gere={aDroit(role, "admin")} carte={produits.length > 0} ouvrir={ouvrir} />
          {balles && contenu(balles)}
        </>
      ) : (
        <FournirAnalyse value={analyse}>
          <AvisStock role={role} aCommander={aCommander} onVoir={voirAlertes} ouvrir={ouvrir} />
          <ChiffresStock
            role={role}
            valeur={valeurStock(etats)}
            lignes={suivies}
            classer={classer}
            taux={taux}
            onVoir={voirAlertes}
          />
          <Onglets
            libelle={traduire("Rubriques du stock")}
            valeur={ouvert?.id ?? ARTICLES}
            onChange={(onglet) => changerVue({ onglet })}
            options={[
              { id: ARTICLES, libelle: traduire("Articles"), compte: suivies.length },
              ...onglets.map(({ id, libelle, compte }) => ({ id, libelle, compte })),
            ]}
          />
          {ouvert ? (
            contenu(ouvert)
          ) : (
            <OngletArticles
              {...{ ...listes, role, classer, vue, ouvrir }}
              nonSuivis={produitsNonSuivis(produits)}
              onVue={changerVue}
              onFiltre={filtrer}
            />
          )}
        </FournirAnalyse>
      )}
    </div>
  );
}
