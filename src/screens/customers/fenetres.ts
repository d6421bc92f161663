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

/** The windows that are written, each loaded when it is first opened. What leads to one without a line isn't shown. */
export const FENETRES: { readonly [G in GenreFenetre]?: ChargeurEcran<Ouvertures[G] & SuiteFenetre> } = {
  fiche: () => import("./card/FicheClient").then((m) => m.FicheClient),
  formulaire: () => import("./form/FormulaireClient").then((m) => m.FormulaireClient),
  importer: () => import("@/dialogs/import/FenetreImport").then((m) => m.ImporterClients),
};

export const seOuvre = (genre: GenreFenetre): boolean => genre in FENETRES;
