/**
 * The documents of a database, kept beside it in a few large texts with the sequence they stand for: reading 100,000
 * documents one by one holds up the start for seconds, reading these takes a tenth of a second. They are local
 * documents of the same database: destroyed with it, never replicated, written in one transaction with the summary
 * that lists them. Nothing depends on them: missing, old or damaged, they only cost a slower start.
 */

import { aManqueDePlace, RESERVE } from "./adaptateurDurable";
import type { Base } from "./bases";
import { cadencer } from "./cadence";
import type { DocumentBase } from "./documents/commun";
import { sommeDe } from "./listes";

const VERSION = 1;
const CLE_SOMMAIRE = RESERVE;
/** Changes that the next start may read one by one: from so many on, the blocks are brought up to date. */
export const CHANGEMENTS_LIBRES = 500;
/** Changes in one added block. */
const CHANGEMENTS_PAR_BLOC = 5_000;
const DOCUMENTS_PAR_TRANCHE = 250;
/** Characters. */
const TAILLE_BLOC = 4_000_000;
/** Small databases are read as fast without blocks. */
const DOCUMENTS_MINIMUM = 1_000;
const BLOCS_MAXIMUM = 60;

interface Sommaire {
  _id: string;
  _rev?: string;
  version: number;
  /** Two series take turns, so that the one in use stays whole while the next is written. */
  serie: 0 | 1;
  sequence: number;
  /** The first `fond` blocks hold each document once; each later one holds what changed after those before it. */
  fond: number;
  blocs: { sceau: string; documents: number }[];
}

interface Bloc {
  _id: string;
  _rev?: string;
  sceau: string;
  /** Each a JSON list of documents. */
  tranches: string[];
  supprimes: string[];
}

/** The documents of a database at one of its sequences. */
export interface Instantane {
  documents: readonly (readonly DocumentBase[])[];
  sequence: number;
}

type Changements = Pick<Bloc, "supprimes"> & { documents: DocumentBase[]; sequence: number };

const cleBloc = (serie: number, rang: number): string => `${CLE_SOMMAIRE}-${serie}-${rang}`;

const nouveauSceau = (): string => crypto.getRandomValues(new Uint32Array(4)).join("-");

const lireLocal = <T>(base: Base, cle: string): Promise<T | undefined> =>
  base.get<object>(cle).then(
    (document) => document as T,
    () => undefined,
  );

async function lireChangements(base: Base, since: number, limit?: number): Promise<Changements> {
  const { results, last_seq } = await base.changes<DocumentBase>({ since, limit, include_docs: true });
  const documents: DocumentBase[] = [];
  const supprimes: string[] = [];
  for (const { id, doc, deleted } of results)
    if (doc && !deleted) documents.push(doc);
    else supprimes.push(id);
  return { documents, supprimes, sequence: Number(last_seq) };
}

/** Many documents hold the same text, which parsing makes anew for each of them. */
const REPETES =
  "type appareil parId caissierId serveurId sessionId tableId clientId commandeId ligneId produitId station nom action".split(
    " ",
  );

function partagerTextes(): (documents: readonly DocumentBase[]) => void {
  const textes = new Map<string, string>();
  const partager = (objet: Record<string, unknown>, champ: string) => {
    const texte = objet[champ];
    if (typeof texte !== "string") return;
    const connu = textes.get(texte);
    if (connu === undefined) textes.set(texte, texte);
    else objet[champ] = connu;
  };
  return (documents) => {
    for (const document of documents as readonly object[] as readonly Record<string, unknown>[]) {
      for (const champ of REPETES) partager(document, champ);
      if (Array.isArray(document.conso)) for (const article of document.conso) partager(article, "articleId");
    }
  };
}

/** Nothing when the blocks can't be trusted: the caller reads the database whole. */
export async function lireBlocs(base: Base): Promise<(Instantane & { sequenceBlocs: number }) | undefined> {
  const sommaire = await lireLocal<Sommaire>(base, CLE_SOMMAIRE);
  if (sommaire?.version !== VERSION) return undefined;
  const { serie, sequence, fond, blocs } = sommaire;
  const lire = (rang: number) => (rang < 0 ? undefined : lireLocal<Bloc>(base, cleBloc(serie, rang)));
  let suivant = lire(blocs.length - 1);
  const recents = await lireChangements(base, sequence);

  // From the newest to the oldest: the last word on a document hides what earlier blocks said of it.
  const documents = [recents.documents];
  const depasses = new Set([...recents.supprimes, ...recents.documents.map(({ _id }) => _id)]);
  const partager = partagerTextes();
  const pause = cadencer();
  for (let rang = blocs.length - 1; rang >= 0; rang--) {
    const attendu = blocs[rang];
    const bloc = await suivant;
    suivant = lire(rang - 1);
    if (!attendu || bloc?.sceau !== attendu.sceau) return undefined;
    const contenu: DocumentBase[] = [];
    for (const tranche of bloc.tranches) {
      const lus = lireTranche(tranche);
      if (!lus) return undefined;
      partager(lus);
      for (const document of lus) contenu.push(document);
      await pause();
    }
    if (contenu.length !== attendu.documents) return undefined;
    documents.push(depasses.size ? contenu.filter(({ _id }) => !depasses.has(_id)) : contenu);
    if (rang < fond) continue;
    for (const { _id } of contenu) depasses.add(_id);
    for (const id of bloc.supprimes) depasses.add(id);
  }

  const { doc_count, update_seq } = await base.info();
  const nombre = sommeDe(documents, (liste) => liste.length);
  if (Number(update_seq) < sequence) return undefined;
  if (Number(update_seq) === recents.sequence && doc_count !== nombre) return undefined;
  return { documents: documents.reverse(), sequence: recents.sequence, sequenceBlocs: sequence };
}

function lireTranche(tranche: string): DocumentBase[] | undefined {
  try {
    return JSON.parse(tranche);
  } catch {
    return undefined;
  }
}

/**
 * Brings the blocks up to date during idle moments: adds what changed, or writes them all again when there are none,
 * when `refaire` is asked, or when too much of them is outdated. `instantane` gives the documents of the moment.
 */
export async function ecrireBlocs(base: Base, instantane: () => Instantane, refaire = false): Promise<void> {
  if (aManqueDePlace(base)) return;
  const travail = async () => {
    const sommaire = await lireLocal<Sommaire>(base, CLE_SOMMAIRE);
    const { documents, sequence } = instantane();
    const nombre = sommeDe(documents, (liste) => liste.length);
    if (nombre < DOCUMENTS_MINIMUM) return;
    const ecrits = sommeDe(sommaire?.blocs ?? [], (bloc) => bloc.documents);
    const aRefaire =
      refaire ||
      sommaire?.version !== VERSION ||
      sommaire.blocs.length >= BLOCS_MAXIMUM ||
      ecrits + (sequence - sommaire.sequence) > nombre * 1.5;
    if (aRefaire) await ecrireTout(base, { documents, sequence }, sommaire);
    else await ajouterBlocs(base, sommaire);
  };
  // One window writes at a time. Without locks two may clash: the seals then tell it at the next start.
  if (!globalThis.navigator?.locks) return travail();
  await navigator.locks.request(`mavek-blocs-${base.name}`, { ifAvailable: true }, (verrou) =>
    verrou ? travail() : undefined,
  );
}

async function ajouterBlocs(base: Base, sommaire: Sommaire): Promise<void> {
  let courant = sommaire;
  for (;;) {
    const { documents, supprimes, sequence } = await lireChangements(
      base,
      courant.sequence,
      CHANGEMENTS_PAR_BLOC,
    );
    if (documents.length + supprimes.length < CHANGEMENTS_LIBRES) return;
    const tranches: string[] = [];
    for await (const tranche of decouper([documents])) tranches.push(tranche.texte);
    const sceau = nouveauSceau();
    const suivant = {
      ...courant,
      sequence,
      blocs: [...courant.blocs, { sceau, documents: documents.length }],
    };
    const _id = cleBloc(courant.serie, courant.blocs.length);
    const restes = await lireLocal<Bloc>(base, _id);
    // In this order: what is replaced can't be a block that another window has just listed.
    if ((await lireLocal<Sommaire>(base, CLE_SOMMAIRE))?._rev !== courant._rev) return;
    const reponses = await base.bulkDocs([
      { _id, ...(restes?._rev && { _rev: restes._rev }), sceau, tranches, supprimes },
      suivant,
    ]);
    const rev = reponses.every((reponse) => "rev" in reponse) && reponses[1]?.rev;
    if (!rev) return;
    courant = { ...suivant, _rev: rev };
  }
}

async function ecrireTout(base: Base, instantane: Instantane, ancien?: Sommaire): Promise<void> {
  const serie = ancien?.serie === 0 ? 1 : 0;
  const blocs: Sommaire["blocs"] = [];
  let tranches: string[] = [];
  let taille = 0;
  let documents = 0;
  const finirBloc = async () => {
    const sceau = nouveauSceau();
    await remplacer(base, { _id: cleBloc(serie, blocs.length), sceau, tranches, supprimes: [] });
    blocs.push({ sceau, documents });
    tranches = [];
    taille = documents = 0;
  };
  for await (const tranche of decouper(instantane.documents)) {
    tranches.push(tranche.texte);
    taille += tranche.texte.length;
    documents += tranche.documents;
    if (taille >= TAILLE_BLOC) await finirBloc();
  }
  if (documents) await finirBloc();
  const { sequence } = instantane;
  await base.put({
    _id: CLE_SOMMAIRE,
    ...(ancien?._rev && { _rev: ancien._rev }),
    version: VERSION,
    serie,
    sequence,
    fond: blocs.length,
    blocs,
  });
  for (const rang of ancien?.blocs.keys() ?? []) {
    const perime = await lireLocal<Bloc>(base, cleBloc(1 - serie, rang));
    if (perime?._rev) await base.remove({ _id: perime._id, _rev: perime._rev });
  }
}

async function remplacer(base: Base, bloc: Bloc): Promise<void> {
  const restes = await lireLocal<Bloc>(base, bloc._id);
  await base.put({ ...bloc, ...(restes?._rev && { _rev: restes._rev }) });
}

/** JSON texts of a few hundred documents, each made in an idle moment. */
async function* decouper(listes: Iterable<readonly DocumentBase[]>) {
  let reste = 0;
  for (const liste of listes)
    for (let debut = 0; debut < liste.length; debut += DOCUMENTS_PAR_TRANCHE) {
      if (performance.now() >= reste) reste = performance.now() + (await repos());
      const tranche = liste.slice(debut, debut + DOCUMENTS_PAR_TRANCHE);
      yield { texte: JSON.stringify(tranche), documents: tranche.length };
    }
}

/** Waits until nobody needs the processor; gives the ms that may be used. */
export const repos = (): Promise<number> =>
  new Promise((reprendre) => {
    if ("requestIdleCallback" in globalThis)
      requestIdleCallback((moment) => reprendre(moment.timeRemaining()));
    else setTimeout(reprendre, 0, 10);
  });
