import type { IdDe } from "@/core/data/documents/commun";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexer, sommeDe } from "@/core/data/listes";
import { attendreLignes } from "@/core/data/magasin";
import { commandeParId } from "@/domain/orders/commandes";
import { type CommandeServie, envoyerLignes } from "./lignes";

/**
 * What a send writes under which ids. Kept after a failure, so that the next try completes it: an article that did not
 * change since is written under the same id, and an order already opened is not opened twice.
 */
export interface EssaiEnvoi {
  commandeId: IdDe<"commande">;
  prefixe: IdDe<"ligne">;
  rangs: Map<ArticleCommande, number>;
}

/** The tries of one screen: the last one is taken up again as long as some of its articles are still to be sent. */
export function suivreEssais() {
  let essai: EssaiEnvoi | undefined;
  return {
    preparer(articles: readonly ArticleCommande[], commandeId?: string): EssaiEnvoi {
      const repris =
        essai &&
        articles.some((article) => essai?.rangs.has(article)) &&
        (!commandeId || essai.commandeId === commandeId);
      if (!essai || !repris)
        essai = {
          commandeId: (commandeId as IdDe<"commande">) ?? tirerId("commande"),
          prefixe: tirerId("ligne"),
          rangs: new Map(),
        };
      for (const article of articles)
        if (!essai.rangs.has(article)) essai.rangs.set(article, essai.rangs.size);
      return essai;
    },
    /** Written: the next articles make a send of their own. */
    terminer(): void {
      essai = undefined;
    },
  };
}

export const rangsEssai = ({ rangs }: EssaiEnvoi, articles: readonly ArticleCommande[]): number[] =>
  articles.map((article) => rangs.get(article) ?? 0);

/** Every write has ended when this fails: a second try never meets the first. */
async function tousEcrits(ecritures: readonly unknown[]): Promise<void> {
  const echec = (await Promise.allSettled(ecritures)).find(({ status }) => status === "rejected");
  if (echec) throw (echec as PromiseRejectedResult).reason;
}

const LECTURES_MAXIMUM = 5;

/**
 * Until the store holds the order with so many lines. Read while the writers still add their journal entries: nobody
 * has to wait for those.
 */
async function attendreCommande(commandeId: string, lignes: number, ecriture: Promise<void>): Promise<void> {
  let finie = false;
  const fin = ecriture.finally(() => {
    finie = true;
  });
  fin.catch(() => {});
  const presente = () => {
    const donnees = donneesLocales.getState();
    const presentes = indexer(donnees.lignes, "commandeId").get(commandeId)?.length ?? 0;
    return presentes >= lignes && !!commandeParId(donnees, commandeId);
  };
  for (let i = 0; i < LECTURES_MAXIMUM && !finie && !presente(); i++) await relireDonnees();
  if (presente()) return;
  await fin;
  void relireDonnees();
  await attendreLignes(commandeId, lignes);
}

interface Envoi {
  commande: CommandeServie;
  /** Opens the order, when it has to be. */
  ouvrir?: () => Promise<unknown>;
  /** As they are written: offers and lots noted on them. */
  articles: readonly ArticleCommande[];
  /** Their ranks in the try. */
  rangs: readonly number[];
  prefixe: IdDe<"ligne">;
  parId: string;
}

/** Writes articles into an order and gives their lines once the store holds them. */
export async function ecrireArticles({
  commande,
  ouvrir,
  articles,
  rangs,
  prefixe,
  parId,
}: Envoi): Promise<Ligne[]> {
  const lignesDe = () => indexer(donneesLocales.getState().lignes, "commandeId").get(commande._id) ?? [];
  const deCetEnvoi = ({ _id }: Ligne) => _id.startsWith(prefixe);
  const autres = lignesDe().filter((ligne) => !deCetEnvoi(ligne)).length;
  const nouvelles = sommeDe(articles, ({ servis = [] }) => 1 + servis.length);
  // Asked for in this order, the database writes them in it; waiting for the one before the other would be felt.
  const ecriture = tousEcrits([ouvrir?.(), envoyerLignes(commande, articles, parId, {}, { prefixe, rangs })]);
  await attendreCommande(commande._id, autres + nouvelles, ecriture);
  return lignesDe().filter(deCetEnvoi);
}
