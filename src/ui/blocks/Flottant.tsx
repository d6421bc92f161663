import { type ComponentProps, type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { classes } from "@/ui/theme/classes";
import { useModale } from "./modale";

/** Free room around the panel, in px. */
const MARGE = 8;
/** Height of a list that scrolls, and the least that it makes do with before it changes sides. */
const LISTE = { max: 360, min: 220 };

/** Under the control, above it where there is more room, and always whole on the screen. */
function placer(panneau: HTMLElement, ancre: HTMLElement, alignee: boolean): void {
  const { left, top, bottom, width } = ancre.getBoundingClientRect();
  const { style } = panneau;
  if (alignee) style.width = `${width}px`;
  style.maxHeight = "";
  const { offsetHeight: hauteur, offsetWidth: largeur } = panneau;
  const [dessus, dessous] = [top - 2 * MARGE, innerHeight - bottom - 2 * MARGE];
  const enBas = dessous >= (alignee ? Math.min(hauteur, LISTE.min) : hauteur) || dessous >= dessus;
  if (alignee) style.maxHeight = `${Math.min(LISTE.max, Math.max(enBas ? dessous : dessus, 120))}px`;
  const y = enBas ? bottom + MARGE / 2 : top - MARGE / 2 - panneau.offsetHeight;
  style.top = `${Math.max(MARGE, Math.min(y, innerHeight - panneau.offsetHeight - MARGE))}px`;
  style.left = `${Math.max(MARGE, Math.min(left, innerWidth - largeur - MARGE))}px`;
}

interface ProprietesFlottant extends ComponentProps<"div"> {
  ancre: RefObject<HTMLElement | null>;
  panneau: RefObject<HTMLDivElement | null>;
  /** As wide as its control; it then scrolls where it finds no room. */
  alignee?: boolean;
}

/** A layer beside a control. It stands inside the window of the control, whose other layers it covers. */
export function Flottant({ ancre, panneau, alignee = false, className, ...reste }: ProprietesFlottant) {
  // Its content changes its height.
  useLayoutEffect(() => {
    if (ancre.current && panneau.current) placer(panneau.current, ancre.current, alignee);
  });
  useEffect(() => {
    const suivre = (evenement: Event) => {
      if (panneau.current?.contains(evenement.target as Node)) return;
      if (ancre.current && panneau.current) placer(panneau.current, ancre.current, alignee);
    };
    window.addEventListener("resize", suivre);
    window.addEventListener("scroll", suivre, { capture: true, passive: true });
    return () => {
      window.removeEventListener("resize", suivre);
      window.removeEventListener("scroll", suivre, { capture: true });
    };
  }, [ancre, panneau, alignee]);
  return createPortal(
    <div
      {...reste}
      ref={panneau}
      className={classes(
        "fixed z-50 max-w-[calc(100vw-1rem)] animate-fondu overflow-y-auto overscroll-contain rounded-xl border border-trait bg-surface text-encre shadow-flottant outline-none",
        className,
      )}
    />,
    ancre.current?.closest('[role="dialog"]') ?? document.body,
  );
}

interface ProprietesVolet extends Omit<ProprietesFlottant, "panneau" | "alignee"> {
  /** Accessible name. */
  libelle: string;
  onFermer: () => void;
}

/** A small window beside the control that opened it: Escape, Back and a press elsewhere close it. */
export function Volet({ libelle, onFermer, ...reste }: ProprietesVolet) {
  const panneau = useRef<HTMLDivElement>(null);
  const fermer = useRef(onFermer);
  useEffect(() => {
    fermer.current = onFermer;
  });
  useModale(panneau, onFermer);
  useEffect(() => {
    const quitter = (evenement: PointerEvent) => {
      if (panneau.current?.contains(evenement.target as Node)) return;
      // The veil of the window below would close that one too.
      evenement.stopPropagation();
      fermer.current();
    };
    window.addEventListener("pointerdown", quitter, { capture: true });
    return () => window.removeEventListener("pointerdown", quitter, { capture: true });
  }, []);
  return <Flottant {...reste} panneau={panneau} role="dialog" aria-label={libelle} tabIndex={-1} />;
}
