/*
 * Turns the accounts of a period into a strip of four figures: sales, trading margin, net result
 * and cash. The first three are read from the income statement by line reference, with their
 * change since the previous period. Cash is summed from the ledger lines instead, since it is a
 * balance and not a line of the result.
 */
import { Banknote, Coins, TrendingUp, Wallet } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { variationPourcent } from "@/core/settings/nombres";
import { classeCompte } from "@/domain/accounting/comptes";
import { montantsDe } from "@/domain/accounting/statements/etats";
import { BandeauChiffres, Indicateur, IndicateurEvolution } from "@/ui/blocks/Indicateur";
import type { Comptes } from "./comptes";
import { libellePeriode } from "./libellePeriode";

/** What the period comes to, beside the one before. */
export function ChiffresCles({ comptes }: { comptes: Comptes }) {
  const { resultat, periode, precedente, comparable, lignes } = comptes;
  const comparer = (ref: string) => {
    // The first amount is the period's, the second the previous one's; a missing one counts as 0.
    // The change is null when the periods can't be compared.
    const [montant = 0, avant = 0] = montantsDe(resultat, ref);
    return {
      montant,
      valeur: formaterMontant(montant),
      evolution: comparable ? variationPourcent(montant, avant) : null,
      comparaison: traduire("Par rapport à : {periode}", { periode: libellePeriode(precedente) }),
    };
  };
  // The raw amount is taken out so that only the indicator's own props are spread below.
  const { montant: marge, ...margeComparee } = comparer("XA");
  const { montant: net, ...netCompare } = comparer("XI");
  const { montant: _, ...chiffre } = comparer("XB");
  // Also guards the division: a margin of 30 000 on goods sold for 120 000 shows 25 %, and without
  // such sales a plain text stands in.
  const [marchandises = 0] = montantsDe(resultat, "TA");
  // Class 5 of the chart of accounts holds cash and bank.
  const argent = lignes.filter(({ compte }) => classeCompte(compte) === 5);
  // Closing less opening: 150 000 after 120 000 gives +30 000. At 0 the card shows the end date
  // instead.
  const variation = sommeChamp(argent, "solde") - sommeChamp(argent, "ouverture");
  return (
    <BandeauChiffres libelle={traduire("Chiffres de la période")}>
      <IndicateurEvolution
        accent
        libelle={traduire("Chiffre d'affaires")}
        icone={Wallet}
        detail={traduire("Ventes hors taxes, avoirs déduits")}
        {...chiffre}
      />
      <IndicateurEvolution
        libelle={traduire("Marge commerciale")}
        icone={TrendingUp}
        detail={
          marchandises > 0
            ? traduire("{n} % des ventes de marchandises", { n: Math.round((marge / marchandises) * 100) })
            : traduire("Ventes moins coût des marchandises")
        }
        {...margeComparee}
      />
      <IndicateurEvolution
        libelle={traduire("Résultat net")}
        icone={Coins}
        detail={traduire("Avant impôt sur le résultat")}
        className={net < 0 ? "text-danger" : undefined}
        {...netCompare}
      />
      <Indicateur
        libelle={traduire("Trésorerie")}
        icone={Banknote}
        valeur={formaterMontant(sommeChamp(argent, "solde"))}
        detail={
          variation
            ? traduire("{montant} sur la période", { montant: montantSigne(variation) })
            : traduire("Caisse, banque et Mobile Money au {date}", { date: dateCourteAnnee(periode.au) })
        }
      />
    </BandeauChiffres>
  );
}
