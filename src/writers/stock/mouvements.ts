/*
 * Writes what enters and leaves the stock: ordinary movements, lost devices, deposits, imports and
 * transfers. A movement gets the lots it takes when it leaves the shelf, and a journal line with
 * article names where these are useful. Ids are built from a caller's key, a serial number or a
 * transfer, so that a repeated action lands on the same document. Lots are chosen from the local
 * state, whereas names are read from the catalogue base.
 */
import { baseCatalogue } from "@/core/data/bases";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { type ADocument, cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { MotifPerte, Mouvement, TransfertStock } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { entree, estampille } from "@/core/data/ecrireDocument";
import { grouper } from "@/core/data/listes";
import { apiGestion } from "@/core/device/apiGestion";
import { sousCodeGestion } from "@/core/device/codeGestion";
import { jourCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { servirLots } from "@/domain/stock/lotsEnStock";
import { entreEnStock } from "@/domain/stock/natures";
import type { EtatNumeroSerie } from "@/domain/stock/series";
import { NOTE_STOCK_INITIAL, REFERENCE_IMPORT } from "@/domain/stock/stockInitial";
import { prendreLots } from "@/domain/stock/suiviLots";
import { MOTIFS_PERTE_JOURNAL } from "@/domain/stock/unites";
import { avecFiche } from "../catalogue/ficheFournisseur";
import { ecrireEnLot, ecrireUneFois, retrouverActe, sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";
import { ecrireAvecEspeces, preparerEspeces, type Tiroir } from "../till/caisse";

export type ChampsMouvement = Champs<Mouvement>;

export type LigneStock = Pick<Mouvement["lignes"][number], "articleId" | "quantite">;

/** Names of stock articles, read from the catalogue itself; the id where none is found. They only serve the journal. */
async function nomsArticles(ids: readonly string[]): Promise<string[]> {
  const lecture = baseCatalogue.allDocs({ keys: [...ids], include_docs: true });
  // A failed read gives no rows, and each name then falls back to its id: the journal must not
  // stop a stock movement.
  const { rows } = await lecture.catch(() => ({ rows: [] }));
  // With keys, allDocs answers in the order of the keys, so row and id go by the same rank. A
  // missing article gives a row without doc, and a deleted one a null doc.
  return ids.map((id, rang) => {
    const rangee = rows[rang];
    return (rangee && "doc" in rangee && (rangee.doc as { nom?: string } | null)?.nom) || id;
  });
}

/**
 * Quantities 3 and 2 of Riz and Sel give "3 × Riz, 2 × Sel". Both lists must have the same order.
 */
const texteLignes = (lignes: readonly LigneStock[], noms: readonly string[]): string =>
  lignes.map(({ quantite }, rang) => `${quantite} × ${noms[rang]}`).join(", ");

const texteLignesArticles = async (lignes: readonly LigneStock[]): Promise<string> =>
  texteLignes(lignes, await nomsArticles(lignes.map((ligne) => ligne.articleId)));

/** `noms`: those of the articles, line by line. */
export function entreeMouvementStock(
  { nature, lignes, fournisseur, motif, avoir }: ChampsMouvement,
  noms: readonly string[],
  parId: IdPersonne,
) {
  const detail = () => {
    // A reception tells how many articles came, not which, so reciterMouvement passes no names for
    // it and saves the read.
    if (nature === "reception") return joindre(compterArticles(lignes.length), fournisseur);
    if (nature === "perte") return `${noms.join(", ")} · ${MOTIFS_PERTE_JOURNAL[motif ?? "autre"]}`;
    return joindre(texteLignes(lignes, noms), fournisseur, avoir ? `avoir ${formaterMontant(avoir)}` : "");
  };
  return entree(parId, `stock.${nature}`, detail());
}

export const reciterMouvement = async (mouvement: ChampsMouvement, parId: IdPersonne) =>
  entreeMouvementStock(
    mouvement,
    mouvement.nature === "reception"
      ? []
      : await nomsArticles(mouvement.lignes.map(({ articleId }) => articleId)),
    parId,
  );

/** Whether it takes what can't be sold before the rest. */
const ecartes = ({ nature, motif }: Pick<Mouvement, "nature" | "motif">) =>
  nature === "retourFournisseur" || (nature === "perte" && (motif === "peremption" || motif === "autre"))
    ? "avant"
    : "apres";

/** What leaves the shelf with the lots that it takes, unless somebody named them. */
function sortirLots<L extends LigneStock & Pick<Mouvement["lignes"][number], "lots">>(
  lignes: readonly L[],
  sortie: Pick<Mouvement, "nature" | "motif">,
): L[] {
  const servir = servirLots(donneesLocales.getState(), jourCourant());
  return lignes.map((ligne) => {
    // Lots named by the caller win. Otherwise a supplier return, or a loss through expiry or
    // "autre", starts with what can't be sold, and the rest, such as a theft or a sending, leaves
    // that for last. If no lot is found, the line stays as it was.
    const lots = ligne.lots ?? servir([ligne], ecartes(sortie));
    return lots.length ? { ...ligne, lots } : ligne;
  });
}

export async function enregistrerMouvementStock(
  mouvement: ChampsMouvement,
  parId: IdPersonne,
  id: IdDe<"mouvement">,
): Promise<Mouvement> {
  // Goods that come in keep the lots they were given; choosing some from the shelf makes sense
  // just for those that leave.
  const lignes = entreEnStock(mouvement) ? mouvement.lignes : sortirLots(mouvement.lignes, mouvement);
  const recit = await reciterMouvement(mouvement, parId);
  return creerFiche("mouvement", avecFiche({ ...mouvement, lignes }), recit, id);
}

/** A device lost, broken or given away: it leaves the stock once, however many people say so. */
export async function sortirAppareil(
  { numero, articleId, historique }: Pick<EtatNumeroSerie, "numero" | "articleId" | "historique">,
  motif: MotifPerte,
  parId: IdPersonne,
) {
  const lignes = [{ articleId, quantite: 1, series: [numero] }];
  // The date of the last event tells one stay in stock from the next: two people reporting the
  // same loss get the same id, while a phone that came back has a later date and can leave again.
  const id = `mouvement:${numero}:${historique.at(-1)?.le}` as const;
  await enregistrerMouvementStock({ nature: "perte", motif, lignes }, parId, id);
}

export interface MouvementConsigne {
  sens: "entree" | "sortie";
  lignes: readonly LigneStock[];
  montant: number;
}

/** A packaging deposit: the money and the crates move together. */
export async function mouvementConsigne(
  { sens, lignes, montant }: MouvementConsigne,
  tiroir: Tiroir,
  cle: string,
): Promise<ADocument<MouvementCaisse>> {
  // The drawer's motive lists the crates, such as "2 × Casier", so the cash movement can be
  // understood alone.
  const motif = await texteLignesArticles(lignes);
  const especes = preparerEspeces(
    { ...tiroir, sens, nature: "consigne", montant, motif },
    `mouvement_caisse:${cle}`,
  );
  // The cash movement is the first of the prepared documents; its id goes into caisseId to tie the
  // crates to the money.
  const [caisse] = especes.documents;
  const stock: ADocument<Mouvement> = {
    _id: `mouvement:${cle}`,
    type: "mouvement",
    nature: sens === "entree" ? "consigne" : "reprise",
    lignes: [...lignes],
    caisseId: caisse._id,
    parId: tiroir.parId,
  };
  // The crates go in with the prepared cash, so that neither is recorded without the other.
  await ecrireAvecEspeces(stock, especes);
  return caisse;
}

interface Import {
  instant: string;
  cle: string;
  origine?: Pick<Mouvement, "reference" | "note" | "fournisseur">;
}

/** First reception of articles just made, dated after their creation so that their level counts it. */
export async function importerReception(
  lignes: Mouvement["lignes"],
  {
    instant,
    cle,
    origine = {
      reference: REFERENCE_IMPORT,
      note: NOTE_STOCK_INITIAL,
    },
  }: Import,
  parId: IdPersonne,
) {
  // One second after the creation: an instant of 08:00:00 gives 08:00:01. The journal entry takes
  // the same stamp, so both carry the moment of the import rather than that of the write.
  const marque = estampille(Date.parse(instant) + 1000);
  const document = avecFiche({
    _id: `mouvement:${cle}` as const,
    type: "mouvement" as const,
    nature: "reception" as const,
    lignes,
    ...origine,
    parId,
    ...marque,
  });
  // A retry under the same key stops here, before a second journal entry is made.
  if (await retrouverActe([document])) return;
  const recit = entree(
    parId,
    "stock.reception",
    joindre(compterArticles(lignes.length), origine.reference ? "import" : origine.note),
  );
  await ecrireEnLot([document, { ...recit, ...marque }]);
}

/** The goods of a transfer as they were counted, once on all devices. False when they had already been received. */
export async function receptionnerTransfert(
  transfert: TransfertStock,
  lignes: Mouvement["lignes"],
  note: string | undefined,
  parId: IdPersonne,
): Promise<boolean> {
  const { depuis, numero } = transfert;
  const transfertId = cleId(transfert._id);
  // Lots sent, by article; lines without lots add nothing. They are copied so that serving them
  // can't alter the transfer that was passed in.
  const lotsDe = grouper(
    transfert.lignes.flatMap(({ lots = [] }) => lots.map((lot) => ({ ...lot }))),
    ({ articleId }) => articleId,
  );
  const arrivee: ADocument<Mouvement> = {
    _id: `mouvement:arrivee-${transfertId}`,
    type: "mouvement",
    nature: "arrivee",
    transfertId,
    lignes: lignes.map((ligne) => {
      const envoyes = lotsDe.get(ligne.articleId);
      // Lots come from what the sender noted, up to the quantity counted: 2 counted out of 3 sent
      // take 2. An article sent without lots keeps its line unchanged.
      return envoyes ? { ...ligne, lots: prendreLots(ligne.articleId, ligne.quantite, envoyes) } : ligne;
    }),
    fournisseur: depuis.nom,
    etablissement: { nom: depuis.nom },
    reference: numero,
    note,
    parId,
  };
  // The id comes from the transfer alone, so a second device receiving the same goods meets the
  // first arrival, even with other quantities.
  return ecrireUneFois(sansVides(arrivee), await reciterMouvement(arrivee, parId));
}

export const chargerDestinationsTransfert = () => sousCodeGestion(apiGestion.destinationsTransfert);

/** Under the same `cle`, the next try after a failure sends nothing twice. */
export function envoyerTransfertStock(
  ...[envoi, cle]: Parameters<typeof apiGestion.transfererStock>
): ReturnType<typeof apiGestion.transfererStock> {
  // The lots are chosen on this side, since it is this shelf that the goods leave.
  const lignes = sortirLots(envoi.lignes, { nature: "envoi" });
  return sousCodeGestion(() => apiGestion.transfererStock({ ...envoi, lignes }, cle));
}
