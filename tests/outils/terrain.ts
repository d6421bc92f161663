import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
} from "playwright-core";
import { afterAll, inject } from "vitest";
import { ARGUMENTS_CHROMIUM, trouverChromium } from "../../scripts/chromium";
import { demarrerServeur } from "../../server/serveur";
import { suivreAppuis } from "./appuisPerdus";
import { seConnecter } from "./session";

/** `chez`: id of an establishment other than the example. */
export type OptionsAppareil = BrowserContextOptions & { theme?: string; chez?: string };
export type Terrain = Awaited<ReturnType<typeof ouvrirTerrain>>;

/** By the path of their program: none for the one of this machine. */
const navigateurs = new Map<string | undefined, Promise<Browser>>();
afterAll(async () => {
  for (const navigateur of navigateurs.values()) await (await navigateur).close();
});

function lancerNavigateur(executablePath = trouverChromium()): Promise<Browser> {
  if (!executablePath)
    throw new Error("Chromium is missing: install it, or give its path in MAVEK_CHROMIUM.");
  return chromium.launch({ executablePath, args: ARGUMENTS_CHROMIUM });
}

/**
 * A server with the built application, and devices that open it: each is a browser profile of its own. Opened for each
 * journey, so that none meets the people and the tills of another; the browser stays for the whole file: the one at
 * `executable`, if it isn't the one of this machine.
 */
export async function ouvrirTerrain({
  statique = inject("application"),
  executable,
}: {
  statique?: string;
  executable?: string;
} = {}) {
  const navigateur = navigateurs.get(executable) ?? lancerNavigateur(executable);
  navigateurs.set(executable, navigateur);
  const [serveur, lance] = await Promise.all([demarrerServeur({ statique }), navigateur]);
  const contextes: BrowserContext[] = [];
  const [etablissement] = serveur.plateforme.etat.etablissements;
  if (!etablissement) throw new Error("The example establishment is missing.");

  async function appareil({ theme, ...options }: OptionsAppareil = {}): Promise<Page> {
    const contexte = await lance.newContext({
      baseURL: serveur.adresse,
      viewport: { width: 1366, height: 860 },
      reducedMotion: "reduce",
      ...options,
    });
    contextes.push(contexte);
    await suivreAppuis(contexte);
    if (theme) await contexte.addInitScript((choisi) => localStorage.setItem("mavek_theme", choisi), theme);
    return contexte.newPage();
  }

  /** A device that already holds its pairing, as after the pairing screen. */
  async function appareilAppaire(
    nom = "Caisse",
    { chez = etablissement!.id, ...options }: OptionsAppareil = {},
  ): Promise<Page> {
    const page = await appareil(options);
    const code = serveur.plateforme.creerCode(chez, nom);
    const reponse = await fetch(`${serveur.adresse}/v1/appairage`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ code }),
    });
    const poste = JSON.stringify({ ...((await reponse.json()) as object), api: serveur.adresse });
    await page.addInitScript((texte) => {
      // Once only: a device that lost its pairing must not find it again at the next load.
      if (localStorage.getItem("essai_appaire")) return;
      localStorage.setItem("essai_appaire", "1");
      localStorage.setItem("mavek_poste", texte);
    }, poste);
    return page;
  }

  /** A paired device of its own for a member, who has signed in. */
  async function entrer(membre: string, options?: OptionsAppareil): Promise<Page> {
    const page = await appareilAppaire(`Appareil de ${membre}`, options);
    await page.goto("/");
    await seConnecter(page, membre);
    return page;
  }

  const operations = () => serveur.plateforme.operations(etablissement.id);

  return {
    serveur,
    etablissement,
    /** For what another device would have sent. */
    operations,
    /** What the devices have sent, of one type. */
    recus: <D>(type: string) => operations().documents<D>(type),
    appareil,
    appareilAppaire,
    entrer,
    async fermer() {
      await Promise.all(contextes.map((contexte) => contexte.close()));
      await serveur.arreter();
    },
  };
}
