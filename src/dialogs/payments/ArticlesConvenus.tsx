/*
 * Lists articles with their quantity, name and amount, for any line type that has these fields,
 * and lets the caller add a detail after each name.
 */
import type { ReactNode } from "react";
import type { Ligne } from "@/core/data/documents/ventes";
import { texteDecimal } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { Montant } from "@/ui/blocks/Montant";

/**
 * Generic so that `precision` receives the caller's own line type, with fields that the list
 * itself doesn't use.
 */
interface Proprietes<L> {
  lignes: readonly L[];
  /** What stands after the name of an article. */
  precision?: (ligne: L) => ReactNode;
}

/** What a booking comes to, article by article. */
export const ArticlesConvenus = <L extends Pick<Ligne, "nom" | "qte" | "prix">>({
  lignes,
  precision,
}: Proprietes<L>) => (
  <ul className="flex flex-col gap-1.5">
    {lignes.map((ligne, rang) => (
      <li key={rang} className="flex justify-between gap-3 text-petit">
        <span className="min-w-0 wrap-anywhere">
          {texteDecimal(ligne.qte)} × {ligne.nom}
          {precision?.(ligne)}
        </span>
        <Montant valeur={montantLigne(ligne)} />
      </li>
    ))}
  </ul>
);
