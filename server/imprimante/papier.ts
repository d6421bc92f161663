/** Draws tickets as the paper would show them. */

import { echapperHtmlImpression, qrEnSvg } from "@/devices/tickets/ticketEnHtml";
import type { ElementPapier } from "./decoderEscPos";

/** Dots of a character of the paper. */
const POINTS_CARACTERE = 12;

/**
 * Draws each black dot as a square of one unit in a single path; white dots add nothing.
 */
function dessinerImage({ centre, largeur, octets }: ElementPapier & { t: "image" }): string {
  const points = [...octets].flatMap((octet, rang) =>
    [...Array(8).keys()].flatMap((bit) => {
      // Dots are numbered along the rows, the highest bit of a byte being the leftmost. At a width
      // of 384, bit 3 of byte 50 is dot 403, drawn at x 19, y 1.
      const point = 8 * rang + bit;
      return octet & (128 >> bit) ? `M${point % largeur} ${Math.floor(point / largeur)}h1v1h-1z` : [];
    }),
  );
  // Rows are whole bytes, so the division is exact: 4800 bytes at a width of 384 give 100 rows.
  const hauteur = (8 * octets.length) / largeur;
  // The width is given in characters, to keep the image in proportion to the text around it: 384
  // dots take 32 characters. The height follows from the `viewBox`.
  return `<svg viewBox="0 0 ${largeur} ${hauteur}" style="display:block;width:${largeur / POINTS_CARACTERE}ch${centre ? ";margin:auto" : ""}"><path d="${points.join("")}"/></svg>`;
}

/**
 * The other kinds return first, so that what remains is a line of text, the one kind that has a
 * full style.
 */
function dessiner(element: ElementPapier): string {
  if (element.t === "coupe") return "<hr>";
  if (element.t === "qr") return `<div class="qr">${qrEnSvg(element.donnees)}</div>`;
  if (element.t === "image") return dessinerImage(element);
  if (element.t === "commande") return `<p class="commande">${element.octets.join(" ")}</p>`;
  const { texte, gras, centre, petit, largeur, hauteur } = element;
  // Settings that are off leave `false`, which the filter removes. The line height grows with the
  // character height, since a CSS transform takes no room in the layout: at height 2 it is 2.6.
  const style = [
    gras && "font-weight:700",
    centre && "text-align:center",
    petit && "font-size:75%",
    `line-height:${1.3 * hauteur}`,
  ].filter(Boolean);
  // A transform has no effect on a plain inline element, hence `inline-block`.
  const agrandi =
    largeur > 1 || hauteur > 1 ? ` style="display:inline-block;transform:scale(${largeur},${hauteur})"` : "";
  // The text is escaped because it comes from whatever the printer was sent. An empty line gets a
  // non-breaking space, or it would collapse and the paper would lose its blank line.
  return `<div style="${style.join(";")}"><span${agrandi}>${echapperHtmlImpression(texte) || "&nbsp;"}</span></div>`;
}

/**
 * `white-space: pre` with a monospace font keeps the columns that tickets align with spaces.
 */
const STYLE = `
body { margin: 0; padding: 24px; background: #d9d5cc; font: 14px system-ui; }
header { display: flex; gap: 16px; align-items: center; margin-bottom: 24px; }
button { min-height: 40px; padding: 0 16px; border: 0; border-radius: 8px; background: #1f2937; color: #fff; font: inherit; cursor: pointer; }
main { display: flex; flex-wrap: wrap; gap: 24px; align-items: flex-start; }
article { padding: 20px 16px; background: #fff; box-shadow: 0 1px 6px #0003; font: 13px/1.3 monospace; white-space: pre; }
hr { margin: 12px -16px 0; border: 0; border-top: 2px dashed #999; }
.qr { width: 140px; margin: auto; }
.commande { color: #b91c1c; }
`;

/** Sets this browser up to print here, and draws what comes. */
const SCRIPT = `
document.querySelector("button").onclick = () => {
  localStorage.setItem("mavek_essai_imprimante", "1");
  const materiel = JSON.parse(localStorage.getItem("mavek_materiel") ?? "{}");
  const essai = { id: "essai", nom: "Paper page", type: "usb", adresse: "0:0:essai", tickets: true, postes: ["bar", "cuisine"] };
  localStorage.setItem("mavek_materiel", JSON.stringify({ ...materiel, imprimantes: [essai] }));
  location.href = "/";
};
setInterval(async () => {
  const page = new DOMParser().parseFromString(await (await fetch(location.href)).text(), "text/html");
  const neuf = page.querySelector("main").innerHTML;
  if (neuf !== document.querySelector("main").innerHTML) document.querySelector("main").innerHTML = neuf;
}, 1000);
`;

/** Latest ticket first. */
export const pagePapiers = (papiers: readonly (readonly ElementPapier[])[]): string => `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><title>Printed tickets</title><style>${STYLE}</style></head>
<body><header><button type="button">Print this browser's tickets here</button><span>What the printer receives, drawn as paper. Red: a command that no ticket has a reason to send.</span></header>
<main>${[...papiers]
  .reverse()
  .map((papier) => `<article>${papier.map(dessiner).join("")}</article>`)
  .join("")}</main><script>${SCRIPT}</script></body></html>`;
