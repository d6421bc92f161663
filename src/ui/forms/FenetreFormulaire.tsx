import type { ComponentProps, ReactNode } from "react";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "./CadreFormulaire";
import type { Formulaire } from "./formulaire";

interface Proprietes<Valeurs> extends Omit<ComponentProps<typeof Fenetre>, "pied" | "saisie"> {
  de: Formulaire<Valeurs>;
  /** What the button says, when it says more than "Enregistrer". */
  action?: ReactNode;
  /** Classes of the fields, in place of their usual spacing. */
  className?: string;
}

/** A window that is one form. */
export const FenetreFormulaire = <Valeurs,>({
  de,
  action,
  className,
  children,
  ...fenetre
}: Proprietes<Valeurs>) => (
  <Fenetre
    {...fenetre}
    pied={
      <PiedFormulaire de={de} onAnnuler={fenetre.onFermer}>
        {action}
      </PiedFormulaire>
    }
  >
    <CadreFormulaire de={de} className={className}>
      {children}
    </CadreFormulaire>
  </Fenetre>
);
