import { createContext, use } from "react";

interface AttributsChamp {
  "aria-invalid"?: true;
  "aria-describedby"?: string;
}

/** What a labelled field tells the control inside it: whether it is refused, and the ids of its help and its error. */
export const ContexteChamp = createContext<AttributsChamp>({});

export const useAttributsChamp = () => use(ContexteChamp);
