import { useEffect, useRef } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";

/** Calls `annoncer` with the elements that appear; those of the first time are known already. */
export function useNouveautes<T>(
  elements: readonly T[],
  cle: (element: T) => string,
  annoncer: (nouveaux: T[]) => void,
  /** One that left and comes back is not new. */
  memoireEntiere = false,
): void {
  const pret = useStore(donneesLocales, (donnees) => donnees.pret);
  const connus = useRef<ReadonlySet<string>>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the list is what is waited for
  useEffect(() => {
    if (!pret) return;
    const avant = connus.current;
    connus.current = new Set([...(memoireEntiere ? (avant ?? []) : []), ...elements.map(cle)]);
    const nouveaux = avant ? elements.filter((element) => !avant.has(cle(element))) : [];
    if (nouveaux.length) annoncer(nouveaux);
  }, [elements, pret]);
}
