import { useLayoutEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { creerFormulaire, type Formulaire, type Regles } from "./etatFormulaire";

interface Definition<Valeurs> extends Regles<Valeurs> {
  /** Read once, when the form opens. */
  depart: () => Valeurs;
}

/**
 * A form: its values, what is wrong with each, and the one write it leads to. The component that calls this isn't drawn
 * again while somebody types: each `ChampDe` follows its own value, and `useValeurs` the few that change the layout.
 */
export function useFormulaire<Valeurs extends object>({
  depart,
  ...regles
}: Definition<Valeurs>): Formulaire<Valeurs> {
  const courantes = useRef(regles);
  useLayoutEffect(() => {
    courantes.current = regles;
  });
  const [formulaire] = useState(() => creerFormulaire(depart(), () => courantes.current));
  return formulaire;
}

export const useValeurs = <Valeurs, Choix>(
  { etat }: Pick<Formulaire<Valeurs>, "etat">,
  choisir: (valeurs: Valeurs) => Choix,
): Choix => useStore(etat, ({ valeurs }) => choisir(valeurs));
