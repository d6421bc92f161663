import PouchDB from "pouchdb-browser";
import { type Base, baseCatalogue, baseOperations } from "@/core/data/bases";
import { obtenirJetonPoste, oublierJetonPoste, serveurOccupe } from "@/core/device/appelServeur";
import { avecDelai } from "@/core/device/avecDelai";
import { lirePoste } from "@/core/device/poste";
import {
  ecarterRelais,
  obtenirJetonRelais,
  oublierJetonRelais,
  requeteReseauLocal,
} from "@/core/device/relais";
import { traduire } from "@/core/i18n/traduire";
import { noterVenusDeCentrale } from "./attenteReseau";
import { sansIntrouvables } from "./introuvables";
import { type LectureGroupee, sansRetouches } from "./operationsRecues";
import { noterProvenance } from "./provenance";
import { lireNote, type Repere, reperesDifferes } from "./reperes";

/** How long the server may hold a request that waits for changes. */
export const ATTENTE_CHANGEMENTS = 25_000;
const MARGE_RESEAU = 20_000;
/** While it searches a feed of years for the first change to tell, the server shows with a byte that it is still there. */
const BATTEMENT = 10_000;

/** A request for changes as it is sent, and how long a silence it may bring. */
function preparerDemande(adresse: string | Request): [adresse: string | Request, attente?: number] {
  const [chemin = "", parametres] = String(adresse).split("?");
  if (!chemin.endsWith("/_changes")) return [adresse];
  const demande = new URLSearchParams(parametres);
  // One that waits for changes ends by itself: a heartbeat would hold it for ever.
  if (demande.get("feed") === "longpoll") return [adresse, ATTENTE_CHANGEMENTS + MARGE_RESEAU];
  demande.delete("timeout");
  demande.set("heartbeat", String(BATTEMENT));
  return [`${chemin}?${demande}`];
}

const SANS_RAPPORT = "This is no answer of the database.";
/** The server, or something on the way to it, can't serve anybody now: whatever it says is no word on what it was asked. */
class ErreurOccupe extends Error {
  constructor(readonly status: number) {
    super(`The server is busy (${status}).`);
  }
}
export const estOccupe = (erreur: unknown): boolean => erreur instanceof ErreurOccupe;

interface Nom extends Repere {
  nom?: string;
}

/** A document that nobody holds. */
const TEMOIN = "temoin";

const echanges = new WeakMap<Base, number>();
/** When a remote database last answered, on the page's steady clock. */
export const dernierEchange = (base: Base): number => echanges.get(base) ?? 0;

/** By address. The library holds on to each one that it was asked for, and a local server may come and go all week. */
const connues = new Map<string, Base>();

/** A database of the establishment, on the central server or through a local server. */
export function baseDistante(nom: string, relais?: string | null): Base {
  const poste = lirePoste();
  if (!poste) throw new Error(traduire("Poste non associé."));
  const adresse = `${relais ? `${relais}/couchdb` : poste.couchdb}/${nom}`;
  const base = connues.get(adresse) ?? ouvrir(nom, adresse, relais);
  connues.set(adresse, base);
  return base;
}

function ouvrir(nom: string, adresseBase: string, relais?: string | null): Base {
  const jeton = () => (relais ? obtenirJetonRelais(relais) : obtenirJetonPoste());
  const oublier = () => (relais ? oublierJetonRelais(relais) : oublierJetonPoste());
  const estOperations = nom === lirePoste()?.bases.operations;

  async function requete(adresse: string | Request, options: RequestInit = {}): Promise<Response> {
    const envoyer = async () => {
      const headers = new Headers(options.headers);
      headers.set("Authorization", `Bearer ${await jeton()}`);
      const complete: RequestInit = { ...options, headers, credentials: "omit", cache: "no-store" };
      const envoi = relais ? requeteReseauLocal : fetch;
      const [demande, attente] = preparerDemande(adresse);
      return avecDelai(complete, (bornee) => envoi(demande, bornee), attente);
    };
    const reponse = await envoyer().catch((erreur) => {
      reperes.oublier();
      throw erreur;
    });
    echanges.set(base, performance.now());
    if (!reponse.ok) reperes.oublier();
    if (serveurOccupe(reponse.status)) throw new ErreurOccupe(reponse.status);
    if (reponse.status !== 401) return reponse;
    // A server that restarted may no longer know the token; a refusal would end the replication for good.
    oublier();
    const seconde = await envoyer();
    if (relais && seconde.status === 401) ecarterRelais(relais);
    return seconde;
  }

  async function lireGroupe({ docs, ...options }: PouchDB.Core.BulkGetOptions): Promise<LectureGroupee> {
    const parametres = Object.entries(options).filter(([, voulu]) => voulu);
    const reponse = await base.fetch(
      `_bulk_get?${new URLSearchParams(parametres.map(([nom]) => [nom, "true"]))}`,
      {
        method: "POST",
        headers: { "Content-Type": "application/json" },
        body: JSON.stringify({ docs }),
      },
    );
    if (!reponse.ok)
      throw Object.assign(new Error(`_bulk_get ${reponse.status}`), { status: reponse.status });
    const lecture = (await reponse.json()) as LectureGroupee;
    const lus = new Set(lecture.results.map(({ id }) => id));
    if (docs.some(({ id }) => !lus.has(id))) throw new Error(SANS_RAPPORT);
    if (!estOperations) return lecture;
    if (!relais)
      noterVenusDeCentrale(
        lecture.results.flatMap(({ docs }) => docs.flatMap((lu) => ("ok" in lu ? lu.ok : []))),
      );
    return sansRetouches(lecture, !relais);
  }

  const ecarter = sansIntrouvables(
    adresseBase,
    () => (estOperations ? baseOperations : baseCatalogue),
    (docs) => lireGroupe({ docs, revs: true, attachments: true }),
  );
  async function bulkGet(demande: PouchDB.Core.BulkGetOptions) {
    const lecture = await ecarter(await lireGroupe(demande));
    for (const { docs } of lecture.results)
      noterProvenance(
        base,
        docs.flatMap((lu) => ("ok" in lu ? lu.ok : [])),
      );
    return lecture;
  }

  /**
   * Names the notes of progress. The library's own asks the server each time, and takes another name when no answer comes:
   * the whole feed would be read again.
   */
  async function id(): Promise<string> {
    const note = await lireNote<Nom>(baseOperations, { _id: `_local/nom:${adresseBase}` });
    if (note.nom) return note.nom;
    const reponse = await requete(adresseBase.slice(0, -nom.length));
    if (reponse.status === 401) throw Object.assign(new Error(SANS_RAPPORT), { status: 401 });
    const { uuid } = reponse.ok ? ((await reponse.json()) as { uuid?: string }) : {};
    note.nom = uuid ? uuid + nom : `${adresseBase}/`;
    // Another window may have noted the same.
    await baseOperations.put(note).catch(() => {});
    return note.nom;
  }

  const base = new PouchDB(adresseBase, { skip_setup: true, fetch: requete }) as Base & {
    fetch(chemin: string, options: RequestInit): Promise<Response>;
  };
  const reperes = reperesDifferes(base);

  /** `{}` says that nothing is missing, and is what many a thing on the way to the server answers to anything. */
  const comparer = base.revsDiff.bind(base);
  async function revsDiff(revisions: PouchDB.Core.RevisionDiffOptions) {
    const { [TEMOIN]: temoin, ...manquantes } = await comparer({
      ...revisions,
      [TEMOIN]: [`1-${"0".repeat(32)}`],
    });
    if (!temoin) throw new Error(SANS_RAPPORT);
    return manquantes;
  }

  return Object.assign(base, {
    id,
    revsDiff,
    get: reperes.get,
    put: reperes.put,
    // The library's own gives up grouped reads for good when the first one meets a cut, and then asks for each document.
    bulkGet,
    // Asked for with each batch, only for a progress count that nobody reads, and a failure would go unhandled.
    info: async () => ({ db_name: nom, doc_count: 0, update_seq: 0 }),
  });
}
