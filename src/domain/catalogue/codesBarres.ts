import type { Produit } from "@/core/data/documents/catalogue";
import { indexer } from "@/core/data/listes";

/** Barcodes of a product and of the units in which it is sold. */
export const codesDuProduit = ({ codeBarre, unitesVente = [] }: Pick<Produit, "codeBarre" | "unitesVente">) =>
  [codeBarre, ...unitesVente.map((unite) => unite.codeBarre)].flatMap((code) => code?.trim() || []);

/** Whether what is sold is one article alone, by the piece or by the pack: its code finds that article. */
export const vendArticleSeul = ({ composition = [], formule }: Produit): boolean =>
  composition.length === 1 && !formule;

/** The article that a product sells as it is, one piece of it. */
export const articleDuProduit = (produit: Produit): string | undefined => {
  const [seul] = vendArticleSeul(produit) ? (produit.composition ?? []) : [];
  return seul?.quantite === 1 ? seul.articleId : undefined;
};

const codePropre = ({ codeBarre }: Produit) => codeBarre?.trim() || undefined;
const aDesUnites = ({ unitesVente }: Produit) => !!unitesVente?.length || undefined;

/** Another product that a barcode already sells, by itself or by one of its units. */
export function autrePorteur(
  produits: readonly Produit[],
  code: string,
  produitId: string | undefined,
): Produit | undefined {
  const autre = ({ _id }: Produit) => _id !== produitId;
  return (
    indexer(produits, codePropre).get(code)?.find(autre) ??
    indexer(produits, aDesUnites)
      .get(true)
      ?.find((produit) => autre(produit) && codesDuProduit(produit).includes(code))
  );
}

/** Check digit of an EAN-13 code. Digits weigh 1, 3, 1, 3… from the first. */
export function cleEan13(chiffres: string): number {
  let somme = 0;
  for (let i = 0; i < chiffres.length; i++) somme += Number(chiffres[i]) * (i % 2 ? 3 : 1);
  return (10 - (somme % 10)) % 10;
}

export const ean13Valide = (code: string): boolean =>
  /^\d{13}$/.test(code) && Number(code[12]) === cleEan13(code.slice(0, 12));

/** Label printed by a scale: the code of the article, then its weight in thousandths or its price. */
export function lireCodePoids(code: string): { article: string; valeur: number } | undefined {
  if (!code.startsWith("2") || !ean13Valide(code)) return undefined;
  return { article: code.slice(0, 7), valeur: Number(code.slice(7, 12)) };
}

const PREFIXE_INTERNE = "29";
const NOMBRE_CODES_INTERNES = 10 ** 10;

export const estCodeInterne = (code: string): boolean =>
  code.startsWith(PREFIXE_INTERNE) && ean13Valide(code);

/** Code printed on the labels of a workshop order, from its number `OT-…` or `L-…`. */
export function codeBarreTravail(numero: string): string | undefined {
  const [, serie, rang = ""] = /^(OT|L)-(\d{1,9})$/.exec(numero) ?? [];
  if (!serie) return undefined;
  const chiffres = PREFIXE_INTERNE + (serie === "OT" ? "1" : "2") + rang.padStart(9, "0");
  return chiffres + cleEan13(chiffres);
}

/** Codes for articles without a manufacturer's own. They never begin like a weighed article already in use. */
export function genererCodesInternes(
  nombre: number,
  utilises: ReadonlySet<string>,
  maintenant = Date.now(),
): string[] {
  const codes: string[] = [];
  let suite = Math.abs(Math.floor(maintenant)) % NOMBRE_CODES_INTERNES;
  while (codes.length < nombre) {
    const chiffres = PREFIXE_INTERNE + String(suite).padStart(10, "0");
    const code = chiffres + cleEan13(chiffres);
    if (!utilises.has(code) && !utilises.has(code.slice(0, 7))) codes.push(code);
    suite = (suite + 1) % NOMBRE_CODES_INTERNES;
  }
  return codes;
}

/** Modules of the digits in code set L; R is their complement and G the mirror of R. */
const SET_L = [
  "0001101",
  "0011001",
  "0010011",
  "0111101",
  "0100011",
  "0110001",
  "0101111",
  "0111011",
  "0110111",
  "0001011",
];
/** Code sets of digits 2 to 7, by first digit. */
const PARITES = [
  "LLLLLL",
  "LLGLGG",
  "LLGGLG",
  "LLGGGL",
  "LGLLGG",
  "LGGLLG",
  "LGGGLL",
  "LGLGLG",
  "LGLGGL",
  "LGGLGL",
];
const GARDE = "101";
const GARDE_CENTRALE = "01010";

const modulesR = (chiffre: string) =>
  (SET_L[Number(chiffre)] ?? "").replace(/[01]/g, (module) => (module === "0" ? "1" : "0"));
const modulesG = (chiffre: string) => [...modulesR(chiffre)].reverse().join("");

/** The 95 modules of the code, "1" for a dark one. */
export function barresEan13(code: string): string | undefined {
  if (!ean13Valide(code)) return undefined;
  const parites = PARITES[Number(code[0])] ?? "";
  const gauche = [...code.slice(1, 7)].map((chiffre, i) =>
    parites[i] === "G" ? modulesG(chiffre) : SET_L[Number(chiffre)],
  );
  return [GARDE, ...gauche, GARDE_CENTRALE, ...[...code.slice(7)].map(modulesR), GARDE].join("");
}

const MARGE_MODULES = 9;
const estGarde = (module: number) => module < 3 || (module >= 45 && module < 50) || module >= 92;

/** Width of the drawing with its white margins, in modules. */
export const LARGEUR_EAN13 = 113;
const HAUTEUR_CHIFFRES = 9;

/** `hauteur` is that of the whole drawing, in modules: readers need the width, and do with less height. */
export function svgEan13(code: string, hauteur = 64): string | undefined {
  const barres = barresEan13(code);
  if (!barres) return undefined;
  const traits: string[] = [];
  for (let debut = 0; debut < barres.length; ) {
    let fin = debut + 1;
    if (barres[debut] === "1") {
      while (barres[fin] === "1" && estGarde(fin) === estGarde(debut)) fin++;
      const sienne = hauteur - HAUTEUR_CHIFFRES - (estGarde(debut) ? 0 : 5);
      traits.push(`M${MARGE_MODULES + debut} 0h${fin - debut}v${sienne}h${debut - fin}z`);
    }
    debut = fin;
  }
  const chiffres = [...code].map((chiffre, i) => {
    const x = i === 0 ? 4 : i < 7 ? 15.5 + 7 * (i - 1) : 62.5 + 7 * (i - 7);
    return `<text x="${x}" y="${hauteur - 2}" text-anchor="middle">${chiffre}</text>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${LARGEUR_EAN13} ${hauteur}" font-family="Arial, sans-serif" font-size="9"><path d="${traits.join("")}"/>${chiffres.join("")}</svg>`;
}
