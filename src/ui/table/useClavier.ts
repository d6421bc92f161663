import {
  type FocusEvent,
  type KeyboardEvent,
  type RefObject,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";

export const estControle = (cible: EventTarget) =>
  cible instanceof Element && !!cible.closest("a, button, input, select, textarea, label");

/** Rank of the row that an event comes from; nothing from a window that a cell has opened. */
export function rangDe(corps: Element, cible: EventTarget): number | undefined {
  if (!(cible instanceof Element) || !corps.contains(cible)) return undefined;
  const rang = cible.closest<HTMLElement>("tr[data-index]")?.dataset.index;
  return rang === undefined ? undefined : Number(rang);
}

/** All rows are one stop of the Tab key; arrows go from one to the next, drawn or not. */
export function useClavier(corps: RefObject<HTMLElement | null>, cles: readonly string[]) {
  const [active, setActive] = useState<string>();
  const aFocaliser = useRef(false);
  const rangActif = useMemo(() => Math.max(0, active ? cles.indexOf(active) : 0), [cles, active]);
  useLayoutEffect(() => {
    if (!aFocaliser.current) return;
    aFocaliser.current = false;
    const rangee = corps.current?.querySelector<HTMLElement>(`[data-index="${rangActif}"]`);
    rangee?.focus({ preventScroll: true });
    rangee?.scrollIntoView({ block: "nearest" });
  });

  /** Whether the key moved the focus; `page` is the number of rows in sight. */
  const deplacer = ({ key }: KeyboardEvent, page: number): boolean => {
    const arrivee = {
      ArrowDown: rangActif + 1,
      ArrowUp: rangActif - 1,
      PageDown: rangActif + page,
      PageUp: rangActif - page,
      Home: 0,
      End: cles.length - 1,
    }[key];
    if (arrivee === undefined) return false;
    setActive(cles[Math.min(Math.max(arrivee, 0), cles.length - 1)]);
    aFocaliser.current = true;
    return true;
  };
  const suivreFocus = ({ currentTarget, target }: FocusEvent) => {
    const rang = rangDe(currentTarget, target);
    if (rang !== undefined) setActive(cles[rang]);
  };
  return { rangActif, deplacer, suivreFocus };
}
