import { useSyncExternalStore } from "react";

function suivreEcran(condition: string): () => boolean {
  const suivre = (prevenir: () => void) => {
    const ecran = matchMedia(condition);
    ecran.addEventListener("change", prevenir);
    return () => ecran.removeEventListener("change", prevenir);
  };
  return () => useSyncExternalStore(suivre, () => matchMedia(condition).matches);
}

/** Room for a column beside the articles. */
export const useEcranLarge = suivreEcran("(min-width: 1024px)");

/** A phone: what has columns elsewhere is a list there. */
export const useEcranEtroit = suivreEcran("(max-width: 639px)");
