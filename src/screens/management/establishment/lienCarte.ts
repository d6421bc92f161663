/*
 * Builds the address of the public menu page and a sheet of QR codes that lead to it.
 * cartonsQrTables makes one card per table from the links of lienCarte, and imprimerQrTables hands
 * the markup with its style to the printing of pages. The code and the token are encoded for the
 * address, the texts are escaped for the markup.
 */
import { adresseApi } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { BASE_PAPIER } from "@/devices/pages/basePapier";
import { echapperHtmlImpression as h, qrEnSvg } from "@/devices/tickets/ticketEnHtml";
import { nomApresTable } from "@/domain/orders/libellesCommandes";

/** Where customers read the menu; a table's token tells the page where they sit. */
export const lienCarte = (code: string, jeton?: string): string =>
  `${adresseApi()}/menu.html?c=${encodeURIComponent(code)}${jeton ? `&t=${encodeURIComponent(jeton)}` : ""}`;

/**
 * The widths depend on each other: A4 less its margins leaves 190 mm, less two gaps of 6 mm makes
 * three columns of about 59 mm, and less the padding about 49 mm, enough for a code of 42 mm. A
 * fourth column would not hold it.
 */
const STYLE_QR_TABLES = `${BASE_PAPIER}
@page { size: A4; margin: 10mm; }
body { margin: 0; font-family: Inter, Arial, sans-serif; }
.grille { display: grid; grid-template-columns: repeat(3, minmax(0, 1fr)); gap: 6mm; }
.carton { break-inside: avoid; padding: 5mm; border: 1px dashed #999; border-radius: 4mm; text-align: center; overflow-wrap: anywhere; }
.nom { margin-bottom: 2mm; font-size: 12pt; font-weight: 700; }
svg { display: block; width: 42mm; height: 42mm; margin: 0 auto; }
.legende { margin-top: 1mm; color: #444; font-size: 9pt; }
.table { margin-top: 2mm; font-size: 14pt; font-weight: 700; }
`;

interface QrTables {
  etablissement: string;
  code: string;
  /** Guests order from their table: the tokens are the server's. */
  commandes: boolean;
  tables: readonly { nom: string; jeton: string }[];
}

/** One card to cut out and stand on each table; a single one for a place without tables. */
export function cartonsQrTables({ etablissement, code, commandes, tables }: QrTables): string {
  // Ordering changes the caption alone; the links carry the tables' tokens in both cases.
  const legende = commandes ? traduire("Scannez pour commander") : traduire("Scannez pour voir la carte");
  const carton = (lien: string, table?: string) =>
    `<div class="carton"><div class="nom">${h(etablissement)}</div>${qrEnSvg(lien)}<div class="legende">${h(legende)}</div>${table ? `<div class="table">${h(traduire("Table {table}", { table: nomApresTable(table) }))}</div>` : ""}</div>`;
  const cartons = tables.map(({ nom, jeton }) => carton(lienCarte(code, jeton), nom));
  // Without tables the single card has a link without a token and no table line.
  return `<div class="grille">${cartons.length ? cartons.join("") : carton(lienCarte(code))}</div>`;
}

export const imprimerQrTables = (qr: QrTables): void =>
  imprimerPageHtml(traduire("QR codes des tables"), STYLE_QR_TABLES, cartonsQrTables(qr));
