import type { Base } from "@/core/data/bases";
import type { FenetreConservation } from "@/core/data/documents/gardes";
import type { Sequence } from "./fil";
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

/** Of what outlives the days of history by its kind, what devices didn't always keep. The live pull needn't ask for it. */
export type Durables = Pick<FenetreConservation, "comptes" | "achats">;

export const durablesDe = ({ historique, comptes, achats }: FenetreConservation): Durables => ({
  ...(comptes && comptes < historique && { comptes }),
  ...(achats && { achats }),
});

/** A past that is on its way. */
export interface Rattrapage {
  /** The remote that it is read from. */
  source: string;
  /** Where its feed ended at the beginning. */
  origine: Sequence;
  /** All that happened from here on came first. */
  recents: string;
  etape: number;
  /** How far that step has read the feed. */
  lu: Sequence;
  /** What this device was to keep when it last went on. */
  voulue?: Etendue;
}

/** What this device holds, kept in the database concerned. */
export interface Conservation {
  _id: string;
  _rev?: string;
  /** Extent of the live pull. It stays the same while it covers the window: another one has a feed to find its place in. */
  tiree?: Etendue;
  /** Extent of which everything is here; nothing before the first past is complete. */
  connue?: Etendue;
  durables?: Durables;
  rattrapage?: Rattrapage;
  /** Extent of the last purge, as older versions noted it. It took parts of joined bills: what is left is looked over once. */
  purgee?: Etendue;
}

/** Whether it is here: for its own sake, or because the days that it belongs to never left. */
export function detient(
  { connue, durables = {} }: Partial<Conservation>,
  { comptes, achats }: Durables,
): boolean {
  if (connue === null) return true;
  const depuis = [durables.comptes, connue?.historique];
  return (!comptes || depuis.some((debut) => !!debut && debut <= comptes)) && (!achats || !!durables.achats);
}

const ID_CONSERVATION = "_local/conservation";

export async function lireConservation(base: Base): Promise<Conservation> {
  const { purgee, ...note } = await lireNote<Conservation>(base, { _id: ID_CONSERVATION });
  if (note.connue !== undefined || note.rattrapage || purgee !== undefined) return note;
  return { ...note, connue: note.tiree };
}

export async function noterConservation(
  base: Base,
  changement: Partial<Pick<Conservation, "tiree" | "connue" | "durables" | "rattrapage">>,
): Promise<void> {
  await base.put({ ...(await lireConservation(base)), ...changement });
}
