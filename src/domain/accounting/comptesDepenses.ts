import { replierAccents } from "@/core/settings/textes";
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

/** The first that knows a word of the text, without accents, gives the account. */
const MOTS_COMPTES: readonly (readonly [RegExp, Compte])[] = [
  [/salaire|journalier|manoeuvre|gardien|vigile|\b(paie|primes?)\b/, "661"],
  [/cnps|cotisation/, "664"],
  [/impot|mairie|patente|douane|commune|\btaxes?\b|\bfisc/, "641"],
  [/produits? d.entretien|menage|nettoy|savon|detergent|javel/, "6054"],
  [/\beau\b|camwater/, "6051"],
  [/electri|eneo|\bcourant\b/, "6052"],
  [/carbur|essence|gazoil|gas+oil|petrole|groupe electrogene|\bgaz\b/, "6053"],
  [/fournitures? de bureau|papeter|ramette|cartouche|impression/, "6055"],
  [/emballage|sachet|barquette/, "608"],
  [/outil|ustensile|petit materiel/, "6056"],
  [/transport|taxi|deplacement|livraison|\bmoto/, "618"],
  [/loyer|location|\bbail\b/, "622"],
  [/entretien|repar|maintenance|plomb|depannage|vidange/, "624"],
  [/publicit|affiche|flyer|marketing|banderole|\bpub\b/, "627"],
  [/telephon|internet|wifi|forfait|airtime|recharge/, "628"],
  [/frais bancaire|agios|frais de retrait|\bbanque/, "631"],
  [/comptab|avocat|honorair|conseil|notaire|huissier/, "632"],
  [/personnel|employe/, "661"],
];

interface Depense {
  categorie?: string;
  motif?: string;
}

/** `choisis`: what the owner fixed by category. A category says more than a reason. */
export function compteDepense(
  { categorie = "", motif = "" }: Depense,
  choisis: Readonly<Record<string, string>> = {},
): Compte {
  const choisi = Object.hasOwn(choisis, categorie) ? choisis[categorie] : undefined;
  if (choisi && estCompte(choisi)) return choisi;
  for (const texte of [categorie, motif].map(replierAccents)) {
    const connu = MOTS_COMPTES.find(([mots]) => mots.test(texte));
    if (connu) return connu[1];
  }
  return "658";
}
