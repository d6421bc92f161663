import { type RefObject, useLayoutEffect, useRef } from "react";
import { fenetreDuDessus } from "@/ui/blocks/modale";

/** What a French keyboard types where an English one has the digits, pressed without Shift, and the letters that differ. */
const FRANCAIS = "à&é\"'(-è_çqawzQAWZ,?";
const ANGLAIS = "0123456789aqzwAQZWmM";
/** Nothing but digits, or so many of them that no word has their signs. */
const CHIFFRES_FRANCAIS = /^[à&é"'(\-è_ç]+$|^\D*[à&é"'(\-è_ç]{4}\D*$/;

/** A reader leaves its box set for an English keyboard: what it types on a French one is put right. */
export const codeLu = (texte: string): string =>
  CHIFFRES_FRANCAIS.test(texte)
    ? Array.from(texte, (signe) => ANGLAIS[FRANCAIS.indexOf(signe)] ?? signe).join("")
    : texte;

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
const CODE_FABRICANT = /^\d{8,20}$/;
const CODE_EN_LETTRES = /^(?=.*\d)(?=.*[a-z])[\w-]{6,}$/i;

/** An element that takes typed text. */
export const estChampSaisie = (cible: EventTarget | null): cible is HTMLInputElement =>
  cible instanceof HTMLElement &&
  (cible.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(cible.tagName));

/** Fields that are there for codes, and know what Enter does after one. */
const POUR_CODES = 'input[type="search"], [data-code-barres]';
const NOMBRES = '[inputmode="numeric"], [inputmode="decimal"], [inputmode="tel"]';

/** Whether what came fast into a field was read, not typed. */
const estLuDans = (champ: HTMLInputElement, code: string): boolean =>
  CODE_FABRICANT.test(code) || (!champ.matches(NOMBRES) && CODE_EN_LETTRES.test(code));

/** Gives a field back what it held, as if somebody had typed it. */
function rendre(champ: HTMLInputElement, texte: string): void {
  Object.getOwnPropertyDescriptor(Object.getPrototypeOf(champ), "value")?.set?.call(champ, texte);
  champ.dispatchEvent(new Event("input", { bubbles: true }));
}

type Zone = RefObject<HTMLElement | null>;
const receveurs: { zone: Zone | undefined; surCode: (code: string) => void }[] = [];

const receveurVisible = () => {
  const dessus = fenetreDuDessus();
  return receveurs.findLast(
    ({ zone }) => (zone?.current?.closest('[role="dialog"]') ?? undefined) === dessus,
  );
};

/** What a field for codes holds once one was read there; `ancien` is what stood there before. */
function texteLu({ value, tagName }: HTMLInputElement, ancien: string): string {
  // Several codes stand one below the other.
  const suite = tagName !== "TEXTAREA" && value.startsWith(ancien) ? value.slice(ancien.length) : value;
  return (suite || value).replace(/\S+$/, codeLu);
}

/**
 * To call once: whatever has the focus, the Enter that ends a scan neither presses a button nor sends a form. The code goes
 * to what takes codes in the window above all others, or on the screen; a field that isn't for codes gets back what it held.
 */
export function garderCodesLus(): void {
  const detecteur = new DetecteurLecteur();
  let derniere = Number.NEGATIVE_INFINITY;
  let avant = "";
  /** The field that is typed into since its last code, and what it held at first, unless that was to be replaced. */
  let ecrit: HTMLInputElement | undefined;
  let ancien = "";
  const toucher = (evenement: KeyboardEvent) => {
    const champ = estChampSaisie(evenement.target) ? evenement.target : undefined;
    if (evenement.timeStamp - derniere > ECART_LECTEUR) avant = champ?.value ?? "";
    derniere = evenement.timeStamp;
    if (champ && champ !== ecrit) ancien = champ.selectionStart === champ.selectionEnd ? champ.value : "";
    ecrit = champ;
    const code = detecteur.touche(evenement.key, evenement.timeStamp);
    if (!code || (champ && !estLuDans(champ, code))) return;
    if (champ?.matches(POUR_CODES)) {
      const texte = texteLu(champ, ancien);
      if (texte !== champ.value) rendre(champ, texte);
      ecrit = undefined;
      if (!champ.matches("textarea")) evenement.preventDefault();
      return;
    }
    evenement.preventDefault();
    const receveur = receveurVisible();
    // What a list proposes is found by its code too.
    if (!receveur && champ?.matches('[role="combobox"]')) return;
    // Where nothing takes the code, the key is left to whatever waits for it.
    if (receveur || champ) evenement.stopImmediatePropagation();
    if (champ && (receveur || champ.matches(NOMBRES))) rendre(champ, avant);
    receveur?.surCode(code);
  };
  window.addEventListener("keydown", toucher, true);
}

/** Hands over each code that is read while nothing lies above the caller; `zone` is an element of the window it stands in. */
export function useCodesLus(surCode: (code: string) => void, zone?: Zone, actif = true): void {
  const rappel = useRef(surCode);
  useLayoutEffect(() => {
    rappel.current = surCode;
  });
  useLayoutEffect(() => {
    if (!actif) return;
    const receveur = { zone, surCode: (code: string) => rappel.current(code) };
    receveurs.push(receveur);
    return () => {
      receveurs.splice(receveurs.indexOf(receveur), 1);
    };
  }, [zone, actif]);
}
