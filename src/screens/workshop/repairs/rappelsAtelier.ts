/*
 * Gathers the jobs whose client should be reminded at a given moment, using the recorded steps to
 * tell who has already been.
 */
import type { Collections } from "@/core/data/documents/collections";
import { indexer } from "@/core/data/listes";
import { rappelsAFaire } from "@/domain/workshop/travailSaisi";
import { type EtatTravail, travauxEtat } from "@/domain/workshop/travaux";

/** Clients to be reminded of their next service, now. */
export function rappelsAtelier(donnees: Collections, maintenant: number): readonly EtatTravail[] {
  const etapes = indexer(donnees.travailEtapes, "travailId");
  // Answers like a Set; a job without steps counts as not reminded.
  const rappeles = { has: (id: string) => !!etapes.get(id)?.some(({ etape }) => etape === "rappel") };
  return rappelsAFaire(travauxEtat(donnees), rappeles, new Date(maintenant).toISOString());
}
