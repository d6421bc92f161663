/*
 * Checks how requests are named and their answers read, how the device token is obtained, shared,
 * renewed and refused, and how the clock offset follows from the token's answer. Each test starts
 * on a new page, paired unless it is given other entries, and imports the modules afterwards,
 * since the token cache, the request under way and the salt live in module variables. The date
 * stands still at a fixed start until a test moves it, which makes exact comparisons of times
 * possible.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { nouvellePage, POSTE_ESSAI, type RequeteRecue, reseau } from "./pageEssai";

const MINUTE = 60_000;
const HEURE = 60 * MINUTE;
const DEBUT = Date.parse("2026-03-01T08:00:00.000Z");
const iso = (ms: number) => new Date(ms).toISOString();

beforeEach(() => {
  // Only `Date` is replaced: timers in the code under test still run for real, so awaited requests
  // aren't held up.
  vi.useFakeTimers({ now: DEBUT, toFake: ["Date"] });
  nouvellePage();
  // Vitest runs the function returned here after each test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Tokens of a server whose clock is ahead of the device's. */
function serveur({ avance = 0, duree = 12 * HEURE, etablissement = POSTE_ESSAI.etablissement } = {}) {
  // Numbers the tokens, so that a test can tell a cached one from a new one. Each call of
  // `serveur` starts again at `jeton-1`.
  let n = 0;
  return reseau(() => {
    // Both times of the answer are on the server's clock. With `avance` at 2 h and the device at
    // 08:00, `heure` is 10:00 and `expire` 22:00.
    const heure = Date.now() + avance;
    return { jeton: `jeton-${++n}`, heure: iso(heure), expire: iso(heure + duree), etablissement };
  });
}

describe("a request to the server", () => {
  it.each([
    ["a JSON answer", () => ({ ok: 1 }), { ok: 1 }],
    ["an empty success", () => new Response(null, { status: 204 }), {}],
    [
      "a refusal in words",
      () => Response.json({ erreur: "pin_refuse", message: "Code refusé." }, { status: 403 }),
      { status: 403, code: "pin_refuse", message: "Code refusé." },
    ],
    [
      "a failure without a word",
      () => new Response("<h1>Bad gateway</h1>", { status: 503 }),
      { status: 503, code: "erreur", message: expect.stringContaining("Réessayez dans quelques minutes") },
    ],
    [
      "no network",
      () => {
        throw new TypeError("Failed to fetch");
      },
      { status: 0, code: "hors_ligne" },
    ],
    [
      "the sign-in page of a public network",
      () => new Response("<html>Wi-Fi</html>"),
      { status: 0, code: "hors_ligne" },
    ],
  ])("reads %s", async (_, reponse, attendu) => {
    const { appelServeur } = await import("./appelServeur");
    reseau(reponse);
    // A rejection is turned into a value, so that one table can hold both answers and errors.
    expect(
      await appelServeur("https://serveur.test/v1/x", { corps: {} }).catch((erreur) => erreur),
    ).toMatchObject(attendu);
  });

  it("carries the device's token, and a body only when it is no GET", async () => {
    const { appelPoste } = await import("./appelServeur");
    const recues = serveur();
    await appelPoste("GET", "/v1/momo/config");
    await appelPoste("POST", "/v1/rapports/soiree", { corps: { jour: "2026-03-01" } });
    // The first request is the one for the token, which `appelPoste` makes by itself; the second
    // call reuses that token.
    const [, lecture, envoi] = recues as [RequeteRecue, RequeteRecue, RequeteRecue];
    expect(lecture).toMatchObject({ adresse: "https://serveur.test/v1/momo/config", methode: "GET" });
    // An exact comparison: a GET carries neither a content type nor the name of an act.
    expect(lecture.entetes).toEqual({ Authorization: "Bearer jeton-1" });
    expect(lecture.options.body).toBeUndefined();
    // Without a `cle`, the act is named by 16 random bytes, hence 32 hexadecimal digits.
    expect(envoi.entetes).toEqual({
      "Content-Type": "application/json",
      Authorization: "Bearer jeton-1",
      "Idempotency-Key": expect.stringMatching(/^[0-9a-f]{32}$/),
    });
    expect(envoi.corps).toEqual({ jour: "2026-03-01" });
  });

  it("names each act anew, save what is asked again under the same key", async () => {
    const { appelServeur } = await import("./appelServeur");
    const recues = reseau(() => ({}));
    const demander = (chemin: string, corps: object, cle?: string) =>
      appelServeur(`https://serveur.test${chemin}`, { corps, cle });
    await demander("/v1/x", {});
    await demander("/v1/x", {});
    await demander("/v1/x", { montant: 100 }, "essai");
    await demander("/v1/x", { montant: 200 }, "essai");
    await demander("/v1/y", { montant: 100 }, "essai");
    await demander("/v1/x", { montant: 100 }, "essai");
    const actes = recues.map(({ entetes }) => entetes["Idempotency-Key"]);
    expect(actes[5]).toBe(actes[2]);
    // Six requests give five names: the two without a key differ from each other, a changed amount
    // or path makes another act under the same key, and only the last repeats the third.
    expect(new Set(actes).size).toBe(5);
  });

  it("gives no code away by the name of an act, which a restart doesn't change", async () => {
    // With the entries of an earlier page this is a restart, which finds the same salt. Without
    // them it is a device that draws a salt of its own.
    const nommer = async (stockage?: Map<string, string>) => {
      const garde = nouvellePage(stockage ? Object.fromEntries(stockage) : {});
      const [recues, { appelServeur }] = [reseau(() => ({})), await import("./appelServeur")];
      await appelServeur("https://serveur.test/v1/acces/j", { corps: { pin: "739512" }, cle: "essai" });
      return [recues[0]?.entetes["Idempotency-Key"], garde] as const;
    };
    const [acte, stockage] = await nommer();
    expect((await nommer(stockage))[0]).toBe(acte);
    // Whoever tries all codes would find the same name for the same one.
    expect((await nommer())[0]).not.toBe(acte);
  });
});

describe("the device token", () => {
  it("serves a device whose storage is full, and brings it the establishment as it is now", async () => {
    const { obtenirJetonPoste } = await import("./appelServeur");
    const { lirePoste } = await import("./poste");
    // Reads the record while storage still works: the replacement below has nothing but a
    // `setItem` that throws.
    expect(lirePoste()).not.toBeNull();
    vi.stubGlobal("localStorage", {
      setItem: () => {
        throw new DOMException("Full", "QuotaExceededError");
      },
    });
    serveur({ etablissement: { ...POSTE_ESSAI.etablissement, nom: "Bar du Port" } });
    expect(await obtenirJetonPoste()).toBe("jeton-1");
    // The new name is served although it could not be written.
    expect(lirePoste()?.etablissement.nom).toBe("Bar du Port");
  });

  it("is asked for once by callers that need it together, and never by a device that is not paired", async () => {
    const { obtenirJetonPoste } = await import("./appelServeur");
    const recues = serveur();
    // All ten calls come before the first answer, so they share the promise in `demandeEnCours`.
    expect(new Set(await Promise.all(Array.from({ length: 10 }, obtenirJetonPoste)))).toEqual(
      new Set(["jeton-1"]),
    );
    expect(recues).toHaveLength(1);
    expect(recues[0]?.corps).toMatchObject({
      posteId: "poste:ab12",
      secret: "secret-du-poste",
      plateforme: "web",
    });

    nouvellePage({});
    const page = await import("./appelServeur");
    await expect(page.obtenirJetonPoste()).rejects.toMatchObject({ code: "non_appaire", status: 0 });
    // The count hasn't moved: a device without a record is refused before anything is sent.
    expect(recues).toHaveLength(1);
  });

  it("lives as long as the server meant, whatever the device's clock says, less five minutes", async () => {
    const { obtenirJetonPoste } = await import("./appelServeur");
    serveur({ avance: 2 * HEURE });
    await obtenirJetonPoste();
    // The token came at 08:00 for 12 h, so it ends at 20:00 on the device's clock, though the
    // server wrote 22:00. At 19:54 six minutes are left, more than the margin of five, and the
    // cached token serves. At 19:56 only four are left, and a new one is asked for.
    vi.setSystemTime(DEBUT + 12 * HEURE - 6 * MINUTE);
    expect(await obtenirJetonPoste()).toBe("jeton-1");
    vi.setSystemTime(DEBUT + 12 * HEURE - 4 * MINUTE);
    expect(await obtenirJetonPoste()).toBe("jeton-2");
  });

  it("can be asked for again after a failure", async () => {
    const { obtenirJetonPoste } = await import("./appelServeur");
    reseau(() => new Response(null, { status: 500 }));
    await expect(obtenirJetonPoste()).rejects.toMatchObject({ status: 500 });
    // The failed request must have been cleared from `demandeEnCours`, or this call would get the
    // same rejection again.
    serveur();
    expect(await obtenirJetonPoste()).toBe("jeton-1");
  });

  it.each([
    ["an empty success", ""],
    ["a success about something else", '{"ok":true}'],
  ])("takes %s for a network that is not there, and leaves the device record whole", async (_, corps) => {
    const { obtenirJetonPoste } = await import("./appelServeur");
    reseau(() => new Response(corps));
    await expect(obtenirJetonPoste()).rejects.toMatchObject({ code: "hors_ligne" });
    // The missing token is noticed before the establishment is updated, so an answer without one
    // can't overwrite it.
    expect(JSON.parse(localStorage.getItem("mavek_poste") ?? "")).toEqual(POSTE_ESSAI);
    const { appairerPoste } = await import("./appairage");
    await expect(appairerPoste("AB12-CD34")).rejects.toMatchObject({ code: "hors_ligne" });
  });

  it("brings the establishment of the device record up to date, and never another establishment", async () => {
    const { obtenirJetonPoste, oublierJetonPoste } = await import("./appelServeur");
    const { lirePoste } = await import("./poste");
    serveur({ etablissement: { id: "etab-1", nom: "Bar du Port" } });
    await obtenirJetonPoste();
    expect(lirePoste()).toEqual({ ...POSTE_ESSAI, etablissement: { id: "etab-1", nom: "Bar du Port" } });
    expect(JSON.parse(localStorage.getItem("mavek_poste") ?? "")).toEqual(lirePoste());

    // Without this the cached token would be returned, and the second server never asked.
    oublierJetonPoste();
    serveur({ etablissement: { id: "etab-2", nom: "Bar d'en face" } });
    await obtenirJetonPoste();
    // The id differs from the one in the record, so the answer's establishment is ignored while
    // its token is still used.
    expect(lirePoste()?.etablissement).toEqual({ id: "etab-1", nom: "Bar du Port" });
  });

  it.each([
    ["poste_revoque", true, true],
    ["organisation_resiliee", true, true],
    ["poste_inconnu", true, false],
    ["maintenance", false, undefined],
  ])("refused with %s: the pairing is lost %s, the data %s", async (code, previent, efface) => {
    const { obtenirJetonPoste, revocationEfface, surPosteRevoque } = await import("./appelServeur");
    const surRevocation = vi.fn();
    surPosteRevoque(surRevocation);
    reseau(() => Response.json({ erreur: code, message: "Refusé." }, { status: 403 }));
    // Both callers are rejected by one shared request, so the handler must be called once and not
    // twice.
    await expect(Promise.all([obtenirJetonPoste(), obtenirJetonPoste()])).rejects.toMatchObject({ code });
    expect(surRevocation.mock.calls).toEqual(previent ? [["Refusé.", code]] : []);
    // The code `maintenance` takes no pairing back, so whether it erases data isn't asked.
    if (efface !== undefined) expect(revocationEfface(code)).toBe(efface);
  });
});

describe("the corrected clock", () => {
  // `avance` is how far the server is ahead of the device. A gap of 3 s counts as none, while 3
  // minutes are corrected in either direction.
  it.each([
    ["3 s behind the server", 3_000, 0],
    ["3 minutes behind", 3 * MINUTE, 3 * MINUTE],
    ["3 minutes ahead", -3 * MINUTE, -3 * MINUTE],
  ])("of a device %s", async (_, avance, attendu) => {
    const stockage = nouvellePage();
    const { obtenirJetonPoste } = await import("./appelServeur");
    const horloge = await import("./horloge");
    const prevenu = vi.fn();
    horloge.surDecalage(prevenu);
    // An offset is confirmed only by an answer received since the page was loaded.
    expect(horloge.decalageConfirme()).toBe(false);
    serveur({ avance });
    await obtenirJetonPoste();
    expect(horloge.decalageHorloge()).toBe(attendu);
    expect(horloge.maintenantServeur()).toBe(DEBUT + attendu);
    expect(horloge.decalageConfirme()).toBe(true);
    expect(prevenu).toHaveBeenCalledTimes(attendu ? 1 : 0);

    // After a reload the offset comes back from storage, but it must wait for the server to be
    // confirmed again.
    nouvellePage(Object.fromEntries(stockage));
    const apres = await import("./horloge");
    expect([apres.decalageHorloge(), apres.decalageConfirme()]).toEqual([attendu, false]);
  });

  it("takes the middle of the request, and leaves out what it can't read", async () => {
    const { calculerDecalage } = await import("./horloge");
    // The request runs from -1 s to +2 s, so its middle is at +0.5 s; a server time of +10 s then
    // gives an offset of 9.5 s.
    expect(calculerDecalage(iso(DEBUT + 10_000), DEBUT - 1_000, DEBUT + 2_000)).toBe(9_500);
    expect(calculerDecalage("", DEBUT, DEBUT)).toBeUndefined();
    expect(calculerDecalage("demain", DEBUT, DEBUT)).toBeUndefined();
    // The request ends before it began, which means that the clock was set back meanwhile, so no
    // offset can be drawn from it.
    expect(calculerDecalage(iso(DEBUT + HEURE), DEBUT + 1, DEBUT)).toBeUndefined();
    // A stored offset that is no number counts as zero.
    nouvellePage({ mavek_decalage_horloge: '{"d":"x"}' });
    expect((await import("./horloge")).decalageHorloge()).toBe(0);
  });
});
