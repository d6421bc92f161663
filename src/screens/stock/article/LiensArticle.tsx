/*
 * Tells how an article is linked to others: the packaging it uses, the drinks a packaging holds,
 * and the products that consume it. The links are stored on the drink's side, so a packaging has
 * to search the whole list for its contents, while a drink only resolves its own ids. Sentences
 * are built first, and the box appears only if there is at least one.
 */
import { Package2 } from "lucide-react";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { Pastille } from "@/ui/blocks/Pastille";

/** What an article leaves or arrives in; for a returnable packaging, what it holds. */
export function EmballagesArticle({ article }: { article: Article }) {
  const { articles } = useListes();
  const phrases = article.consigne ? contenu(article, articles) : emballages(article, articles);
  return (
    phrases.length > 0 && (
      <Encart ton="neutre" icone={Package2}>
        {phrases.join(" ")}
      </Encart>
    )
  );
}

/**
 * A drink may point to a packaging in two ways: through its own container, or through the pack it
 * is delivered in. Archived drinks are left out.
 */
export const boissonsDe = ({ _id }: Article, articles: readonly Article[]): readonly Article[] =>
  articles.filter(
    ({ actif, emballageId, conditionnement }) =>
      actif && (emballageId === _id || conditionnement?.emballageId === _id),
  );

function contenu(article: Article, articles: readonly Article[]): string[] {
  const noms = boissonsDe(article, articles).map(({ nom }) => nom);
  return noms.length ? [traduire("Emballage consigné de : {articles}.", { articles: noms.join(", ") })] : [];
}

function emballages(
  { unite, emballageId, conditionnement }: Article,
  articles: readonly Article[],
): string[] {
  // An absent id and one that matches no article both give undefined, and the sentence that needs
  // the name is then skipped.
  const nom = (id: string | undefined) => indexerParId(articles).get(id ?? "")?.nom;
  const [bouteille, casier] = [nom(emballageId), nom(conditionnement?.emballageId)];
  const phrases: string[] = [];
  if (bouteille)
    phrases.push(
      traduire("Chaque {unite} vendue laisse un emballage « {emballage} ».", {
        unite: uniteAccordee(unite, 1),
        emballage: bouteille,
      }),
    );
  // A name for the crate implies a pack, but the second test lets TypeScript know it before the
  // pack's name is read.
  if (casier && conditionnement)
    phrases.push(
      traduire("Chaque {lot} arrive dans un « {emballage} » consigné.", {
        lot: uniteAccordee(conditionnement.nom, 1),
        emballage: casier,
      }),
    );
  return phrases;
}

interface ProprietesUtilisations {
  article: Article;
  produits: readonly Produit[];
}

/**
 * One badge per product, with the quantity of the article that a single sale takes.
 */
export const UtilisationsArticle = ({ article, produits }: ProprietesUtilisations) => (
  <ul className="flex flex-wrap gap-2">
    {produits.map(({ _id, nom, composition = [] }) => {
      // Reads the first matching line of the composition. A product that doesn't list the article
      // shows 0.
      const quantite = composition.find(({ articleId }) => articleId === article._id)?.quantite ?? 0;
      return (
        <li key={_id}>
          <Pastille className="h-auto py-1 text-left whitespace-normal">
            {nom}
            <span className="text-encre-3">
              {traduire("{quantite} par vente", { quantite: quantiteAvecUnite(quantite, article.unite) })}
            </span>
          </Pastille>
        </li>
      );
    })}
  </ul>
);
