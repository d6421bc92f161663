/*
 * Builds a one-line summary from the few fields it looks for, leaving out the absent ones.
 */
import { traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "./formats";
import { joindre } from "./textes";

/** What a document is about, for whoever entered it. */
export function resumer(document: object): string {
  const { numero, nom, client, objet, montant, motif } = document as Partial<
    Record<"numero" | "nom" | "objet" | "motif", string>
  > & { montant?: number; client?: { nom: string } };
  // Only undefined drops the sum: a `montant` of 0 is still formatted.
  const somme = montant !== undefined && formaterMontant(montant);
  return joindre(numero, nom ?? client?.nom, objet, somme, motif && traduireStocke(motif));
}
