import { createContext, use } from "react";

interface AttributsChamp {
  "aria-labelledby"?: string;
  "aria-invalid"?: true;
  "aria-describedby"?: string;
}

/** What a labelled field tells the control inside it: the ids of its caption, help and error, and whether it is refused. */
export const ContexteChamp = createContext<AttributsChamp>({});

/** For the control itself; a name of its own, `libelle`, wins over the caption. */
export function useAttributsChamp(libelle?: string): AttributsChamp {
  const attributs = use(ContexteChamp);
  return libelle ? { ...attributs, "aria-labelledby": undefined } : attributs;
}
