/*
 * Runs the native bridge against a simulated host for Windows and Android, from the page's calls
 * down to the bytes that printers and files receive. `ouvrirPont` starts a host, runs its script
 * in a new page and only then loads the bridge, so calls travel through the global that the script
 * sets. One server lasts for the whole file; hosts and network printers are queued in `arrets` and
 * stopped after each test.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from "vitest";
import { nouvellePage } from "@/core/device/pageEssai";
import { demarrerHote } from "../../../server/hote/hote";
import { demarrerImprimante } from "../../../server/imprimante/imprimante";
import { demarrerServeur, type Serveur } from "../../../server/serveur";

let serveur: Serveur;
beforeAll(async () => {
  serveur = await demarrerServeur();
});
afterAll(() => serveur.arreter());

const arrets: (() => Promise<void>)[] = [];
afterEach(async () => {
  vi.unstubAllGlobals();
  // `splice` empties the queue, so what one test started is not stopped again after the next.
  await Promise.all(arrets.splice(0).map((arreter) => arreter()));
});

async function ouvrirPont(plateforme: "android" | "windows") {
  const hote = await demarrerHote({ centrale: serveur.plateforme, plateforme });
  arrets.push(hote.arreter);
  nouvellePage();
  new Function(hote.script)();
  // Loaded after the script: the Android bridge looks at `misesAJour` on the host while it is
  // built, and `chargerPontNatif` keeps the bridge it got.
  const { chargerPontNatif } = await import("./pontNatif");
  const pont = await chargerPontNatif();
  if (!pont) throw new Error("The host gives no bridge.");
  return { hote, pont };
}

/**
 * Holds 0 and values above 127, which a detour through text could alter.
 */
const OCTETS = Uint8Array.from([27, 64, 0, 127, 128, 255]);

it.each([
  { plateforme: "windows", genre: "windows", adresse: "TICKETS-80" },
  { plateforme: "windows", genre: "serie", adresse: "COM3" },
  { plateforme: "android", genre: "usb", adresse: "1155:22339" },
  { plateforme: "android", genre: "bluetooth-classique", adresse: "00:11:22" },
] as const)("prints through $genre on $plateforme", async ({ plateforme, genre, adresse }) => {
  const { hote, pont } = await ouvrirPont(plateforme);
  const recevoir = vi.spyOn(hote.brancher(genre, adresse, "Caisse"), "recevoir");
  expect(await pont.imprimantes(genre)).toEqual([{ adresse, nom: "Caisse" }]);
  await pont.envoyer(genre, adresse, OCTETS, {});
  expect(recevoir).toHaveBeenCalledWith(OCTETS);
  // `toMatch` needs a string: the host's reason reaches the caller as it was given, not wrapped in
  // an Error.
  await expect(pont.envoyer(genre, "absente", OCTETS, {})).rejects.toMatch("absente");
});

it.each(["android", "windows"] as const)("finds and reaches network printers on %s", async (plateforme) => {
  const { hote, pont } = await ouvrirPont(plateforme);
  const imprimante = await demarrerImprimante();
  arrets.push(imprimante.arreter);
  const adresse = `127.0.0.1:${imprimante.port}`;
  hote.reseau.push({ adresse, nom: "Cuisine" });
  expect(await pont.chercherReseau()).toEqual([{ adresse, nom: "Cuisine" }]);
  const recu = vi.spyOn(imprimante, "recevoir");
  await pont.envoyer("reseau", adresse, OCTETS, {});
  await expect.poll(() => recu.mock.calls.flatMap(([octets]) => [...octets])).toEqual([...OCTETS]);
});

it("saves files whole, and opens them under a name that says what they are", async () => {
  const { hote, pont } = await ouvrirPont("windows");
  // Makes seven pieces of at most 32,768 bytes, the last of 3,393. As 251 does not divide the
  // piece size, a lost or repeated piece would show.
  const grand = Uint8Array.from({ length: 200_001 }, (_, i) => i % 251);
  expect(await pont.enregistrer("mai.pdf", new Blob([grand]))).toMatch("mai.pdf");
  expect(hote.enregistres[0]?.contenu.equals(grand)).toBe(true);

  const photo = new Blob([OCTETS], { type: "image/jpeg" });
  // The `.exe` goes and the type gives `.jpg`; the `.2` stays, because an extension must begin
  // with a letter to be removed.
  for (const nom of ["../../carte.exe", "Pièce d'identité", "contrat v1.2"]) await pont.ouvrir(nom, photo);
  await pont.ouvrir("page.html", new Blob(["<script>"], { type: "text/html" }));
  expect(hote.ouverts.map(({ nom }) => nom)).toEqual([
    "..-..-carte.jpg",
    "Pièce d'identité.jpg",
    "contrat v1.2.jpg",
    "page.bin",
  ]);
});

it("prepares an update only from the package whose digest was published", async () => {
  const { hote, pont } = await ouvrirPont("windows");
  serveur.publier("windows", "mavek.msi");
  const paquet = { version: "0.2.0", plateforme: serveur.adresse, fichier: "mavek.msi" };
  for (const empreinte of [undefined, "00ff"])
    await expect(pont.preparerMiseAJour?.({ ...paquet, empreinte })).rejects.toEqual({
      code: "paquet-invalide",
    });
  // Neither refusal left a package ready.
  expect(await pont.miseAJourPrete?.()).toBeNull();
  const { windows: empreinte } = serveur.publication.empreintes;
  expect(await pont.preparerMiseAJour?.({ ...paquet, empreinte })).toBe("0.2.0");
  hote.accord = false;
  await expect(pont.installerMiseAJour?.({ auLancement: true })).rejects.toEqual({ code: "refuse" });
});
