/** A document database in memory: revision trees, a change feed, attachments. Optionally kept in one file. */

import { createHash, randomUUID } from "node:crypto";
import { appendFileSync, existsSync, readFileSync } from "node:fs";
import { estEntiere, retouches } from "@/core/data/acquis";

export interface DocumentCouch {
  _id: string;
  _rev?: string;
  _deleted?: boolean;
  /**
   * The lineage, newest first, without the generations: start 3 with ids c, b, a stands for 3-c,
   * 2-b, 1-a.
   */
  _revisions?: { start: number; ids: string[] };
  _attachments?: Record<string, PieceJointe>;
  [champ: string]: unknown;
}

/**
 * Arrives with `data` and is kept without it: the bytes go to `pieces` under the digest, and
 * `stub` marks what remains.
 */
interface PieceJointe {
  content_type: string;
  digest?: string;
  revpos?: number;
  length?: number;
  stub?: boolean;
  /** Base64. */
  data?: string;
}

interface Revision {
  parent?: string;
  /** Missing for an ancestor that never passed through here. */
  corps?: DocumentCouch;
  supprimee: boolean;
}

/**
 * The revision tree of one id. `feuilles` holds the revisions without a child, `gagnante` is the
 * leaf that plain reads give, and `sequence` is the position of its latest entry in the journal.
 */
interface Fiche {
  revisions: Map<string, Revision>;
  feuilles: Set<string>;
  gagnante: string;
  sequence: number;
}

export interface Refus {
  id: string;
  rev?: string;
  error: string;
  reason: string;
}

export interface ChangementCouch {
  seq: number;
  id: string;
  changes: { rev: string }[];
  deleted?: true;
  doc?: DocumentCouch;
}

/**
 * `depuis` is excluded from the results and is ignored in descending order. `garder` judges the
 * winning revision, even when all leaves are listed.
 */
export interface OptionsChangements {
  depuis?: number;
  limite?: number;
  toutesFeuilles?: boolean;
  avecDocuments?: boolean;
  decroissant?: boolean;
  garder?: (document: DocumentCouch) => boolean;
}

const OPERATION_ENREGISTREE = "Une opération enregistrée ne se modifie pas et ne s’efface pas.";

const generation = (rev: string) => Number.parseInt(rev, 10);
/**
 * Generations compare as numbers, because as text "10-a" would come before "9-a". Equal
 * generations fall back on the rest of the name, so the order is total.
 */
const comparerRevisions = (a: string, b: string) =>
  generation(a) - generation(b) || (a === b ? 0 : a > b ? 1 : -1);

/**
 * Local writes enter by `ecrire` and replicated ones by `recevoir`. Both ask `refuser`, attach the
 * revision with `greffer`, append it to the file and then wake the watchers. The file is only ever
 * appended to, and replaying it rebuilds the trees.
 */
export class BaseDocuments {
  readonly uuid: string = randomUUID().replaceAll("-", "");
  /**
   * Kept apart from the trees: these documents have no history, no conflicts and no place in the
   * change feed.
   */
  readonly locaux = new Map<string, DocumentCouch>();
  /** Says why a document may not enter; nothing when it may. */
  valider?: (document: DocumentCouch) => string | undefined;
  /** What happened stays as it was told; hears of whoever tries to change it, and how. */
  surRetouche?: (connue: DocumentCouch, changements: [unknown, unknown][]) => void;

  private readonly fiches = new Map<string, Fiche>();
  /** Ids by sequence; an entry whose document changed again later is stale and skipped. */
  private readonly journal: string[] = [];
  /**
   * Keyed by digest, so the same content under several names or revisions is held once.
   */
  private readonly pieces = new Map<string, Buffer>();
  private readonly guetteurs = new Set<() => void>();

  constructor(
    readonly nom: string,
    private readonly fichier?: string,
  ) {
    if (!fichier || !existsSync(fichier)) return;
    // The replay skips `refuser` and does not write again: these lines were accepted once, and
    // appending them would double the file at each start. Their order matters, since it gives the
    // sequences.
    for (const ligne of readFileSync(fichier, "utf8").split("\n")) {
      if (!ligne) continue;
      let document: DocumentCouch;
      try {
        document = JSON.parse(ligne);
      } catch {
        continue;
      }
      if (document._id.startsWith("_local/")) this.locaux.set(document._id, document);
      else this.greffer(document);
    }
  }

  get sequence() {
    return this.journal.length;
  }

  get nombre() {
    let total = 0;
    for (const fiche of this.fiches.values()) if (!this.estSupprime(fiche)) total++;
    return total;
  }

  /**
   * Setting `surRetouche` is what turns on the protection of recorded operations. The document is
   * compared with each version held, conflicts included, and the first that differs stops it;
   * `valider` comes last.
   */
  private refuser(document: DocumentCouch): string | undefined {
    for (const connue of this.surRetouche ? this.versions(document._id) : []) {
      const changements = retouches(connue, document);
      if (!changements.length) continue;
      this.surRetouche?.(connue, changements);
      return OPERATION_ENREGISTREE;
    }
    if (this.surRetouche && !estEntiere(document)) return OPERATION_ENREGISTREE;
    return this.valider?.(document);
  }

  /** All that stands under an id, what replication set aside included. */
  private versions(id: string): DocumentCouch[] {
    // A deleted winner gives no versions at all, so nothing is compared with a deleted document.
    const gagnante = this.lire(id);
    return gagnante ? [gagnante, ...this.conflits(id).flatMap((rev) => this.lire(id, { rev }) ?? [])] : [];
  }

  private estSupprime = (fiche: Fiche) => fiche.revisions.get(fiche.gagnante)?.supprimee ?? true;

  private garder(documents: DocumentCouch[]) {
    if (this.fichier && documents.length)
      // The line end comes first: a line cut by a stop in mid-write must not swallow the next one.
      appendFileSync(this.fichier, documents.map((document) => `\n${JSON.stringify(document)}`).join(""));
  }

  ecrireLocal(document: DocumentCouch) {
    // The counter goes up by one, "0-3" to "0-4", and the revision received is not checked: the
    // last write wins.
    const rev = `0-${generation((document._rev ?? "0-0").slice(2)) + 1}`;
    const ecrit = { ...document, _rev: rev };
    this.locaux.set(document._id, ecrit);
    this.garder([ecrit]);
    return { ok: true, id: document._id, rev };
  }

  /** Writes made here: each one follows the stored revision, or is refused with a conflict. */
  ecrire(documents: DocumentCouch[]): ({ ok: true; id: string; rev: string } | Refus)[] {
    // One after the other, so a second document with the same id in the batch meets the revision
    // that the first has just made.
    return documents.map((recu) => {
      const document = { ...recu, _id: recu._id ?? randomUUID() };
      const fiche = this.fiches.get(document._id);
      // Writing without a revision to a deleted id continues from its deletion, so the document
      // can be created again.
      const parent = document._rev ?? (fiche && this.estSupprime(fiche) ? fiche.gagnante : undefined);
      // A known id needs a parent that is still a leaf; an unknown id must not name one.
      if (fiche ? !parent || !fiche.feuilles.has(parent) : parent)
        return { id: document._id, error: "conflict", reason: "Document update conflict." };
      // Only the generation is known at this point. The name gets its digest once the document is
      // accepted.
      const motif = this.refuser({ ...document, _rev: `${parent ? generation(parent) + 1 : 1}-` });
      if (motif) return { id: document._id, error: "forbidden", reason: motif };
      const { _rev, _revisions, ...corps } = document;
      // The name depends on the parent and the content alone, so the same change made on the same
      // parent elsewhere gets the same name and is no conflict.
      const empreinte = createHash("md5")
        .update(JSON.stringify([parent, corps]))
        .digest("hex");
      const rev = `${parent ? generation(parent) + 1 : 1}-${empreinte}`;
      // The lineage goes into the file with the document, since the replay needs it to attach the
      // revision to its parent.
      const complet = { ...corps, _rev: rev, _revisions: this.lignee(fiche, rev, parent) } as DocumentCouch;
      this.greffer(complet);
      this.garder([complet]);
      this.annoncer();
      return { ok: true, id: document._id, rev };
    });
  }

  /** Revisions made elsewhere keep their names. Only refusals come back. */
  recevoir(documents: DocumentCouch[]): Refus[] {
    const refus: Refus[] = [];
    const acceptes: DocumentCouch[] = [];
    for (const document of documents) {
      const motif = this.refuser(document);
      // A revision already known is neither refused nor written again. The others go to the file
      // in one append, with one call to the watchers.
      if (motif) refus.push({ id: document._id, rev: document._rev, error: "forbidden", reason: motif });
      else if (this.greffer(document)) acceptes.push(document);
    }
    this.garder(acceptes);
    if (acceptes.length) this.annoncer();
    return refus;
  }

  /** Drops what these documents, of a server that is believed before this one, tell otherwise. */
  ceder(documents: readonly DocumentCouch[]) {
    // The document received plays the stored one in this comparison, the reverse of `refuser`. The
    // list is built before the loop, so deleting inside it is harmless.
    for (const dit of this.surRetouche ? documents : [])
      for (const { _id, _rev = "" } of this.versions(dit._id).filter((su) => retouches(dit, su).length)) {
        const fiche = this.fiches.get(_id) as Fiche;
        // The winner is not chosen again here. If it was the one dropped, the id reads as deleted
        // until `greffer` attaches another revision.
        fiche.revisions.delete(_rev);
        fiche.feuilles.delete(_rev);
      }
  }

  /**
   * `ecrire` passes the parent because its revision is not in the tree yet; other callers let it
   * be looked up. The walk ends at the first ancestor without a known parent.
   */
  private lignee(fiche: Fiche | undefined, rev: string, parent = fiche?.revisions.get(rev)?.parent) {
    const ids = [rev.slice(rev.indexOf("-") + 1)];
    for (let ancetre = parent; ancetre; ancetre = fiche?.revisions.get(ancetre)?.parent)
      ids.push(ancetre.slice(ancetre.indexOf("-") + 1));
    return { start: generation(rev), ids };
  }

  /**
   * Adds one revision with its lineage and chooses the winner again. Gives false, with nothing
   * changed, when the revision is already there.
   */
  private greffer(document: DocumentCouch): boolean {
    const { _revisions, ...corps } = document;
    // Rebuilds full names: start 3 with ids c, b gives 3-c, 2-b. Without a lineage the revision
    // stands alone, as a root.
    const lignee = _revisions
      ? _revisions.ids.map((id, i) => `${_revisions.start - i}-${id}`)
      : [document._rev as string];
    const rev = lignee[0] as string;
    let fiche = this.fiches.get(document._id);
    if (fiche?.revisions.has(rev)) return false;
    if (!fiche) {
      fiche = { revisions: new Map(), feuilles: new Set(), gagnante: rev, sequence: 0 };
      this.fiches.set(document._id, fiche);
    }
    // Comes before the revision is added, so a search for an earlier piece does not find this one.
    // It changes the copy `corps` only: the caller's document keeps its data, which the file
    // needs.
    this.rangerPieces(corps, fiche);
    for (const [i, ancetre] of lignee.entries()) {
      const connue = fiche.revisions.has(ancetre);
      if (!connue)
        fiche.revisions.set(ancetre, {
          parent: lignee[i + 1],
          corps: i === 0 ? corps : undefined,
          supprimee: i === 0 && !!document._deleted,
        });
      // Must come before the break: the known parent has a child now, and left among the leaves it
      // would show as a conflict.
      if (i > 0) fiche.feuilles.delete(ancetre);
      // Above a known ancestor the tree is already linked.
      if (connue) break;
    }
    fiche.feuilles.add(rev);
    // Live leaves come before deleted ones, then the higher revision: a live 2-b wins over a
    // deleted 3-a. The choice depends on the leaves alone, so two databases with the same leaves
    // agree.
    fiche.gagnante = [...fiche.feuilles].sort((a, b) => {
      const [vivanteA, vivanteB] = [a, b].map((r) => (fiche.revisions.get(r)?.supprimee ? 0 : 1));
      return vivanteB! - vivanteA! || comparerRevisions(b, a);
    })[0] as string;
    this.journal.push(document._id);
    // Moves the document to the end of the feed; its earlier journal entry no longer matches and
    // is skipped.
    fiche.sequence = this.journal.length;
    return true;
  }

  private rangerPieces(corps: DocumentCouch, fiche: Fiche) {
    if (!corps._attachments) return;
    const rangees: Record<string, PieceJointe> = {};
    for (const [nom, piece] of Object.entries(corps._attachments)) {
      // A piece without data refers to one sent before. When no revision has that name, the
      // reference is kept as it came.
      if (piece.data === undefined) {
        const ancienne = [...fiche.revisions.values()].find((r) => r.corps?._attachments?.[nom]);
        rangees[nom] = ancienne?.corps?._attachments?.[nom] ?? piece;
        continue;
      }
      const contenu = Buffer.from(piece.data, "base64");
      const digest = `md5-${createHash("md5").update(piece.data, "base64").digest("base64")}`;
      this.pieces.set(digest, contenu);
      rangees[nom] = {
        content_type: piece.content_type,
        digest,
        revpos: piece.revpos ?? generation(corps._rev as string),
        length: contenu.length,
        stub: true,
      };
    }
    corps._attachments = rangees;
  }

  private presenter(fiche: Fiche, rev: string, revs: boolean, contenus = false): DocumentCouch | undefined {
    const revision = fiche.revisions.get(rev);
    if (!revision?.corps) return undefined;
    // A copy, so the lineage and contents added below do not enter the stored revision.
    const document: DocumentCouch = { ...revision.corps, _rev: rev };
    if (revs) document._revisions = this.lignee(fiche, rev);
    if (contenus && document._attachments)
      document._attachments = Object.fromEntries(
        Object.entries(document._attachments).map(([nom, { stub, length, ...piece }]) => [
          nom,
          { ...piece, data: this.pieces.get(piece.digest ?? "")?.toString("base64") ?? "" },
        ]),
      );
    return document;
  }

  lire(id: string, options: { rev?: string; revs?: boolean; contenus?: boolean } = {}) {
    const fiche = this.fiches.get(id);
    // A deleted document is hidden only when no revision is named; its deletion can still be read
    // by name.
    if (!fiche || (!options.rev && this.estSupprime(fiche))) return undefined;
    return this.presenter(fiche, options.rev ?? fiche.gagnante, !!options.revs, options.contenus);
  }

  /** Leaves that descend from a revision (itself when it is one). */
  feuillesDe(id: string, rev: string): string[] {
    const fiche = this.fiches.get(id);
    if (!fiche?.revisions.has(rev)) return [];
    return [...fiche.feuilles].filter((feuille) => {
      for (let r: string | undefined = feuille; r; r = fiche.revisions.get(r)?.parent)
        if (r === rev) return true;
      return false;
    });
  }

  conflits(id: string): string[] {
    const fiche = this.fiches.get(id);
    if (!fiche) return [];
    return [...fiche.feuilles].filter((r) => r !== fiche.gagnante && !fiche.revisions.get(r)?.supprimee);
  }

  lirePiece(id: string, nom: string, rev?: string) {
    const fiche = this.fiches.get(id);
    const piece = fiche?.revisions.get(rev ?? fiche.gagnante)?.corps?._attachments?.[nom];
    const contenu = piece && this.pieces.get(piece.digest ?? "");
    return piece && contenu ? { type: piece.content_type, contenu } : undefined;
  }

  manquantes(demandes: Record<string, string[]>) {
    const reponse: Record<string, { missing: string[] }> = {};
    for (const [id, revs] of Object.entries(demandes)) {
      const connues = this.fiches.get(id)?.revisions;
      // An ancestor known by name only has no body and counts as missing.
      const missing = revs.filter((rev) => !connues?.get(rev)?.corps);
      if (missing.length) reponse[id] = { missing };
    }
    return reponse;
  }

  /** State of one id as a bulk read reports it. */
  ligne(id: string, avecDocument = false) {
    const fiche = this.fiches.get(id);
    if (!fiche) return { key: id, error: "not_found" };
    const supprime = this.estSupprime(fiche);
    return {
      id,
      key: id,
      value: { rev: fiche.gagnante, ...(supprime && { deleted: true }) },
      ...(avecDocument && { doc: supprime ? null : this.presenter(fiche, fiche.gagnante, false) }),
    };
  }

  ids(prefixe = ""): string[] {
    const ids: string[] = [];
    for (const [id, fiche] of this.fiches)
      if (id.startsWith(prefixe) && !this.estSupprime(fiche)) ids.push(id);
    return ids.sort();
  }

  documents<T = DocumentCouch>(type?: string): T[] {
    return this.ids(type && `${type}:`).map((id) => this.lire(id) as T);
  }

  changements(options: OptionsChangements = {}) {
    const { depuis = 0, limite = Number.POSITIVE_INFINITY, garder } = options;
    const resultats: ChangementCouch[] = [];
    const pas = options.decroissant ? -1 : 1;
    let position = options.decroissant ? this.journal.length : depuis + 1;
    // The limit counts results, not positions, so stale and filtered entries do not use it up.
    for (; position > 0 && position <= this.journal.length && resultats.length < limite; position += pas) {
      const id = this.journal[position - 1] as string;
      const fiche = this.fiches.get(id) as Fiche;
      if (fiche.sequence !== position) continue;
      const document = this.presenter(fiche, fiche.gagnante, false);
      if (garder && !(document && garder(document))) continue;
      const revs = options.toutesFeuilles ? [...fiche.feuilles] : [fiche.gagnante];
      resultats.push({
        seq: position,
        id,
        changes: revs.map((rev) => ({ rev })),
        ...(this.estSupprime(fiche) && { deleted: true as const }),
        ...(options.avecDocuments && { doc: document }),
      });
    }
    // With ten current entries, none filtered, and a limit of 3 from 0, the loop stops at position
    // 4: `last_seq` is 3 and `pending` 7. Entries still to come may be stale, so `pending` is an
    // upper bound.
    const fini = options.decroissant || position > this.journal.length;
    return {
      results: resultats,
      last_seq: fini ? this.journal.length : position - 1,
      pending: fini ? 0 : this.journal.length - position + 1,
    };
  }

  private annoncer() {
    // Goes through a copy, because a watcher may remove itself or add another while it is called.
    for (const guetteur of [...this.guetteurs]) guetteur();
  }

  /** Calls back at each write, until the returned operation is called. */
  guetter(guetteur: () => void) {
    this.guetteurs.add(guetteur);
    return () => void this.guetteurs.delete(guetteur);
  }
}
