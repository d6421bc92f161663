import type { KeyboardEvent } from "react";

/**
 * Arrow, Home and End keys inside a group whose controls count as one stop of the Tab key (tabs, radio buttons,
 * menu lines): gives the control that takes the focus next, already focused, or nothing for another key.
 */
export function suivreFleches(
  evenement: KeyboardEvent<HTMLElement>,
  selecteur: string,
  groupe: Element | null = evenement.currentTarget,
): HTMLElement | undefined {
  const controles = [...(groupe?.querySelectorAll<HTMLElement>(selecteur) ?? [])].filter(
    (c) => !c.matches(":disabled"),
  );
  const rang = controles.indexOf(document.activeElement as HTMLElement);
  const n = controles.length;
  const suivants: Record<string, number> = {
    ArrowRight: (rang + 1) % n,
    ArrowDown: (rang + 1) % n,
    ArrowLeft: rang < 0 ? n - 1 : (rang - 1 + n) % n,
    ArrowUp: rang < 0 ? n - 1 : (rang - 1 + n) % n,
    Home: 0,
    End: n - 1,
  };
  const cible = controles[suivants[evenement.key] ?? -1];
  if (!cible) return;
  evenement.preventDefault();
  cible.focus();
  return cible;
}
