/** Files of the application that the server no longer has, since an update: only a new page knows the new ones. */
export class FichierRetire extends Error {}

const arrivees = new Map<string, Promise<void>>();

async function amener(adresse: string): Promise<void> {
  const reponse = await fetch(adresse);
  const echec = `${adresse}: ${reponse.status}`;
  // Some servers answer with the page itself for what they don't have.
  if (reponse.status === 404 || reponse.headers.get("Content-Type")?.startsWith("text/html"))
    throw new FichierRetire(echec);
  if (!reponse.ok) throw new Error(echec);
  await reponse.arrayBuffer();
}

function annoncer(adresse: string): void {
  const lien = document.createElement("link");
  lien.rel = "modulepreload";
  lien.href = adresse;
  document.head.append(lien);
}

function avoir(fichier: string): Promise<void> {
  const adresse = import.meta.env.BASE_URL + fichier;
  const connue = arrivees.get(adresse);
  if (connue) return connue;
  // A start that fails loads the page again, and its files are too many to be fetched twice.
  const demarre = document.readyState !== "complete";
  if (demarre) annoncer(adresse);
  const arrivee = demarre ? Promise.resolve() : amener(adresse);
  arrivees.set(adresse, arrivee);
  arrivee.catch(() => arrivees.delete(adresse));
  return arrivee;
}

export type Prealable = () => Promise<unknown>;

let prealable: Prealable | undefined;

/** What modules asked for from now on wait for, while their own files come. */
export function attendreAvantImport(attente?: Prealable): void {
  prealable = attente;
}

/**
 * Brings all files of a module into the browser's cache before it is imported: an import that fails is remembered, and
 * never asks for its files again. The build wraps each `import()` with it.
 */
export async function importerAvecFichiers<M>(importer: () => Promise<M>, fichiers: readonly string[] = []) {
  await Promise.all([prealable?.(), ...fichiers.map(avoir)]);
  return importer();
}
