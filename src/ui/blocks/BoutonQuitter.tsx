import { type ComponentProps, use } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "./Bouton";
import { ContexteSaisie } from "./saisieEnCours";

interface Proprietes extends ComponentProps<typeof Bouton> {
  onClick: () => void;
}

/** The way out of a window, in its footer: it asks what the × asks when something was typed. */
export function BoutonQuitter({ onClick, children, ...reste }: Proprietes) {
  const fenetre = use(ContexteSaisie);
  return (
    <Bouton variante="fantome" {...reste} onClick={() => (fenetre ? fenetre.quitter(onClick) : onClick())}>
      {children || traduire("Annuler")}
    </Bouton>
  );
}
