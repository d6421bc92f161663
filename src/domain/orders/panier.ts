import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, sommeDe, sommesPar } from "@/core/data/listes";
import type { Instant } from "@/core/settings/fuseaux";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { sansAccents } from "@/core/settings/textes";
import { nombreArticles } from "@/domain/catalogue/articleCompte";
import { equivalentsGeneriques } from "@/domain/catalogue/medicaments";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { meilleurPrix, type PalierGros } from "@/domain/offers/prix";
import { type EtatsStock, portionsDisponibles } from "@/domain/stock/niveaux";
import { additionPayee } from "./additionPayee";
import { montantTaxeSejour } from "./contenuTicket";
import { articlesAjoutes } from "./effetPromosLot";
import { enRupture, lignesActives } from "./etatsLignes";
import { type TotauxCommande, totauxCommande } from "./totauxCommande";

/** An article of the counter's cart, not written yet. */
export interface LignePanier extends ArticleCommande {
  /** Typed by the seller or read from a scale label: no offer changes it. */
  prixSaisi?: true;
}

/** Sold by the piece at the price of the list, which offers and quantities may lower. */
const estLigneSimple = ({ poids, prixSaisi, options, unite, forfait }: LignePanier): boolean =>
  !poids && !prixSaisi && !options && !unite && !forfait;

/** One more of the same makes the same line longer, until something sets it apart. */
const seConfondent = (a: LignePanier, b: LignePanier): boolean =>
  a.produitId === b.produitId &&
  a.intervenantId === b.intervenantId &&
  a.unite?.nom === b.unite?.nom &&
  [a, b].every(
    ({ poids, prixSaisi, options, forfait, note, servis, diluant }) =>
      !poids && !prixSaisi && !options && !forfait && !note?.trim() && !servis?.length && !diluant,
  );

/** A line with as many more of the same. */
const allonger = <L extends LignePanier>(ligne: L, { qte, series }: LignePanier): L => ({
  ...ligne,
  qte: ligne.qte + qte,
  ...(series && { series: [...(ligne.series ?? []), ...series] }),
});

/** Adds an article to the list, or to the line that it lengthens: there is one when it is the same for `memes` too. */
export function ajouterArticle<L extends LignePanier>(
  panier: readonly L[],
  article: L,
  memes: (ligne: L) => boolean = () => true,
): readonly L[] {
  const longue = panier.find((ligne) => seConfondent(ligne, article) && memes(ligne));
  return longue
    ? panier.map((ligne) => (ligne === longue ? allonger(ligne, article) : ligne))
    : [...panier, article];
}

export interface ContextePrix extends Pick<Collections, "produits" | "promotions" | "categories"> {
  instant: Instant;
  fuseau: string;
}

/** Prices the plain lines again, each for its own quantity; the others, and those whose price holds, stay the same objects. */
export function recalculerPrixPanier(
  panier: readonly LignePanier[],
  { produits, ...contexte }: ContextePrix,
  tarif?: PalierGros,
): LignePanier[] {
  const parId = indexerParId(produits);
  return panier.map((ligne) => {
    const produit = estLigneSimple(ligne) && parId.get(ligne.produitId);
    if (!produit) return ligne;
    const choix = meilleurPrix(produit, ligne.qte, { niveauClient: tarif, ...contexte });
    const { promotion, niveau, ...reste } = ligne;
    const memes =
      choix.prix === ligne.prix && choix.niveau === niveau && choix.promotion?.id === promotion?.id;
    return memes ? ligne : { ...reste, ...choix };
  });
}

type Quantifiee = Pick<Ligne, "produitId" | "qte" | "poids" | "unite"> & Pick<ArticleCommande, "servis">;

/** Single items that a line takes; a weighed one takes none. */
const piecesLigne = ({ qte, poids, unite }: Quantifiee): number => (poids ? 0 : qte * (unite?.quantite ?? 1));

/** Units of each product in a list, those served with another one included. */
export const quantitesParProduit = memoriser(
  (lignes: readonly Quantifiee[]): ReadonlyMap<string, number> =>
    sommesPar(
      lignes.flatMap((ligne) => [
        { produitId: ligne.produitId, pieces: piecesLigne(ligne) },
        ...(ligne.servis ?? []).map(({ produitId, qte = ligne.qte }) => ({ produitId, pieces: qte })),
      ]),
      ({ produitId }) => produitId,
      ({ pieces }) => pieces,
    ),
);

export interface StockVendable {
  stock: EtatsStock;
  /** Quantity of each stock article held in expired or recalled lots. */
  bloquees: ReadonlyMap<string, number>;
}

/** Units of a product that the stock still lets go; what a sale has saved has already left it. */
export function limiteStock(
  produit: Pick<Produit, "composition">,
  { stock, bloquees }: StockVendable,
): number {
  const portions = portionsDisponibles(produit, stock);
  let limite = portions?.bloquant ? portions.portions : Number.POSITIVE_INFINITY;
  for (const { articleId, quantite } of produit.composition ?? []) {
    const bloquee = bloquees.get(articleId);
    const etat = stock.get(articleId);
    if (quantite <= 0 || !bloquee || !etat) continue;
    const vendable = Math.max(0, etat.quantite - bloquee);
    limite = Math.min(limite, Math.floor((vendable + TOLERANCE_QUANTITE) / quantite));
  }
  return limite;
}

/** Whether the shelves hold expired or recalled lots of what the product is made of. */
export const aLotsBloques = (
  { composition = [] }: Pick<Produit, "composition">,
  { bloquees }: Pick<StockVendable, "bloquees">,
): boolean => composition.some(({ articleId }) => bloquees.has(articleId));

export interface ChiffresVente {
  /** Lines of the current order, served sub-lines left out. */
  enregistrees: readonly Ligne[];
  /** Articles of the sale, saved or not. */
  nombre: number;
  /** Units of each product, saved and in the cart. */
  quantites: ReadonlyMap<string, number>;
  quantitesEnregistrees: ReadonlyMap<string, number>;
  /** Of the order and the cart together. */
  totaux: TotauxCommande;
  /** Part of the order that bears no VAT. */
  taxeSejour: number;
}

interface PanierAChiffrer {
  /** The bill that it joins. */
  commandeId?: string;
  panier: readonly LignePanier[];
  maintenant: Instant;
  fuseau: string;
}

export function chiffresVente(
  donnees: Collections,
  { commandeId, panier, maintenant, fuseau }: PanierAChiffrer,
): ChiffresVente {
  const actives = commandeId ? lignesActives(donnees, commandeId) : [];
  const enregistrees = actives.filter(({ parentId }) => !parentId);
  const paye = commandeId ? totauxCommande(donnees, commandeId).paye : 0;
  const ajouts = articlesAjoutes(donnees, { panier, maintenant, fuseau });
  const { brut, remise, net } = additionPayee(donnees, commandeId ?? "", ajouts);
  return {
    enregistrees,
    nombre: nombreArticles([...enregistrees, ...panier]),
    quantites: quantitesParProduit([...enregistrees, ...panier]),
    quantitesEnregistrees: quantitesParProduit(enregistrees),
    totaux: { brut, remise, net, paye, reste: Math.max(0, net - paye) },
    taxeSejour: montantTaxeSejour(actives),
  };
}

type LignePrix = Pick<Ligne, "produitId" | "prix" | "promotion" | "niveau">;

/** Unit price without the promotion or the wholesale tier that lowered it. */
export const prixNormalLigne = (
  { produitId, promotion, niveau }: LignePrix,
  produits: readonly Produit[],
): number | undefined =>
  promotion?.prixNormal ?? (niveau ? indexerParId(produits).get(produitId)?.prix : undefined);

/** What promotions and wholesale prices save. */
export const economiesVente = (
  lignes: readonly (LignePrix & Pick<Ligne, "qte" | "poids">)[],
  produits: readonly Produit[],
): number =>
  sommeDe(lignes, (ligne) => {
    const normal = ligne.poids ? undefined : prixNormalLigne(ligne, produits);
    return Math.max(0, montantLigne({ prix: (normal ?? ligne.prix) - ligne.prix, qte: ligne.qte }));
  });

/** Neither marked out of stock nor short of what it is made of. */
function estDisponible(
  ruptures: Collections["ruptures"],
  produit: Produit,
  { stock, bloquees }: StockVendable,
): boolean {
  if (enRupture(ruptures, produit._id)) return false;
  if ((portionsDisponibles(produit, stock)?.portions ?? 1) <= 0) return false;
  return (produit.composition ?? []).every(({ articleId, quantite }) => {
    const bloquee = bloquees.get(articleId);
    return !bloquee || (stock.get(articleId)?.quantite ?? 0) - bloquee + TOLERANCE_QUANTITE >= quantite;
  });
}

const principeActif = ({ sante }: Produit) => sansAccents(sante?.dci ?? "") || undefined;
const avecPrincipeActif = memoriser((produits: readonly Produit[]) =>
  produits.filter(({ sante }) => sante?.dci),
);

/** Drugs to propose in place of those of a list that can't be sold now: same active ingredient, available. */
export function equivalentsDisponibles(
  liste: readonly Produit[],
  actifs: readonly Produit[],
  ruptures: Collections["ruptures"],
  vendable: StockVendable,
): Produit[] {
  const medicaments = avecPrincipeActif(actifs);
  if (!medicaments.length) return [];
  const familles = indexer(medicaments, principeActif);
  const listes = new Set(liste);
  const trouves = new Set<Produit>();
  for (const produit of liste) {
    const dci = produit.sante?.dci && principeActif(produit);
    if (!dci || estDisponible(ruptures, produit, vendable)) continue;
    for (const equivalent of equivalentsGeneriques(produit, familles.get(dci) ?? []))
      if (!listes.has(equivalent) && estDisponible(ruptures, equivalent, vendable)) trouves.add(equivalent);
  }
  return [...trouves];
}
