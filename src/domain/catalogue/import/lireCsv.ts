import { DEVISES } from "@/core/settings/devises";
import { enMots } from "@/core/settings/textes";

/** A spreadsheet saved as text. Rows without any text are left out. */
export interface TableauCsv {
  separateur: string;
  lignes: readonly (readonly string[])[];
}

/** Spreadsheets save in UTF-8, in UTF-16 with its mark, or, on Windows, in the system's own characters. */
export function decoderTexte(octets: ArrayBuffer): string {
  const [premier, second] = new Uint8Array(octets);
  if (premier === 0xff && second === 0xfe) return new TextDecoder("utf-16le").decode(octets);
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(octets);
  } catch {
    return new TextDecoder("windows-1252").decode(octets);
  }
}

function separateurDe(texte: string): string {
  const entete = texte.split("\n", 1)[0] ?? "";
  const compter = (signe: string) => entete.split(signe).length - 1;
  if (compter(";") && compter(";") >= compter(",")) return ";";
  return compter("\t") && !compter(",") ? "\t" : ",";
}

export function lireCsv(contenu: string): TableauCsv {
  const texte = contenu.replace(/^\ufeff/, "");
  const separateur = separateurDe(texte);
  const lignes: string[][] = [];
  let ligne: string[] = [];
  let cellule = "";
  let entreGuillemets = false;

  const finirLigne = () => {
    ligne.push(cellule.trim());
    if (ligne.some(Boolean)) lignes.push(ligne);
    ligne = [];
    cellule = "";
  };

  for (let i = 0; i < texte.length; i++) {
    const signe = texte[i];
    if (entreGuillemets) {
      if (signe !== '"') cellule += signe;
      else if (texte[i + 1] === '"') cellule += texte[i++];
      else entreGuillemets = false;
    } else if (signe === '"' && !cellule.trim()) {
      // Anywhere else it is a sign like others: a TV of 32".
      entreGuillemets = true;
    } else if (signe === separateur) {
      ligne.push(cellule.trim());
      cellule = "";
    } else if (signe === "\n" || signe === "\r") {
      // The second half of a line end makes an empty row, which doesn't count.
      finirLigne();
    } else cellule += signe;
  }
  finirLigne();
  return { separateur, lignes };
}

/**
 * A number as people type it in a spreadsheet, with its currency and its thousands apart; null for an empty text, NaN for
 * one that is no number, or has more digits than any field takes: that is a barcode or a phone in the wrong column.
 * `decimales` are the currency's; `virguleDecimale`: the file itself tells that a comma is no thousands separator.
 */
export function lireMontant(texte: string, decimales = 0, virguleDecimale = false): number | null {
  let nombre = texte.replace(/\s/g, "").replace(/FCFA|XAF|XOF|F$/gi, "");
  if (!texte.trim()) return null;
  if (!/^-?[.,]\d/.test(nombre)) nombre = nombre.replace(/^[^\d-]+(?=.*\d)/, "");
  nombre = nombre.replace(/(\d)\D+$/, "$1");

  const decimal =
    (decimales === 3 && /^\d{1,3}[.,]\d{3}$/.test(nombre)) || (virguleDecimale && /^-?\d+,\d+$/.test(nombre));
  if (!decimal && /^-?(?!0)\d{1,3}(,\d{3})+(\.\d+)?$/.test(nombre)) nombre = nombre.replaceAll(",", "");
  else if (!decimal && /^-?(?!0)\d{1,3}(\.\d{3})+(,\d+)?$/.test(nombre)) nombre = nombre.replaceAll(".", "");
  nombre = nombre.replace(",", ".");
  return /^-?(\d{1,10}(\.\d+)?|\.\d+)$/.test(nombre) ? Number(nombre) : Number.NaN;
}

/** What a line has in common with another one of the file, by its number, or with what is recorded, by its name. */
export interface Repetition {
  champ: "nom" | "telephone";
  chez: number | string;
}

/** Keeps the first of each text, for the lines after it. */
export class Repetitions {
  private readonly premiers: Map<string, number | string>;

  constructor(
    private readonly champ: Repetition["champ"],
    connus: Iterable<readonly [string, string]> = [],
  ) {
    this.premiers = new Map(connus);
  }

  chercher(texte: string, ligne: number): Repetition[] {
    const chez = texte && this.premiers.get(texte);
    if (chez) return [{ champ: this.champ, chez }];
    this.premiers.set(texte, ligne);
    return [];
  }
}

export interface ChampImport<Cle extends string = string> {
  cle: Cle;
  /** Headings that name it, as `enMots` writes them. */
  noms: readonly string[];
  requis?: boolean;
}

export type Colonnes<Cle extends string> = ReadonlyMap<Cle, number>;

const MONNAIES = ["f cfa", "fcfa", "cfa", ...DEVISES.flatMap(({ code, symbole }) => [code, symbole])]
  .map(enMots)
  .filter(Boolean);
const EN_MONNAIE = new RegExp(` (?:${MONNAIES.join("|")})$`);

/** The column that feeds each field: the leftmost whose heading names it, with or without its currency. */
export function associerColonnes<Cle extends string>(
  entete: readonly string[],
  champs: readonly ChampImport<Cle>[],
): Colonnes<Cle> {
  const colonnes = new Map<Cle, number>();
  entete.forEach((titre, rang) => {
    const nom = enMots(titre).replace(EN_MONNAIE, "");
    const champ = champs.find(({ cle, noms }) => !colonnes.has(cle) && noms.includes(nom));
    if (champ) colonnes.set(champ.cle, rang);
  });
  return colonnes;
}

/** What the checks of a line work with, whatever the file holds. */
export interface LectureImport<Cle extends string> {
  colonnes: Colonnes<Cle>;
  /** Required fields without a column: nothing can be imported. */
  manquantes: Cle[];
  /** Headings that no field takes, or that another column comes before. */
  ignorees: readonly string[];
  /** Number of each line in the file, from 2, and its texts by field. */
  lignes: readonly { ligne: number; texte: (cle: Cle) => string }[];
}

export function lireChamps<Cle extends string>(
  { lignes: [entete = [], ...lignes] }: TableauCsv,
  champs: readonly ChampImport<Cle>[],
): LectureImport<Cle> {
  const colonnes = associerColonnes(entete, champs);
  const manquantes = champs.flatMap(({ cle, requis }) => (requis && !colonnes.has(cle) ? cle : []));
  const lues = new Set(colonnes.values());
  return {
    colonnes,
    manquantes,
    ignorees: entete.filter((titre, rang) => titre && !lues.has(rang)),
    lignes: manquantes.length
      ? []
      : lignes.map((cellules, rang) => ({
          ligne: rang + 2,
          texte: (cle) => cellules[colonnes.get(cle) ?? -1] ?? "",
        })),
  };
}

/** The same file with other texts in one of its lines. */
export function corrigerLigne<Cle extends string>(
  tableau: TableauCsv,
  ligne: number,
  colonnes: Colonnes<Cle>,
  textes: Readonly<Partial<Record<Cle, string>>>,
): TableauCsv {
  const lignes = tableau.lignes.map((cellules, rang) => {
    if (rang !== ligne - 1) return cellules;
    const corrigees = Array.from(cellules);
    for (const [cle, colonne] of colonnes) {
      const texte = textes[cle];
      if (texte === undefined) continue;
      while (corrigees.length <= colonne) corrigees.push("");
      corrigees[colonne] = texte.trim();
    }
    return corrigees;
  });
  return { ...tableau, lignes };
}
