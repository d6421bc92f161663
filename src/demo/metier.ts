/** What a trade declares of its example establishment; the rest of the demonstration is made from it. */

import type {
  Article,
  Categorie,
  Forfait,
  Fournisseur,
  Produit,
  Promotion,
  Ressource,
  Role,
  Table,
} from "@/core/data/documents/catalogue";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import type { Client } from "@/core/data/documents/ventes";
import { enMots } from "@/core/settings/textes";

/** Fields of a record, without what its put adds. */
export type Champs<D extends DocumentBase> = Partial<Omit<D, Exclude<keyof DocumentBase, "parId">>>;

/** The end of an id, made from a name. */
export const cleDe = (nom: string): string => enMots(nom).replaceAll(" ", "-");
export const idDe = (type: string, nom: string): string => `${type}:demo-${cleDe(nom)}`;

interface SuiviStock {
  /** Purchase cost, and what is left on the morning of the installation. */
  cout: number;
  reste: number;
  /** Days from a delivery to the last day of use. */
  conservation?: number;
  fournisseur?: string;
  article?: Champs<Article>;
}

export interface ProduitDemo extends Omit<Champs<Produit>, "composition" | "codeBarre" | "categorieId"> {
  nom: string;
  prix: number;
  /** Followed in stock under its own name. */
  stock?: SuiviStock;
  /** Supplies that one of it uses, by name. */
  recette?: Readonly<Record<string, number>>;
  codeBarre?: string;
  /** Name of a drawing of the demonstration. */
  photo?: string;
  /** Sales beside those of the other products; 1 when absent. */
  vente?: number;
  /** Most units that a customer takes at once; 1 when absent. */
  parVente?: number;
}

export interface FournitureDemo extends SuiviStock {
  nom: string;
  unite: string;
}

export interface RayonDemo extends Pick<Champs<Categorie>, "station"> {
  nom: string;
  /** Name of the shelf that this one belongs to. */
  parent?: string;
  /** Usual supplier of its products. */
  fournisseur?: string;
  /** Its products carry the maker's barcode. */
  codes?: true;
  produits: readonly ProduitDemo[];
}

/** Clothes sold by size and colour. */
export interface ModeleDemo {
  nom: string;
  rayon: string;
  prix: number;
  cout: number;
  tailles: readonly string[];
  couleurs: readonly string[];
  /** Pieces left of each variant, in turn. */
  restes: readonly number[];
  photo?: string;
  vente?: number;
}

export interface MembreDemo {
  nom: string;
  role: Role;
  fonction?: string;
  /** Per month. */
  salaire: number;
}

export interface ClientDemo extends Omit<Champs<Client>, "anniversaire"> {
  cle: string;
  nom: string;
  /** Days from the installation to their birthday. */
  anniversaireDans?: number;
}

export interface DevisDemo {
  /** Key of the client. */
  client: string;
  objet: string;
  /** Quantities, by product. */
  lignes: Readonly<Record<string, number>>;
  /** Who takes the goods away, in several loads. */
  transport?: string;
}

export interface ActiviteDemo {
  /** Minutes of the UTC day at which the till opens and closes. */
  horaires: readonly [ouverture: number, fermeture: number];
  /** Sales of the day of installation, of the day before, and so on: the week repeats. */
  ventes: readonly number[];
  /** Most articles of one sale. */
  panier: number;
  fond: number;
  /** What the bank account holds when the history begins. */
  banque: number;
  /** Cash missing (below 0) or left over at a closing, by day. */
  ecarts?: Readonly<Record<number, number>>;
  notes?: Readonly<Record<number, string>>;
}

export interface Metier {
  reglages: ParametresEtablissement & { nom: string; ville: string };
  equipe: readonly MembreDemo[];
  fournisseurs: readonly (Champs<Fournisseur> & { nom: string })[];
  rayons: readonly RayonDemo[];
  fournitures?: readonly FournitureDemo[];
  modeles?: readonly ModeleDemo[];
  clients: readonly ClientDemo[];
  tables?: readonly (Champs<Table> & { nom: string; zone: string; places: number })[];
  ressources?: readonly (Champs<Ressource> & Pick<Ressource, "nom" | "genre">)[];
  /** Products and shelves are named. */
  promotions?: readonly (Champs<Promotion> & Pick<Promotion, "nom" | "remise">)[];
  forfaits?: readonly (Omit<Champs<Forfait>, "prestations"> &
    Pick<Forfait, "nom" | "prix" | "formule"> & { prestations: Readonly<Record<string, number>> })[];
  /** In turn: waiting for its answer, refused, sold, accepted, still to be sent. */
  devis: readonly DevisDemo[];
  activite: ActiviteDemo;
}

type Plus = Omit<ProduitDemo, "nom" | "prix" | "stock"> & Omit<SuiviStock, "cout" | "reste">;

/** A product bought, kept in stock and sold. */
export function marchandise(
  nom: string,
  prix: number,
  cout: number,
  reste: number,
  { conservation, fournisseur, article, ...plus }: Plus = {},
): ProduitDemo {
  return { nom, prix, stock: { cout, reste, conservation, fournisseur, article }, ...plus };
}

/** What is sold without a stock of its own. */
export const prestation = (nom: string, prix: number, plus: Omit<ProduitDemo, "nom" | "prix"> = {}) => ({
  nom,
  prix,
  ...plus,
});

export const fourniture = (
  nom: string,
  unite: string,
  cout: number,
  reste: number,
  plus: Omit<SuiviStock, "cout" | "reste"> = {},
): FournitureDemo => ({ nom, unite, cout, reste, ...plus });
