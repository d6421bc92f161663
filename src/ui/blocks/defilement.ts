import { type RefObject, useLayoutEffect, useState } from "react";

/** The ancestor in which an element scrolls: the screen, a side panel. */
export function defilantDe(element: HTMLElement): HTMLElement | null {
  let parent = element.parentElement;
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement;
  return parent;
}

/** Height of what stands above a long list in the element that scrolls both, kept up when that changes. */
export function useMargeDefilement(ref: RefObject<HTMLElement | null>, defilant: HTMLElement | null): number {
  const [marge, setMarge] = useState(0);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element || !defilant) return;
    const mesurer = () =>
      setMarge(
        Math.round(
          element.getBoundingClientRect().top - defilant.getBoundingClientRect().top + defilant.scrollTop,
        ),
      );
    mesurer();
    // Its neighbours move the list without changing its size: their common parents tell.
    const observateur = new ResizeObserver(mesurer);
    for (let parent = element.parentElement; parent && parent !== defilant; parent = parent.parentElement)
      observateur.observe(parent);
    return () => observateur.disconnect();
  }, [ref, defilant]);
  return marge;
}
