import type { Categorie, Niveau, Produit, Promotion, UniteVente } from "@/core/data/documents/catalogue";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { PromotionLigne } from "@/core/data/documents/ventes";
import { memoriser } from "@/core/data/listes";
import type { Instant } from "@/core/settings/fuseaux";
import { vendALaPiece } from "@/domain/catalogue/mesures";
import { compositionMultipliee } from "@/domain/catalogue/options";
import { meilleurePromotion } from "./promotions";

export type PalierGros = Exclude<Niveau, "detail">;

/** From the least to the best tier. */
const PALIERS_GROS: readonly PalierGros[] = ["demiGros", "gros"];

const RANGS: Readonly<Record<Niveau, number>> = { detail: 0, demiGros: 1, gros: 2 };

/** Lowest price that the client's tier, or the quantity, gives right to. */
function prixSelonNiveau(
  produit: Produit,
  quantite: number,
  niveauClient?: PalierGros,
): { prix: number; niveau: Niveau } {
  const prixGros = vendALaPiece(produit) ? produit.prixGros : undefined;
  let choix: { prix: number; niveau: Niveau } = { prix: produit.prix, niveau: "detail" };
  for (const niveau of PALIERS_GROS) {
    const palier = prixGros?.[niveau];
    if (!palier || palier.prix <= 0) continue;
    const parClient = RANGS[niveauClient ?? "detail"] >= RANGS[niveau];
    const parQuantite = !!palier.aPartirDe && quantite >= palier.aPartirDe;
    if ((parClient || parQuantite) && palier.prix < choix.prix) choix = { prix: palier.prix, niveau };
  }
  return choix;
}

export interface ChoixPrix {
  prix: number;
  niveau?: PalierGros;
  promotion?: PromotionLigne;
}

export function meilleurPrix(
  produit: Produit,
  quantite: number,
  {
    niveauClient,
    promotions,
    instant,
    fuseau,
    categories,
  }: {
    niveauClient?: PalierGros;
    promotions: readonly Promotion[];
    instant: Instant;
    fuseau: string;
    categories: readonly Categorie[];
  },
): ChoixPrix {
  const { prix, niveau } = prixSelonNiveau(produit, quantite, niveauClient);
  const promo = meilleurePromotion(produit, promotions, { instant, fuseau, categories });
  if (promo && promo.prix < prix) {
    const { _id: id, nom } = promo.promotion;
    return { prix: promo.prix, promotion: { id, nom, prixNormal: produit.prix } };
  }
  return niveau === "detail" ? { prix } : { prix, niveau };
}

export interface ArticleTrouve {
  produit: Produit;
  /** When the code is that of a pack, not of the single item. */
  unite?: UniteVente;
}

const parCodeBarre = memoriser((produits: readonly Produit[]) => {
  const trouves = new Map<string, ArticleTrouve>();
  const noter = (code: string | undefined, article: ArticleTrouve) => {
    if (code && !trouves.has(code)) trouves.set(code, article);
  };
  for (const produit of produits) {
    noter(produit.codeBarre, { produit });
    for (const unite of produit.unitesVente ?? []) noter(unite.codeBarre, { produit, unite });
  }
  return trouves;
});

/** The first product of the list that carries the code, itself or on one of its sale units. */
export const chercherCodeBarre = (produits: readonly Produit[], code: string): ArticleTrouve | undefined =>
  parCodeBarre(produits).get(code);

/** The one article of stock that a code names, and how many pieces of it. */
export function articleDuCode(produits: readonly Produit[], code: string): ConsommationArticle | undefined {
  const { produit, unite } = chercherCodeBarre(produits, code) ?? {};
  const [seul, ...autres] = produit?.composition ?? [];
  return seul && !autres.length ? { ...seul, quantite: seul.quantite * (unite?.quantite ?? 1) } : undefined;
}

/** Stock used by one sale unit, such as a pack of 12. */
export const compositionLigne = (
  { composition }: Pick<Produit, "composition">,
  { quantite }: Pick<UniteVente, "quantite">,
): ConsommationArticle[] | undefined => compositionMultipliee(composition, quantite);
