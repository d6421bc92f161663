/** Formatting, types, unused code, circles, the order of the floors, translations, the sizes of text and old browsers, side by side. */

import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { lireEspaces } from "./catalogues";
import { lacunesTextes, lireEmplois } from "./emploisTextes";
import { verifierEtages } from "./etages";
import { verifierNavigateurAncien } from "./navigateurAncien";
import { verifierTailles } from "./tailles";
import { fautesTextes } from "./verifierTextes";
import { verifierVersion } from "./version";

const executer = promisify(execFile);

/**
 * Gives nothing when the tool succeeds and its whole output when it fails. It never rejects, so
 * one failing tool does not hide the reports of the others in `Promise.all`.
 */
async function outil(nom: string, ...arguments_: string[]): Promise<string | undefined> {
  try {
    // Output beyond `maxBuffer` would end the tool and count as a failure, hence 64 MiB in place
    // of Node's much smaller default.
    await executer("npx", ["--no-install", nom, ...arguments_], { maxBuffer: 64 * 1024 * 1024 });
  } catch (erreur) {
    // A tool that could not start may leave both texts empty; the heading alone still marks the
    // failure.
    const { stdout = "", stderr = "" } = erreur as { stdout?: string; stderr?: string };
    return `── ${nom}\n${stdout}${stderr}`;
  }
}

/**
 * These checks are synchronous and finish before the first tool starts. Their results later stand
 * in `Promise.all` as plain values.
 */
const fautes = verifierEtages();
const tailles = verifierTailles();
const version = verifierVersion();
const espaces = lireEspaces();
const textes = [
  ...fautesTextes(espaces),
  ...lacunesTextes(espaces, lireEmplois()).flatMap(([quoi, lignes]) =>
    lignes.map((ligne) => `${quoi}: ${ligne}`),
  ),
];
const resultats = await Promise.all([
  outil("biome", "check", "--error-on-warnings", "--max-diagnostics=60", "."),
  outil("tsc", "--pretty", "false"),
  outil("knip", "--no-progress"),
  // What only tests use.
  outil(
    "knip",
    "--production",
    "--config",
    "knip.production.json",
    "--include",
    "exports,files",
    "--no-progress",
  ),
  fautes.length ? `── floors\n${fautes.join("\n")}` : undefined,
  textes.length ? `── translations\n${textes.join("\n")}` : undefined,
  tailles.length ? `── sizes of text\n${tailles.join("\n")}` : undefined,
  version.length ? `── version\n${version.join("\n")}` : undefined,
  verifierNavigateurAncien().then(
    (manques) => manques.length && `── unknown to Chromium 109\n${manques.join("\n")}`,
    (erreur: Error) => `── build\n${erreur.message}`,
  ),
]);
/**
 * Drops `undefined`, and also the 0 that the browser check gives when its list is empty.
 */
const echecs = resultats.filter(Boolean);
if (echecs.length) {
  console.error(echecs.join("\n\n"));
  process.exit(1);
}
console.log(
  "Formatting, types, unused code, floors, translations, sizes of text and old browsers are in order.",
);
