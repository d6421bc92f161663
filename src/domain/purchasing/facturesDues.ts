import { parCreation, parId } from "@/core/data/documents/ordres";
import type { FactureFournisseur } from "@/core/data/documents/stock";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { cleNom } from "@/core/settings/textes";

export interface FactureDue {
  facture: FactureFournisseur;
  /** The deliveries that it bills. */
  receptions: Set<string>;
  /** The same paper, as devices out of touch have entered it too. */
  doubles: FactureFournisseur[];
}

/** Nothing without a number. */
const papier = ({ numero, date, montant, fournisseur }: FactureFournisseur) =>
  numero?.trim() ? [cleNom(fournisseur), cleNom(numero), date, montant].join() : undefined;

/**
 * What suppliers billed, each paper once. Two invoices are one when they say the same under the same number, or when one
 * also bills the delivery that the other is for.
 */
export const facturesDues = memoriserListes(
  ({ facturesFournisseurs, receptionsFacturees }): readonly FactureDue[] => {
    const factures = indexerParId(facturesFournisseurs);
    const partagees = new Map(
      receptionsFacturees.map(({ receptionId, factureId }) => [receptionId, factures.get(factureId)]),
    );
    const memePapier = indexer(facturesFournisseurs, papier);
    const autre = (facture: FactureFournisseur) =>
      [partagees.get(facture.receptionId ?? ""), memePapier.get(papier(facture) ?? "")?.[0]].find(
        (trouvee) => trouvee && trouvee !== facture,
      );
    const retenir = (facture: FactureFournisseur): FactureFournisseur => {
      const suivies = [facture];
      let derniere = facture;
      for (let suivante = autre(facture); suivante; suivante = autre(suivante)) {
        const debut = suivies.indexOf(suivante);
        // Of those that lead to each other, the first.
        if (debut >= 0)
          return suivies.slice(debut).reduce((a, b) => ((parCreation(a, b) || parId(a, b)) < 0 ? a : b));
        suivies.push(suivante);
        derniere = suivante;
      }
      return derniere;
    };
    const dues = new Map<string, FactureDue>();
    const due = (facture: FactureFournisseur) => {
      const retenue = retenir(facture);
      const connue = dues.get(retenue._id) ?? { facture: retenue, receptions: new Set(), doubles: [] };
      dues.set(retenue._id, connue);
      return connue;
    };
    for (const facture of facturesFournisseurs) {
      const { receptions, doubles, facture: retenue } = due(facture);
      if (facture.receptionId) receptions.add(facture.receptionId);
      if (retenue !== facture) doubles.push(facture);
    }
    for (const [receptionId, facture] of partagees) if (facture) due(facture).receptions.add(receptionId);
    return [...dues.values()];
  },
);
