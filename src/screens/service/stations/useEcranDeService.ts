import { useEffect } from "react";
import { garderSession } from "@/core/device/verrouillageInactivite";

/**
 * A screen that shows tickets neither goes dark nor hides them behind the lock: they come while hands are in the dough.
 * `libre`: whoever is on duty there acts on them at any time; the session of anybody else closes at the first touch after
 * a quiet while.
 */
export function useEcranDeService(montre: boolean, libre: boolean): void {
  useEffect(() => {
    if (!montre) return;
    const lever = garderSession(libre ? { retenir: true } : { montrer: true });
    let fini = false;
    let eveil: WakeLockSentinel | undefined;
    const tenirEveille = async () => {
      if (document.visibilityState !== "visible") return;
      try {
        // Missing over plain HTTP, and refused on a low battery: the tablet's own delay then counts.
        eveil = await navigator.wakeLock?.request("screen");
        if (fini) await eveil?.release();
      } catch {
        // See above.
      }
    };
    void tenirEveille();
    document.addEventListener("visibilitychange", tenirEveille);
    return () => {
      fini = true;
      lever();
      document.removeEventListener("visibilitychange", tenirEveille);
      eveil?.release().catch(() => {});
    };
  }, [montre, libre]);
}
