/** The ancestor in which an element scrolls: the screen, a side panel. */
export function defilantDe(element: HTMLElement): HTMLElement | null {
  let parent = element.parentElement;
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement;
  return parent;
}

/** From the top of what scrolls to that of an element in it, as they stand. */
export const hautDans = (element: HTMLElement, defilant: HTMLElement): number =>
  element.getBoundingClientRect().top - defilant.getBoundingClientRect().top;
