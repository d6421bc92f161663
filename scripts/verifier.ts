/** Formatting, types, unused code, circles and the order of the floors, side by side. */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { verifierEtages } from "./etages";

const executer = promisify(execFile);

async function outil(nom: string, ...arguments_: string[]): Promise<string | undefined> {
  try {
    await executer("npx", ["--no-install", nom, ...arguments_], { maxBuffer: 64 * 1024 * 1024 });
  } catch (erreur) {
    const { stdout = "", stderr = "" } = erreur as { stdout?: string; stderr?: string };
    return `── ${nom}\n${stdout}${stderr}`;
  }
}

const fautes = verifierEtages();
const resultats = await Promise.all([
  outil("biome", "check", "--error-on-warnings", "--max-diagnostics=60", "."),
  outil("tsc", "--pretty", "false"),
  outil("knip", "--no-progress"),
  fautes.length ? `── floors\n${fautes.join("\n")}` : undefined,
]);
const echecs = resultats.filter(Boolean);
if (echecs.length) {
  console.error(echecs.join("\n\n"));
  process.exit(1);
}
console.log("Formatting, types, unused code and floors are in order.");
