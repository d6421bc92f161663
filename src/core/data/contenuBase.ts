import type { Base } from "./bases";
import { COLLECTION_PAR_TYPE, ordreCollection } from "./collections";
import type { DocumentBase } from "./documents/commun";
import { integrer } from "./integrer";

/** Documents that no list of the store shows: unknown types, design documents. */
const AUTRES = "autres";

export const collectionDe = ({ type }: DocumentBase): string =>
  Object.hasOwn(COLLECTION_PAR_TYPE, type ?? "")
    ? COLLECTION_PAR_TYPE[type as keyof typeof COLLECTION_PAR_TYPE]
    : AUTRES;

const VIDE: readonly DocumentBase[] = [];

/** What one database holds, in sorted lists, brought up to date from its change feed. */
export class ContenuBase {
  private parId: Map<string, DocumentBase> | undefined;

  private constructor(
    readonly base: Base,
    private sequence: string | number,
    private readonly listes: Map<string, readonly DocumentBase[]>,
  ) {}

  static async lire(base: Base): Promise<ContenuBase> {
    // Read first: what is written during the read comes again with the next changes.
    const { update_seq } = await base.info();
    const { rows } = await base.allDocs<DocumentBase>({ include_docs: true });
    const listes = new Map<string, DocumentBase[]>();
    for (const { doc } of rows) {
      if (!doc) continue;
      const collection = collectionDe(doc);
      const liste = listes.get(collection);
      if (liste) liste.push(doc);
      else listes.set(collection, [doc]);
    }
    for (const [collection, liste] of listes) liste.sort(ordreCollection(collection));
    return new ContenuBase(base, update_seq, listes);
  }

  liste(collection: string): readonly DocumentBase[] {
    return this.listes.get(collection) ?? VIDE;
  }

  /** The sequence that the lists stand for. */
  get depuis(): string | number {
    return this.sequence;
  }

  /** Takes in what changed since the last read; only the lists concerned are replaced. */
  async avancer(): Promise<void> {
    const { results, last_seq } = await this.base.changes<DocumentBase>({
      since: this.sequence,
      include_docs: true,
    });
    this.sequence = last_seq;
    if (results.length === 0) return;

    const parId = this.index();
    const retires = new Map<string, Set<DocumentBase>>();
    const ajouts = new Map<string, Set<DocumentBase>>();
    const noter = (ensembles: Map<string, Set<DocumentBase>>, document: DocumentBase) => {
      const collection = collectionDe(document);
      const ensemble = ensembles.get(collection);
      if (ensemble) ensemble.add(document);
      else ensembles.set(collection, new Set([document]));
    };
    for (const { id, doc, deleted } of results) {
      const ancien = parId.get(id);
      if (ancien && !deleted && ancien._rev === doc?._rev) continue;
      if (ancien) {
        noter(retires, ancien);
        parId.delete(id);
      }
      if (doc && !deleted) {
        noter(ajouts, doc);
        parId.set(id, doc);
      }
    }
    for (const collection of new Set([...retires.keys(), ...ajouts.keys()])) {
      const nouvelle = integrer(
        this.liste(collection),
        ordreCollection(collection),
        retires.get(collection),
        ajouts.get(collection),
      );
      this.listes.set(collection, nouvelle);
    }
  }

  private index(): Map<string, DocumentBase> {
    if (!this.parId) {
      this.parId = new Map();
      for (const liste of this.listes.values())
        for (const document of liste) this.parId.set(document._id, document);
    }
    return this.parId;
  }
}
