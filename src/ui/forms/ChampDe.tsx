/*
 * Ties one named value of a form store to a Champ. It reads the value, its error and its warning
 * from the store, passes the value to the children function, and sends edits back through changer.
 */
import { type ReactNode, useEffect } from "react";
import { useStore } from "zustand";
import { Champ, type ProprietesChamp } from "./Champ";
import type { Formulaire } from "./formulaire";

interface ChampLie<Valeur> {
  valeur: Valeur;
  onChange: (valeur: Valeur) => void;
}

interface ProprietesChampDe<Valeurs, Nom extends keyof Valeurs>
  extends Omit<ProprietesChamp, "erreur" | "avertissement" | "children"> {
  de: Formulaire<Valeurs>;
  nom: Nom;
  children: (champ: ChampLie<Valeurs[Nom]>) => ReactNode;
}

/** One value of a form with its label, its control and what is wrong with it, drawn again alone. */
export function ChampDe<Valeurs, Nom extends keyof Valeurs>({
  de,
  nom,
  children,
  ...reste
}: ProprietesChampDe<Valeurs, Nom>) {
  // Three narrow selectors, so that a change to another field doesn't draw this one again.
  const valeur = useStore(de.etat, ({ valeurs }) => valeurs[nom]);
  const erreur = useStore(de.etat, ({ erreurs }) => erreurs[nom]);
  const avertissement = useStore(de.etat, ({ avertissements }) => avertissements[nom]);
  const { libelle } = reste;
  useEffect(() => {
    // Only a plain text label is given to the form. The cleanup withdraws it on unmount, and
    // before a new label is set.
    if (typeof libelle !== "string") return;
    de.nommer(nom, libelle);
    return () => de.nommer(nom, undefined);
  }, [de, nom, libelle]);
  // The cast is needed because TypeScript widens a computed key and loses the link between nom and
  // its type.
  const onChange = (nouvelle: Valeurs[Nom]) => de.changer({ [nom]: nouvelle } as unknown as Partial<Valeurs>);
  return (
    <Champ {...reste} erreur={erreur} avertissement={avertissement}>
      {children({ valeur, onChange })}
    </Champ>
  );
}
