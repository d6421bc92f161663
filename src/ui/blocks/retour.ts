/** What lies open above the screen, the last opened at the end. `rang`: the router's number of the step in the history. */
const ouverts: { rang: number | undefined; fermer: () => void }[] = [];

/** Has the Back button of a phone close what just opened, instead of leaving the screen; gives what forgets it. */
export function fermerAuRetour(fermer: () => void): () => void {
  // Nothing of ours lies before the screen that a session begins with: it gets a step to come back from.
  if (history.state?.idx === 0) {
    const ecran = { ...history.state, seuil: false };
    history.replaceState({ ...ecran, seuil: true }, "");
    history.pushState({ ...ecran, idx: 1 }, "");
  }
  const couche = { rang: history.state?.idx, fermer };
  ouverts.push(couche);
  return () => {
    if (ouverts.includes(couche)) ouverts.splice(ouverts.indexOf(couche), 1);
  };
}

/**
 * To call before the router starts: the browser has already gone back when it tells, and we return to the screen before
 * the router hears of it.
 */
export function garderRetour(): void {
  window.addEventListener("popstate", (evenement) => {
    const { rang = 0, fermer } = ouverts.at(-1) ?? {};
    if (!fermer && evenement.state?.seuil) {
      evenement.stopImmediatePropagation();
      history.back();
    }
    if (!fermer || !(evenement.state?.idx < rang)) return;
    evenement.stopImmediatePropagation();
    // Closing may change the address, which is the screen's only once we are back there.
    window.addEventListener("popstate", fermer, { once: true });
    history.forward();
  });
}
