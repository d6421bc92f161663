/*
 * Text inputs whose value belongs to their owner. A base input adds an optional icon and suffix;
 * the form field wraps it to hand over text instead of events, and the email field narrows that
 * one further. The search box stands apart: it draws its own input, doesn't read the field's
 * context, and adds clearing and selection of the old text.
 */
import { Search, X } from "lucide-react";
import { type ComponentProps, type KeyboardEvent, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { CLASSES_SAISIE, classes, type Icone } from "@/ui/theme/classes";
import { useAttributsChamp } from "./contexteChamp";

interface ProprietesSaisie extends ComponentProps<"input"> {
  icone?: Icone;
  /** Stands inside the field at the right; an empty one counts. */
  suffixe?: string;
}

/** `className` goes to the outermost element. */
export function Saisie({ icone: Symbole, suffixe, className, style, ...reste }: ProprietesSaisie) {
  // Spread before the caller's props below, so that an explicit prop wins over what the context
  // gives.
  const attributs = useAttributsChamp(reste["aria-label"]);
  // Compared with undefined, not tested for truth: a suffix that goes from empty to "kg" keeps the
  // same wrapper. Switching between a bare input and a wrapped one would make React rebuild the
  // input, which loses the focus.
  if (!Symbole && suffixe === undefined)
    return <input {...attributs} {...reste} style={style} className={classes(CLASSES_SAISIE, className)} />;
  // The space at the right grows with the suffix, 8 px a character plus 22: "kg" gets 38 px.
  // `className` moves to the span here, while `style` stays on the input.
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

/**
 * The fixed props come after the spread and are left out of the type, so a caller can't replace
 * them.
 */
export const SaisieEmail = (champ: Omit<ProprietesSaisieTexte, "type" | "inputMode" | "maxLength">) => (
  <SaisieTexte {...champ} type="email" inputMode="email" maxLength={80} />
);

interface ProprietesRecherche {
  valeur: string;
  onChange: (valeur: string) => void;
  placeholder?: string;
  /** Accessible name, when the placeholder alone doesn't tell what is searched. */
  libelle?: string;
  autoFocus?: boolean;
  /** Called with the text on Enter. */
  onEntree?: (valeur: string) => void;
  /**
   * Told of each key pressed in the field, Enter included, after `onEntree` has run.
   */
  onTouche?: (evenement: KeyboardEvent) => void;
  id?: string;
  icone?: Icone;
  className?: string;
}

export function ChampRecherche({
  valeur,
  onChange,
  placeholder = traduire("Rechercher"),
  libelle = placeholder,
  autoFocus,
  onEntree,
  onTouche,
  id,
  icone: Symbole = Search,
  className,
}: ProprietesRecherche) {
  // Whether the latest press found the field without focus. That first click selects the whole
  // text; a later one leaves the caret where it was put. A ref is enough, as nothing drawn depends
  // on it.
  const arrive = useRef(false);
  return (
    <span className={classes("relative block min-w-0", className)}>
      <Symbole className="pointer-events-none absolute top-1/2 left-3 size-4 -translate-y-1/2 text-encre-3" />
      <input
        id={id}
        type="search"
        aria-label={libelle}
        value={valeur}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={(evenement) => {
          if (evenement.key === "Enter") onEntree?.(valeur);
          onTouche?.(evenement);
        }}
        // What one searches next replaces what one searched before.
        onPointerDown={({ currentTarget }) => {
          // Must be noted on pointerdown: by the time of the click the field already has the
          // focus, and the two cases would look alike.
          arrive.current = document.activeElement !== currentTarget;
        }}
        onClick={({ currentTarget }) => arrive.current && currentTarget.select()}
        placeholder={placeholder}
        autoFocus={autoFocus}
        autoComplete="off"
        className={classes(CLASSES_SAISIE, "pr-10 pl-9 placeholder-shown:pr-2")}
      />
      {valeur && (
        <button
          type="button"
          aria-label={traduire("Effacer la recherche")}
          onClick={({ currentTarget }) => {
            onChange("");
            // The button goes away once the text is empty, so the focus is moved to the input,
            // ready for the next search.
            currentTarget.parentElement?.querySelector("input")?.focus();
          }}
          className="absolute top-0.5 right-0.5 grid size-10 place-items-center rounded-lg text-encre-3 hover:text-encre"
        >
          <X className="size-4" />
        </button>
      )}
    </span>
  );
}
