import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { type RefObject, useCallback, useLayoutEffect, useState } from "react";
import { defilantDe, useMargeDefilement } from "@/ui/blocks/defilement";

/** Pixels of a rem, which grow with the size of text that people choose. */
export const taillerem = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize);

/** Width of an element in rem, and what it scrolls in; nothing before the first measure. */
export function useCadre(ref: RefObject<HTMLElement | null>) {
  const [cadre, setCadre] = useState<{ largeur: number; defilant: HTMLElement | null }>();
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const mesurer = () => {
      const largeur = element.clientWidth / taillerem();
      setCadre((connu) => (connu?.largeur === largeur ? connu : { largeur, defilant: defilantDe(element) }));
    };
    mesurer();
    const observateur = new ResizeObserver(mesurer);
    observateur.observe(element);
    return () => observateur.disconnect();
  }, [ref]);
  return cadre;
}

interface Reglages {
  corps: RefObject<HTMLElement | null>;
  defilant: HTMLElement | null;
  /** Keys of all rows, in their order. */
  cles: readonly string[];
  /** Usual height of a row in pixels; each is measured once it shows. */
  hauteur: number;
  /** A row that stays, wherever one scrolls: it may have the focus. */
  garde: number;
}

/** The rows to draw, each with the empty height that stands before it, and the height that follows the last. */
export function useRangsVisibles({ corps, defilant, cles, hauteur, garde }: Reglages) {
  const marge = useMargeDefilement(corps, defilant);
  const virtuel = useVirtualizer<HTMLElement, HTMLTableRowElement, string>({
    count: cles.length,
    getScrollElement: () => defilant,
    estimateSize: () => Math.round(hauteur),
    getItemKey: useCallback((rang: number) => cles[rang] ?? "", [cles]),
    rangeExtractor: (etendue) => {
      const rangs = defaultRangeExtractor(etendue);
      return rangs.includes(garde) ? rangs : [...rangs, garde].sort((a, b) => a - b);
    },
    overscan: 6,
    scrollMargin: marge,
  });
  // Cards and rows of a table don't have the same height.
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was measured holds for one kind of rows
  useLayoutEffect(() => virtuel.measure(), [virtuel, hauteur]);

  let fin = marge;
  const rangs = virtuel.getVirtualItems().map(({ index, start, end }) => {
    const avant = start - fin;
    fin = end;
    return { rang: index, avant };
  });
  return { rangs, apres: marge + virtuel.getTotalSize() - fin, mesurer: virtuel.measureElement };
}
