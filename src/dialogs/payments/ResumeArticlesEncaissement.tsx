/*
 * Lists the contents of a bill, grouped by the same function as the ticket, with the discount
 * below. Long lists start shortened, and a button switches between the short and full forms. The
 * heading counts the articles of all the groups, even those not yet shown.
 */
import { useState } from "react";
import type { Ligne } from "@/core/data/documents/ventes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import { nombreArticles, quantiteMesuree } from "@/domain/catalogue/articleCompte";
import { montantLigneTicket, regrouperLignesTicket } from "@/domain/orders/contenuTicket";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";

/**
 * Rows shown before the list is unfolded.
 */
const RANGEES = 5;

interface Proprietes {
  lignes: readonly Ligne[];
  remise: number;
}

/** What the bill holds, as the ticket will group it. Phones have no room for it. */
export function ResumeArticlesEncaissement({ lignes, remise }: Proprietes) {
  const [deplie, setDeplie] = useState(false);
  const rangees = regrouperLignesTicket(lignes);
  // An empty bill shows nothing, not even its discount.
  if (!rangees.length) return null;
  // Counted in grouped rows, not in original lines: 7 rows leave 2 to unfold. With five rows or
  // fewer this is zero or negative, and the button isn't drawn.
  const cachees = rangees.length - RANGEES;
  return (
    <section className="hidden text-petit sm:block">
      <h3 className="mb-2 font-semibold">{compterArticles(nombreArticles(rangees))}</h3>
      <ul className="flex flex-col gap-1.5 text-encre-2">
        {(deplie ? rangees : rangees.slice(0, RANGEES)).map((rangee, rang) => {
          // An article sold by measure brings its own name and quantity text. Otherwise the row
          // keeps its name and shows its count, so 3 becomes "3 ×".
          const { nom, quantite } = quantiteMesuree(rangee) ?? {
            nom: rangee.nom,
            quantite: `${texteDecimal(rangee.qte)} ×`,
          };
          return (
            <li key={rang} className="flex items-baseline gap-2">
              <span className="chiffres min-w-8 shrink-0 text-encre-3">{quantite}</span>
              <span className="min-w-0 flex-1 wrap-anywhere">{nom}</span>
              <Montant valeur={montantLigneTicket(rangee)} className="shrink-0 text-encre" />
            </li>
          );
        })}
        {remise > 0 && (
          <li className="flex items-baseline justify-between gap-2 font-medium text-succes">
            {traduire("Remise")}
            <span className="chiffres">
              − <Montant valeur={remise} />
            </span>
          </li>
        )}
      </ul>
      {cachees > 0 && (
        <Bouton
          variante="fantome"
          taille="sm"
          aria-expanded={deplie}
          onClick={() => setDeplie(!deplie)}
          className="mt-1 -ml-3"
        >
          {deplie
            ? traduire("Réduire")
            : traduirePluriel(cachees, "Voir {n} ligne de plus", "Voir {n} lignes de plus")}
        </Bouton>
      )}
    </section>
  );
}
