import { type ReactNode, type KeyboardEvent as ToucheReact, useEffect, useLayoutEffect, useRef } from "react";
import { classes } from "@/ui/theme/classes";
import { Flottant } from "./Flottant";
import { suivreFleches } from "./fleches";
import { controlesAtteignables } from "./modale";
import { fermerAuRetour } from "./retour";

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

  useLayoutEffect(() => (ouvert ? fermerAuRetour(() => fermer.current()) : undefined), [ouvert]);

  useEffect(() => {
    if (!ouvert) return;
    const quitter = ({ target }: Event) => {
      if (![bloc, panneau].some(({ current }) => current?.contains(target as Node))) fermer.current();
    };
    const toucher = (evenement: KeyboardEvent) => {
      if (evenement.key !== "Escape" || evenement.defaultPrevented) return;
      // A window that holds the menu stays open.
      evenement.preventDefault();
      if (panneau.current?.contains(document.activeElement)) viserBouton(bloc.current);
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

  const mener = (evenement: ToucheReact<HTMLDivElement>) => {
    const { key, target } = evenement;
    if (!ouvert || !panneau.current) return;
    if (key === "Tab") suivreTab(evenement, bloc.current, panneau.current);
    if (key !== "ArrowDown" && key !== "ArrowUp") return;
    if (target instanceof Element && target.matches("input, select, textarea, [role=radio]")) return;
    suivreFleches(evenement, LIGNES, panneau.current);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys lead from the button into its panel
    <div ref={bloc} className={classes("relative", className)} onKeyDown={mener}>
      {bouton}
      {ouvert && (
        <Flottant
          ancre={bloc}
          panneau={panneau}
          bord="droit"
          role={role}
          aria-label={libelle}
          style={{ width: `min(${largeur}, 100vw - 1.5rem)` }}
          className="max-h-[80dvh] p-1.5"
        >
          {children}
        </Flottant>
      )}
    </div>
  );
}

const viserBouton = (bloc: HTMLElement | null) =>
  bloc?.querySelector<HTMLElement>("button, a[href]")?.focus();

/** The panel lies at the end of the document, but the Tab key finds it between its button and what follows. */
function suivreTab(evenement: ToucheReact, bloc: HTMLElement | null, panneau: HTMLElement): void {
  const controles = controlesAtteignables(panneau);
  const rang = controles.indexOf(document.activeElement as HTMLElement);
  const recule = evenement.shiftKey;
  if (rang < 0 && !recule && controles[0]) {
    evenement.preventDefault();
    controles[0].focus();
  } else if (rang === 0 && recule) {
    evenement.preventDefault();
    viserBouton(bloc);
  } else if (rang === controles.length - 1 && !recule) viserBouton(bloc); // The browser goes on from there.
}
