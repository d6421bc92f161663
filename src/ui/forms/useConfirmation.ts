import { useState } from "react";
import { useEchec, useEcriture } from "./useEcriture";

/** The one write that a window without fields is about: a failure shows in the window. */
export function useConfirmation() {
  const [erreur, setErreur] = useState("");
  const { occupe, ecrire } = useEcriture(useEchec(setErreur));
  const confirmer = (agir: () => unknown): Promise<void> => {
    if (!occupe) setErreur("");
    return ecrire(agir);
  };
  return { occupe, erreur, setErreur, confirmer };
}
