/*
 * Checks that copies get over what networks, servers and disks do to them: cuts, silence, a
 * damaged document, lost writes. The first test replaces the library's replication by bare
 * emitters and counts how often a copy is begun. The others start a server and open local bases,
 * mostly with a fetch that disturbs chosen requests and hands on the rest to the real one, taken
 * beforehand. There the device is registered before the bases are opened. Results are polled for,
 * in some tests with a clock that each look moves on.
 */
import "@/core/data/navigateurEssai";
import { EventEmitter } from "node:events";
import PouchDB from "pouchdb-browser";
import { afterEach, expect, it, vi } from "vitest";
import { type Base, baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { couperCourant } from "@/core/data/disqueEssai";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur } from "../../server/serveur";
import { baseDistante } from "./baseDistante";
import { repliquerEnContinu } from "./repliquer";

// Stubs, spies and fake clocks are global; one left behind would run on in the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** A server, with the establishment whose till this device is. */
async function appairer() {
  const serveur = await demarrerServeur();
  const id = serveur.plateforme.etat.etablissements[0]!.id;
  const recu = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  enregistrerPoste({ api: serveur.adresse, ...recu } as never);
  return { serveur, id };
}

it("goes on as soon as the network is back, however long it was away", async () => {
  vi.useFakeTimers();
  const copies: EventEmitter[] = [];
  // Does nothing by itself, so only the events emitted here and the clock make repliquerEnContinu
  // act.
  const coupee = () => {
    const copie = Object.assign(new EventEmitter(), { cancel: () => {} });
    copies.push(copie);
    return copie;
  };
  vi.spyOn(PouchDB, "replicate").mockImplementation(coupee as never);
  const arreter = repliquerEnContinu({} as Base, {} as Base, {});
  const echouer = () => copies.at(-1)?.emit("error", new TypeError("Failed to fetch"));
  // Each round fails the newest copy, and 40 seconds are enough for the next to begin: seven
  // failures leave eight copies.
  for (let essai = 1; essai < 8; essai++) {
    echouer();
    await vi.advanceTimersByTimeAsync(40_000);
    expect(copies).toHaveLength(essai + 1);
  }
  // After this eighth failure the pause outlasts five seconds; the online event then cuts it
  // short.
  echouer();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(copies).toHaveLength(8);
  dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(1_300);
  expect(copies).toHaveLength(9);
  // One that works is left alone.
  dispatchEvent(new Event("online"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(copies).toHaveLength(9);
  // One that asks for nothing more has stopped without a word.
  await vi.advanceTimersByTimeAsync(20 * 60_000);
  // With the minute before, 21 have passed: more than one silence of 15 minutes, but too few for
  // the copy that followed to run into a second one.
  expect(copies).toHaveLength(10);
  arreter();
});

it("pulls everything when the feed is cut while earlier changes are still being fetched", async () => {
  const { serveur, id } = await appairer();
  const documents = Array.from({ length: 60 }, (_, n) => ({ _id: `ligne:${n}`, _rev: "1-a", type: "ligne" }));
  serveur.plateforme.operations(id).recevoir(documents);
  ouvrirBases();

  const reseau = fetch;
  let pages = 0;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) => {
    // The counter goes on, so just the third request for changes fails. The slowed _bulk_get below
    // keeps earlier batches unfinished at that moment.
    if (adresse.includes("_changes") && ++pages === 3) throw new TypeError("Failed to fetch");
    if (adresse.includes("_bulk_get")) await new Promise((suite) => setTimeout(suite, 100));
    return reseau(adresse, options);
  });
  const etats: string[] = [];
  const distante = baseDistante(`${id}_operations`);
  const arreter = repliquerEnContinu(
    distante,
    baseOperations,
    { batch_size: 10 },
    {
      surEtat: (etat) => etats.push(etat),
    },
  );
  await expect.poll(async () => (await baseOperations.info()).doc_count).toBe(60);
  // Had the cut never reached the copy, sixty documents would prove nothing about it.
  expect(etats).toContain("coupee");
  await expect.poll(() => etats.at(-1)).toBe("a-jour");
  arreter();
  await serveur.arreter();
});

it("goes on without a document that the server lists and can't give, and has it once the server can", async () => {
  const { serveur, id } = await appairer();
  serveur.plateforme.operations(id).ecrire(["a", "b", "c"].map((nom) => ({ _id: `ligne:${nom}` })));
  ouvrirBases();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const reseau = fetch;
  let abime = true;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) => {
    const reponse = await reseau(adresse, options);
    if (!abime || !adresse.includes("_bulk_get")) return reponse;
    const { results } = await reponse.json();
    // The answer as a whole stays a success; the error stands in the entry of one document alone.
    for (const resultat of results)
      if (resultat.id === "ligne:b") resultat.docs = [{ error: { error: "internal_server_error" } }];
    return Response.json({ results });
  });
  const arreter = repliquerEnContinu(baseDistante(`${id}_operations`), baseOperations, {});
  const ici = async () => {
    // Each poll moves the clock two seconds, so delays run out while the test waits.
    await vi.advanceTimersByTimeAsync(2_000);
    return (await baseOperations.allDocs()).rows.map((ligne) => ligne.id);
  };
  await expect.poll(ici).toEqual(["ligne:a", "ligne:c"]);
  await vi.advanceTimersByTimeAsync(20_000);
  serveur.plateforme.operations(id).ecrire([{ _id: "ligne:d" }]);
  await expect.poll(ici).toEqual(["ligne:a", "ligne:c", "ligne:d"]);
  abime = false;
  // The server writes nothing new about ligne:b, so no later change brings it: the device has to
  // ask again by itself.
  await expect.poll(ici).toEqual(["ligne:a", "ligne:b", "ligne:c", "ligne:d"]);
  arreter();
  await detruireBases();
  await serveur.arreter();
});

it("goes on where it was when the server can't say its name, also after an earlier version", async () => {
  const { serveur, id } = await appairer();
  ouvrirBases();
  const distante = baseDistante(`${id}_operations`) as Base & { id(): Promise<string> };
  // Built from the same constructor and name, but not by baseDistante: its id is the measure for
  // the one that baseDistante gives, since notes of progress are only found again under an
  // unchanged id.
  const avant = new (distante.constructor as PouchDB.Static)(distante.name, { skip_setup: true });
  const nom = await (avant as unknown as typeof distante).id();
  const reseau = fetch;
  const repondre = (reponse: () => Response) =>
    vi.stubGlobal("fetch", async (adresse: string, options: RequestInit) =>
      adresse.endsWith("/couchdb/") ? reponse() : reseau(adresse, options),
    );
  repondre(() => new Response("Busy", { status: 503 }));
  // The failures come before the first good answer: from then on the name is kept, as the last
  // step shows, and they could no longer be provoked.
  await expect(distante.id()).rejects.toThrow();
  // A page with status 200, such as a sign-in portal gives, mustn't pass for a name.
  repondre(() => new Response("<html>Sign in</html>"));
  await expect(distante.id()).rejects.toThrow();
  vi.unstubAllGlobals();
  expect(await distante.id()).toBe(nom);
  repondre(() => Response.error());
  expect(await distante.id()).toBe(nom);
  await detruireBases();
  await serveur.arreter();
});

const suivre = (distante: Base) => repliquerEnContinu(distante, baseOperations, {});
/**
 * The library's own replication: it doesn't compare the notes of both sides, and files them under
 * an id without the suffix that repliquerEnContinu adds.
 */
const suivreAvant = (distante: Base) => {
  const copie = distante.replicate.to(baseOperations, { live: true });
  return () => copie.cancel();
};

it.each([
  ["", suivre],
  [", also where an earlier version has gone on without it", suivreAvant],
])("receives again what a power cut has taken%s", async (_, copier) => {
  const { serveur, id } = await appairer();
  ouvrirBases();
  const surServeur = serveur.plateforme.operations(id);
  const distante = baseDistante(`${id}_operations`);
  const ici = async () => (await baseOperations.allDocs()).rows.map((ligne) => ligne.id);
  const recevoir = async (lot: string) => {
    surServeur.ecrire(Array.from({ length: 20 }, (_, n) => ({ _id: `ligne:${lot}${n}`, type: "ligne" })));
    await expect.poll(ici).toContain(`ligne:${lot}19`);
  };

  let arreter = copier(distante);
  await recevoir("a");
  // A sale takes to the disk all that came before it.
  await baseOperations.put({ _id: "audit:vente" });
  await recevoir("b");
  arreter();
  couperCourant(baseOperations.name);
  // The 20 of lot a and the sale are left; the 20 of lot b came after the last write that reached
  // the disk.
  expect(await ici()).toHaveLength(21);

  arreter = copier(distante);
  await recevoir("c");
  arreter();
  arreter = suivre(distante);
  // Three lots of 20 and the sale make 61, so lot b is back. After the library's own copy this
  // works because the other id has no notes yet, and the copy begins from the start.
  await expect.poll(ici).toHaveLength(61);
  arreter();
  await detruireBases();
  await serveur.arreter();
});

it.each([
  ["never answers _revs_diff", "_revs_diff", Number.POSITIVE_INFINITY],
  ["stops in the middle of its answer to _revs_diff", "_revs_diff", Number.POSITIVE_INFINITY, "{"],
  ["never answers _bulk_docs", "_bulk_docs", Number.POSITIVE_INFINITY],
  ["never gives a token", "/jeton", Number.POSITIVE_INFINITY],
  ["never answers a search for changes", "/_changes", Number.POSITIVE_INFINITY],
  ["searches years of changes, and shows that it is there", "/_changes", 100_000],
])("copies both ways within minutes when a server %s", async (_, demande, duree, debut = "") => {
  const serveur = await demarrerServeur();
  const id = serveur.plateforme.etat.etablissements[0]!.id;
  const surServeur = serveur.plateforme.operations(id);
  surServeur.ecrire([{ _id: "ligne:la" }]);
  // From here on each module is imported anew, with a state of its own. Those imported at the top
  // are other instances, so this test mustn't mix them in.
  vi.resetModules();
  const poste = await import("@/core/device/poste");
  const recu = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  poste.enregistrerPoste({ api: serveur.adresse, ...recu } as never);
  const bases = await import("@/core/data/bases");
  bases.ouvrirBases();
  await bases.baseOperations.put({ _id: "ligne:ici" });

  // performance.now() stays real, so the 15 minutes of silence that repliquerEnContinu watches for
  // never pass here; recovery has to come from elsewhere.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval"] });
  const reseau = fetch;
  let perdue = false;
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) => {
    const battement = Number(new URL(adresse).searchParams.get("heartbeat"));
    if (duree < Number.POSITIVE_INFINITY && battement) {
      const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
      const sortie = writable.getWriter();
      const vivant = setInterval(() => sortie.write(new TextEncoder().encode("\n")), battement);
      // The real request is only sent after the delay. Its JSON follows the newlines written so
      // far, which a parser skips as white space.
      setTimeout(async () => {
        clearInterval(vivant);
        sortie.write(new Uint8Array(await (await reseau(adresse, options)).arrayBuffer()));
        sortie.close();
      }, duree);
      return new Response(readable);
    }
    // One request is lost, and the next like it passes. A long poll may rightly stay open, so it
    // isn't chosen.
    if (!perdue && adresse.includes(demande) && !adresse.includes("longpoll")) {
      perdue = true;
      // Without a beginning to send, only the caller's abort ends the wait.
      await new Promise((suite, echouer) => {
        if (debut) return suite(undefined);
        options.signal?.addEventListener("abort", () => echouer(options.signal?.reason));
      });
      // The response has arrived while its body stays open: a time limit that is lifted once fetch
      // resolves wouldn't end this. An abort breaks the body off.
      if (debut)
        return new Response(
          new ReadableStream({
            start(reponse) {
              reponse.enqueue(new TextEncoder().encode(debut));
              options.signal?.addEventListener("abort", () => reponse.error(options.signal?.reason));
            },
          }),
        );
    }
    return reseau(adresse, options);
  });
  const distante = (await import("./baseDistante")).baseDistante(`${id}_operations`);
  const { repliquerEnContinu: copier } = await import("./repliquer");
  const { Envoi, envoyerEnContinu } = await import("./envoi");
  const envoi = new Envoi(bases.baseOperations, distante);
  const copies = [
    envoyerEnContinu(envoi, bases.baseOperations, () => {}),
    copier(distante, bases.baseOperations, {}),
  ];
  let secondes = 0;
  const presents = async () => {
    await vi.advanceTimersByTimeAsync(5_000);
    secondes += 5;
    const ici = (await bases.baseOperations.allDocs()).rows;
    return [surServeur.ids(), ici.map((ligne) => ligne.id)];
  };
  const tous = ["ligne:ici", "ligne:la"];
  await expect.poll(presents).toEqual([tous, tous]);
  // Counted on the fake clock, five seconds a look. The 100 seconds of the last search have to fit
  // in as well.
  expect(secondes).toBeLessThan(300);
  for (const arreter of copies) arreter();
  await serveur.arreter();
});
