/** Devices whose power can be cut: each is a browser of its own, started again from what its disk surely held. */

import { cpSync, existsSync, mkdtempSync, readdirSync, readlinkSync, rmSync, statSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContext, chromium, type Page } from "playwright-core";
import { ARGUMENTS_CHROMIUM, trouverChromium } from "../../scripts/chromium";

/**
 * The browser promises that a write made strictly is on the disk once it is complete, with all that it wrote before;
 * of the others it promises nothing. At each of these moments the page waits here until its databases are copied.
 */
function guetter(adresse: string) {
  const enCours = new Set<IDBTransaction>();
  Object.assign(globalThis, { ecrituresEnCours: enCours });
  const ouvrir = IDBDatabase.prototype.transaction;
  IDBDatabase.prototype.transaction = function (...options) {
    const transaction = ouvrir.apply(this, options);
    if (transaction.durability === "strict") {
      enCours.add(transaction);
      transaction.addEventListener("complete", () => {
        const requete = new XMLHttpRequest();
        requete.open("GET", adresse, false);
        requete.send();
        enCours.delete(transaction);
      });
    }
    return transaction;
  };
}

const contenu = (dossier: string) =>
  readdirSync(dossier, { recursive: true, encoding: "utf8" })
    .map((nom) => `${nom} ${statSync(join(dossier, nom), { throwIfNoEntry: false })?.size}`)
    .join("\n");

/** Opens the application at `baseURL` on a device of its own. */
export async function brancher(baseURL: string) {
  const dossier = mkdtempSync(join(tmpdir(), "mavek-courant-"));
  const profil = join(dossier, "profil");
  const vivant = (nom: string) => join(profil, "Default", nom);
  const garde = (nom: string) => join(dossier, nom);

  function copier(): void {
    for (let avant: string | undefined; avant !== contenu(vivant("IndexedDB")); )
      try {
        avant = contenu(vivant("IndexedDB"));
        rmSync(garde("IndexedDB"), { recursive: true, force: true });
        cpSync(vivant("IndexedDB"), garde("IndexedDB"), { recursive: true });
      } catch {
        // The browser was tidying up its files.
        avant = undefined;
      }
  }
  const temoin = createServer((_, reponse) => {
    copier();
    reponse.writeHead(200, { "Access-Control-Allow-Origin": "*" }).end();
  });
  await new Promise<void>((pret) => temoin.listen(0, "127.0.0.1", pret));
  const adresseTemoin = `http://127.0.0.1:${(temoin.address() as AddressInfo).port}`;

  async function demarrer(): Promise<BrowserContext> {
    const lance = await chromium.launchPersistentContext(profil, {
      executablePath: trouverChromium(),
      args: ARGUMENTS_CHROMIUM,
      baseURL,
      viewport: { width: 1366, height: 860 },
      reducedMotion: "reduce",
    });
    await lance.addInitScript(guetter, adresseTemoin);
    // The application's own files are on the device.
    await lance.route(/\/(v1|couchdb)\//, (demande) => (reseau ? demande.continue() : demande.abort()));
    return lance;
  }
  let reseau = true;
  let contexte = await demarrer();

  return {
    /** The page that shows; another one after each start. */
    get page(): Page {
      return contexte.pages()[0]!;
    },
    /** Whether the device reaches the server, from now on and after the next start. */
    relier(oui: boolean): void {
      reseau = oui;
    },

    /** What happened in the last second may still be on its way to the disk, when nobody was told that it is done. */
    async ecrire(): Promise<void> {
      const page = contexte.pages()[0]!;
      await page.waitForTimeout(1_200);
      await page.waitForFunction(
        () => !(globalThis as unknown as { ecrituresEnCours: Set<unknown> }).ecrituresEnCours.size,
      );
    },

    /** In this very moment, whatever the device was doing. */
    async couper(): Promise<void> {
      const eteint = contexte.waitForEvent("close");
      const numero = Number(readlinkSync(join(profil, "SingletonLock")).split("-").at(-1));
      process.kill(-numero, "SIGKILL");
      await eteint;
      for (const nom of ["IndexedDB", "Local Storage", "Session Storage"]) {
        rmSync(vivant(nom), { recursive: true, force: true });
        // The browser writes its key-value storage when it has time: nothing of it is sure.
        if (existsSync(garde(nom))) cpSync(garde(nom), vivant(nom), { recursive: true });
      }
      rmSync(join(profil, "SingletonLock"), { force: true });
    },

    async rallumer(): Promise<Page> {
      contexte = await demarrer();
      const [page] = contexte.pages();
      await page!.goto("/");
      return page!;
    },

    async fermer(): Promise<void> {
      await contexte.close();
      temoin.close();
      rmSync(dossier, { recursive: true, force: true });
    },
  };
}

export type AppareilBranche = Awaited<ReturnType<typeof brancher>>;
