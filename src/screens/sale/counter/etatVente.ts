import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { createStore } from "zustand/vanilla";
import { niveauDroit } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { Forfait, Modele, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriserListes } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur, useMaintenant } from "@/core/device/horloge";
import { signalerEchec } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { articlesEnRoute, articlesPris, type Panier } from "@/dialogs/articles/envoyerPanier";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import type { QuestionVente } from "@/dialogs/articles/vendre";
import type { VenteSoldee } from "@/dialogs/payments/enregistrerEncaissement";
import type { ProprietesEncaissement } from "@/dialogs/payments/useEncaissement";
import type { MedicamentListe } from "@/domain/catalogue/medicaments";
import { type ClientDeCompte, comptesClients } from "@/domain/customers/comptesClients";
import { renoterPromosLot } from "@/domain/offers/promosLot";
import { estRouverte } from "@/domain/orders/additionsEnCours";
import { estCloturee } from "@/domain/orders/commandes";
import {
  type ChiffresVente,
  chiffresVente as calculerChiffres,
  type LignePanier,
  limiteStock,
  recalculerPrixPanier as recalculer,
  type StockVendable,
} from "@/domain/orders/panier";

export type FenetreSansSujet =
  | "client"
  | "choixRetour"
  | "enAttente"
  | "commandeClient"
  | "commandesClients"
  | "misesDeCote"
  | "chambre"
  | "aide";

/** The window over the screen, with what it is about. Ids are drawn when it opens: a second try doubles nothing. */
export type FenetreVente =
  | { genre: "question"; question: QuestionVente }
  | { genre: "accord"; ligne: LignePanier; accorder: (autoriseParId: IdPersonne) => void }
  | { genre: "unites"; produit: Produit }
  | { genre: "variantes"; modele: Modele; variantes: readonly Produit[] }
  | { genre: "ligne"; index: number }
  | { genre: "remise"; id: IdDe<"remise">; article?: { ligneId: string; taux: number; nom: string } }
  | { genre: "annulation"; ligne: Ligne }
  | { genre: "ordonnance"; commandeId: string; lignes: MedicamentListe[] }
  | { genre: "encaissement"; commandeId: string; enRoute?: ProprietesEncaissement["enRoute"] }
  | { genre: "versement"; commandeId: string; montant?: number }
  | { genre: "retour" | "facture" | "livraison"; ticket: Ticket }
  | { genre: FenetreSansSujet };

export interface EtatVente extends Panier<LignePanier> {
  commandeId?: string;
  recherche: string;
  /** `toutes`, `favoris`, `forfaits` or a main category. */
  onglet: string;
  sousCategorie: string;
  clientId?: string;
  /** An action that writes is under way: the others wait. */
  occupe: boolean;
  derniereSoldee?: string;
  venteFaite?: VenteSoldee;
  /** Chosen before the customer in whose name it is sold. */
  forfaitEnAttente?: Forfait;
  fenetre?: FenetreVente;
}

const VIDE: EtatVente = {
  commandeId: undefined,
  panier: [],
  enRoute: undefined,
  recherche: "",
  onglet: "toutes",
  sousCategorie: "toutes",
  clientId: undefined,
  occupe: false,
  derniereSoldee: undefined,
  venteFaite: undefined,
  forfaitEnAttente: undefined,
  fenetre: undefined,
};

/** The counter sale under way on this screen. Of what isn't saved, only the cart outlives it. */
export const etatVente = createStore<EtatVente>()(() => VIDE);

export const reinitialiserVente = (commandeId?: string): void => etatVente.setState({ ...VIDE, commandeId });

/** The order is settled. An article scanned meanwhile begins the next sale. */
export const quitterCommande = (derniereSoldee: string): void =>
  etatVente.setState({ derniereSoldee, commandeId: undefined, recherche: "", clientId: undefined });

/** Leaves the sale: what was saved of it stays open, the rest is forgotten. */
export const nouvelleVente = (): void =>
  etatVente.setState({ commandeId: undefined, panier: [], recherche: "", clientId: undefined });

export const ouvrirFenetre = (fenetre: FenetreVente): void => etatVente.setState({ fenetre });
export const fermerFenetre = (): void => etatVente.setState({ fenetre: undefined });

/** Replaces the cart; its first line puts the end of the sale before out of the way. */
export function changerPanier(changer: (panier: readonly LignePanier[]) => readonly LignePanier[]): void {
  etatVente.setState(({ panier, venteFaite }) => {
    const suivant = changer(panier);
    return { panier: suivant, venteFaite: suivant.length ? undefined : venteFaite };
  });
}

export const niveauVendeur = (droit: Droit) => niveauDroit(utilisateurCourant()?.role, droit);

/** Runs an action that writes, alone. False when it failed, which is told and leaves the sale as it was. */
export async function occuper(agir: () => Promise<unknown>): Promise<boolean> {
  if (etatVente.getState().occupe) return false;
  etatVente.setState({ occupe: true });
  try {
    await agir();
    return true;
  } catch (echec) {
    signalerEchec(echec);
    return false;
  } finally {
    etatVente.setState({ occupe: false });
  }
}

export const clientEnCours = (
  donnees: Collections = donneesLocales.getState(),
  clientId = etatVente.getState().clientId,
): ClientDeCompte | undefined => (clientId ? comptesClients(donnees).get(clientId)?.client : undefined);

const calculer = memoriserListes(calculerChiffres);

function chiffrer(
  donnees: Collections,
  { commandeId, ...vente }: Pick<EtatVente, "commandeId" | "enRoute" | "panier">,
  maintenant: number,
): ChiffresVente {
  const articles = articlesPris(donnees, vente);
  // Offers begin and end with a minute: the figures are kept that long.
  const minute = maintenant - (maintenant % 60_000);
  return calculer(donnees, {
    commandeId: commandeId ?? vente.enRoute?.commandeId,
    panier: articles,
    maintenant: minute,
    fuseau: fuseauEtablissement(),
  });
}

export const chiffresEnCours = (): ChiffresVente =>
  chiffrer(donneesLocales.getState(), etatVente.getState(), maintenantServeur());

/** Hook: the sale and its figures, followed by the part of the screen that calls it. */
export function useVente() {
  const donnees = useListes();
  const maintenant = useMaintenant(60_000);
  const vente = useStore(
    etatVente,
    useShallow(({ commandeId, panier, enRoute, clientId, occupe, venteFaite, derniereSoldee }) => ({
      commandeId,
      panier,
      enRoute,
      clientId,
      occupe,
      venteFaite,
      derniereSoldee,
    })),
  );
  return {
    donnees,
    ...vente,
    partis: articlesEnRoute(donnees, vente),
    chiffres: chiffrer(donnees, vente, maintenant),
    client: clientEnCours(donnees, vente.clientId),
  };
}

/** Most units that the sale may hold of a product: what the stock has left, and what the sale already took of it. */
export const limiteVente = (produit: Produit, rayons: StockVendable = rayonnages()): number =>
  limiteStock(produit, rayons) + (chiffresEnCours().quantitesEnregistrees.get(produit._id) ?? 0);

export const quantiteVente = (produitId: string): number => chiffresEnCours().quantites.get(produitId) ?? 0;

/** Prices and multi-buy offers of now; they hold until the cart changes again. */
export function actualiserPrixPanier(
  panier: readonly LignePanier[],
  tarif = clientEnCours()?.tarif,
): LignePanier[] {
  const contexte = contextePrix();
  const { instant, fuseau } = contexte;
  return renoterPromosLot(donneesLocales.getState(), recalculer(panier, contexte, tarif), instant, fuseau);
}

/** The order of the sale, unless it was settled on another device. */
export function commandeEnCours(
  donnees: Collections = donneesLocales.getState(),
  { commandeId }: Pick<EtatVente, "commandeId"> = etatVente.getState(),
): string | undefined {
  if (!commandeId) return undefined;
  return estCloturee(donnees, commandeId) && !estRouverte(donnees, commandeId) ? undefined : commandeId;
}
