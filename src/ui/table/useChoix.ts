import { useMemo, useRef, useState } from "react";
import type { Rangee } from "./arranger";

/** The rows ticked for an action. Those that left the list, by a filter or by another device, don't count. */
export function useChoix<T>(lignes: readonly T[], rangees: readonly Rangee<T>[], cle: (ligne: T) => string) {
  const [choix, setChoix] = useState<ReadonlySet<string>>(new Set());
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
    basculerToutes: () => (choisies.length ? terminer() : setChoix(new Set(lignes.map(cle)))),
  };
}
