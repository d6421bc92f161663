import type { FactureFournisseur } from "@/core/data/documents/stock";
import { memoriserListes } from "@/core/data/listes";
import { type CompteDettes, dettesFournisseurs } from "@/domain/payments/dettes";

export type CompteFournisseur = CompteDettes<FactureFournisseur>;

/** What is owed to each supplier on the day `aujourdhui`. The credit for goods sent back counts like a payment. */
export const comptesFournisseurs = memoriserListes(
  ["facturesFournisseurs", "reglementsFournisseurs", "mouvements"],
  ({ facturesFournisseurs, reglementsFournisseurs, mouvements }, aujourdhui: string): CompteFournisseur[] => {
    const avoirs = mouvements.flatMap(({ nature, fournisseur, avoir }) =>
      nature === "retourFournisseur" && fournisseur && avoir ? [{ fournisseur, montant: avoir }] : [],
    );
    return dettesFournisseurs(facturesFournisseurs, [...reglementsFournisseurs, ...avoirs], aujourdhui);
  },
);
