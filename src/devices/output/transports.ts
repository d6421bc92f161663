/// <reference types="w3c-web-usb" />
/// <reference types="w3c-web-serial" />
/// <reference types="web-bluetooth" />
import { traduire } from "@/core/i18n/traduire";
import { pontSortie } from "./hote";
import { type Imprimante, type TypeImprimante, VITESSE_DEFAUT } from "./imprimantes";
import { imprimerSeul } from "./imprimerSeul";

/** Bluetooth LE services that printers use, in the order in which they are tried. */
const SERVICES_BLUETOOTH_IMPRIMANTE: readonly string[] = [
  "000018f0-0000-1000-8000-00805f9b34fb",
  "e7810a71-73ae-499d-8c15-faa9aef0c3f2",
  "49535343-fe7d-4ae5-8fa9-9fafd205e455",
  "0000ff00-0000-1000-8000-00805f9b34fb",
];

/**
 * Largest number of bytes handed over in one write, for each kind of link. The stop signal is
 * looked at between two pieces, so the size also bounds what still goes out after a stop.
 */
const MORCEAU_USB = 4096;
const MORCEAU_SERIE = 1024;
const MORCEAU_BLUETOOTH = 180;

export const messageSansReponse = (): string =>
  traduire("L’imprimante ne répond pas : allumée, avec du papier ?");

interface Envoi {
  octets: Uint8Array;
  /** Once it fires, the piece under way is the last. */
  arret: AbortSignal;
}

/**
 * Sends the pieces strictly one after another, since each is awaited before the next is cut. With
 * a size of 4096, 10,000 bytes leave as 4096, 4096 and 1808. Empty content sends nothing. A stop
 * ends the loop without an error, while a failed piece rejects and leaves the rest unsent.
 */
async function envoyerParMorceaux(
  { octets, arret }: Envoi,
  taille: number,
  envoyer: (morceau: Uint8Array<ArrayBuffer>) => Promise<unknown>,
): Promise<void> {
  for (let debut = 0; debut < octets.length && !arret.aborted; debut += taille)
    await envoyer(octets.slice(debut, debut + taille));
}

/**
 * Saved as the printer's address and compared as text at each print, so a new format would orphan
 * the addresses already saved. Numbers are decimal: vendor 10, product 20 and no serial number
 * give "10:20:".
 */
const identifiantUsb = ({ vendorId, productId, serialNumber }: USBDevice): string =>
  [vendorId, productId, serialNumber ?? ""].join(":");

/** Empty for a port without USB identity. */
function identifiantSerie(port: SerialPort): string {
  const { usbVendorId, usbProductId } = port.getInfo();
  return usbVendorId === undefined ? "" : `${usbVendorId}:${usbProductId ?? ""}`;
}

/**
 * WebUSB wants this order: open, select a configuration, claim an interface, transfer. Each step
 * is skipped when already done, so a device still open from an earlier ticket can be used again.
 */
async function transfererUsb(appareil: USBDevice, envoi: Envoi): Promise<void> {
  if (!appareil.opened) await appareil.open();
  if (!appareil.configuration) await appareil.selectConfiguration(1);
  // Keeps the interfaces that have an endpoint towards the device, paired with that endpoint; the
  // first pair gets the ticket.
  const sorties = (appareil.configuration?.interfaces ?? []).flatMap((voie) => {
    const sortie = voie.alternate.endpoints.find(({ direction }) => direction === "out");
    return sortie ? [{ voie, sortie }] : [];
  });
  const [premiere] = sorties;
  if (!premiere) throw new Error(traduire("Cet appareil USB n'accepte pas d'impression."));
  const { voie, sortie } = premiere;
  if (!voie.claimed) await appareil.claimInterface(voie.interfaceNumber);
  const transferer = async (morceau: Uint8Array<ArrayBuffer>) => {
    // A stall comes back as a status, not as a rejection, so the status has to be read after each
    // piece.
    const { status } = await appareil.transferOut(sortie.endpointNumber, morceau);
    if (status === "ok") return;
    // A stalled endpoint refuses everything until it is cleared.
    if (status === "stall") await appareil.clearHalt("out", sortie.endpointNumber);
    // Thrown even once the stall is cleared: the refused piece isn't sent again, and going on
    // would print a ticket with a hole in it.
    throw new Error(messageSansReponse());
  };
  await envoyerParMorceaux(envoi, MORCEAU_USB, transferer);
}

/**
 * The browser lists only devices the user has already granted. A saved address must match exactly;
 * without one, a device is taken only if it is the sole one granted, so that no ticket goes to a
 * random device.
 */
async function envoyerUsb(adresse: string | undefined, envoi: Envoi): Promise<void> {
  const accordes = (await navigator.usb?.getDevices()) ?? [];
  const seul = accordes.length === 1 ? accordes[0] : undefined;
  const appareil = adresse ? accordes.find((candidat) => identifiantUsb(candidat) === adresse) : seul;
  if (!appareil)
    throw new Error(
      traduire(
        "Imprimante USB introuvable : branchez-la, ou choisissez-la de nouveau dans Gestion › Matériel.",
      ),
    );
  // The key comes from the device found, not from the saved address, so a printer reached with or
  // without an address has the same key.
  await imprimerSeul(`usb|${identifiantUsb(appareil)}`, {
    imprimer: () => transfererUsb(appareil, envoi),
    fermer: () => appareil.close(),
    arret: envoi.arret,
  });
}

/**
 * A port doesn't tell the speed it was opened at, so it is remembered here to notice a changed
 * setting. Weak keys let go of ports that are no longer used.
 */
const vitessesOuvertes = new WeakMap<SerialPort, number>();

/**
 * A port without USB identity has an empty address, so it is looked for by elimination. One USB
 * port beside one port without identity gives the latter; two without identity give nothing,
 * rather than a guess.
 */
function choisirPort(ports: readonly SerialPort[], adresse: string | undefined): SerialPort | undefined {
  if (adresse) return ports.find((port) => identifiantSerie(port) === adresse);
  const sansIdentite = ports.filter((port) => !identifiantSerie(port));
  if (sansIdentite.length === 1) return sansIdentite[0];
  return ports.length === 1 ? ports[0] : undefined;
}

async function fermerPort(port: SerialPort): Promise<void> {
  // Closing the port alone throws away what is still on its way to the printer.
  await port.writable?.close().catch(() => {});
  // Errors are swallowed because closing a port that isn't open rejects, and the caller goes on to
  // open it anyway.
  await port.close().catch(() => {});
}

async function ecrireSerie(port: SerialPort, vitesse: number, envoi: Envoi): Promise<void> {
  // After a write that failed, a port takes nothing more until it is closed.
  if (!port.writable || vitessesOuvertes.get(port) !== vitesse) {
    // An open port can't be opened again, so a change of speed goes through a close first.
    await fermerPort(port);
    await port.open({ baudRate: vitesse });
    vitessesOuvertes.set(port, vitesse);
  }
  // The writer locks the stream: nobody else can write to it or close it until the lock is
  // released.
  const ecrivain = port.writable?.getWriter();
  if (!ecrivain) throw new Error(messageSansReponse());
  try {
    await envoyerParMorceaux(envoi, MORCEAU_SERIE, (morceau) => ecrivain.write(morceau));
  } finally {
    // Released after a failure too; otherwise the next ticket couldn't get a writer, nor could the
    // stream be closed.
    ecrivain.releaseLock();
  }
}

async function envoyerSerie(adresse: string | undefined, vitesse: number, envoi: Envoi): Promise<void> {
  const port = choisirPort((await navigator.serial?.getPorts()) ?? [], adresse);
  if (!port)
    throw new Error(traduire("Port série introuvable : choisissez-le de nouveau dans Gestion › Matériel."));
  await imprimerSeul(`serie|${identifiantSerie(port)}`, {
    imprimer: () => ecrireSerie(port, vitesse, envoi),
    fermer: () => fermerPort(port),
    arret: envoi.arret,
  });
}

/**
 * Devices by the address they were asked for, with "" for a printer that has none.
 */
const appareilsBluetooth = new Map<string, BluetoothDevice>();
const canauxBluetooth = new WeakMap<BluetoothDevice, BluetoothRemoteGATTCharacteristic>();

/**
 * Memory comes first, then the granted devices. Without an address, the first one granted is
 * taken.
 */
async function appareilBluetooth(adresse: string | undefined): Promise<BluetoothDevice | undefined> {
  const garde = appareilsBluetooth.get(adresse ?? "");
  if (garde) return garde;
  // Not every web view lists what it was granted.
  const accordes = (await navigator.bluetooth?.getDevices?.()) ?? [];
  return adresse ? accordes.find(({ id }) => id === adresse) : accordes[0];
}

/** The characteristic that takes a printer's bytes; connects when need be. */
async function canalBluetooth(
  adresse: string | undefined,
  arret: AbortSignal,
): Promise<BluetoothRemoteGATTCharacteristic> {
  const appareil = await appareilBluetooth(adresse);
  if (!appareil?.gatt)
    throw new Error(traduire("Choisissez de nouveau l'imprimante Bluetooth dans Gestion › Matériel."));
  // Kept before connecting, so a later ticket finds the device even where the web view can't list
  // it.
  appareilsBluetooth.set(adresse ?? "", appareil);
  // Some systems look for a printer that is switched off until they are told to stop.
  arret.addEventListener("abort", () => appareil.gatt?.disconnect());
  // A characteristic is valid only for the connection that gave it. After a disconnection it must
  // be looked up again.
  const garde = canauxBluetooth.get(appareil);
  if (garde && appareil.gatt.connected) return garde;
  const serveur = await appareil.gatt.connect();
  // A service the printer lacks makes the lookup reject, which only moves on to the next one. The
  // first writable characteristic wins.
  for (const id of SERVICES_BLUETOOTH_IMPRIMANTE) {
    try {
      const service = await serveur.getPrimaryService(id);
      const canal = (await service.getCharacteristics()).find(
        ({ properties }) => properties.write || properties.writeWithoutResponse,
      );
      if (!canal) continue;
      canauxBluetooth.set(appareil, canal);
      return canal;
    } catch {
      // This printer has another of them.
    }
  }
  throw new Error(traduire("Cette imprimante Bluetooth n'expose pas de canal d'impression connu."));
}

async function envoyerBluetooth(adresse: string | undefined, envoi: Envoi): Promise<void> {
  const imprimer = async () => {
    // The device is looked up and connected inside the print task, unlike USB and serial, where it
    // is found beforehand.
    const canal = await canalBluetooth(adresse, envoi.arret);
    const ecrire = (morceau: Uint8Array<ArrayBuffer>) =>
      canal.properties.writeWithoutResponse
        ? canal.writeValueWithoutResponse(morceau)
        : canal.writeValueWithResponse(morceau);
    await envoyerParMorceaux(envoi, MORCEAU_BLUETOOTH, ecrire);
  };
  // Windows may share the connection, but not the paper.
  await imprimerSeul(`bluetooth|${adresse ?? ""}`, {
    imprimer,
    // The connection stays open for the next ticket; the stop signal is what cuts it.
    fermer: async () => {},
    arret: envoi.arret,
  });
}

/** A host has the whole ticket at once: one that never answers must not hold back the next. */
const jusquaArret = (livraison: Promise<unknown>, arret: AbortSignal) =>
  Promise.race([livraison, new Promise((suite) => arret.addEventListener("abort", suite))]);

async function envoyerDepuisPage({ type, adresse, vitesse }: Imprimante, envoi: Envoi): Promise<void> {
  if (type === "usb") return envoyerUsb(adresse, envoi);
  if (type === "serie") return envoyerSerie(adresse, vitesse ?? VITESSE_DEFAUT, envoi);
  if (type === "bluetooth") return envoyerBluetooth(adresse, envoi);
  throw new Error(
    traduire("Cette imprimante se joint depuis l’application Android ou Windows de Mavek POS."),
  );
}

/** One delivery, without queue or time-out. */
export async function envoyerImprimante(imprimante: Imprimante, envoi: Envoi): Promise<void> {
  const { type, adresse, vitesse } = imprimante;
  // A "systeme" printer never goes through the host. It falls to the page's own route, which
  // refuses it with a message.
  const pont = type === "systeme" ? undefined : await pontSortie();
  if (pont) {
    if (!adresse)
      throw new Error(
        traduire("Imprimante « {nom} » : choisissez son appareil dans Gestion › Matériel.", {
          nom: imprimante.nom || traduire("sans nom"),
        }),
      );
    // A stop makes this wait end normally, without an error, even if the host hasn't answered.
    await jusquaArret(pont.envoyer(type, adresse, envoi.octets, { vitesse }), envoi.arret);
    return;
  }
  try {
    await envoyerDepuisPage(imprimante, envoi);
  } catch (erreur) {
    // Unplugged or switched off on the way: browsers say it in English.
    throw erreur instanceof DOMException && erreur.name === "NetworkError"
      ? new Error(messageSansReponse())
      : erreur;
  }
}

/** The web view's own chooser. Closed without a choice, it fails with a "NotFoundError". */
export async function choisirAppareil(type: TypeImprimante): Promise<{ adresse: string; appareil: string }> {
  // Browsers open these choosers only in answer to a user's gesture, so call this straight from a
  // click.
  if (type === "usb") {
    const choisi = await navigator.usb.requestDevice({ filters: [] });
    const nom = [choisi.manufacturerName, choisi.productName].filter(Boolean).join(" ");
    return { adresse: identifiantUsb(choisi), appareil: nom || traduire("Imprimante USB") };
  }
  if (type === "serie") {
    const port = await navigator.serial.requestPort();
    const { usbVendorId, usbProductId = 0 } = port.getInfo();
    // Hexadecimal for the label only. Ids 16 and 32 read "10:20" on screen, while the saved
    // address is "16:32".
    const id = usbVendorId !== undefined && [usbVendorId, usbProductId].map((n) => n.toString(16)).join(":");
    return {
      adresse: identifiantSerie(port),
      appareil: id ? traduire("Port série USB {id}", { id }) : traduire("Port série"),
    };
  }
  // A service not listed here stays out of reach after the choice, even if the printer has it;
  // hence the same list as at print time.
  const choisi = await navigator.bluetooth.requestDevice({
    acceptAllDevices: true,
    optionalServices: [...SERVICES_BLUETOOTH_IMPRIMANTE],
  });
  // Remembered at once, so the first print needs no list of granted devices. The old channel is
  // dropped and will be looked up again.
  appareilsBluetooth.set(choisi.id, choisi);
  canauxBluetooth.delete(choisi);
  return { adresse: choisi.id, appareil: choisi.name || traduire("Imprimante Bluetooth") };
}
