import type { Base } from "@/core/data/bases";
import { noterNouvelle, surReveil } from "@/core/data/retour";
import type { Sequence } from "./fil";
import type { Repere } from "./reperes";

/** More would fill the memory of a phone. */
const RETENUS_MAX = 10_000;

interface DocumentRecu {
  _id: string;
  _rev: string;
}

type Copie = PouchDB.Replication.Replication<object>;
/** An event that its types leave out. */
interface Progres {
  on(evenement: "checkpoint", entendre: (note: { checkpoint?: Sequence }) => void): unknown;
}

/**
 * Both ends of a pull, between which everything waits until the feed has no more: half of what others did would show bills
 * that are paid as open. What has come outlives a cut, with the notes of progress that go with it; a page that closes loses
 * the download alone. Afterwards each change is written as it comes.
 */
export class Retenue {
  private readonly documents = new Map<string, DocumentRecu>();
  private readonly notes = new Map<Base, Map<string, Repere>>();
  /** Where the first page ended that wasn't full. The next ones come while this one is fetched. */
  private fin: Sequence | undefined;
  private retient = true;
  private ecriture = Promise.resolve();
  private copie: Copie | undefined;
  readonly source: Base;
  readonly cible: Base;

  constructor(
    readonly distante: Base,
    readonly locale: Base,
  ) {
    this.source = Object.assign(this.avecNotes(distante), {
      changes: (options: PouchDB.Core.ChangesOptions) => {
        const page = distante.changes(options);
        page.then(
          ({ results }) => {
            if (results?.length) noterNouvelle();
            if (results && results.length < Number(options.limit))
              this.fin ??= results.at(-1)?.seq ?? (options.since as Sequence);
          },
          () => {},
        );
        return page;
      },
      bulkGet: async (demande: PouchDB.Core.BulkGetOptions) => {
        const lus = await distante.bulkGet(demande);
        noterNouvelle();
        return lus;
      },
    });
    this.cible = Object.assign(this.avecNotes(locale), {
      bulkDocs: async (lot: { docs: DocumentRecu[] }, options: PouchDB.Core.BulkDocsOptions) => {
        if (!this.retient) {
          await this.ecriture;
          return locale.bulkDocs(lot as never, options);
        }
        for (const document of lot.docs) this.documents.set(`${document._id} ${document._rev}`, document);
        if (this.documents.size >= RETENUS_MAX) await this.ecrire();
        return [];
      },
    });
  }

  retenir(): void {
    this.retient = true;
    this.fin = undefined;
  }

  /** From a new copy on; `surFin` hears that all there was is written, each time that nothing more comes. */
  suivre(copie: Copie, surFin: () => void, surEchec: (erreur: unknown) => void): void {
    this.copie = copie;
    this.retenir();
    const finir = () => {
      if (this.retient) {
        this.retient = false;
        this.ecriture = this.ecrire();
      }
      this.ecriture.then(
        () => copie === this.copie && surFin(),
        (erreur) => {
          this.retient = true;
          surEchec(erreur);
        },
      );
    };
    copie.on("paused", finir);
    // The library only falls silent when others work more slowly than the line answers.
    (copie as unknown as Progres).on("checkpoint", ({ checkpoint }) => {
      if (checkpoint !== undefined && checkpoint === this.fin) finir();
    });
  }

  /** The same database, whose notes wait with what they tell of. */
  private avecNotes(base: Base): Base {
    const notes = new Map<string, Repere>();
    this.notes.set(base, notes);
    return Object.assign(Object.create(base) as Base, {
      get: async (id: string, ...reste: []) => {
        const note = notes.get(id);
        return note ? { ...note } : base.get(id, ...reste);
      },
      put: async (note: Repere) => {
        if (!this.retient) {
          await this.ecriture;
          return base.put(note);
        }
        notes.set(note._id, { ...note });
        return { ok: true, id: note._id, rev: note._rev ?? "" };
      },
    });
  }

  private async ecrire(): Promise<void> {
    const docs = [...this.documents.values()];
    // A pull that begins anew meanwhile notes what is still held back.
    const arrivees = [...this.notes].flatMap(([base, notes]) =>
      [...notes.values()].map((note) => ({ base, notes, note })),
    );
    if (docs.length) await this.locale.bulkDocs(docs as never, { new_edits: false });
    for (const document of docs) this.documents.delete(`${document._id} ${document._rev}`);
    for (const { base, notes, note } of arrivees) {
      // Without it, a later pull only begins earlier.
      await base.put(note).catch(() => {});
      if (notes.get(note._id) === note) notes.delete(note._id);
    }
  }
}

let derniere: Retenue | undefined;
// What a connection that outlived a sleep still brings is the beginning of more.
surReveil(() => derniere?.retenir());

/** Goes on with what an earlier pull held back, unless that came from elsewhere. */
export function retenueEntre(distante: Base, locale: Base): Retenue {
  if (derniere?.distante !== distante || derniere.locale !== locale) derniere = new Retenue(distante, locale);
  return derniere;
}
