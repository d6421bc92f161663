/** Devices without screens around one server, and what their network and batteries do to them. */

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BrowserContext, Page } from "playwright-core";
import { build } from "vite";
import { afterAll } from "vitest";
import type { Appareil } from "./appareil.page";
import { ouvrirTerrain } from "./terrain";

declare const appareil: Appareil;

const RACINE = join(import.meta.dirname, "../..");
const PAGE = "tests/outils/appareil.html";

let construite: Promise<string> | undefined;
afterAll(async () => {
  if (construite) rmSync(await construite, { recursive: true, force: true });
});

/** Once for all the journeys of a file. */
async function construire(): Promise<string> {
  const outDir = mkdtempSync(join(tmpdir(), "mavek-flotte-"));
  await build({
    root: RACINE,
    logLevel: "error",
    build: {
      outDir,
      minify: false,
      // The application's groups are made for its own start.
      rolldownOptions: { input: join(RACINE, PAGE), output: { codeSplitting: false } },
    },
  });
  return outDir;
}

/** Opened for each try of a journey: a second one must not meet what the first has sent. */
export async function ouvrirFlotte() {
  construite ??= construire();
  const terrain = await ouvrirTerrain({ statique: await construite });

  async function allumer(page: Page) {
    await page.goto(`/${PAGE}`);
    await page.evaluate(() => appareil.demarrer());
  }

  return {
    ...terrain,
    async ajouter(nom: string) {
      const page = await terrain.appareilAppaire(nom);
      const poste = new Poste(nom, page, page.context(), allumer);
      await poste.contexte.exposeFunction("noterEcrit", (ids: string[]) => poste.ecrits.push(...ids));
      await allumer(page);
      return poste;
    },
  };
}

export type Flotte = Awaited<ReturnType<typeof ouvrirFlotte>>;

export class Poste {
  /** Documents that the device was told are stored. */
  readonly ecrits: string[] = [];

  constructor(
    readonly nom: string,
    public page: Page,
    readonly contexte: BrowserContext,
    private readonly allumer: (page: Page) => Promise<void>,
  ) {}

  couperReseau = () => this.contexte.setOffline(true);
  rendreReseau = () => this.contexte.setOffline(false);

  /** The page dies at once, whatever it was doing, and the application is opened again. */
  async tuer() {
    const session = await this.contexte.newCDPSession(this.page);
    const mort = new Promise((suite) => this.page.once("crash", suite));
    session.send("Page.crash").catch(() => {});
    await mort;
    const suivante = await this.contexte.newPage();
    await this.page.close();
    this.page = suivante;
    await this.allumer(suivante);
  }

  /** Sells without a pause; ends early when the page dies. */
  vendreEnContinu = (prefixe: string, nombre: number) =>
    this.page
      .evaluate(([p, n]) => appareil.vendreEnContinu(p, n), [prefixe, nombre] as const)
      .catch(() => {});

  contenu = () => this.page.evaluate(() => appareil.contenu());
  liste = (nom: Parameters<Appareil["liste"]>[0]) => this.page.evaluate((n) => appareil.liste(n), nom);
  sync = () => this.page.evaluate(() => appareil.sync());
  vendre = (nom: string) => this.page.evaluate((n) => appareil.vendre(n), nom);
}
