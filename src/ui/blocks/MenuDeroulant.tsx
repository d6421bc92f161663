import { type ReactNode, useEffect, useLayoutEffect, useRef } from "react";
import { classes } from "@/ui/theme/classes";
import { suivreFleches } from "./fleches";
import { fermerAuRetour } from "./retour";

/** Free room between the panel and the edge of the screen, in px. */
const MARGE = 12;
const LIGNES = "a[href], button, input, select, textarea";

interface ProprietesMenuDeroulant {
  ouvert: boolean;
  onFermer: () => void;
  /** The control that opens it; its owner toggles `ouvert` from it. */
  bouton: ReactNode;
  children: ReactNode;
  /** Any CSS width. */
  largeur?: string;
  /** Accessible name. */
  libelle: string;
  /** A menu may hold nothing but `menuitem` lines; `group` is for a panel that holds fields or text besides. */
  role?: "menu" | "group";
  className?: string;
}

/** A panel under a button, or above one that has no room below, aligned on its right edge. */
export function MenuDeroulant({
  ouvert,
  onFermer,
  bouton,
  children,
  largeur = "20rem",
  libelle,
  role = "menu",
  className,
}: ProprietesMenuDeroulant) {
  const bloc = useRef<HTMLDivElement>(null);
  const panneau = useRef<HTMLDivElement>(null);
  const fermer = useRef(onFermer);
  useEffect(() => {
    fermer.current = onFermer;
  });

  // Under a button far from the right edge of a phone, or of a window, the panel would leave it at the left; under one at
  // the foot of a window, at the bottom.
  useLayoutEffect(() => {
    const [element, ancre] = [panneau.current, bloc.current];
    if (!ouvert || !element || !ancre) return;
    element.style.right = "0px";
    const bord = (ancre.closest('[role="dialog"]')?.getBoundingClientRect().left ?? 0) + MARGE;
    const { left } = element.getBoundingClientRect();
    if (left < bord) element.style.right = `${left - bord}px`;
    const { top, bottom } = ancre.getBoundingClientRect();
    const place = element.offsetHeight + MARGE;
    if (bottom + place > innerHeight && top > place)
      Object.assign(element.style, { top: "auto", bottom: "calc(100% + 0.5rem)" });
  }, [ouvert]);

  useLayoutEffect(() => (ouvert ? fermerAuRetour(() => fermer.current()) : undefined), [ouvert]);

  useEffect(() => {
    if (!ouvert) return;
    const quitter = ({ target }: Event) => {
      if (!bloc.current?.contains(target as Node)) fermer.current();
    };
    const toucher = (evenement: KeyboardEvent) => {
      if (evenement.key !== "Escape" || evenement.defaultPrevented) return;
      // A window that holds the menu stays open.
      evenement.preventDefault();
      if (panneau.current?.contains(document.activeElement))
        bloc.current?.querySelector<HTMLElement>("button, a[href]")?.focus();
      fermer.current();
    };
    document.addEventListener("pointerdown", quitter, true);
    document.addEventListener("focusin", quitter);
    document.addEventListener("keydown", toucher, true);
    return () => {
      document.removeEventListener("pointerdown", quitter, true);
      document.removeEventListener("focusin", quitter);
      document.removeEventListener("keydown", toucher, true);
    };
  }, [ouvert]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys lead from the button into its panel
    <div
      ref={bloc}
      className={classes("relative", className)}
      onKeyDown={(evenement) => {
        const { key, target } = evenement;
        if (!ouvert || (key !== "ArrowDown" && key !== "ArrowUp")) return;
        if (target instanceof Element && target.matches("input, select, textarea, [role=radio]")) return;
        suivreFleches(evenement, `[data-panneau] :is(${LIGNES})`);
      }}
    >
      {bouton}
      {ouvert && (
        // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name
        <div
          ref={panneau}
          data-panneau=""
          role={role}
          aria-label={libelle}
          style={{ width: `min(${largeur}, 100vw - 1.5rem)` }}
          className="absolute top-full z-40 mt-2 max-h-[80dvh] animate-monter overflow-y-auto overscroll-contain rounded-xl border border-trait bg-surface p-1.5 shadow-flottant"
        >
          {children}
        </div>
      )}
    </div>
  );
}
