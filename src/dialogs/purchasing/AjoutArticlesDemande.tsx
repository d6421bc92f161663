/*
 * Offers what can be added to a purchase request: an article of the stock, found by search, or a
 * free text for anything else. articlesProposes prepares the articles in order with one search
 * text each; the component searches these texts, turns the ranks it finds back into articles and
 * drops those already requested. The request and the free text belong to the parent, which is told
 * through callbacks, and only the search words are state here.
 */
import { Plus } from "lucide-react";
import { useState } from "react";
import type { Article } from "@/core/data/documents/catalogue";
import { memoriserListes } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { sansAccents } from "@/core/settings/textes";
import { codesParArticle } from "@/dialogs/articles/ChoixArticleStock";
import { articlesDeStation } from "@/domain/service/stockStation";
import { estConsigne } from "@/domain/stock/emballages";
import { classementArticleStock } from "@/domain/stock/marges";
import { Bouton } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { chercher } from "@/ui/forms/chercher";
import { ChampRecherche, SaisieTexte } from "@/ui/forms/Saisie";

/**
 * Stands in when no station is given: no article counts as the station's own, and the list keeps
 * its plain order.
 */
const AUCUN: ReadonlySet<string> = new Set();

/** What may be asked for, first what the station uses. */
const articlesProposes = memoriserListes((donnees, station: string | undefined) => {
  const siens = station === undefined ? AUCUN : articlesDeStation(donnees, station);
  const classer = classementArticleStock(donnees);
  const codes = codesParArticle(donnees.produits);
  const suivis = donnees.articles.filter((article) => article.actif && !estConsigne(article));
  // Two passes over the same list keep the order of donnees.articles within each half, and each
  // article falls into exactly one of them.
  const articles = [
    ...suivis.filter(({ _id }) => siens.has(_id)),
    ...suivis.filter(({ _id }) => !siens.has(_id)),
  ];
  // A rank in textes is the index of its article in articles, so neither may be sorted or filtered
  // without the other.
  return {
    articles,
    textes: articles.map((article) =>
      sansAccents(`${article.nom} ${classer(article).libelle} ${codes.get(article._id) ?? ""}`),
    ),
    detail: (article: Article) =>
      siens.has(article._id) ? traduire("Votre poste") : classer(article).libelle,
  };
});

interface Proprietes {
  station?: string;
  /** Ids of the articles that are in the request already. */
  choisis: ReadonlySet<string | undefined>;
  onArticle: (article: Article) => void;
  /** A thing that isn't followed in stock. */
  autre: string;
  onAutre: (texte: string) => void;
  /**
   * Enter in the text field calls this even when the text is blank, whereas the button is disabled
   * then.
   */
  onAjouterAutre: () => void;
}

export function AjoutArticlesDemande({
  station,
  choisis,
  onArticle,
  autre,
  onAutre,
  onAjouterAutre,
}: Proprietes) {
  const [recherche, setRecherche] = useState("");
  const { articles, textes, detail } = articlesProposes(useListes(), station);
  const nombre = recherche.trim() ? 12 : 8;
  // Asks for more than is shown, because articles already in the request are removed afterwards.
  // With 3 chosen and no search words, 8 + 3 = 11 ranks are asked for, so 8 are left even if all 3
  // were among them. An undefined in choisis merely raises the limit by one.
  const trouves = chercher(textes, recherche, nombre + choisis.size)
    .rangs.flatMap((rang) => articles[rang] ?? [])
    .filter(({ _id }) => !choisis.has(_id))
    .slice(0, nombre);
  const choisir = (article: Article) => {
    onArticle(article);
    // Brings back the first suggestions for the next article.
    setRecherche("");
  };
  return (
    <>
      <div>
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Rechercher un article du stock")}
          onTouche={(evenement) => {
            if (evenement.key !== "Enter") return;
            // In a form, Enter would send it.
            evenement.preventDefault();
            // Without search words the list holds mere suggestions, and Enter would add the first
            // one unasked.
            if (recherche.trim() && trouves[0]) choisir(trouves[0]);
          }}
        />
        {trouves.length ? (
          <ul className="mt-2 grid gap-2 sm:grid-cols-2">
            {trouves.map((article) => (
              <li key={article._id}>
                <button
                  type="button"
                  onClick={() => choisir(article)}
                  className="choix flex min-h-11 w-full items-center gap-2 px-3 py-1.5 text-left leading-4.5"
                >
                  <span className="min-w-0 flex-1 wrap-anywhere">{article.nom}</span>
                  <span className="max-w-24 shrink-0 truncate text-xs font-normal text-encre-3">
                    {detail(article)}
                  </span>
                </button>
              </li>
            ))}
          </ul>
        ) : (
          <p className="mt-2 text-petit text-encre-3">{traduire("Aucun article ne correspond.")}</p>
        )}
      </div>
      <Champ libelle={traduire("Autre chose (pas encore dans le stock)")}>
        <span className="flex gap-2">
          <SaisieTexte
            valeur={autre}
            onChange={onAutre}
            maxLength={120}
            onKeyDown={(evenement) => {
              if (evenement.key !== "Enter") return;
              // As in the search field, keeps Enter from sending the form around it.
              evenement.preventDefault();
              onAjouterAutre();
            }}
          />
          <Bouton icone={Plus} disabled={!autre.trim()} onClick={onAjouterAutre} className="shrink-0">
            {traduire("Ajouter")}
          </Bouton>
        </span>
      </Champ>
    </>
  );
}
