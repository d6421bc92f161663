/** Installs the packages when they are missing or older than the lock file. Runs before there is any package: it imports none. */
import { spawnSync } from "node:child_process";
import { statSync, utimesSync } from "node:fs";
import { join } from "node:path";

// The build tools load each other in a way that older ones lack.
if (!process.features.require_module) {
  console.error(
    `This is Node.js ${process.version}, too old for Mavek: install 20.19, 22.12 or a newer one.`,
  );
  process.exit(1);
}

const RACINE = join(import.meta.dirname, "..");
const VERROU = join(RACINE, "package-lock.json");
const INSTALLES = join(RACINE, "node_modules/.package-lock.json");

const date = (chemin) => statSync(chemin, { throwIfNoEntry: false })?.mtimeMs ?? 0;

export function installerPaquets() {
  if (date(INSTALLES) >= date(VERROU)) return;
  console.log("Installing the packages…");
  const { status } = spawnSync("npm", ["install", "--no-audit", "--no-fund", "--loglevel=error"], {
    cwd: RACINE,
    stdio: ["ignore", "inherit", "inherit"],
    shell: process.platform === "win32",
  });
  if (status !== 0) process.exit(status ?? 1);
  utimesSync(INSTALLES, new Date(), new Date());
}
