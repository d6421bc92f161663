/** Checks, unit tests, build and journeys, one after the other; the last line counts the tests. */
import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { trouverChromium } from "./chromium";

const RACINE = join(import.meta.dirname, "..");
const sorties = mkdtempSync(join(tmpdir(), "mavek-essais-"));
const echecs: string[] = [];
const total = { reussis: 0, rates: 0 };

function lancer(commande: string, ...options: string[]): boolean {
  return spawnSync(commande, options, { cwd: RACINE, stdio: ["ignore", "inherit", "inherit"] }).status === 0;
}

function etape(nom: string, faire: () => boolean): boolean {
  console.log(`\n── ${nom}`);
  const reussie = faire();
  if (!reussie) echecs.push(nom);
  return reussie;
}

interface ResultatsVitest {
  numPassedTests: number;
  numFailedTests: number;
  testResults: { status: string; assertionResults: unknown[] }[];
}

function essais(projet: string): boolean {
  const fichier = join(sorties, `${projet}.json`);
  const options = ["--reporter=default", "--reporter=json", `--outputFile.json=${fichier}`];
  const reussis = lancer("npx", "--no-install", "vitest", "run", "--project", projet, ...options);
  try {
    const resultats = JSON.parse(readFileSync(fichier, "utf8")) as ResultatsVitest;
    // A file that breaks before its first test counts as one failure.
    const casses = resultats.testResults.filter((f) => f.status === "failed" && !f.assertionResults.length);
    total.reussis += resultats.numPassedTests;
    total.rates += resultats.numFailedTests + casses.length;
    return reussis;
  } catch {
    console.error(`The ${projet} tests left no results.`);
    return false;
  }
}

function installerChromium(): boolean {
  if (trouverChromium()) return true;
  const apt = process.getuid?.() === 0 ? ["apt-get"] : ["sudo", "apt-get"];
  const [commande = "apt-get", ...debut] = apt;
  lancer(commande, ...debut, "update", "-q");
  lancer(commande, ...debut, "install", "-y", "-q", "--no-install-recommends", "chromium");
  if (trouverChromium()) return true;
  console.error("Chromium is missing: install it, or give its path in MAVEK_CHROMIUM.");
  return false;
}

etape("Checks", () => lancer("npm", "run", "-s", "check"));
etape("Unit tests", () => essais("unites"));
const pret =
  etape("Build", () => lancer("npm", "run", "-s", "build")) && etape("Chromium", installerChromium);
if (pret) etape("Journeys", () => essais("parcours"));
else echecs.push("Journeys (not run)");

rmSync(sorties, { recursive: true });
if (echecs.length) console.log(`\nFailed: ${echecs.join(", ")}`);
console.log(`\n${total.reussis} passed, ${total.rates} failed`);
process.exitCode = echecs.length ? 1 : 0;
