import { type Base, baseCatalogue } from "@/core/data/bases";
import { COLLECTIONS_CATALOGUE } from "@/core/data/collections";
import type { Collection } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { documentsDits, noterParole, resteADire, revisionsRecues } from "@/core/data/paroleServeur";
import { lirePoste } from "@/core/device/poste";
import { baseDistante } from "./baseDistante";
import { etatReplication } from "./etatReplication";
import { lireCles } from "./rapatrier";
import { verifierCatalogue } from "./verifierCatalogue";

/** Characters of the longest revision. */
const REVISION_MAX = 50;
const PERIODE = 10 * 60_000;
const ATTENTE_SUITE = 1_000;
const ATTENTE_APRES_ECHEC = 60_000;

/** Of the branches of one document, that of the most changes wins, as in every database. */
function gagnant(branches: readonly (DocumentBase & { _deleted?: boolean })[]): DocumentBase | undefined {
  const rang = ({ _rev = "" }: DocumentBase) => _rev.padStart(REVISION_MAX, "0");
  return branches.filter(({ _deleted }) => !_deleted).sort((x, y) => (rang(x) < rang(y) ? 1 : -1))[0];
}

/** What the server holds of these ids; `dits` are those that it gave before. */
export async function demander(
  centrale: Base,
  ids: readonly string[],
  dits: ReadonlyMap<string, DocumentBase>,
): Promise<DocumentBase[]> {
  const lignes = await lireCles(centrale, [...ids]).catch((erreur) => {
    // It may keep lists of keys to itself, never what a replication needs.
    if (erreur.status !== 403 && erreur.status !== 405) throw erreur;
    return [];
  });
  const inchanges = lignes.flatMap(({ key, value }) => {
    const dit = dits.get(key);
    return dit && !value?.deleted && dit._rev === value?.rev ? dit : [];
  });
  const connus = new Set(inchanges.map(({ _id }) => _id));
  const docs = ids.filter((id) => !connus.has(id)).map((id) => ({ id }));
  const { results } = docs.length ? await centrale.bulkGet({ docs }) : { results: [] };
  const lus = results.flatMap(
    ({ docs: branches }) =>
      gagnant(branches.flatMap((branche) => ("ok" in branche ? (branche.ok as DocumentBase) : []))) ?? [],
  );
  return [...inchanges, ...lus];
}

/** Asks the central server itself, never a local one, for the members and the settings that this device knows of. */
export async function entendreServeur(): Promise<void> {
  const poste = lirePoste();
  const revisions = revisionsRecues();
  const dits = documentsDits();
  const ids = [...new Set([...Object.keys(revisions), ...dits.keys()])];
  if (!poste || !ids.length) return;
  const documents = await demander(baseDistante(poste.bases.catalogue), ids, dits);
  // A server put back empty must not lock everybody out.
  if (!documents.length) return;
  await noterParole(baseCatalogue, documents, revisions);
  await charger();
}

/**
 * Listens to the central server from time to time, and at once when something arrived that it hasn't spoken of, or when a
 * local server has changed the catalogue.
 */
export function suivreServeur(): () => void {
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let enCours = false;
  let verification: Promise<void> | undefined;
  /** More has changed since it began. */
  let encore = false;
  let arrete = false;
  /** The first one, over a whole catalogue, takes its time: no change of a member waits for it. */
  const verifier = () => {
    const poste = lirePoste();
    encore = !!verification;
    if (!poste || verification || arrete) return;
    verification = verifierCatalogue(baseDistante(poste.bases.catalogue))
      .catch(() => {})
      .finally(() => {
        verification = undefined;
        if (encore) verifier();
      });
  };
  const entendre = async () => {
    clearTimeout(minuterie);
    if (enCours || arrete) return;
    enCours = true;
    const delai = await entendreServeur().then(
      () => (resteADire() ? ATTENTE_SUITE : PERIODE),
      () => ATTENTE_APRES_ECHEC,
    );
    enCours = false;
    if (delai !== ATTENTE_APRES_ECHEC) verifier();
    if (!arrete) minuterie = setTimeout(entendre, delai);
  };
  const cesser = donneesLocales.subscribe((donnees, avant) => {
    const change = (liste: Collection) => donnees[liste] !== avant[liste];
    if ((change("utilisateurs") || change("parametres")) && resteADire()) void entendre();
    if (etatReplication.getState().relais && [...COLLECTIONS_CATALOGUE].some(change)) verifier();
  });
  void entendre();
  return () => {
    arrete = true;
    clearTimeout(minuterie);
    cesser();
  };
}
