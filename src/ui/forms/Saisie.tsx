import { Search, X } from "lucide-react";
import type { ComponentProps, KeyboardEvent, ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { ponctuationInsecable } from "@/core/settings/formats";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { CLASSES_SAISIE, classes, type Icone } from "@/ui/theme/classes";
import { useAttributsChamp } from "./contexteChamp";

interface ProprietesSection {
  /** For the index of a long form. */
  id?: string;
  titre: ReactNode;
  description?: ReactNode;
  icone?: Icone;
  actions?: ReactNode;
  children: ReactNode;
  className?: string;
}

export const SectionFormulaire = ({
  id,
  titre,
  description,
  icone: Symbole,
  actions,
  children,
  className,
}: ProprietesSection) => (
  <section
    id={id}
    className={classes(
      "flex scroll-mt-14 flex-col gap-4 border-t border-trait py-5 first:border-t-0 first:pt-0 last:pb-0",
      className,
    )}
  >
    <div className="flex flex-wrap items-center gap-3">
      {Symbole && <TuileIcone icone={Symbole} ton="laiton" className="size-8" />}
      <div className="min-w-0 flex-1">
        <h3 className="text-xs font-semibold tracking-wider text-encre-2 uppercase">{titre}</h3>
        {description && <p className="mt-0.5 text-xs leading-4.5 text-encre-3">{description}</p>}
      </div>
      {actions}
    </div>
    {children}
  </section>
);

interface ProprietesSaisie extends ComponentProps<"input"> {
  icone?: Icone;
  /** Stands inside the field at the right; an empty one counts. */
  suffixe?: string;
}

/** `className` goes to the outermost element. */
export function Saisie({ icone: Symbole, suffixe, className, style, ...reste }: ProprietesSaisie) {
  const attributs = useAttributsChamp(reste["aria-label"]);
  if (!Symbole && suffixe === undefined)
    return <input {...attributs} {...reste} style={style} className={classes(CLASSES_SAISIE, className)} />;
  return (
    <span className={classes("relative block", className)}>
      {Symbole && (
        <Symbole
          aria-hidden="true"
          className="pointer-events-none absolute top-1/2 left-3 size-4 -translate-y-1/2 text-encre-3"
        />
      )}
      <input
        {...attributs}
        {...reste}
        style={{ ...style, paddingRight: suffixe === undefined ? undefined : suffixe.length * 8 + 22 }}
        className={classes(CLASSES_SAISIE, Symbole && "pl-9")}
      />
      {suffixe !== undefined && (
        <span className="pointer-events-none absolute top-1/2 right-3 -translate-y-1/2 text-xs text-encre-3">
          {suffixe}
        </span>
      )}
    </span>
  );
}

interface ProprietesSaisieTexte extends Omit<ProprietesSaisie, "value" | "onChange"> {
  valeur: string;
  onChange: (valeur: string) => void;
}

/** A field of text for a form. Browsers propose nothing of their own: what they remember is of other customers. */
export const SaisieTexte = ({ valeur, onChange, ...reste }: ProprietesSaisieTexte) => (
  <Saisie autoComplete="off" {...reste} value={valeur} onChange={({ target }) => onChange(target.value)} />
);

export const SaisieEmail = (champ: Omit<ProprietesSaisieTexte, "type" | "inputMode" | "maxLength">) => (
  <SaisieTexte {...champ} type="email" inputMode="email" maxLength={80} />
);

interface ProprietesRecherche {
  valeur: string;
  onChange: (valeur: string) => void;
  placeholder?: string;
  autoFocus?: boolean;
  /** Called with the text on Enter. */
  onEntree?: (valeur: string) => void;
  onTouche?: (evenement: KeyboardEvent) => void;
  id?: string;
  icone?: Icone;
  className?: string;
}

export const ChampRecherche = ({
  valeur,
  onChange,
  placeholder = traduire("Rechercher"),
  autoFocus,
  onEntree,
  onTouche,
  id,
  icone: Symbole = Search,
  className,
}: ProprietesRecherche) => (
  <span className={classes("relative block min-w-0", className)}>
    <Symbole className="pointer-events-none absolute top-1/2 left-3 size-4 -translate-y-1/2 text-encre-3" />
    <input
      id={id}
      type="search"
      aria-label={placeholder}
      value={valeur}
      onChange={({ target }) => onChange(target.value)}
      onKeyDown={(evenement) => {
        if (evenement.key === "Enter") onEntree?.(valeur);
        onTouche?.(evenement);
      }}
      placeholder={placeholder}
      autoFocus={autoFocus}
      autoComplete="off"
      className={classes(CLASSES_SAISIE, "pr-10 pl-9 placeholder-shown:pr-2")}
    />
    {valeur && (
      <button
        type="button"
        aria-label={traduire("Effacer la recherche")}
        onClick={() => onChange("")}
        className="absolute top-0.5 right-0.5 grid size-10 place-items-center rounded-lg text-encre-3 hover:text-encre"
      >
        <X className="size-4" />
      </button>
    )}
  </span>
);

interface ProprietesChoixRapides<Valeur> {
  /** The labels of one set differ. */
  options: readonly { libelle: string; valeur: Valeur }[];
  onChoisir: (valeur: Valeur) => void;
  actif?: Valeur;
  compact?: boolean;
  /** A grid in place of a row. */
  etale?: boolean;
  className?: string;
}

export const ChoixRapides = <Valeur,>({
  options,
  onChoisir,
  actif,
  compact = false,
  etale = false,
  className,
}: ProprietesChoixRapides<Valeur>) => (
  <div className={classes("gap-2", etale ? "grid grid-cols-2 sm:grid-cols-4" : "flex flex-wrap", className)}>
    {options.map(({ libelle, valeur }) => (
      <button
        key={libelle}
        type="button"
        aria-pressed={valeur === actif}
        onClick={() => onChoisir(valeur)}
        className={classes("choix chiffres whitespace-nowrap", compact ? "h-7 px-2.5 text-xs" : "h-9 px-3.5")}
      >
        {libelle}
      </button>
    ))}
  </div>
);

interface ProprietesInterrupteur {
  actif: boolean;
  onChange: (actif: boolean) => void;
  /** Accessible name. */
  libelle: string;
  disabled?: boolean;
  className?: string;
}

export const Interrupteur = ({ actif, onChange, libelle, disabled, className }: ProprietesInterrupteur) => (
  <button
    type="button"
    role="switch"
    aria-checked={actif}
    aria-label={libelle}
    disabled={disabled}
    onClick={() => onChange(!actif)}
    className={classes(
      "relative h-7 w-12 shrink-0 rounded-full transition-colors after:absolute after:inset-x-0 after:-inset-y-1.5 disabled:opacity-40",
      actif ? "bg-succes" : "bg-trait-fort",
      className,
    )}
  >
    <span
      className={classes(
        "absolute top-1 left-1 size-5 rounded-full bg-white shadow-sm transition-transform",
        actif && "translate-x-5",
      )}
    />
  </button>
);

interface ProprietesInterrupteurAide {
  titre: string;
  aide?: ReactNode;
  actif: boolean;
  onChange: (actif: boolean) => void;
  disabled?: boolean;
}

/** A settings row: a title, a line of help and the switch they name. */
export const InterrupteurAide = ({ titre, aide, actif, onChange, disabled }: ProprietesInterrupteurAide) => (
  <div className="flex items-center justify-between gap-4">
    <div className="min-w-0">
      <p className="text-sm font-medium">{titre}</p>
      {aide && (
        <p className="mt-0.5 text-xs leading-4.5 text-encre-3">
          {typeof aide === "string" ? ponctuationInsecable(aide) : aide}
        </p>
      )}
    </div>
    <Interrupteur libelle={titre} actif={actif} onChange={onChange} disabled={disabled} />
  </div>
);
