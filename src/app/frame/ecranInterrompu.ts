import { lireJson } from "@/core/device/stockage";

const CLE = "mavek_ecran_interrompu";

/** For whoever has to sign in again: their screen, which no other person is led to. */
export function retenirEcran(parId: string): void {
  try {
    sessionStorage.setItem(CLE, JSON.stringify({ parId, chemin: location.hash.slice(1) }));
  } catch {
    // They begin at their first screen.
  }
}

/** Asked by each sign-in: the next one no longer finds it. */
export function ecranInterrompu(parId: string): string | undefined {
  try {
    const retenu = lireJson(sessionStorage.getItem(CLE)) as { parId: string; chemin: string } | undefined;
    sessionStorage.removeItem(CLE);
    return retenu?.parId === parId ? retenu.chemin : undefined;
  } catch {
    return undefined;
  }
}
