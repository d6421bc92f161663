/*
 * Ties payroll settings fields to one shared form through pairs of functions: lire picks a value
 * out of the settings and ecrire returns the part that changes. useLie joins such a pair to the
 * form, and the three field components put a number, money or switch input on top of it.
 */
import type { ReactNode } from "react";
import type { Mois } from "@/core/data/documents/formes";
import type { LibellesPaie, ReglagesPaie } from "@/core/data/documents/personnel";
import { Champ } from "@/ui/forms/Champ";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";

/** The settings with a word for each of the three items. */
export interface SaisieReglages extends ReglagesPaie {
  libelles: LibellesPaie;
  /** The first month whose pay follows them. */
  depuis: Mois;
}

/**
 * Returns a copy, so the list held by the form is not modified. remplacer([20, 30], 1, 35) gives
 * [20, 35]; a rang outside the list changes nothing.
 */
export const remplacer = <T,>(liste: readonly T[], rang: number, valeur: T): T[] =>
  liste.map((element, i) => (i === rang ? valeur : element));

interface Lie<Valeur> {
  de: Formulaire<SaisieReglages>;
  lire: (reglages: SaisieReglages) => Valeur;
  /** The settings with another value. */
  ecrire: (reglages: SaisieReglages, valeur: Valeur) => Partial<SaisieReglages>;
}

function useLie<Valeur>({ de, lire, ecrire }: Lie<Valeur>) {
  const valeur = useValeurs(de, lire);
  // The settings are read at the moment of the change, not taken from the last render. Two changes
  // in a row to the same nested group therefore build on each other instead of the second undoing
  // the first.
  const onChange = (nouvelle: Valeur) => de.changer(ecrire(de.etat.getState().valeurs, nouvelle));
  return { valeur, onChange };
}

interface ProprietesNombre extends Lie<number> {
  libelle: ReactNode;
  aide?: ReactNode;
  suffixe?: string;
  decimales?: number;
  max?: number;
}

/** An empty field is 0. */
export function ChampNombre({
  libelle,
  aide,
  suffixe = "%",
  decimales = 2,
  max = 100,
  ...lie
}: ProprietesNombre) {
  const { valeur, onChange } = useLie(lie);
  return (
    <Champ libelle={libelle} aide={aide}>
      <SaisieDecimale
        valeur={valeur}
        onChange={(nombre) => onChange(nombre ?? 0)}
        suffixe={suffixe}
        decimales={decimales}
        max={max}
      />
    </Champ>
  );
}

/**
 * Leaves out the suffix, decimals and maximum of ChampNombre, so the limit of 100 meant for
 * percentages does not apply to money.
 */
export function ChampSomme({
  libelle,
  aide,
  ...lie
}: Omit<ProprietesNombre, "suffixe" | "decimales" | "max">) {
  return (
    <Champ libelle={libelle} aide={aide}>
      <SaisieSomme {...useLie(lie)} />
    </Champ>
  );
}

export function ChampActif({ titre, aide, ...lie }: Lie<boolean> & { titre: string; aide?: string }) {
  const { valeur, onChange } = useLie(lie);
  return <InterrupteurAide titre={titre} aide={aide} actif={valeur} onChange={onChange} />;
}
