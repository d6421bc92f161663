import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";

/** Runs the one write that a window is about; a failure shows in the window, whose button works again. */
export function useConfirmation() {
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState("");
  const confirmer = async (agir: () => unknown): Promise<void> => {
    if (occupe) return;
    setErreur("");
    setOccupe(true);
    try {
      await agir();
    } catch (echec) {
      setErreur((echec as Error).message || traduire("Échec de l'enregistrement"));
    }
    setOccupe(false);
  };
  return { occupe, erreur, setErreur, confirmer };
}
