import type { Categorie, Modele, Produit } from "@/core/data/documents/catalogue";
import { indexer, sommeDe } from "@/core/data/listes";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { traduire } from "@/core/i18n/traduire";
import type { FicheModele } from "@/domain/catalogue/gestion/modeles";
import { cleVariante, combinaisonsVariantes } from "@/domain/catalogue/variantes";
import type { EtatsStock } from "./niveaux";

/** A clothing model as its form holds it. What concerns one variant stands under its key. */
export interface SaisieModele {
  nom: string;
  categorieId: string;
  /** Whether any of it is sold. */
  actif: boolean;
  prix: number;
  /** Empty for none, as the next one. */
  cout?: number;
  seuil?: number;
  tailles: readonly string[];
  couleurs: readonly string[];
  /** Pairs of a size and a colour that aren't sold. */
  horsVente: readonly string[];
  /** Where they differ from the model's. */
  prixPropres: Readonly<Record<string, number | undefined>>;
  codes: Readonly<Record<string, string | undefined>>;
  /** Pieces that enter the stock with the save. */
  recues: Readonly<Record<string, number | undefined>>;
  /** Those of a new model were on the shelf already, or are bought now. */
  provenance?: "rayon" | "achat";
  /** Who is to be paid for those that are bought. */
  fournisseur: string;
}

const cleDe = ({ variante }: Produit) => cleVariante(variante?.taille, variante?.couleur);
const modeleDe = ({ variante }: Produit) => variante?.modeleId;

/** Products of a model by their key. */
export const variantesDuModele = (
  produits: readonly Produit[],
  modeleId: string | undefined,
): ReadonlyMap<string, Produit> =>
  new Map(
    ((modeleId && indexer(produits, modeleDe).get(modeleId)) || []).map((produit) => [
      cleDe(produit),
      produit,
    ]),
  );

/** Of several as frequent, the first. */
function prixCourant(produits: readonly Produit[]): number {
  const parPrix = [...indexer(produits, "prix").values()];
  const [plusFrequents] = parPrix.sort((a, b) => b.length - a.length);
  return plusFrequents?.[0]?.prix ?? 0;
}

type Dimensions = Pick<SaisieModele, "tailles" | "couleurs">;

const clesDe = ({ tailles, couleurs }: Dimensions): string[] =>
  tailles.length || couleurs.length
    ? combinaisonsVariantes(tailles, couleurs).map(({ taille, couleur }) => cleVariante(taille, couleur))
    : [];

export function saisieDeModele(
  modele: Modele | undefined,
  categorieId: string | undefined,
  { produits, categories }: { produits: readonly Produit[]; categories: readonly Categorie[] },
  stock: EtatsStock,
): SaisieModele {
  const variantes = variantesDuModele(produits, modele?._id);
  const toutes = [...variantes.values()];
  const retirees = modele && !modele.actif ? new Set(modele.horsVente) : undefined;
  const estVendue = (produit: Produit | undefined) =>
    !!produit && (retirees ? !retirees.has(cleDe(produit)) : produit.actif);
  const actives = toutes.filter(estVendue);
  const prix = prixCourant(actives);
  const suivi = stock.get((actives[0] ?? toutes[0])?.composition?.[0]?.articleId ?? "");
  const { tailles = [], couleurs = [] } = modele ?? {};
  return {
    nom: modele?.nom ?? "",
    categorieId: modele?.categorieId || categorieId || categories[0]?._id || "",
    actif: modele?.actif ?? true,
    prix,
    cout: suivi?.cout || undefined,
    seuil: suivi?.article.seuil ?? 1,
    tailles,
    couleurs,
    horsVente: clesDe({ tailles, couleurs }).filter((cle) => modele && !estVendue(variantes.get(cle))),
    // What comes back on sale costs what the model does by then.
    prixPropres: Object.fromEntries(
      actives.flatMap((produit) => (produit.prix === prix ? [] : [[cleDe(produit), produit.prix]])),
    ),
    codes: Object.fromEntries(toutes.map((produit) => [cleDe(produit), produit.codeBarre])),
    recues: {},
    provenance: modele && "achat",
    fournisseur: "",
  };
}

/** Pairs that come with a new size or colour are sold; those that weren't stay so. */
export function redimensionner(saisie: SaisieModele, dimensions: Partial<Dimensions>): Partial<SaisieModele> {
  const cles = new Set(clesDe({ ...saisie, ...dimensions }));
  return { ...dimensions, horsVente: saisie.horsVente.filter((cle) => cles.has(cle)) };
}

export interface VarianteSaisie {
  cle: string;
  taille?: string;
  couleur?: string;
}

/** Those on sale, size by size. */
export function variantesSaisies({
  tailles,
  couleurs,
  horsVente,
}: Pick<SaisieModele, "tailles" | "couleurs" | "horsVente">): VarianteSaisie[] {
  if (!tailles.length && !couleurs.length) return [];
  const exclues = new Set(horsVente);
  return combinaisonsVariantes(tailles, couleurs).flatMap((paire) => {
    const cle = cleVariante(paire.taille, paire.couleur);
    return exclues.has(cle) ? [] : { ...paire, cle };
  });
}

/** Pieces typed for the variants on sale. */
export const piecesRecues = (saisie: SaisieModele): number =>
  sommeDe(variantesSaisies(saisie), ({ cle }) => saisie.recues[cle] ?? 0);

export const verifierModele = (saisie: SaisieModele) => ({
  nom: !saisie.nom.trim() && traduire("Indiquez le nom du modèle."),
  categorieId: !saisie.categorieId && traduire("Choisissez une catégorie."),
  prix: !saisie.prix && traduire("Indiquez le prix de vente."),
  tailles:
    !saisie.tailles.length &&
    !saisie.couleurs.length &&
    traduire("Choisissez au moins une taille ou une couleur."),
  horsVente:
    saisie.tailles.length + saisie.couleurs.length > 0 &&
    !variantesSaisies(saisie).length &&
    traduire("Mettez au moins une variante en vente."),
  provenance:
    !saisie.provenance && piecesRecues(saisie) > 0 && traduire("Dites d’où viennent les pièces reçues."),
});

/**
 * The model that a form without faults describes. `avant`: what it held at first; none for a new model. The cost of what
 * is in stock changes only when somebody typed another one, and not for that of the pieces that come in.
 */
export function modeleSaisi(saisie: SaisieModele, avant: SaisieModele | undefined): Omit<FicheModele, "_id"> {
  const { nom, categorieId, actif, prix, cout, seuil, tailles, couleurs, prixPropres, codes } = saisie;
  const revalue = !avant || (cout !== avant.cout && !piecesRecues(saisie));
  return {
    nom: nom.trim(),
    categorieId,
    actif,
    tailles: [...tailles],
    couleurs: [...couleurs],
    prix,
    cout: revalue ? cout : undefined,
    seuil: seuil === avant?.seuil ? undefined : seuil,
    variantes: variantesSaisies(saisie).map(({ cle, taille, couleur }) => {
      const propre = prixPropres[cle];
      return {
        taille,
        couleur,
        prix: propre && propre !== prix ? propre : undefined,
        codeBarre: codes[cle] || undefined,
      };
    }),
  };
}

/** What comes into stock with the save. Without a typed cost, the pieces keep that of those before them. */
export const entreesModele = (
  { recues, cout }: SaisieModele,
  variantes: readonly VarianteEnregistree[],
): { articleId: string; quantite: number; cout?: number }[] =>
  variantes.flatMap(({ articleId, taille, couleur }) => {
    const quantite = recues[cleVariante(taille, couleur)];
    return quantite ? { articleId, quantite, cout } : [];
  });
