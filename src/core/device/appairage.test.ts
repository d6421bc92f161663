/*
 * Checks pairing, access by token or by address, and the keeping of the device record, against a
 * simulated network and storage. Modules are imported inside the tests, once the page is set up,
 * because they hold values from the moment they load. A new page given the entries of the one
 * before stands for a reload. `reseau` answers with the given function and lets a test look at
 * what was sent.
 */
import { afterEach, expect, it, vi } from "vitest";
import { nouvellePage, POSTE_ESSAI, reseau } from "./pageEssai";

afterEach(() => vi.unstubAllGlobals());

it("pairs with the address of the build setting, and a reload finds the device record", async () => {
  // Set before the import, as the address is a constant of the module. Its final slash must not be
  // doubled in the addresses expected below.
  vi.stubEnv("VITE_ADRESSE_API", "https://central.test/");
  const stockage = nouvellePage({ mavek_mode: "demo" });
  const { appairerPoste, connecterParAcces, lireAccesAdresse } = await import("./appairage");
  const poste = await import("./poste");
  // The answer has no usable `api`, so the one found in the record after the reload can only come
  // from the build setting.
  const recues = reseau(() => ({ ...POSTE_ESSAI, api: undefined }));

  expect(poste.estRelieServeur()).toBe(false);
  poste.enregistrerPoste(await appairerPoste("AB12-CD34"));
  poste.definirModeDemo(false);
  await lireAccesAdresse("bar central");
  await connecterParAcces("jeton/1", "membre-1", "739512", "Tablette");
  expect(recues.map(({ methode, adresse, corps }) => [methode, adresse, corps])).toEqual([
    ["POST", "https://central.test/v1/appairage", { code: "AB12-CD34" }],
    ["GET", "https://central.test/v1/acces/adresse/bar%20central", undefined],
    [
      "POST",
      "https://central.test/v1/acces/jeton%2F1",
      { membre: "membre-1", pin: "739512", appareil: "Tablette" },
    ],
  ]);

  nouvellePage(Object.fromEntries(stockage));
  const apres = await import("./poste");
  expect(apres.lirePoste()).toEqual({ ...POSTE_ESSAI, api: "https://central.test" });
  expect([apres.estRelieServeur(), apres.estModeDemo()]).toEqual([true, false]);
  vi.unstubAllEnvs();
});

it("asks again for the same device until it is stored, also after a reload, and then for another one", async () => {
  let stockage = nouvellePage({});
  const essais: (string | undefined)[] = [];
  const appairer = async (repondre: () => unknown) => {
    // Every try starts on a new page with the entries left by the last one, so a repeated key must
    // come from storage and not from a module's memory.
    stockage = nouvellePage(Object.fromEntries(stockage));
    reseau(({ entetes }) => {
      essais.push(entetes["Idempotency-Key"]);
      return repondre();
    });
    const { appairerPoste } = await import("./appairage");
    const { enregistrerPoste } = await import("./poste");
    await enregistrerPoste(await appairerPoste("AB12-CD34"));
  };
  const sansReponse = () => {
    throw new Error("cut");
  };
  await expect(appairer(sansReponse)).rejects.toThrow("Serveur injoignable");
  await expect(appairer(() => ({}))).rejects.toThrow("Serveur injoignable");
  await appairer(() => POSTE_ESSAI);
  await appairer(() => POSTE_ESSAI);
  // The first two tries fail, so the third must carry the first key again. It stores the record,
  // which ends that pairing, and the fourth try gets a new key.
  const [premier, , troisieme, autre] = essais;
  expect(troisieme).toBe(premier);
  expect(autre).not.toBe(premier);
});

it.each([{}, [], { membres: [] }])(
  "takes the success %j, which gives no establishment, for no answer",
  async (reponse) => {
    nouvellePage({});
    reseau(() => reponse);
    const { lireAcces, lireAccesAdresse, validerAccesAdresse } = await import("./appairage");
    for (const demande of [lireAcces("j"), lireAccesAdresse("bar"), validerAccesAdresse("bar", "123456")])
      await expect(demande).rejects.toMatchObject({ code: "hors_ligne" });
  },
);

it("takes a server that never answers for one that can't be reached, after some seconds", async () => {
  vi.useFakeTimers();
  nouvellePage({});
  const { appairerPoste, connecterParAcces, lireAcces, validerAccesAdresse } = await import("./appairage");
  reseau(() => new Promise(() => {}));
  const demandes = [
    appairerPoste("AB12-CD34"),
    lireAcces("jeton"),
    validerAccesAdresse("bar-central", "123456"),
    connecterParAcces("jeton", "membre-1", "739512", "Tablette"),
  ];
  // The expectations are attached before the clock moves, so that each rejection finds its
  // handler. The 20 s then pass the 15 s that `sansTarder` allows.
  const refus = demandes.map((demande) => expect(demande).rejects.toMatchObject({ code: "hors_ligne" }));
  await vi.advanceTimersByTimeAsync(20_000);
  await Promise.all(refus);
  vi.useRealTimers();
});

it("stays unpaired when the record is unreadable or could not be stored", async () => {
  // One record is valid JSON without the needed fields, the other is JSON cut short.
  for (const mavek_poste of ["{}", '{"api":']) {
    nouvellePage({ mavek_poste });
    expect((await import("./poste")).lirePoste()).toBeNull();
  }
  const poste = await import("./poste");
  vi.stubGlobal("localStorage", {
    setItem: () => {
      throw new DOMException("Full", "QuotaExceededError");
    },
  });
  await expect(poste.enregistrerPoste(POSTE_ESSAI)).rejects.toThrow("La mémoire de cet appareil est pleine");
  // A record that could not be written must not linger in memory either, or the device would seem
  // paired until the next reload.
  expect(poste.lirePoste()).toBeNull();
  // Unlike the record, the demo mode may fail to be stored without an error; the sector asked for
  // is then not taken up.
  expect(() => poste.definirModeDemo(true, "sante")).not.toThrow();
  expect(poste.secteurDemo()).toBe("restauration");
});
