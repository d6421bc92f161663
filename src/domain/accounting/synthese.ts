/*
 * Turns ledger entries, income statement rows and balance lines into the figures of a summary
 * screen. For a chart, the period is cut into consecutive slices with zero totals, and one pass
 * over the entries fills them. The other functions read rows already computed elsewhere: they
 * group charges by label, pick out what is owed on either side, and test that debits equal
 * credits. Nothing is kept between calls, and signs matter: a balance above 0 is a debit.
 */
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp, sommeDe, sommesPar } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import {
  decalerJour,
  finDeMois,
  joursEcoules,
  lundiSemaine,
  moisDe,
  type Periode,
} from "@/core/settings/jours";
import type { LigneBalance } from "./balance";
import { type Compte, estCompteResultat } from "./comptes";
import type { Ecriture } from "./ecriture";
import type { RubriqueChiffree } from "./statements/etat";

export type Pas = "jour" | "semaine" | "mois";

/**
 * Last day of the step that holds the given day. For a week that is the Sunday, its Monday plus 6.
 */
const FINS: Readonly<Record<Pas, (jour: Jour) => Jour>> = {
  jour: (jour) => jour,
  semaine: (jour) => decalerJour(lundiSemaine(jour), 6),
  mois: (jour) => finDeMois(moisDe(jour)),
};

export interface Tranche extends Periode {
  /** Without VAT. */
  chiffreAffaires: number;
  /**
   * Positive when money was spent, although a charge lowers `resultat`.
   */
  charges: number;
  resultat: number;
}

/** The days, weeks or months of a period: few enough for one chart. */
function decouper({ du, au }: Periode): { pas: Pas; tranches: Tranche[] } {
  // Both ends count, so 1 to 31 March gives 31 and stays in days; one day more goes to weeks.
  const jours = joursEcoules(du, au) + 1;
  const pas = jours <= 31 ? "jour" : jours <= 120 ? "semaine" : "mois";
  const tranches: Tranche[] = [];
  // The next slice starts right after the previous one, so there is neither gap nor overlap. If
  // `du` is after `au`, no slice is made.
  for (let debut = du; debut <= au; debut = decalerJour(tranches.at(-1)?.au ?? au)) {
    const fin = FINS[pas](debut);
    // Slices at the ends may be short: by months, 15 January to 10 June gives 15–31 January first
    // and 1–10 June last.
    tranches.push({ du: debut, au: fin < au ? fin : au, chiffreAffaires: 0, charges: 0, resultat: 0 });
  }
  return { pas, tranches };
}

/** What each part of a period sold, cost and earned. */
export function tranchesResultat(
  ecritures: readonly Ecriture[],
  periode: Periode,
): { pas: Pas; tranches: readonly Tranche[] } {
  const { du, au } = periode;
  const { pas, tranches } = decouper(periode);
  let rang = 0;
  for (const { date, lignes } of ecritures) {
    if (date < du || date > au) continue;
    // `rang` never goes back, so the entries must come in order of date: an older one after a
    // newer one would land in the later slice. The fallback to `au` stops the loop at the end of
    // the list.
    while (date > (tranches[rang]?.au ?? au)) rang++;
    const tranche = tranches[rang] as Tranche;
    for (const { compte, debit, credit } of lignes) {
      if (!estCompteResultat(compte)) continue;
      const produit = credit - debit;
      // Takes in the other income accounts too, so it may differ from `chiffreAffaires` less
      // `charges`. A debit of 100 on an account in 6 gives `produit` -100: result down 100,
      // charges up 100.
      tranche.resultat += produit;
      if (compte.startsWith("70")) tranche.chiffreAffaires += produit;
      else if (compte.startsWith("6")) tranche.charges -= produit;
    }
  }
  return { pas, tranches };
}

export interface ChargeParNature {
  libelle: string;
  montant: number;
}

/** What goods cost is what was bought less what it added to the shelves. */
const COUT_DES_VENTES = ["RA", "RB"];

/** Where the money went, largest first, from the income statement. */
export function chargesParNature(resultat: readonly RubriqueChiffree[]): ChargeParNature[] {
  const charges = resultat.filter(({ charge }) => charge);
  // Charges are negative in the statement, hence the sign change. RA at -1,000 and RB at 200 share
  // one label and give 800.
  const montants = sommesPar(
    charges,
    ({ ref = "", libelle }) =>
      COUT_DES_VENTES.includes(ref) ? traduire("Coût des marchandises vendues") : libelle,
    ({ montants: [montant = 0] }) => -montant,
  );
  // A label whose sum is nil or a gain is dropped, as it is no expense.
  return Array.from(montants, ([libelle, montant]) => ({ libelle, montant }))
    .filter(({ montant }) => montant > 0)
    .sort((a, b) => b.montant - a.montant);
}

/** What the establishment is owed, above 0, or owes. */
export interface Engagement {
  libelle: string;
  detail: string;
  montant: number;
  /** Where it is told person by person. */
  vers?: string;
}

interface Nature extends Omit<Engagement, "montant"> {
  comptes: readonly Compte[];
  /**
   * Left out, both signs are added together.
   */
  cote?: "debit" | "credit";
}

/** Somebody's credit doesn't lessen what others owe: each stands on its own side. */
const NATURES: readonly Nature[] = [
  {
    libelle: traduire("Dû par les clients"),
    detail: traduire("Ardoises et factures à encaisser"),
    comptes: ["411"],
    cote: "debit",
    vers: "/clients?filtre=doivent",
  },
  {
    libelle: traduire("Crédit des clients"),
    detail: traduire("Cartes prépayées et avances sur leur compte"),
    comptes: ["411"],
    cote: "credit",
    vers: "/clients",
  },
  {
    libelle: traduire("Acomptes reçus"),
    detail: traduire("Ventes pas encore soldées"),
    comptes: ["4191"],
  },
  {
    libelle: traduire("Cautions et consignes"),
    detail: traduire("À rendre aux clients"),
    comptes: ["165", "4194"],
    cote: "credit",
  },
  {
    libelle: traduire("Dû aux fournisseurs"),
    detail: traduire("Factures à payer"),
    comptes: ["401"],
    cote: "credit",
    vers: "/achats",
  },
  {
    libelle: traduire("Livraisons sans facture"),
    detail: traduire("Reçues, à facturer ou à payer"),
    comptes: ["408"],
    cote: "credit",
    vers: "/achats?onglet=factures",
  },
  {
    libelle: traduire("Avances aux fournisseurs"),
    detail: traduire("Payé au-delà de leurs factures"),
    comptes: ["401", "408"],
    cote: "debit",
    vers: "/achats",
  },
  {
    libelle: traduire("Dû à l’État"),
    detail: traduire("TVA collectée et taxes"),
    comptes: ["4431", "4478"],
  },
  {
    libelle: traduire("Avances au personnel"),
    detail: traduire("À retenir sur les salaires"),
    comptes: ["421"],
  },
  {
    libelle: traduire("Pourboires"),
    detail: traduire("À remettre à l’équipe"),
    comptes: ["4286"],
  },
];

export const engagements = (lignes: readonly LigneBalance[]): Engagement[] =>
  NATURES.flatMap(({ comptes, cote, ...nature }) => {
    // Filtered line by line before the sum: clients at 500 and -200 give two commitments, not one
    // of 300.
    const siennes = lignes.filter(
      ({ compte, solde }) => comptes.includes(compte) && (!cote || (cote === "debit") === solde > 0),
    );
    const montant = sommeChamp(siennes, "solde");
    return montant ? { ...nature, montant } : [];
  });

/**
 * Compared with exactly 0, without tolerance: a remainder of a fraction would count as unbalanced.
 */
export const estEquilibree = (lignes: readonly LigneBalance[]): boolean =>
  sommeDe(lignes, ({ debit, credit }) => debit - credit) === 0;
