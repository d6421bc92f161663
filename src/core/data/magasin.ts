import { lireInstant } from "@/core/device/horloge";
import { type Base, baseCatalogue, baseOperations } from "./bases";
import { COLLECTIONS, COLLECTIONS_CATALOGUE, ordreCollection } from "./collections";
import { ContenuBase } from "./contenuBase";
import { avecDernieresVersions } from "./dernieresVersions";
import type { Utilisateur } from "./documents/catalogue";
import type { Collection, Collections } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";
import type { DocumentParametres } from "./documents/parametres";
import { donneesLocales } from "./donneesLocales";
import { lireDocument } from "./lireDocument";
import { memoriser } from "./listes";
import { reprendreParole, selonServeur } from "./paroleServeur";
import { avecVersionsChoisies, relireAutresVersions } from "./versionsChoisies";

/** What was last read whole, or is being read: whoever asks meanwhile waits for the same. */
let lecture: { bases: readonly Base[]; contenus: Promise<ContenuBase[]> } | undefined;
let contenus: ContenuBase[] = [];

/** Should both databases hold documents of a type, they are shown together. */
const reunir = Object.fromEntries(
  COLLECTIONS.map((collection) => [
    collection,
    memoriser((a: readonly DocumentBase[], b: readonly DocumentBase[]) => {
      if (!a.length || !b.length) return a.length ? a : b;
      return [...a, ...b].sort(ordreCollection(collection));
    }),
  ]),
) as Record<Collection, (a: readonly DocumentBase[], b: readonly DocumentBase[]) => readonly DocumentBase[]>;

/**
 * The lists as the databases stand: read whole the first time, then brought up to date with what changed. A writer that
 * must know what was written a moment ago reads them here; the screens are told by `charger`.
 */
export async function lireListes(): Promise<Collections> {
  const bases = [baseCatalogue, baseOperations];
  if (lecture?.bases.every((base, i) => base === bases[i])) {
    contenus = await lecture.contenus;
    await Promise.all(contenus.map((contenu) => contenu.avancer()));
  } else {
    const entiere = { bases, contenus: lireBases(bases) };
    lecture = entiere;
    contenus = await entiere.contenus.catch((erreur) => {
      if (lecture === entiere) lecture = undefined;
      throw erreur;
    });
  }
  const [catalogue, operations] = contenus as [ContenuBase, ContenuBase];
  const listes = COLLECTIONS.map((collection) => {
    const liste = avecDernieresVersions(collection, catalogue.liste(collection));
    // Every device writes operations: whoever made themselves a member there would be one on all devices.
    if (COLLECTIONS_CATALOGUE.has(collection)) return [collection, liste];
    return [collection, reunir[collection](liste, operations.liste(collection))];
  });
  const { utilisateurs, parametres } = selonServeur(equipeDe(catalogue));
  const arrives = { types: operations.typesArrives(), sequence: operations.sequence };
  await relireAutresVersions(arrives, () => void charger().catch(() => {}));
  const lues = Object.fromEntries(listes) as Collections;
  return {
    ...lues,
    ...avecVersionsChoisies(lues),
    utilisateurs,
    parametres: avecDernieresVersions("parametres", parametres),
  };
}

const equipeDe = (catalogue: ContenuBase) => ({
  utilisateurs: catalogue.liste("utilisateurs") as Collections["utilisateurs"],
  parametres: catalogue.liste("parametres") as Collections["parametres"],
});

async function lireBases(bases: readonly Base[]): Promise<ContenuBase[]> {
  const lus = await Promise.all(bases.map((base) => ContenuBase.lire(base)));
  await reprendreParole(baseCatalogue, equipeDe(lus[0] as ContenuBase));
  return lus;
}

/** Who may sign in, and the settings: they show while all the rest is read. */
export async function chargerEquipe(): Promise<void> {
  const lire = async <D extends DocumentBase>(type: D["type"], collection: Collection) => {
    const plage = { startkey: `${type}:`, endkey: `${type}:\ufff0` };
    const { rows } = await baseCatalogue.allDocs<D>({ ...plage, include_docs: true });
    const documents = rows.flatMap(({ doc }) => (doc && lireDocument(doc) === collection ? (doc as D) : []));
    return documents.sort(ordreCollection(collection));
  };
  const recus = {
    utilisateurs: await lire<Utilisateur>("utilisateur", "utilisateurs"),
    parametres: await lire<DocumentParametres>("parametres", "parametres"),
  };
  await reprendreParole(baseCatalogue, recus);
  donneesLocales.setState((connues) => (connues.pret ? connues : selonServeur(recus)));
}

/** The operations database as it was last read, whatever the screens make of it. */
export const documentsOperations = (): readonly (readonly DocumentBase[])[] => contenus[1]?.documents ?? [];

async function passer(): Promise<void> {
  const lues = await lireListes();
  // What a writer has brought in comes again with the change feed: the screens don't draw for it twice.
  const connues = donneesLocales.getState();
  if (connues.pret && COLLECTIONS.every((collection) => lues[collection] === connues[collection])) return;
  lireInstant();
  donneesLocales.setState({ ...lues, pret: true });
}

let derniere = Promise.resolve();
/** The pass that waits for its turn. */
let prochaine: Promise<void> | undefined;

/** One pass at a time; whoever asks during one shares the next, and waits for no other. */
export function charger(): Promise<void> {
  prochaine ??= derniere = derniere
    .catch(() => {})
    .then(() => {
      prochaine = undefined;
      return passer();
    });
  return prochaine;
}

donneesLocales.setState({ charger });

const SILENCE_MS = 80;
/** A replication that never pauses must not keep the till's own sales out of its sight. */
const ATTENTE_SILENCE_MAX_MS = 1_000;

/** Reloads the store once changes have been quiet for a moment. Starts from what the store already holds. */
export function ecouterBases(): () => void {
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let depuis: number | undefined;
  const recharger = () => {
    depuis = undefined;
    charger().catch(() => {});
  };
  const signaler = () => {
    const maintenant = performance.now();
    depuis ??= maintenant;
    clearTimeout(minuterie);
    minuterie = setTimeout(
      recharger,
      Math.min(SILENCE_MS, Math.max(0, depuis + ATTENTE_SILENCE_MAX_MS - maintenant)),
    );
  };
  const fils = contenus.map(({ base, sequence }) =>
    base
      .changes({ since: sequence, live: true, return_docs: false })
      .on("change", signaler)
      .on("error", () => {}),
  );
  return () => {
    for (const fil of fils) fil.cancel();
  };
}
