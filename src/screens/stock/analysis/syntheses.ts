/*
 * Sums up analysed articles for display: sales classes, sales by category and the costliest
 * losses. The sales figures share one valuation, quantity sold times cost, rounded per article
 * before it is added up. Each function works on the list it is given and returns new arrays,
 * leaving the input in its order.
 */
import type { Categorie } from "@/core/data/documents/catalogue";
import { indexerParId, sommeDe, sommesPar } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { AnalyseArticle } from "@/domain/stock/rotation";
import { type ClasseABC, classementABC } from "@/domain/stock/seuilsAnalyse";
import type { Classement } from "../list/listeArticles";

/** What sales took of an article, at its last cost. */
const valeurVentesAuCout = ({ ventes, etat }: AnalyseArticle): number => Math.round(ventes * etat.cout);

export interface PartClasse {
  classe: ClasseABC;
  /** Of the value of sales. */
  valeur: number;
  articles: number;
}

/** The class of each article, and what each class weighs; no parts without sales. */
export function classerVentes(analyses: readonly AnalyseArticle[]) {
  // The same rounded values feed both the classing and the weights, so that the parts add up to
  // the total used to divide them.
  const elements = analyses.map((analyse) => ({
    id: analyse.etat.article._id,
    valeur: valeurVentesAuCout(analyse),
  }));
  const classes = classementABC(elements);
  const total = sommeDe(elements, ({ valeur }) => valeur);
  // Gives one part per class in the order A, B, C, even for a class with no article.
  const parts = (["A", "B", "C"] as const).map((classe): PartClasse => {
    const siens = elements.filter(({ id }) => classes.get(id) === classe);
    return { classe, valeur: sommeDe(siens, ({ valeur }) => valeur) / total, articles: siens.length };
  });
  // Without sales the divisions above are 0 / 0, so the parts are dropped, though the classes are
  // still returned.
  return { classes, parts: total > 0 ? parts : [] };
}

const GROUPES_MONTRES = 6;

/** Sales at cost by main category, the greatest first; the small ones together. */
export function ventesParCategorie(
  analyses: readonly AnalyseArticle[],
  categories: readonly Categorie[],
  classer: Classement,
): { nom: string; valeur: number }[] {
  // Falls back to the label from classer when no main category is found. Grouping goes by this
  // name, so two groups with the same name merge.
  const nomDe = ({ etat }: AnalyseArticle) => {
    const { principaleId = "", libelle } = classer(etat.article);
    return indexerParId(categories).get(principaleId)?.nom ?? libelle;
  };
  const groupes = [...sommesPar(analyses, nomDe, valeurVentesAuCout)]
    .map(([nom, valeur]) => ({ nom, valeur }))
    .filter(({ valeur }) => valeur > 0)
    .sort((a, b) => b.valeur - a.valeur);
  // Whatever comes after the sixth group is summed into one last entry, wherever its size would
  // rank it.
  const autres = sommeDe(groupes.slice(GROUPES_MONTRES), ({ valeur }) => valeur);
  return [
    ...groupes.slice(0, GROUPES_MONTRES),
    ...(autres > 0 ? [{ nom: traduire("Autres"), valeur: autres }] : []),
  ];
}

const PERTES_MONTREES = 5;

/**
 * Articles without losses are left out before the cut. 3 lost at a cost of 150 weigh 450.
 */
export const plusPerdus = (analyses: readonly AnalyseArticle[]) =>
  analyses
    .filter(({ pertes }) => pertes > 0)
    .map((analyse) => ({ analyse, valeur: Math.round(analyse.pertes * analyse.etat.cout) }))
    .sort((a, b) => b.valeur - a.valeur)
    .slice(0, PERTES_MONTREES);
