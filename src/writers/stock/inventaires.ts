import type { Balle, FinBalle, Inventaire, RappelLot } from "@/core/data/documents/stock";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { ecrireUneFois } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";

export function enregistrerInventaire(
  { lignes, note }: Champs<Inventaire>,
  parId: string,
  id?: string,
): Promise<Inventaire> {
  const n = lignes.length;
  const detail = n > 1 ? `${n} articles comptés` : `${n} article compté`;
  return creerFiche<Inventaire>("inventaire", { lignes, note }, parId, "stock.inventaire", detail, id);
}

export function rappelerLot(
  { articleId, lot, motif }: Champs<RappelLot>,
  nomArticle: string,
  parId: string,
): Promise<RappelLot> {
  const rappel = { articleId, lot: lot.trim(), motif: motif.trim() };
  const detail = `${nomArticle} · lot ${rappel.lot} · ${rappel.motif}`;
  return creerFiche<RappelLot>("rappel_lot", rappel, parId, "lot.rappel", detail);
}

export function ouvrirBalle({ parId, ...balle }: Champs<Balle> & { parId: string }): Promise<Balle> {
  const detail = `${balle.numero} · ${balle.nom} · ${formaterMontant(balle.cout)}`;
  return creerFiche<Balle>("balle", balle, parId, "balle.ouverture", detail);
}

/** Freezes the result of a bale. */
export async function cloturerBalle(
  fin: Pick<FinBalle, "balleId" | "ca" | "pieces"> & { parId: string },
  numero: string,
) {
  await ecrireUneFois<FinBalle>({ ...fin, _id: `balle_fin:${fin.balleId}`, type: "balle_fin" });
  await journaliserApres(
    fin.parId,
    "balle.cloture",
    `${numero} · ${fin.pieces} pièces · ${formaterMontant(fin.ca)}`,
  );
}
