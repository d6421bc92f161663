import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { attendreLignes, donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexer } from "@/core/data/listes";
import { type CommandeServie, envoyerLignes, type Ouverture } from "./lignes";

/**
 * What a send writes under which ids. Kept after a failure, so that the next try completes it: an article that did not
 * change since is written under the same id, and an order already opened is not opened twice.
 */
export interface EssaiEnvoi {
  commandeId: IdDe<"commande">;
  prefixe: IdDe<"ligne">;
  /** Rank of each article under that prefix. */
  rangs: readonly number[];
  /** Articles of this try and of those before it. */
  nombre: number;
}

interface Essai extends Pick<EssaiEnvoi, "commandeId" | "prefixe"> {
  connus: Map<ArticleCommande, number>;
}

/** The tries of one screen: the last one is taken up again as long as some of its articles are still to be sent. */
export function suivreEssais() {
  let essai: Essai | undefined;
  return {
    preparer(articles: readonly ArticleCommande[], commandeId?: string): EssaiEnvoi {
      const repris =
        essai &&
        articles.some((article) => essai?.connus.has(article)) &&
        (!commandeId || essai.commandeId === commandeId);
      if (!essai || !repris)
        essai = {
          commandeId: (commandeId as IdDe<"commande">) ?? tirerId("commande"),
          prefixe: tirerId("ligne"),
          connus: new Map(),
        };
      const { connus, ...ids } = essai;
      const rangs = articles.map((article) => {
        const rang = connus.get(article) ?? connus.size;
        connus.set(article, rang);
        return rang;
      });
      return { ...ids, rangs, nombre: connus.size };
    },
    /** Written: the next articles make a send of their own. */
    terminer(): void {
      essai = undefined;
    },
  };
}

interface Envoi {
  commande: CommandeServie;
  /** The order, when it has to be opened. */
  ouverture?: Ouverture;
  /** As they are written: offers and lots noted on them. */
  articles: readonly ArticleCommande[];
  /** Their ranks in the try. */
  rangs: readonly number[];
  prefixe: IdDe<"ligne">;
  parId: IdPersonne;
}

/**
 * Writes articles into an order and gives their lines, once the store holds them. A device that is slow to read them again
 * gives them all the same: the slips of the stations are made from them.
 */
export async function ecrireArticles({
  commande,
  ouverture,
  articles,
  rangs,
  prefixe,
  parId,
}: Envoi): Promise<Ligne[]> {
  const connues = indexer(donneesLocales.getState().lignes, "commandeId").get(commande._id) ?? [];
  const autres = connues.filter(({ _id }) => !_id.startsWith(prefixe)).length;
  const lignes = await envoyerLignes(commande, articles, { parId, prefixe, rangs }, ouverture);
  void relireDonnees();
  await attendreLignes(commande._id, autres + lignes.length);
  return lignes;
}
