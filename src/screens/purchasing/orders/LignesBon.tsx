import { useMemo, useState } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { articlesActifs } from "@/dialogs/articles/ChoixArticleStock";
import { ChampsAchat, TitresAchat } from "@/dialogs/purchasing/ChampsAchat";
import { LignesArticles, type ProprietesLigne } from "@/dialogs/purchasing/LignesArticles";
import { compterArticles } from "@/dialogs/purchasing/livraison";
import { type BonSaisi, lignesCommandees, lireLigneBon } from "@/domain/purchasing/bonSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import type { LigneAchat } from "@/domain/stock/reception";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { ligneDeBon } from "./saisieBon";

interface Proprietes {
  de: Formulaire<BonSaisi>;
  couts: boolean;
}

/** Articles in use, and those that the order already names. */
function useArticlesBon(de: Formulaire<BonSaisi>): readonly Article[] {
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const [nommes] = useState(
    () => new Set(de.etat.getState().valeurs.lignes.map(({ articleId }) => articleId)),
  );
  return useMemo(() => {
    const archives = articles.filter(({ _id, actif }) => !actif && nommes.has(_id));
    return archives.length ? [...articlesActifs(articles), ...archives] : articlesActifs(articles);
  }, [articles, nommes]);
}

export function LignesBon({ de, couts }: Proprietes) {
  const articles = useArticlesBon(de);
  return (
    <ChampDe groupe de={de} nom="lignes" libelle={traduire("Articles")}>
      {({ valeur: lignes, onChange }) => (
        <>
          <TitresAchat couts={couts} prix={traduire("Prix prévu")} />
          <LignesArticles
            lignes={lignes}
            onChange={onChange}
            nouvelle={() => ligneDeBon(couts)}
            className="flex flex-col gap-3 lg:gap-0 lg:divide-y lg:divide-trait lg:border-y lg:border-trait"
          >
            {(ligne) => <LigneBon {...ligne} articles={articles} couts={couts} />}
          </LignesArticles>
        </>
      )}
    </ChampDe>
  );
}

interface ProprietesLigneBon extends ProprietesLigne<LigneAchat> {
  articles: readonly Article[];
  couts: boolean;
}

function LigneBon({ ligne, articles, couts, onChange, onRetirer }: ProprietesLigneBon) {
  const { articleId } = ligne;
  const article = indexerParId(articles).get(articleId);
  const enStock = useStore(donneesLocales, (donnees) => stockCourant(donnees).get(articleId)?.quantite);
  return (
    <li className="rounded-xl border border-trait p-3 lg:rounded-none lg:border-0 lg:px-0 lg:py-2">
      <ChampsAchat
        {...{ ligne, article, articles, couts, onRetirer }}
        lue={lireLigneBon(ligne, article)}
        libelleQuantite={traduire("Quantité commandée")}
        detail={
          article
            ? joindre(
                !article.actif && traduire("Article archivé"),
                enStock !== undefined &&
                  traduire("En stock : {quantite}", { quantite: quantiteAvecUnite(enStock, article.unite) }),
              )
            : articleId && traduire("Article supprimé")
        }
        onArticle={(choisi) => onChange({ ...ligneDeBon(couts, choisi), cle: ligne.cle })}
        changer={(changement) => onChange({ ...ligne, ...changement })}
      />
    </li>
  );
}

export function TotalBon({ de, couts }: Proprietes) {
  const articles = useStore(donneesLocales, (donnees) => indexerParId(donnees.articles));
  const commandees = lignesCommandees(
    useValeurs(de, ({ lignes }) => lignes),
    articles,
  );
  const total = sommeDe(commandees, (ligne) => ligne.total);
  return (
    <p role="status" className="chiffres mr-auto text-petit text-encre-2">
      {joindre(compterArticles(commandees), couts && total > 0 && formaterMontant(total))}
    </p>
  );
}
