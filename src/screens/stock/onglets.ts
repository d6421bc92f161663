import type { Collections } from "@/core/data/documents/collections";
import type { AnalyseStock } from "@/domain/stock/analyseStock";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";
import type { SuiteDialogue } from "./dialogues";

/** What every tab is given besides the lists of the store. */
export interface ProprietesOnglet extends Pick<SuiteDialogue, "ouvrir"> {
  /** What is looked for, in the articles as in the movements. */
  recherche: string;
  onRecherche: (texte: string) => void;
}

interface ContexteOnglets {
  role: string | undefined;
  secteur: string;
  donnees: Collections;
  /** Comes a moment after the levels. */
  analyse: AnalyseStock | undefined;
}

interface OngletStock {
  id: string;
  libelle: string;
  si?: (contexte: ContexteOnglets) => boolean;
  compte?: (contexte: ContexteOnglets) => number | undefined;
  charger: ChargeurEcran<ProprietesOnglet>;
}

/** The tabs that follow the articles, each loaded when it is first opened. */
const ONGLETS: readonly OngletStock[] = [];

export const ongletsStock = (contexte: ContexteOnglets) =>
  ONGLETS.filter(({ si }) => si?.(contexte) ?? true).map(({ compte, ...onglet }) => ({
    ...onglet,
    compte: compte?.(contexte),
  }));
