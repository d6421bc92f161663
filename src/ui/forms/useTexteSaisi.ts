import { useState } from "react";

/**
 * Text of a field whose value is something else: a day, a phone, a quantity. What is typed stays as it is while the owner
 * keeps the value it was told, or its own; any other value is written anew.
 */
export function useTexteSaisi<Valeur>(valeur: Valeur, ecrire: (valeur: Valeur) => string) {
  const [etat, setEtat] = useState({ texte: ecrire(valeur), vue: valeur, dite: valeur });
  let { texte } = etat;
  if (etat.vue !== valeur) {
    if (etat.dite !== valeur) texte = ecrire(valeur);
    setEtat({ texte, vue: valeur, dite: valeur });
  }
  return {
    texte,
    saisir: (tape: string, lue: Valeur) => setEtat((avant) => ({ ...avant, texte: tape, dite: lue })),
    /** On leaving the field. */
    reecrire: () => setEtat((avant) => ({ ...avant, texte: ecrire(valeur) })),
  };
}
