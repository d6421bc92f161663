import { Check, Delete, LoaderCircle } from "lucide-react";
import { useEffect, useLayoutEffect, useRef } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { fenetreDuDessus } from "@/ui/blocks/modale";
import { CLASSES_PRINCIPAL_DESACTIVE, classes, VARIANTES_BOUTON } from "@/ui/theme/classes";
import { useCodesLus } from "./lecteurCodesBarres";

const MIN_CHIFFRES = 4;
const MAX_CHIFFRES = 6;
const TOUCHES = ["1", "2", "3", "4", "5", "6", "7", "8", "9"];
const CHAMPS_TEXTE = "input, textarea, select, [contenteditable]";

interface ProprietesPaveCode {
  valeur: string;
  onChange: (valeur: string) => void;
  /** Asked with at least 4 digits; the owner checks the code. */
  onValider: () => void;
  /** Dots shown at least. */
  longueur?: number;
  /** A check is running. */
  occupe?: boolean;
  /** The last code was refused. */
  erreur?: boolean;
  className?: string;
}

/** PIN pad: takes taps, and the keyboard whatever has the focus. */
export function PaveCode({
  valeur,
  onChange,
  onValider,
  longueur = 4,
  occupe = false,
  erreur = false,
  className,
}: ProprietesPaveCode) {
  const pave = useRef<HTMLDivElement>(null);
  /** What had the focus when the last digit was typed. */
  const surFrappe = useRef<EventTarget>(null);
  const complet = valeur.length >= MIN_CHIFFRES;
  const ajouter = (chiffre: string) => {
    if (valeur.length < MAX_CHIFFRES) onChange(valeur + chiffre);
  };
  const effacer = () => {
    if (valeur) onChange(valeur.slice(0, -1));
  };

  useEffect(() => {
    const actif = document.activeElement;
    if (actif instanceof HTMLElement && actif.matches(CHAMPS_TEXTE)) actif.blur();
  }, []);

  // As soon as the pad shows: who has just read that the code was wrong is typing already.
  useLayoutEffect(() => {
    if (occupe) return;
    const toucher = (evenement: KeyboardEvent) => {
      const { key, target } = evenement;
      if (evenement.ctrlKey || evenement.metaKey || evenement.altKey) return;
      // What is typed into a field, or into a window above the pad, is not a code.
      if (target instanceof Element && target.matches(CHAMPS_TEXTE)) return;
      const fenetre = fenetreDuDessus();
      if (fenetre && !fenetre.contains(pave.current)) return;

      // French keyboards give their digits with Shift alone, and a keypad with Num Lock off gives arrows.
      const chiffre = /^\d$/.test(key) ? key : /^(?:Digit|Numpad)(\d)$/.exec(evenement.code)?.[1];
      if (chiffre) {
        surFrappe.current = target;
        ajouter(chiffre);
      } else if (key === "Backspace") effacer();
      else if (key === "Enter" && complet) {
        // Enter answers the code, unless the person has gone on to another button since.
        const bouton = target instanceof Element && target.closest("button, a[href]");
        if (bouton && target !== surFrappe.current && !pave.current?.contains(bouton)) return;
        evenement.preventDefault();
        onValider();
      }
    };
    document.addEventListener("keydown", toucher);
    return () => document.removeEventListener("keydown", toucher);
  });

  // An article read by mistake is no wrong code; digits that came as fast are somebody's who knows theirs.
  const lire = (lu: string) => {
    if (lu.length > MAX_CHIFFRES) onChange("");
    else if (complet) onValider();
  };
  useCodesLus(lire, pave, !occupe);

  const points = Math.max(longueur, valeur.length);
  const touche = "bouton h-16 couche:h-11 rounded-xl text-2xl font-semibold disabled:opacity-30";
  return (
    <div ref={pave} className={classes("mx-auto w-full max-w-70", className)}>
      <div
        role="img"
        aria-label={traduirePluriel(valeur.length, "{n} chiffre saisi", "{n} chiffres saisis")}
        className={classes(
          "mb-6 couche:mb-3 flex h-4 items-center justify-center gap-3",
          erreur && "animate-secouer",
        )}
      >
        {Array.from({ length: points }, (_, rang) => (
          <span
            key={rang}
            className={classes(
              "size-3.5 rounded-full transition-transform",
              rang < valeur.length && "scale-110",
              erreur
                ? "bg-danger"
                : rang < valeur.length
                  ? "bg-laiton"
                  : "bg-surface-3 ring-1 ring-trait-fort ring-inset",
            )}
          />
        ))}
      </div>
      <div className="grid grid-cols-3 gap-3 couche:gap-2">
        {[...TOUCHES, "effacer", "0", "valider"].map((nom) => {
          if (nom === "effacer")
            return (
              <button
                key={nom}
                type="button"
                aria-label={traduire("Effacer")}
                disabled={occupe || !valeur}
                onClick={effacer}
                className={classes(touche, VARIANTES_BOUTON.fantome)}
              >
                <Delete className="size-6" />
              </button>
            );
          if (nom === "valider")
            return (
              <button
                key={nom}
                type="button"
                aria-label={traduire("Valider")}
                disabled={occupe || !complet}
                onClick={onValider}
                className={classes(
                  touche,
                  VARIANTES_BOUTON.principal,
                  !occupe && `${CLASSES_PRINCIPAL_DESACTIVE} disabled:opacity-100`,
                )}
              >
                {occupe ? <LoaderCircle className="size-6 animate-spin" /> : <Check className="size-6" />}
              </button>
            );
          return (
            <button
              key={nom}
              type="button"
              disabled={occupe}
              onClick={() => ajouter(nom)}
              className={classes(touche, VARIANTES_BOUTON.secondaire)}
            >
              {nom}
            </button>
          );
        })}
      </div>
    </div>
  );
}
