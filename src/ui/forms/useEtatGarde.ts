import { useState } from "react";
import { identiques } from "@/core/data/identiques";
import { PlaceSaisie } from "@/ui/blocks/saisiesGardees";

/**
 * What is typed outside of a form, kept through interruptions as a form keeps its fields; as it was at first, it is
 * forgotten. `de`: what it is about.
 */
export function useEtatGarde<Etat extends object>(de: string, depart: () => Etat) {
  const [place] = useState(() => new PlaceSaisie(de, {}));
  const [debut] = useState(depart);
  const [etat, setEtat] = useState(() => (place.lire()?.valeurs as Etat | undefined) ?? debut);
  const changer = (suivant: Etat) => {
    place.garder(identiques(suivant, debut) ? undefined : { cle: de, valeurs: suivant });
    setEtat(suivant);
  };
  return [etat, changer] as const;
}
