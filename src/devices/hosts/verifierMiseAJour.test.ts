/*
 * Tests what an update check offers, when an installation starts and which notices follow, with
 * the native bridge, the network and the page's globals replaced by test doubles. The page tests
 * go through demarrer, which sets the globals, then loads the modules and returns the current
 * offer, the notices and the recorded requests. The mocked bridge reads the shared hote object: a
 * test puts there what the host can do and finds there the links that were opened. Timers are fake
 * because a retry waits 30 minutes. The version comparison needs none of this and is called
 * directly.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { nouvellePage, reseau } from "@/core/device/pageEssai";
import { VERSION_APPLICATION } from "@/core/device/poste";
import { versionPlusRecente } from "./versionPubliee";

/**
 * Vitest moves vi.mock above the imports, so the state that its factory uses has to be created by
 * vi.hoisted, which runs just as early.
 */
const hote = vi.hoisted(() => ({ pont: {} as Record<string, unknown> | null, liens: [] as string[] }));
vi.mock("./pontNatif", () => ({
  // Read at each call, not when the mock is set up: demarrer can change the bridge from one test
  // to the next.
  chargerPontNatif: async () => hote.pont,
  ouvrirLienExterne: (lien: string) => void hote.liens.push(lien),
}));

const MANIFESTE = {
  version: "99.0.0",
  android: "mavek 99.0.0.apk",
  windows: "mavek.msi",
  empreintes: { android: "aa11", windows: "bb22" },
};

/** A page of the application inside a host that offers these operations. */
async function demarrer(
  plateforme: "android" | "windows" | undefined,
  pont: object,
  manifeste: unknown = MANIFESTE,
) {
  nouvellePage({});
  vi.stubGlobal("location", { origin: "https://mavek.test" });
  // Without a platform the global is undefined, which is how the browser case is made.
  vi.stubGlobal("hoteMavek", plateforme && { plateforme });
  hote.pont = pont as Record<string, unknown>;
  const requetes = reseau(() => manifeste);
  // Loaded only now, after the globals and the bridge are in place. The cases about launching also
  // count on premiereVerificationMiseAJour being true again here, although earlier tests have
  // already run checks.
  const [{ verifierMiseAJour, ...reste }, { offreMiseAJour }, { notificationsEnCours }] = await Promise.all([
    import("./verifierMiseAJour"),
    import("./versionPubliee"),
    import("@/core/device/notifications"),
  ]);
  return {
    ...reste,
    requetes,
    verifierMiseAJour,
    offre: () => offreMiseAJour.getState(),
    notices: () => notificationsEnCours.getState().liste.map(({ titre, detail }) => [titre, detail]),
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  // Emptied in place, because the mocked ouvrirLienExterne pushes into this same array.
  hote.liens.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe("an update check", () => {
  it("offers what the host has prepared from the published package and its digest", async () => {
    const preparerMiseAJour = vi.fn(async () => "99.0.0");
    const installerMiseAJour = vi.fn(async () => {});
    const page = await demarrer("android", { preparerMiseAJour, installerMiseAJour });
    await page.verifierMiseAJour();
    expect(page.requetes[0]).toMatchObject({
      adresse: "https://mavek.test/telechargements/version.json",
      options: { cache: "no-store" },
    });
    expect(preparerMiseAJour).toHaveBeenCalledWith({
      version: "99.0.0",
      plateforme: "https://mavek.test",
      fichier: "mavek 99.0.0.apk",
      empreinte: "aa11",
    });
    expect(page.offre()).toMatchObject({ version: "99.0.0", prete: true });
    // The action returns nothing to wait for, and the installation first loads the bridge and puts
    // the cart away; hence the polling on the next line.
    page.offre()?.action();
    await expect.poll(() => installerMiseAJour).toHaveBeenCalledWith({ auLancement: false });
  });

  // The rows stop at different points: before any request in a browser, at the version comparison,
  // at the missing file name for Windows, and in lireVersionPubliee for a numeric version or a
  // 404.
  it.each([
    { cas: "in a browser", plateforme: undefined, manifeste: MANIFESTE },
    {
      cas: "with the version that runs",
      plateforme: "android",
      manifeste: { ...MANIFESTE, version: VERSION_APPLICATION },
    },
    { cas: "without a package for the platform", plateforme: "windows", manifeste: { version: "99.0.0" } },
    { cas: "with a version that is no text", plateforme: "android", manifeste: { ...MANIFESTE, version: 2 } },
    { cas: "when the file is missing", plateforme: "android", manifeste: new Response("", { status: 404 }) },
  ] as const)("offers nothing $cas", async ({ plateforme, manifeste }) => {
    const preparerMiseAJour = vi.fn();
    const page = await demarrer(plateforme, { preparerMiseAJour }, manifeste);
    await page.verifierMiseAJour();
    expect(preparerMiseAJour).not.toHaveBeenCalled();
    expect(page.offre()).toBeUndefined();
    // A browser returns before the manifest is read; the other cases read it once and stop there.
    expect(page.requetes).toHaveLength(plateforme ? 1 : 0);
  });

  it("offers the download after a failure, tries again 30 minutes later, and takes back what the host declines", async () => {
    const preparerMiseAJour = vi.fn(async (): Promise<string | null> => null);
    // This error carries no code, so the check falls back to the download link; from the second
    // call on, the host answers null, which withdraws the offer.
    preparerMiseAJour.mockRejectedValueOnce(new Error("digest"));
    const page = await demarrer("android", { preparerMiseAJour });
    await page.verifierMiseAJour();
    expect(page.offre()).toMatchObject({ version: "99.0.0", prete: false });
    page.offre()?.action();
    // The file name is encoded as one path segment: the space in "mavek 99.0.0.apk" becomes %20.
    expect(hote.liens).toEqual(["https://mavek.test/telechargements/mavek%2099.0.0.apk"]);

    // One millisecond short of the delay nothing may have run; the next one fires the retry.
    await vi.advanceTimersByTimeAsync(30 * 60_000 - 1);
    expect(preparerMiseAJour).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(1);
    expect(preparerMiseAJour).toHaveBeenCalledTimes(2);
    expect(page.offre()).toBeUndefined();
  });

  it("offers no download of a package that isn't the one published, and tries again", async () => {
    const preparerMiseAJour = vi.fn().mockRejectedValue({ code: "paquet-invalide" });
    // The first call fails with a code that still allows the download; the calls after it reject
    // with "paquet-invalide", which must take that offer back.
    preparerMiseAJour.mockRejectedValueOnce({ code: "hors-ligne" });
    const page = await demarrer("android", { preparerMiseAJour });
    await page.verifierMiseAJour();
    expect(page.offre()).toMatchObject({ prete: false });
    await page.verifierMiseAJour();
    expect(page.offre()).toBeUndefined();
    await vi.advanceTimersByTimeAsync(30 * 60_000);
    // Two direct checks and one retry make three. A fourth call would mean that the second check
    // had left the first one's timer running.
    expect(preparerMiseAJour).toHaveBeenCalledTimes(3);
  });

  it.each([
    { demarrageWindows: undefined, page: "navigate", installe: 1 },
    { demarrageWindows: true, page: "navigate", installe: 0 },
    { demarrageWindows: undefined, page: "reload", installe: 0 },
  ])(
    "installs what is ready when somebody launches the till on Windows, not otherwise ($demarrageWindows, $page)",
    async ({ demarrageWindows, page: type, installe }) => {
      // estRechargement looks at the navigation entries, so this decides whether the page counts
      // as freshly opened or reloaded.
      vi.spyOn(performance, "getEntriesByType").mockReturnValue([{ type } as never]);
      const installerMiseAJour = vi.fn(async () => {});
      const miseAJourPrete = async () => ({ version: "99.0.0", demarrageWindows });
      const page = await demarrer("windows", { miseAJourPrete, installerMiseAJour });
      await page.verifierMiseAJour();
      // The second check must not install again: only the first one of a page can count as a
      // launch.
      await page.verifierMiseAJour();
      // Compares the whole list of calls: one call with auLancement true, or an empty list when
      // installe is 0.
      expect(installerMiseAJour.mock.calls).toEqual(Array(installe).fill([{ auLancement: true }]));
      // The ready 99.0.0 is offered in all three cases. The manifest's 99.0.0 is no newer, so the
      // absent preparerMiseAJour isn't missed.
      expect(page.offre()).toMatchObject({ version: "99.0.0", prete: true });
    },
  );
});

// The rows cover the silent code, the postponed one, and the order in which the detail is chosen:
// detail, then message, then the rejected value as text, as for the bare string "coupé".
it.each([
  { echec: { code: "essais" }, notice: undefined },
  { echec: { code: "refuse" }, notice: ["Mise à jour reportée", "Elle reste proposée dans la cloche."] },
  {
    echec: { code: "disque", detail: "Disque plein" },
    notice: ["Mise à jour non installée", "Disque plein"],
  },
  { echec: new Error("Paquet illisible"), notice: ["Mise à jour non installée", "Paquet illisible"] },
  { echec: "coupé", notice: ["Mise à jour non installée", "coupé"] },
])("says what stopped an installation: $echec", async ({ echec, notice }) => {
  const page = await demarrer("android", { installerMiseAJour: () => Promise.reject(echec) });
  await page.lancerInstallationMiseAJour("99.0.0");
  // On Android no notice announces the installation beforehand, so the list holds only the
  // outcome.
  expect(page.notices()).toEqual(notice ? [notice] : []);
});

it("puts the open cart away first, and installs nothing while that fails", async () => {
  const installerMiseAJour = vi.fn(async () => {});
  const page = await demarrer("android", { installerMiseAJour });
  // Imported after demarrer, so that the session is registered in the module that the page under
  // test uses.
  const { garderSession } = await import("@/core/device/verrouillageInactivite");
  // Rejects once only: the second attempt below gets past the cart and reaches the installer.
  const avantDeconnexion = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error("Disque plein"));
  garderSession({ avantDeconnexion });
  await page.lancerInstallationMiseAJour("99.0.0");
  expect([installerMiseAJour.mock.calls.length, page.notices()]).toEqual([
    0,
    [["Mise à jour non installée", "Disque plein"]],
  ]);
  await page.lancerInstallationMiseAJour("99.0.0");
  expect(installerMiseAJour.mock.calls.length).toBe(1);
});

// Parts compare as numbers, so 0.1.10 is above 0.1.9 although it sorts lower as text. A suffix
// such as "-beta" falls outside the three parts: 0.2.0-beta equals 0.2.0 and is not newer.
it.each([
  ["0.2.0", "0.1.19", true],
  ["0.1.10", "0.1.9", true],
  ["0.1.9", "0.1.10", false],
  ["0.2.0-beta", "0.1.19", true],
  ["0.2.0-beta", "0.2.0", false],
  ["1.0.0-2", "1.0", false],
])("%s is newer than %s: %s", (a, b, plusRecente) => {
  expect(versionPlusRecente(a, b)).toBe(plusRecente);
});
