import { useEffect } from "react";

/** The screen doesn't go dark while somebody waits for it: a phone that sleeps stops what it is doing. */
export function useEcranAllume(actif: boolean): void {
  useEffect(() => {
    if (!actif) return;
    let fini = false;
    let eveil: WakeLockSentinel | undefined;
    const tenirEveille = async () => {
      if (document.visibilityState !== "visible") return;
      try {
        // Missing over plain HTTP, and refused on a low battery: the device's own delay then counts.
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
      document.removeEventListener("visibilitychange", tenirEveille);
      eveil?.release().catch(() => {});
    };
  }, [actif]);
}
