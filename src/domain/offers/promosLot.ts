import type { Categorie, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Ligne, PromoLot, Remise } from "@/core/data/documents/ventes";
import { indexerParId, quantitesParLigne, sommeDe } from "@/core/data/listes";
import type { Instant } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { aPrixFixe, estPromoLot, promoConcerne, promotionEnCours } from "./promotions";

/** What multi-buy offers read of an article in the cart or of a line. */
export interface ArticlePromo {
  produitId: string;
  unite?: unknown;
  formule?: boolean;
  poids?: number;
  /** Typed by the seller, or read from the label of a scale. */
  prixSaisi?: true;
  promotion?: unknown;
  promoLot?: PromoLot[];
}

export type ArticleEnLot = Omit<ArticlePromo, "produitId"> &
  Pick<Ligne, "_id" | "prix" | "qte" | "options" | "parentId">;

/** Discount that one multi-buy offer gives on a bill. */
export interface RemiseLot {
  promotion: { _id: string; nom: string; remise: { type: "lot"; quantite: number; prix: number } };
  lots: number;
  montant: number;
  /** Units used, per line. */
  lignes: { ligneId: string; qte: number }[];
  /** The bill already has a written discount of this promotion, which this one must not be taken for. */
  suite?: true;
}

/** Sold by the piece at its own price: what has another advantage takes part in no multi-buy. */
const peutEntrerEnLot = ({ unite, formule, poids, promotion }: Omit<ArticlePromo, "produitId">): boolean =>
  !unite && !formule && !poids && !promotion;

function promosLotArticle(
  article: ArticlePromo,
  produitParId: (id: string) => Produit | undefined,
  {
    promotions,
    categories,
    instant,
    fuseau,
  }: { promotions: readonly Promotion[]; categories: readonly Categorie[]; instant: Instant; fuseau: string },
): PromoLot[] {
  const produit = peutEntrerEnLot(article) && !article.prixSaisi && produitParId(article.produitId);
  if (!produit || !aPrixFixe(produit)) return [];
  return promotions.filter(estPromoLot).flatMap((promotion) => {
    const { quantite, prix } = promotion.remise;
    const offerte =
      quantite >= 2 &&
      prix > 0 &&
      promoConcerne(promotion, produit, categories) &&
      promotionEnCours(promotion, instant, fuseau);
    return offerte ? [{ id: promotion._id, nom: promotion.nom, quantite, prix }] : [];
  });
}

/** Notes on each article the offers running at an instant: they still hold when the bill is paid after their hours. */
export function appliquerPromosLot<A extends ArticlePromo>(
  { promotions, produits, categories }: Collections,
  articles: readonly A[],
  instant: Instant,
  fuseau: string,
): readonly A[] {
  if (!promotions.some(estPromoLot)) return articles;
  const parId = indexerParId(produits);
  return articles.map((article) => {
    if (article.promoLot) return article;
    const promoLot = promosLotArticle(article, (id) => parId.get(id), {
      promotions,
      categories,
      instant,
      fuseau,
    });
    return promoLot.length ? { ...article, promoLot } : article;
  });
}

/** A promotion edited while a bill is open gives two offers. */
export const clePromoLot = ({ id, quantite, prix }: PromoLot): string => `${id}|${quantite}|${prix}`;

export const clePromosLot = ({ promoLot = [] }: Pick<ArticlePromo, "promoLot">): string =>
  promoLot.map(clePromoLot).join();

/** The same for articles that are priced again: the offers of now take the place of those that were noted. */
export const renoterPromosLot = <A extends ArticlePromo>(
  donnees: Collections,
  articles: readonly A[],
  instant: Instant,
  fuseau: string,
): A[] =>
  appliquerPromosLot(
    donnees,
    articles.map((article) => ({ ...article, promoLot: undefined })),
    instant,
    fuseau,
  ).map((note, i) => {
    const article = articles[i] as A;
    return clePromosLot(article) === clePromosLot(note) ? article : note;
  });

/** Units that discounts already written cover, by line: those of a lot, and those that a package pays. */
export const quantitesCouvertes = (
  remises: readonly Pick<Remise, "lot" | "forfait">[],
): Map<string, number> =>
  quantitesParLigne(
    remises.flatMap(({ lot, forfait }) => [...(lot?.lignes ?? []), ...(forfait?.lignes ?? [])]),
  );

interface Unite {
  ligneId: string;
  prix: number;
}

/** More than a till lets anybody sell on one line: an absurd quantity from elsewhere doesn't stop the others. */
const UNITES_PAR_LIGNE = 10_000;

/** Forms the lots of a bill, offer by offer: a unit enters one lot at most, the dearest units first. */
export function repartirPromosLot(
  articles: readonly ArticleEnLot[],
  dejaCouvertes: ReadonlyMap<string, number> = new Map(),
): RemiseLot[] {
  const offres = new Map<string, PromoLot>();
  for (const { promoLot = [] } of articles)
    for (const offre of promoLot)
      if (offre.quantite >= 2 && offre.prix > 0) offres.set(clePromoLot(offre), offre);

  const couvertes = new Map(dejaCouvertes);
  const remises: RemiseLot[] = [];
  const parNom = [...offres].sort(([a, x], [b, y]) => comparerFrancais(x.nom, y.nom) || comparerTextes(a, b));
  for (const [cle, { id, nom, quantite, prix }] of parNom) {
    const unites = unitesDisponibles(articles, cle, couvertes);
    const { lots, montant } = formerLots(unites, { quantite, prix });
    if (lots === 0) continue;
    const lignes = new Map<string, number>();
    for (const { ligneId } of unites.slice(0, lots * quantite))
      lignes.set(ligneId, (lignes.get(ligneId) ?? 0) + 1);
    for (const [ligneId, qte] of lignes) couvertes.set(ligneId, (couvertes.get(ligneId) ?? 0) + qte);
    remises.push({
      promotion: { _id: id, nom, remise: { type: "lot", quantite, prix } },
      lots,
      montant,
      lignes: [...lignes].map(([ligneId, qte]) => ({ ligneId, qte })),
    });
  }
  return remises;
}

/** As many lots as save something, and what they save. */
function formerLots(unites: readonly Unite[], { quantite, prix }: Pick<PromoLot, "quantite" | "prix">) {
  let [lots, montant] = [0, 0];
  while ((lots + 1) * quantite <= unites.length) {
    const duLot = unites.slice(lots * quantite, (lots + 1) * quantite);
    const economie = sommeDe(duLot, (unite) => unite.prix) - prix;
    if (economie <= 0) break;
    montant += economie;
    lots++;
  }
  return { lots, montant };
}

function unitesDisponibles(
  articles: readonly ArticleEnLot[],
  cle: string,
  couvertes: ReadonlyMap<string, number>,
): Unite[] {
  const unites: Unite[] = [];
  for (const article of articles) {
    const { _id, parentId, options = [], promoLot = [] } = article;
    if (parentId || !peutEntrerEnLot(article) || !promoLot.some((offre) => clePromoLot(offre) === cle))
      continue;
    const prix = article.prix - sommeDe(options, ({ supplement }) => supplement);
    if (prix <= 0) continue;
    const libres = Math.floor(arrondiQuantite(article.qte - (couvertes.get(_id) ?? 0)));
    const entieres = Math.min(libres, UNITES_PAR_LIGNE);
    for (let i = 0; i < entieres; i++) unites.push({ ligneId: _id, prix });
  }
  return unites.sort((a, b) => b.prix - a.prix || comparerTextes(a.ligneId, b.ligneId));
}
