import { type FocusEvent, type RefObject, useLayoutEffect } from "react";

/** Has today, or now, in sight when the grid opens and when `cle` tells that it shows another time. */
export function useMaintenantEnVue(cadre: RefObject<HTMLElement | null>, cle: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again for another time
  useLayoutEffect(() => {
    const grille = cadre.current;
    const actuel = grille?.querySelector<HTMLElement>("[data-actuel]");
    const ligne = grille?.querySelector<HTMLElement>(".en-colonnes .maintenant-grille");
    if (!grille) return;
    const coin = grille.querySelector<HTMLElement>(".coin-grille")?.offsetWidth ?? 0;
    const cache = !!actuel && actuel.offsetLeft + actuel.offsetWidth > grille.clientWidth;
    grille.scrollLeft = cache ? actuel.offsetLeft - coin : 0;
    grille.scrollTop = ligne ? ligne.offsetTop - grille.clientHeight / 3 : 0;
  }, [cadre, cle]);
}

/** All buttons of the grid are one stop of the Tab key: the one that had the focus last, or the first of now. */
export function useArretUnique(cadre: RefObject<HTMLElement | null>): (evenement: FocusEvent) => void {
  useLayoutEffect(() => {
    const grille = cadre.current;
    if (!grille || grille.querySelector('[data-piste][tabindex="0"]:enabled')) return;
    const premier =
      grille.querySelector<HTMLElement>(".case-grille.actuel:enabled") ??
      grille.querySelector<HTMLElement>("[data-piste]:enabled");
    if (premier) premier.tabIndex = 0;
  });
  return ({ target }) => {
    if (!(target instanceof HTMLElement) || target.dataset.piste === undefined) return;
    for (const autre of cadre.current?.querySelectorAll<HTMLElement>('[data-piste][tabindex="0"]') ?? [])
      autre.tabIndex = -1;
    target.tabIndex = 0;
  };
}
