/*
 * Builds stock counts, lot recalls and the opening and closing of bales, each with its journal
 * entry. The builders of entries are apart from the functions that write. Ids come from the
 * caller, except the end of a bale, which derives its id from the bale so that a bale has one end
 * whoever closes it. Counts also read the local state, to link each line to the count it replaces.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Balle, Inventaire, RappelLot } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { derniersComptes } from "@/core/data/listes";
import { formaterMontant } from "@/core/settings/formats";
import type { BilanBalle } from "@/domain/stock/balles";
import { NOTE_STOCK_INITIAL } from "@/domain/stock/stockInitial";
import { ecrireActeAvec, sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";

export function entreeInventaire({ lignes }: Pick<Inventaire, "lignes">, parId: IdPersonne) {
  const n = lignes.length;
  return entree(parId, "stock.inventaire", n > 1 ? `${n} articles comptés` : `${n} article compté`);
}

export function enregistrerInventaire(
  { lignes, note }: Champs<Inventaire>,
  parId: IdPersonne,
  id: IdDe<"inventaire">,
): Promise<Inventaire> {
  // The count being saved is left out: on a retry it may already be in the local state, and its
  // lines would otherwise name it as the count they replace.
  const comptes = derniersComptes(donneesLocales.getState().inventaires.filter(({ _id }) => _id !== id));
  // An article counted for the first time has no earlier count, so its remplace is undefined.
  const suivantes = lignes.map((ligne) =>
    sansVides({ ...ligne, remplace: comptes.get(ligne.articleId)?._id }),
  );
  return creerFiche("inventaire", { lignes: suivantes, note }, entreeInventaire({ lignes }, parId), id);
}

/** The count that an article starts with. */
export const enregistrerStockInitial = (
  lignes: readonly { articleId: string; compte: number; cout: number }[],
  parId: IdPersonne,
  id: IdDe<"inventaire">,
): Promise<Inventaire> =>
  enregistrerInventaire(
    { lignes: lignes.map((ligne) => ({ ...ligne, theorique: 0 })), note: NOTE_STOCK_INITIAL },
    parId,
    id,
  );

export const entreeRappel = (
  { lot, motif }: Pick<RappelLot, "lot" | "motif">,
  nomArticle: string,
  parId: IdPersonne,
) => entree(parId, "lot.rappel", `${nomArticle} · lot ${lot} · ${motif}`);

export function rappelerLot(
  { articleId, lot, motif }: Champs<RappelLot>,
  nomArticle: string,
  parId: IdPersonne,
  id: IdDe<"rappel_lot">,
): Promise<RappelLot> {
  // Trimmed once here, so that the document and the journal entry show the same lot and motive.
  const rappel = { articleId, lot: lot.trim(), motif: motif.trim() };
  return creerFiche("rappel_lot", rappel, entreeRappel(rappel, nomArticle, parId), id);
}

type ResultatBalle = Pick<BilanBalle, "ca" | "pieces"> & { balle: Pick<Balle, "_id" | "numero"> };

/**
 * The document and its journal entry come as a pair, so cloturerBalle and ouvrirBalle record an
 * end in the same form. For balle:1 the id is balle_fin:balle:1, whichever of them writes it.
 */
const finDeBalle = ({ balle, ca, pieces }: ResultatBalle, parId: IdPersonne) =>
  [
    { _id: `balle_fin:${balle._id}`, type: "balle_fin", balleId: balle._id, ca, pieces, parId },
    entree(parId, "balle.cloture", `${balle.numero} · ${pieces} pièces · ${formaterMontant(ca)}`),
  ] as const;

/** Freezes the result of a bale; one that was closed elsewhere keeps its own. */
export async function cloturerBalle(resultat: ResultatBalle, parId: IdPersonne): Promise<void> {
  await ecrireDocuments(finDeBalle(resultat, parId));
}

export const entreeBalle = (
  { numero, nom, cout }: Pick<Balle, "numero" | "nom" | "cout">,
  parId: IdPersonne,
) => entree(parId, "balle.ouverture", `${numero} · ${nom} · ${formaterMontant(cout)}`);

/** `precedente`: the bale that the same category sold until now; after a write that broke off, it may be this one. */
export async function ouvrirBalle(
  balle: Champs<Balle>,
  parId: IdPersonne,
  id: IdDe<"balle">,
  precedente?: ResultatBalle,
): Promise<void> {
  // The new bale, its entry and the end of the previous one are handed over together, so that a
  // category does not stay with two open bales. When precedente has the id being opened, a former
  // try got through: the list is then empty, or the bale would close itself with its own figures.
  await ecrireActeAvec<"balle">(
    { ...sansVides(balle), _id: id, type: "balle", parId },
    precedente && precedente.balle._id !== id ? finDeBalle(precedente, parId) : [],
    entreeBalle(balle, parId),
  );
}
