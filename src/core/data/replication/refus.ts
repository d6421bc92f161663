import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import type { Base } from "../bases";
import { lireNote, lireRepereEnvoi } from "./reperes";

/** Ids that the server refused, with its reason. Kept in the database they belong to. */
type Refuses = Record<string, string>;

const ID_REFUS = "_local/refuses";

interface NoteRefus {
  _id: string;
  _rev?: string;
  refuses: Refuses;
}

const lireRefus = (base: Base): Promise<NoteRefus> =>
  lireNote<NoteRefus>(base, { _id: ID_REFUS, refuses: {} });

async function noterRefus(base: Base, changer: (refuses: Refuses) => void): Promise<void> {
  const note = await lireRefus(base);
  const avant = JSON.stringify(note.refuses);
  changer(note.refuses);
  if (JSON.stringify(note.refuses) !== avant) await base.put(note);
}

interface Reponse {
  id?: string;
  error?: unknown;
  reason?: string;
  message?: string;
}

/**
 * The remote database as the push sees it: a document refused alone is noted here before the push goes on, because
 * its checkpoint then passes over the document for good.
 */
export function avecRefusNotes(distante: Base, locale: Base, surRefus: () => void): Base {
  const ecrire = distante.bulkDocs.bind(distante) as (...args: unknown[]) => Promise<Reponse[]>;
  const bulkDocs = async (...args: unknown[]) => {
    const refus = (await ecrire(...args)).filter(({ id, error }) => id && error);
    if (refus.length) {
      await noterRefus(locale, (refuses) => {
        const connues = new Set(Object.values(refuses));
        for (const { id = "", reason, message } of refus) {
          const raison = reason || message || "";
          refuses[id] = raison;
          if (raison && !connues.has(raison)) notifier(traduire(raison), { ton: "erreur" });
          connues.add(raison);
        }
      });
      surRefus();
    }
    return [];
  };
  const get = (id: string) => lireRepereEnvoi(distante, locale, id);
  return Object.assign(Object.create(distante), { bulkDocs, get });
}

/** Offers the refused documents again. Returns whether some are still refused. */
export async function reoffrirRefuses(locale: Base, distante: Base): Promise<boolean> {
  const ids = Object.keys((await lireRefus(locale)).refuses);
  if (!ids.length) return false;
  const { results } = await locale.bulkGet({
    docs: ids.map((id) => ({ id })),
    revs: true,
    attachments: true,
  });
  const documents = results.flatMap(({ docs }) => docs.flatMap((doc) => ("ok" in doc ? doc.ok : [])));
  const reponses = (await distante.bulkDocs(documents as never[], { new_edits: false })) as Reponse[];
  const encore = new Set(reponses.filter(({ error }) => error).map(({ id }) => id));
  await noterRefus(locale, (refuses) => {
    for (const id of ids) if (!encore.has(id)) delete refuses[id];
  });
  return encore.size > 0;
}
