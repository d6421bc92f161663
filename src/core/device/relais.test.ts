/*
 * Runs the functions of relais against a made-up device record and a made-up network.
 * posteAvecRelais stores the device and its addresses before it imports the module, and reseau
 * answers the requests and hands back the list of those received. The tests therefore judge both
 * what a call returns and how many requests it cost, in what order and with what options. Globals
 * are put back after each test, but a test that fakes the date has to restore it itself.
 */
import { createHash, createHmac } from "node:crypto";
import { afterEach, expect, it, vi } from "vitest";
import { nouvellePage, POSTE_ESSAI, reseau } from "./pageEssai";

afterEach(() => vi.unstubAllGlobals());

const LOCAL = "http://127.0.0.1:7000";
const [PC1, PC2] = ["http://192.168.1.10:7000", "http://192.168.1.11:7000"];

/**
 * The addresses go where adressesRelais looks for them, under etablissement.relais of the record
 * in mavek_poste. The spread of cles comes last, so a test can add keys or replace that record.
 */
function posteAvecRelais(adresses: string[], cles: Record<string, string> = {}) {
  const poste = { ...POSTE_ESSAI, etablissement: { ...POSTE_ESSAI.etablissement, relais: { adresses } } };
  nouvellePage({ mavek_poste: JSON.stringify(poste), ...cles });
  return import("./relais");
}

it("tries the local server it hosts first, and once", async () => {
  const { adressesRelais, definirServeurLocalHeberge } = await posteAvecRelais([PC1, LOCAL]);
  expect(adressesRelais()).toEqual([PC1, LOCAL]);
  // Hosting moves LOCAL to the front and filters it out of the rest, so an address that is also
  // configured isn't asked twice.
  definirServeurLocalHeberge(true);
  expect(adressesRelais()).toEqual([LOCAL, PC1]);
});

it("finds the first local server that serves this establishment", async () => {
  const sante = { appaire: true, etablissement: { id: "etab-1", nom: "Bar Central" } };
  // The order of the keys is the order of the addresses. The six before LOCAL each fail in one
  // way: no answer, no JSON, another establishment, not paired, revoked, or a right body under
  // status 500. PC2 would do as well, but comes after LOCAL.
  const reponses: Record<string, () => unknown> = {
    "http://absent": () => {
      throw new TypeError("Failed to fetch");
    },
    "http://box": () => new Response("<html>Box</html>"),
    "http://voisin": () => ({ appaire: true, etablissement: { id: "etab-2", nom: "Voisin" } }),
    "http://neuf": () => ({ ...sante, appaire: false }),
    "http://revoque": () => ({ ...sante, revoque: true }),
    "http://panne": () => Response.json(sante, { status: 500 }),
    [LOCAL]: () => sante,
    [PC2]: () => sante,
  };
  const { trouverRelais } = await posteAvecRelais([...Object.keys(reponses)]);
  const recues = reseau(({ adresse }) => reponses[adresse.replace("/v1/sante", "")]?.());
  expect(await trouverRelais()).toEqual({ adresse: LOCAL, sante });
  // The web view must be told that a target lies in the local network, except on this very device, where it would refuse the request.
  const espaces = recues.map(
    ({ options }) => (options as { targetAddressSpace?: string }).targetAddressSpace,
  );
  expect(espaces).toEqual([...Array(6).fill("local"), undefined, "local"]);

  const seulVoisin = await posteAvecRelais(["http://voisin"]);
  expect(await seulVoisin.trouverRelais()).toBeNull();
});

it("waits once for all the addresses that stay silent", async () => {
  const { trouverRelais } = await posteAvecRelais([PC1, PC2]);
  // These answers never come, so the search isn't awaited. Both requests must still leave: probes
  // that started one after the other would stop at PC1.
  const recues = reseau(() => new Promise(() => {}));
  void trouverRelais();
  await expect.poll(() => recues.map(({ adresse }) => new URL(adresse).origin)).toEqual([PC1, PC2]);
});

it("proves its secret, and asks each local server for one token at a time", async () => {
  const { obtenirJetonRelais } = await posteAvecRelais([PC1, PC2]);
  const maintenant = Date.now();
  // The relay's clock runs ten minutes ahead of the device's. Its token lasts one hour by its own
  // clock, and must last one hour here too.
  const avance = 10 * 60_000;
  const iso = (ms: number) => new Date(ms).toISOString();
  const recues = reseau(({ adresse, corps }) => {
    const relais = new URL(adresse).host;
    if (adresse.endsWith("/defi")) return { defi: `defi-${relais}` };
    // The HMAC key is the digest written as hexadecimal text, not its raw bytes. Both sides have
    // to agree on that, or no proof would match.
    const cle = createHash("sha256").update(POSTE_ESSAI.secret).digest("hex");
    const preuve = createHmac("sha256", cle).update(`defi-${relais}:poste:ab12`).digest("hex");
    expect(corps).toEqual({ posteId: "poste:ab12", defi: `defi-${relais}`, preuve });
    const heure = Date.now() + avance;
    return { jeton: `jeton-${relais}`, heure: iso(heure), expire: iso(heure + 3_600_000) };
  });
  const demander = () => Promise.all([PC1, PC1, PC2].map((pc) => obtenirJetonRelais(pc)));
  const attendus = ["jeton-192.168.1.10:7000", "jeton-192.168.1.10:7000", "jeton-192.168.1.11:7000"];
  expect(await demander()).toEqual(attendus);
  // PC1 is asked twice at once but shares one request, so two relays cost a challenge and a token
  // each: four in all.
  expect(recues).toHaveLength(4);

  // Only Date is faked, so real timers go on running. At 54 minutes six are left and the token
  // still serves; at 56 only four are left and it is renewed. Had the ten minutes ahead been
  // ignored, fourteen would seem left and the old token would be kept.
  vi.useFakeTimers({ now: maintenant + 54 * 60_000, toFake: ["Date"] });
  await demander();
  expect(recues).toHaveLength(4);
  vi.setSystemTime(maintenant + 56 * 60_000);
  await demander();
  expect(recues).toHaveLength(8);
  vi.useRealTimers();
});

it("passes on why a local server refuses, and asks again next time", async () => {
  const { obtenirJetonRelais } = await posteAvecRelais([PC1]);
  let refus = Response.json({ message: "Poste retiré." }, { status: 403 });
  reseau(({ adresse }) => (adresse.endsWith("/defi") ? { defi: "d" } : refus));
  await expect(obtenirJetonRelais(PC1)).rejects.toThrow("Poste retiré.");
  // An empty body makes json() fail, which counts as no message, so the error is built from the
  // status. The first refusal left neither a token nor a pending request behind, which is why this
  // call asks again.
  refus = new Response(null, { status: 502 });
  await expect(obtenirJetonRelais(PC1)).rejects.toThrow("Relais : erreur 502");
});

it("asks the central server for a pairing code only under a management session", async () => {
  const { creerCodeAppairageRelais } = await posteAvecRelais([]);
  const { definirJetonGestion } = await import("./sessionUtilisateur");
  const recues = reseau(({ adresse }) =>
    adresse.endsWith("/postes/jeton")
      ? { jeton: "poste", expire: "2999-01-01T00:00:00Z", etablissement: POSTE_ESSAI.etablissement }
      : { code: "ZX81-0001" },
  );
  await expect(creerCodeAppairageRelais()).rejects.toMatchObject({ code: "session_requise" });
  // The refusal comes before any request, even the one for the device's own token.
  expect(recues).toHaveLength(0);
  definirJetonGestion("gestion");
  expect(await creerCodeAppairageRelais()).toEqual({ code: "ZX81-0001" });
  // The device's token is fetched first, hence the look at the last request, which must carry both
  // the device's token and the person's.
  expect(recues.at(-1)?.entetes).toMatchObject({
    Authorization: "Bearer poste",
    "X-Session-Gestion": "gestion",
  });
});
