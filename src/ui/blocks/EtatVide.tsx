/*
 * Draws what stands where there is nothing to show: a centred block with icon, title and optional
 * extras, or a single small paragraph. Neither holds state; the caller decides when to draw them.
 */
import type { ReactNode } from "react";
import { classes, type Icone } from "@/ui/theme/classes";
import { ponctuee } from "./ponctuee";

interface ProprietesEtatVide {
  icone: Icone;
  titre: ReactNode;
  /**
   * Goes through `ponctuee` before it is drawn; when left out, its paragraph is not drawn either.
   */
  description?: ReactNode;
  action?: ReactNode;
  className?: string;
}

export function EtatVide({ icone: Symbole, titre, description, action, className }: ProprietesEtatVide) {
  return (
    <div className={classes("flex flex-col items-center px-4 py-10 text-center", className)}>
      <span className="mb-3 grid size-14 place-items-center rounded-full bg-surface-2 text-encre-3">
        <Symbole className="size-6" />
      </span>
      <div className="text-titre font-semibold">{titre}</div>
      {description && (
        <p className="mt-1 max-w-96 text-petit text-balance text-encre-3">{ponctuee(description)}</p>
      )}
      {action && <div className="mt-4">{action}</div>}
    </div>
  );
}

/** In place of a list that is a part of something larger. */
export const TexteVide = ({ children }: { children: ReactNode }) => (
  <p className="p-4 text-petit text-encre-3">{children}</p>
);
