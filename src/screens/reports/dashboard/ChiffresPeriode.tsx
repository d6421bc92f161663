/*
 * Shows the key figures of a period, with their change since the period before, and what is owed
 * today. Sales, profit, purchases and the average basket come from the activity passed in; the two
 * debts are worked out here from the lists and do not depend on the period. Without the right to
 * see costs, only sales, the basket and the customers' debts remain.
 */
import { HandCoins, Receipt, ShoppingBasket, TrendingUp, Truck, Wallet } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { variationPourcent } from "@/core/settings/nombres";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { duTotal } from "@/domain/payments/dettes";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import type { ActivitePeriode, TotauxPeriode } from "@/domain/reports/tableauDeBord";
import { creancesCourantes } from "@/domain/reports/tresorerie";
import { Indicateur, IndicateurEvolution } from "@/ui/blocks/Indicateur";

interface Proprietes {
  /**
   * Holds the totals of the period and, when there is one, the period before it.
   */
  activite: ActivitePeriode;
  maintenant: number;
  /** Profits, purchases and what they leave to pay may be seen. */
  couts: boolean;
}

/**
 * The test on tickets avoids a division by zero. The result is not rounded: 100 sold over 3
 * tickets gives 33.33…, shown as 33, while the change is worked out on the exact value.
 */
const panier = ({ ventes, tickets }: TotauxPeriode) => (tickets ? ventes / tickets : 0);

export function ChiffresPeriode({ activite: { totaux, precedente }, maintenant, couts }: Proprietes) {
  const donnees = useListes();
  const aujourdhui = jourLocal(maintenant);
  // Applies the same reading to both periods, so that a figure cannot be compared with a different
  // one. With no earlier period, evolution stays empty instead of being worked out against
  // nothing.
  const evolution = (valeur: (periode: TotauxPeriode) => number) => ({
    evolution: precedente && variationPourcent(valeur(totaux), valeur(precedente.totaux)),
    comparaison: traduire("par rapport à la période précédente"),
  });
  // Share of profit in sales before tax, as a whole percentage: 300 out of 1200 gives 25. A period
  // with no sales, or with more returned than sold, gives 0 and not a meaningless ratio.
  const marge = totaux.ht > 0 ? Math.round((totaux.benefice / totaux.ht) * 100) : 0;
  // What customers owe as of today, whatever period is on screen.
  const duClients = duTotal(creancesCourantes(donnees, aujourdhui, fuseauEtablissement()));
  const duFournisseurs = duTotal(comptesFournisseurs(donnees, aujourdhui));
  const { ventes, benefice, achats } = totaux;
  // Only amounts that will be shown: a hidden one must not influence the others. The average
  // basket can be left out, since dividing positive sales by one ticket or more gives no larger
  // amount. The list is never empty, which the reduce below needs as it has no starting value.
  const montants = couts ? [ventes, benefice, achats, duClients, duFournisseurs] : [ventes, duClients];
  // The longest written amount, handed to each figure as a common template. Length is compared
  // after formatting, so separators and signs count; on a tie the first one is kept.
  const gabarit = montants.map(formaterMontant).reduce((a, b) => (b.length > a.length ? b : a));
  return (
    <section
      aria-label={traduire("Chiffres de la période")}
      // Six in a row leave no room for pictures before a wide screen.
      className="grid grid-cols-2 gap-3 lg:auto-cols-fr lg:grid-flow-col lg:grid-cols-none lg:max-xl:[&_.size-8]:hidden"
    >
      <IndicateurEvolution
        gabarit={gabarit}
        accent
        libelle={traduire("Ventes")}
        valeur={formaterMontant(totaux.ventes)}
        detail={
          <>
            {traduirePluriel(totaux.tickets, "{n} ticket", "{n} tickets")}
            {totaux.regle !== totaux.ventes && (
              <span className="block basis-full whitespace-nowrap">
                {traduire("Réglé : {montant}", { montant: formaterMontant(totaux.regle) })}
              </span>
            )}
          </>
        }
        icone={Wallet}
        {...evolution(({ ventes }) => ventes)}
      />
      {couts && (
        <>
          <IndicateurEvolution
            gabarit={gabarit}
            libelle={traduire("Bénéfice brut")}
            valeur={formaterMontant(totaux.benefice)}
            detail={traduire("Marge {n} %", { n: marge })}
            icone={TrendingUp}
            {...evolution(({ benefice }) => benefice)}
          />
          <IndicateurEvolution
            gabarit={gabarit}
            inverse
            libelle={traduire("Achats")}
            valeur={formaterMontant(totaux.achats)}
            icone={Truck}
            {...evolution(({ achats }) => achats)}
          />
        </>
      )}
      <IndicateurEvolution
        gabarit={gabarit}
        libelle={traduire("Panier moyen")}
        valeur={formaterMontant(Math.round(panier(totaux)))}
        detail={traduire("Par ticket")}
        icone={ShoppingBasket}
        {...evolution(panier)}
      />
      <Indicateur
        gabarit={gabarit}
        libelle={traduire("Dû par les clients")}
        valeur={formaterMontant(duClients)}
        detail={traduire("Ardoises en cours")}
        icone={HandCoins}
      />
      {couts && (
        <Indicateur
          gabarit={gabarit}
          libelle={traduire("Dû aux fournisseurs")}
          valeur={formaterMontant(duFournisseurs)}
          detail={traduire("Factures à payer")}
          icone={Receipt}
        />
      )}
    </section>
  );
}
