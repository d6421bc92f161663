import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { identiques } from "@/core/data/identiques";
import { creerFormulaire, type Formulaire, type Regles } from "./formulaire";
import { useEchec } from "./useEcriture";

interface Definition<Valeurs> extends Regles<Valeurs> {
  /** Read when the form opens, and whenever `suivi` changes. */
  depart: () => Valeurs;
  /** The settings or the record behind a form that stays open: fields that nobody touched follow them. */
  suivi?: object;
}

/**
 * A form: its values, what is wrong with each, and the one write it leads to. The component that calls this isn't drawn
 * again while somebody types: each `ChampDe` follows its own value, and `useValeurs` the few that change the layout.
 */
export function useFormulaire<Valeurs extends object>({
  depart,
  suivi,
  ...regles
}: Definition<Valeurs>): Formulaire<Valeurs> {
  const courantes = useRef<Regles<Valeurs>>(regles);
  // The form itself shows its failures while it is there.
  const signaler = useEchec(() => {});
  useLayoutEffect(() => {
    const { enregistrer } = regles;
    courantes.current = {
      ...regles,
      enregistrer:
        enregistrer &&
        (async (...saisie) => {
          try {
            await enregistrer(...saisie);
          } catch (echec) {
            signaler(echec);
            throw echec;
          }
        }),
    };
  });
  const [formulaire] = useState(() => creerFormulaire(depart(), () => courantes.current));
  useEffect(formulaire.recontroler);
  // biome-ignore lint/correctness/useExhaustiveDependencies: read again when what it reads has changed
  useEffect(() => {
    if (suivi) formulaire.suivre(depart());
  }, [suivi, formulaire]);
  return formulaire;
}

/** `choisir` may work out a new object at each reading: it counts as changed when it holds something else. */
export function useValeurs<Valeurs, Choix>(
  { etat }: Pick<Formulaire<Valeurs>, "etat">,
  choisir: (valeurs: Valeurs) => Choix,
): Choix {
  const [dernier] = useState<{ choix?: Choix }>({});
  return useStore(etat, ({ valeurs }) => {
    const choix = choisir(valeurs);
    if (!("choix" in dernier) || !identiques(choix, dernier.choix)) dernier.choix = choix;
    return dernier.choix as Choix;
  });
}
