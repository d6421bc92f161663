import { type RefObject, useLayoutEffect, useRef } from "react";
import { fenetreDuDessus } from "@/ui/blocks/modale";
import { DetecteurLecteur } from "@/ui/forms/lecteurCodesBarres";
import { pointeurFin } from "@/ui/forms/pointeurFin";

/** Sections that keep the key for themselves carry this attribute. */
const RESERVEE = "[data-entree-reservee]";

interface Options {
  active: boolean;
  valider: () => void;
  /** Takes a scanned code out of the field that it went into. */
  effacerScan: () => void;
}

/**
 * Enter, typed in a field of the payment form, validates the payment. The end of a scan doesn't: it would pay the bill
 * with the barcode of the article that the customer had forgotten as the sum handed over. The mouse leaves the keyboard
 * in its field: whoever clicks on a banknote or a share goes on typing, or validates. Gives the ref of the form.
 */
export function useClavierPaiement({
  active,
  valider,
  effacerScan,
}: Options): RefObject<HTMLDivElement | null> {
  const contenu = useRef<HTMLDivElement>(null);
  const detecteur = useRef<DetecteurLecteur>(undefined);
  const surTouche = useRef<(evenement: KeyboardEvent) => void>(undefined);

  useLayoutEffect(() => {
    surTouche.current = (evenement) => {
      const { key, target, repeat, defaultPrevented, timeStamp } = evenement;
      detecteur.current ??= new DetecteurLecteur();
      const scan = detecteur.current.touche(key, timeStamp);
      if (key !== "Enter" || defaultPrevented || !(target instanceof HTMLInputElement)) return;
      if (!active || target.closest(RESERVEE) || !contenu.current?.contains(target)) return;
      if (!fenetreDuDessus()?.contains(target)) return;
      evenement.preventDefault();
      // Still held down since the button that opened the dialog.
      if (repeat) return;
      if (scan) effacerScan();
      else valider();
    };
  });

  useLayoutEffect(() => {
    const toucher = (evenement: KeyboardEvent) => surTouche.current?.(evenement);
    const cliquer = (evenement: MouseEvent) => {
      const bouton = evenement.target instanceof Element && evenement.target.closest("button");
      const fenetre = contenu.current?.closest('[role="dialog"]');
      const saisie = document.activeElement instanceof HTMLInputElement && document.activeElement;
      if (bouton && saisie && pointeurFin() && fenetre?.contains(bouton) && fenetre.contains(saisie))
        evenement.preventDefault();
    };
    document.addEventListener("keydown", toucher);
    document.addEventListener("mousedown", cliquer);
    return () => {
      document.removeEventListener("keydown", toucher);
      document.removeEventListener("mousedown", cliquer);
    };
  }, []);
  return contenu;
}
