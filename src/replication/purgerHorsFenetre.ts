import { type Base, baseOperations } from "@/core/data/bases";
import { repos } from "@/core/data/blocs";
import type { DocumentBase } from "@/core/data/documents/commun";
import { DEFINITIONS, OUVRANTS } from "@/core/data/documents/definitions";
import type { FenetreConservation } from "@/core/data/documents/gardes";
import { charger, documentsOperations } from "@/core/data/magasin";
import { dansFenetre } from "./dansFenetre";
import { estRetabli, parLots } from "./rapatrier";

const DOCUMENTS_PAR_TRANCHE = 1_000;

/** Of a type that only a later version of the application knows, nobody can tell here how long it has to stay. */
const estConnu = ({ type }: DocumentBase): boolean => Object.hasOwn(DEFINITIONS, type);

/**
 * What leaves the window, also of what can't be read, from what the store has read and in idle moments: reading the whole
 * database again would hold up a phone for seconds. What others end comes apart: it leaves first, wherever a purge is cut.
 */
async function documentsAnciens(
  fenetre: FenetreConservation,
): Promise<[ouvrants: string[], suites: string[]]> {
  const ouvrants: string[] = [];
  const suites: string[] = [];
  for (const documents of documentsOperations())
    for (const tranche of parLots(documents, DOCUMENTS_PAR_TRANCHE)) {
      await repos();
      for (const document of tranche)
        if (estConnu(document) && !dansFenetre(document, fenetre))
          (OUVRANTS.has(document.type) ? ouvrants : suites).push(document._id);
    }
  return [ouvrants, suites];
}

interface DocumentLocal {
  _id: string;
  _rev: string;
  _conflicts?: string[];
}

/** Deletes from the device the documents outside the window whose every revision the remote holds. */
export async function purgerHorsFenetre(fenetre: FenetreConservation, distante: Base): Promise<number> {
  await charger();
  const anciens = await documentsAnciens(fenetre);
  /** What stays, since the remote lacks it, keeps all that names it. */
  const restes = new Set<unknown>();
  let supprimes = 0;
  for (const ids of anciens.flatMap((siens) => [...parLots(siens)])) {
    const { rows } = await baseOperations.allDocs({ keys: ids, include_docs: true, conflicts: true });
    const documents = rows
      .flatMap((row) => ("doc" in row && row.doc ? (row.doc as DocumentLocal) : []))
      .filter((document) => !restes.size || !Object.values(document).some((valeur) => restes.has(valeur)));
    const presents = new Set(await detenusPar(distante, documents));
    for (const document of documents) if (!presents.has(document)) restes.add(document._id);
    const suppressions = [...presents].flatMap(({ _id, _rev, _conflicts = [] }) =>
      [_rev, ..._conflicts].map((rev) => ({ _id, _rev: rev, _deleted: true })),
    );
    await baseOperations.bulkDocs(suppressions);
    await compacter([...presents].map(({ _id }) => _id));
    supprimes += presents.size;
  }
  return supprimes;
}

/** Frees the deleted contents; compacting the whole database at once would hold up the till. */
async function compacter(ids: readonly string[]): Promise<void> {
  const base = baseOperations as unknown as {
    compactDocument(id: string, hauteur: number): Promise<unknown>;
  };
  await Promise.all(ids.map((id) => base.compactDocument(id, 0)));
}

async function detenusPar(distante: Base, documents: readonly DocumentLocal[]): Promise<DocumentLocal[]> {
  if (!documents.length) return [];
  const { rows } = await distante.allDocs({ keys: documents.map(({ _id }) => _id) });
  const vivants = new Set(
    rows.flatMap((row) => ("error" in row || ("value" in row && row.value.deleted) ? [] : row.id)),
  );
  const tenus = documents.filter(({ _id }) => vivants.has(_id));
  // Two devices may have put the same id: the remote must hold what this one wrote, not only the other's.
  const revisions = Object.fromEntries(
    tenus.map(({ _id, _rev, _conflicts = [] }) => [
      _id,
      [_rev, ..._conflicts].filter((rev) => !estRetabli(rev)),
    ]),
  );
  const manquantes = await distante.revsDiff(revisions);
  return tenus.filter(({ _id }) => !(_id in manquantes));
}
