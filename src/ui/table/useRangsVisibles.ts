import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from "react";
import { defilantDe, hautDans } from "@/ui/blocks/defilement";

/** Rows drawn beyond each end of what is in sight, ready for whoever scrolls. */
export const RESERVE = 3;

/** Pixels of a rem, which grow with the size of text that people choose. */
export const taillerem = () => Number.parseFloat(getComputedStyle(document.documentElement).fontSize);

/** Where a table stands. */
export interface Cadre {
  element: HTMLElement;
  /** In rem. */
  largeur: number;
  /** What it scrolls in, and the height of what stands above it there, in pixels. */
  defilant: HTMLElement | null;
  marge: number;
}

function mesurerCadre(element: HTMLElement): Cadre {
  const defilant = defilantDe(element);
  const haut = defilant ? hautDans(element, defilant) + defilant.scrollTop : 0;
  return { element, largeur: element.clientWidth / taillerem(), defilant, marge: Math.round(haut) };
}

/** Nothing before the first measure. */
export function useCadre(ref: RefObject<HTMLElement | null>): Cadre | undefined {
  const [cadre, setCadre] = useState<Cadre>();
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const mesurer = () => {
      const mesure = mesurerCadre(element);
      setCadre((connu) =>
        connu?.largeur === mesure.largeur && connu.marge === mesure.marge ? connu : mesure,
      );
    };
    mesurer();
    // Its neighbours move it without changing its size: their common parents tell.
    const observateur = new ResizeObserver(mesurer);
    for (let parent: HTMLElement | null = element; parent; parent = parent.parentElement)
      observateur.observe(parent);
    return () => observateur.disconnect();
  }, [ref]);
  return cadre;
}

interface Reglages {
  cadre: Cadre;
  /** Keys of all rows, in their order. */
  cles: readonly string[];
  /** Usual height of a row in pixels; each is measured once it shows. */
  hauteur: number;
  /** A row that stays, wherever one scrolls: it may have the focus. */
  garde: number;
}

/** The rows to draw, each with the empty height that stands before it, and the height that follows the last. */
export function useRangsVisibles({ cadre, cles, hauteur, garde }: Reglages) {
  const { defilant, marge } = cadre;
  const virtuel = useVirtualizer<HTMLElement, HTMLTableRowElement, string>({
    count: cles.length,
    getScrollElement: () => defilant,
    initialRect: { width: 0, height: defilant?.clientHeight ?? 0 },
    estimateSize: () => Math.round(hauteur),
    getItemKey: useCallback((rang: number) => cles[rang] ?? "", [cles]),
    rangeExtractor: (etendue) => {
      const rangs = defaultRangeExtractor(etendue);
      return rangs.includes(garde) ? rangs : [...rangs, garde].sort((a, b) => a - b);
    },
    overscan: RESERVE,
    scrollMargin: marge,
  });
  // Cards and rows of a table don't have the same height: what was measured holds for one kind.
  const mesuree = useRef(hauteur);
  useLayoutEffect(() => {
    if (mesuree.current !== hauteur) virtuel.measure();
    mesuree.current = hauteur;
  }, [virtuel, hauteur]);

  let fin = marge;
  const rangs = virtuel.getVirtualItems().map(({ index, start, end }) => {
    const avant = start - fin;
    fin = end;
    return { rang: index, avant };
  });
  return { rangs, apres: marge + virtuel.getTotalSize() - fin, mesurer: virtuel.measureElement };
}
