/*
 * Writes the sentence that closes a quote or an invoice, with the total in words. The amount is
 * split into units and cents, each is spelled and agreed with its noun, and the phrase for the
 * paper is put in front. French takes its nouns from the currency itself and can fall back on its
 * code; Spanish and Portuguese use the table here and give nothing for a currency that it lacks.
 * The language is the current one, read at each call.
 */
import { langueCourante } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { nombreEnLettresEs, nombreEnLettresFr, nombreEnLettresPt } from "./nombresEnLettres";

type Formes = readonly [singulier: string, pluriel: string];

interface NomsMonnaie {
  unite: Formes;
  /**
   * Left out for a currency whose amounts are told in units alone, such as XAF.
   */
  centime?: Formes;
}

/**
 * The cents are kept only when both forms are given, so that the plural can't be missing later.
 */
const noms = (unite: string, unites: string, centime?: string, centimes?: string): NomsMonnaie => ({
  unite: [unite, unites],
  ...(centime && centimes && { centime: [centime, centimes] }),
});

/** By currency code; French names stand with the currencies. */
const UNITES_MONNAIE: Readonly<Record<"es" | "pt", Readonly<Record<string, NomsMonnaie>>>> = {
  es: {
    XAF: noms("franco CFA", "francos CFA"),
    XOF: noms("franco CFA", "francos CFA"),
    EUR: noms("euro", "euros", "céntimo", "céntimos"),
    USD: noms("dólar", "dólares", "centavo", "centavos"),
    CHF: noms("franco suizo", "francos suizos", "céntimo", "céntimos"),
    CAD: noms("dólar canadiense", "dólares canadienses", "centavo", "centavos"),
    AOA: noms("kwanza", "kwanzas", "céntimo", "céntimos"),
    MZN: noms("metical", "meticales", "centavo", "centavos"),
    MXN: noms("peso", "pesos", "centavo", "centavos"),
    COP: noms("peso", "pesos", "centavo", "centavos"),
    BRL: noms("real", "reales", "centavo", "centavos"),
    CDF: noms("franco congoleño", "francos congoleños"),
    GNF: noms("franco guineano", "francos guineanos"),
    MAD: noms("dírham", "dírhams", "céntimo", "céntimos"),
    TND: noms("dinar", "dinares", "milésimo", "milésimos"),
    AED: noms("dírham", "dírhams", "fils", "fils"),
    SAR: noms("riyal", "riyales", "halala", "halalas"),
    GHS: noms("cedi", "cedis", "pesewa", "pesewas"),
  },
  pt: {
    XAF: noms("franco CFA", "francos CFA"),
    XOF: noms("franco CFA", "francos CFA"),
    EUR: noms("euro", "euros", "cêntimo", "cêntimos"),
    USD: noms("dólar", "dólares", "cêntimo", "cêntimos"),
    CHF: noms("franco suíço", "francos suíços", "cêntimo", "cêntimos"),
    CAD: noms("dólar canadiano", "dólares canadianos", "cêntimo", "cêntimos"),
    AOA: noms("kwanza", "kwanzas", "cêntimo", "cêntimos"),
    MZN: noms("metical", "meticais", "centavo", "centavos"),
    CVE: noms("escudo", "escudos", "centavo", "centavos"),
    BRL: noms("real", "reais", "centavo", "centavos"),
    CDF: noms("franco congolês", "francos congoleses"),
    GNF: noms("franco guineense", "francos guineenses"),
    MAD: noms("dirham", "dirhams", "cêntimo", "cêntimos"),
    TND: noms("dinar", "dinares", "milésimo", "milésimos"),
    AED: noms("dirham", "dirhams", "fils", "fils"),
    SAR: noms("rial", "riais", "halala", "halalas"),
    GHS: noms("cedi", "cedis", "pesewa", "pesewas"),
  },
};

/**
 * One phrase per paper, as the article and the participle agree with its gender: `Arrêté le
 * présent devis`, `Arrêtée la présente facture`. English has no entry, so it must be ruled out
 * before the lookup.
 */
const PHRASES_ARRETE = {
  fr: {
    devis: "Arrêté le présent devis à la somme de",
    facture: "Arrêtée la présente facture à la somme de",
  },
  es: {
    devis: "El presente presupuesto asciende a la suma de",
    facture: "La presente factura asciende a la suma de",
  },
  pt: {
    devis: "O presente orçamento importa na quantia de",
    facture: "A presente fatura importa na quantia de",
  },
} as const;

/**
 * Splits an amount given in the smallest unit: with a factor of 100, 1001 gives 10 units and 1
 * cent.
 */
function enUnites(montant: number, devise: Devise): { unites: number; centimes: number } {
  // The sign is dropped, so a negative total reads like a positive one. Rounding comes before the
  // split, which keeps both parts whole for the words.
  const entier = Math.round(Math.abs(montant));
  const facteur = facteurDevise(devise);
  return { unites: Math.floor(entier / facteur), centimes: entier % facteur };
}

function montantEnLettresFr(montant: number, devise: Devise): string {
  const { unites, centimes } = enUnites(montant, devise);
  const { code, decimales, lettres } = devise;
  // French takes the plural from 2 on: `zéro franc`, `un euro`, `dix euros`.
  const accorder = (nombre: number, [singulier, pluriel]: Formes) =>
    `${nombreEnLettresFr(nombre)} ${nombre > 1 ? pluriel : singulier}`;
  // Used when the currency doesn't name its own cents; three decimals make them thousandths.
  const usuels: Formes = decimales === 3 ? ["millième", "millièmes"] : ["centime", "centimes"];
  // Without a name, the code stands for both forms, as in `douze QAR`.
  const somme = accorder(unites, lettres?.unite ?? [code, code]);
  return centimes > 0 ? `${somme} et ${accorder(centimes, lettres?.centime ?? usuels)}` : somme;
}

/** Nothing for a currency without a name in the language. */
function montantEnLettresEsPt(langue: "es" | "pt", montant: number, devise: Devise): string | undefined {
  // Typed as if each code had an entry, but one that isn't in the table gives undefined: the check
  // below is needed.
  const monnaie = UNITES_MONNAIE[langue][devise.code];
  if (!monnaie) return undefined;
  const { unites, centimes } = enUnites(montant, devise);
  const enLettres = langue === "es" ? nombreEnLettresEs : nombreEnLettresPt;
  // Unlike French, only 1 is singular, so 0 takes the plural. Whole millions call for `de`:
  // 1,000,000 gives `un millón de francos CFA`, but 1,500,000 goes without. The lower bound keeps
  // 0 out, as its remainder is 0 too.
  const accorder = (nombre: number, [singulier, pluriel]: Formes) =>
    `${enLettres(nombre)}${nombre >= 1e6 && nombre % 1e6 === 0 ? " de" : ""} ${nombre === 1 ? singulier : pluriel}`;
  const somme = accorder(unites, monnaie.unite);
  // Without a name for the cents, the sentence stops at the units.
  if (centimes === 0 || !monnaie.centime) return somme;
  return `${somme} ${langue === "es" ? "con" : "e"} ${accorder(centimes, monnaie.centime)}`;
}

/** The sentence that closes a paper, with its total in words. English papers have none. */
export function arreteEnLettres(
  papier: "devis" | "facture",
  montant: number,
  devise: Devise,
): string | undefined {
  const langue = langueCourante();
  // Also narrows the language to those that have phrases and, past French, to those of the table.
  if (langue === "en") return undefined;
  const somme =
    langue === "fr" ? montantEnLettresFr(montant, devise) : montantEnLettresEsPt(langue, montant, devise);
  // An undefined sum passes through, so the paper gets no sentence instead of one cut short.
  return somme && `${PHRASES_ARRETE[langue][papier]} ${somme}.`;
}
