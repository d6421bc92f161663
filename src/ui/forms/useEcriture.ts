import { useRef, useState } from "react";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";

/** Runs one write at a time, for a button without fields; a failure shows, and the button can be pressed again. */
export function useEcriture(signaler: (echec: unknown, titre?: string) => void = signalerEchec) {
  const [occupe, setOccupe] = useState(false);
  // Two presses may come before the button is drawn busy.
  const enCours = useRef(false);
  const ecrire = async (action: () => unknown, titreEchec?: string): Promise<void> => {
    if (enCours.current) return;
    enCours.current = true;
    setOccupe(true);
    try {
      await action();
    } catch (echec) {
      signaler(echec, titreEchec);
    } finally {
      enCours.current = false;
      setOccupe(false);
    }
  };
  return { occupe, ecrire };
}

/**
 * The same for a change of the catalogue or the settings, with a notice of its success. `lancer` gives the answer to the
 * change, or false when it wasn't made.
 */
export function useLanceurModification() {
  const { occupe, ecrire } = useEcriture();
  const lancer = async <R>(
    action: () => Promise<R>,
    succes?: { titre: string; detail?: string },
  ): Promise<{ reponse: R } | false> => {
    let fait: { reponse: R } | false = false;
    await ecrire(async () => {
      fait = { reponse: await action() };
      if (succes) notifier(succes.titre, { detail: succes.detail });
    }, traduire("Modification impossible"));
    return fait;
  };
  return { lancer, occupe };
}
