import type { ChargeurEcran } from "./EcranDiffere";

interface Visibilite<Contexte> {
  /** For whom it is, when not for everybody. */
  si?: (contexte: Contexte) => boolean;
  /** How many wait there, or are there. */
  compte?: (contexte: Contexte) => number | undefined;
}

/** A tab of a screen, loaded when it is first opened. */
export interface OngletEcran<Contexte, Proprietes extends object> extends Visibilite<Contexte> {
  id: string;
  libelle: string;
  charger: ChargeurEcran<Proprietes>;
}

/** The tabs that somebody gets, each with its number. */
export const ongletsVisibles = <Contexte, Onglet extends Visibilite<Contexte>>(
  onglets: readonly Onglet[],
  contexte: Contexte,
) =>
  onglets
    .filter(({ si }) => si?.(contexte) ?? true)
    .map(({ compte, ...onglet }) => ({ ...onglet, compte: compte?.(contexte) }));
