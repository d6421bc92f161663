/*
 * Lays ledger entries out as a header and rows of eighteen cells. An entry gives one row for each
 * of its lines, so its journal, number, day and document are repeated on them. The chart of
 * accounts settles the journal and account numbers, while functions from the caller supply the
 * third parties' codes and names and the form of amounts.
 */
import type { PlanComptable } from "@/core/settings/devises";
import type { Periode } from "@/core/settings/jours";
import { type Compte, compteDuPlan, journalDuPlan } from "./comptes";
import type { Ecriture } from "./ecriture";

/** The columns that accounting programs know, whatever the language. */
const COLONNES = [
  "JournalCode",
  "JournalLib",
  "EcritureNum",
  "EcritureDate",
  "CompteNum",
  "CompteLib",
  "CompAuxNum",
  "CompAuxLib",
  "PieceRef",
  "PieceDate",
  "EcritureLib",
  "Debit",
  "Credit",
  "EcritureLet",
  "DateLet",
  "ValidDate",
  "Montantdevise",
  "Idevise",
] as const;

type Cellule = string | number;

interface Ecritures {
  plan: PlanComptable;
  codeTiers: (compte: Compte, tiers: string) => string;
  nomTiers: (tiers: string) => string;
  /** An amount as files write it. */
  montant: (montant: number) => Cellule;
}

/** The entries of a period for the accountant's program, one row for each line. */
export function tableFec(
  ecritures: readonly Ecriture[],
  { du, au }: Periode,
  { plan, codeTiers, nomTiers, montant }: Ecritures,
): (readonly Cellule[])[] {
  // Days written year first compare correctly as text, and both ends of the period are included.
  const exportees = ecritures.filter(({ date }) => date >= du && date <= au);
  // The rank is taken after the filter, so numbers start from 1 in each export and have no gaps.
  const lignes = exportees.flatMap(({ journal, date, piece, libelle, lignes: siennes }, rang) => {
    const { code, intitule } = journalDuPlan(journal, plan);
    const jour = date.replaceAll("-", "");
    return siennes.map(({ compte, tiers, debit, credit }) => {
      const { numero, intitule: titre } = compteDuPlan(compte, plan);
      // Cells follow the order of COLONNES. A line without a third party still yields two empty
      // cells, or all that follows would shift.
      return [
        code,
        intitule,
        rang + 1,
        jour,
        numero,
        titre,
        ...(tiers ? [codeTiers(compte, tiers), nomTiers(tiers)] : ["", ""]),
        piece,
        jour,
        libelle,
        montant(debit),
        montant(credit),
        "",
        "",
        jour,
        "",
        "",
      ];
    });
  });
  return [COLONNES, ...lignes];
}
