const BASE = "mavek_commun";
const VALEURS = "valeurs";
/** A disk that doesn't answer must not hold up a sale. */
const DELAI = 2_000;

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

/**
 * Replaces a text that all windows of this device share: one window after the other, where the key-value storage may
 * show two of them the same text. Fails when the device stores nothing more.
 */
export async function changerValeurCommune(
  cle: string,
  changer: (ancienne: string | undefined) => string,
): Promise<string> {
  const base = await ouvrir();
  return new Promise<string>((reussir, echouer) => {
    // What it holds can be found again: no till waits for the disk to turn.
    const transaction = base.transaction(VALEURS, "readwrite", { durability: "relaxed" });
    const valeurs = transaction.objectStore(VALEURS);
    const lecture = valeurs.get(cle);
    let nouvelle: string;
    lecture.onsuccess = () => {
      nouvelle = changer(lecture.result);
      valeurs.put(nouvelle, cle);
    };
    transaction.oncomplete = () => reussir(nouvelle);
    transaction.onabort = () => echouer(transaction.error);
    setTimeout(echouer, DELAI, new Error("The shared storage does not answer."));
  }).catch((erreur) => {
    oublier();
    throw erreur;
  });
}
