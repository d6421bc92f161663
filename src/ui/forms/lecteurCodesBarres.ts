import { useEffect, useRef } from "react";
import { dialogueDuDessus } from "@/ui/blocks/modale";

/** The keys of the digits 0 to 9 on a French keyboard, pressed without Shift. */
const CHIFFRES_FRANCAIS = "à&é\"'(-è_ç";

/** A reader leaves its box set for an English keyboard: on a French one its digits come as these signs. */
export function codeLu(texte: string): string {
  const chiffres = [...texte].map((signe) => CHIFFRES_FRANCAIS.indexOf(signe));
  return chiffres.includes(-1) ? texte : chiffres.join("");
}

/** Tells the keys of a barcode reader, which types like a keyboard and ends with Enter, from those of a person. */
export class DetecteurLecteur {
  private tampon = "";
  private dernier = Number.NEGATIVE_INFINITY;

  /** `ecartMax`: longest gap in ms between two characters of one scan. */
  constructor(
    private readonly ecartMax = 50,
    private readonly longueurMin = 4,
  ) {}

  /** The code, when this key ends a scan. `instant` in ms. */
  touche(touche: string, instant: number): string | undefined {
    const ecart = instant - this.dernier;
    if (touche === "Enter") {
      const code = this.tampon;
      this.tampon = "";
      return code.length >= this.longueurMin && ecart <= 2 * this.ecartMax ? codeLu(code) : undefined;
    }
    // Shift and the like come in the middle of a scan.
    if ([...touche].length !== 1) return undefined;
    this.tampon = ecart > this.ecartMax ? touche : this.tampon + touche;
    this.dernier = instant;
    return undefined;
  }
}

/** An element that takes typed text. */
export const estChampSaisie = (cible: EventTarget | null): boolean =>
  cible instanceof HTMLElement &&
  (cible.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(cible.tagName));

/** Hands over each code that a reader types outside fields and windows. */
function useScanneurClavier(actif: boolean, surCode: (code: string) => void): void {
  const rappel = useRef(surCode);
  useEffect(() => {
    rappel.current = surCode;
  });
  useEffect(() => {
    if (!actif) return;
    const detecteur = new DetecteurLecteur();
    const toucher = (evenement: KeyboardEvent) => {
      if (estChampSaisie(evenement.target) || dialogueDuDessus()) return;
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
