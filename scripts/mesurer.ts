/**
 * `npm run bench`: figures of the application in Chromium, on a month of a busy restaurant. Each file of `mesures/`
 * named `*.page.ts` (runs in a page that holds the month), `*.lent.ts` (the same, the processor slowed 4 times) or `*.navigateur.ts` (drives the browser) adds its own.
 * `npm run bench -- vente` keeps the files whose name holds that word.
 */
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import { build, preview } from "vite";
import { trouverChromium } from "./chromium";
import type { Figure, MesureNavigateur } from "./mesures/mesure";
import type { Atelier } from "./mesures/page";

declare const atelier: Atelier;

const RACINE = join(import.meta.dirname, "..");
const MESURES = join(import.meta.dirname, "mesures");
const PAGE = "scripts/mesures/page.html";

const mots = process.argv.slice(2);
const fichiers = readdirSync(MESURES)
  .filter((nom) => /\.(page|lent|navigateur)\.ts$/.test(nom))
  .filter((nom) => mots.length === 0 || mots.some((mot) => nom.includes(mot)))
  .sort();

function ecrire({ quoi, valeur, unite, auPlus, auMoins }: Figure): boolean {
  const tenu = valeur <= (auPlus ?? Infinity) && valeur >= (auMoins ?? -Infinity);
  const but = auPlus !== undefined ? `at most ${auPlus}` : auMoins !== undefined ? `at least ${auMoins}` : "";
  const texte = valeur.toFixed(valeur < 100 ? 1 : 0);
  console.log(`${tenu ? " " : "✗"} ${quoi.padEnd(52)} ${texte.padStart(8)} ${unite.padEnd(6)} ${but}`);
  return tenu;
}

const dossier = mkdtempSync(join(tmpdir(), "mavek-mesures-"));
const outDir = join(dossier, "application");
await build({ root: RACINE, logLevel: "error", build: { outDir } });
// The application's files are divided for its own start.
const output = { codeSplitting: false };
await build({
  root: RACINE,
  logLevel: "error",
  build: { outDir, emptyOutDir: false, rolldownOptions: { input: join(RACINE, PAGE), output } },
});
const serveur = await preview({
  root: RACINE,
  logLevel: "error",
  build: { outDir },
  preview: { port: Number(process.env.PORT ?? 4300), open: false },
});
const adresse = serveur.resolvedUrls?.local[0] as string;
// On disk, as on a device: the databases of a private window stay in memory.
const contexte = await chromium.launchPersistentContext(join(dossier, "profil"), {
  executablePath: trouverChromium(),
  locale: "fr-FR",
});

let tenus = true;
try {
  const adressePage = adresse + PAGE;
  const page = await contexte.newPage();
  await page.goto(adressePage);
  console.log("Writing the month…");
  await page.evaluate(() => atelier.preparer());
  await page.close();
  for (const fichier of fichiers) {
    let figures: Figure[];
    if (!fichier.endsWith(".navigateur.ts")) {
      const page = await contexte.newPage();
      if (fichier.endsWith(".lent.ts")) {
        const session = await contexte.newCDPSession(page);
        await session.send("Emulation.setCPUThrottlingRate", { rate: 4 });
      }
      await page.goto(adressePage);
      figures = await page.evaluate((nom) => atelier.mesurer(nom), fichier);
      await page.close();
    } else {
      const { default: mesurer }: { default: MesureNavigateur } = await import(join(MESURES, fichier));
      figures = await mesurer({ adresse, adressePage, contexte });
    }
    for (const figure of figures) tenus = ecrire(figure) && tenus;
  }
} finally {
  await contexte.close();
  await serveur.close();
  rmSync(dossier, { recursive: true, force: true });
}
process.exit(tenus ? 0 : 1);
