/*
 * Lists the `.ts` and `.tsx` files at every depth below a folder, as sorted paths that begin with
 * it.
 */
import { readdirSync } from "node:fs";
import { join } from "node:path";

/** TypeScript files below a folder. */
export function fichiersSource(dossier: string): string[] {
  return readdirSync(dossier, { recursive: true, withFileTypes: true })
    .filter((entree) => entree.isFile() && /\.tsx?$/.test(entree.name))
    .map((entree) => join(entree.parentPath, entree.name))
    .sort();
}
