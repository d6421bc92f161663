import { localeCourante } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "./devises";

/** Groups thousands always, also where a locale leaves four digits together (1500 in Spanish and Portuguese). */
const OPTIONS_GROUPEMENT = { useGrouping: "always" } as const satisfies Intl.NumberFormatOptions;

/** Thermal printers and typed searches know the plain space only. */
export const espacesSimples = (texte: string): string => texte.replace(/[\u00a0\u202f]/g, " ");

export const espacesInsecables = (texte: string): string => texte.replaceAll(" ", "\u00a0");

const formateurs = new Map<string, Intl.NumberFormat>();

export function formaterNombreDevise(nombre: number, decimales: number, locale: string): string {
  const cle = `${locale}${decimales}`;
  let formateur = formateurs.get(cle);
  if (!formateur) {
    formateur = new Intl.NumberFormat(locale, {
      ...OPTIONS_GROUPEMENT,
      minimumFractionDigits: decimales,
      maximumFractionDigits: decimales,
    });
    formateurs.set(cle, formateur);
  }
  // Without the minus sign of a nil that was rounded from below.
  return espacesSimples(formateur.format(nombre + 0));
}

export function formaterMontantDevise(montant: number, devise: Devise, locale = localeCourante()): string {
  const signe = montant < 0 ? "-" : "";
  const entier = Math.round(Math.abs(montant));
  const nombre = formaterNombreDevise(entier / facteurDevise(devise), devise.decimales, locale);
  const francCfa = devise.symbole === "F" && (devise.code === "XAF" || devise.code === "XOF");
  const symbole = francCfa && /^(es|pt)/.test(locale) ? "FCFA" : devise.symbole;
  if (devise.position === "apres") return `${signe}${nombre} ${symbole}`;
  return `${signe}${symbole}${/[A-Za-z]$/.test(devise.symbole) ? " " : ""}${nombre}`;
}

/** Minor units of a typed amount; null when it is none, or has more decimals than the currency. */
export function analyserMontant(texte: string, devise: Devise): number | null {
  const morceaux = /^(\d*)(?:\.(\d*))?$/.exec(texte.replace(/\s/g, "").replace(",", "."));
  if (!morceaux) return null;
  const [, entier = "", fraction = ""] = morceaux;
  if (!entier && !fraction) return null;
  if (fraction.length > devise.decimales) return null;
  return Number(entier) * facteurDevise(devise) + Number(fraction.padEnd(devise.decimales, "0"));
}

/** The amount as a field shows it for editing: no grouping, no symbol. */
export function texteSaisieMontant(montant: number, devise: Devise, locale = "fr-FR"): string {
  const entier = Math.round(montant);
  if (devise.decimales === 0) return String(entier);
  const texte = (entier / facteurDevise(devise)).toFixed(devise.decimales);
  return locale.startsWith("en") ? texte : texte.replace(".", ",");
}

/** A field without decimals shows its grouping, which must not be read back as a decimal separator. */
export function retirerSeparateursMilliers(texte: string, devise: Devise, locale: string): string {
  if (devise.decimales > 0) return texte;
  const separateur = formaterNombreDevise(1000, 0, locale).charAt(1);
  return separateur === "," || separateur === "." ? texte.replaceAll(separateur, "") : texte;
}

const sansZerosEnTete = (texte: string): string => texte.replace(/^0+(?=\d)/, "");

export function nettoyerSaisieMontant(saisie: string, devise: Devise): string {
  let texte = saisie.replace(/[^\d.,]/g, "");
  if (texte.includes(".") && texte.includes(",")) {
    const dernier = Math.max(texte.lastIndexOf("."), texte.lastIndexOf(","));
    texte = `${texte.slice(0, dernier).replace(/[.,]/g, "")},${texte.slice(dernier + 1)}`;
  } else if (/^\d{1,3}([.,]\d{3})+$/.test(texte)) {
    const separateurs = texte.replace(/\d/g, "").length;
    if (separateurs >= 2 || devise.decimales === 0) texte = texte.replace(/[.,]/g, "");
  }
  if (devise.decimales === 0)
    return sansZerosEnTete(texte.replace(/[.,]\d*$/, "").replace(/\D/g, "")).slice(0, 10);
  const rang = texte.search(/[.,]/);
  if (rang >= 0) {
    const fraction = texte.slice(rang + 1).replace(/\D/g, "");
    texte = texte.slice(0, rang + 1) + fraction.slice(0, devise.decimales);
  }
  return sansZerosEnTete(texte).slice(0, 12);
}
