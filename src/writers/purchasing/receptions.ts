import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Mouvement } from "@/core/data/documents/stock";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { avecFiche } from "../catalogue/ficheFournisseur";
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
  const mouvements: ADocument<Mouvement>[] = [
    { ...reception, _id, type: "mouvement", nature: "reception", parId },
  ];
  if (rendus.length)
    mouvements.push({
      _id: `${_id}-rendus`,
      type: "mouvement",
      nature: "rendu",
      lignes: [...rendus],
      fournisseur,
      reference,
      parId,
    });
  const recits = mouvements.map((mouvement) => reciterMouvement(mouvement, parId));
  await ecrireDocuments(mouvements.map(avecFiche), ...(await Promise.all(recits)));
  return _id;
}
