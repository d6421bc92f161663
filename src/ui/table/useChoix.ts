import { useMemo, useRef, useState } from "react";
import type { Rangee } from "./arranger";

/** Keys of ticked rows, for an owner that keeps them itself. */
export interface ChoixTenu {
  cles: ReadonlySet<string>;
  onChange: (cles: ReadonlySet<string>) => void;
}

/** The rows ticked for an action. Those that left the list, by a filter or by another device, don't count. */
export function useChoix<T>(
  lignes: readonly T[],
  rangees: readonly Rangee<T>[],
  cle: (ligne: T) => string,
  tenu: ChoixTenu | undefined,
) {
  const [propre, setPropre] = useState<ReadonlySet<string>>(new Set());
  const choix = tenu?.cles ?? propre;
  const setChoix = tenu?.onChange ?? setPropre;
  const dernier = useRef(0);
  const choisies = useMemo(
    () => (choix.size ? lignes.filter((ligne) => choix.has(cle(ligne))) : []),
    [lignes, choix, cle],
  );

  /** With Shift, all rows since the last one follow it. */
  const basculer = (rang: number, depuisDernier: boolean) => {
    const rangee = rangees[rang];
    if (!rangee || rangee.groupe !== undefined) return;
    const voulue = !choix.has(cle(rangee.ligne));
    const autre = depuisDernier ? dernier.current : rang;
    dernier.current = rang;
    const suivant = new Set(choix);
    for (const une of rangees.slice(Math.min(rang, autre), Math.max(rang, autre) + 1)) {
      if (une.groupe !== undefined) continue;
      if (voulue) suivant.add(cle(une.ligne));
      else suivant.delete(cle(une.ligne));
    }
    setChoix(suivant);
  };
  const terminer = () => setChoix(new Set());
  return {
    choix,
    choisies,
    basculer,
    terminer,
    basculerToutes: () => {
      const suivant = new Set(choix);
      for (const ligne of lignes) choisies.length ? suivant.delete(cle(ligne)) : suivant.add(cle(ligne));
      setChoix(suivant);
    },
  };
}
