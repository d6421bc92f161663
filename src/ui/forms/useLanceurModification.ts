import { useRef, useState } from "react";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";

/**
 * Runs one change of the catalogue or the settings at a time, and tells how it went. `lancer` gives the answer to the
 * change, or false when it wasn't made.
 */
export function useLanceurModification() {
  const [occupe, setOccupe] = useState(false);
  const enCours = useRef(false);

  const lancer = async <R>(
    action: () => Promise<R>,
    succes?: { titre: string; detail?: string },
  ): Promise<{ reponse: R } | false> => {
    if (enCours.current) return false;
    enCours.current = true;
    setOccupe(true);
    try {
      const reponse = await action();
      if (succes) notifier(succes.titre, { detail: succes.detail });
      return { reponse };
    } catch (echec) {
      signalerEchec(echec, traduire("Modification impossible"));
      return false;
    } finally {
      enCours.current = false;
      setOccupe(false);
    }
  };
  return { lancer, occupe };
}
