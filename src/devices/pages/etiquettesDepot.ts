/*
 * Makes the labels stuck on what a customer leaves at the workshop, and prints them. An order
 * first becomes a list of plain labels, one for each article, numbered among themselves; these are
 * then drawn as HTML and laid out for a sheet or a roll by the helpers shared with the other
 * labels. The same format must be given to the style and to the drawing, since both depend on it.
 */
import type { Travail } from "@/core/data/documents/atelier";
import { traduire } from "@/core/i18n/traduire";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { codeBarreTravail } from "@/domain/catalogue/codesBarres";
import { ligneExpress, nomAvecQualite } from "@/domain/workshop/travaux";
import {
  dessinCode,
  disposer,
  type FormatEtiquettes,
  memoriserFormatEtiquettes,
  rouleauDe,
  styleCadre,
} from "./etiquettes";

/** Stuck on one of the things that a customer leaves at the workshop. */
export interface EtiquetteDepot {
  numero: string;
  /** "2/3". */
  rang: string;
  client: string;
  article: string;
  /** Day, already written. */
  promis?: string;
  /**
   * The same on each label of an order, as it is made from the order's number.
   */
  code?: string;
}

interface Depot extends Pick<Travail, "lignes" | "objet"> {
  numero: string;
  client: string;
  promis?: string;
}

/**
 * The limit holds for one line, not for the order: two lines of 80 give 100 labels.
 */
const COPIES_MAX = 50;

/** One label for each thing left; one for the whole order when it has no line. */
export function etiquettesDepot({ numero, client, lignes, objet, promis }: Depot): EtiquetteDepot[] {
  // Express lines get no label. Quantities are rounded, then kept between 1 and 50: 2.4 gives 2
  // labels, 0.3 gives 1, and 80 gives 50.
  const articles = lignes
    .filter((ligne) => !ligneExpress(ligne))
    .flatMap((ligne) =>
      Array<string>(Math.min(COPIES_MAX, Math.max(1, Math.round(ligne.qte)))).fill(nomAvecQualite(ligne)),
    );
  // Also reached when the order has nothing but express lines: its single label bears the objet
  // and the rank 1/1.
  if (!articles.length) articles.push(objet);
  const code = codeBarreTravail(numero);
  // Ranks run over the whole order, after the limit on copies: lines of 2 and 1 give 1/3, 2/3 and
  // 3/3.
  return articles.map((article, i) => ({
    numero,
    rang: `${i + 1}/${articles.length}`,
    client,
    article,
    promis,
    code,
  }));
}

/**
 * Sizes are in points. Each text keeps to one line and ends in an ellipsis, so a long name can't
 * push the barcode off the label.
 */
const styleTextes = (numero: number, rang: number, texte: number) => `
.haut { display: flex; justify-content: space-between; align-items: baseline; line-height: 1.1; }
.numero { font-size: ${numero}pt; font-weight: 800; }
.rang { font-size: ${rang}pt; font-weight: 700; }
.client, .article, .promis { font-size: ${texte}pt; line-height: 1.3; white-space: nowrap; overflow: hidden; text-overflow: ellipsis; }
.client { font-weight: 700; }
`;

export const styleEtiquettesDepot = (format: FormatEtiquettes): string =>
  styleCadre(format, "1.2mm 2mm") + (rouleauDe(format) ? styleTextes(12, 9, 7) : styleTextes(15, 10, 8));

/**
 * In millimetres. A sheet's label has 27.6 inside its padding and border; its four lines of text
 * take about 16.8 and the bars 9, which leaves little to spare.
 */
const HAUTEURS_CODE = { planche: 9, rouleau: 8 };

export function htmlEtiquettesDepot(etiquettes: readonly EtiquetteDepot[], format: FormatEtiquettes): string {
  const hauteur = rouleauDe(format) ? HAUTEURS_CODE.rouleau : HAUTEURS_CODE.planche;
  const bloc = (classe: string, texte: string) => `<div class="${classe}">${h(texte)}</div>`;
  const dessins = etiquettes.map(({ numero, rang, client, article, promis, code }) => {
    // Without a code, or with one that can't be drawn, the label is printed without bars.
    const barres = code && dessinCode(code, format, hauteur);
    return [
      `<div class="etiquette"><div class="haut">${bloc("numero", numero)}${bloc("rang", rang)}</div>`,
      bloc("client", client),
      bloc("article", article),
      promis ? bloc("promis", traduire("Prêt le {date}", { date: promis })) : "",
      barres ? `<div class="code">${barres}</div>` : "",
      "</div>",
    ].join("");
  });
  return disposer(dessins, format);
}

/**
 * The title takes its number from the first label, so the list should come from a single order. An
 * empty list leaves the number blank.
 */
export function imprimerEtiquettesDepot(
  etiquettes: readonly EtiquetteDepot[],
  format: FormatEtiquettes,
): void {
  memoriserFormatEtiquettes(format);
  imprimerPageHtml(
    traduire("Étiquettes du dépôt {numero}", { numero: etiquettes[0]?.numero ?? "" }),
    styleEtiquettesDepot(format),
    htmlEtiquettesDepot(etiquettes, format),
  );
}
