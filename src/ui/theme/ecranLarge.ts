import { useSyncExternalStore } from "react";

/** Room for a column beside the articles. */
const LARGE = "(min-width: 1024px)";

const suivreLargeur = (prevenir: () => void) => {
  const ecran = matchMedia(LARGE);
  ecran.addEventListener("change", prevenir);
  return () => ecran.removeEventListener("change", prevenir);
};

export const useEcranLarge = () => useSyncExternalStore(suivreLargeur, () => matchMedia(LARGE).matches);
