import { ChevronDown } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { ponctuationInsecable } from "@/core/settings/formats";
import { CLASSES_SAISIE, classes, type Icone } from "@/ui/theme/classes";
import { Saisie } from "./Saisie";

interface ProprietesChamp {
  libelle: ReactNode;
  aide?: ReactNode;
  /** The control. */
  children: ReactNode;
  className?: string;
}

/** A labelled control: a press on the label gives it the focus. */
export const Champ = ({ libelle, aide, children, className }: ProprietesChamp) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the control is the content
  <label className={classes("block min-w-0", className)}>
    <span className="intitule">{libelle}</span>
    {children}
    {aide && (
      <span className="mt-1.5 block text-xs leading-4.5 text-encre-3">
        {typeof aide === "string" ? ponctuationInsecable(aide) : aide}
      </span>
    )}
  </label>
);

export const ListeDeroulante = ({ className, children, ...reste }: ComponentProps<"select">) => (
  <span className={classes("relative block", className)}>
    <select {...reste} className={classes(CLASSES_SAISIE, "appearance-none truncate pr-10")}>
      {children}
    </select>
    <ChevronDown className="pointer-events-none absolute top-1/2 right-3 size-4 -translate-y-1/2 text-encre-3" />
  </span>
);

interface ProprietesTexteLong {
  libelle: ReactNode;
  aide?: ReactNode;
  valeur: string;
  onChange: (valeur: string) => void;
  max?: number;
  lignes?: number;
  placeholder?: string;
}

export const ChampTexteLong = ({
  libelle,
  aide,
  valeur,
  onChange,
  max,
  lignes = 3,
  placeholder,
}: ProprietesTexteLong) => (
  <Champ libelle={libelle} aide={aide}>
    <textarea
      value={valeur}
      onChange={({ target }) => onChange(target.value)}
      maxLength={max}
      rows={lignes}
      placeholder={placeholder}
      className={classes(CLASSES_SAISIE, "h-auto resize-y py-2.5")}
    />
  </Champ>
);

export const ChampIcone = (proprietes: ComponentProps<typeof Saisie> & { icone: Icone }) => (
  <Saisie {...proprietes} />
);
