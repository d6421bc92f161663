import { Info, LoaderCircle, MessageCircle } from "lucide-react";
import { type ComponentProps, type MouseEvent, type ReactNode, useId, useState } from "react";
import {
  CLASSES_PRINCIPAL_DESACTIVE,
  classes,
  type Icone,
  TAILLES_BOUTON,
  TAILLES_BOUTON_ICONE,
  type Taille,
  VARIANTES_BOUTON,
  type VarianteBouton,
} from "@/ui/theme/classes";

interface ProprietesBouton extends ComponentProps<"button"> {
  variante?: VarianteBouton;
  taille?: Taille;
  icone?: Icone;
  /** Shows a spinner in place of the icon and refuses presses. */
  chargement?: boolean;
  /** What is still to be done: the button waits for it, and says it above the row or column that it stands in. */
  manque?: string | false;
}

/** Neither the press nor the form that it would send. */
const ignorer = (appui: MouseEvent) => {
  appui.preventDefault();
  appui.stopPropagation();
};

export function Bouton({
  variante = "secondaire",
  taille = "md",
  icone,
  chargement = false,
  manque,
  disabled,
  type = "button",
  className,
  children,
  ...reste
}: ProprietesBouton) {
  const idManque = useId();
  // It keeps its place once it is settled: what one presses next must not move.
  const [dit, setDit] = useState(manque);
  if (manque && manque !== dit) setDit(manque);
  const Symbole = chargement ? LoaderCircle : icone;
  const inactif = disabled || !!manque;
  return (
    <>
      {dit && (
        <span
          id={idManque}
          role="status"
          className={classes(
            "order-first flex w-full min-w-0 items-center justify-center gap-1.5 text-petit leading-4.5 text-encre-2",
            (!manque || chargement) && "invisible",
          )}
        >
          <Info className="size-4 shrink-0 text-encre-3" />
          {dit}
        </span>
      )}
      <button
        {...reste}
        type={type}
        // A disabled button would lose the focus: keys and scans that follow at once would go nowhere.
        disabled={inactif && !chargement}
        {...(chargement && { "aria-busy": true, "aria-disabled": true, onClick: ignorer })}
        aria-describedby={manque ? idManque : reste["aria-describedby"]}
        className={classes(
          "bouton",
          VARIANTES_BOUTON[variante],
          TAILLES_BOUTON[taille],
          variante === "principal" && inactif && !chargement && CLASSES_PRINCIPAL_DESACTIVE,
          className,
        )}
      >
        {Symbole && (
          <Symbole className={classes(taille === "lg" ? "size-5" : "size-4", chargement && "animate-spin")} />
        )}
        {children}
      </button>
    </>
  );
}

interface ProprietesBoutonIcone extends Omit<ComponentProps<"button">, "children"> {
  icone: Icone;
  /** Accessible name and tooltip. */
  libelle: string;
  variante?: VarianteBouton;
  taille?: Taille;
}

export function BoutonIcone({
  icone: Symbole,
  libelle,
  variante = "fantome",
  taille = "md",
  type = "button",
  className,
  ...reste
}: ProprietesBoutonIcone) {
  return (
    <button
      title={libelle}
      aria-label={libelle}
      {...reste}
      type={type}
      className={classes(
        "bouton bouton-icone",
        VARIANTES_BOUTON[variante],
        TAILLES_BOUTON_ICONE[taille],
        variante === "principal" && reste.disabled && CLASSES_PRINCIPAL_DESACTIVE,
        className,
      )}
    >
      <Symbole className={taille === "lg" ? "size-5" : "size-4.5"} />
    </button>
  );
}

interface ProprietesBoutonWhatsApp {
  /** Without one the link shows and can't be followed. */
  href: string | undefined;
  /** Name of a button without text; tooltip of one that has some. */
  libelle?: string;
  taille?: "sm" | "md";
  /** The link opens whatever this does. */
  onClick?: () => void;
  className?: string;
  children?: ReactNode;
}

/** A link that opens a prepared message outside the application. */
export function BoutonWhatsApp({
  href,
  libelle,
  taille = "sm",
  onClick,
  className,
  children,
}: ProprietesBoutonWhatsApp) {
  return (
    <a
      onClick={onClick}
      href={href}
      aria-disabled={href ? undefined : true}
      target="_blank"
      rel="noreferrer noopener"
      title={libelle}
      aria-label={children ? undefined : libelle}
      className={classes(
        "bouton border-succes/30 bg-succes/7 text-succes hover:bg-succes/15",
        children ? TAILLES_BOUTON[taille] : `bouton-icone ${TAILLES_BOUTON_ICONE[taille]}`,
        className,
      )}
    >
      <MessageCircle className={children ? "size-4" : "size-4.5"} />
      {children}
    </a>
  );
}
