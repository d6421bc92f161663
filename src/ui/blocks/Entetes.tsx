import type { ComponentProps, ReactNode } from "react";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes, type Icone } from "@/ui/theme/classes";

interface ProprietesEnteteCarte {
  icone?: Icone;
  /** Of the icon. */
  ton?: ComponentProps<typeof TuileIcone>["ton"];
  titre: ReactNode;
  sousTitre?: ReactNode;
  /** What the card is for: a phone has no room for it. */
  aide?: ReactNode;
  /** The open tab says the title already: a phone leaves the room to the list. */
  repete?: boolean;
  actions?: ReactNode;
  className?: string;
}

export function EnteteCarte({
  icone: Symbole,
  ton,
  titre,
  sousTitre,
  aide,
  repete = false,
  actions,
  className,
}: ProprietesEnteteCarte) {
  return (
    <div
      className={classes(
        "flex flex-wrap items-center gap-3 border-b border-trait px-4 py-3.5",
        !repete ? "serre:py-1.5" : actions ? "serre:py-0" : "max-sm:sr-only serre:py-1",
        className,
      )}
    >
      {Symbole && (
        <TuileIcone
          icone={Symbole}
          ton={ton}
          className={classes(
            "size-9 serre:size-8",
            repete && "max-sm:hidden",
            repete && !actions && "serre:hidden",
          )}
        />
      )}
      <div
        className={classes(
          "min-w-40 flex-1 serre:flex serre:flex-wrap serre:items-baseline serre:gap-x-2",
          repete && "max-sm:sr-only max-sm:min-w-0",
        )}
      >
        <h2 className="text-titre leading-5 font-semibold">{titre}</h2>
        {sousTitre && <p className="text-xs text-encre-3">{sousTitre}</p>}
        {aide && <p className="text-xs text-encre-3 max-sm:hidden">{aide}</p>}
      </div>
      {actions && (
        <div
          className={classes(
            "flex flex-wrap items-center gap-2",
            repete && "max-sm:w-full max-sm:*:grow max-sm:*:px-2 max-sm:[&_svg]:hidden",
          )}
        >
          {actions}
        </div>
      )}
    </div>
  );
}

interface ProprietesEntetePage {
  titre: ReactNode;
  sousTitre?: ReactNode;
  /** What the screen is for: a phone has no room for it. */
  aide?: ReactNode;
  /** Stands before the title: a back button. */
  avant?: ReactNode;
  /** The day or month that shows: a phone has it below the title. */
  choix?: ReactNode;
  actions?: ReactNode;
  className?: string;
}

/** One line: the title, what is said of the screen, and its actions. */
export const EntetePage = ({
  titre,
  sousTitre,
  aide,
  avant,
  choix,
  actions,
  className,
}: ProprietesEntetePage) => (
  <header className={classes("entete-page flex flex-wrap items-center gap-x-3 gap-y-2", className)}>
    <div className="flex min-w-0 items-center gap-x-3 max-sm:contents sm:flex-[1_1_16rem]">
      {avant}
      <h1 className="titre-page min-w-0 max-w-full max-sm:flex-auto sm:shrink-0 sm:truncate">{titre}</h1>
      {(sousTitre || aide) && (
        <p
          className={classes(
            "min-w-0 shrink-999 pt-1 text-petit text-encre-3 max-sm:order-last max-sm:basis-full max-sm:pt-0 sm:truncate",
            !sousTitre && "max-sm:hidden",
          )}
        >
          {sousTitre || aide}
        </p>
      )}
    </div>
    {choix && <div className="max-sm:order-1 max-sm:basis-full">{choix}</div>}
    {actions && <div className="flex max-w-full flex-wrap items-center gap-2">{actions}</div>}
  </header>
);
