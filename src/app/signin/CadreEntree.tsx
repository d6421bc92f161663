import type { ReactNode } from "react";
import { BoutonTheme, SelecteurLangue } from "@/app/frame/SelecteurLangue";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { classes, type Icone } from "@/ui/theme/classes";
import { PanneauMarque } from "./PanneauMarque";

interface ProprietesCadre {
  /** Content of the side panel, and its footer. */
  panneau: ReactNode;
  pied: ReactNode;
  /** For a view that needs more than one column. */
  large?: boolean;
  children: ReactNode;
}

/** The page of every way in: the side panel on large screens, the main area under the theme and the language. */
export const CadreEntree = ({ panneau, pied, large = false, children }: ProprietesCadre) => (
  <div className="min-h-dvh lg:grid lg:grid-cols-12">
    <PanneauMarque pied={pied}>{panneau}</PanneauMarque>
    <main className="flex min-h-dvh min-w-0 flex-col px-4 pb-[max(1.5rem,env(safe-area-inset-bottom))] sm:px-6 lg:col-span-7">
      <div className="flex flex-wrap items-center justify-end gap-1.5 py-3 sm:py-5">
        <LogoMarque avecNom={false} className="mr-auto lg:hidden" />
        <BoutonTheme />
        <SelecteurLangue />
      </div>
      <div className={classes("m-auto w-full", large ? "max-w-180" : "max-w-130")}>{children}</div>
    </main>
  </div>
);

/** Where a new view begins, for the eye, the keyboard and assistive technology. A field that asks for the focus takes it after. */
function prendreFocus(titre: HTMLElement | null) {
  if (!titre) return;
  window.scrollTo(0, 0);
  titre.focus({ preventScroll: true });
}

interface ProprietesTitre {
  titre: ReactNode;
  icone?: Icone;
  ton?: "laiton" | "succes";
  children?: ReactNode;
}

/** Heading of a view, with the line that explains it. */
export const TitreVue = ({ titre, icone: Symbole, ton = "laiton", children }: ProprietesTitre) => (
  <div className="text-center">
    {Symbole && (
      <span
        className={classes(
          "mx-auto mb-4 grid size-14 place-items-center rounded-2xl",
          ton === "succes" ? "bg-succes/10 text-succes" : "bg-laiton/10 text-laiton",
        )}
      >
        <Symbole className="size-7" />
      </span>
    )}
    <h1 ref={prendreFocus} tabIndex={-1} className="titre-page text-balance outline-none">
      {titre}
    </h1>
    {children && <p className="mt-2 text-balance text-encre-2">{children}</p>}
  </div>
);
