import type { ComponentProps } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { useConfirmation } from "./useConfirmation";

interface Proprietes
  extends Pick<
    ComponentProps<typeof Fenetre>,
    "icone" | "titre" | "description" | "danger" | "onFermer" | "children"
  > {
  /** Words of the button that does it. */
  confirmer: string;
  renoncer?: string;
  /** Does it, then removes the window; a failure shows there, and the button can be pressed again. */
  agir: () => unknown;
}

/** Asks before something that can't be undone. */
export function FenetreConfirmation({
  confirmer: libelle,
  renoncer = traduire("Annuler"),
  agir,
  danger,
  onFermer,
  ...fenetre
}: Proprietes) {
  const { occupe, erreur, confirmer } = useConfirmation();
  return (
    <Fenetre
      {...fenetre}
      danger={danger}
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <>
          <Refus className="w-full">{erreur}</Refus>
          <Bouton variante="fantome" onClick={onFermer}>
            {renoncer}
          </Bouton>
          <Bouton
            variante={danger ? "destructif" : "principal"}
            chargement={occupe}
            onClick={() => void confirmer(agir)}
          >
            {libelle}
          </Bouton>
        </>
      }
    />
  );
}
