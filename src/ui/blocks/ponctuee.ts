import type { ReactNode } from "react";
import { sansCoupure } from "@/core/settings/formats";

/** A text whose amounts stay whole and whose punctuation never begins a line; anything else as it is. */
export const ponctuee = (texte: ReactNode): ReactNode =>
  typeof texte === "string" ? sansCoupure(texte) : texte;
