import { useEffect } from "react";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { useEcranAllume } from "@/ui/blocks/useEcranAllume";

/**
 * A screen that shows tickets neither goes dark nor hides them behind the lock: they come while hands are in the dough.
 * `libre`: whoever is on duty there acts on them at any time; the session of anybody else closes at the first touch after
 * a quiet while.
 */
export function useEcranDeService(montre: boolean, libre: boolean): void {
  useEcranAllume(montre);
  useEffect(
    () => (montre ? garderSession(libre ? { retenir: true } : { montrer: true }) : undefined),
    [montre, libre],
  );
}
