/*
 * Edits the article lines of an order form and shows their running total. The form owns the lines:
 * a row reports its change upwards as a whole new line, and the total subscribes to the same
 * values, so it follows the typing without being told. Articles and stock levels come from the
 * local store, and couts decides whether money is shown.
 */
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { ChampsAchat, TitresAchat } from "@/dialogs/purchasing/ChampsAchat";
import { LignesArticles, type ProprietesLigne } from "@/dialogs/purchasing/LignesArticles";
import { type BonSaisi, lignesCommandees, lireLigneBon } from "@/domain/purchasing/bonSaisi";
import type { LigneAchat } from "@/domain/purchasing/lignesAchat";
import { stockCourant } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { ligneDeBon } from "./saisieBon";

interface Proprietes {
  de: Formulaire<BonSaisi>;
  couts: boolean;
}

export const LignesBon = ({ de, couts }: Proprietes) => (
  <ChampDe groupe de={de} nom="lignes" libelle={traduire("Articles")}>
    {({ valeur: lignes, onChange }) => (
      <>
        <TitresAchat couts={couts} prix={traduire("Prix prévu")} />
        <LignesArticles
          lignes={lignes}
          onChange={onChange}
          nouvelle={(articleId) => ligneDeBon(couts, articleId)}
          className="flex flex-col gap-3 lg:gap-0 lg:divide-y lg:divide-trait lg:border-y lg:border-trait"
        >
          {(ligne) => <LigneSaisie {...ligne} couts={couts} />}
        </LignesArticles>
      </>
    )}
  </ChampDe>
);

interface ProprietesLigneBon extends ProprietesLigne<LigneAchat> {
  couts: boolean;
}

function LigneSaisie({ ligne, couts, onChange, onRetirer }: ProprietesLigneBon) {
  const { articleId } = ligne;
  // Undefined both for a row without an article yet and for one whose article is gone. The detail
  // text tells them apart by articleId and speaks of a deleted article in the second case only.
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(articleId));
  const complet = usePasseComplet();
  // As long as complet is false the level stays undefined and no stock is shown, instead of a
  // figure worked out from partial data. A known level of 0 is shown, because the test is against
  // undefined.
  const enStock = useStore(donneesLocales, (donnees) =>
    complet ? stockCourant(donnees).get(articleId)?.quantite : undefined,
  );
  // Picking another article starts the row afresh from ligneDeBon, yet keeps its cle, so that the
  // list still sees the same row. Other edits are merged over the present line and leave the rest
  // of it alone.
  return (
    <li className="rounded-xl border border-trait p-3 lg:rounded-none lg:border-0 lg:px-0 lg:py-2">
      <ChampsAchat
        {...{ ligne, article, couts, onRetirer }}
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
  // Both the count and the sum rest on what lignesCommandees returns, not on the raw rows, so the
  // count can differ from the number of rows on screen.
  const commandees = lignesCommandees(
    useValeurs(de, ({ lignes }) => lignes),
    articles,
  );
  // Lines of 1200 and 800 give 2000. A total of 0 is left out of the text, and the article count
  // stays.
  const total = sommeDe(commandees, (ligne) => ligne.total);
  return (
    <p role="status" className="chiffres mr-auto text-petit text-encre-2">
      {joindre(compterArticles(commandees.length), couts && total > 0 && formaterMontant(total))}
    </p>
  );
}
