import { type ComponentProps, useLayoutEffect, useRef, useState } from "react";
import { localeCourante } from "@/core/i18n/traduire";
import type { Devise } from "@/core/settings/devises";
import { formaterEntier, symboleDevise } from "@/core/settings/formats";
import {
  analyserMontant,
  nettoyerSaisieMontant,
  retirerSeparateursMilliers,
  texteSaisieMontant,
} from "@/core/settings/montants";
import { deviseEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { classes } from "@/ui/theme/classes";
import { Saisie } from "./Saisie";

function texteMontant(valeur: string, devise: Devise): string {
  const montant = Number(valeur);
  if (valeur === "" || !Number.isFinite(montant)) return "";
  return devise.decimales ? texteSaisieMontant(montant, devise, localeCourante()) : formaterEntier(montant);
}

/** Digits typed behind a whole amount and a comma or a point. */
function decimalesTapees(entier: string, saisie: string): string | undefined {
  if (!entier || !saisie.startsWith(entier)) return undefined;
  return /^[.,](\d*)$/.exec(saisie.slice(entier.length))?.[1];
}

/**
 * State of a money field. `valeur` is a whole number of minor units as text, or the empty text; what the user typed
 * (a trailing comma, one decimal) stays in the field as long as the owner keeps the value it was told.
 */
function useSaisieMontant(valeur: string, onChange: (valeur: string) => void) {
  // Followed, so that the field is drawn again when the currency changes.
  useReglagesCourants();
  const devise = deviseEtablissement();
  const unite = `${devise.code}:${devise.decimales}`;
  const [connu, setConnu] = useState({
    texte: texteMontant(valeur, devise),
    valeur,
    unite,
    /** Thousands were typed with a separator: the next ones may be too. */
    groupes: false,
  });

  let { texte } = connu;
  if (connu.valeur !== valeur || connu.unite !== unite) {
    texte = texteMontant(valeur, devise);
    setConnu({ texte, valeur, unite, groupes: false });
  }

  const changer = (saisie: string) => {
    const entier = texteMontant(connu.valeur, devise);
    const fin = devise.decimales ? undefined : decimalesTapees(entier, saisie);
    const groupes = fin?.length === 3 && (entier.length <= 3 || connu.groupes);
    // "1500,00" isn't a hundred times 1500: its end is shown as long as it is typed, and counts for nothing.
    if (fin !== undefined && !groupes) return setConnu({ ...connu, texte: saisie });
    const propre = nettoyerSaisieMontant(
      retirerSeparateursMilliers(groupes ? entier + fin : saisie, devise, localeCourante()),
      devise,
    );
    const montant = analyserMontant(propre, devise);
    const lue = montant === null ? "" : String(montant);
    setConnu({ texte: devise.decimales ? propre : texteMontant(lue, devise), valeur: lue, unite, groupes });
    onChange(lue);
  };
  const quitter = () => {
    if (!devise.decimales) setConnu({ ...connu, texte: texteMontant(connu.valeur, devise) });
  };
  return { texte, changer, quitter, decimales: devise.decimales };
}

/** What counts in a typed amount: the spaces that group its digits don't. */
const signesApres = (texte: string, position: number) => texte.slice(position).replace(/[^\d.,]/g, "").length;

interface ProprietesChampMontant extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange"> {
  valeur: string;
  onChange: (valeur: string) => void;
}

/** Grouping the digits again would send the caret to the end: it stays before what stood at its right. */
function ChampMontant({ valeur, onChange, onBlur, ...reste }: ProprietesChampMontant) {
  const { texte, changer, quitter, decimales } = useSaisieMontant(valeur, onChange);
  const champ = useRef<HTMLInputElement>(null);
  const saisie = useRef<{ texte: string; aDroite: number }>(undefined);

  useLayoutEffect(() => {
    const derniere = saisie.current;
    saisie.current = undefined;
    if (!derniere || derniere.texte === texte) return;
    let position = texte.length;
    while (position > 0 && signesApres(texte, position - 1) <= derniere.aDroite) position--;
    champ.current?.setSelectionRange(position, position);
  });

  return (
    <Saisie
      {...reste}
      ref={champ}
      value={texte}
      onChange={({ target }) => {
        const curseur = target.selectionStart ?? target.value.length;
        saisie.current = { texte: target.value, aDroite: signesApres(target.value, curseur) };
        changer(target.value);
      }}
      onBlur={(evenement) => {
        quitter();
        onBlur?.(evenement);
      }}
      data-nombre=""
      inputMode={decimales ? "decimal" : "numeric"}
      autoComplete="off"
    />
  );
}

interface ProprietesSaisieMontant extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange"> {
  /** Minor units of the currency; nothing while the field is empty. */
  valeur: number | undefined;
  onChange: (valeur: number | undefined) => void;
  grand?: boolean;
}

export const SaisieMontant = ({
  valeur,
  onChange,
  grand = false,
  className,
  ...reste
}: ProprietesSaisieMontant) => (
  <ChampMontant
    placeholder="0"
    suffixe={symboleDevise()}
    {...reste}
    valeur={valeur === undefined ? "" : String(valeur)}
    onChange={(texte) => onChange(texte === "" ? undefined : Number(texte))}
    className={classes("chiffres", grand && "saisie-grande", className)}
  />
);

interface ProprietesSaisieSomme extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange"> {
  /** Minor units of the currency. */
  valeur: number | undefined;
  onChange: (valeur: number) => void;
  grand?: boolean;
}

/** The amount of a form, where an empty field is 0. */
export function SaisieSomme({ valeur, onChange, grand = false, className, ...reste }: ProprietesSaisieSomme) {
  /** A typed 0 stays: decimals may follow it. */
  const [nulle, setNulle] = useState("");
  return (
    <ChampMontant
      placeholder="0"
      suffixe={symboleDevise()}
      {...reste}
      valeur={valeur ? String(valeur) : nulle}
      onChange={(texte) => {
        setNulle(texte === "0" ? texte : "");
        onChange(Number(texte));
      }}
      className={classes("chiffres", grand && "saisie-grande", className)}
    />
  );
}
