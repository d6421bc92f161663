import { type RefObject, useEffect, useRef } from "react";

/** As the `ref` of what has to be in sight when it appears. Gives nothing back: recent browsers give a promise. */
export function montrer(element: Element | null): void {
  element?.scrollIntoView({ block: "nearest" });
}

/**
 * Keeps in sight the line of a list that was just added or changed. The lines are the last children of the list;
 * `cadre` is what scrolls, the list itself by default.
 */
export function useDerniereLigneVisible<E extends HTMLElement>(
  lignes: readonly unknown[],
  cadre?: RefObject<HTMLElement | null>,
): RefObject<E | null> {
  const liste = useRef<E>(null);
  const connues = useRef(lignes);
  useEffect(() => {
    const rang = lignes.findIndex((ligne, i) => ligne !== connues.current[i]);
    connues.current = lignes;
    const element = liste.current;
    const defilant = cadre?.current ?? element;
    const ligne = rang < 0 ? undefined : element?.children[element.children.length - lignes.length + rang];
    if (!defilant || !ligne) return;
    const [vue, place] = [defilant.getBoundingClientRect(), ligne.getBoundingClientRect()];
    defilant.scrollTop += Math.max(0, place.bottom - vue.bottom) || Math.min(0, place.top - vue.top);
  }, [lignes, cadre]);
  return liste;
}
