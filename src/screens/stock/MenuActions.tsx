/*
 * Shows a button that unfolds a list of actions and closes it again once one is chosen. Whether it
 * is open is known only here; what an action does belongs to the caller.
 */
import { useState } from "react";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import type { Icone } from "@/ui/theme/classes";

export interface ActionMenu {
  /**
   * Also serves as the React key of the entry, so two actions of one menu must not share a label.
   */
  libelle: string;
  icone: Icone;
  aide?: string;
  agir: () => void;
}

interface Proprietes {
  libelle: string;
  icone: Icone;
  actions: readonly ActionMenu[];
  className?: string;
}

/** What is done now and then, under one button. */
export function MenuActions({ libelle, icone, actions, className }: Proprietes) {
  const [ouvert, setOuvert] = useState(false);
  // Placed after the hook, which has to run on every render. With no action the button disappears
  // too, rather than opening on nothing.
  if (!actions.length) return null;
  return (
    <MenuDeroulant
      ouvert={ouvert}
      onFermer={() => setOuvert(false)}
      libelle={libelle}
      largeur="18rem"
      className={className}
      bouton={
        <BoutonIcone
          icone={icone}
          libelle={libelle}
          variante="secondaire"
          aria-expanded={ouvert}
          onClick={() => setOuvert(!ouvert)}
          className="size-11"
        />
      }
    >
      {actions.map(({ libelle: texte, icone: Symbole, aide, agir }) => (
        <button
          key={texte}
          type="button"
          role="menuitem"
          className="flex min-h-11 w-full items-center gap-3 rounded-lg px-2.5 py-2 text-left text-sm hover:bg-surface-2"
          onClick={() => {
            // Closes first, so the menu is already on its way out when the action opens a window
            // or changes page, and does not stay open if the action throws.
            setOuvert(false);
            agir();
          }}
        >
          <Symbole className="size-4.5 text-encre-3" />
          <span className="min-w-0">
            {texte}
            {aide && <span className="block text-xs text-encre-3">{aide}</span>}
          </span>
        </button>
      ))}
    </MenuDeroulant>
  );
}
