/*
 * Shows a journal as a badge bearing its code in the given plan, with the journal's title as hover
 * text.
 */
import type { PlanComptable } from "@/core/settings/devises";
import { type Journal, journalDuPlan } from "@/domain/accounting/comptes";
import { Pastille } from "@/ui/blocks/Pastille";

export function PastilleJournal({ journal, plan }: { journal: Journal; plan: PlanComptable }) {
  const { code, intitule } = journalDuPlan(journal, plan);
  return <Pastille title={intitule}>{code}</Pastille>;
}
