import { type Base, baseCatalogue } from "../bases";
import { estConflit } from "../ecrireDocument";
import { estRetabli, parLots, rapatrier } from "./rapatrier";
import { lireNote } from "./reperes";

/** Living revisions of one document on this device, those put back by an earlier check left out. */
const revisionsRecues = ({ _rev, _conflicts = [] }: { _rev: string; _conflicts?: string[] }) =>
  [_rev, ..._conflicts].filter((rev) => !estRetabli(rev));

/**
 * Undoes what a local server has put into the catalogue, or taken out of it, and the central server doesn't know: a
 * price of 1 franc would otherwise stay for good, since its revision may be higher than any to come.
 */
export async function verifierCatalogue(centrale: Base): Promise<void> {
  let note = await lireNote<{ _id: string; _rev?: string; sequence: number | string }>(baseCatalogue, {
    _id: "_local/verification",
    sequence: 0,
  });
  const { results } = await baseCatalogue.changes({ since: note.sequence });
  for (const lot of parLots(results)) {
    const ids = lot.map(({ id }) => id);
    const { rows } = await baseCatalogue.allDocs({ keys: ids, include_docs: true, conflicts: true });
    const revisions = rows.flatMap((row) =>
      "doc" in row && row.doc ? [[row.doc._id, revisionsRecues(row.doc)] as const] : [],
    );
    const inconnues = revisions.length ? await centrale.revsDiff(Object.fromEntries(revisions)) : {};
    await baseCatalogue.bulkDocs(
      Object.entries(inconnues).flatMap(([_id, { missing = [] }]) =>
        missing.map((_rev) => ({ _id, _rev, _deleted: true })),
      ),
    );
    await rapatrier(baseCatalogue, centrale, ids);
    note = { ...note, sequence: lot.at(-1)?.seq ?? note.sequence };
    const ecrite = await baseCatalogue.put(note).catch((erreur) => {
      if (!estConflit(erreur)) throw erreur;
    });
    // Another window is at it.
    if (!ecrite) return;
    note._rev = ecrite.rev;
  }
}
