/*
 * Shows how the charges of the period divide by nature. One list from `chargesParNature` feeds
 * both the parts and the total, so the total is the sum of what is shown. An empty list gives a
 * sentence in place of the parts.
 */
import { ChartPie } from "lucide-react";
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { chargesParNature } from "@/domain/accounting/synthese";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import type { Comptes } from "../comptes";
import { PartsMontants } from "../PartsMontants";

export function CarteCharges({ comptes: { resultat } }: { comptes: Comptes }) {
  // The label of a charge is also the key of its part, so labels have to differ within this list.
  const charges = chargesParNature(resultat);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={ChartPie}
        titre={traduire("Où va l’argent")}
        sousTitre={traduire("Charges de la période, par nature")}
      />
      {charges.length ? (
        <PartsMontants
          parts={charges.map(({ libelle, montant }) => ({ cle: libelle, libelle, montant }))}
          total={{ libelle: traduire("Total des charges"), montant: sommeMontants(charges) }}
        />
      ) : (
        <TexteVide>{traduire("Aucune charge sur la période.")}</TexteVide>
      )}
    </CadreCarte>
  );
}
