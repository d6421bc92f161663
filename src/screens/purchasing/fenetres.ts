import type { EtatBonCommande } from "@/domain/stock/commandesEnCours";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";

/** What each window of the screen is opened with. */
interface Ouvertures {
  fournisseur: { fournisseurId: string };
  /** Without a supplier: a new one. */
  ficheFournisseur: { fournisseurId?: string };
  importerFournisseurs: object;
  bon: { bonId: string };
  /** Without an order: a new one, for this supplier. */
  saisieBon: { bonId?: string; fournisseurId?: string };
  /** Without an order: what comes unannounced. */
  reception: { bon?: EtatBonCommande };
}

type GenreFenetre = keyof Ouvertures;
export type FenetreAchats = { [G in GenreFenetre]: { genre: G } & Ouvertures[G] }[GenreFenetre];

export interface SuiteFenetre {
  onFermer: () => void;
  /** Goes on in another window, in place of this one. */
  ouvrir: (fenetre: FenetreAchats) => void;
}

/** The windows of the screen, each loaded when it is first opened. */
export const FENETRES: { readonly [G in GenreFenetre]: ChargeurEcran<Ouvertures[G] & SuiteFenetre> } = {
  fournisseur: () => import("./suppliers/FicheFournisseur").then((m) => m.FicheFournisseur),
  ficheFournisseur: () => import("./suppliers/FormulaireFournisseur").then((m) => m.FormulaireFournisseur),
  importerFournisseurs: () => import("@/dialogs/import/FenetreImport").then((m) => m.ImporterFournisseurs),
  bon: () => import("./orders/PanneauBonCommande").then((m) => m.PanneauBonCommande),
  saisieBon: () => import("./orders/FormulaireBonCommande").then((m) => m.FormulaireBonCommande),
  reception: () => import("@/dialogs/purchasing/ReceptionMarchandise").then((m) => m.ReceptionMarchandise),
};

/** The window that comes back when one is closed: what it was opened from to change it. */
export function retourDe(fenetre: FenetreAchats): FenetreAchats | undefined {
  if (fenetre.genre === "ficheFournisseur" && fenetre.fournisseurId)
    return { genre: "fournisseur", fournisseurId: fenetre.fournisseurId };
  if (fenetre.genre === "saisieBon" && fenetre.bonId) return { genre: "bon", bonId: fenetre.bonId };
  if (fenetre.genre === "reception" && fenetre.bon) return { genre: "bon", bonId: fenetre.bon.bon._id };
  return undefined;
}
