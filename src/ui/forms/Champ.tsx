/*
 * Puts a caption, a control, a message and a help text together and ties them for screen readers.
 * Champ derives ids from a single useId, gathers the ARIA attributes that point to them and hands
 * these down through ContexteChamp, so the control needs no props for it. SaisieLongue spreads
 * what useAttributsChamp returns on its textarea, and ChampTexteLong joins the two.
 */
import { CircleAlert, TriangleAlert } from "lucide-react";
import { type ComponentProps, type ReactNode, useId } from "react";
import { ponctuee } from "@/ui/blocks/ponctuee";
import { CLASSES_SAISIE, classes, type Icone } from "@/ui/theme/classes";
import { ContexteChamp, useAttributsChamp } from "./contexteChamp";

export interface ProprietesChamp {
  libelle: ReactNode;
  aide?: ReactNode;
  /** Why its value is refused. */
  erreur?: string | false;
  /** What is doubtful about its value. */
  avertissement?: string | false;
  /** Several controls under one caption: a press on it must not press the first of them. */
  groupe?: boolean;
  /** The control. */
  children: ReactNode;
  className?: string;
}

/**
 * The children inside the tags replace those that come with reste, which is how the text ends up
 * beside the icon. The alert role has screen readers announce a message when it appears.
 */
const Message = ({ icone: Symbole, className, ...reste }: ComponentProps<"span"> & { icone: Icone }) => (
  <span {...reste} role="alert" className={classes("mt-1.5 flex gap-1.5 text-xs leading-4.5", className)}>
    <Symbole className="mt-0.5 size-3.5" />
    <span className="min-w-0 wrap-anywhere">{reste.children}</span>
  </span>
);

/** A labelled control: a press on the label gives it the focus. */
export function Champ({
  libelle,
  aide,
  erreur,
  avertissement,
  groupe = false,
  children,
  className,
}: ProprietesChamp) {
  const id = useId();
  // One message at a time: an error hides the warning.
  const message = erreur || avertissement;
  // Lists only the elements that are drawn: with both, "x-message x-aide" for an id x. With
  // neither, the empty result becomes undefined below and the attribute is left out.
  const decritPar = [message && `${id}-message`, aide && `${id}-aide`].filter(Boolean).join(" ");
  // Only an error marks the control as invalid; a warning describes it without refusing the value.
  const attributs = {
    // The label around the control holds its choices and its messages too.
    "aria-labelledby": groupe ? undefined : `${id}-intitule`,
    "aria-invalid": erreur ? (true as const) : undefined,
    "aria-describedby": decritPar || undefined,
  };
  // Its id must match the one in aria-labelledby, both in attributs and on the group.
  const intitule = (
    <span id={`${id}-intitule`} className="intitule">
      {libelle}
    </span>
  );
  const controle = <ContexteChamp value={attributs}>{children}</ContexteChamp>;
  return (
    <div className={classes("min-w-0", className)} data-refuse={erreur ? "" : undefined}>
      {groupe ? (
        <div role="group" aria-labelledby={`${id}-intitule`} aria-describedby={decritPar || undefined}>
          {intitule}
          {controle}
        </div>
      ) : (
        // biome-ignore lint/a11y/noLabelWithoutControl: the control is the content
        <label className="block">
          {intitule}
          {controle}
        </label>
      )}
      {message && (
        <Message
          id={`${id}-message`}
          icone={erreur ? CircleAlert : TriangleAlert}
          className={erreur ? "text-danger" : "text-alerte"}
        >
          {ponctuee(message)}
        </Message>
      )}
      {aide && (
        <span id={`${id}-aide`} className="mt-1.5 block text-xs leading-4.5 text-encre-3">
          {ponctuee(aide)}
        </span>
      )}
    </div>
  );
}

/**
 * The native value and onChange are left out so that callers deal in plain strings and never see
 * the event.
 */
interface ProprietesSaisieLongue extends Omit<ComponentProps<"textarea">, "value" | "onChange"> {
  valeur: string;
  onChange: (valeur: string) => void;
}

/** Several lines of text. */
export const SaisieLongue = ({ valeur, onChange, ...reste }: ProprietesSaisieLongue) => (
  <textarea
    rows={3}
    {...useAttributsChamp(reste["aria-label"])}
    {...reste}
    value={valeur}
    onChange={({ target }) => onChange(target.value)}
    className={classes(CLASSES_SAISIE, "h-auto resize-y py-2.5")}
  />
);

interface ProprietesTexteLong {
  libelle: ReactNode;
  aide?: ReactNode;
  valeur: string;
  onChange: (valeur: string) => void;
  /**
   * Becomes maxLength: the browser stops typing there, but a longer valeur set by code isn't cut.
   */
  max?: number;
  lignes?: number;
  placeholder?: string;
}

/**
 * Hands no error or warning to Champ, so only the help text can show below.
 */
export const ChampTexteLong = ({ libelle, aide, max, lignes, ...reste }: ProprietesTexteLong) => (
  <Champ libelle={libelle} aide={aide}>
    <SaisieLongue {...reste} maxLength={max} rows={lignes} />
  </Champ>
);
