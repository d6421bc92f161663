import type { KeyboardEvent } from "react";

const CHAMPS = 'input:not([type="hidden"], [type="file"]), select, textarea';
/** What moves stock or money is typed in these. */
const NOMBRES = "[data-nombre]";

/**
 * Enter in a field: it sends a form of one or two texts, and a brief one; in any other it goes on to the next field, and
 * from the last one to the button. Ctrl+Enter sends every form.
 */
export function suivreEntree(evenement: KeyboardEvent<HTMLElement>, id: string, bref: boolean): void {
  const { key, ctrlKey, metaKey, target, currentTarget, defaultPrevented } = evenement;
  if (key !== "Enter" || defaultPrevented || !currentTarget.contains(target as Node)) return;
  const bouton = document.querySelector<HTMLButtonElement>(`button[type="submit"][form="${id}"]`);
  if (ctrlKey || metaKey) {
    evenement.preventDefault();
    bouton?.click();
    return;
  }
  if (!(target instanceof HTMLInputElement) || bref) return;
  const champs = [...currentTarget.querySelectorAll<HTMLElement>(CHAMPS)].filter(
    (champ) => champ.tabIndex >= 0 && !champ.matches(":disabled") && champ.checkVisibility(),
  );
  if (champs.length <= 2 && !champs.some((champ) => champ.matches(NOMBRES))) return;
  evenement.preventDefault();
  const suivant = champs[champs.indexOf(target) + 1] ?? bouton;
  suivant?.focus();
  if (suivant instanceof HTMLInputElement) suivant.select();
}
