import { type ComponentProps, type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { classes } from "@/ui/theme/classes";
import { useModale } from "./modale";

/** Free room around the panel, in px. */
const MARGE = 8;
/** Height of a list that scrolls, and the least that it makes do with before it changes sides. */
const LISTE = { max: 360, min: 220 };

/** Which edges of its control a layer follows; along both it is as wide, and scrolls where it finds no room. */
type Bord = "gauche" | "droit" | "deux";

/** What a keyboard on the screen leaves, where the page keeps its height under it. */
const hauteurVisible = () => Math.min(innerHeight, visualViewport?.height ?? innerHeight);

/** Under the control, above it where there is more room, and always whole on the screen. */
function placer(panneau: HTMLElement, ancre: HTMLElement, bord: Bord): void {
  const { left, right, top, bottom, width } = ancre.getBoundingClientRect();
  const { style } = panneau;
  const alignee = bord === "deux";
  // A screen that grew wider may have put the control away.
  style.visibility = width ? "" : "hidden";
  if (alignee) style.width = `${width}px`;
  style.maxHeight = "";
  const { offsetHeight: hauteur, offsetWidth: largeur } = panneau;
  const visible = hauteurVisible();
  const [dessus, dessous] = [top - 2 * MARGE, visible - bottom - 2 * MARGE];
  const enBas = dessous >= (alignee ? Math.min(hauteur, LISTE.min) : hauteur) || dessous >= dessus;
  if (alignee) style.maxHeight = `${Math.min(LISTE.max, Math.max(enBas ? dessous : dessus, 120))}px`;
  const y = enBas ? bottom + MARGE / 2 : top - MARGE / 2 - panneau.offsetHeight;
  style.top = `${Math.max(MARGE, Math.min(y, visible - panneau.offsetHeight - MARGE))}px`;
  style.left = `${Math.max(MARGE, Math.min(bord === "droit" ? right - largeur : left, innerWidth - largeur - MARGE))}px`;
}

interface ProprietesFlottant extends ComponentProps<"div"> {
  ancre: RefObject<HTMLElement | null>;
  panneau: RefObject<HTMLDivElement | null>;
  bord?: Bord;
}

/** None of them cuts what is laid over the screen, and assistive technology finds a layer in the region of its control. */
const cadreDe = (ancre: HTMLElement | null): Element =>
  ancre?.closest('[role="dialog"], [data-flottant], main') ?? ancre?.closest("header") ?? document.body;

/**
 * A layer beside a control, which nothing cuts: it stands inside the window or the layer of the control, and covers what
 * else lies there.
 */
export function Flottant({ ancre, panneau, bord = "gauche", className, ...reste }: ProprietesFlottant) {
  // Its content changes its height.
  useLayoutEffect(() => {
    if (ancre.current && panneau.current) placer(panneau.current, ancre.current, bord);
  });
  useEffect(() => {
    let image = 0;
    let avant = "";
    // A scroll takes the control along, a keyboard that comes up, a device that turns, a window that is still opening.
    const suivre = () => {
      image = requestAnimationFrame(suivre);
      if (!ancre.current || !panneau.current) return;
      const { x, y, width } = ancre.current.getBoundingClientRect();
      const place = [x, y, width, innerWidth, hauteurVisible()].join();
      if (place !== avant) placer(panneau.current, ancre.current, bord);
      avant = place;
    };
    suivre();
    return () => cancelAnimationFrame(image);
  }, [ancre, panneau, bord]);
  return createPortal(
    <div
      {...reste}
      ref={panneau}
      data-flottant=""
      className={classes(
        "fixed z-50 max-w-[calc(100vw-1rem)] animate-fondu overflow-y-auto overscroll-contain rounded-xl border border-trait bg-surface text-encre shadow-flottant outline-none",
        className,
      )}
    />,
    cadreDe(ancre.current),
  );
}

interface ProprietesVolet extends Omit<ProprietesFlottant, "panneau" | "bord"> {
  /** Accessible name. */
  libelle: string;
  onFermer: () => void;
}

/** A small window beside the control that opened it: Escape, Back and a press elsewhere close it. */
export function Volet({ ancre, libelle, onFermer, ...reste }: ProprietesVolet) {
  const panneau = useRef<HTMLDivElement>(null);
  const fermer = useRef(onFermer);
  useEffect(() => {
    fermer.current = onFermer;
  });
  useModale(panneau, onFermer);
  useEffect(() => {
    const quitter = (evenement: MouseEvent) => {
      const cible = evenement.target as Node;
      if (panneau.current?.contains(cible)) return;
      // The veil of the window that holds it would close that one too.
      const fenetre = ancre.current?.closest('[role="dialog"]');
      if (fenetre && !fenetre.contains(cible)) evenement.stopPropagation();
      fermer.current();
    };
    window.addEventListener("click", quitter, { capture: true });
    return () => window.removeEventListener("click", quitter, { capture: true });
  }, [ancre]);
  return (
    <Flottant {...reste} ancre={ancre} panneau={panneau} role="dialog" aria-label={libelle} tabIndex={-1} />
  );
}
