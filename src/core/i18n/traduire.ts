import { type LangueTraduite, traduireParGabarit, viderCacheGabarits } from "./gabarits";

export type Langue = "fr" | LangueTraduite;
export type Variables = Readonly<Record<string, string | number>>;

/** Each label is written in its own language. */
export const LANGUES: readonly { id: Langue; libelle: string; court: string; locale: string }[] = [
  { id: "fr", libelle: "Français", court: "FR", locale: "fr-FR" },
  { id: "en", libelle: "English", court: "EN", locale: "en-GB" },
  { id: "es", libelle: "Español", court: "ES", locale: "es-ES" },
  { id: "pt", libelle: "Português", court: "PT", locale: "pt-PT" },
];

/** In the language of this device: no document keeps it. */
export type TexteAffiche = string & { readonly affiche: true };

/** Typed by people, or in French. */
export type TexteStocke = string & { readonly affiche?: never };

export const estLangue = (code: string | null | undefined): code is Langue =>
  LANGUES.some(({ id }) => id === code);

export const CLE_LANGUE = "mavek_langue";

const dictionnaires: Record<LangueTraduite, Map<string, string>> = {
  en: new Map(),
  es: new Map(),
  pt: new Map(),
};
let langue: Langue = "fr";

export const langueCourante = (): Langue => langue;

export const localeCourante = (): string => LANGUES.find(({ id }) => id === langue)?.locale ?? "fr-FR";

/** For the start of the page alone: texts that are already built keep the language they were built in. */
export function definirLangue(code: Langue): void {
  langue = code;
  viderCacheGabarits();
}

/** Stores the choice and restarts the application in it. */
export function changerLangue(code: Langue): void {
  try {
    localStorage.setItem(CLE_LANGUE, code);
  } catch {
    // The restart then finds the earlier choice.
  }
  definirLangue(code);
  location.reload();
}

export function ajouterCatalogue(code: LangueTraduite, textes: Readonly<Record<string, string>>): void {
  for (const [francais, traduction] of Object.entries(textes)) dictionnaires[code].set(francais, traduction);
  viderCacheGabarits();
}

/** The text to show for a French text, which is its own key. What follows "¦" in a key tells homonyms apart and never shows. */
export function traduire(cle: string, variables?: Variables): TexteAffiche {
  const traduit =
    langue === "fr"
      ? undefined
      : (dictionnaires[langue].get(cle) ?? traduireParGabarit(cle, langue, dictionnaires[langue]));
  return remplir(traduit ?? elider(cle.split("¦", 1)[0] ?? "", variables), langue, variables) as TexteAffiche;
}

/** "Ouattara" begins with no vowel for the ear. */
const VOYELLE = /^(?!ou[aeéèiï])(?:[aeiouœàâäéèêëîïôöùûü]|y[^aeiou])/i;

/** "La caisse d’Awa", but "de Joël". Documents keep "de", by which they are found again in the other languages. */
const elider = (texte: string, variables?: Variables): string =>
  variables
    ? texte.replace(/(?<!\p{L})(d|qu)e \{(\w+)\}/giu, (entier, debut: string, nom: string) =>
        VOYELLE.test(String(variables[nom] ?? "")) ? `${debut}’{${nom}}` : entier,
      )
    : texte;

const remplir = (texte: string, en: Langue, variables: Variables = {}): string =>
  texte.replace(/\{(\w+)\}/g, (trou, nom: string) => {
    const valeur = Object.hasOwn(variables, nom) ? variables[nom] : undefined;
    return valeur === undefined ? trou : typeof valeur === "number" ? decimal(valeur, en) : valeur;
  });

const decimal = (valeur: number | string, en: Langue): string =>
  en === "en" ? String(valeur) : String(valeur).replace(".", ",");

/** What a document holds, in the language of this device; what people typed stays as it is. */
export const traduireStocke = (texte: TexteStocke): TexteAffiche =>
  (langue === "fr" ? texte : traduire(texte)) as string as TexteAffiche;

/** A text that is stored: in French, which each device translates when it shows it. */
export const enFrancais = (cle: string, variables?: Variables): string => remplir(cle, "fr", variables);

/** French counts 0, 1 and what lies between as singular; the other languages 1 alone. */
export function traduirePluriel(
  n: number,
  singulier: string,
  pluriel: string,
  variables?: Variables,
): TexteAffiche {
  const unSeul = langue === "fr" ? Math.abs(n) <= 1 : Math.abs(n) === 1;
  return traduire(unSeul ? singulier : pluriel, { n, ...variables });
}

/** A number with the decimal separator of the language, as `traduire` writes those that it is given; neither rounded nor grouped. */
export const texteDecimal = (valeur: number | string): string => decimal(valeur, langue);
