import { type ComponentProps, useMemo, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import type { Tri } from "./arranger";
import { Tableau } from "./Tableau";

const MONTREES = 12;

interface Proprietes<T> extends ComponentProps<typeof Tableau<T>> {
  /** The button that shows the other rows. */
  deplier: string;
  /** Rows shown before; with 0, there is only the button. */
  montrees?: number;
}

/** The head of a long list among others, whole on demand. */
export function TableauReplie<T>({ deplier, montrees = MONTREES, lignes, ...tableau }: Proprietes<T>) {
  const [entier, setEntier] = useState(false);
  const [tri, setTri] = useState<Tri>();
  const debut = useMemo(() => (entier ? lignes : lignes.slice(0, montrees)), [entier, lignes, montrees]);
  return (
    <>
      {(debut.length > 0 || !lignes.length) && (
        <Tableau
          {...tableau}
          lignes={debut}
          tri={tri}
          onTri={(suivant) => {
            setTri(suivant);
            // What comes first in another order may be among the rows left out.
            if (suivant) setEntier(true);
          }}
        />
      )}
      {lignes.length > montrees && (
        <div className="flex justify-center p-3">
          <Bouton
            variante="fantome"
            aria-expanded={entier}
            onClick={() => {
              setEntier(!entier);
              setTri(undefined);
            }}
          >
            {entier ? traduire("Réduire") : deplier}
          </Bouton>
        </div>
      )}
    </>
  );
}
