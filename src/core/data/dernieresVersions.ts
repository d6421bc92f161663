/**
 * Records of the catalogue in a later version than the database holds: what the server has just accepted from this
 * device, or told it. Screens and forms go on from there, long before replication brings as much.
 */

import { collectionDe, ordreCollection } from "./collections";
import type { Collection } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";
import { donneesLocales, relireDonnees } from "./donneesLocales";
import { indexerParId } from "./indexer";
import { integrer } from "./integrer";
import { memoriser } from "./listes";

/** The server may have had nothing to change: its next version is then somebody else's. */
const ATTENTE_MAX_MS = 30_000;

interface Version {
  fiche: DocumentBase;
  retiree?: boolean;
  /**
   * The revision that this device had when the central server answered otherwise: a stranger in the place of the local
   * server may have counted it as high as they liked.
   */
  dementie?: string | undefined;
}

type Versions = ReadonlyMap<string, Version>;

const AUCUNE: Versions = new Map();
const versions = new Map<string, Versions>();
const listes = new Map<
  string,
  (liste: readonly DocumentBase[], versions: Versions) => readonly DocumentBase[]
>();

/** How often a record was changed. */
const rang = ({ _rev = "" }: Partial<DocumentBase> = {}): number => Number.parseInt(_rev, 10) || 0;

const depasse = ({ fiche, dementie }: Version, connue: Partial<DocumentBase> | undefined): boolean =>
  rang(fiche) > rang(connue) || (!!dementie && dementie === connue?._rev);

/** The latest version known of a record, given the one that the store shows. */
export function derniereVersion<D extends DocumentBase>(id: string, connue: D | undefined): D | undefined {
  const version = versions.get(collectionDe(id) ?? "")?.get(id);
  if (!version || !depasse(version, connue)) return connue;
  return version.retiree ? undefined : (version.fiche as D);
}

function completer(collection: string, liste: readonly DocumentBase[], siennes: Versions) {
  const connues = indexerParId(liste);
  const dernieres = [...siennes.values()].filter((version) =>
    depasse(version, connues.get(version.fiche._id)),
  );
  return integrer(
    liste,
    ordreCollection(collection),
    dernieres.flatMap(({ fiche }) => connues.get(fiche._id) ?? []),
    dernieres.flatMap(({ fiche, retiree }) => (retiree ? [] : fiche)),
  );
}

/** A list of the catalogue with the latest version known of each record. */
export function avecDernieresVersions<D extends DocumentBase>(
  collection: string,
  liste: readonly D[],
): readonly D[] {
  const siennes = versions.get(collection);
  if (!siennes?.size) return liste;
  const lire = listes.get(collection) ?? memoriser((...lues) => completer(collection, ...lues));
  listes.set(collection, lire);
  return lire(liste, siennes) as readonly D[];
}

function changer(collection: string, faire: (siennes: Map<string, Version>) => void): void {
  const siennes = new Map(versions.get(collection) ?? AUCUNE);
  faire(siennes);
  versions.set(collection, siennes);
}

/** A run over thousands of records must not draw the screens for each. */
const PAUSE_MS = 200;
const aMontrer = new Set<Collection>();
let minuterie: ReturnType<typeof setTimeout> | undefined;

/** At once, then at most every so often. */
function montrer(): void {
  if (minuterie || !aMontrer.size) return;
  const connues = donneesLocales.getState();
  const completees = [...aMontrer].map((nom) => [
    nom,
    avecDernieresVersions(nom, connues[nom] as readonly DocumentBase[]),
  ]);
  aMontrer.clear();
  donneesLocales.setState(Object.fromEntries(completees));
  minuterie = setTimeout(() => {
    minuterie = undefined;
    montrer();
  }, PAUSE_MS);
}

/** Takes in versions of which each has its revision. Members come by the server's own word alone. */
export function noterVersions(recues: readonly Version[]): void {
  for (const recue of recues) {
    const { _id } = recue.fiche;
    const collection = collectionDe(_id);
    if (!collection || collection === "utilisateurs") continue;
    // What is changed next rests on the server's answer, too.
    const version = { ...recue, dementie: recue.dementie ?? versions.get(collection)?.get(_id)?.dementie };
    changer(collection, (siennes) => siennes.set(_id, version));
    aMontrer.add(collection);
    setTimeout(() => {
      if (versions.get(collection)?.get(_id) !== version) return;
      changer(collection, (siennes) => siennes.delete(_id));
      void relireDonnees();
    }, ATTENTE_MAX_MS);
  }
  montrer();
}

/** The revision that the server's next write of a record will have, as far as one can tell. */
export const revisionSuivante = (fiche: Partial<DocumentBase>): string => `${rang(fiche) + 1}-`;
