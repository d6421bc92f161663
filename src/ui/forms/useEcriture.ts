import { useState } from "react";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";

/** Runs one write at a time; a failure shows, and the button can be pressed again. */
export function useEcriture() {
  const [occupe, setOccupe] = useState(false);
  const ecrire = async (action: () => unknown): Promise<void> => {
    if (occupe) return;
    setOccupe(true);
    try {
      await action();
    } catch (echec) {
      notifier(traduire("Échec de l'enregistrement"), { ton: "erreur", detail: (echec as Error).message });
    } finally {
      setOccupe(false);
    }
  };
  return { occupe, ecrire };
}
