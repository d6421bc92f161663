/*
 * Keeps a list of ids in a store that is filled from device storage at load and written back after
 * each addition.
 */
import { createStore } from "zustand/vanilla";
import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";

const CLE = "mavek_refus_ignores";
const MAXIMUM = 100;

function lire(): string[] {
  const lus = lireJson(lireCle(CLE));
  return Array.isArray(lus) ? lus.filter((id) => typeof id === "string") : [];
}

/** Sends refused by the till that staff put aside on this device. */
export const refusIgnores = createStore<{ ids: readonly string[] }>()(() => ({ ids: lire() }));

export function ignorerRefus(envoiId: string): void {
  // Taking the id out first moves a repeat to the end, so the cut drops the oldest.
  const ids = [...refusIgnores.getState().ids.filter((id) => id !== envoiId), envoiId].slice(-MAXIMUM);
  refusIgnores.setState({ ids });
  ecrireCle(CLE, JSON.stringify(ids));
}
