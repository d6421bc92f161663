import type { ConsommationArticle, DocumentBase } from "./commun";

export type Role = "proprietaire" | "gerant" | "caissier" | "serveur" | "barman" | "cuisinier" | "comptable";

export interface Utilisateur extends DocumentBase {
  type: "utilisateur";
  nom: string;
  role: Role;
  sel: string;
  pinHash: string;
  actif: boolean;
  fonction?: string;
  postes?: string[];
}

export interface Categorie extends DocumentBase {
  type: "categorie";
  nom: string;
  /** `bar`, `cuisine` or the id of an added preparation station. */
  station: string;
  ordre: number;
  parentId?: string;
}

export interface ChoixOption {
  id: string;
  nom: string;
  supplement: number;
  /** Product served with this choice. */
  produitId?: string;
}

export interface GroupeOptions {
  id: string;
  nom: string;
  min: number;
  max: number;
  choix: ChoixOption[];
}

export type Niveau = "detail" | "demiGros" | "gros";

export interface PalierPrix {
  prix: number;
  /** Quantity from which the tier applies to anybody. */
  aPartirDe?: number;
}

export interface UniteVente {
  id: string;
  nom: string;
  quantite: number;
  prix: number;
  codeBarre?: string;
}

export interface DonneesSante {
  dci?: string;
  dosage?: string;
  forme?: string;
  liste?: "liste1" | "liste2" | "stupefiant";
  [champ: string]: string | undefined;
}

export type Mesure = "kg" | "m" | "m2" | "l";

export interface Produit extends DocumentBase {
  type: "produit";
  nom: string;
  prix: number;
  categorieId: string;
  actif: boolean;
  composition?: ConsommationArticle[];
  options?: GroupeOptions[];
  /** A composed menu: its served choices are sub-lines. */
  formule?: boolean;
  codeBarre?: string;
  parPoids?: boolean;
  mesure?: Mesure;
  prixLibre?: boolean;
  prixGros?: { demiGros?: PalierPrix; gros?: PalierPrix };
  unitesVente?: UniteVente[];
  /** Minutes. */
  duree?: number;
  parc?: number;
  sante?: DonneesSante;
  garantieMois?: number;
  validation?: true;
  photo?: string;
  marque?: string;
  diluant?: { liqueurs: string[]; aPart?: number };
  diluantsCompris?: number;
  variante?: { modeleId: string; taille?: string; couleur?: string };
}

export interface Article extends DocumentBase {
  type: "article";
  nom: string;
  famille: string;
  unite: string;
  conditionnement?: { nom: string; quantite: number; emballageId?: string };
  seuil: number;
  cout: number;
  bloquer: boolean;
  fournisseurId?: string;
  couverture?: number;
  perissable?: boolean;
  /** A returnable packaging (crate, empty bottle). */
  consigne?: true;
  emballageId?: string;
  serie?: "imei" | "serie";
  actif: boolean;
}

export interface Fournisseur extends DocumentBase {
  type: "fournisseur";
  nom: string;
  telephone: string;
  /** Days. */
  delai: number;
  note: string;
  delaiPaiement?: number;
  contact?: string;
  adresse?: string;
  email?: string;
  niu?: string;
  paiement?: string;
  actif: boolean;
}

export type RemisePromotion =
  | { type: "pourcentage"; valeur: number }
  | { type: "montant"; valeur: number }
  | { type: "lot"; quantite: number; prix: number };

export interface Promotion extends DocumentBase {
  type: "promotion";
  nom: string;
  actif: boolean;
  /** Weekdays, 0 = Sunday; empty: every day. */
  jours: number[];
  debut?: string;
  fin?: string;
  du?: string;
  au?: string;
  categories: string[];
  produits: string[];
  remise: RemisePromotion;
}

export interface Validite {
  nombre: number;
  unite: "jour" | "semaine" | "mois" | "an";
}

export interface Forfait extends DocumentBase {
  type: "forfait";
  nom: string;
  prix: number;
  formule: "seances" | "choix";
  prestations: { produitId: string; seances?: number }[];
  seances?: number;
  validite?: Validite;
  actif: boolean;
}

export interface Modele extends DocumentBase {
  type: "modele";
  nom: string;
  categorieId: string;
  tailles: string[];
  couleurs: string[];
  actif: boolean;
}

export interface Ressource extends DocumentBase {
  type: "ressource";
  nom: string;
  genre: "personne" | "poste" | "salle" | "chambre" | "jeu";
  ordre: number;
  actif: boolean;
  commission?: { prestations?: number; produits?: number };
  capacite?: number;
  typeChambre?: string;
  tarifs?: {
    nuit?: number;
    semaine?: number;
    mois?: number;
    passage?: { heures: number; prix: number };
    passages?: { heures: number; prix: number }[];
  };
  /** Why the room can't be let. */
  horsService?: string;
  famille?: string;
  tarifTemps?: {
    heure: number;
    minimum?: number;
    arrondi?: number;
    soir?: { heure: number; de: string; a?: string };
    forfaits?: { minutes: number; prix: number }[];
  };
}

export interface Table extends DocumentBase {
  type: "table";
  nom: string;
  zone: string;
  places: number;
  actif: boolean;
  ordre: number;
  /** Minimum spend. */
  minimum?: number;
}
