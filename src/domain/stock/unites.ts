import type { Article } from "@/core/data/documents/catalogue";
import type { MotifPerte } from "@/core/data/documents/stock";
import { langueCourante, traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, formaterNombre, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import type { EtatStockArticle } from "./suiviArticle";

const UNITES = ["bouteille", "canette", "pièce", "portion", "sachet", "boîte", "kg", "litre", "casier"];

/** Units that a house may count in: portions are those of meals. */
export const unitesProposees = ({ modules }: { modules: readonly string[] }): readonly string[] =>
  UNITES.filter((unite) => unite !== "portion" || modules.includes("restauration"));

/** Singular and plural of the known units, for the languages other than French. */
const NOMS_UNITES: ReadonlyMap<string, readonly [string, string]> = new Map([
  ["bouteille", [traduire("bouteille"), traduire("bouteilles")]],
  ["canette", [traduire("canette"), traduire("canettes")]],
  ["pièce", [traduire("pièce"), traduire("pièces")]],
  ["portion", [traduire("portion"), traduire("portions")]],
  ["sachet", [traduire("sachet"), traduire("sachets")]],
  ["boîte", [traduire("boîte"), traduire("boîtes")]],
  ["litre", [traduire("litre"), traduire("litres")]],
  ["casier", [traduire("casier"), traduire("casiers")]],
  ["carton", [traduire("carton"), traduire("cartons")]],
]);

/** "kg", "m²", "ha", "btl": written the same for any number. */
const estAbreviation = (mot: string): boolean => mot.length < 3 || !/[aeiouyà-ü]/i.test(mot);

function pluriel(mot: string): string {
  if (estAbreviation(mot) || /[sxz]$/i.test(mot)) return mot;
  if (/(?<!pn)eu$|au$/i.test(mot)) return `${mot}x`;
  return /al$/i.test(mot) ? mot.replace(/l$/i, "ux") : `${mot}s`;
}

/** What a house calls a unit; "sac de 50 kg" agrees by its first word alone. */
const auPluriel = (unite: string): string => {
  const [nom = ""] = /^.+?(?= (?:de|d['’]|à|en|\d)|$)/i.exec(unite) ?? [];
  return nom.replace(/[^\s-]+/g, pluriel) + unite.slice(nom.length);
};

export function uniteAccordee(unite: string, n: number): string {
  const connue = unite.toLowerCase();
  const traduite = langueCourante() === "fr" ? undefined : NOMS_UNITES.get(connue);
  if (traduite) return traduite[Math.abs(n) === 1 ? 0 : 1];
  return Math.abs(n) < 2 ? unite : auPluriel(unite);
}

/** What a file calls a unit, in the language of its reader, as articles keep it. */
export function uniteLue(texte: string): string {
  const nom = texte.toLowerCase();
  return [...NOMS_UNITES].find(([, noms]) => noms.includes(nom))?.[0] ?? texte;
}

export const quantiteAvecUnite = (n: number, unite: string): string =>
  `${formaterNombre(n)} ${uniteAccordee(unite, n)}`;

/** How much there is of an article; nobody knows before its first count. */
export const quantiteEnStock = ({
  article,
  quantite,
  statut,
}: Pick<EtatStockArticle, "article" | "quantite" | "statut">): string =>
  statut === "aCompter" ? "—" : quantiteAvecUnite(quantite, article.unite);

/** The bare number once the article is gone. */
export const quantiteOuNombre = (n: number, article: Pick<Article, "unite"> | undefined): string =>
  article ? quantiteAvecUnite(n, article.unite) : formaterNombre(n);

type Conditionnement = Pick<NonNullable<Article["conditionnement"]>, "nom" | "quantite">;

/** Whole packs of so many units, and the units beside them. */
export function decomposerQuantite(
  quantite: number | undefined,
  taille: number,
): { lots?: number; unites?: number } {
  if (quantite === undefined || taille <= 1 || quantite < taille) return { unites: quantite };
  const lots = Math.floor((quantite + TOLERANCE_QUANTITE) / taille);
  return { lots, unites: arrondiQuantite(quantite - lots * taille) || undefined };
}

/** "2 casiers + 5"; null when the quantity doesn't fill one pack. */
export function enConditionnements(
  quantite: number,
  conditionnement?: Conditionnement | null,
): string | null {
  if (!conditionnement) return null;
  const { lots, unites } = decomposerQuantite(quantite, conditionnement.quantite);
  if (!lots) return null;
  const texte = `${lots} ${uniteAccordee(conditionnement.nom, lots)}`;
  return unites ? `${texte} + ${formaterNombre(unites)}` : texte;
}

/** "2 casiers (48 bouteilles)" when the quantity is a whole number of packs, else the quantity with its unit. */
export function texteQuantiteLot(
  quantite: number,
  article?: Pick<Article, "unite" | "conditionnement">,
): string {
  const texte = quantiteOuNombre(quantite, article);
  const entiers = lotsEntiers(quantite, article);
  return entiers ? `${entiers} ${uniteAccordee(article!.conditionnement!.nom, entiers)} (${texte})` : texte;
}

/** How many packs a quantity is, when it is nothing but packs; otherwise 0. */
export function lotsEntiers(quantite: number, article?: Pick<Article, "conditionnement">): number {
  const parLot = article?.conditionnement?.quantite ?? 0;
  if (!(parLot > 0)) return 0;
  const entiers = Math.round(quantite / parLot);
  return Math.abs(entiers * parLot - quantite) <= TOLERANCE_QUANTITE ? entiers : 0;
}

export const MOTIFS_PERTE: Readonly<Record<MotifPerte, string>> = {
  casse: traduire("Casse"),
  peremption: traduire("Produit périmé"),
  offert: traduire("Offert à un client"),
  personnel: traduire("Consommation du personnel"),
  vol: traduire("Vol ou disparition"),
  autre: traduire("Autre motif"),
};

/** The journal keeps the French words, whatever the language of the moment. */
export const MOTIFS_PERTE_JOURNAL: Readonly<Record<MotifPerte, string>> = {
  casse: "Casse",
  peremption: "Produit périmé",
  offert: "Offert à un client",
  personnel: "Consommation du personnel",
  vol: "Vol ou disparition",
  autre: "Autre motif",
};
