import type { Base } from "@/core/data/bases";
import { repos } from "@/core/data/blocs";
import { horodatage, nouvelId } from "@/core/data/ecrireDocument";
import { enMoinsDe } from "@/core/device/enMoinsDe";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { noterEnvoi } from "./attenteReseau";
import { estOccupe } from "./baseDistante";
import { type EtatCopie, persister } from "./persister";
import { vientDe } from "./provenance";
import { estRetabli, parLots } from "./rapatrier";
import { lireRefus, type Refus, remplacerRefus } from "./refus";
import { lireNote, type Repere } from "./reperes";
import { suivreCentrale } from "./suivreCentrale";

const LOT = 200;
/** Only ids and revisions travel, for what the server holds. */
const LOT_COMPARAISON = 500;
const PERIODE_COMPARAISON = 7 * 86_400_000;
/** A batch that fails may have met a cut, a busy server, or a disk that slept. */
const ESSAIS = 3;
/** What was set aside is offered again after seconds, then minutes, at last each hour. */
const OFFRE_MIN = 5_000;
const OFFRE_MAX = 3_600_000;
/** One that still fails by then is told like a refusal. */
const OFFRE_SANS_ESPOIR = 5 * 60_000;

/** Everything goes to the server but deletions, which only free this device; a product back in stock is told. */
const seTransmet = (id: string, rev = "", supprime = false): boolean =>
  supprime ? id.startsWith("rupture:") : !estRetabli(rev);

interface DocumentRevise {
  _id: string;
  _rev: string;
  _deleted?: boolean;
}

/** What the server says of one document. The library gives its own name to some errors. */
interface Reponse {
  id?: string;
  error?: unknown;
  name?: string;
  reason?: string;
  message?: string;
}

/** Anything else may go well the next time. */
const REFUS = /^(forbidden|unauthorized)$/;

type Manquantes = Record<string, { missing?: string[] }>;

/** How far the sending to one remote database has come. Kept on both sides under a key drawn by the first sending. */
interface Progres extends Repere {
  cle: string;
  sequence: number;
}

interface Comparaison extends Repere {
  sequence: number;
  /** End of the last one, in ms. */
  finieLe: number;
}

/** Orders wait behind it for the kitchen. */
const ATTENTE_CENTRALE = 5_000;

const compte = (sequence: number | string): number => Number(sequence);

/**
 * What this device wrote, on its way to the establishment's database. The library's own sending takes a document that
 * the device fails to read for one that doesn't exist, and remembers it as sent.
 */
export class Envoi {
  private sequence = Number.POSITIVE_INFINITY;
  /** Tries of the batch at hand. */
  private essais = 0;
  private delaiOffre = OFFRE_MIN;
  /** On the page's steady clock. */
  private prochaineOffre = 0;

  /** `centrale`: where a local server's refusals are taken. */
  constructor(
    private readonly locale: Base,
    private readonly distante: Base,
    private readonly centrale?: Envoi,
  ) {}

  /** Sends the next batch of what was not sent yet; false when there is none. */
  async avancer(): Promise<boolean> {
    // A sale would wait behind the names of all that a new device has just received.
    const ecrite = (id: string, rev: string) => !vientDe(this.distante, id, rev);
    const atteinte = await this.envoyerLot(await this.situer(), LOT, ecrite);
    if (atteinte === undefined) return false;
    await this.noter(atteinte);
    return true;
  }

  /** Goes once a week over what was sent: a server may lose what it had taken. */
  async comparer(perimee: () => boolean): Promise<void> {
    const { cle, _rev } = await this.lireProgres();
    if (!_rev) return;
    const vide = { _id: `_local/comparaison-${cle}`, sequence: 0, finieLe: maintenantServeur() };
    const note = await lireNote<Comparaison>(this.locale, vide);
    const recente = Math.abs(maintenantServeur() - note.finieLe) < PERIODE_COMPARAISON;
    if (note._rev && note.sequence === 0 && recente) return;
    for (let suite = note._rev !== undefined; ; ) {
      await repos();
      const atteinte = suite ? await this.envoyerLot(note.sequence, LOT_COMPARAISON) : undefined;
      suite = atteinte !== undefined && !perimee();
      note.sequence = atteinte ?? 0;
      if (atteinte === undefined) note.finieLe = maintenantServeur();
      note._rev = (await this.locale.put(note)).rev;
      if (!suite) return;
    }
  }

  /** Compares all that the device holds; whether the server then has everything. */
  async achever(): Promise<boolean> {
    for (let atteinte: number | undefined = 0; atteinte !== undefined; )
      atteinte = await this.envoyerLot(atteinte, LOT_COMPARAISON);
    return !(await this.reoffrir());
  }

  /** Offers again, when it is time, what was set aside. Gives what is left of it: refusals, or mere failures. */
  async relancer(): Promise<"refusee" | "coupee" | undefined> {
    if (performance.now() >= this.prochaineOffre) {
      this.prochaineOffre = performance.now() + this.delaiOffre;
      await this.reoffrir();
      this.delaiOffre = Math.min(OFFRE_MAX, this.delaiOffre * 2);
    }
    const raisons = Object.values(await lireRefus(this.locale));
    return raisons.some(Boolean) ? "refusee" : raisons.length ? "coupee" : undefined;
  }

  get attente(): number {
    return Math.max(0, this.prochaineOffre - performance.now());
  }

  /** Offers again what was set aside; whether some of it is left. */
  async reoffrir(): Promise<boolean> {
    let restent = false;
    for (const ids of parLots(Object.keys(await lireRefus(this.locale)))) {
      const { rows } = await this.locale.allDocs({ keys: ids, include_docs: true, conflicts: true });
      const revisions = rows.flatMap((ligne) => {
        const { _id, _rev, _conflicts = [] } = ("doc" in ligne && ligne.doc) || {};
        return _id && _rev ? [[_id, [_rev, ..._conflicts]]] : [];
      });
      const encore = await this.remettre(Object.fromEntries(revisions), true);
      if (encore.length) restent = true;
      await remplacerRefus(
        this.locale,
        ids,
        encore.map(({ id, raison }) => ({ id, raison: raison || this.sansEspoir() })),
      );
    }
    return restent;
  }

  private sansEspoir = (): string =>
    this.delaiOffre < OFFRE_SANS_ESPOIR
      ? ""
      : traduire(
          "Un document n’a pas pu être envoyé au serveur. Il reste sur cet appareil et lui sera proposé de nouveau.",
        );

  private async lireProgres(): Promise<Progres> {
    const _id = `_local/envoi-${await (this.locale as unknown as { id(): Promise<string> }).id()}`;
    return lireNote<Progres>(this.distante, { _id, cle: nouvelId(), sequence: 0 });
  }

  private lireProgresLocal = (cle: string): Promise<Progres> =>
    lireNote<Progres>(this.locale, { _id: `_local/envoi-${cle}`, cle, sequence: 0 });

  /** Either side may have been put back from a copy: what the other one remembers then says too much. */
  private async situer(): Promise<number> {
    const la = await this.lireProgres();
    if (this.sequence === Number.POSITIVE_INFINITY)
      this.sequence = (await this.lireProgresLocal(la.cle)).sequence;
    this.sequence = Math.min(this.sequence, la.sequence);
    return this.sequence;
  }

  private async noter(sequence: number): Promise<void> {
    const la = await this.lireProgres();
    await this.distante.put({ ...la, sequence });
    this.sequence = sequence;
    // Without it, on a full disk, the next start only compares more.
    await this.lireProgresLocal(la.cle)
      .then((ici) => this.locale.put({ ...ici, sequence }))
      .catch(() => {});
  }

  /** Sends what the server lacks of the changes after `depuis`. Returns where they end; nothing when there are none. */
  private async envoyerLot(
    depuis: number,
    limite: number,
    aEnvoyer: (id: string, rev: string) => boolean = () => true,
  ): Promise<number | undefined> {
    const { results } = await this.locale.changes({ since: depuis, limit: limite, style: "all_docs" });
    const dernier = results.at(-1);
    if (!dernier) return undefined;
    const refuses = await lireRefus(this.locale);
    const revisions = results
      .filter(({ id, changes, deleted }) => seTransmet(id, changes[0]?.rev, deleted) && !(id in refuses))
      .map(({ id, changes }) => [id, changes.flatMap(({ rev }) => (aEnvoyer(id, rev) ? rev : []))] as const)
      .filter(([, revs]) => revs.length);
    if (revisions.length) await this.transmettre(Object.fromEntries(revisions));
    return compte(dernier.seq);
  }

  /** Fails while the server may only be busy. What still doesn't get through is set aside, and the others go on. */
  private async transmettre(revisions: Record<string, string[]>): Promise<void> {
    const echecs = await this.remettre(revisions, this.essais === ESSAIS - 1);
    if (echecs.some(({ raison }) => !raison) && ++this.essais < ESSAIS)
      throw new Error("Some documents didn't get through.");
    this.essais = 0;
    if (!echecs.length) return;
    await remplacerRefus(this.locale, [], echecs);
    this.delaiOffre = OFFRE_MIN;
    this.prochaineOffre = performance.now() + OFFRE_MIN;
  }

  /** Returns those that the server didn't take; without a reason when they merely failed. `trier`: see `ecrire`. */
  private async remettre(revisions: Record<string, string[]>, trier: boolean): Promise<Refus[]> {
    const manquantes = Object.entries((await this.distante.revsDiff(revisions)) as Manquantes);
    const docs = manquantes.flatMap(([id, { missing = [] }]) => missing.map((rev) => ({ id, rev })));
    if (!docs.length) return [];
    const voulu = { docs, revs: true, latest: true, attachments: true };
    const { results } = await this.locale.bulkGet(voulu);
    const documents: DocumentRevise[] = [];
    const illisibles = new Set<string>();
    for (const { id, docs: lus } of results)
      for (const lu of lus)
        if ("ok" in lu) documents.push(lu.ok as DocumentRevise);
        else illisibles.add(id);
    const echecs = await this.ecrire(
      documents.filter(({ _id, _rev, _deleted }) => seTransmet(_id, _rev, _deleted)),
      trier,
    );
    const refuses = echecs.flatMap(({ id, raison }) => (raison ? id : []));
    const restent = new Set(refuses.length ? await this.trancher(refuses, revisions) : []);
    return [
      ...[...illisibles].map((id) => ({ id, raison: "" })),
      ...echecs.filter(({ id, raison }) => !raison || restent.has(id)),
    ];
  }

  /** The central server has the last word on what is refused. Gives what it refuses too, or can't say for the moment. */
  private async trancher(
    ids: readonly string[],
    revisions: Record<string, string[]>,
  ): Promise<readonly string[]> {
    const { centrale } = this;
    if (!centrale) return suivreCentrale(this.locale, this.distante, ids).catch(() => ids);
    const proposees = Object.fromEntries(ids.map((id) => [id, revisions[id] ?? []]));
    const enRetard = () => new Error("No word of the central server.");
    return enMoinsDe(ATTENTE_CENTRALE, centrale.remettre(proposees, true), enRetard).then(
      (echecs) => echecs.map(({ id }) => id),
      () => ids,
    );
  }

  /** `trier`: also when the server says that it is busy, look for a document to blame. */
  private async ecrire(documents: DocumentRevise[], trier: boolean): Promise<Refus[]> {
    if (!documents.length) return [];
    try {
      const reponses = (await this.distante.bulkDocs(documents, { new_edits: false })) as Reponse[];
      return reponses.flatMap(({ id, error, name, reason, message }) =>
        id && error ? { id, raison: REFUS.test(String(name ?? error)) ? reason || message || "" : "" } : [],
      );
    } catch (erreur) {
      const tous = documents.map(({ _id: id }) => ({ id, raison: "" }));
      if (!trier && estOccupe(erreur)) return tous;
      // A server that takes a mere note works: one of the documents is too much for it, or for the network.
      await this.noter(await this.situer()).catch(() => {
        throw erreur;
      });
      if (documents.length === 1) return tous;
      const milieu = documents.length >> 1;
      return [
        ...(await this.ecrire(documents.slice(0, milieu), trier)),
        ...(await this.ecrire(documents.slice(milieu), trier)),
      ];
    }
  }
}

/** The feed of changes may miss one, as after a read that failed. */
const GUET = 30_000;

/** Sends whatever is written, through every failure, until the returned operation is called. */
export const envoyerEnContinu = (
  envoi: Envoi,
  locale: Base,
  surEtat: (etat: EtatCopie) => void,
): (() => void) =>
  persister(({ avancer, echouer }) => {
    let arrete = false;
    let change = false;
    let reveiller = () => {};
    const fil = locale
      .changes({ live: true, since: "now", return_docs: false })
      .on("change", () => {
        change = true;
        reveiller();
      })
      .on("error", () => {});
    const attendre = (delai: number) =>
      new Promise<void>((suite) => {
        const minuterie = setTimeout(suite, Math.min(GUET, delai));
        reveiller = () => {
          clearTimeout(minuterie);
          suite();
        };
      });
    const arreter = () => {
      arrete = true;
      fil.cancel();
      reveiller();
    };
    const envoyer = async () => {
      while (!arrete) {
        change = false;
        const debut = horodatage();
        const encore = await envoi.avancer();
        const reste = await envoi.relancer();
        if (!encore && !reste) noterEnvoi(debut);
        if (!arrete) avancer(reste);
        if (!encore && !change && !arrete) await attendre(reste ? envoi.attente : GUET);
      }
    };
    envoyer().catch((erreur) => {
      arreter();
      echouer(erreur);
    });
    return arreter;
  }, surEtat);
