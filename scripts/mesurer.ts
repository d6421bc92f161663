/**
 * `npm run bench`: figures of the application in Chromium, on a month of a busy restaurant. Each file of `mesures/`
 * named `*.page.ts` (runs in a page that holds the month), `*.lent.ts` (the same, the processor slowed 4 times) or `*.navigateur.ts` (drives the browser) adds its own.
 * `npm run bench -- vente` keeps the files whose name holds that word; with `--ancien`, all of it runs on the oldest
 * browser that the application is made for.
 */

import { createHash } from "node:crypto";
import {
  cpSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, chromium } from "playwright-core";
import { build, preview } from "vite";
import { ARGUMENTS_CHROMIUM, deballerChromiumAncien, trouverChromium } from "./chromium";
import type { Figure, MesureNavigateur } from "./mesures/mesure";
import { finDerniereJournee } from "./mesures/moisDeRestaurant";
import type { Atelier, Duree } from "./mesures/page";

declare const atelier: Atelier;

const RACINE = join(import.meta.dirname, "..");
const MESURES = join(import.meta.dirname, "mesures");
const PAGE = "scripts/mesures/page.html";
/** A browser keeps its data by address, and the port is whichever is free. */
const HOTE = "mesures.localhost";
const ADRESSE = `http://${HOTE}/`;
const adressePage = ADRESSE + PAGE;

const ancien = process.argv.includes("--ancien");
const mots = process.argv.slice(2).filter((mot) => !mot.startsWith("--"));
const fichiers = readdirSync(MESURES)
  .filter((nom) => /\.(page|lent|navigateur)\.ts$/.test(nom))
  .filter((nom) => mots.length === 0 || mots.some((mot) => nom.includes(mot)))
  .sort();
if (fichiers.length === 0) throw new Error(`No measure is named ${mots.join(" or ")}`);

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
  preview: { open: false },
});
const port = new URL(serveur.resolvedUrls?.local[0] as string).port;
const executablePath = ancien ? await deballerChromiumAncien() : trouverChromium();

/** On disk, as on a device: the databases of a private window stay in memory. */
const ouvrirNavigateur = (profil: string): Promise<BrowserContext> =>
  chromium.launchPersistentContext(profil, {
    executablePath,
    locale: "fr-FR",
    args: [...ARGUMENTS_CHROMIUM, `--host-resolver-rules=MAP ${HOTE} 127.0.0.1:${port}`],
  });

const RESERVES = "mavek-etablissements-";

/** Writing the documents takes minutes: those of today serve for every run. */
async function profilDuJour(): Promise<string> {
  const empreinte = createHash("sha256").update(`${executablePath} ${finDerniereJournee()}`);
  for (const nom of ["moisDeRestaurant.ts", "page.ts"])
    empreinte.update(readFileSync(join(MESURES, nom), "utf8"));
  const reserve = join(tmpdir(), RESERVES + empreinte.digest("hex").slice(0, 12));
  for (const nom of readdirSync(tmpdir()).filter((autre) => autre.startsWith(RESERVES)))
    if (statSync(join(tmpdir(), nom)).mtimeMs < Date.now() - 86_400_000)
      rmSync(join(tmpdir(), nom), { recursive: true, force: true });
  const durees: Duree[] = fichiers.includes("annee.navigateur.ts") ? ["mesures", "annee"] : ["mesures"];
  for (const duree of durees) {
    const fait = join(reserve, duree);
    if (existsSync(fait)) continue;
    console.log(duree === "annee" ? "Writing the year…" : "Writing the month…");
    const contexte = await ouvrirNavigateur(reserve);
    const page = await contexte.newPage();
    await page.goto(adressePage);
    await page.evaluate((choisie) => atelier.preparer(choisie), duree);
    await contexte.close();
    writeFileSync(fait, "");
  }
  const profil = join(dossier, "profil");
  cpSync(reserve, profil, { recursive: true });
  return profil;
}

const contexte = await ouvrirNavigateur(await profilDuJour());

async function mesurer(fichier: string): Promise<Figure[]> {
  if (fichier.endsWith(".navigateur.ts")) {
    const module: { default: MesureNavigateur } = await import(join(MESURES, fichier));
    return module.default({ adresse: ADRESSE, adressePage, contexte });
  }
  const page = await contexte.newPage();
  if (fichier.endsWith(".lent.ts")) {
    const session = await contexte.newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  }
  await page.goto(adressePage);
  const figures = await page.evaluate((nom) => atelier.mesurer(nom), fichier);
  await page.close();
  return figures;
}

let tenus = true;
try {
  const page = await contexte.newPage();
  await page.goto(adressePage);
  await page.evaluate(() => atelier.relier("mesures"));
  await page.close();
  for (const fichier of fichiers)
    try {
      for (const figure of await mesurer(fichier)) tenus = ecrire(figure) && tenus;
    } catch (erreur) {
      console.log(`✗ ${fichier}: ${erreur}`);
      tenus = false;
    }
} finally {
  await contexte.close();
  await serveur.close();
  rmSync(dossier, { recursive: true, force: true });
}
process.exit(tenus ? 0 : 1);
