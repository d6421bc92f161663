/** Key-value storage of the device. A view without storage, or a full one, must never stop the till. */
export function lireCle(cle: string): string | null {
  try {
    return localStorage.getItem(cle);
  } catch {
    return null;
  }
}

/** `null` removes the key. */
export function ecrireCle(cle: string, valeur: string | null): void {
  try {
    if (valeur === null) localStorage.removeItem(cle);
    else localStorage.setItem(cle, valeur);
  } catch {
    // The choice then holds until the next start.
  }
}

/** What a stored or received text says; undefined when it is no JSON. */
export function lireJson(texte: string | null | undefined): unknown {
  try {
    return JSON.parse(texte ?? "");
  } catch {
    return undefined;
  }
}
