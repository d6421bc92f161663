/** Reasons that are offered: documents keep them in French, for those who read them in another language. */

import { type TexteStocke, traduireStocke } from "@/core/i18n/traduire";

/** In the language of whoever chooses. */
export const motifsProposes = (motifs: readonly TexteStocke[]) =>
  motifs.map(traduireStocke).map((texte) => ({ libelle: texte, valeur: texte }));

/** What was typed stays as it is. */
export const motifAStocker = (saisi: string, motifs: readonly TexteStocke[]): TexteStocke =>
  motifs.find((motif) => traduireStocke(motif) === saisi) ?? saisi;
