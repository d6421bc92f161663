import { type RefObject, useLayoutEffect, useRef } from "react";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { fenetreDuDessus } from "@/ui/blocks/modale";
import { DetecteurLecteur, useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { pointeurFin } from "@/ui/forms/pointeurFin";

/** Sections that keep the key for themselves carry this attribute. */
const RESERVEE = "[data-entree-reservee]";
/** And this one the field that each means begins with. */
const PREMIERE = "[data-premiere-saisie]";

const champActif = () => document.activeElement instanceof HTMLInputElement && document.activeElement;

/** The reader has said that it read the article: nobody would look whether it is on the bill. */
function refuserArticle(): void {
  bipLecteur("erreur");
  notifier(traduire("Article non ajouté"), {
    ton: "erreur",
    detail: traduire(
      "Un paiement est en cours : terminez-le ou fermez-le, puis scannez l’article à nouveau.",
    ),
  });
}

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
      if (!scan) return valider();
      effacerScan();
      refuserArticle();
    };
  });
  useCodesLus(refuserArticle, contenu);

  useLayoutEffect(() => {
    const toucher = (evenement: KeyboardEvent) => surTouche.current?.(evenement);
    const surBouton = ({ target }: MouseEvent) =>
      pointeurFin() &&
      target instanceof Element &&
      !!target.closest("button") &&
      !!contenu.current?.closest('[role="dialog"]')?.contains(target);
    const presser = (appui: MouseEvent) => {
      const champ = champActif();
      // What a field proposes closes only when it is left.
      if (champ && champ.ariaExpanded !== "true" && surBouton(appui)) appui.preventDefault();
    };
    // The field may have gone with the press, or another window may have come.
    const relacher = (appui: MouseEvent) => {
      if (!appui.detail || !surBouton(appui)) return;
      setTimeout(() => {
        const champ = contenu.current?.querySelector<HTMLElement>(PREMIERE);
        if (champ && !champActif() && fenetreDuDessus()?.contains(champ))
          champ.focus({ preventScroll: true });
      });
    };
    document.addEventListener("keydown", toucher);
    document.addEventListener("mousedown", presser);
    document.addEventListener("click", relacher, { capture: true });
    return () => {
      document.removeEventListener("keydown", toucher);
      document.removeEventListener("mousedown", presser);
      document.removeEventListener("click", relacher, { capture: true });
    };
  }, []);
  return contenu;
}
