import { useState } from "react";
import { ecrireCle, lireCle } from "@/core/device/stockage";

const CLE = "mavek.lavage.part";
const PART_USUELLE = 30;

/** Percent of each wash that goes to who did it, on this device. */
export const partLaveur = (): number => Number(lireCle(CLE)) || PART_USUELLE;

export function usePartLaveur() {
  const [part, setPart] = useState(partLaveur);
  const changer = (valeur: number | undefined) => {
    if (!valeur) return;
    ecrireCle(CLE, String(valeur));
    setPart(valeur);
  };
  return [part, changer] as const;
}
