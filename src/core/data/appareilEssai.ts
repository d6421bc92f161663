/** For tests: devices with real databases, in memory. Import `navigateurEssai` before anything else. */
import { afterEach, beforeEach, vi } from "vitest";
import { type Base, baseOperations, detruireBases, ouvrirBases } from "./bases";

/** Each test finds a device that holds nothing. */
export function appareilNeuf(): void {
  beforeEach(() => {
    localStorage.clear();
    ouvrirBases();
  });
  afterEach(async () => {
    vi.restoreAllMocks();
    await detruireBases();
  });
}

/** Each sector of the demonstration has databases of its own: with them, one run plays two devices. */
const APPAREILS = { terrasse: "loisirs", caisse: "restauration" } as const;

export function ouvrirAppareil(appareil: keyof typeof APPAREILS): Base {
  localStorage.setItem("mavek_demo_secteur", APPAREILS[appareil]);
  ouvrirBases();
  return baseOperations;
}

/** Both devices bring each other what they wrote apart. */
export async function repliquerAppareils(): Promise<void> {
  const [terrasse, caisse] = [ouvrirAppareil("terrasse"), ouvrirAppareil("caisse")];
  await caisse.replicate.to(terrasse);
  await terrasse.replicate.to(caisse);
}

/** Leaves nothing of what both devices wrote. */
export async function viderAppareils(): Promise<void> {
  vi.restoreAllMocks();
  for (const appareil of ["terrasse", "caisse"] as const) {
    ouvrirAppareil(appareil);
    await detruireBases();
  }
}
