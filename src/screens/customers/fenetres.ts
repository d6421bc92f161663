import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";

/** What each window of the screen is opened with. */
interface Ouvertures {
  fiche: { clientId: string };
  /** Without a client: a new one. */
  formulaire: { clientId?: string };
  importer: object;
  campagne: object;
}

type GenreFenetre = keyof Ouvertures;
export type FenetreClients = { [G in GenreFenetre]: { genre: G } & Ouvertures[G] }[GenreFenetre];

export interface SuiteFenetre {
  onFermer: () => void;
  /** Goes on in another window, in place of this one. */
  ouvrir: (fenetre: FenetreClients) => void;
}

/** The windows of the screen, each loaded when it is first opened. */
export const FENETRES: { readonly [G in GenreFenetre]: ChargeurEcran<Ouvertures[G] & SuiteFenetre> } = {
  fiche: () => import("./card/FicheClient").then((m) => m.FicheClient),
  formulaire: () => import("./form/FormulaireClient").then((m) => m.FormulaireClient),
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.ImporterClients),
  campagne: () => import("./campaign/PreparerCampagne").then((m) => m.PreparerCampagne),
};
