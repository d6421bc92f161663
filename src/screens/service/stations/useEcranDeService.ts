import { useEffect } from "react";
import { garderSession } from "@/core/device/verrouillageInactivite";

/**
 * While somebody is on duty their screen neither goes dark nor locks: tickets come while their hands are in the dough,
 * and a locked tablet would neither show nor sound them.
 */
export function useEcranDeService(enService: boolean): void {
  useEffect(() => {
    if (!enService) return;
    const lever = garderSession({ retenir: true });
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
  }, [enService]);
}
