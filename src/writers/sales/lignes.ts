/*
 * Turns articles into order lines and records what happens to these afterwards: cancellation and
 * preparation states. Building is kept apart from writing, so that `preparerLignes` also serves a
 * caller that puts the lines in a larger batch. Repeated writes are told apart by id, and the
 * journal is written only when something new was stored.
 */
import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type {
  Annulation,
  ArticleCommande,
  Commande,
  Etat,
  Ligne,
  StatutPreparation,
} from "@/core/data/documents/ventes";
import { ecrireDocuments, horodatage, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { construireLignes } from "@/domain/orders/construireLignes";
import { ecrireActe, ecrireEnLot, ecrireUneFois } from "../ecriture";

/** Fixed line ids: a send written a second time adds nothing. */
export interface IdsLignes {
  prefixe: string;
  rangs?: readonly number[];
}

/** The order that gets articles. */
export type CommandeServie = Pick<Commande, "_id" | "tableId">;

/** The lines of articles, with one instant for all, ready to be written. */
export function preparerLignes(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  parId: string,
  champs: Partial<Ligne> = {},
  ids?: IdsLignes,
): Ligne[] {
  const creeLe = horodatage();
  return articles.flatMap((article, position) => {
    // Without ranks the position counts. Rank 2 under prefix "p" gives "p:03"; the number starts
    // at one and has at least two digits.
    const rang = ids?.rangs?.[position] ?? position;
    const _id = ids ? `${ids.prefixe}:${String(rang + 1).padStart(2, "0")}` : `ligne:${nouvelId()}`;
    const contexte = {
      commandeId: commande._id,
      tableId: commande.tableId,
      parId,
      creeLe,
      idLigne: () => _id,
    };
    // `champs` is spread last and so wins over what `construireLignes` set.
    return construireLignes(article, contexte).map((ligne) => ({ ...ligne, ...champs }));
  });
}

export const journaliserLignes = (parId: string, articles: readonly ArticleCommande[]): Promise<void> =>
  journaliserApres(parId, "commande.envoi", `${articles.length} article(s)`);

export async function envoyerLignes(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  parId: string,
  champs?: Partial<Ligne>,
  ids?: IdsLignes,
): Promise<Ligne[]> {
  const lignes = preparerLignes(commande, articles, parId, champs, ids);
  const ecrites = await ecrireEnLot(lignes);
  // A repeat under fixed ids writes nothing and isn't journaled. The lines returned below are
  // those prepared here, even then.
  if (ecrites.size) await journaliserLignes(parId, articles);
  return lignes;
}

export async function annulerLigne(
  ligne: Ligne,
  motif: string,
  parId: string,
  valideParId: string,
  id = `annulation:${nouvelId()}`,
) {
  const { nouveau } = await ecrireActe<Annulation>({
    _id: id,
    type: "annulation",
    ligneId: ligne._id,
    commandeId: ligne.commandeId,
    motif,
    parId,
    valideParId,
    ...(ligne.series?.length && { series: ligne.series }),
  });
  // Cancelling again under the same `id` adds neither document nor journal entry.
  if (nouveau) await journaliserApres(parId, "ligne.annulation", `${ligne.qte} × ${ligne.nom} — ${motif}`);
}

/**
 * Line and state together make the id, so a line has at most one document for a given state, and a
 * new state is added beside the earlier ones instead of replacing them.
 */
const etatDe = (ligneId: string, statut: StatutPreparation, parId: string): ADocument<Etat> => ({
  _id: `etat:${ligneId}:${statut}`,
  type: "etat",
  ligneId,
  statut,
  parId,
});

export async function changerEtatLigne(ligneId: string, statut: StatutPreparation, parId: string) {
  await ecrireUneFois<Etat>(etatDe(ligneId, statut, parId));
}

/** A whole ticket in one write: no power cut leaves half of it behind. Lines that had the state already keep it. */
export async function changerEtatsLignes(
  ligneIds: readonly string[],
  statut: StatutPreparation,
  parId: string,
) {
  await ecrireDocuments(
    baseOperations,
    ligneIds.map((ligneId) => etatDe(ligneId, statut, parId)),
  );
}
