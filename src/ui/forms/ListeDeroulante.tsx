/*
 * A native select drawn with the app's own arrow, and a typed version on top of it that hands over
 * the value instead of the event.
 */
import { ChevronDown } from "lucide-react";
import type { ComponentProps } from "react";
import { CLASSES_SAISIE, classes } from "@/ui/theme/classes";
import { useAttributsChamp } from "./contexteChamp";

/**
 * The caller's props are spread after the attributes of the field's context and so win over them.
 * The arrow ignores the pointer, so that a click on it reaches the select below.
 */
export const ListeDeroulante = ({ className, children, ...reste }: ComponentProps<"select">) => (
  <span className={classes("relative block", className)}>
    <select
      {...useAttributsChamp(reste["aria-label"])}
      {...reste}
      className={classes(CLASSES_SAISIE, "appearance-none truncate pr-10")}
    >
      {children}
    </select>
    <ChevronDown className="pointer-events-none absolute top-1/2 right-3 size-4 -translate-y-1/2 text-encre-3" />
  </span>
);

interface ProprietesSaisieListe<T extends string>
  extends Omit<ComponentProps<"select">, "value" | "onChange"> {
  valeur: T;
  onChange: (valeur: T) => void;
}

/**
 * The cast to `T` checks nothing: the options passed as children must hold values of `T` only.
 */
export const SaisieListe = <T extends string>({ valeur, onChange, ...reste }: ProprietesSaisieListe<T>) => (
  <ListeDeroulante {...reste} value={valeur} onChange={({ target }) => onChange(target.value as T)} />
);
