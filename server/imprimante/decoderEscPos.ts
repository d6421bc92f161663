/** Reads back what a thermal printer was sent, so that people and tests see the paper. */

import {
  encoderTexteImprimante,
  IDS_TABLES_CARACTERES,
  NUMEROS_TABLES_CARACTERES,
  type TableCaracteres,
} from "@/devices/tickets/caracteres";

interface Style {
  gras: boolean;
  centre: boolean;
  petit: boolean;
  /** Times the usual width and height. */
  largeur: number;
  hauteur: number;
}

export type ElementPapier =
  | ({ t: "ligne"; texte: string } & Style)
  | { t: "qr"; donnees: string }
  /** Rows of dots, eight to the byte. */
  | { t: "image"; centre: boolean; largeur: number; octets: Uint8Array }
  | { t: "coupe" }
  /** A command that no ticket has a reason to send. */
  | { t: "commande"; octets: number[] };

/**
 * Shared as the starting style of every ticket, so it must not be mutated: each style command
 * builds a new object.
 */
const STYLE: Style = { gras: false, centre: false, petit: false, largeur: 1, hauteur: 1 };

const caracteresTables = new Map<TableCaracteres, Map<number, string>>();

/** Characters by byte, found by encoding each of them. */
function caracteres(table: TableCaracteres): Map<number, string> {
  let connus = caracteresTables.get(table);
  if (!connus) {
    connus = new Map();
    // Tries U+00A1 to U+25FF, 9567 characters, which is why the result is kept for each table.
    for (const code of [...Array(0x2600 - 0xa1).keys()].map((n) => n + 0xa1)) {
      const caractere = String.fromCharCode(code);
      const octets = encoderTexteImprimante(caractere, table);
      // Bytes under 128 are read as ASCII elsewhere, so a character that encodes to one of them,
      // or to several bytes, is left out.
      if (octets.length === 1 && octets[0]! >= 128) connus.set(octets[0]!, caractere);
    }
    caracteresTables.set(table, connus);
  }
  return connus;
}

const ESC = 27;
const GS = 29;

/** One list for each ticket: a ticket begins where the printer is initialised. */
export function decoderEscPos(octets: Uint8Array): ElementPapier[][] {
  const papiers: ElementPapier[][] = [];
  // This first list is not in `papiers`: what comes before the first initialisation is read but
  // not returned.
  let papier: ElementPapier[] = [];
  let style = STYLE;
  let table: TableCaracteres = "ascii";
  let texte = "";
  let donneesQr = "";
  let i = 0;
  // Past the end it gives 0, so a command cut short still decodes instead of failing, and the main
  // loop then stops.
  const lire = () => octets[i++] ?? 0;

  const commencer = () => {
    papier = [];
    papiers.push(papier);
    style = STYLE;
  };
  const commandeEsc = () => {
    const commande = lire();
    // Initialisation has no argument, so it returns before `n` is read; otherwise the next byte of
    // the ticket would be swallowed.
    if (commande === 64) return commencer();
    const n = lire();
    if (commande === 116)
      table = IDS_TABLES_CARACTERES.find((id) => NUMEROS_TABLES_CARACTERES[id] === n) ?? "ascii";
    else if (commande === 69) style = { ...style, gras: n === 1 };
    else if (commande === 97) style = { ...style, centre: n === 1 };
    else if (commande === 77) style = { ...style, petit: n === 1 };
    else papier.push({ t: "commande", octets: [ESC, commande, n] });
  };
  const commandeQr = () => {
    // `i` is read last, once both length bytes are consumed, so `fin` counts from the byte after
    // them. With length 5 and `i` at 10, `fin` is 15.
    const fin = lire() + 256 * lire() + i;
    const [, fonction] = [lire(), lire()];
    // `i + 1` skips one more parameter byte before the data. In the example above, `i` is now 12
    // and the data is bytes 13 and 14.
    if (fonction === 80) donneesQr = String.fromCharCode(...octets.slice(i + 1, fin));
    if (fonction === 81) papier.push({ t: "qr", donnees: donneesQr });
    // Jumps over whatever was not read, so functions other than 80 and 81 are passed over without
    // a trace on the paper.
    i = fin;
  };
  const commandeGs = () => {
    const commande = lire();
    const n = lire();
    // The high four bits hold the width and the low four the height, each less one: 17 gives 2 and
    // 2, 0 gives the usual size.
    if (commande === 33) style = { ...style, largeur: (n >> 4) + 1, hauteur: (n & 15) + 1 };
    else if (commande === 86 && n === 66) {
      lire();
      papier.push({ t: "coupe" });
    } else if (commande === 40 && n === 107) commandeQr();
    else if (commande === 118 && n === 48) {
      lire();
      const rangee = lire() + 256 * lire();
      // As for the QR code, `i` is read after the size bytes. With 48 bytes to a row and 100 rows,
      // the image takes the next 4800 bytes and is 384 dots wide.
      const fin = rangee * (lire() + 256 * lire()) + i;
      papier.push({ t: "image", centre: style.centre, largeur: 8 * rangee, octets: octets.slice(i, fin) });
      i = fin;
    } else papier.push({ t: "commande", octets: [GS, commande, n] });
  };

  while (i < octets.length) {
    const octet = lire();
    if (octet === ESC) commandeEsc();
    else if (octet === GS) commandeGs();
    else if (octet === 10) {
      // The line takes the style in force at its line feed, not at its first character.
      papier.push({ t: "ligne", texte, ...style });
      texte = "";
    } else if (octet < 32 || octet === 127) papier.push({ t: "commande", octets: [octet] });
    else texte += octet < 128 ? String.fromCharCode(octet) : (caracteres(table).get(octet) ?? "\ufffd");
  }
  return papiers;
}

/** The text alone, one line of paper after the other. */
export const textePapier = (papier: readonly ElementPapier[]): string =>
  papier.flatMap((element) => (element.t === "ligne" ? element.texte : [])).join("\n");
