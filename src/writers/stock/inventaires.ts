import type { IdDe } from "@/core/data/documents/commun";
import type { Balle, FinBalle, Inventaire, RappelLot } from "@/core/data/documents/stock";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { type Champs, creerFiche } from "../fiches";

export function enregistrerInventaire(
  { lignes, note }: Champs<Inventaire>,
  parId: string,
  id: IdDe<"inventaire">,
): Promise<Inventaire> {
  const n = lignes.length;
  const detail = n > 1 ? `${n} articles comptés` : `${n} article compté`;
  return creerFiche("inventaire", { lignes, note }, parId, "stock.inventaire", detail, id);
}

/** The count that an article starts with; its note stays French, since its readers look for it. */
export const enregistrerStockInitial = (
  lignes: readonly { articleId: string; compte: number; cout: number }[],
  parId: string,
  id: IdDe<"inventaire">,
): Promise<Inventaire> =>
  enregistrerInventaire(
    { lignes: lignes.map((ligne) => ({ ...ligne, theorique: 0 })), note: "Stock initial" },
    parId,
    id,
  );

export function rappelerLot(
  { articleId, lot, motif }: Champs<RappelLot>,
  nomArticle: string,
  parId: string,
  id: IdDe<"rappel_lot">,
): Promise<RappelLot> {
  const rappel = { articleId, lot: lot.trim(), motif: motif.trim() };
  const detail = `${nomArticle} · lot ${rappel.lot} · ${rappel.motif}`;
  return creerFiche("rappel_lot", rappel, parId, "lot.rappel", detail, id);
}

export function ouvrirBalle(
  { parId, ...balle }: Champs<Balle> & { parId: string },
  id: IdDe<"balle">,
): Promise<Balle> {
  const detail = `${balle.numero} · ${balle.nom} · ${formaterMontant(balle.cout)}`;
  return creerFiche("balle", balle, parId, "balle.ouverture", detail, id);
}

/** Freezes the result of a bale. */
export async function cloturerBalle(
  fin: Pick<FinBalle, "balleId" | "ca" | "pieces"> & { parId: string },
  numero: string,
) {
  await ecrireDocuments([
    { ...fin, _id: `balle_fin:${fin.balleId}`, type: "balle_fin" },
    entree(fin.parId, "balle.cloture", `${numero} · ${fin.pieces} pièces · ${formaterMontant(fin.ca)}`),
  ]);
}
