import { useEffect, useState } from "react";
import type { Documents, TypeOperation } from "./documents/definitions";
import { lireVersionsEcartees } from "./versionsEcartees";

/** The documents that replication set aside for those of a list of the store; they count in no figure. */
export function useVersionsEcartees<T extends TypeOperation>(
  type: T,
  liste: readonly unknown[],
): readonly Documents[T][] {
  const [ecartees, setEcartees] = useState<readonly Documents[T][]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a document that arrives may set another one aside
  useEffect(() => {
    let quitte = false;
    lireVersionsEcartees(type).then(
      (lues) => quitte || setEcartees(lues),
      () => {},
    );
    return () => {
      quitte = true;
    };
  }, [type, liste]);
  return ecartees;
}
