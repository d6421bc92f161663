import { readdirSync, statSync, utimesSync } from "node:fs";
import { join } from "node:path";
import { build } from "vite";

const RACINE = join(import.meta.dirname, "..");
export const DOSSIER_CONSTRUIT = join(RACINE, "dist");
const INDEX_CONSTRUIT = join(DOSSIER_CONSTRUIT, "index.html");
const SOURCES = [
  "src",
  "public",
  "index.html",
  "vite.config.ts",
  "scripts/bibliothequeBases.ts",
  "scripts/catalogues.ts",
  "scripts/textesSource.ts",
  "scripts/melangesCouleurs.ts",
  "package.json",
  "package-lock.json",
];

/** Folders count too: their date tells that a file was removed. */
function derniereModification(chemin: string): number {
  const etat = statSync(chemin);
  const enfants = etat.isDirectory() ? readdirSync(chemin).map((nom) => join(chemin, nom)) : [];
  return Math.max(etat.mtimeMs, ...enfants.map(derniereModification));
}

/** Builds the application when its sources changed since the last time. */
export async function construireAuBesoin(): Promise<void> {
  const construit = statSync(INDEX_CONSTRUIT, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (Math.max(...SOURCES.map((nom) => derniereModification(join(RACINE, nom)))) < construit) return;
  console.log("Building the application…");
  const debut = new Date();
  await build({ root: RACINE, logLevel: "warn" });
  // What was saved during the build counts for the next one.
  utimesSync(INDEX_CONSTRUIT, debut, debut);
}
