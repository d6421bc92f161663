import { lirePoste } from "@/core/device/poste";
import { baseCatalogue } from "../bases";
import type { DocumentBase } from "../documents/commun";
import { charger, donneesLocales } from "../magasin";
import { documentsDits, noterParole, resteADire, revisionsRecues } from "../paroleServeur";
import { baseDistante } from "./baseDistante";
import { lireCles } from "./rapatrier";
import { verifierCatalogue } from "./verifierCatalogue";

const PERIODE = 10 * 60_000;
const ATTENTE_SUITE = 1_000;
const ATTENTE_APRES_ECHEC = 60_000;

/** Asks the central server itself, never a local one, for the members and the settings that this device knows of. */
export async function entendreServeur(): Promise<void> {
  const poste = lirePoste();
  const revisions = revisionsRecues();
  const dits = documentsDits();
  const connus = [...new Set([...Object.keys(revisions), ...dits.keys()])];
  if (!poste || !connus.length) return;
  const centrale = baseDistante(poste.bases.catalogue);
  const tenus = (await lireCles(centrale, connus)).flatMap(({ key, error, value }) =>
    error || !value || value.deleted ? [] : { id: key, rev: value.rev },
  );
  // A server put back empty must not lock everybody out.
  if (!tenus.length) return;
  const nouveaux = tenus.filter(({ id, rev }) => dits.get(id)?._rev !== rev).map(({ id }) => id);
  const { rows } = nouveaux.length
    ? await centrale.allDocs<DocumentBase>({ keys: nouveaux, include_docs: true })
    : { rows: [] };
  const lus = new Map(rows.flatMap((row) => ("doc" in row && row.doc ? [[row.doc._id, row.doc]] : [])));
  const documents = tenus.flatMap(({ id }) => lus.get(id) ?? dits.get(id) ?? []);
  await noterParole(baseCatalogue, documents, revisions);
  await charger();
}

/** Listens to the central server from time to time, and at once when something arrived that it hasn't spoken of. */
export function suivreServeur(): () => void {
  let minuterie: ReturnType<typeof setTimeout> | undefined;
  let enCours = false;
  let verification: Promise<void> | undefined;
  let arrete = false;
  /** The first one, over a whole catalogue, takes its time: no change of a member waits for it. */
  const verifier = () => {
    const poste = lirePoste();
    if (!poste || verification || arrete) return;
    verification = verifierCatalogue(baseDistante(poste.bases.catalogue))
      .catch(() => {})
      .finally(() => {
        verification = undefined;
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
  const cesser = donneesLocales.subscribe(({ utilisateurs, parametres }, avant) => {
    const change = utilisateurs !== avant.utilisateurs || parametres !== avant.parametres;
    if (change && resteADire()) void entendre();
  });
  void entendre();
  return () => {
    arrete = true;
    clearTimeout(minuterie);
    cesser();
  };
}
