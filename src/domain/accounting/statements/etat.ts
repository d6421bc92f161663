import { sommeDe } from "@/core/data/listes";
import type { Compte } from "../comptes";

/** A row of a statement. */
export interface Rubrique {
  /** As accountants know it; some charts have none. */
  ref?: string;
  libelle: string;
  /** What it adds up. */
  comptes?: readonly Compte[];
  /** Accounts of which it takes the debit balances alone, or the credit ones: each client stands on its own side. */
  debiteurs?: readonly Compte[];
  crediteurs?: readonly Compte[];
  /** A rise of it is bad news. */
  charge?: true;
  /** `tout`: all rows above. `section`: those since the last total. Else the rows with these references. */
  total?: "tout" | "section" | readonly string[];
  /** Shown even at 0, as totals are. */
  toujours?: true;
  /** Shown only with the row before it. */
  suite?: true;
}

/** A debit is positive. */
export interface Solde {
  compte: Compte;
  solde: number;
}

/** A row with its amount for each of the periods that are compared. What counts against the totals is negative. */
export type RubriqueChiffree = Rubrique & { montants: readonly number[] };

const estDans = (
  { comptes, debiteurs, crediteurs }: Pick<Rubrique, "comptes" | "debiteurs" | "crediteurs">,
  { compte, solde }: Solde,
): boolean => !!(comptes?.includes(compte) || (solde > 0 ? debiteurs : crediteurs)?.includes(compte));

function chiffrer(modele: readonly Rubrique[], soldes: readonly Solde[], sens: 1 | -1): number[] {
  const parRef = new Map<string | undefined, number>();
  let [tout, section] = [0, 0];
  return modele.map(({ ref, total, ...rubrique }) => {
    if (total) {
      const montant =
        total === "tout" ? tout : total === "section" ? section : sommeDe(total, (un) => parRef.get(un) ?? 0);
      section = 0;
      return montant;
    }
    const montant = sens * sommeDe(soldes, (un) => (estDans(rubrique, un) ? un.solde : 0));
    tout += montant;
    section += montant;
    parRef.set(ref, montant);
    return montant;
  });
}

/** The rows of a statement that have something to say. `sens`: 1 where debits are positive, -1 where credits are. */
export function etat(
  modele: readonly Rubrique[],
  sens: 1 | -1,
  ...periodes: readonly (readonly Solde[])[]
): RubriqueChiffree[] {
  const colonnes = periodes.map((soldes) => chiffrer(modele, soldes, sens));
  let precedente = false;
  return modele.flatMap((rubrique, rang) => {
    const montants = colonnes.map((colonne) => colonne[rang] ?? 0);
    const { total, toujours, suite } = rubrique;
    precedente = suite ? precedente : !!(total || toujours) || montants.some(Boolean);
    return precedente ? { ...rubrique, montants } : [];
  });
}
