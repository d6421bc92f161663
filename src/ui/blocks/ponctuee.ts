import type { ReactNode } from "react";
import { ponctuationInsecable } from "@/core/settings/formats";

/** A text whose punctuation never begins a line; anything else as it is. */
export const ponctuee = (texte: ReactNode): ReactNode =>
  typeof texte === "string" ? ponctuationInsecable(texte) : texte;
