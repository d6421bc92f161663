import { type KeyboardEventHandler, useLayoutEffect, useRef, useState } from "react";
import { fenetreDuDessus } from "@/ui/blocks/modale";

/** The keys of the digits 0 to 9 on a French keyboard, pressed without Shift. */
const CHIFFRES_FRANCAIS = "à&é\"'(-è_ç";

/** A reader leaves its box set for an English keyboard: on a French one its digits come as these signs. */
export function codeLu(texte: string): string {
  const chiffres = [...texte].map((signe) => CHIFFRES_FRANCAIS.indexOf(signe));
  return chiffres.includes(-1) ? texte : chiffres.join("");
}

/** Longest gap in ms between two characters of one scan. */
const ECART_LECTEUR = 50;
const LONGUEUR_MIN = 4;

/** Tells the keys of a barcode reader, which types like a keyboard and ends with Enter, from those of a person. */
export class DetecteurLecteur {
  private tampon = "";
  private dernier = Number.NEGATIVE_INFINITY;

  /** The code, when this key ends a scan. `instant` in ms. */
  touche(touche: string, instant: number): string | undefined {
    const ecart = instant - this.dernier;
    if (touche === "Enter") {
      const code = this.tampon;
      this.tampon = "";
      return code.length >= LONGUEUR_MIN && ecart <= 2 * ECART_LECTEUR ? codeLu(code) : undefined;
    }
    // Shift and the like come in the middle of a scan.
    if ([...touche].length !== 1) return undefined;
    this.tampon = ecart > ECART_LECTEUR ? touche : this.tampon + touche;
    this.dernier = instant;
    return undefined;
  }
}

/** Few digits that come fast may be a hasty quantity; as many as a maker prints are none. */
const CODE_FABRICANT = /^\d{8,14}$/;

/** Finds the codes that a reader types into a field meant for something else. */
export class LecteurEntreSaisies<Valeurs> {
  private readonly detecteur = new DetecteurLecteur();
  private derniere = Number.NEGATIVE_INFINITY;
  private avant!: Valeurs;

  /** `valeurs`: what the form holds before this key. Gives them back as they were before the code. */
  touche(touche: string, instant: number, valeurs: Valeurs): { code: string; avant: Valeurs } | undefined {
    if (instant - this.derniere > ECART_LECTEUR) this.avant = valeurs;
    this.derniere = instant;
    const code = this.detecteur.touche(touche, instant);
    return code && CODE_FABRICANT.test(code) ? { code, avant: this.avant } : undefined;
  }
}

/** For a number: a code that is read into it leaves it as it was, and its Enter saves nothing. */
export function useSansCode<Valeur, Cible extends HTMLElement = HTMLInputElement>(
  valeur: Valeur,
  remettre: (valeur: Valeur) => void,
  onKeyDown?: KeyboardEventHandler<Cible>,
): KeyboardEventHandler<Cible> {
  const [lecteur] = useState(() => new LecteurEntreSaisies<Valeur>());
  return (evenement) => {
    const lu = lecteur.touche(evenement.key, evenement.timeStamp, valeur);
    if (!lu) return onKeyDown?.(evenement);
    evenement.preventDefault();
    remettre(lu.avant);
  };
}

/** An element that takes typed text. */
export const estChampSaisie = (cible: EventTarget | null): boolean =>
  cible instanceof HTMLElement &&
  (cible.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(cible.tagName));

/** Hands over each code that a reader types outside fields and windows, from the moment the screen shows. */
function useScanneurClavier(actif: boolean, surCode: (code: string) => void): void {
  const rappel = useRef(surCode);
  useLayoutEffect(() => {
    rappel.current = surCode;
  });
  useLayoutEffect(() => {
    if (!actif) return;
    const detecteur = new DetecteurLecteur();
    const toucher = (evenement: KeyboardEvent) => {
      if (estChampSaisie(evenement.target) || fenetreDuDessus()) return;
      const code = detecteur.touche(evenement.key, evenement.timeStamp);
      if (!code) return;
      evenement.preventDefault();
      rappel.current(code);
    };
    // Before the buttons see it: Enter at the end of a scan must not press the one that has the focus.
    window.addEventListener("keydown", toucher, true);
    return () => window.removeEventListener("keydown", toucher, true);
  }, [actif]);
}

export { useScanneurClavier as ecouterScanneurClavier };
