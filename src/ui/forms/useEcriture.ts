import { useEffect, useRef, useState } from "react";
import { notifier, retirer, signalerEchec, texteEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";

/** Shows a failure in the window that it belongs to, or in a notice once somebody has closed that. */
export function useEchec(montrer: (texte: string) => void): (echec: unknown) => void {
  const ferme = useRef(false);
  useEffect(() => {
    ferme.current = false;
    return () => {
      ferme.current = true;
    };
  }, []);
  return (echec) => (ferme.current ? signalerEchec(echec) : montrer(texteEchec(echec)));
}

/** Runs one write at a time, for a button without fields; a failure shows, and the button can be pressed again. */
export function useEcriture(signaler: (echec: unknown, titre?: string) => unknown = signalerEchec) {
  const [occupe, setOccupe] = useState(false);
  // Two presses may come before the button is drawn busy.
  const enCours = useRef(false);
  /** Notice of the last failure, which the next try makes untrue. */
  const avis = useRef<unknown>(undefined);
  const ecrire = async (action: () => unknown, titreEchec?: string): Promise<void> => {
    if (enCours.current) return;
    enCours.current = true;
    setOccupe(true);
    if (typeof avis.current === "number") retirer(avis.current);
    try {
      await action();
    } catch (echec) {
      avis.current = signaler(echec, titreEchec);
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
