/*
 * Draws one row for a resource: its name, in another text colour when it is not active, the badges
 * given as children, then the caller's actions and a pencil button. It holds no state, so opening
 * a window is left to the caller.
 */
import { Pencil } from "lucide-react";
import type { ReactNode } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  ressource: Ressource;
  /** Badges after the name. */
  children?: ReactNode;
  /** Before the button that changes it. */
  actions?: ReactNode;
  /**
   * Receives the whole resource, not its id, so a tab can pass its state setter directly.
   */
  onModifier: (ressource: Ressource) => void;
}

export const LigneRessource = ({ ressource, children, actions, onModifier }: Proprietes) => (
  <li className="flex items-center gap-2 py-1.5 pr-2 pl-4">
    <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2 gap-y-1 py-1">
      <span className={classes("font-medium wrap-anywhere", !ressource.actif && "text-encre-3")}>
        {ressource.nom}
      </span>
      {children}
    </span>
    <span className="flex shrink-0">
      {actions}
      <BoutonIcone
        icone={Pencil}
        libelle={traduire("Modifier {nom}", { nom: ressource.nom })}
        onClick={() => onModifier(ressource)}
      />
    </span>
  </li>
);
