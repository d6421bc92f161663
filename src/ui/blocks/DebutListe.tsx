import { type ReactNode, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "./Bouton";

interface Proprietes<T> {
  elements: readonly T[];
  /** How many show at first. */
  nombre: number;
  /** Words of the button that shows the others. */
  voirTout: string;
  children: (montres: readonly T[]) => ReactNode;
}

/** The beginning of a list that few read whole, and a button for the rest. */
export function DebutListe<T>({ elements, nombre, voirTout, children }: Proprietes<T>) {
  const [entiere, setEntiere] = useState(false);
  return (
    <>
      {children(entiere ? elements : elements.slice(0, nombre))}
      {elements.length > nombre && (
        <div className="border-t border-trait p-2 text-center">
          <Bouton variante="fantome" aria-expanded={entiere} onClick={() => setEntiere(!entiere)}>
            {entiere ? traduire("Voir moins") : voirTout}
          </Bouton>
        </div>
      )}
    </>
  );
}
