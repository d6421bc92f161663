import { type Base, baseCatalogue } from "@/core/data/bases";
import { estConflit } from "@/core/data/ecrireDocument";
import { nouveauSel } from "@/core/device/codePin";
import { estRetabli, MARQUE_RETABLI, parLots, rapatrier, retabli } from "./rapatrier";
import { lireNote } from "./reperes";

interface Note {
  _id: string;
  _rev?: string;
  sequence: number | string;
  /** Begins the revisions that the check makes. A secret of this device: nobody else can have theirs passed over. */
  marque: string;
}

/** Ends a branch of revisions. */
function couper(_id: string, rev: string, marque: string) {
  const [rang, empreinte = ""] = rev.split("-");
  const _revisions = { start: Number(rang), ids: [empreinte] };
  return { _id, _deleted: true, ...retabli({ _revisions }, marque) };
}

/**
 * Undoes what a local server has put into the catalogue, or taken out of it, and the central server doesn't know: a
 * price of 1 franc would otherwise stay for good, since its revision may be higher than any to come.
 */
export async function verifierCatalogue(centrale: Base): Promise<void> {
  const vide = {
    _id: "_local/verification",
    sequence: 0,
    marque: MARQUE_RETABLI + nouveauSel().slice(0, 16),
  };
  let note = await lireNote<Note>(baseCatalogue, vide);
  const { marque } = note;
  const { results } = await baseCatalogue.changes({ since: note.sequence, style: "all_docs" });
  for (const lot of parLots(results)) {
    const ids = lot.map(({ id }) => id);
    const revisions = lot.map(({ id, changes }) => [
      id,
      changes.map(({ rev }) => rev).filter((rev) => !estRetabli(rev, marque)),
    ]);
    const inconnues = await centrale.revsDiff(Object.fromEntries(revisions));
    const coupees = Object.entries(inconnues).flatMap(([id, { missing = [] }]) =>
      missing.map((rev) => couper(id, rev, marque)),
    );
    if (coupees.length) await baseCatalogue.bulkDocs(coupees, { new_edits: false });
    await rapatrier(baseCatalogue, centrale, ids, marque);
    note = { ...note, sequence: lot.at(-1)?.seq ?? note.sequence };
    const ecrite = await baseCatalogue.put(note).catch((erreur) => {
      if (!estConflit(erreur)) throw erreur;
    });
    // Another window is at it.
    if (!ecrite) return;
    note._rev = ecrite.rev;
  }
}
