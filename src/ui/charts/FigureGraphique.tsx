import type { PointerEvent, ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";

/** What every chart can say of itself. */
export interface EtatsGraphique {
  /** Accessible name: what the values are. */
  libelle: string;
  /** Stands in its place while there is nothing to draw: an `EtatVide`, or a sentence. */
  vide?: ReactNode;
  /** The values are on their way. */
  chargement?: boolean;
}

interface Proprietes extends EtatsGraphique {
  /** Height of the plot, in px: the screen doesn't move when the values come. */
  hauteur: number;
  rien: boolean;
  children: ReactNode;
}

const SILHOUETTE = [35, 60, 45, 80, 55, 95, 70, 40, 65, 50, 30, 45];

export function FigureGraphique({ libelle, vide, chargement, hauteur, rien, children }: Proprietes) {
  if (chargement)
    return (
      <div
        role="status"
        aria-label={traduire("Chargement…")}
        className="flex animate-pulse items-end gap-2 pt-5 pb-6"
        style={{ height: hauteur + 44 }}
      >
        {SILHOUETTE.map((part, rang) => (
          <span key={rang} className="flex-1 rounded-t bg-surface-3" style={{ height: `${part}%` }} />
        ))}
      </div>
    );
  if (rien && vide)
    return (
      <div
        className={classes(
          "grid place-items-center text-center",
          typeof vide === "string" && "text-petit text-encre-3",
        )}
        style={{ minHeight: hauteur }}
      >
        {vide}
      </div>
    );
  return (
    <div role="group" aria-label={libelle}>
      {children}
    </div>
  );
}

/** A finger that slides along the plot reads one value after the other; each child is a value that takes the focus. */
export function suivreDoigt({ currentTarget, clientX, pointerType }: PointerEvent<HTMLElement>) {
  if (pointerType !== "touch") return;
  const { left, width } = currentTarget.getBoundingClientRect();
  const valeur =
    currentTarget.children[Math.floor(((clientX - left) / width) * currentTarget.childElementCount)];
  if (valeur instanceof HTMLElement) valeur.focus({ preventScroll: true });
}

/** What the strokes over the bars, or the dotted lines, stand for. */
export const LegendeComparaison = ({ nom, pointille = false }: { nom: string; pointille?: boolean }) => (
  <span className="flex items-center gap-2">
    <span
      aria-hidden="true"
      className={classes("w-4 border-t-2 border-encre-2", pointille && "border-dotted")}
    />
    {nom}
  </span>
);
