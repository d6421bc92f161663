import { accessSync, constants, createReadStream, createWriteStream } from "node:fs";
import { rename } from "node:fs/promises";
import { createRequire } from "node:module";
import { tmpdir } from "node:os";
import { delimiter, dirname, join } from "node:path";
import { pipeline } from "node:stream/promises";
import { createBrotliDecompress } from "node:zlib";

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

/**
 * What the tests and measures start it with: nothing of its own on the network, and no address list, of which each window
 * draws two that nobody sees.
 */
export const ARGUMENTS_CHROMIUM: string[] = [
  "--disable-quic",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
  `--disable-features=${[
    "WebUIOmniboxPopup",
    "WebUIOmniboxAimPopup",
    // This list takes the place of the one that the test library gives.
    "DestroyProfileOnBrowserClose",
    "HttpsFirstBalancedModeAutoEnable",
    "HttpsUpgrades",
    "MediaRouter",
    "OptimizationHints",
    "PaintHolding",
    "ThirdPartyStoragePartitioning",
  ]}`,
];

/** The last browser of Windows 7 and 8, unpacked once for all runs. */
export async function deballerChromiumAncien(): Promise<string> {
  const paquet = dirname(createRequire(import.meta.url).resolve("@sparticuz/chromium/package.json"));
  const chemin = join(tmpdir(), "mavek-chromium-109");
  if (estExecutable(chemin)) return chemin;
  const partiel = `${chemin}-${process.pid}`;
  await pipeline(
    createReadStream(join(paquet, "bin/chromium.br")),
    createBrotliDecompress(),
    createWriteStream(partiel, { mode: 0o755 }),
  );
  await rename(partiel, chemin);
  return chemin;
}
