/*
 * Turns a delivery into stock movements, one for the goods and, if there are any, one for the
 * empties given back. Both ids come from the caller's key, so a retry must pass the same key to
 * reach the same documents.
 */
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Mouvement } from "@/core/data/documents/stock";
import { avecFiche } from "../catalogue/ficheFournisseur";
import { ecrireActeAvec } from "../ecriture";
import { type ChampsMouvement, type LigneStock, reciterMouvement } from "../stock/mouvements";

/** A delivery, and the empties that the deliverer took back: one write, which a second try completes. */
export async function enregistrerReception(
  reception: Omit<ChampsMouvement, "nature">,
  rendus: readonly LigneStock[],
  parId: IdPersonne,
  cle: string,
): Promise<IdDe<"mouvement">> {
  const _id = `mouvement:${cle}` as const;
  const { fournisseur, reference } = reception;
  // The spread comes first, so that the id, type and author set here prevail over fields of the
  // same name.
  const livres: ADocument<Mouvement> = { ...reception, _id, type: "mouvement", nature: "reception", parId };
  const repris: ADocument<Mouvement> = {
    _id: `${_id}-rendus`,
    type: "mouvement",
    nature: "rendu",
    lignes: [...rendus],
    fournisseur,
    reference,
    parId,
  };
  const suites = rendus.length ? [repris] : [];
  // The journal entries are all resolved before the write begins, so a failure here leaves nothing
  // stored.
  const recits = [livres, ...suites].map((mouvement) => reciterMouvement(mouvement, parId));
  await ecrireActeAvec(avecFiche(livres), suites.map(avecFiche), ...(await Promise.all(recits)));
  return _id;
}
