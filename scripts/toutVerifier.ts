/** Checks, unit tests, build and journeys, one after the other; the last line counts the tests. */

import { spawnSync } from "node:child_process";
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BilanEssais } from "./bilanEssais";
import { trouverChromium } from "./chromium";

const RACINE = join(import.meta.dirname, "..");
/**
 * Each test project leaves its results here as one JSON file. The folder goes at the end, once the
 * counts are in `total`.
 */
const sorties = mkdtempSync(join(tmpdir(), "mavek-essais-"));
const echecs: string[] = [];
const total: BilanEssais = { reussis: 0, rates: [], hesitants: [] };

/**
 * False as well when the command cannot start or is killed, since `status` is then null. With its
 * input closed, a command cannot wait for an answer.
 */
function lancer(commande: string, ...options: string[]): boolean {
  return spawnSync(commande, options, { cwd: RACINE, stdio: ["ignore", "inherit", "inherit"] }).status === 0;
}

/**
 * A failed step is only noted, so the next ones still run; the names in `echecs` decide the exit
 * code at the end.
 */
function etape(nom: string, faire: () => boolean): boolean {
  console.log(`\n── ${nom}`);
  const reussie = faire();
  if (!reussie) echecs.push(nom);
  return reussie;
}

function essais(projet: string): boolean {
  const fichier = join(sorties, `${projet}.json`);
  // The child process inherits this variable, so it must be set before the launch.
  process.env.MAVEK_BILAN = fichier;
  const options = ["--reporter=default", "--reporter=./scripts/bilanEssais.ts"];
  const reussis = lancer("npx", "--no-install", "vitest", "run", "--project", projet, ...options);
  // A run that stops before its report would add nothing to the totals, so it counts as failed.
  if (!existsSync(fichier)) {
    console.error(`The ${projet} tests left no results.`);
    return false;
  }
  const bilan = JSON.parse(readFileSync(fichier, "utf8")) as BilanEssais;
  total.reussis += bilan.reussis;
  total.rates.push(...bilan.rates);
  total.hesitants.push(...bilan.hesitants);
  return reussis;
}

function installerChromium(): boolean {
  if (trouverChromium()) return true;
  // Where `getuid` does not exist the comparison is false and `sudo` is used.
  const apt = process.getuid?.() === 0 ? ["apt-get"] : ["sudo", "apt-get"];
  const [commande = "apt-get", ...debut] = apt;
  // The outcome of both commands is ignored: the search that follows decides.
  lancer(commande, ...debut, "update", "-q");
  lancer(commande, ...debut, "install", "-y", "-q", "--no-install-recommends", "chromium");
  if (trouverChromium()) return true;
  console.error("Chromium is missing: install it, or give its path in MAVEK_CHROMIUM.");
  return false;
}

etape("Checks", () => lancer("npm", "run", "-s", "check"));
etape("Unit tests", () => essais("unites"));
/**
 * A failed build skips the Chromium step, and the journeys are then listed as not run.
 */
const pret =
  etape("Build", () => lancer("npm", "run", "-s", "build")) && etape("Chromium", installerChromium);
if (pret) etape("Journeys", () => essais("parcours"));
else echecs.push("Journeys (not run)");

rmSync(sorties, { recursive: true });
for (const essai of total.hesitants) console.log(`\nPassed at the second try only: ${essai}`);
for (const essai of total.rates) console.log(`\nFailed: ${essai}`);
if (echecs.length) console.log(`\nNot passed: ${echecs.join(", ")}`);
console.log(`\n${total.reussis} passed, ${total.rates.length} failed`);
process.exitCode = echecs.length ? 1 : 0;
