import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { indexerParId, memoriser } from "@/core/data/listes";
import { idLigneRang } from "@/domain/orders/construireLignes";
import { type EssaiEnvoi, suivreEssais } from "@/writers/orders/envoiArticles";

/** Articles that have left the list for the store, or for the till. */
export interface ArticlesEnRoute<A> {
  commandeId: string;
  articles: readonly A[];
  /** Id under which the first of them is written; the others come with it. */
  premiereId: string;
}

/** What a screen holds of a sale, or of an order, that isn't written yet. */
export interface Panier<A = ArticleCommande> {
  panier: readonly A[];
  enRoute?: ArticlesEnRoute<A>;
}

const reunir = memoriser((enRoute: readonly unknown[], panier: readonly unknown[]) => [
  ...enRoute,
  ...panier,
]);

/** Those on their way that the store doesn't hold yet: they still count with the list. */
export const articlesEnRoute = <A>({ lignes }: Collections, { enRoute }: Panier<A>): readonly A[] =>
  enRoute && !indexerParId(lignes).has(enRoute.premiereId) ? enRoute.articles : [];

/** All that was asked for and that the store doesn't hold, in order. */
export function articlesPris<A>(donnees: Collections, panier: Panier<A>): readonly A[] {
  const partis = articlesEnRoute(donnees, panier);
  return partis.length ? (reunir(partis, panier.panier) as A[]) : panier.panier;
}

interface Magasin<E> {
  getState: () => E;
  setState: (etat: Partial<E> | ((etat: E) => Partial<E>)) => void;
}

interface Envoi<E, A, R> {
  /** The order that gets the articles; without one, the try has the id of a new one. */
  commandeId: string | undefined;
  ecrire: (articles: readonly A[], essai: EssaiEnvoi) => Promise<R>;
  /** What else the screen holds once they are written. */
  suite?: (resultat: R) => Partial<E>;
  /** Whether the screen still shows this list: it has no place for what comes back otherwise. */
  encoreLa?: () => boolean;
}

/**
 * Writes the lists of one screen. What is added meanwhile waits in a list of its own. After a failure the list is whole
 * again, and the next try completes this one.
 */
export function suivreEnvois<A extends ArticleCommande, E extends Panier<A>>(magasin: Magasin<E>) {
  const essais = suivreEssais();
  return {
    /** The ids under which the list would be written now. */
    preparer: (commandeId?: string): EssaiEnvoi => essais.preparer(magasin.getState().panier, commandeId),
    async envoyer<R>({ commandeId, ecrire, suite, encoreLa = () => true }: Envoi<E, A, R>): Promise<R> {
      const { panier: articles } = magasin.getState();
      const essai = essais.preparer(articles, commandeId);
      const premiereId = idLigneRang(essai.prefixe, essai.rangs[0] ?? 0);
      const enRoute = { commandeId: essai.commandeId, articles, premiereId };
      magasin.setState({ panier: [], enRoute } as unknown as Partial<E>);
      try {
        const resultat = await ecrire(articles, essai);
        essais.terminer();
        if (encoreLa()) magasin.setState({ enRoute: undefined, ...suite?.(resultat) } as Partial<E>);
        return resultat;
      } catch (echec) {
        const rendre = ({ panier }: E) => ({ panier: [...articles, ...panier], enRoute: undefined });
        if (encoreLa()) magasin.setState(rendre as unknown as (etat: E) => Partial<E>);
        throw echec;
      }
    },
  };
}
