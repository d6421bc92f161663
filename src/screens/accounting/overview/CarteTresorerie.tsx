/*
 * Shows where the money stands at the end of the period, account by account, with what came in and
 * went out. Ledger lines of class 5 are kept, grouped by `comptesBalance` under the chart of
 * accounts in use, then listed with their balance. The total adds up the balances of those same
 * rows.
 */
import { Landmark } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { comptesBalance } from "@/domain/accounting/balance";
import { classeCompte } from "@/domain/accounting/comptes";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Comptes } from "../comptes";

export function CarteTresorerie({ comptes: { lignes, plan, periode, horsTiroirs } }: { comptes: Comptes }) {
  // The filter comes before the grouping, so that accounts of other classes enter neither the rows
  // nor the total. This `comptes` is the list of grouped rows, not the prop of that name, which is
  // taken apart in the signature.
  const comptes = comptesBalance(
    lignes.filter(({ compte }) => classeCompte(compte) === 5),
    plan,
  );
  // A row looks at the first account it groups: if that is 571, the share held outside the drawers
  // is added. The test against undefined lets a share of zero appear. Debit and credit are shown
  // apart, the credit negated: a debit of 0 and a credit of 500 show −500 alone. When both are
  // zero the row says that nothing moved, though its balance may still differ from zero.
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={Landmark}
        titre={traduire("Trésorerie")}
        sousTitre={traduire("Soldes au {date}", {
          date: formaterJour(periode.au, { day: "numeric", month: "long" }),
        })}
      />
      {comptes.length ? (
        <>
          <ul className="divide-y divide-trait">
            {comptes.map(({ numero, intitule, comptes: [compte], debit, credit, solde }) => (
              <li key={numero} className="px-4 py-2.5">
                <p className="flex items-baseline justify-between gap-3 text-sm">
                  <span className="min-w-0 wrap-anywhere">
                    <span className="chiffres text-encre-3">{numero}</span> {intitule}
                  </span>
                  <Montant
                    valeur={solde}
                    className={solde < 0 ? "font-semibold text-danger" : "font-semibold"}
                  />
                </p>
                <p className="flex flex-wrap justify-between gap-x-3 text-xs text-encre-3">
                  <span>
                    {compte === "571" &&
                      horsTiroirs !== undefined &&
                      traduire("dont hors des tiroirs : {montant}", {
                        montant: montantDansPhrase(horsTiroirs),
                      })}
                  </span>
                  {debit || credit ? (
                    <span className="ml-auto flex gap-x-3">
                      {debit > 0 && <span className="text-succes">{montantSigne(debit)}</span>}
                      {credit > 0 && <span>{montantSigne(-credit)}</span>}
                    </span>
                  ) : (
                    traduire("Aucun mouvement sur la période")
                  )}
                </p>
              </li>
            ))}
          </ul>
          <p className="flex items-baseline justify-between gap-3 border-t border-trait px-4 py-3 text-sm font-semibold">
            {traduire("Total")}
            <Montant valeur={sommeChamp(comptes, "solde")} />
          </p>
        </>
      ) : (
        <TexteVide>{traduire("Aucun mouvement d’argent sur la période.")}</TexteVide>
      )}
    </CadreCarte>
  );
}
