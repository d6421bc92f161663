/*
 * Holds the fields of the adjustment form and the updates that touch several of its values
 * together. The quantity, the article and the serial numbers each influence compte, so choosing an
 * article or noting numbers goes through a helper that recomputes it in the same change. A scanned
 * code uses those same helpers, which keeps scanning and typing consistent. The components take
 * the form itself as a property and keep no state of their own.
 */
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { articleStockLu } from "@/dialogs/articles/articleStockLu";
import { articlesActifs, ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { SaisieFournisseur } from "@/dialogs/purchasing/SaisieFournisseur";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { ajouterNumero, avecNumeros } from "@/domain/stock/series";
import { MOTIFS_PERTE, uniteAccordee } from "@/domain/stock/unites";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import type { Ajustement } from "./ajustement";
import { compterArticle, niveauArticle } from "./compterArticle";

/**
 * Keeps the quantity already typed but recomputes compte for the new article. The cost is replaced
 * too, so a price entered for the previous article does not carry over; it becomes undefined when
 * the article has no level.
 */
function choisirArticle(de: Formulaire<Ajustement>, articleId: string): void {
  const { quantite } = de.etat.getState().valeurs;
  de.changer({
    articleId,
    compte: compterArticle(articleId, quantite),
    cout: niveauArticle(articleId)?.cout,
  });
}

/**
 * The numbers decide the quantity, through avecNumeros. Series, quantity and compte go in one
 * change, so nobody who reads the form sees a quantity that disagrees with the numbers.
 */
function noterNumeros(de: Formulaire<Ajustement>, series: string): void {
  const { valeurs } = de.etat.getState();
  const { quantite } = avecNumeros(valeurs, series);
  de.changer({ series, quantite, compte: compterArticle(valeurs.articleId, quantite) });
}

/** Takes the article whose code is read, unless the window is another one's, and the number of a device that leaves. */
export function lireCodeAjustement(de: Formulaire<Ajustement>, code: string, seul: string): void {
  // These are the values before any change below. The last step relies on that when it compares
  // articleId and picks up series.
  const { genre, articleId, series } = de.etat.getState().valeurs;
  const lu = articleStockLu(code, genre === "sortie");
  // An unknown code, or one of another article when the window is tied to one, leaves the form
  // untouched. An empty seul means no tie.
  if (!lu || (seul && seul !== lu.articleId)) return;
  // The old numbers are cleared first, because choisirArticle reads the quantity from the form and
  // must find the one recomputed without them.
  if (lu.articleId !== articleId) {
    noterNumeros(de, "");
    choisirArticle(de, lu.articleId);
  }
  // With the same article the number joins those already noted: "A1" stays and "A2" is added.
  // After a change of article the list starts again from an empty text, since series still holds
  // the old article's numbers.
  if (lu.numero) noterNumeros(de, ajouterNumero(lu.articleId === articleId ? series : "", lu.numero));
}

export function ChampArticle({ de }: { de: Formulaire<Ajustement> }) {
  // Zustand compares what a selector returns by identity, so this counts on articlesActifs giving
  // back the same array as long as the articles are the same.
  const articles = useStore(donneesLocales, (donnees) => articlesActifs(donnees.articles));
  return (
    <ChampDe de={de} nom="articleId" libelle={traduire("Article")}>
      {({ valeur }) => (
        <ChoixArticleStock
          articles={articles}
          valeur={valeur}
          onChange={(articleId) => choisirArticle(de, articleId)}
          autoFocus={pointeurFin()}
        />
      )}
    </ChampDe>
  );
}

interface ProprietesEntree {
  de: Formulaire<Ajustement>;
  etat: EtatStockArticle | undefined;
  couts: boolean;
}

/**
 * The price is displayed rounded while the form keeps its exact value until somebody edits it: a
 * cost of 1234.6 shows 1235. Date and lot are asked for perishable articles alone.
 */
export function ChampsEntree({ de, etat, couts }: ProprietesEntree) {
  const { fiscalite } = useReglagesCourants();
  // Empty until an article is chosen; the label then names the price without a unit.
  const unite = etat ? uniteAccordee(etat.article.unite, 1) : "";
  const prix = fiscalite.tva
    ? traduire("Prix d'achat hors taxe par {unite}", { unite })
    : traduire("Prix d'achat par {unite}", { unite });
  return (
    <>
      {couts && (
        <ChampDe
          de={de}
          nom="cout"
          libelle={unite ? prix : traduire("Prix d'achat")}
          aide={traduire("Met à jour le coût moyen.")}
        >
          {({ valeur, onChange }) => (
            <SaisieSomme valeur={valeur && Math.round(valeur)} onChange={onChange} />
          )}
        </ChampDe>
      )}
      {etat?.article.perissable && (
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe de={de} nom="peremption" libelle={traduire("Date limite")}>
            {(champ) => <SaisieJour {...champ} />}
          </ChampDe>
          <ChampDe de={de} nom="lot" libelle={traduire("Numéro de lot")} aide={traduire("Facultatif.")}>
            {(champ) => <SaisieTexte {...champ} maxLength={30} />}
          </ChampDe>
        </div>
      )}
      <ChampDe de={de} nom="fournisseur" libelle={traduire("Fournisseur")} aide={traduire("Facultatif.")}>
        {(champ) => <SaisieFournisseur {...champ} />}
      </ChampDe>
    </>
  );
}

/**
 * The onChange given after the spread replaces the one of the field. Typing therefore goes through
 * noterNumeros and moves the quantity too, which the plain setter would leave behind.
 */
export const ChampNumerosSortis = ({ de }: { de: Formulaire<Ajustement> }) => (
  <ChampDe de={de} nom="series" libelle={traduire("Numéros retirés")}>
    {(champ) => (
      <SaisieLongue
        {...champ}
        onChange={(series) => noterNumeros(de, series)}
        rows={2}
        data-code-barres=""
        placeholder={traduire("Numéros de série ou IMEI, scannés ou saisis, séparés par des espaces")}
      />
    )}
  </ChampDe>
);

/**
 * Object.entries widens the keys to string, so the cast gives them back the type of the form's
 * motif. The list is built once, when the module loads.
 */
const MOTIFS = Object.entries(MOTIFS_PERTE).map(([id, libelle]) => ({
  id: id as Ajustement["motif"],
  libelle,
}));

export const ChampMotif = ({ de }: { de: Formulaire<Ajustement> }) => (
  <ChampDe groupe de={de} nom="motif" libelle={traduire("Motif")}>
    {({ valeur, onChange }) => (
      <GroupeChoix libelle={traduire("Motif")} options={MOTIFS} valeur={valeur} onChoisir={onChange} />
    )}
  </ChampDe>
);
