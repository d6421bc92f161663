import type { Base } from "./bases";
import { CHANGEMENTS_LIBRES, ecrireBlocs, type Instantane, lireBlocs, repos } from "./blocs";
import { ordreCollection } from "./collections";
import type { DocumentBase } from "./documents/commun";
import { transmettreIndex } from "./indexer";
import { integrer } from "./integrer";
import { lireDocument } from "./lireDocument";

/** Documents that no list of the store shows. */
const AUTRES = "autres";
const VIDE: readonly DocumentBase[] = [];

const DELAI_BLOCS_MS = 60_000;
/** After a start that had to read everything. */
const DELAI_PREMIERS_BLOCS_MS = 5_000;

function ranger(documents: Iterable<DocumentBase>, listes = new Map<string, DocumentBase[]>()) {
  for (const document of documents) {
    const collection = lireDocument(document) ?? AUTRES;
    const liste = listes.get(collection);
    if (liste) liste.push(document);
    else listes.set(collection, [document]);
  }
  return listes;
}

async function lireTout(base: Base): Promise<Instantane> {
  // Read first: what is written during the read comes again with the next changes.
  const { update_seq } = await base.info();
  const { rows } = await base.allDocs<DocumentBase>({ include_docs: true });
  return { documents: [rows.flatMap(({ doc }) => doc ?? [])], sequence: Number(update_seq) };
}

/** What one database holds, in sorted lists, brought up to date from its change feed. */
export class ContenuBase {
  private readonly listes: Map<string, readonly DocumentBase[]>;
  private parId: Map<string, DocumentBase> | undefined;
  private minuterieBlocs: ReturnType<typeof setTimeout> | undefined;

  private constructor(
    readonly base: Base,
    instantane: Instantane,
    private sequenceBlocs: number | undefined,
  ) {
    this.sequence = instantane.sequence;
    const listes = new Map<string, DocumentBase[]>();
    for (const documents of instantane.documents) ranger(documents, listes);
    for (const [collection, liste] of listes) liste.sort(ordreCollection(collection));
    this.listes = listes;
    this.planifierBlocs();
    void repos().then(() => this.index());
  }

  /** The sequence of the database that the lists stand for. */
  sequence: number;

  static async lire(base: Base): Promise<ContenuBase> {
    const blocs = await lireBlocs(base).catch(() => undefined);
    return new ContenuBase(base, blocs ?? (await lireTout(base)), blocs?.sequenceBlocs);
  }

  /** All that the database holds, those that no list of the store shows too. */
  get documents(): readonly (readonly DocumentBase[])[] {
    return [...this.listes.values()];
  }

  liste(collection: string): readonly DocumentBase[] {
    return this.listes.get(collection) ?? VIDE;
  }

  private lecture: Promise<void> = Promise.resolve();

  /**
   * Takes in what changed since the last read; only the lists concerned are replaced. One read at a time: an older
   * answer must not come after a newer one.
   */
  avancer(): Promise<void> {
    const suivante = this.lecture.then(() => this.lireSuite());
    this.lecture = suivante.catch(() => {});
    return suivante;
  }

  private async lireSuite(): Promise<void> {
    const { results, last_seq } = await this.base.changes<DocumentBase>({
      since: this.sequence,
      include_docs: true,
    });
    if (results.length) this.accueillir(results);
    // Last: what is counted as taken in is never read again, at the next start neither.
    this.sequence = Number(last_seq);
    this.planifierBlocs();
  }

  private accueillir(changements: PouchDB.Core.ChangesResponseChange<DocumentBase>[]): void {
    const parId = this.index();
    const retires = new Set<DocumentBase>();
    const ajouts = new Set<DocumentBase>();
    for (const { id, doc, deleted } of changements) {
      const ancien = parId.get(id);
      const nouveau = deleted ? undefined : doc;
      if (ancien?._rev === nouveau?._rev) continue;
      if (ancien) {
        retires.add(ancien);
        parId.delete(id);
      }
      if (nouveau) {
        ajouts.add(nouveau);
        parId.set(id, nouveau);
      }
    }
    const retiresParListe = ranger(retires);
    const ajoutsParListe = ranger(ajouts);
    for (const collection of new Set([...retiresParListe.keys(), ...ajoutsParListe.keys()])) {
      const ancienne = this.liste(collection);
      const ordre = ordreCollection(collection);
      const [siensRetires, siensAjouts] = [retiresParListe.get(collection), ajoutsParListe.get(collection)];
      const nouvelle = integrer(ancienne, ordre, siensRetires, siensAjouts);
      transmettreIndex(ancienne, nouvelle, ordre, { retires: siensRetires, ajouts: siensAjouts });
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

  private planifierBlocs(): void {
    if (
      this.minuterieBlocs ||
      this.sequence - (this.sequenceBlocs ?? -CHANGEMENTS_LIBRES) < CHANGEMENTS_LIBRES
    )
      return;
    const refaire = this.sequenceBlocs === undefined;
    const ecrire = async () => {
      const instantane = () => ({ documents: this.documents, sequence: this.sequence });
      await ecrireBlocs(this.base, instantane, refaire).catch(() => {});
      this.sequenceBlocs = this.sequence;
      this.minuterieBlocs = undefined;
    };
    this.minuterieBlocs = setTimeout(ecrire, refaire ? DELAI_PREMIERS_BLOCS_MS : DELAI_BLOCS_MS);
  }
}
