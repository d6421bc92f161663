/*
 * Makes price labels from products and prints them on a sheet or a roll. A product is first
 * reduced to what its label shows, then drawn in one of two layouts: on a sheet the price stands
 * beside the barcode, on a roll above it. The styles follow the same split, so the style and the
 * HTML must be asked for in the same format. Sizes and places on the paper come from the helpers
 * shared with the other labels.
 */
import type { Mesure, Modele, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { libelleParUnite, uniteMesure } from "@/domain/catalogue/mesures";
import {
  dessinCode,
  disposer,
  type FormatEtiquettes,
  memoriserFormatEtiquettes,
  rouleauDe,
  styleCadre,
} from "./etiquettes";

export interface EtiquettePrix {
  nom: string;
  /** Size and colour of a piece of clothing. */
  detail?: string;
  prix: number;
  /**
   * Writes the unit after the price; mesure is read only in this case.
   */
  parPoids?: boolean;
  mesure?: Mesure;
  /**
   * Drawn as bars when it is an EAN-13, written in characters when it isn't.
   */
  codeBarre?: string;
}

export function etiquetteProduit(
  { nom, prix, parPoids, mesure, codeBarre, variante }: Produit,
  modeles: readonly Modele[],
): EtiquettePrix {
  // A variant takes the name of its model. When that model isn't in the list, the product's own
  // name is used and no size or colour is shown.
  const modele = variante && indexerParId(modeles).get(variante.modeleId);
  const detail = modele ? joindre(variante.taille, variante.couleur) : "";
  // An empty detail becomes undefined, as for a product without variant.
  return { nom: modele?.nom ?? nom, detail: detail || undefined, prix, parPoids, mesure, codeBarre };
}

/** Two lines; one before a size and a colour, which no name may push off the label. */
const styleNom = `
.nom { overflow-wrap: anywhere; display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2; overflow: hidden; font-weight: 600; line-height: 1.25; }
.nom.court { -webkit-line-clamp: 1; }
`;

/**
 * The price has no size here: it depends on the length of the amount and is set on each label.
 */
const stylePlanche = `
.nom { font-size: 10pt; }
.bas { display: flex; justify-content: space-between; align-items: flex-end; gap: 2mm; }
.prix { font-weight: 800; line-height: 1.1; white-space: nowrap; }
.unite { display: block; font-size: 9pt; font-weight: 600; }
.code { font-size: 8pt; }
`;

/**
 * The price is smaller on the 40 mm roll. The detail and the price share a line, and the price
 * goes under the detail when both don't fit.
 */
const styleRouleau = (largeur: number) => `
.nom { font-size: 7.5pt; }
.haut { display: flex; flex-wrap: wrap; justify-content: space-between; align-items: baseline; gap: 0 1.5mm; line-height: 1.1; }
.detail { overflow: hidden; text-overflow: ellipsis; font-size: 10pt; font-weight: 800; white-space: nowrap; }
.prix { font-size: ${largeur >= 50 ? 13 : 11}pt; font-weight: 800; white-space: nowrap; }
.unite { font-size: 7pt; font-weight: 600; }
.code { font-size: 7pt; }
`;

export function styleEtiquettesPrix(format: FormatEtiquettes): string {
  const rouleau = rouleauDe(format);
  return (
    styleCadre(format, "1.5mm 2mm") + styleNom + (rouleau ? styleRouleau(rouleau.largeur) : stylePlanche)
  );
}

/** Points, so that a price in millions still stands beside the barcode of a sheet's label. */
const taillePrix = (montant: string): number => Math.min(16, Math.floor(125 / montant.length));

/**
 * In millimetres; taller on a sheet, where the bars stand beside the price and not under it.
 */
const HAUTEURS_CODE = { planche: 17, rouleau: 11 };

/** Copies of one label are the same object: each is drawn once. */
export function htmlEtiquettesPrix(etiquettes: readonly EtiquettePrix[], format: FormatEtiquettes): string {
  const rouleau = rouleauDe(format);
  // What remains in vendu is parPoids and mesure, which serve to name the unit.
  const dessiner = ({ nom, detail, prix, codeBarre, ...vendu }: EtiquettePrix) => {
    const unite = vendu.parPoids
      ? ` <span class="unite">${h(libelleParUnite(uniteMesure(vendu)))}</span>`
      : "";
    const texte = formaterMontant(prix);
    // On a sheet, the bars and the gap leave about 24.6 mm of the 56.6 inside the label. An amount
    // of 7 characters gets 16 points, the most allowed; one of 12 gets 10, from 125 / 12 rounded
    // down.
    const taille = rouleau ? "" : ` style="font-size: ${taillePrix(texte)}pt"`;
    const montant = `<div class="prix"${taille}>${h(texte)}${unite}</div>`;
    const hauteur = rouleau ? HAUTEURS_CODE.rouleau : HAUTEURS_CODE.planche;
    const barres = codeBarre
      ? (dessinCode(codeBarre, format, hauteur) ?? `<span>${h(codeBarre)}</span>`)
      : "";
    // Kept even when empty: on a roll, the free height is shared between the blocks, and without
    // this last one the price would drop to the bottom edge.
    const code = `<div class="code">${barres}</div>`;
    if (rouleau) {
      const variante = detail ? `<div class="detail">${h(detail)}</div>` : "";
      return `<div class="etiquette"><div class="nom">${h(nom)}</div><div class="haut">${variante}${montant}</div>${code}</div>`;
    }
    // The outer div makes one block of the name and the detail; as two, they would be spread apart
    // over the height of the label.
    const titre = detail
      ? `<div><div class="nom court">${h(nom)}</div><div class="nom court"><b>${h(detail)}</b></div></div>`
      : `<div class="nom">${h(nom)}</div>`;
    return `<div class="etiquette">${titre}<div class="bas">${montant}${code}</div></div>`;
  };
  // The map goes by object, not by content: two equal labels built apart are drawn twice. Thirty
  // copies of one object give one drawing placed thirty times, 24 on the first sheet and 6 on the
  // next.
  const dessins = new Map([...new Set(etiquettes)].map((etiquette) => [etiquette, dessiner(etiquette)]));
  return disposer(
    etiquettes.map((etiquette) => dessins.get(etiquette) ?? ""),
    format,
  );
}

/** The format is the one proposed next time. */
export function imprimerEtiquettesPrix(etiquettes: readonly EtiquettePrix[], format: FormatEtiquettes): void {
  memoriserFormatEtiquettes(format);
  imprimerPageHtml(
    traduire("Étiquettes de prix"),
    styleEtiquettesPrix(format),
    htmlEtiquettesPrix(etiquettes, format),
  );
}
