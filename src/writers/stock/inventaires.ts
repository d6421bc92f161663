import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { Balle, FinBalle, Inventaire, RappelLot } from "@/core/data/documents/stock";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";

export async function enregistrerInventaire(
  { lignes, note }: Pick<Inventaire, "lignes" | "note">,
  parId: string,
  id = `inventaire:${nouvelId()}`,
) {
  const { nouveau } = await ecrireActe<Inventaire>(
    sansVides({ _id: id, type: "inventaire", lignes, note, parId }),
  );
  if (!nouveau) return;
  const n = lignes.length;
  await journaliserApres(parId, "stock.inventaire", n > 1 ? `${n} articles comptés` : `${n} article compté`);
}

export async function rappelerLot(
  { articleId, lot, motif }: Pick<RappelLot, "articleId" | "lot" | "motif">,
  nomArticle: string,
  parId: string,
) {
  const rappel: ADocument<RappelLot> = {
    _id: `rappel_lot:${nouvelId()}`,
    type: "rappel_lot",
    articleId,
    lot: lot.trim(),
    motif: motif.trim(),
    parId,
  };
  await ecrireDocument(baseOperations, rappel);
  await journaliserApres(parId, "lot.rappel", `${nomArticle} · lot ${rappel.lot} · ${rappel.motif}`);
}

type ChampsBalle = Omit<Balle, "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId"> & { parId: string };

export async function ouvrirBalle(balle: ChampsBalle): Promise<Balle> {
  const { document } = await ecrireActe<Balle>({
    ...sansVides(balle),
    _id: `balle:${nouvelId()}`,
    type: "balle",
  });
  await journaliserApres(
    balle.parId,
    "balle.ouverture",
    `${balle.numero} · ${balle.nom} · ${formaterMontant(balle.cout)}`,
  );
  return document;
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
