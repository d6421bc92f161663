/** For tests that write thousands of sales: the databases of a device as plain maps, where one takes a few milliseconds. */

interface Doc {
  _id: string;
  _rev?: string;
  _deleted?: boolean;
}

interface Choix {
  keys?: string[];
  startkey?: string;
  endkey?: string;
  limit?: number;
  include_docs?: boolean;
  since?: number;
}

/**
 * Keeps callers and the store from sharing objects; as in JSON, undefined fields disappear.
 */
const copier = <T>(valeur: T): T => JSON.parse(JSON.stringify(valeur)) as T;
const refus = (status: number, name: string, id: string) =>
  Object.assign(new Error(name), { status, name, error: true, id });

class Base {
  private docs = new Map<string, Doc>();
  /**
   * Ids in the order of writing, repeated at each write: its length is the current sequence.
   */
  private fil: string[] = [];
  constructor(readonly name: string) {}

  private ecrire(recu: Doc) {
    const doc = copier(recu);
    const connu = this.docs.get(doc._id);
    // A live document needs its current revision; a deleted one can be written again without any.
    if (connu && !connu._deleted && connu._rev !== doc._rev) return refus(409, "conflict", doc._id);
    // The count goes on from the stored revision, even a deleted one: "2-m" becomes "3-m", and a
    // new document gets "1-m".
    doc._rev = `${Number((connu?._rev ?? "0").split("-")[0]) + 1}-m`;
    this.docs.set(doc._id, doc);
    this.fil.push(doc._id);
    return { ok: true, id: doc._id, rev: doc._rev };
  }
  async put(doc: Doc) {
    const reponse = this.ecrire(doc);
    if ("error" in reponse) throw reponse;
    return reponse;
  }
  async bulkDocs(docs: Doc[]) {
    // A conflict takes its place in the list without stopping the other writes, whereas put throws
    // it.
    return docs.map((doc) => this.ecrire(doc));
  }
  async get(id: string) {
    const doc = this.docs.get(id);
    if (!doc || doc._deleted) throw refus(404, "missing", id);
    return copier(doc);
  }
  async allDocs({ keys, startkey = "", endkey = "\uffff", limit, include_docs }: Choix = {}) {
    const rangee = (id: string) => {
      const doc = this.docs.get(id);
      if (!doc) return { key: id, error: "not_found" };
      // Deleted documents only appear when asked for through keys, with a null doc; the range
      // leaves them out.
      const value = { rev: doc._rev, ...(doc._deleted && { deleted: true }) };
      return { id, key: id, value, ...(include_docs && { doc: doc._deleted ? null : copier(doc) }) };
    };
    const tenus = [...this.docs.values()].filter(
      ({ _id, _deleted }) => !_deleted && _id >= startkey && _id <= endkey,
    );
    return { rows: (keys ?? tenus.map(({ _id }) => _id).sort()).slice(0, limit).map(rangee) };
  }
  async changes({ since = 0, include_docs }: Choix = {}) {
    // Keeps the last write of each id, in order: from a, b, a, reversing and removing repeats
    // gives a, b, and reversing again gives b, a.
    const ids = [...new Set(this.fil.slice(since).reverse())].reverse();
    const results = ids.map((id) => {
      const doc = this.docs.get(id) as Doc;
      return {
        id,
        changes: [{ rev: doc._rev }],
        deleted: doc._deleted,
        ...(include_docs && { doc: copier(doc) }),
      };
    });
    return { results, last_seq: this.fil.length };
  }
  async info() {
    return { update_seq: this.fil.length };
  }
  /** Another one that begins with the same documents. */
  double(): Base {
    const autre = new Base(this.name);
    // Copying the map is enough: a write replaces a stored document and never alters it, so both
    // databases can share them.
    autre.docs = new Map(this.docs);
    autre.fil = [...this.fil];
    return autre;
  }
}

export let baseCatalogue = new Base("catalogue");
export let baseOperations = new Base("operations");

export type Depart = readonly [catalogue: Base, operations: Base];

/** What they hold now, to begin with it again. */
export const noterBases = (): Depart => [baseCatalogue.double(), baseOperations.double()];

/** Empty ones, or copies of those that were noted. */
export function ouvrirBases(depart: Depart = [new Base("catalogue"), new Base("operations")]): void {
  // Copies are opened, not the noted bases themselves, so that one starting point can serve
  // several times.
  [baseCatalogue, baseOperations] = [depart[0].double(), depart[1].double()];
}
