/*
 * Runs the print queue against simulated USB, serial and Bluetooth devices, a stubbed host and a
 * small network printer listening on this machine. Each simulated device hands its bytes to a
 * `materiel`, which notes the size of every piece and can hold it back, so a test sees what was
 * sent and when. A ticket goes through `fileImpression`, which picks its queue by printer type and
 * address; that queue outlives a test, so a job left unfinished would delay later ones with the
 * same key. Timeouts run on fake timers.
 */
import { connect } from "node:net";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { messageErreur } from "@/core/device/notifications";
import { textePapier } from "../../../server/imprimante/decoderEscPos";
import { demarrerImprimante } from "../../../server/imprimante/imprimante";
import { fileImpression, imprimerBlocs } from "./fileImpression";
import { brancherPontSortie } from "./hote";
import { type Imprimante, nouvelleImprimante } from "./imprimantes";

const imprimante = (type: Imprimante["type"], adresse?: string): Imprimante => ({
  ...nouvelleImprimante(type, [], "i"),
  adresse,
});
const SANS_REPONSE = "L’imprimante ne répond pas : allumée, avec du papier ?";

/** Pieces that a device received, held back until they are let go. */
function materiel() {
  const recus: number[] = [];
  const retenus: (() => void)[] = [];
  return {
    recus,
    bloque: false,
    // The size is noted before the wait, so a piece that is held back already counts as received.
    async prendre(octets: ArrayBufferView) {
      recus.push(octets.byteLength);
      if (this.bloque) await new Promise<void>((suite) => retenus.push(suite));
    },
    relacher() {
      // Cleared before the waiting pieces are let go, so that the pieces that follow pass at once.
      this.bloque = false;
      for (const suite of retenus.splice(0)) suite();
    },
  };
}

type Materiel = ReturnType<typeof materiel>;

/**
 * The first interface has just an input endpoint: the sender must look further, to endpoint 2 of
 * the second one.
 */
const appareilUsb = (m: Materiel, serialNumber?: string) => ({
  vendorId: 1208,
  productId: 514,
  serialNumber,
  opened: true,
  configuration: {
    interfaces: [
      {
        interfaceNumber: 0,
        claimed: true,
        alternate: { endpoints: [{ direction: "in", endpointNumber: 1 }] },
      },
      {
        interfaceNumber: 1,
        claimed: true,
        alternate: { endpoints: [{ direction: "out", endpointNumber: 2 }] },
      },
    ],
  },
  transferOut: async (_: number, octets: Uint8Array) => {
    await m.prendre(octets);
    return { status: "ok" };
  },
});

/** Like a browser's: after a write that failed it gives no stream, and still counts as open. */
function portSerie(m: Materiel) {
  // Kept apart from `writable`: a failed write clears the stream but leaves this true, so opening
  // again throws until the port is closed.
  let ouvert = false;
  const port = {
    vitesses: [] as number[],
    writable: null as WritableStream<Uint8Array> | null,
    getInfo: () => ({}),
    async open({ baudRate }: { baudRate: number }) {
      if (ouvert) throw new DOMException("The port is already open.", "InvalidStateError");
      ouvert = true;
      port.vitesses.push(baudRate);
      const write = (octets: Uint8Array) =>
        m.prendre(octets).catch((erreur) => {
          port.writable = null;
          throw erreur;
        });
      port.writable = new WritableStream({ write });
    },
    async close() {
      if (!ouvert) throw new DOMException("The port is already closed.", "InvalidStateError");
      ouvert = false;
      port.writable = null;
    },
  };
  return port;
}

function appareilBluetooth(m: Materiel, service: string) {
  const canal = {
    properties: { write: true, writeWithoutResponse: true },
    writeValueWithoutResponse: (octets: Uint8Array) => m.prendre(octets),
  };
  // Listed before the writable one, so taking the first characteristic blindly would fail.
  const lecture = { properties: { write: false, writeWithoutResponse: false } };
  const gatt = {
    connected: false,
    connexions: 0,
    async connect() {
      gatt.connected = true;
      gatt.connexions++;
      return gatt;
    },
    async getPrimaryService(id: string) {
      // Throws for a service that the device lacks, so the search has to survive a refusal.
      if (id !== service) throw new Error("absent");
      return { getCharacteristics: async () => [lecture, canal] };
    },
  };
  return { id: "ble-1", gatt };
}

const navigateur = (acces: object) => vi.stubGlobal("navigator", acces);

// No native host unless a test plugs one in: printing then uses the browser's own devices.
beforeEach(() => brancherPontSortie(async () => undefined));
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it("reaches USB, serial and Bluetooth printers from a browser, in the pieces that they take", async () => {
  const [usb, serie, bluetooth] = [materiel(), materiel(), materiel()];
  const port = portSerie(serie);
  const ble = appareilBluetooth(bluetooth, "49535343-fe7d-4ae5-8fa9-9fafd205e455");
  // Both USB devices share vendor and product numbers; the serial number at the end of the
  // address, `s1`, tells them apart.
  navigateur({
    usb: { getDevices: async () => [appareilUsb(materiel(), "autre"), appareilUsb(usb, "s1")] },
    serial: { getPorts: async () => [port] },
    bluetooth: { getDevices: async () => [ble] },
  });
  await fileImpression(imprimante("usb", "1208:514:s1"), new Uint8Array(5000));
  expect(usb.recus).toEqual([4096, 904]);

  await fileImpression({ ...imprimante("serie"), vitesse: 9600 }, new Uint8Array(10));
  await fileImpression({ ...imprimante("serie"), vitesse: 9600 }, new Uint8Array(10));
  await fileImpression({ ...imprimante("serie"), vitesse: 115200 }, new Uint8Array(10));
  // Three tickets but two openings: the port stays open while the speed is the same, and is opened
  // again when it changes from 9600 to 115200.
  expect([serie.recus, port.vitesses]).toEqual([
    [10, 10, 10],
    [9600, 115200],
  ]);

  // 400 bytes leave as 180, 180 and 40. The link is then marked as lost, so the next ticket has to
  // connect a second time.
  await fileImpression(imprimante("bluetooth", "ble-1"), new Uint8Array(400));
  ble.gatt.connected = false;
  await fileImpression(imprimante("bluetooth", "ble-1"), new Uint8Array(1));
  expect([bluetooth.recus, ble.gatt.connexions]).toEqual([[180, 180, 40, 1], 2]);
});

it.each([
  ["usb", undefined, /^Imprimante USB introuvable/],
  ["serie", "1:2", /^Port série introuvable/],
  ["bluetooth", undefined, /^Choisissez de nouveau l'imprimante Bluetooth/],
  ["reseau", "192.168.1.5:9100", /^Cette imprimante se joint depuis l’application/],
] as const)("says what to do when a %s printer can't be found", async (type, adresse, message) => {
  // Two identical devices and no address: nothing tells which one is meant, so neither may be
  // chosen.
  const deux = [appareilUsb(materiel()), appareilUsb(materiel())];
  navigateur({ usb: { getDevices: async () => deux }, serial: { getPorts: async () => [] } });
  await expect(fileImpression(imprimante(type, adresse), new Uint8Array(1))).rejects.toThrow(message);
});

it("reports a printer that refuses the data instead of calling the ticket printed", async () => {
  const clearHalt = vi.fn(async () => {});
  // A stalled transfer resolves with a status instead of rejecting, so the status has to be read
  // to notice the failure.
  const appareil = { ...appareilUsb(materiel()), transferOut: async () => ({ status: "stall" }), clearHalt };
  navigateur({ usb: { getDevices: async () => [appareil] } });
  await expect(fileImpression(imprimante("usb"), new Uint8Array(1))).rejects.toThrow(SANS_REPONSE);
  expect(clearHalt).toHaveBeenCalledWith("out", 2);
});

it("prints again on a serial printer that was switched off in the middle of a ticket", async () => {
  const m = materiel();
  const port = portSerie(m);
  navigateur({ serial: { getPorts: async () => [port] } });
  // The mock replaces `prendre` for one call, so the lost ticket leaves no size in `recus`.
  vi.spyOn(m, "prendre").mockRejectedValueOnce(new DOMException("The device has been lost.", "NetworkError"));
  await expect(fileImpression(imprimante("serie"), new Uint8Array(10))).rejects.toThrow(SANS_REPONSE);
  // Works only if the port left open by the failure is closed and opened again first.
  await fileImpression(imprimante("serie"), new Uint8Array(20));
  expect(m.recus).toEqual([20]);
});

it("gives a silent printer its time, then sends nothing more of the ticket, and lets the next one through", async () => {
  vi.useFakeTimers();
  const m = materiel();
  navigateur({ serial: { getPorts: async () => [port] } });
  const port = portSerie(m);
  m.bloque = true;
  const issues: string[] = [];
  const imprimer = (nom: string, taille: number) =>
    void fileImpression(imprimante("serie"), new Uint8Array(taille)).then(
      () => issues.push(`${nom} printed`),
      (erreur: Error) => issues.push(`${nom} ${erreur.message}`),
    );
  // The time allowed is 20,000 ms plus 2 per byte: 23,000 for the first ticket and 20,020 for the
  // second, whose time starts when the first one fails.
  imprimer("first", 1500);
  imprimer("second", 10);
  imprimer("third", 20);

  await vi.advanceTimersByTimeAsync(22_999);
  expect(issues).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(issues).toEqual([`first ${SANS_REPONSE}`]);
  // The port still holds the first piece: the second ticket waits, and gives up in its own time.
  await vi.advanceTimersByTimeAsync(20_020);
  expect(issues).toEqual([`first ${SANS_REPONSE}`, `second ${SANS_REPONSE}`]);
  // Of the 1500 bytes, just the first piece of 1024 left; the other 476 must not follow once the
  // ticket has failed.
  expect(m.recus).toEqual([1024]);
  m.relacher();
  await vi.advanceTimersByTimeAsync(0);
  expect(issues.at(-1)).toBe("third printed");
  // The second ticket had already failed when the port came free, so its 10 bytes are never sent
  // and the third follows directly.
  expect(m.recus).toEqual([1024, 20]);
});

it("goes on printing after a host and a Bluetooth printer that never answered", async () => {
  vi.useFakeTimers();
  const imprimer = (type: Imprimante["type"], taille = 1) =>
    fileImpression(imprimante(type, "ble-2"), new Uint8Array(taille)).catch(messageErreur);
  // The first call never settles; later ones succeed at once. The second ticket gets through only
  // if giving up on the first also frees the queue.
  const envoyer = vi.fn(async () => {}).mockReturnValueOnce(new Promise(() => {}));
  brancherPontSortie(async () => ({ envoyer }) as never);
  const parHote = Promise.all([imprimer("windows"), imprimer("windows")]);
  // One byte gives 20,000 + 2 ms, the moment when the first ticket fails.
  await vi.advanceTimersByTimeAsync(20_002);
  expect(await parHote).toEqual([SANS_REPONSE, undefined]);

  brancherPontSortie(async () => undefined);
  const m = materiel();
  const { gatt } = appareilBluetooth(m, "000018f0-0000-1000-8000-00805f9b34fb");
  navigateur({ bluetooth: { getDevices: async () => [{ id: "ble-2", gatt }] } });
  const { connect } = gatt;
  gatt.connect = () =>
    new Promise((_, abandonner) => {
      // The pending connection ends only when `disconnect` is called, which makes it reject;
      // without that call the next ticket would wait for ever.
      Object.assign(gatt, { disconnect: () => abandonner(new Error("aborted")) });
    });
  const eteinte = imprimer("bluetooth");
  await vi.advanceTimersByTimeAsync(20_002);
  expect(await eteinte).toBe(SANS_REPONSE);
  gatt.connect = connect;
  await imprimer("bluetooth", 2);
  expect(m.recus).toEqual([2]);
});

it("prints through the native host on a network printer, one ticket after the other", async () => {
  const reseau = await demarrerImprimante();
  const enCours = { maintenant: 0, maximum: 0 };
  brancherPontSortie(async () => ({
    envoyer: (_, adresse, octets) =>
      new Promise<void>((fini, echec) => {
        // An empty ticket plays the printer that refuses, to show that a failure doesn't stop the
        // three tickets queued behind it.
        if (!octets.length) return echec(new Error("Plus de papier"));
        enCours.maximum = Math.max(enCours.maximum, ++enCours.maintenant);
        const lien = connect(Number(adresse.split(":")[1]), "127.0.0.1", () => lien.end(octets));
        lien.on("close", () => {
          // Counted down when the connection has closed, so two tickets sent at once would bring
          // the maximum to 2.
          enCours.maintenant--;
          fini();
        });
        lien.on("error", echec);
      }),
    imprimerHtml: async () => {},
    enregistrer: async () => null,
  }));
  try {
    const cuisine = imprimante("reseau", `127.0.0.1:${reseau.port}`);
    const rate = fileImpression(cuisine, new Uint8Array());
    const envois = ["un", "deux", "trois"].map((texte) => imprimerBlocs(cuisine, [{ t: "texte", texte }]));
    await expect(rate).rejects.toThrow("Plus de papier");
    await Promise.all(envois);
    const papiers = await reseau.attendre(3);
    expect(papiers.map((papier) => textePapier(papier).trim())).toEqual(["un", "deux", "trois"]);
    expect(enCours.maximum).toBe(1);
    await expect(imprimerBlocs({ ...cuisine, nom: "", adresse: undefined }, [])).rejects.toThrow(
      "Imprimante « sans nom » : choisissez son appareil dans Gestion › Matériel.",
    );
  } finally {
    await reseau.arreter();
  }
});
