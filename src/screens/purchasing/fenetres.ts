import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import type { ReceptionRapprochee } from "@/domain/purchasing/receptions";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";
import type { DemandesCommandees } from "@/writers/purchasing/demandesAchat";

export interface NouveauBon {
  fournisseurId?: string;
  lignes?: readonly ConsommationArticle[];
  /** What the staff asked for, and the order answers. */
  demandes?: DemandesCommandees;
}

/** What each window of the screen is opened with. */
interface Ouvertures {
  fournisseur: { fournisseurId: string };
  /** Without a supplier: a new one. */
  ficheFournisseur: { fournisseurId?: string };
  importerFournisseurs: object;
  bon: { bonId: string };
  /** Without an order: a new one. */
  saisieBon: { bonId?: string } & NouveauBon;
  /** Without an order: what comes unannounced. */
  reception: { bon?: EtatBonCommande };
  /** What came. */
  livraison: { receptionId: string };
  /** What a supplier bills, for a delivery or by itself. */
  facture: { fournisseur: string; receptionId?: string };
  reglement: { fournisseur: string };
  /** What a supplier is owed, by the name on their invoices. */
  compte: { fournisseur: string };
  /** Without a name: whoever takes goods back. */
  retour: { fournisseur?: string };
  bonRetour: { retourId: string };
}

export type FenetreAchats = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetreAchats>;

export const FICHES = ["fournisseur", "bon", "livraison", "compte"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  fournisseur: () => import("./suppliers/FenetreFournisseur").then((m) => m.FenetreFournisseur),
  ficheFournisseur: () =>
    import("./suppliers/FenetreSaisieFournisseur").then((m) => m.FenetreSaisieFournisseur),
  importerFournisseurs: () =>
    import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImportFournisseurs),
  bon: () => import("./orders/FenetreBonCommande").then((m) => m.FenetreBonCommande),
  saisieBon: () => import("./orders/FenetreSaisieBonCommande").then((m) => m.FenetreSaisieBonCommande),
  reception: () =>
    import("@/dialogs/purchasing/FenetreSaisieReception").then((m) => m.FenetreSaisieReception),
  livraison: () => import("./receptions/FenetreReception").then((m) => m.FenetreReception),
  facture: () =>
    import("@/dialogs/purchasing/FenetreFactureFournisseur").then((m) => m.FenetreFactureFournisseur),
  reglement: () =>
    import("@/dialogs/purchasing/FenetreReglerFournisseur").then((m) => m.FenetreReglerFournisseur),
  compte: () => import("./accounts/FenetreCompteFournisseur").then((m) => m.FenetreCompteFournisseur),
  retour: () => import("./returns/FenetreSaisieRetour").then((m) => m.FenetreSaisieRetour),
  bonRetour: () => import("./returns/FenetreBonRetour").then((m) => m.FenetreBonRetour),
};

export const factureDeReception = ({ fournisseur, mouvement }: ReceptionRapprochee): FenetreAchats => ({
  genre: "facture",
  fournisseur,
  receptionId: mouvement._id,
});
