import type { Base } from "../bases";
import type { FenetreConservation } from "../documents/gardes";
import { lireNote } from "./reperes";

/** The dated part of a window; `null` stands for everything. */
export type Etendue = Pick<FenetreConservation, "historique" | "stock" | "z"> | null;

export const etendueDe = (fenetre: FenetreConservation | undefined): Etendue =>
  fenetre
    ? { historique: fenetre.historique, stock: fenetre.stock, ...(fenetre.z && { z: fenetre.z }) }
    : null;

/** Whether everything that the new extent asks for was already asked for by the old one. */
export function couvre(ancienne: Etendue, nouvelle: Etendue): boolean {
  if (!ancienne) return true;
  if (!nouvelle) return false;
  const depuisZ = (etendue: NonNullable<Etendue>) => etendue.z ?? etendue.historique;
  return (
    ancienne.historique <= nouvelle.historique &&
    ancienne.stock <= nouvelle.stock &&
    depuisZ(ancienne) <= depuisZ(nouvelle)
  );
}

/** What this device has asked for and deleted so far, kept in the database concerned. */
export interface Conservation {
  _id: string;
  _rev?: string;
  /** Extent of the live pull. It stays the same while it covers the window: another one reads the whole feed again. */
  tiree?: Etendue;
  /** Extent of the last purge: what a wider window asks for is hidden by the purge's deletions. */
  purgee?: Etendue;
}

const ID_CONSERVATION = "_local/conservation";

export const lireConservation = (base: Base): Promise<Conservation> =>
  lireNote<Conservation>(base, { _id: ID_CONSERVATION });

export async function noterConservation(
  base: Base,
  changement: Pick<Conservation, "tiree" | "purgee">,
): Promise<void> {
  await base.put({ ...(await lireConservation(base)), ...changement });
}
