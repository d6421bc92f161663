import type { KeyboardEvent } from "react";

/** On the element that holds the cards. */
export const GRILLE = "data-grille-articles";

const PAS: Readonly<Record<string, (colonnes: number) => number>> = {
  ArrowRight: () => 1,
  ArrowLeft: () => -1,
  ArrowDown: (colonnes) => colonnes,
  ArrowUp: (colonnes) => -colonnes,
};

const carteDe = (grille: Element, rang: number, colonnes: number): HTMLButtonElement | null => {
  const carte = grille.querySelector(`[data-index="${Math.floor(rang / colonnes)}"]`)?.children[
    rang % colonnes
  ];
  return carte instanceof HTMLButtonElement ? carte : (carte?.querySelector("button") ?? null);
};

function viser(carte: HTMLButtonElement): void {
  carte.focus({ preventScroll: true });
  // The row knows what stays in place above it.
  carte.closest("[data-index]")?.scrollIntoView({ block: "nearest", behavior: "instant" });
}

/** From a search field, the down arrow goes to the first article found. */
export function descendreAuxArticles(evenement: KeyboardEvent): void {
  if (evenement.key !== "ArrowDown") return;
  const premiere = document.querySelector<HTMLButtonElement>(`[${GRILLE}] [data-index="0"] button:enabled`);
  if (!premiere) return;
  evenement.preventDefault();
  viser(premiere);
}

/** Arrows go from card to card, past those that can't be touched; up from the first row, back to the field. */
export function suivreArticles(
  evenement: KeyboardEvent<HTMLElement>,
  colonnes: number,
  nombre: number,
): void {
  const pas = PAS[evenement.key]?.(colonnes);
  const grille = evenement.currentTarget;
  const rangee = (evenement.target as Element).closest<HTMLElement>("[data-index]");
  if (!pas || !rangee) return;
  evenement.preventDefault();
  const colonne = [...rangee.children].findIndex((carte) => carte.contains(evenement.target as Element));
  let rang = Number(rangee.dataset.index) * colonnes + colonne + pas;
  for (; rang >= 0 && rang < nombre; rang += pas) {
    const carte = carteDe(grille, rang, colonnes);
    if (!carte) return;
    if (carte.disabled) continue;
    viser(carte);
    return;
  }
  if (rang < 0) document.querySelector<HTMLInputElement>('main input[type="search"]')?.focus();
}
