import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Jour } from "@/core/data/documents/formes";
import type { Mouvement, RappelLot } from "@/core/data/documents/stock";
import type { Annulation, Ligne, LotVendu, Retour } from "@/core/data/documents/ventes";
import { quantitesParLigne } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { cleLot, type LotEnStock, seVend } from "./lots";
import { entreEnStock } from "./natures";
import type { EtatStockArticle, EtatsStock } from "./niveaux";

export interface ContexteLots {
  aujourdhui: Jour;
  fuseau: string;
  rappels: readonly RappelLot[];
  lignes: readonly Ligne[];
  annulations: readonly Annulation[];
  retours: readonly Retour[];
}

interface Sortie {
  creeLe: string;
  quantite: number;
  /** Losses and returns to the supplier take what can't be sold first; the others leave it on the shelf. */
  ecarte: boolean;
  lots?: readonly Pick<LotVendu, "lot" | "peremption" | "qte">[];
}

/**
 * Estimates which reception lots the stock on hand is made of, earliest expiry first. An article whose state is the same
 * object as last time keeps its lots.
 */
export function lotsEnStock(
  etats: EtatsStock,
  mouvements: readonly Mouvement[],
  contexte: ContexteLots,
): LotEnStock[] {
  const { aujourdhui, rappels } = contexte;
  const suivis = [...etats.values()].filter(
    ({ article, quantite }) => article.actif && article.perissable && quantite > TOLERANCE_QUANTITE,
  );
  const connus = lotsConnus(mouvements, contexte);
  const aFaire = connus ? suivis.filter((etat) => !connus.has(etat)) : suivis;
  const recus = new Map<string, LotEnStock[]>(aFaire.map(({ article }) => [article._id, []]));
  for (const { nature, creeLe: recuLe, lignes: recues } of mouvements) {
    if (nature !== "reception") continue;
    for (const { articleId, quantite, peremption, lot } of recues)
      if (peremption)
        recus.get(articleId)?.push({ articleId, quantite, peremption, recuLe, ...(lot && { lot }) });
  }
  const sorties = sortiesParArticle(recus, mouvements, contexte);
  const parArticle = new Map<EtatStockArticle, readonly LotEnStock[]>();
  const calculer = (etat: EtatStockArticle) => {
    const id = etat.article._id;
    const restants = lotsRestants(etat, recus.get(id) ?? AUCUN, sorties.get(id) ?? AUCUN, contexte);
    const invendables = restants.filter((lot) => !seVend(lot, aujourdhui, rappels));
    return partager(etat.quantite, restants, new Set(invendables));
  };
  for (const etat of suivis) parArticle.set(etat, connus?.get(etat) ?? calculer(etat));
  memoire = { mouvements, contexte, parArticle };
  return [...parArticle.values()]
    .flat()
    .sort((a, b) => comparerTextes(a.peremption, b.peremption) || comparerTextes(a.recuLe, b.recuLe));
}

interface Memoire {
  mouvements: readonly Mouvement[];
  contexte: ContexteLots;
  parArticle: ReadonlyMap<EtatStockArticle, readonly LotEnStock[]>;
}
let memoire: Memoire | undefined;
const AUCUN: readonly never[] = [];

/** Lots found last time, when the lists only grew since: what arrived has changed the state of its articles. */
function lotsConnus(mouvements: readonly Mouvement[], contexte: ContexteLots) {
  if (!memoire) return;
  const { contexte: avant, parArticle } = memoire;
  if (
    avant.aujourdhui !== contexte.aujourdhui ||
    avant.fuseau !== contexte.fuseau ||
    avant.rappels !== contexte.rappels
  )
    return;
  const suivent =
    ajoutsDepuis(memoire.mouvements, mouvements) &&
    (["lignes", "annulations", "retours"] as const).every((nom) =>
      ajoutsDepuis<unknown>(avant[nom], contexte[nom]),
    );
  return suivent ? parArticle : undefined;
}

/** The lots that a quantity is supposed to be made of: those first, then what expires last. */
function partager(niveau: number, lots: readonly LotEnStock[], dabord: ReadonlySet<LotEnStock> = new Set()) {
  const ordre = [...lots].sort(
    (a, b) =>
      Number(dabord.has(b)) - Number(dabord.has(a)) ||
      comparerTextes(b.peremption, a.peremption) ||
      comparerTextes(b.recuLe, a.recuLe),
  );
  const parts: LotEnStock[] = [];
  let reste = niveau;
  for (const lot of ordre) {
    if (reste <= TOLERANCE_QUANTITE) break;
    const part = Math.min(lot.quantite, reste);
    if (part <= TOLERANCE_QUANTITE) continue;
    parts.push({ ...lot, quantite: arrondiQuantite(part) });
    reste -= part;
  }
  return parts;
}

/** What left the stock of these articles, in the order in which it was recorded, returns deducted from the sales. */
function sortiesParArticle(
  articles: ReadonlyMap<string, unknown>,
  mouvements: readonly Mouvement[],
  { lignes, annulations, retours }: ContexteLots,
): Map<string, Sortie[]> {
  const sorties = new Map<string, Sortie[]>([...articles.keys()].map((id) => [id, []]));
  if (!articles.size) return sorties;
  for (const mouvement of mouvements) {
    if (entreEnStock(mouvement)) continue;
    const { nature, creeLe, lignes: details } = mouvement;
    const ecarte = nature === "perte" || nature === "retourFournisseur";
    for (const { articleId, quantite, lot, peremption } of details) {
      const lots = lot || peremption ? [{ lot, peremption, qte: quantite }] : undefined;
      sorties.get(articleId)?.push({ creeLe, quantite, ecarte, lots });
    }
  }
  const annulees = new Set(annulations.map(({ ligneId }) => ligneId));
  const rendues = quantitesParLigne(retours.flatMap((retour) => (retour.conso?.length ? retour.lignes : [])));
  for (const { _id, creeLe, conso, lots, qte } of lignes) {
    if (!conso || annulees.has(_id)) continue;
    const garde = 1 - Math.min(1, (rendues.get(_id) ?? 0) / qte || 0);
    if (garde <= TOLERANCE_QUANTITE) continue;
    for (const { articleId, quantite } of conso)
      sorties.get(articleId)?.push({
        creeLe,
        quantite: quantite * garde,
        ecarte: false,
        lots: lots?.filter((l) => l.articleId === articleId).map((l) => ({ ...l, qte: l.qte * garde })),
      });
  }
  return sorties;
}

const rappelsConnus = (jour: Jour, { rappels, fuseau }: Pick<ContexteLots, "rappels" | "fuseau">) =>
  rappels.filter(({ creeLe }) => jourDansFuseau(creeLe, fuseau) <= jour);

const estVide = ({ quantite }: LotEnStock) => quantite <= TOLERANCE_QUANTITE;

/** What is left of each lot received once every exit was taken from the lots present on its day. */
function lotsRestants(
  { reference }: EtatStockArticle,
  recus: readonly LotEnStock[],
  sorties: readonly Sortie[],
  contexte: Pick<ContexteLots, "rappels" | "fuseau">,
): LotEnStock[] {
  const arrivees = recus.map((lot) => ({ ...lot })).sort((a, b) => comparerTextes(a.recuLe, b.recuLe));
  let presents: LotEnStock[] = [];
  let compte = !reference.inventaire;
  const avancer = (instant: string) => {
    while (arrivees[0] && arrivees[0].recuLe <= instant) presents.push(arrivees.shift()!);
  };
  const jusqua = (instant: string) => {
    if (!compte && instant > reference.date) {
      avancer(reference.date);
      // The sales before it may be forgotten: most of what had expired by then was sold long ago, or thrown away.
      presents = partager(reference.quantite, presents);
      compte = true;
    }
    avancer(instant);
  };
  for (const sortie of [...sorties].sort((a, b) => comparerTextes(a.creeLe, b.creeLe))) {
    jusqua(sortie.creeLe);
    retirer(presents, sortie, contexte);
    // Years of deliveries have run out: no later exit looks at them.
    if (presents.some(estVide)) presents = presents.filter((lot) => !estVide(lot));
  }
  jusqua("9999");
  return presents;
}

function retirer(
  presents: readonly LotEnStock[],
  sortie: Sortie,
  contexte: Pick<ContexteLots, "rappels" | "fuseau">,
) {
  let reste = sortie.quantite;
  const prendre = (lots: Iterable<LotEnStock>, voulu: number) => {
    let manque = voulu;
    for (const lot of lots) {
      if (manque <= TOLERANCE_QUANTITE) break;
      const pris = Math.min(lot.quantite, manque);
      lot.quantite -= pris;
      manque -= pris;
    }
    reste -= voulu - manque;
  };
  for (const nomme of sortie.lots ?? []) {
    const memes = presents.filter(
      (lot) =>
        cleLot(lot.lot) === cleLot(nomme.lot) && (!nomme.peremption || lot.peremption === nomme.peremption),
    );
    prendre(memes, Math.min(nomme.qte, reste));
  }
  if (reste <= TOLERANCE_QUANTITE) return;
  const garnis = presents.filter(({ quantite }) => quantite > TOLERANCE_QUANTITE);
  if (garnis.length > 1) {
    const jour = jourDansFuseau(sortie.creeLe, contexte.fuseau);
    const connus = rappelsConnus(jour, contexte);
    const rang = (lot: LotEnStock) => Number(seVend(lot, jour, connus) === sortie.ecarte);
    garnis.sort((a, b) => rang(a) - rang(b) || comparerTextes(a.peremption, b.peremption));
  }
  prendre(garnis, reste);
}
