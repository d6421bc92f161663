import { createStore } from "zustand/vanilla";
import type { ArticleCommande, Commande } from "@/core/data/documents/ventes";
import type { Panier } from "@/dialogs/articles/envoyerPanier";
import type { QuestionVente } from "@/dialogs/articles/vendre";
import type { DiluantsBouteille } from "@/domain/orders/diluants";
import type { FeuilleCommande } from "@/domain/orders/feuilleCommande";

/** What the order screen shows: the properties of the parts that make it up (`AdditionEnCours`, `PiedAddition`…). */
export interface AdditionAffichee {
  feuille: FeuilleCommande;
  /** The bill shown; none on a free table, and while a new bill waits for its first send. */
  commande?: Commande;
  /** Name, possibly empty, of a bill that the next send opens. */
  nouvelle?: string;
  /** Sheet and bill, as slips, notices and journal entries name them. */
  libelle: string;
}

/** The window that the catalogue or the to-send list has open; those of the bill are its own. */
export type FenetreCommande =
  | { genre: "question"; question: QuestionVente }
  | ({
      genre: "diluants";
      /** The bottle that goes into the list with its mixers, or the sent line that they are given to later. */
      pour: { article: ArticleCommande } | { ligneId: string };
    } & DiluantsBouteille);

/** A send taken back into the list: the next one stands in its place. */
export interface EnvoiRepris {
  envoiId: string;
  demandeId?: string;
}

export interface EtatCommande extends Panier {
  /** Sheet that the rest belongs to. */
  tableId: string;
  /** Bill that they were taken for; none for the next one of a table. */
  pour?: string;
  repris?: EnvoiRepris;
  /** Rank of the article whose note is being typed. */
  noteDe?: number;
  recherche: string;
  categorie: string;
  sousCategorie: string;
  fenetre?: FenetreCommande;
  /** Bill to be paid: `PiedAddition` opens the payment on it as soon as the store holds it. */
  aEncaisser?: string;
}

const VIDE: EtatCommande = {
  tableId: "",
  panier: [],
  pour: undefined,
  enRoute: undefined,
  repris: undefined,
  noteDe: undefined,
  recherche: "",
  categorie: "",
  sousCategorie: "toutes",
  fenetre: undefined,
  aEncaisser: undefined,
};

/** The order being taken on this screen. */
export const etatCommande = createStore<EtatCommande>()(() => VIDE);

export const reinitialiserCommande = (tableId = "", repris?: Partial<EtatCommande>): void =>
  etatCommande.setState({ ...VIDE, tableId, ...repris });

export const ouvrirFenetreCommande = (fenetre: FenetreCommande): void => etatCommande.setState({ fenetre });
export const fermerFenetreCommande = (): void => etatCommande.setState({ fenetre: undefined });

/** Opens the payment of a bill, now or as soon as the store holds it; nothing closes it. */
export const demanderEncaissement = (aEncaisser?: string): void => etatCommande.setState({ aEncaisser });
