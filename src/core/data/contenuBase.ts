import type { Base } from "./bases";
import { CHANGEMENTS_LIBRES, ecrireBlocs, type Instantane, lireBlocs } from "./blocs";
import { cadencer, morceaux } from "./cadence";
import { ordreCollection } from "./collections";
import { type DocumentBase, typeId } from "./documents/commun";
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

/** Every document in its sorted list, while whoever signs in types their code. */
async function rangerTout(documents: Instantane["documents"]) {
  const listes = new Map<string, DocumentBase[]>();
  const pause = cadencer();
  for (const ensemble of documents)
    for (const morceau of morceaux(ensemble)) {
      ranger(morceau, listes);
      await pause();
    }
  for (const [collection, liste] of listes) {
    liste.sort(ordreCollection(collection));
    await pause();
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
  private minuterieBlocs: ReturnType<typeof setTimeout> | undefined;
  private readonly parId: Promise<Map<string, DocumentBase>>;

  private constructor(
    readonly base: Base,
    private readonly listes: Map<string, readonly DocumentBase[]>,
    /** The sequence of the database that the lists stand for. */
    public sequence: number,
    private sequenceBlocs: number | undefined,
  ) {
    this.planifierBlocs();
    this.parId = this.indexer();
  }

  static async lire(base: Base): Promise<ContenuBase> {
    const blocs = await lireBlocs(base).catch(() => undefined);
    const { documents, sequence } = blocs ?? (await lireTout(base));
    return new ContenuBase(base, await rangerTout(documents), sequence, blocs?.sequenceBlocs);
  }

  /** All that the database holds, those that no list of the store shows too. */
  get documents(): readonly (readonly DocumentBase[])[] {
    return [...this.listes.values()];
  }

  liste(collection: string): readonly DocumentBase[] {
    return this.listes.get(collection) ?? VIDE;
  }

  private arrives: Set<string> | undefined;

  /** Types of which something has arrived since this was last asked; nothing when all of it is new. */
  typesArrives(): ReadonlySet<string> | undefined {
    const types = this.arrives;
    this.arrives = new Set();
    return types;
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
    if (results.length) this.accueillir(results, await this.parId);
    // Last: what is counted as taken in is never read again, at the next start neither.
    this.sequence = Number(last_seq);
    this.planifierBlocs();
  }

  private accueillir(
    changements: PouchDB.Core.ChangesResponseChange<DocumentBase>[],
    parId: Map<string, DocumentBase>,
  ): void {
    const retires = new Set<DocumentBase>();
    const ajouts = new Set<DocumentBase>();
    for (const { id, doc, deleted } of changements) {
      this.arrives?.add(typeId(id));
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

  private async indexer(): Promise<Map<string, DocumentBase>> {
    const parId = new Map<string, DocumentBase>();
    const pause = cadencer();
    for (const liste of this.documents)
      for (const morceau of morceaux(liste)) {
        for (const document of morceau) parId.set(document._id, document);
        await pause();
      }
    return parId;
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
