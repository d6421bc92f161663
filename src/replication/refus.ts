import type { Base } from "@/core/data/bases";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { lireNote } from "./reperes";

/** A document that the server doesn't take, with the reason to tell; without one, it merely failed so far. */
export interface Refus {
  id: string;
  raison: string;
}

interface NoteRefus {
  _id: string;
  _rev?: string;
  /** Reasons by document. */
  refuses: Record<string, string>;
}

/** Kept in the database they belong to. */
const lireNoteRefus = (base: Base): Promise<NoteRefus> =>
  lireNote<NoteRefus>(base, { _id: "_local/refuses", refuses: {} });

export const lireRefus = async (base: Base): Promise<Record<string, string>> =>
  (await lireNoteRefus(base)).refuses;

/** Puts refusals in the place of earlier ones. Each reason is told once, however many documents it concerns. */
export async function remplacerRefus(
  base: Base,
  anciens: readonly string[],
  refus: readonly Refus[],
): Promise<void> {
  if (!anciens.length && !refus.length) return;
  const note = await lireNoteRefus(base);
  const connues = new Set(Object.values(note.refuses));
  for (const id of anciens) delete note.refuses[id];
  for (const { id, raison } of refus) note.refuses[id] = raison;
  await base.put(note);
  for (const raison of new Set(refus.map((refuse) => refuse.raison)))
    if (raison && !connues.has(raison)) notifier(traduire(raison), { ton: "erreur" });
}
