import { useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import type { Colonne } from "./colonnes";
import { Tableau } from "./Tableau";

/** A row of a list whose elements have no key of their own, such as an article that stands on it twice. */
export interface Rangee<L> {
  cle: string;
  ligne: L;
}

interface Proprietes<L> {
  lignes: readonly L[];
  /** Keep the same array. */
  colonnes: readonly Colonne<Rangee<L>>[];
  libelle?: string;
}

/** The articles of a delivery, a return or a count. */
export function TableauLignes<L>({ lignes, colonnes, libelle = traduire("Articles") }: Proprietes<L>) {
  const rangees = useMemo(
    () => lignes.map((ligne, rang): Rangee<L> => ({ cle: String(rang), ligne })),
    [lignes],
  );
  return (
    <Tableau libelle={libelle} colonnes={colonnes} lignes={rangees} cle={({ cle }) => cle} vide={null} />
  );
}
