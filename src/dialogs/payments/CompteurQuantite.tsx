/*
 * Puts the shared counter in a named group, because its two buttons are labelled just decrease and
 * increase and don't tell what they count; affichage changes the text shown, not the number
 * handled.
 */
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { Compteur } from "@/ui/forms/Compteur";

interface Proprietes {
  valeur: number;
  onChange: (valeur: number) => void;
  max: number;
  min?: number;
  /** Accessible name of the whole. */
  libelle: string;
  /** In place of the plain number. */
  affichage?: string;
}

export const CompteurQuantite = ({
  valeur,
  onChange,
  max,
  min,
  libelle,
  affichage = texteDecimal(valeur),
}: Proprietes) => (
  <span role="group" aria-label={libelle}>
    <Compteur
      valeur={valeur}
      onChange={onChange}
      min={min}
      max={max}
      moins={traduire("Diminuer")}
      plus={traduire("Augmenter")}
      affichage={affichage}
    />
  </span>
);
