import { useEffect, useState } from "react";
import type { Documents, TypeOperation } from "./documents/definitions";
import { indexer } from "./listes";
import { useListes } from "./useListes";
import { lireVersionsEcartees } from "./versionsEcartees";

/**
 * The documents that replication set aside for those of a list of the store; they count in no figure. One that arrives
 * where another is kept changes no list but the journal: `action` is its entry there.
 */
export function useVersionsEcartees<T extends TypeOperation>(
  type: T,
  liste: readonly Documents[T][],
  action: string,
): readonly Documents[T][] {
  const [ecartees, setEcartees] = useState<readonly Documents[T][]>([]);
  const actes = indexer(useListes().audits, "action").get(action)?.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: read again when one may have arrived
  useEffect(() => {
    let quitte = false;
    lireVersionsEcartees(type, liste).then(
      (lues) => quitte || setEcartees(lues),
      () => {},
    );
    return () => {
      quitte = true;
    };
  }, [type, liste, actes]);
  return ecartees;
}
