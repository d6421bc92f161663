/*
 * Finds the account for an expense that is described only by a category and a reason in free text.
 * The owner's choice for the category on that day comes first, then the words of the category,
 * then those of the reason, and 658 takes the rest. An account is therefore returned for any text,
 * even an empty one. The word list is ordered, and its first match wins.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { replierAccents } from "@/core/settings/textes";
import { valeurLe } from "@/core/settings/valeursDatees";
import { type Compte, estCompte } from "./comptes";

/** Those that an owner may choose for a category of expenses. */
export const COMPTES_DEPENSES = [
  "601",
  "6051",
  "6052",
  "6053",
  "6054",
  "6055",
  "6056",
  "608",
  "618",
  "622",
  "624",
  "627",
  "628",
  "631",
  "632",
  "638",
  "641",
  "658",
  "661",
  "664",
] as const satisfies readonly Compte[];

/** The first that knows a word of the text, in any language of the application, gives the account. Without accents. */
const MOTS_COMPTES: readonly (readonly [RegExp, Compte])[] = [
  [/salaire|journalier|manoeuvre|gardien|vigile|\b(paie|primes?)\b/, "661"],
  [
    /salar(y|ies|ios?)\b|\bwages?\b|payroll|security guard|watchman|nomina|\bsueldos?\b|ordenado|vigilante/,
    "661",
  ],
  [/cnps|cotisation|social (security|insurance)|seguridad social|seguranca social/, "664"],
  [
    /impot|mairie|patente|douane|commune|\bta(x|xes?|xas?|sas?)\b|\bfisc|customs|council|impuesto|imposto|ayuntamiento/,
    "641",
  ],
  [/produits? d.entretien|menage|nettoy|savon|detergent|javel/, "6054"],
  [/clean|soap|bleach|limpieza|limpeza|\bjabon|sabao|sabonete|lejia|lixivia/, "6054"],
  [/\b(eau|water|agua)\b|camwater/, "6051"],
  [/electri|eletric|eneo|\bcourant\b|\bluz\b/, "6052"],
  [/carbur|essence|gazoil|gas+oil|petrole|groupe electrogene|\bga[sz]\b/, "6053"],
  [/\bfuel|petrol|diesel|generator|combusti|gasolina/, "6053"],
  [/fournitures? de bureau|papeter|ramette|cartouche|impression/, "6055"],
  [/office suppl|stationery|toner|papeleria|papelaria|material de (oficina|escritorio)/, "6055"],
  [/emballage|sachet|barquette|packaging|\benvases?\b|embalage/, "608"],
  [/outil|ustensile|petit materiel|\btools?\b|utensil|herramienta|ferramenta/, "6056"],
  [/transport|taxi|deplacement|livraison|\bmoto|travel|delivery|\bviaj|viage|entrega/, "618"],
  [/loyer|location|\bbail\b|\brent(al)?\b|alquiler|aluguer|\brenda\b/, "622"],
  [/entretien|repar|maintenance|plomb|depannage|vidange|repair|plumb|mantenimiento|manutencao|averia/, "624"],
  [/publicit|affiche|flyer|marketing|banderole|\bpub\b|advert|poster|anuncio|publicidad/, "627"],
  [/telephon|internet|wifi|forfait|airtime|recharge|\bphone|data bundle|telefon|recarga/, "628"],
  [/frais bancaire|agios|frais de retrait|\bbanque|\bban(k|co)\b|bancari/, "631"],
  [/comptab|avocat|honorair|conseil|notaire|huissier|accountant|lawyer|contab|abogad|advogad|notari/, "632"],
  [/personnel|employe|\bstaff\b|\bpersonal\b|pessoal|funcionari|emplead/, "661"],
];

/**
 * Either text may be left out and then counts as empty, which matches no word.
 */
interface Depense {
  categorie?: string;
  motif?: string;
}

/** The accounts that the owner chose for the expenses of a day, by category. */
export const comptesChoisis = (
  { comptes = {}, anciensComptes: avant }: ReglagesTresorerie,
  jour: Jour,
): Readonly<Record<string, string>> => valeurLe({ comptes, avant }, jour).comptes;

/** By its name alone unless somebody may have chosen it. A category says more than a reason. */
export function compteDepense(
  { categorie = "", motif = "" }: Depense,
  le?: { tresorerie: ReglagesTresorerie; jour: Jour },
): Compte {
  // Choices are dated, so the day of the expense has to be given rather than today's; otherwise
  // older expenses would move to another account when a choice changes.
  const choisis = le ? comptesChoisis(le.tresorerie, le.jour) : {};
  // A category is free text, so a plain lookup of "constructor" would find what every object
  // inherits instead of a choice.
  const choisi = Object.hasOwn(choisis, categorie) ? choisis[categorie] : undefined;
  // A number that isn't in the table of accounts is passed over, and the words decide as if
  // nothing had been chosen.
  if (choisi && estCompte(choisi)) return choisi;
  // The patterns are written in lower case without accents, so the text has to be folded in the
  // same way first. The whole list is tried on the category before the reason is read: "Taxi moto"
  // with "paie du gardien" gives 618, not 661.
  for (const texte of [categorie, motif].map(replierAccents)) {
    // Order matters: "produits d'entretien" has to meet the row for 6054 before the one for 624,
    // which knows "entretien" alone. The patterns carry no global flag, with which test would
    // remember its position from one call to the next.
    const connu = MOTS_COMPTES.find(([mots]) => mots.test(texte));
    if (connu) return connu[1];
  }
  // Both texts are empty or hold no known word, as with "Bois".
  return "658";
}
