import { enMoinsDe } from "./enMoinsDe";

const BASE = "mavek_commun";
const VALEURS = "valeurs";
/** A disk that doesn't answer must not hold up a sale. */
const PATIENCE = 2_000;
/** A start reads what it can't do without, from a disk that wakes up. */
const PATIENCE_DEMARRAGE = 10_000;

let ouverte: Promise<IDBDatabase> | undefined;

function ouvrir(): Promise<IDBDatabase> {
  ouverte ??= new Promise<IDBDatabase>((reussir, echouer) => {
    const demande = indexedDB.open(BASE, 1);
    demande.onupgradeneeded = () => demande.result.createObjectStore(VALEURS);
    demande.onerror = () => echouer(demande.error);
    demande.onsuccess = () => {
      const base = demande.result;
      base.onclose = oublier;
      reussir(base);
    };
  });
  return ouverte;
}

const oublier = () => {
  ouverte = undefined;
};

/** `agir` asks for what it needs, and returns what reads the answers once all is done. */
async function surValeurs<R>(
  mode: IDBTransactionMode,
  durability: IDBTransactionDurability,
  agir: (valeurs: IDBObjectStore) => () => R,
): Promise<R> {
  const travail = ouvrir().then(
    (base) =>
      new Promise<R>((reussir, echouer) => {
        const transaction = base.transaction(VALEURS, mode, { durability });
        const resultat = agir(transaction.objectStore(VALEURS));
        transaction.oncomplete = () => reussir(resultat());
        transaction.onabort = () => echouer(transaction.error);
      }),
  );
  const muet = () => new Error("The shared storage does not answer.");
  return enMoinsDe(mode === "readonly" ? PATIENCE_DEMARRAGE : PATIENCE, travail, muet).catch((erreur) => {
    oublier();
    throw erreur;
  });
}

/**
 * Replaces a text that all windows of this device share: one window after the other, where the key-value storage may
 * show two of them the same text. Fails when the device stores nothing more.
 */
export const changerValeurCommune = (
  cle: string,
  changer: (ancienne: string | undefined) => string,
): Promise<string> =>
  // What it holds can be found again: no till waits for the disk to turn.
  surValeurs("readwrite", "relaxed", (valeurs) => {
    const lecture = valeurs.get(cle);
    let nouvelle: string;
    lecture.onsuccess = () => {
      nouvelle = changer(lecture.result);
      valeurs.put(nouvelle, cle);
    };
    return () => nouvelle;
  });

const enAttente = new Map<string, string | undefined>();
let enCours = Promise.resolve();
let prochaine: Promise<void> | undefined;

/**
 * Keeps a text for whoever starts after a power cut; without one, forgets it. Fulfilled once the disk has it. What is
 * given while a write is under way goes with the next one, each key once.
 */
export function garderValeur(cle: string, valeur: string | undefined): Promise<void> {
  enAttente.set(cle, valeur);
  prochaine ??= enCours.catch(() => {}).then(ecrireAttente);
  enCours = prochaine;
  return prochaine;
}

function ecrireAttente(): Promise<void> {
  const changements = [...enAttente];
  enAttente.clear();
  prochaine = undefined;
  return surValeurs("readwrite", "strict", (valeurs) => {
    for (const [cle, valeur] of changements)
      if (valeur === undefined) valeurs.delete(cle);
      else valeurs.put(valeur, cle);
    return () => {};
  });
}

/** The texts kept under keys that begin so. */
export const valeursGardees = (debut: string): Promise<Map<string, string>> =>
  surValeurs("readonly", "default", (valeurs) => {
    const plage = IDBKeyRange.bound(debut, `${debut}\uffff`);
    const [cles, textes] = [valeurs.getAllKeys(plage), valeurs.getAll(plage)];
    return () => new Map(cles.result.map((cle, rang) => [String(cle), textes.result[rang]]));
  });
