import { type ComponentProps, useState } from "react";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { lireNombre } from "@/core/settings/nombres";
import { classes } from "@/ui/theme/classes";
import { Saisie } from "./Saisie";
import { useTexteSaisi } from "./useTexteSaisi";

interface Proprietes extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange" | "max"> {
  valeur: number | undefined;
  onChange: (valeur: number | undefined) => void;
  /** At most; 0 for whole numbers. */
  decimales?: number;
  /** A larger number becomes this one, and the field says so. */
  max?: number;
}

/** Without grouping, in which a point would be read as a separator of decimals. */
const ecrire = (nombre: number | undefined): string => {
  if (nombre === undefined) return "";
  return localeCourante().startsWith("en") ? String(nombre) : String(nombre).replace(".", ",");
};

/** A quantity, a weight or a rate: "0,750" and "0.75" are the same number. */
export function SaisieDecimale({
  valeur,
  onChange,
  decimales = 3,
  max = 999_999,
  className,
  ...reste
}: Proprietes) {
  const { texte, saisir, reecrire } = useTexteSaisi(valeur, ecrire);
  const [ramene, setRamene] = useState(false);
  const maximum = ecrire(max);
  // In a whole number "2,0" is 2, not 20.
  const forme = decimales > 0 ? new RegExp(`^\\d*(?:[.,]\\d{0,${decimales}})?$`) : /^\d*(?:[.,]0*)?$/;
  const taper = (tape: string) => {
    if (!forme.test(tape)) return;
    const lu = lireNombre(tape) ?? undefined;
    const trop = lu !== undefined && lu > max;
    const retenu = trop ? max : lu;
    setRamene(trop);
    saisir(trop ? maximum : tape, retenu);
    onChange(retenu);
  };
  return (
    <>
      <Saisie
        {...reste}
        data-nombre=""
        inputMode={decimales > 0 ? "decimal" : "numeric"}
        autoComplete="off"
        value={texte}
        onChange={({ target }) => taper(target.value.replace(/\s/g, ""))}
        onBlur={reecrire}
        className={classes("chiffres", className)}
      />
      {ramene && texte === maximum && (
        <span role="alert" className="mt-1.5 block text-xs leading-4.5 text-alerte">
          {traduire("{max} au plus", { max: maximum })}
        </span>
      )}
    </>
  );
}

interface ProprietesEntier extends Omit<Proprietes, "valeur" | "onChange" | "decimales"> {
  valeur: number;
  onChange: (valeur: number) => void;
}

/** A whole number, where an empty field is 0. */
export const SaisieEntier = ({ valeur, onChange, ...reste }: ProprietesEntier) => (
  <SaisieDecimale
    {...reste}
    decimales={0}
    valeur={valeur || undefined}
    onChange={(nombre = 0) => onChange(nombre)}
  />
);
