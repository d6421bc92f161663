/*
 * Keeps two forms of a phone at once: the text shown in the field and the value told to the owner.
 * Each change is filtered, read into a value, then handed to the text state and to `onChange`;
 * leaving the field calls `reecrire`.
 */
import type { ComponentProps } from "react";
import { exempleTelephone } from "@/core/settings/numerosTelephone";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { nettoyerTelephone, telephoneDeChamp } from "@/core/settings/telephones";
import { Saisie } from "./Saisie";
import { useTexteSaisi } from "./useTexteSaisi";

interface Proprietes extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange"> {
  /** What is stored: digits, and the plus sign in front. */
  valeur: string;
  onChange: (valeur: string) => void;
}

/** A phone, typed with or without the code of the country. */
export function SaisieTelephone({ valeur, onChange, ...reste }: Proprietes) {
  const { pays } = useReglagesCourants();
  const { texte, saisir, reecrire } = useTexteSaisi(valeur, telephoneDeChamp);
  return (
    <Saisie
      maxLength={20}
      placeholder={exempleTelephone(pays)}
      {...reste}
      type="tel"
      autoComplete="off"
      value={texte}
      onChange={({ target }) => {
        // Letters and other signs are dropped, while spaces, plus, brackets, dots and hyphens may
        // stay: "06-12x" becomes "06-12" before it is read.
        const propre = target.value.replace(/[^\d\s+().-]/g, "");
        const lu = nettoyerTelephone(propre);
        saisir(propre, lu);
        onChange(lu);
      }}
      onBlur={reecrire}
    />
  );
}
