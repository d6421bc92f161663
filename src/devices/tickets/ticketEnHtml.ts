/*
 * Turns the list of ticket blocks into the HTML body of a receipt page, and holds the stylesheet
 * that its class names refer to. ticketEnHtml walks the blocks once, in order: rows go through
 * rangeeTable into the open table, while any other block closes that table and is rendered by
 * element. Texts are escaped as they enter the markup, so blocks must carry plain text. A QR code
 * is drawn as inline SVG and needs no image file.
 */
import { sansCoupure } from "@/core/settings/formats";
import type { BlocTicket } from "./blocTicket";
import { symboleQr } from "./symboleQr";

/**
 * One pass over the text, so the ampersand of an entity just written is not escaped again. A
 * second call on the result would do so and turn &lt; into &amp;lt;.
 */
const ENTITES: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;" };

/** For every text put into a printed page. Attributes stand between double quotes. */
export const echapperHtmlImpression = (texte: string): string =>
  texte.replace(/[&<>"]/g, (caractere) => ENTITES[caractere] ?? caractere);

/** A picture that may stand in a page as it is. */
export const imageDataValide = (adresse: string | undefined): adresse is string =>
  /^data:image\/(?:png|jpeg|webp);base64,[A-Za-z0-9+/=]+$/.test(adresse ?? "");

/** Modules of white around the symbol, without which readers miss it. */
const MARGE_QR = 2;

/**
 * Gives an empty string when symboleQr has no symbol for the text; element then still prints the
 * legend, if there is one.
 */
export function qrEnSvg(texte: string): string {
  const symbole = symboleQr(texte);
  if (!symbole) return "";
  const { data, size } = symbole;
  // Each dark module becomes a closed unit square in one shared path: x = 3, y = 5 gives "M3
  // 5h1v1h-1z". Light modules add nothing, as the white rectangle lies beneath.
  const modules = data.flatMap((rangee, y) =>
    rangee.map((sombre, x) => (sombre ? `M${x} ${y}h1v1h-1z` : "")),
  );
  // The margin counts on both sides: a symbol of 21 modules gives 25, and the view box runs from
  // -2 to 23 while the modules keep their coordinates from 0 to 20.
  const cote = size + 2 * MARGE_QR;
  const cadre = `x="-${MARGE_QR}" y="-${MARGE_QR}" width="${cote}" height="${cote}"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-${MARGE_QR} -${MARGE_QR} ${cote} ${cote}" shape-rendering="crispEdges"><rect ${cadre} fill="#fff"/><path d="${modules.join("")}" fill="#000"/></svg>`;
}

const h = echapperHtmlImpression;
/** No amount breaks over two lines, no sign begins one. */
const phrase = (texte: string) => h(sansCoupure(texte));
/**
 * The content goes in as markup, so callers escape it first. An empty one leaves an empty div,
 * which the stylesheet keeps as a blank line through div:empty.
 */
const bloc = (classe: string, contenu: string) =>
  classe ? `<div class="${classe}">${contenu}</div>` : `<div>${contenu}</div>`;
const rangee = (libelle: string, valeur: string, gras?: boolean) =>
  `<tr${gras ? ' class="g"' : ""}><td>${h(libelle)}</td><td class="r">${h(valeur)}</td></tr>`;

/** Rows that follow one another share a table. */
function rangeeTable(b: BlocTicket): { classe: string; html: string } | undefined {
  if (b.t === "ligne") return { classe: "", html: rangee(b.gauche, b.droite, b.gras) };
  if (b.t !== "article") return undefined;
  const details = (b.details ?? []).map((detail) => `<span class="d">${h(detail)}</span>`).join("");
  return {
    classe: "articles",
    html: `<tr><td class="q">${h(b.qte ?? "")}</td><td>${h(b.nom)}${details}</td><td class="r">${h(b.montant)}</td></tr>`,
  };
}

function element(b: BlocTicket): string {
  switch (b.t) {
    case "titre":
      return `<h1>${h(b.texte)}</h1>`;
    case "centre":
      return bloc(b.gras ? "c g" : "c", phrase(b.texte));
    case "texte":
      // The indent is added outside phrase, which would escape the ampersands of its entities.
      return bloc(b.gras ? "g" : "", `${b.retrait ? "&nbsp;&nbsp;" : ""}${phrase(b.texte)}`);
    case "logo":
      // Goes in without h: the accepted pattern has none of the characters that h replaces. Any
      // other address leaves the logo out.
      return imageDataValide(b.src) ? `<img class="logo" src="${b.src}" alt="">` : "";
    case "document":
      return bloc("doc", `<b>${h(b.titre)}</b>${b.numero ? `<span>${h(b.numero)}</span>` : ""}`);
    case "infos":
      return `<table class="infos">${b.lignes.map(([libelle, valeur]) => rangee(libelle, valeur)).join("")}</table>`;
    case "total":
      return bloc("total", `<span>${h(b.gauche)}</span><span>${h(b.droite)}</span>`);
    case "petit":
      return bloc("p", phrase(b.texte));
    case "message":
      return bloc("message", phrase(b.texte));
    case "qr":
      return bloc("qr", qrEnSvg(b.donnees) + (b.legende ? bloc("legende", h(b.legende)) : ""));
    default:
      // A block kind without a case above comes out as a rule. "ligne" and "article" do not get
      // here from ticketEnHtml, which has already put them in a table.
      return "<hr>";
  }
}

/** Body of a page for 80 mm paper, to print or show with `STYLE_TICKET_80MM`. */
export function ticketEnHtml(blocs: readonly BlocTicket[]): string {
  const elements: string[] = [];
  let table: { classe: string; rangees: string[] } | undefined;
  const fermerTable = () => {
    if (!table) return;
    const classe = table.classe && ` class="${table.classe}"`;
    elements.push(`<table${classe}>${table.rangees.join("")}</table>`);
    table = undefined;
  };
  for (const b of blocs) {
    const suite = rangeeTable(b);
    // A block that is not a row has an undefined class, which differs even from the empty class of
    // plain rows, so it closes the table too. This must come before the push below, or the block
    // would land above the rows that precede it.
    if (table && table.classe !== suite?.classe) fermerTable();
    if (suite) {
      table ??= { classe: suite.classe, rangees: [] };
      table.rangees.push(suite.html);
    } else elements.push(element(b));
  }
  // Without this last call, rows at the end of the ticket would be lost.
  fermerTable();
  return elements.filter(Boolean).join("\n");
}

/**
 * The body is 72 mm wide, the 80 mm of paper less two side margins of 4 mm. The legend's negative
 * margins let it spread to 66 mm around a symbol of 26 mm.
 */
export const STYLE_TICKET_80MM = `
@page { size: 80mm auto; margin: 3mm 4mm; }
body { width: 72mm; margin: 0; color: #000; font: 11.5px/1.4 Inter, "Segoe UI", "Helvetica Neue", Arial, sans-serif; overflow-wrap: anywhere; -webkit-print-color-adjust: exact; print-color-adjust: exact; }
h1 { margin: 0; font-size: 16px; font-weight: 800; letter-spacing: .02em; text-align: center; text-transform: uppercase; }
.logo { display: block; max-width: 46mm; max-height: 20mm; margin: 0 auto 2mm; object-fit: contain; filter: grayscale(1) contrast(1.2); }
.c, .p, .message, .qr, .legende { text-align: center; }
.p { color: #333; font-size: 9.5px; }
.g { font-weight: 700; }
div:empty { height: 1.4em; }
.doc { margin: 2mm 0; padding: 1mm 0; border-top: 1.5px solid #000; border-bottom: 1.5px solid #000; text-align: center; }
.doc b { display: block; font-size: 12.5px; letter-spacing: .14em; }
.doc span { font-size: 10px; letter-spacing: .04em; }
table { width: 100%; border-collapse: collapse; font: inherit; }
td { padding: 0; vertical-align: top; white-space: pre-wrap; }
.infos td:first-child { color: #333; white-space: nowrap; }
.articles td { padding: 1mm 0; }
.articles tr + tr td { border-top: 1px dotted #bbb; }
.articles .q { width: 7mm; padding-right: 1mm; font-weight: 700; white-space: nowrap; }
.d { display: block; color: #333; font-size: 9.5px; }
td.r { padding-left: 8px; text-align: right; white-space: nowrap; }
/* Names of clients and packages: one that stays on its line would leave the paper. */
.infos td { font-size: 10.5px; }
.infos td.r { white-space: pre-wrap; }
hr { margin: 2mm 0; border: 0; border-top: 1px dashed #000; }
/* On whole sheets it would begin another one, alone. */
hr:last-child { display: none; }
.total { display: flex; justify-content: space-between; align-items: baseline; gap: 8px; margin-top: 2mm; padding-top: 1mm; border-top: 1.5px solid #000; font-weight: 800; }
.total span:first-child { font-size: 12px; letter-spacing: .06em; }
.total span:last-child { font-size: 19px; white-space: nowrap; }
.message { margin: 2mm 0; font-size: 13px; font-style: italic; font-weight: 700; }
.qr { width: 26mm; margin: 2mm auto; }
.qr svg { display: block; width: 100%; }
.legende { margin: 0 -20mm; font-size: 9.5px; }
`;
