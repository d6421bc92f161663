/*
 * Edits the list of stock articles that a sale takes, and shows the resulting cost and margin. The
 * form's composition is the single source: the switch, the lines and CoutRevient are all derived
 * from it, and edits write a new array back through changer. Articles to choose from come from
 * useArticlesOfferts, which joins the store's list with those just created in the window opened
 * here. A new article travels from preparerArticle, which fills the window, to ajouterArticle,
 * which puts it on a line.
 */
import { PackagePlus, Plus, Trash2 } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement, tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { FenetreSaisieArticle } from "@/dialogs/articles/FenetreSaisieArticle";
import { familleArticle } from "@/domain/catalogue/categories";
import type { IngredientSaisi, SaisieProduit } from "@/domain/catalogue/produitSaisi";
import { articleDuRayon, type SaisieArticle } from "@/domain/stock/articleSaisi";
import { calculerMarge, prixHorsTaxe } from "@/domain/stock/marges";
import { coutComposition, stockCourant } from "@/domain/stock/niveaux";
import { uniteAccordee } from "@/domain/stock/unites";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";

/**
 * The fields of a new article that the lines here rely on before the store's list holds the full
 * document.
 */
type ArticleCree = Pick<Article, "_id" | "nom" | "unite">;

/** Articles in use, with those that this product takes already and those made for it that the store doesn't hold yet. */
function useArticlesOfferts(
  de: Formulaire<SaisieProduit>,
  crees: readonly ArticleCree[],
): readonly Article[] {
  // The result is memoised on the store's list, the new articles and the form, so typing in a line
  // doesn't rebuild it.
  const { articles } = useListes();
  return useMemo(() => {
    // Reads the composition from the form's initial state, not the current one. An inactive
    // article that the product started with therefore stays on offer even after its line was
    // removed or changed, and can be picked again.
    const pris = new Set(de.etat.getInitialState().valeurs.composition.map(({ articleId }) => articleId));
    // Without the second condition, a line that holds an inactive article would find no match, and
    // so would lose its unit.
    const connus = articles.filter(({ _id, actif }) => actif || pris.has(_id));
    // Once the store's list brings the same _id, the provisional entry gives way to the full one,
    // so no article is offered twice.
    const attendus = crees.filter(({ _id }) => !connus.some((connu) => connu._id === _id));
    // The cast hides that these entries are sure to have just _id, nom and unite. Code that reads
    // another field of an offered article must cope with its absence.
    return [...connus, ...(attendus as Article[])];
  }, [articles, crees, de]);
}

/**
 * The same object is put in the composition for every blank line. Edits must go on copying a line
 * before changing it, as LigneComposition does, or several lines would change together.
 */
const NOUVELLE_LIGNE: IngredientSaisi = { articleId: "", quantite: 1 };

/** The stock that each sale of the product takes, and what that costs. `menu`: the house serves meals. */
export function SectionSuiviStock({ de, menu }: { de: Formulaire<SaisieProduit>; menu: boolean }) {
  // Holds the articles created while this section is mounted; nothing here removes them, as
  // useArticlesOfferts drops those that the list already has.
  const [crees, setCrees] = useState<readonly ArticleCree[]>([]);
  // Serves both as the starting values of the article window and as the sign that it is open:
  // undefined means closed.
  const [initiale, setInitiale] = useState<Partial<SaisieArticle>>();
  const articles = useArticlesOfferts(de, crees);
  // There is no separate flag for tracking. Removing the last line turns the switch off, and
  // turning the switch off empties the composition, so the lines entered before are not brought
  // back by turning it on again.
  const suivi = useValeurs(de, ({ composition }) => composition.length > 0);
  const changer = (composition: readonly IngredientSaisi[]) => de.changer({ composition });

  // Reads the form and the local data at the moment of the click, so the component needn't render
  // again each time the name or category changes.
  const preparerArticle = () => {
    const { nom, categorieId } = de.etat.getState().valeurs;
    const { categories } = donneesLocales.getState();
    // The order of the spread matters: the product's own name and the family found from its
    // category replace those that articleDuRayon may have given.
    setInitiale({
      ...articleDuRayon(reglagesEtablissement(), indexerParId(categories).get(categorieId)),
      nom: nom.trim(),
      famille: familleArticle(categories, categorieId),
    });
  };
  // Puts the new article where the person most likely wants it: on the first line still without
  // one, keeping that line's quantity, or else on a new line with quantity 1. With lines [A, none,
  // B], libre is 1 and the middle line receives it; with [A, B], libre is -1 and a third line is
  // added.
  const ajouterArticle = (cree: ArticleCree) => {
    // Adds the article to the choices along with the line that names it, so that the line can show
    // its name and unit before the store's list has it.
    setCrees([...crees, cree]);
    // Takes the composition from the form's current state instead of a value kept from a render,
    // so changes made since then aren't overwritten.
    const { composition } = de.etat.getState().valeurs;
    const libre = composition.findIndex(({ articleId }) => !articleId);
    changer(
      libre < 0
        ? [...composition, { articleId: cree._id, quantite: 1 }]
        : composition.map((ligne, rang) => (rang === libre ? { ...ligne, articleId: cree._id } : ligne)),
    );
  };

  return (
    <>
      <InterrupteurAide
        titre={traduire("Suivi du stock")}
        aide={traduire("Chaque vente retire du stock les articles indiqués.")}
        actif={suivi}
        onChange={(actif) => changer(actif ? [NOUVELLE_LIGNE] : [])}
      />
      {suivi && (
        <ChampDe
          groupe
          de={de}
          nom="composition"
          libelle={traduire("Retiré du stock à chaque vente")}
          aide={
            menu
              ? traduire(
                  "Exemple : un verre de whisky retire 0,07 bouteille (14 verres par bouteille de 70 cl).",
                )
              : traduire("Exemple : un lot de 6 savons retire 6 pièces.")
          }
        >
          {({ valeur }) => (
            <div className="flex flex-col gap-2">
              {valeur.map((ligne, rang) => (
                <LigneComposition
                  key={rang}
                  ligne={ligne}
                  articles={articles}
                  onChange={(voulue) => changer(valeur.map((autre, n) => (n === rang ? voulue : autre)))}
                  onRetirer={() => changer(valeur.filter((_, n) => n !== rang))}
                />
              ))}
              <div className="flex flex-wrap gap-2">
                {valeur.length < articles.length && (
                  <Bouton taille="sm" icone={Plus} onClick={() => changer([...valeur, NOUVELLE_LIGNE])}>
                    {menu ? traduire("Ajouter un ingrédient") : traduire("Ajouter un article")}
                  </Bouton>
                )}
                <Bouton taille="sm" icone={PackagePlus} onClick={preparerArticle}>
                  {traduire("Nouvel article de stock")}
                </Bouton>
              </div>
            </div>
          )}
        </ChampDe>
      )}
      <CoutRevient de={de} />
      {initiale && (
        <FenetreSaisieArticle
          initiale={initiale}
          onFermer={() => setInitiale(undefined)}
          onEnregistre={ajouterArticle}
        />
      )}
    </>
  );
}

/**
 * The lines have no id, so the parent ties these callbacks to a position. onChange must receive a
 * whole line.
 */
interface ProprietesLigne {
  ligne: IngredientSaisi;
  articles: readonly Article[];
  onChange: (ligne: IngredientSaisi) => void;
  onRetirer: () => void;
}

function LigneComposition({ ligne, articles, onChange, onRetirer }: ProprietesLigne) {
  const { articleId, quantite } = ligne;
  // Undefined while nothing is chosen or the id isn't among the articles on offer; the quantity
  // then shows without a unit.
  const article = articles.find(({ _id }) => _id === articleId);
  return (
    <div className="flex flex-wrap gap-2 rounded-xl bg-surface-2 p-2">
      <span className="min-w-0 grow basis-52">
        <ChoixArticleStock
          articles={articles}
          valeur={articleId}
          onChange={(id) => onChange({ ...ligne, articleId: id })}
          placeholder={
            articles.length
              ? traduire("Choisir un article de stock…")
              : traduire("Aucun article : créez-en un")
          }
        />
      </span>
      <span className="flex grow basis-40 gap-2">
        <SaisieDecimale
          aria-label={traduire("Quantité retirée par vente")}
          valeur={quantite}
          onChange={(voulue) => onChange({ ...ligne, quantite: voulue })}
          suffixe={article && uniteAccordee(article.unite, 2)}
          className="min-w-0 flex-1"
        />
        <BoutonIcone icone={Trash2} libelle={traduire("Retirer")} onClick={onRetirer} />
      </span>
    </div>
  );
}

/** For those who may know what things cost. */
function CoutRevient({ de }: { de: Formulaire<SaisieProduit> }) {
  // The right to see costs is tested further down, after all the hooks, because React needs the
  // same hooks to run in the same order on every render.
  const voit = voitCouts(useRole());
  // Subscribes to the stock derived from the local data, so the cost follows it while the form
  // stays open.
  const stock = useStore(donneesLocales, stockCourant);
  const prix = useValeurs(de, (valeurs) => valeurs.prix);
  // An emptied quantity counts as 0, so a half-typed line adds no quantity to the cost instead of
  // spoiling the sum.
  const cout = useValeurs(de, ({ composition }) =>
    coutComposition(
      composition.map(({ articleId, quantite = 0 }) => ({ articleId, quantite })),
      stock,
    ),
  );
  // Also decides the wording below: above zero, the margin is labelled as being before tax.
  const taux = tauxTva(useReglagesCourants());
  // The price is brought to its value before tax first, so tax isn't counted as profit. The rate
  // that comes back is a fraction: 0.254 is shown as 25 %.
  const marge = calculerMarge(prixHorsTaxe(prix, taux), cout);
  // Nothing is shown to roles that may not see costs, nor when calculerMarge gives no result.
  if (!voit || !marge) return null;
  const { montant } = marge;
  return (
    <div className="flex flex-wrap justify-between gap-x-6 gap-y-1 rounded-xl border border-trait px-3.5 py-3 text-petit">
      <span>
        {traduire("Coût de revient")} <Montant valeur={cout} className="ml-1 font-semibold" />
      </span>
      <span>
        {taux > 0 ? traduire("Marge hors taxe") : traduire("Marge")}{" "}
        <span className={classes("ml-1 font-semibold", montant < 0 ? "text-danger" : "text-succes")}>
          <Montant valeur={Math.round(montant)} /> ({traduire("{n} %", { n: Math.round(marge.taux * 100) })})
        </span>
      </span>
    </div>
  );
}
