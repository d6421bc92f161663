import { Trash2 } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { articlesActifs, ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { type LigneSaisie, lireLigneReception, unitesParPrix } from "@/domain/stock/reception";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Champ, ListeDeroulante } from "@/ui/forms/Champ";
import { Saisie, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";
import type { ProprietesLigne } from "./LignesArticles";
import { ligneDeLivraison } from "./livraison";
import { SeriesRecues } from "./SeriesRecues";

/** On a wide screen a line is one row of a table, whose columns are these; else its fields stand two by two. */
const colonnes = (couts: boolean) =>
  classes(
    "grid grid-cols-2 gap-2 lg:items-center",
    couts
      ? "lg:grid-cols-[minmax(0,1fr)_6rem_9.5rem_9rem_7rem_2.5rem]"
      : "lg:grid-cols-[minmax(0,1fr)_7rem_10rem_9rem_2.5rem]",
  );

export const TitresReception = ({ couts }: { couts: boolean }) => (
  <div aria-hidden="true" className={classes(colonnes(couts), "pb-2 text-xs text-encre-3 max-lg:hidden")}>
    <span>{traduire("Article")}</span>
    <span>{traduire("Quantité")}</span>
    <span>{traduire("Par¦unité")}</span>
    {couts && <span>{traduire("Prix d'achat")}</span>}
    <span className="text-right">{traduire("Total")}</span>
  </div>
);

interface Proprietes extends ProprietesLigne<LigneSaisie> {
  /** All lines of the delivery: a serial number enters it once. */
  autres: readonly LigneSaisie[];
  couts: boolean;
}

export function LigneReception({ ligne, autres, couts, onChange, onRetirer }: Proprietes) {
  const articles = useStore(donneesLocales, (donnees) => articlesActifs(donnees.articles));
  const article = indexerParId(articles).get(ligne.articleId);
  const recue = lireLigneReception(ligne, article);
  const changer = (changement: Partial<LigneSaisie>) => onChange({ ...ligne, ...changement });
  const unites = unitesParPrix(ligne, article);
  return (
    <li className="rounded-xl border border-trait p-3 lg:rounded-none lg:border-0 lg:px-0 lg:py-2">
      <div className={colonnes(couts)}>
        <div className="max-lg:col-span-2">
          <ChoixArticleStock
            articles={articles}
            valeur={ligne.articleId}
            onChange={(articleId) => onChange({ ...ligneDeLivraison(articleId), cle: ligne.cle })}
          />
        </div>
        {article?.serie ? (
          <Saisie
            readOnly
            aria-label={traduire("Quantité reçue")}
            value={
              ligne.attendu === undefined
                ? ligne.series.length
                : traduire("{n} sur {attendu}", { n: ligne.series.length, attendu: ligne.attendu })
            }
            className="chiffres"
          />
        ) : (
          <SaisieDecimale
            aria-label={traduire("Quantité reçue")}
            placeholder={traduire("Quantité")}
            valeur={ligne.quantite}
            onChange={(quantite) => changer({ quantite })}
          />
        )}
        <ChoixUnite article={article} parLot={ligne.parLot} onChange={(parLot) => changer({ parLot })} />
        {couts && (
          <SaisieSomme
            aria-label={traduire("Prix d’achat de {nom}", { nom: article?.nom ?? "" })}
            placeholder={traduire("Prix")}
            valeur={ligne.cout && Math.round(ligne.cout * unites)}
            onChange={(prix) => changer({ cout: prix / unites || undefined })}
          />
        )}
        <div
          className={classes(
            "chiffres flex items-center justify-end text-petit font-semibold",
            !couts && "max-lg:col-span-2",
          )}
        >
          {recue && couts && recue.total > 0
            ? formaterMontant(recue.total)
            : recue
              ? quantiteAvecUnite(recue.mouvement.quantite, recue.article.unite)
              : "—"}
          <BoutonRetirer onRetirer={onRetirer} className="lg:hidden" />
        </div>
        <BoutonRetirer onRetirer={onRetirer} className="max-lg:hidden" />
      </div>
      {article?.serie && (
        <SeriesRecues
          article={article}
          series={ligne.series}
          toutes={autres.flatMap(({ series }) => series)}
          onChange={(series) => changer({ series })}
        />
      )}
      {article?.perissable && <LotRecu article={article} ligne={ligne} changer={changer} />}
    </li>
  );
}

const BoutonRetirer = ({ onRetirer, className }: Pick<Proprietes, "onRetirer"> & { className: string }) => (
  <BoutonIcone
    icone={Trash2}
    libelle={traduire("Retirer la ligne")}
    disabled={!onRetirer}
    onClick={onRetirer}
    className={className}
  />
);

interface ProprietesUnite {
  article: Article | undefined;
  parLot: boolean;
  onChange: (parLot: boolean) => void;
}

/** Units, or the packs that the article is bought by. */
function ChoixUnite({ article, parLot, onChange }: ProprietesUnite) {
  const { conditionnement } = article ?? {};
  return (
    <ListeDeroulante
      aria-label={traduire("Unité de la quantité")}
      disabled={!conditionnement || !!article?.serie}
      value={parLot ? "lot" : "unite"}
      onChange={({ target }) => onChange(target.value === "lot")}
    >
      <option value="unite">{article ? uniteAccordee(article.unite, 2) : traduire("unités")}</option>
      {conditionnement && (
        <option value="lot">
          {traduire("{lot} de {n}", {
            lot: uniteAccordee(conditionnement.nom, 2),
            n: conditionnement.quantite,
          })}
        </option>
      )}
    </ListeDeroulante>
  );
}

interface ProprietesLot {
  article: Article;
  ligne: LigneSaisie;
  changer: (changement: Partial<LigneSaisie>) => void;
}

const LotRecu = ({ article: { nom }, ligne, changer }: ProprietesLot): ReactNode => (
  <div className="mt-3 grid gap-2 sm:grid-cols-2">
    <Champ
      libelle={traduire("À consommer avant le")}
      aide={!ligne.peremption && traduire("Recommandé : les lots proches de leur date seront signalés.")}
    >
      <SaisieJour
        aria-label={traduire("Date limite de {nom}", { nom })}
        valeur={ligne.peremption}
        onChange={(peremption) => changer({ peremption })}
      />
    </Champ>
    <Champ libelle={traduire("N° de lot")}>
      <SaisieTexte
        aria-label={traduire("Numéro de lot de {nom}", { nom })}
        maxLength={40}
        valeur={ligne.lot}
        onChange={(lot) => changer({ lot })}
      />
    </Champ>
  </div>
);
