import { CircleCheck, Info, TriangleAlert } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { ponctuationInsecable } from "@/core/settings/formats";
import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";

const ponctuee = (texte: ReactNode) => (typeof texte === "string" ? ponctuationInsecable(texte) : texte);

interface ProprietesEtatVide {
  icone: Icone;
  titre: ReactNode;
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

interface ProprietesEncart extends ComponentProps<"div"> {
  ton?: Ton;
  icone?: Icone;
}

/** Give `role="alert"` to a notice that answers what the user just did. */
export function Encart({ ton = "info", icone, className, children, ...reste }: ProprietesEncart) {
  const Symbole =
    icone ?? (ton === "danger" || ton === "alerte" ? TriangleAlert : ton === "succes" ? CircleCheck : Info);
  return (
    <div {...reste} className={classes("encart", TONS_PASTILLE[ton], className)}>
      <Symbole className="mt-0.5 size-4" />
      <div className="min-w-0 flex-1 wrap-anywhere">{ponctuee(children)}</div>
    </div>
  );
}
