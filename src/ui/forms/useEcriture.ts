import { useState } from "react";
import { signalerEchec } from "@/core/device/notifications";

/** Runs one write at a time, for a button without fields; a failure shows, and the button can be pressed again. */
export function useEcriture(signaler: (echec: unknown, titre?: string) => void = signalerEchec) {
  const [occupe, setOccupe] = useState(false);
  const ecrire = async (action: () => unknown, titreEchec?: string): Promise<void> => {
    if (occupe) return;
    setOccupe(true);
    try {
      await action();
    } catch (echec) {
      signaler(echec, titreEchec);
    } finally {
      setOccupe(false);
    }
  };
  return { occupe, ecrire };
}
