/*
 * Shows the first rows of a table in a card, with a button that unfolds the rest. Two states work
 * together: whether the list is whole, and the sort. Sorting unfolds the list and folding clears
 * the sort, so the short form shows the head of the caller's own order.
 */
import { type ComponentProps, type ReactNode, useMemo, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import type { Tri } from "@/ui/table/arranger";
import { Tableau } from "@/ui/table/Tableau";
import type { Icone } from "@/ui/theme/classes";

const MONTREES = 12;

interface Proprietes<T> extends Omit<ComponentProps<typeof Tableau<T>>, "libelle"> {
  icone: Icone;
  titre: string;
  sousTitre: ReactNode;
  /** The button that shows the other rows. */
  deplier: string;
}

/** The head of a long list among other cards, whole on demand. */
export function TableauReplie<T>({ icone, titre, sousTitre, deplier, lignes, ...tableau }: Proprietes<T>) {
  const [entier, setEntier] = useState(false);
  const [tri, setTri] = useState<Tri>();
  // A list of 12 rows or fewer is the same in both states, and it gets no button.
  const montrees = useMemo(() => (entier ? lignes : lignes.slice(0, MONTREES)), [entier, lignes]);
  // The caller's properties are spread first, so the label, rows and sort set after them win.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte icone={icone} titre={titre} sousTitre={sousTitre} />
      <Tableau
        {...tableau}
        libelle={titre}
        lignes={montrees}
        tri={tri}
        onTri={(suivant) => {
          // Removing the sort leaves the list unfolded; only the button folds it.
          setTri(suivant);
          // What comes first in another order may be among the rows left out.
          if (suivant) setEntier(true);
        }}
      />
      {lignes.length > MONTREES && (
        <div className="flex justify-center p-3">
          <Bouton
            variante="fantome"
            onClick={() => {
              // Without clearing the sort, folding would leave it applied to the first 12 rows
              // alone.
              setEntier(!entier);
              setTri(undefined);
            }}
          >
            {entier ? traduire("Réduire") : deplier}
          </Bouton>
        </div>
      )}
    </CadreCarte>
  );
}
