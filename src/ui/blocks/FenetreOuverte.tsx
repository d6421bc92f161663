import { useMemo } from "react";
import { type ChargeurEcran, EcranDiffere, usePrechargement } from "./EcranDiffere";

/** A window of a screen: its kind, and what that kind opens with. */
export type FenetreParmi<Ouvertures> = {
  [G in keyof Ouvertures]: { genre: G } & Ouvertures[G];
}[keyof Ouvertures];

export interface Suite<Fenetre> {
  onFermer: () => void;
  /** Goes on in another window, in place of this one. */
  ouvrir: (fenetre: Fenetre) => void;
}

/** The windows of a screen, each loaded when it is first opened. */
export type TableFenetres<Ouvertures> = {
  readonly [G in keyof Ouvertures]: ChargeurEcran<Ouvertures[G] & Suite<FenetreParmi<Ouvertures>>>;
};

interface Proprietes<Ouvertures> {
  /** Keep the same table. */
  table: TableFenetres<Ouvertures>;
  fenetre: FenetreParmi<Ouvertures> | undefined;
  ouvrir: (fenetre: FenetreParmi<Ouvertures> | undefined) => void;
  /** What comes back when a window is closed: the card behind its form. */
  retour?: (fenetre: FenetreParmi<Ouvertures>) => FenetreParmi<Ouvertures> | undefined;
}

/** The one window that is open over a screen. */
export function FenetreOuverte<Ouvertures>({ table, fenetre, ouvrir, retour }: Proprietes<Ouvertures>) {
  usePrechargement(useMemo(() => Object.values<() => Promise<unknown>>(table), [table]));
  if (!fenetre) return null;
  const { genre, ...avec } = fenetre;
  // Each client, each article has a window of their own.
  const cle = Object.values(avec)
    .filter((valeur) => typeof valeur === "string")
    .join(" ");
  const suite = { onFermer: () => ouvrir(retour?.(fenetre)), ouvrir };
  return <EcranDiffere key={cle} charger={table[genre] as ChargeurEcran} avec={{ ...avec, ...suite }} />;
}
