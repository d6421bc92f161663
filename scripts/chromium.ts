import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const NOMS = ["chromium", "chromium-browser"];

function estExecutable(chemin: string): boolean {
  try {
    accessSync(chemin, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** Full path of the browser of the journeys: the setting MAVEK_CHROMIUM, else the one on PATH. */
export function trouverChromium(): string | undefined {
  if (process.env.MAVEK_CHROMIUM) return process.env.MAVEK_CHROMIUM;
  const dossiers = (process.env.PATH ?? "").split(delimiter).filter(Boolean);
  return dossiers.flatMap((dossier) => NOMS.map((nom) => join(dossier, nom))).find(estExecutable);
}
