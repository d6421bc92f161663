/** For tests: devices with real databases, in memory. Import `navigateurEssai` before anything else. */

import { afterEach, beforeEach, vi } from "vitest";
import { type Base, baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "./bases";

/** Each test finds a device that holds nothing but these categories. */
export function appareilNeuf(...categories: string[]): void {
  beforeEach(async () => {
    localStorage.clear();
    ouvrirBases();
    const commun = { type: "categorie", station: "bar", ordre: 0, creeLe: new Date().toISOString() };
    await baseCatalogue.bulkDocs(categories.map((_id) => ({ ...commun, _id, nom: _id })));
  });
  afterEach(async () => {
    vi.restoreAllMocks();
    await detruireBases();
  });
}

/** Each sector of the demonstration has databases of its own: with them, one run plays several devices. */
const APPAREILS = { terrasse: "loisirs", caisse: "restauration", depot: "commerce" } as const;
export type AppareilEssai = keyof typeof APPAREILS;

export function ouvrirAppareil(appareil: AppareilEssai): Base {
  localStorage.setItem("mavek_demo_secteur", APPAREILS[appareil]);
  localStorage.setItem("mavek_appareil", appareil);
  ouvrirBases();
  return baseOperations;
}

/** The devices bring each other what they wrote apart. The last one stays open. */
export async function repliquerAppareils(
  appareils: readonly AppareilEssai[] = ["terrasse", "caisse"],
): Promise<void> {
  const bases = appareils.map(ouvrirAppareil);
  const derniere = bases.pop();
  // What a device forgets, it forgets alone.
  const filter = ({ _id, _deleted }: { _id: string; _deleted?: boolean }) =>
    !_deleted || _id.startsWith("rupture:");
  for (const base of bases) await derniere?.replicate.from(base, { filter });
  for (const base of bases) await derniere?.replicate.to(base, { filter });
}

/** Leaves nothing of what the devices wrote. */
export async function viderAppareils(): Promise<void> {
  vi.restoreAllMocks();
  for (const appareil of Object.keys(APPAREILS) as AppareilEssai[]) {
    ouvrirAppareil(appareil);
    await detruireBases();
  }
}
