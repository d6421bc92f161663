import { createContext, useEffect, useMemo, useState } from "react";
import { type ChargeurEcran, EcranDiffere, usePrechargement } from "./EcranDiffere";
import { fenetreInterrompue } from "./saisiesGardees";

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
  /** Kinds that come back when what was opened from them is done or given up. Keep the same list. */
  fiches?: readonly (keyof Ouvertures)[];
  fenetre: FenetreParmi<Ouvertures> | undefined;
  ouvrir: (fenetre: FenetreParmi<Ouvertures> | undefined) => void;
}

const AUCUNE: readonly never[] = [];

/** Each client, each article has a window of their own. */
const cleDe = (fenetre: object): string =>
  Object.values(fenetre)
    .filter((valeur) => typeof valeur === "string")
    .join(" ");

/** What the window around was opened with. */
export const ContexteFenetreOuverte = createContext<object | undefined>(undefined);

/** The one window that is open over a screen. */
export function FenetreOuverte<Ouvertures>({
  table,
  fiches = AUCUNE,
  fenetre,
  ouvrir,
}: Proprietes<Ouvertures>) {
  type Fenetre = FenetreParmi<Ouvertures>;
  usePrechargement(useMemo(() => Object.values<() => Promise<unknown>>(table), [table]));
  /** The card behind each window. */
  const [derriere] = useState(() => new WeakMap<Fenetre, Fenetre>());
  const suite = useMemo((): Suite<Fenetre> | undefined => {
    if (!fenetre) return undefined;
    const fiche = fiches.includes(fenetre.genre) ? fenetre : derriere.get(fenetre);
    return {
      onFermer: () => ouvrir(derriere.get(fenetre)),
      ouvrir: (suivante) => {
        // A form leads back to the card that it was opened from.
        const dessous = fiche && cleDe(fiche) === cleDe(suivante) ? derriere.get(fiche) : fiche;
        if (dessous) derriere.set(suivante, dessous);
        ouvrir(suivante);
      },
    };
  }, [fenetre, fiches, ouvrir, derriere]);
  // Whoever was interrupted finds their window again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the screen opens
  useEffect(() => {
    const interrompue = fenetre ? undefined : (fenetreInterrompue() as Fenetre | undefined);
    if (interrompue && interrompue.genre in table) ouvrir(interrompue);
  }, []);
  if (!fenetre) return null;
  const { genre, ...avec } = fenetre;
  return (
    <ContexteFenetreOuverte value={fenetre}>
      <EcranDiffere key={cleDe(avec)} charger={table[genre] as ChargeurEcran} avec={{ ...avec, ...suite }} />
    </ContexteFenetreOuverte>
  );
}
